#include "screens/chests/treasure_chest_screen.h"

#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "economy/chests/treasure_chest_object.h"
#include "economy/rewards/i_reward.h"
#include "economy/skins/player_skin_replicator.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "engine/scene/engine.h"
#include "screens/chests/treasure_chest_anim.h"
#include "screens/drone/drone_progress_bar_widget.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/widgets/ui_button.h"
#include "world/drones/drone_module_reward.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(TreasureChestScreen);

namespace {

constexpr float kSecondsPerPart = 0.1f;

} // namespace

int TreasureChestScreen::Roll(const GameParameter<std::string>& formula, float spread, float factor) {
    const float value = FormulaOf(formula).Set("level", Shortcuts::LevelManager().CurrentLevelIndex()).EvaluateFloat();
    return Math::RoundToInt(value * Random::Range(1 - spread, 1 + spread) * factor);
}

void TreasureChestScreen::Amounts::Show(bool shown, int coins, int gems) const {
    panel->SetActive(shown);
    coinPanel->SetActive(shown && coins > 0);
    gemPanel->SetActive(shown && gems > 0);
    coinText->SetText(std::to_string(coins));
    gemText->SetText(std::to_string(gems));
}

void TreasureChestScreen::Describe(Fields& fields) {
    fields.Required("m_treasureChestAnim", m_treasureChestAnim);
    fields.Required("m_rewardText", m_rewardText);
    fields.Required("m_rewardContainer", m_rewardContainer);
    fields.Optional("m_gemObject", m_gemObject);
    fields.Required("m_droneProgressBarWidget", m_droneProgressBarWidget);
    fields.Required("m_claimButton", m_claimButton);
    fields.Required("m_claimMultiplierButton", m_claimMultiplierButton);
    fields.Required("m_claimMultiplierText", m_claimMultiplierText);
    fields.Optional("m_isBigChest", m_isBigChest);
    fields.Required("m_panelWith3DReward", m_with3DReward.panel);
    fields.Required("m_3DgemUIPanel", m_with3DReward.gemPanel);
    fields.Required("m_3DgemUIText", m_with3DReward.gemText);
    fields.Required("m_3DcoinUIPanel", m_with3DReward.coinPanel);
    fields.Required("m_3DcoinText", m_with3DReward.coinText);
    fields.Required("m_panelWithout3DReward", m_without3DReward.panel);
    fields.Required("m_2DgemUIPanel", m_without3DReward.gemPanel);
    fields.Required("m_2DgemUIText", m_without3DReward.gemText);
    fields.Required("m_2DcoinUIPanel", m_without3DReward.coinPanel);
    fields.Required("m_2DcoinText", m_without3DReward.coinText);
    fields.Operation("AcceptReward", this, &TreasureChestScreen::AcceptReward);
    fields.Operation("ClaimRvReward", this, &TreasureChestScreen::ClaimRvReward);
}

void TreasureChestScreen::OnCreate() {
    // A chest of the base can be opened again after a restart; any other prize would be gone.
    Engine::Get().OnQuit.Add(this, [this] {
        if (!m_isPrizeWaiting || m_prize.chest)
            return;
        AcceptReward(1);
        SaveManager::Instance().SaveGame();
    });
}

void TreasureChestScreen::Show(Prize prize) {
    if (m_isPrizeWaiting)
        return;
    // The last prize may still be fading out.
    if (GetUIView()->IsVisible())
        OnHidden();
    m_prize = std::move(prize);
    m_isPrizeWaiting = true;
    GetUIView()->Show();
    m_claimButton->GetUIView()->Show();
    m_treasureChestAnim->ClearStage();

    RollCurrencies();
    ShowItem();
    const bool hasItem = static_cast<bool>(m_rewardObject);
    m_with3DReward.Show(hasItem, m_currentCoinReward, m_currentGemReward);
    m_without3DReward.Show(!hasItem, m_currentCoinReward, m_currentGemReward);
    OfferMultiplier();
}

