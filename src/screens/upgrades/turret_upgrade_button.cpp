#include "screens/upgrades/turret_upgrade_button.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "engine/canvas/text.h"
#include "screens/upgrades/upgrade_button.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "world/defences/game_parameters_parser.h"
#include "world/defences/turret_holder.h"
#include "world/defences/turret_stats.h"

REGISTER_COMPONENT(TurretUpgradeButton);

namespace {

void ShowStat(const std::vector<float>& factors, int level, int base, Text& value, Text& gain) {
    const auto statAt = [&](int row) { return TurretStats::Factor(factors, row) * static_cast<float>(base); };
    const int row = level < std::ssize(factors) ? level : 0;
    value.SetText(std::to_string(Math::CeilToInt(statAt(row))));
    gain.SetText(fmt::format("+{}", Math::CeilToInt(statAt(row + 1) - statAt(row))));
}

void ActivateFirst(const std::vector<Ref<Object>>& objects, std::ptrdiff_t count) {
    for (std::ptrdiff_t i = 0; i < std::ssize(objects); ++i)
        objects[i]->SetActive(i < count);
}

} // namespace

void TurretUpgradeButton::Setup(const Ref<TurretHolder>& currentHolder, bool canGetFreeUpgrade) {
    m_currentHolder = currentHolder;
    m_canGetFreeUpgrade = canGetFreeUpgrade;
    Refresh();
}

void TurretUpgradeButton::Refresh() {
    if (!m_currentHolder)
        return;
    nameText->SetTextFast("ui_turret_type_" + Strings::ToLower(EnumName(m_currentHolder->TurretType())));
    ShowStars();
    ShowStats();

    const EUpgradePurchaseResponse response = CanUpgrade();
    const bool hasNext = response != EUpgradePurchaseResponse::MAX_LEVEL;
    const bool isAffordable = response == EUpgradePurchaseResponse::VALID;
    const bool needsVideo = isAffordable && Shortcuts::GameParameters().TurretsExtension.Value() &&
                            GetUpgradeLevel() + 1 == Stats().LastLevel();
    for (const Ref<Object>& gain : upgradeStatsContainers)
        gain->SetActive(hasNext);
    upgradeButton->SetActive(hasNext && !needsVideo);
    m_rvButton->SetActive(needsVideo);
    if (hasNext) {
        costText->SetColor(isAffordable ? m_upgradePossibleColor : m_upgradeImpossibleColor);
        costText->SetText(std::to_string(GetUpgradePrice()));
        m_rvCostText->SetText(costText->GetText());
    }
}

void TurretUpgradeButton::OnClickAction() {
    if (CanUpgrade() != EUpgradePurchaseResponse::VALID)
        return;
    m_currentHolder->UpgradeTurret(GetUpgradePrice());
    Refresh();
}

void TurretUpgradeButton::FreeUpgrade() {
    if (CanUpgrade() == EUpgradePurchaseResponse::MAX_LEVEL)
        return;
    m_currentHolder->UpgradeTurret(0);
    m_canGetFreeUpgrade = false;
    Refresh();
}

UIButton::FeedbackType TurretUpgradeButton::GetFeedback() {
    return UIButton::FeedbackFor(CanUpgrade() == EUpgradePurchaseResponse::VALID);
}

void TurretUpgradeButton::Describe(Fields& fields) {
    fields.Required("nameText", nameText);
    fields.Required("m_damageText", m_damageText);
    fields.Required("m_fireRateText", m_fireRateText);
    fields.Required("m_fireRangeText", m_fireRangeText);
    fields.Required("upgradeStatsContainers", upgradeStatsContainers);
    fields.Required("m_damageUpgradeText", m_damageUpgradeText);
    fields.Required("m_fireRateUpgradeText", m_fireRateUpgradeText);
    fields.Required("m_fireRangeUpgradeText", m_fireRangeUpgradeText);
    fields.Required("hollowStars", hollowStars);
    fields.Required("filledStars", filledStars);
    fields.Required("m_baseDamage", m_baseDamage);
    fields.Required("m_baseFireRate", m_baseFireRate);
    fields.Required("m_baseFireRange", m_baseFireRange);
    fields.Required("costText", costText);
    fields.Required("upgradeButton", upgradeButton);
    fields.Required("m_rvButton", m_rvButton);
    fields.Required("m_rvCostText", m_rvCostText);
    fields.Required("m_upgradePossibleColor", m_upgradePossibleColor);
    fields.Required("m_upgradeImpossibleColor", m_upgradeImpossibleColor);
    fields.Operation("OnClickAction", this, &TurretUpgradeButton::OnClickAction);
    fields.Operation("OnRewardedComplete", this, &TurretUpgradeButton::OnRewardedComplete);
    fields.Operation("FreeUpgrade", this, &TurretUpgradeButton::FreeUpgrade);
}

void TurretUpgradeButton::OnStart() {
    GameParametersParser::FollowTurretValues({this, &TurretUpgradeButton::Refresh});
}

void TurretUpgradeButton::OnShow() {
    UpgradeButton::SetBottomControlsVisible(false);
    Refresh();
}

void TurretUpgradeButton::OnHidden() {
    UpgradeButton::SetBottomControlsVisible(true);
}

TurretStats TurretUpgradeButton::Stats() const {
    return TurretStats::Of(m_currentHolder->TurretType());
}

int TurretUpgradeButton::GetUpgradeLevel() const {
    return m_currentHolder->SavedLevel();
}

int TurretUpgradeButton::GetUpgradePrice() const {
    return Stats().costs.at(GetUpgradeLevel() + 1);
}

EUpgradePurchaseResponse TurretUpgradeButton::CanUpgrade() const {
    if (!m_currentHolder || GetUpgradeLevel() >= Stats().LastLevel())
        return EUpgradePurchaseResponse::MAX_LEVEL;
    return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()) < static_cast<float>(GetUpgradePrice())
               ? EUpgradePurchaseResponse::NOT_ENOUGH_MONEY
               : EUpgradePurchaseResponse::VALID;
}

void TurretUpgradeButton::ShowStars() {
    ActivateFirst(hollowStars, std::ssize(Stats().damages));
    ActivateFirst(filledStars, GetUpgradeLevel() + 1);
}

void TurretUpgradeButton::ShowStats() {
    const TurretStats stats = Stats();
    const int level = GetUpgradeLevel();
    ShowStat(stats.damages, level, m_baseDamage, *m_damageText, *m_damageUpgradeText);
    ShowStat(stats.fireRates, level, m_baseFireRate, *m_fireRateText, *m_fireRateUpgradeText);
    ShowStat(stats.ranges, level, m_baseFireRange, *m_fireRangeText, *m_fireRangeUpgradeText);
}
