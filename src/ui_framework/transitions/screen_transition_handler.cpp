/*
 * Plays one full-screen transition at a time: an image grows to cover the screen, stays, and
 * shrinks away again, with a callback at each turn. The single handler is instantiated at the
 * start of the run and kept across scenes, with its canvas off between transitions. Show builds
 * the whole run as one tween sequence, and that tween is also the state that IsVisible reads. A
 * second Show is refused meanwhile, whereas ShowInTurn waits for its chance.
 */
#include "ui_framework/transitions/screen_transition_handler.h"

#include "core/settings_asset.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"

inline namespace QuillLib {

class ScreenTransitionReference : public SettingsAssetSingleton<ScreenTransitionReference> {
public:
    Ref<ScreenTransitionHandler> TransitionHandlerTemplate;

private:
    void Describe(Fields& fields) override { fields.Required("TransitionHandlerTemplate", TransitionHandlerTemplate); }
};

} // namespace QuillLib

REGISTER_SETTINGS(ScreenTransitionReference, "screen_transition");
REGISTER_COMPONENT(ScreenTransitionHandler);

namespace {

/// A callback that throws must not leave the screen covered for good.
void RunGuarded(const std::function<void()>& action) {
    // An empty callback is allowed and skipped, since calling an empty std::function throws.
    if (action)
        Log::Guard("ScreenTransitionHandler", action);
}

} // namespace

// The two callbacks have no field here, so they can be set from code only.
void ScreenTransitionDefinition::Describe(Fields& fields) {
    fields.Optional("DurationIn", DurationIn);
    fields.Optional("DurationStay", DurationStay);
    fields.Optional("DurationOut", DurationOut);
    fields.Optional("BackgroundColor", BackgroundColor);
    fields.Optional("TransitionType", TransitionType);
    fields.Optional("OptionalMask", OptionalMask);
}

void ScreenTransitionHandler::RunOnStart() {
    // The instance need not be kept here, because it makes itself the singleton in OnCreate.
    Instantiate(QuillLibCoreShortcuts::Get<ScreenTransitionReference>()->TransitionHandlerTemplate);
}

// The definition is taken by value, because the routine goes on after the caller's argument may be
// gone.
Routine ScreenTransitionHandler::ShowInTurn(ScreenTransitionDefinition definition) {
    const Ref<ScreenTransitionHandler> handler = Shortcuts::Get<ScreenTransitionHandler>();
    // With several routines waiting, the first to resume shows its transition and the others find
    // the handler busy again. No frame passes between the last check and Show, so nothing can slip
    // in between.
    while (handler->IsVisible())
        co_await NextFrame();
    handler->Show(definition);
}

void ScreenTransitionHandler::Describe(Fields& fields) {
    fields.Required("m_transitionImage", m_transitionImage);
    fields.Required("m_shadersForType", m_shadersForType);
}

void ScreenTransitionHandler::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
    GetComponent<Canvas>()->SetEnabled(false);
    // The position in the list is the value of ETransitionType. An empty name therefore adds a
    // null rather than being left out, or CIRCLE would get the material of MASK.
    for (const std::string& shader : m_shadersForType)
        m_materialForType.push_back(shader.empty() ? nullptr
                                                   : Material::Create(shader, BlendMode::Premultiplied, this));
    Owner().KeepAcrossScenes();
}

bool ScreenTransitionHandler::Show(const ScreenTransitionDefinition& definition) {
    return Show(definition.DurationIn, definition.DurationStay, definition.DurationOut, definition.BackgroundColor,
                definition.DisappearAction, definition.OnFullyAppearedAction, definition.TransitionType,
                definition.OptionalMask);
}

bool ScreenTransitionHandler::Show(float durationIn, float durationStay, float durationOut, Color backgroundColor,
                                   std::function<void()> onDisappearAction, std::function<void()> onFullyAppearedAction,
                                   ETransitionType transitionType, const Ref<Texture>& optionalMask) {
    if (IsVisible()) {
        Log::Error("Trying to play multiple screen transitions at the same time. Your call will not be accounted for");
        return false;
    }
    // A list shorter than the enum makes this throw, before the canvas is on and could be left
    // covering the game.
    const Ref<Material> material = m_materialForType.at(static_cast<std::size_t>(transitionType));
    if (material && optionalMask)
        material->SetTexture("_MaskTexture", optionalMask);
    GetComponent<Canvas>()->SetEnabled(true);
    // Touches are held back only while the cover grows; the first callback step lets them through
    // again.
    m_transitionImage->SetBlocksTouches(true);
    m_transitionImage->SetMaterial(material);
    m_transitionImage->SetColor(backgroundColor);
    // An earlier FADE leaves the alpha at 0, and the other types never set it, so they would stay
    // invisible without this. A FADE goes back to 0 in the next call, before the tween starts.
    m_transitionImage->SetAlpha(1);
    SetCover(transitionType, 0);

    const auto cover = [this, transitionType](float amount) { SetCover(transitionType, amount); };
    const bool isMask = transitionType == ETransitionType::MASK;
    // With durations of 0.5, 1 and 0.5, the screen is covered at 0.5, uncovering starts at 1.5 and
    // the canvas goes off at 2. Being unscaled, this also runs while the game's time is stopped.
    m_lastTween = Tween::Sequence(this)
                      .Append(Tween::Value(this, 0, 1, durationIn, cover).Ease(isMask ? Ease::InSine : Ease::OutQuad))
                      .AppendCallback([this, action = std::move(onFullyAppearedAction)] {
                          m_transitionImage->SetBlocksTouches(false);
                          RunGuarded(action);
                      })
                      .AppendInterval(durationStay)
                      .AppendCallback([action = std::move(onDisappearAction)] { RunGuarded(action); })
                      .Append(Tween::Value(this, 1, 0, durationOut, cover).Ease(isMask ? Ease::OutSine : Ease::OutQuad))
                      .OnComplete([this] { GetComponent<Canvas>()->SetEnabled(false); })
                      .Unscaled();
    return true;
}

void ScreenTransitionHandler::SetCover(ETransitionType type, float cover) {
    // FADE needs no material. The other types write to theirs, so each needs a shader name in
    // m_shadersForType.
    if (type == ETransitionType::FADE)
        m_transitionImage->SetAlpha(cover);
    else
        m_transitionImage->GetMaterial()->SetFloat("_Progress", cover);
}
