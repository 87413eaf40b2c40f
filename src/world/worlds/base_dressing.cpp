/*
 * Chooses which of two prepared versions of the base's scenery is active, and gives other code
 * access to the ground and the outside decoration. The choices are made at start from game
 * parameters and, for the surroundings, the level index; only DecoMapSwapper can change its choice
 * later. MainGround and MainOutsideDecoration register themselves as singletons on creation, which
 * is how GameColorManager reaches them.
 */
#include "world/worlds/base_dressing.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "engine/render/model_renderer.h"

REGISTER_COMPONENT(BaseContentPolytry);
REGISTER_COMPONENT(PropsPolytry);
REGISTER_COMPONENT(DecoMapSwapper);
REGISTER_COMPONENT(MainGround);
REGISTER_COMPONENT(MainOutsideDecoration);

namespace {

// The unwanted object goes off before the other comes on, so the two are never active together.
void ShowEither(bool first, Object& ifFirst, Object& otherwise) {
    (first ? otherwise : ifFirst).SetActive(false);
    (first ? ifFirst : otherwise).SetActive(true);
}

// Blending, depth writing and keywords have to change together. A fading surface writes no depth,
// so that it does not block what is drawn behind it later, and exactly one of the alpha test and
// alpha blend keywords is on.
void SetMode(Material& material, bool fading, int queue) {
    material.blend = fading ? BlendMode::Alpha : BlendMode::Opaque;
    material.SetWritesDepth(!fading);
    material.SetKeyword("_ALPHATEST_ON", !fading);
    material.SetKeyword("_ALPHABLEND_ON", fading);
    material.SetKeyword("_ALPHAPREMULTIPLY_ON", false);
    material.SetQueue(queue);
}

} // namespace

void BaseContentPolytry::Describe(Fields& fields) {
    fields.Required("originalContent", originalContent);
    fields.Required("polyTrialContent", polyTrialContent);
}

void BaseContentPolytry::OnStart() {
    ShowEither(Shortcuts::GameParameters().EnableNewBaseContent, *polyTrialContent, *originalContent);
}

void PropsPolytry::Describe(Fields& fields) {
    fields.Required("originalProps", originalProps);
    fields.Required("polyTrialProps", polyTrialProps);
}

void PropsPolytry::OnStart() {
    ShowEither(Shortcuts::GameParameters().EnableNewProps, *polyTrialProps, *originalProps);
}

void DecoMapSwapper::Describe(Fields& fields) {
    fields.Required("m_highPolyDecoMap", m_highPolyDecoMap);
    fields.Required("m_lowPolyDecoMap", m_lowPolyDecoMap);
    fields.Optional("m_TestTransition", m_TestTransition);
}

void DecoMapSwapper::OnStart() {
    // Both conditions are needed: at level index 0 with CutIntroCinematic set, the light version
    // is shown from the start.
    const bool intro =
        Shortcuts::LevelManager().CurrentLevelIndex() == 0 && !Shortcuts::GameParameters().CutIntroCinematic;
    ShowEither(intro, *m_highPolyDecoMap, *m_lowPolyDecoMap);
}

void DecoMapSwapper::OnUpdate() {
    // Reading the flag also clears it, so setting it once gives a single transition.
    if (std::exchange(m_TestTransition, false))
        TransitionToLowPoly();
}

void DecoMapSwapper::SetHighPolyDecoMap() {
    ShowEither(true, *m_highPolyDecoMap, *m_lowPolyDecoMap);
}

void DecoMapSwapper::SetLowPolyDecoMap() {
    ShowEither(false, *m_highPolyDecoMap, *m_lowPolyDecoMap);
}

void DecoMapSwapper::TransitionToLowPoly() {
    // The swap is immediate, with no fading in between.
    SetLowPolyDecoMap();
}

// The colour is read first so that only its alpha changes.
void DecoMapSwapper::SetAlpha(Material& material, float alpha) {
    Color color = material.MainColor();
    color.a = alpha;
    material.SetMainColor(color);
}

void MainGround::OnCreate() {
    Shortcuts::InitSingleton(this, true);
    // The other methods use this renderer without checking it, so one must exist on this object or
    // below it.
    m_meshRenderer = GetComponentInChildren<ModelRenderer>();
}

Color MainGround::GroundColor() const {
    return m_meshRenderer->GetColor();
}

void MainGround::SetGroundColor(Color color) {
    m_meshRenderer->SetColor(color);
}

Ref<Material> MainGround::GroundMaterial() const {
    return m_meshRenderer->GetMaterial();
}

bool MainGround::GroundEnabled() const {
    return m_meshRenderer->IsEnabled();
}

void MainGround::SetGroundEnabled(bool enabled) {
    m_meshRenderer->SetEnabled(enabled);
}

void MainOutsideDecoration::OnCreate() {
    Shortcuts::InitSingleton(this, true);
}

void MaterialExtensions::ToCutoutMode(Material& material) {
    SetMode(material, false, 2450);
}

void MaterialExtensions::ToFadeMode(Material& material) {
    SetMode(material, true, 3000);
}
