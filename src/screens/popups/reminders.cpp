/*
 * Pays the network reminder's reward as three chests that open in turn, and leads from the
 * plane-mode reminder to the shop. Coins and gems are each rolled once and split over the chests,
 * which wait in a shared queue. Claiming one chest opens the next, while a quit handler holding
 * the same queue pays out those not yet opened.
 */
#include "screens/popups/reminders.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "economy/skins/player_skin.h"
#include "economy/skins/player_skin_reference.h"
#include "economy/skins/player_skin_replicator.h"
#include "engine/assets/fields.h"
#include "engine/scene/engine.h"
#include "screens/chests/treasure_chest_screen.h"
#include "screens/shop/iap_shop_screen.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/worlds/world_manager.h"

#include <deque>

REGISTER_COMPONENT(NetworkReminder);
REGISTER_COMPONENT(PlaneModeReminder);

namespace {

/// The chests that are still shut, each with the view that will open it.
using ChestQueue = std::deque<std::pair<std::string, TreasureChestScreen::Prize>>;

void OpenNextChest(const std::shared_ptr<ChestQueue>& queue) {
    if (queue->empty())
        return;
    // Taken off the queue before it is shown, so a quit during this chest does not make
    // `PayUnopened` pay it as well.
    auto [viewName, prize] = std::move(queue->front());
    queue->pop_front();
    // The callback shares ownership of the queue, which keeps it alive between chests.
    prize.onClaimed = [queue] { OpenNextChest(queue); };
    UIViewManager::GetView(viewName)
        ->GetComponentInChildren<TreasureChestScreen>(Inactive::Include)
        ->Show(std::move(prize));
}

void PayUnopened(ChestQueue& queue) {
    if (queue.empty())
        return;
    // The queue is emptied as the payout begins, so a second call pays nothing.
    for (const auto& [viewName, prize] : std::exchange(queue, {})) {
        Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), static_cast<float>(prize.coinOverride));
        Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), static_cast<float>(prize.gemOverride));
        // All the chests carry the skin but only the last has a template, so the skin is unlocked
        // once at most.
        if (prize.rewardTemplate && prize.playerSkin)
            Shortcuts::Get<PlayerSkin>()->UnlockSkin(*prize.playerSkin);
    }
    SaveManager::Instance().SaveGame();
}

} // namespace

void NetworkReminder::Describe(Fields& fields) {
    fields.Required("m_smallChestViewName", m_smallChestViewName);
    fields.Required("m_bigChestViewName", m_bigChestViewName);
    fields.Required("m_skinChestReward", m_skinChestReward);
    fields.Operation("ClaimReward", this, &NetworkReminder::ClaimReward);
}

std::array<int, 3> NetworkReminder::Shares(int total) {
    // The shares only roughly add up to the total: 120 gives 20, 30 and 71. Integer division
    // leaves the first two empty for small totals, so 3 gives 0, 0 and 2.
    return {total / 6, total / 4, Math::RoundToInt(static_cast<float>(total) / 1.7f)};
}

void NetworkReminder::ClaimReward() {
    // A second tap while the view is closing would roll and hand out another three chests.
    if (GetUIView()->IsHiding())
        return;
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const auto coins = Shares(TreasureChestScreen::Roll(parameters.NetworkReminderCoinRewardFormula,
                                                        parameters.TreasureChestCoinRandomPercentage,
                                                        Shortcuts::Get<WorldManager>()->GetCoinMultiplier()));
    const auto gems = Shares(TreasureChestScreen::Roll(parameters.NetworkReminderGemRewardFormula,
                                                       parameters.TreasureChestGemRandomPercentage, 1));
    const std::optional<EPlayerSkinType> skin = Shortcuts::Get<PlayerSkinReference>()->GetRandomUnlockableSkin();

    std::array<TreasureChestScreen::Prize, 3> chests;
    for (std::size_t i = 0; i < chests.size(); ++i) {
        chests[i].coinOverride = coins[i];
        chests[i].gemOverride = gems[i];
        chests[i].playerSkin = skin;
    }
    // With no skin left to unlock, the big chest holds coins and gems only.
    if (skin)
        chests[2].rewardTemplate = m_skinChestReward->Owner();
    const auto queue = std::make_shared<ChestQueue>(ChestQueue{
        {m_smallChestViewName, chests[0]}, {m_smallChestViewName, chests[1]}, {m_bigChestViewName, chests[2]}});
    // Registered before the first chest opens, so that a quit from then on finds the rest. Once
    // all are opened, the handler has nothing to do.
    Engine::Get().OnQuit.Add(this, [queue] { PayUnopened(*queue); });

    GetUIView()->Hide();
    OpenNextChest(queue);
    // `IsPopupValid` compares this count with the maximum: with 3 allowed, the third claim is the
    // last.
    ++Shortcuts::SaveData().NetworkReminderClaimCount;
}

void PlaneModeReminder::Describe(Fields& fields) {
    fields.Operation("OpenNoAdsShop", this, &PlaneModeReminder::OpenNoAdsShop);
}

void PlaneModeReminder::OpenNoAdsShop() {
    // Holding the no-ads product also stops this reminder from being valid.
    Shortcuts::Get<IAPShopScreen>()->OpenShopAtSection(EShopSection::NO_ADS);
}