void TreasureChestScreen::RollCurrencies() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    m_currentCoinReward = m_prize.enableCurrencyGain ? m_prize.coinOverride : 0;
    m_currentGemReward = m_prize.enableCurrencyGain ? m_prize.gemOverride : 0;
    if (m_currentCoinReward == Prize::kByFormula) {
        m_currentCoinReward =
            Roll(parameters.TreasureChestCoinRewardFormula, parameters.TreasureChestCoinRandomPercentage,
                 Shortcuts::Get<WorldManager>()->GetCoinMultiplier() *
                     (m_isBigChest ? parameters.BigTreasureChestCoinMultiplier.Value() : 1));
    }
    if (m_currentGemReward == Prize::kByFormula) {
        m_currentGemReward = Roll(parameters.TreasureChestGemRewardFormula, parameters.TreasureChestGemRandomPercentage,
                                  m_isBigChest ? parameters.BigTreasureChestGemMultiplier.Value() : 1);
    }
}

void TreasureChestScreen::ShowItem() {
    if (m_gemObject)
        m_gemObject->SetActive(false);
    m_droneProgressBarWidget->Owner().SetActive(false);
    if (!m_prize.rewardTemplate)
        return m_rewardText->SetTextComplex("");

    m_rewardObject = Instantiate(m_prize.rewardTemplate, m_rewardContainer);
    const std::string name = m_rewardObject->GetComponent<IReward>()->RewardName();
    if (const auto module = m_rewardObject->GetComponent<DroneModuleReward>()) {
        m_droneProgressBarWidget->Owner().SetActive(true);
        m_droneProgressBarWidget->Setup(module, m_prize.rewardQuantity);
        m_rewardText->SetTextFast("ui_drone_module_x", I18n::GetString(name));
    } else {
        m_rewardText->SetKey(name);
    }
    if (const auto skin = m_rewardObject->GetComponent<PlayerSkinChestReward>(); skin && m_prize.playerSkin)
        skin->InitSkin(*m_prize.playerSkin);
}

void TreasureChestScreen::OfferMultiplier() {
    const int multiplier = m_prize.configuration ? m_prize.configuration->timerChestRvMultiply : 0;
    const bool offered = multiplier >= 2 && (m_currentCoinReward > 0 || m_currentGemReward > 0);
    m_rvMultiplier = offered ? multiplier : 1;
    m_claimMultiplierButton->Owner().SetActive(offered);
    if (offered)
        m_claimMultiplierText->SetTextFast("ui_claim_x_times", multiplier);
}

void TreasureChestScreen::OnFullyShown() {
    m_treasureChestAnim->StartAnim(m_currentGemReward > 0);
}

void TreasureChestScreen::AcceptReward(int multiplier) {
    if (!std::exchange(m_isPrizeWaiting, false))
        return;
    PayCurrencies(multiplier);
    m_claimButton->GetUIView()->Hide(); // The multiplier's button stands there, too.
    if (m_prize.chest)
        m_prize.chest->ClaimChest();
    GrantItemAndLeave(Math::TruncateToInt(static_cast<double>(multiplier) * m_prize.rewardQuantity));
}

void TreasureChestScreen::PayCurrencies(int multiplier) const {
    const auto coins = static_cast<float>(m_currentCoinReward);
    const auto gems = static_cast<float>(m_currentGemReward);
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), static_cast<float>(multiplier) * coins);
    Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), static_cast<float>(multiplier) * gems);
    AnalyticManager& analytics = *Shortcuts::Get<AnalyticManager>();
    constexpr auto kSource = AnalyticManager::ResourceEventFlowType::Source;
    analytics.TrackResourceEvent(kSource, "hard_currency", gems, "reward", "treasureChest");
    analytics.TrackResourceEvent(kSource, "soft_currency", coins, "reward", "treasureChest");
}

void TreasureChestScreen::GrantItemAndLeave(int units) {
    const auto leave = [view = GetUIView()] {
        if (view)
            view->Hide();
    };
    if (m_rewardObject && m_rewardObject->GetComponent<DroneModuleReward>())
        return m_droneProgressBarWidget->Play(units, kSecondsPerPart, leave);
    for (int unit = 0; m_rewardObject && unit < units; ++unit)
        m_rewardObject->GetComponent<IReward>()->ClaimReward();
    leave();
}

void TreasureChestScreen::OnHidden() {
    m_isPrizeWaiting = false;
    if (const Ref<Object> item = std::exchange(m_rewardObject, nullptr))
        item->Destroy();
    if (auto onClaimed = std::exchange(m_prize, {}).onClaimed)
        BehaviourExt::InvokeNextFrame(Shortcuts::Get<GameStateManager>(), std::move(onClaimed));
}
