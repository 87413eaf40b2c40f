#include "screens/upgrades/section_build_view.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/screen.h"
#include "screens/upgrades/build_buttons.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "world/base/barricade.h"
#include "world/base/barricade_manager.h"
#include "world/base/section.h"
#include "world/traps/trap.h"

// After the camera has moved.
REGISTER_COMPONENT(SectionBuildView, 1);
REGISTER_COMPONENT(TrapSectionBuildView, 1);

namespace {

constexpr float kFloatHeight = 2.5f;
constexpr float kAsideScale = 0.6f;
constexpr float kAsideSeconds = 0.25f;
constexpr float kInFrontOfGate = 0.5f;
// In canvas units.
constexpr float kAsideShift = 730;
constexpr float kRim = 30; ///< Kept free at the edges of the screen.

} // namespace

void SectionBuildView::Open(Vec3 position, const Ref<Section>& sectionToUnlock, const std::string& sectionNameKey,
                            bool translateText) {
    GetUIView()->Show();
    GetUIView()->Owner().SetPosition(position + Math::kUp * kFloatHeight);
    m_sectionToUnlock = sectionToUnlock;
    if (translateText)
        m_nameText->SetTextFast(sectionNameKey);
    else
        m_nameText->SetTextComplex(sectionNameKey);
    for (const Ref<BuyBuildSectionButton>& button : m_buyBuildSectionButtons)
        button->Setup(sectionToUnlock);
    StandAside(Shortcuts::GameStateManager().State() == EGameState::INGAME, 0);
}

void SectionBuildView::Hide() {
    GetUIView()->Hide();
}

void SectionBuildView::RefreshAllButtonsUI() {
    for (const Ref<BuyBuildSectionButton>& button : m_buyBuildSectionButtons)
        button->RefreshUI();
}

void SectionBuildView::Describe(Fields& fields) {
    fields.Required("m_nameText", m_nameText);
    fields.Required("m_buyBuildSectionButtons", m_buyBuildSectionButtons);
    fields.Required("m_bubble", m_bubble);
    fields.Required("m_tail", m_tail);
}

void SectionBuildView::OnCreate() {
    Shortcuts::InitSingleton(this);
    FollowGameState();
}

void SectionBuildView::FollowGameState() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::GAMEOVER, {this, &SectionBuildView::Hide});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &SectionBuildView::OnInGame});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, [this] { StandAside(false, 0); }});
    m_baseScale = Owner().LocalScale();
    m_bubblePosition = m_bubble->AnchoredPosition();
}

void SectionBuildView::StandAside(bool aside, float seconds) {
    if (aside)
        m_asideShift = IsRightOfGate() ? kAsideShift : -kAsideShift;
    m_tail->SetActive(!aside);
    m_move.Kill();
    m_move = Tween::Value(this, m_aside, aside ? 1.0f : 0.0f, seconds, [this](float share) { m_aside = share; });
    m_move.Unscaled();
}

void SectionBuildView::OnLateUpdate() {
    if (!GetUIView()->IsVisible())
        return;
    Owner().SetLocalScale(m_baseScale * Math::Lerp(1, kAsideScale, m_aside));
    // At the panel's own height on the screen, since a shaken camera also rolls.
    const float height = GetUIView()->GetCanvas().WorldToScreen(m_bubble->Position()).y;
    const auto edge = [&](int pixel) { return GetUIView()->GetRectTransform().ScreenToLocal({pixel, height}).x; };
    const float reach = m_bubble->Width() / 2 + kRim;
    const float x =
        Math::Clamp(m_bubblePosition.x + m_asideShift * m_aside, edge(0) + reach, edge(Screen::Width()) - reach);
    m_bubble->SetAnchoredPosition({x, m_bubblePosition.y});
}

bool SectionBuildView::IsRightOfGate() const {
    // It floats above its spot, and so can only hide a gate that lies farther up the screen.
    const auto distanceTo = [this](const Ref<Barricade>& gate) {
        const Vec3 way = gate->Position() - Position();
        return way.z > 0 ? glm::length(way) : Math::kInfinity;
    };
    const std::vector<Ref<Barricade>>& gates = Shortcuts::Get<BarricadeManager>()->Barricades;
    const auto nearest = std::ranges::min_element(gates, {}, distanceTo);
    return nearest != gates.end() && Position().x > (*nearest)->Position().x + kInFrontOfGate;
}

void SectionBuildView::OnInGame() {
    StandAside(true, kAsideSeconds);
    // A trap can be built during a level, but not switched.
    if (m_sectionToUnlock && m_sectionToUnlock->Unlocked)
        Hide();
}

Ref<Trap> TrapSectionBuildView::GetTrapTemplate(TrapType trapType) const {
    switch (trapType) {
    case TrapType::SPIKES:
        return m_spikeTrapTemplate;
    case TrapType::FIRE:
        return m_fireTrapTemplate;
    }
    throw std::out_of_range("trapType");
}

void TrapSectionBuildView::Describe(Fields& fields) {
    SectionBuildView::Describe(fields);
    fields.Required("m_spikeTrapTemplate", m_spikeTrapTemplate);
    fields.Required("m_fireTrapTemplate", m_fireTrapTemplate);
}

void TrapSectionBuildView::OnCreate() {
    Shortcuts::InitSingleton(this);
    FollowGameState();
}
