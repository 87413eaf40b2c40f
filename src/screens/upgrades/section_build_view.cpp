#include "screens/upgrades/section_build_view.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/rect_transform.h"
#include "screens/upgrades/build_buttons.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "world/base/section.h"
#include "world/traps/trap.h"

// Before their views, which hide themselves as they are made.
REGISTER_COMPONENT(SectionBuildView, -10);
REGISTER_COMPONENT(TrapSectionBuildView, -10);

namespace {

constexpr float kFloatHeight = 2.5f;
constexpr float kAsideScale = 0.6f;
constexpr Vec2 kAsideShift{-730, 0}; ///< In canvas units.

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
}

void SectionBuildView::OnCreate() {
    Shortcuts::InitSingleton(this);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::GAMEOVER, {this, &SectionBuildView::OnGameOver});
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
    fields.Required("m_bubble", m_bubble);
    fields.Required("m_tail", m_tail);
}

void TrapSectionBuildView::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::GAMEOVER, {this, &TrapSectionBuildView::OnGameOver});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &TrapSectionBuildView::OnInGame});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, [this] { StandAside(false); }});
    m_baseScale = Owner().LocalScale();
    m_bubblePosition = m_bubble->AnchoredPosition();
}

void TrapSectionBuildView::StandAside(bool aside) {
    Owner().SetLocalScale(m_baseScale * (aside ? kAsideScale : 1));
    m_bubble->SetAnchoredPosition(m_bubblePosition + (aside ? kAsideShift : Vec2(0)));
    m_tail->SetActive(!aside);
}

void TrapSectionBuildView::OnInGame() {
    StandAside(true);
    // A trap can be built during a level, but not switched.
    if (m_sectionToUnlock && m_sectionToUnlock->Unlocked)
        Hide();
}
