#include "screens/upgrades/build_buttons.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/upgrades/section_build_view.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "world/base/section.h"
#include "world/traps/trap.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(BuyBuildSectionButton);
REGISTER_COMPONENT(BuyTrapSectionButton);

using Feedback = UIButton::FeedbackType;

void BuyBuildSectionButton::Setup(const Ref<Section>& sectionToUnlock) {
    m_sectionToUnlock = sectionToUnlock;
    sectionToUnlock->UpdateSaveData();
    m_cost = sectionToUnlock->Cost();
    m_costText->SetText(std::to_string(m_cost));
    RefreshUI();
}

void BuyBuildSectionButton::RefreshUI() {
    m_costText->SetColor(CanAfford() ? m_basePriceTextColor : m_notEnoughMoneyTextColor);
}

void BuyBuildSectionButton::OnClick() {
    if (GetFeedback() != Feedback::FAILURE)
        Buy("unlockGuard");
}

Feedback BuyBuildSectionButton::GetFeedback() {
    // The panel takes a moment to go after a purchase, and a second tap must not pay again.
    return UIButton::FeedbackFor(m_sectionToUnlock && !m_sectionToUnlock->Unlocked && CanAfford());
}

void BuyBuildSectionButton::Describe(Fields& fields) {
    fields.Required("m_costText", m_costText);
    fields.Required("m_notEnoughMoneyTextColor", m_notEnoughMoneyTextColor);
    fields.Operation("OnClick", this, &BuyBuildSectionButton::OnClick);
}

void BuyBuildSectionButton::OnCreate() {
    m_basePriceTextColor = m_costText->GetColor();
    Shortcuts::Inventory().RegisterOnMoneyChange(Shortcuts::MainCurrency(),
                                                 {this, &BuyBuildSectionButton::OnMoneyChange});
}

void BuyBuildSectionButton::Buy(const std::string& itemId) {
    const auto cost = static_cast<float>(m_cost);
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), cost);
    m_sectionToUnlock->UnlockSection();
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Sink, "soft_currency",
                                                          cost, "base", itemId);
}

bool BuyBuildSectionButton::CanAfford() const {
    return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()) >= static_cast<float>(m_cost);
}

void BuyBuildSectionButton::OnMoneyChange() {
    if (GetUIView()->IsVisible())
        RefreshUI();
}

bool BuyTrapSectionButton::IsTrapAvailableByWorld() const {
    const int world = Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex();
    switch (m_trapType) {
    case TrapType::SPIKES:
        return world >= Shortcuts::GameParameters().SpikeTrapFirstWorld.Value();
    case TrapType::FIRE:
        return world >= Shortcuts::GameParameters().FireTrapFirstWorld.Value();
    }
    throw std::out_of_range("m_trapType");
}

void BuyTrapSectionButton::RefreshUI() {
    BuyBuildSectionButton::RefreshUI();
    Owner().SetActive(IsTrapAvailableByWorld());
    m_costPanel->SetActive(!IsBuilt());
    m_bgImage->SetColor(IsInstalled() ? m_disabledButtonColor : m_baseButtonColor);
    m_nameText->SetTextFast(IsBuilt() ? m_switchNameKey : m_baseNameKey);
}

void BuyTrapSectionButton::OnClick() {
    if (GetFeedback() == Feedback::FAILURE)
        return;
    if (IsBuilt()) {
        for (const Ref<Trap>& trap : m_sectionToUnlock->GetComponentsInChildren<Trap>())
            trap->Despawn();
    } else {
        Buy("unlockTrap");
    }
    Shortcuts::SaveData().TrapSectionData[m_sectionToUnlock->UniqueId()].TrapType = m_trapType;
    const Ref<TrapSectionBuildView> view = Shortcuts::Get<TrapSectionBuildView>();
    Instantiate(view->GetTrapTemplate(m_trapType), m_sectionToUnlock->Owner());
    view->RefreshAllButtonsUI();
}

Feedback BuyTrapSectionButton::GetFeedback() {
    if (!IsBuilt())
        return BuyBuildSectionButton::GetFeedback();
    return UIButton::FeedbackFor(!IsInstalled());
}

void BuyTrapSectionButton::Describe(Fields& fields) {
    BuyBuildSectionButton::Describe(fields);
    fields.Required("m_trapType", m_trapType);
    fields.Required("m_costPanel", m_costPanel);
    fields.Required("m_nameText", m_nameText);
    fields.Required("m_baseNameKey", m_baseNameKey);
    fields.Required("m_switchNameKey", m_switchNameKey);
    fields.Required("m_disabledButtonColor", m_disabledButtonColor);
}

void BuyTrapSectionButton::OnCreate() {
    BuyBuildSectionButton::OnCreate();
    m_bgImage = GetComponent<Image>();
    m_baseButtonColor = m_bgImage->GetColor();
}

bool BuyTrapSectionButton::IsBuilt() const {
    return m_sectionToUnlock && m_sectionToUnlock->Unlocked;
}

bool BuyTrapSectionButton::IsInstalled() const {
    if (!IsBuilt())
        return false;
    const auto& saved = Shortcuts::SaveData().TrapSectionData;
    const auto entry = saved.find(m_sectionToUnlock->UniqueId());
    return entry != saved.end() && entry->second.TrapType == m_trapType;
}
