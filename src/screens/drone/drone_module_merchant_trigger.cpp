/*
 * Decides what the drone merchant sells and when that changes. At start, and in each frame once
 * the time has run out, it draws offers from the worlds' lists into the save, and the counter and
 * the open screen are then redrawn from there. The save holds the offers, the time of the last
 * draw and its world, so a restart or a return keeps the same stock. When a module reaches its top
 * level, its offers are closed without a purchase.
 */
#include "screens/drone/drone_module_merchant_trigger.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/stored_moment.h"
#include "core/util/collection_helper.h"
#include "engine/assets/fields.h"
#include "screens/drone/buy_drone_module_screen.h"
#include "screens/drone/drone_module_merchant_reward_layout.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/drones/drone_manager.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(DroneModuleMerchantTrigger);

namespace {

using Offers = std::vector<DroneModuleSellableInfo>;

constexpr float kAppearSeconds = 0.5f;

WorldManager& Worlds() {
    return *Shortcuts::Get<WorldManager>();
}

bool HasWorldChanged() {
    return Shortcuts::SaveData().LastDroneModuleSellableWorldIndexRefresh != Worlds().GetCurrentWorldIndex();
}

Offers OffersOfWorldsSoFar() {
    Offers offers;
    for (const auto& [start, world] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        // The current world counts too: with index 2, worlds 0, 1 and 2 all contribute.
        if (world->WorldIndex <= Worlds().GetCurrentWorldIndex())
            std::ranges::copy(world->DroneModuleSellables, std::back_inserter(offers));
    }
    return offers;
}

/// At most `count` of the candidates: the first of each rarity, then the rest in their order. A module that can no
/// longer rise is never offered.
Offers Choose(Offers candidates, int count) {
    const DroneManager& drones = *Shortcuts::Get<DroneManager>();
    std::erase_if(candidates, [&](const auto& offer) { return drones.IsDroneModuleMaxLevel(offer.ModuleType); });

    Offers chosen;
    using enum EDroneModuleRarity;
    // For shuffled candidates rare A, common B, rare C and legendary D, this picks B, A and D, and
    // C follows as the rest. A count of 3 keeps B, A and D; a count of 2 keeps B and A, so the
    // legendary is the first of these to go.
    for (const EDroneModuleRarity rarity : {COMMON, RARE, LEGENDARY}) {
        const auto first = std::ranges::find_if(
            candidates, [&](const auto& offer) { return drones.GetDroneModuleRarity(offer.ModuleType) == rarity; });
        if (first != candidates.end()) {
            // Copied before the erase, which makes the iterator invalid.
            chosen.push_back(*first);
            candidates.erase(first);
        }
    }
    std::ranges::copy(candidates, std::back_inserter(chosen));
    // The clamp means resize can only shorten the list; it never pads it with blank offers, and a
    // negative count gives none.
    chosen.resize(std::clamp(count, 0, static_cast<int>(chosen.size())));
    return chosen;
}

} // namespace

void DroneModuleMerchantTrigger::Describe(Fields& fields) {
    MerchantTrigger::Describe(fields);
    fields.Optional("m_maxItemsSold", m_maxItemsSold);
    fields.Required("m_rewardLayout", m_rewardLayout);
}

TimeSpan DroneModuleMerchantTrigger::TimeUntilRefresh() {
    const float interval = Shortcuts::GameParameters().DroneModuleSellerRefreshInterval.Value();
    return StoredMoment(Shortcuts::SaveData().LastDroneModuleSellableRefresh).AddSeconds(interval) - DateTime::Now();
}

int DroneModuleMerchantTrigger::PriceOf(const DroneModuleSellableInfo& offer) {
    // Only prices in the main currency grow with the world. At a multiplier of 1.5, an offer of 20
    // costs 30 in coins but stays at 20 in the other currency.
    const float factor = offer.Currency == Shortcuts::MainCurrency() ? Worlds().GetCoinMultiplier() : 1;
    return Math::RoundToInt(static_cast<float>(offer.Price) * factor);
}

void DroneModuleMerchantTrigger::OnStart() {
    MerchantTrigger::OnStart();
    CheckForModuleRefresh();
    // The check above builds the row only if it drew new offers, so saved ones still need theirs.
    // The row must also exist before the next call, which removes models by index.
    m_rewardLayout->RefreshLayout();
    CloseOffersOfFullModules();
    Shortcuts::Get<DroneManager>()->OnModuleLevelChange.Add(this,
                                                            &DroneModuleMerchantTrigger::CloseOffersOfFullModules);
    if (!Shortcuts::SaveData().DroneData.IsUnlocked) {
        Owner().SetActive(false);
        Shortcuts::Get<DroneManager>()->OnDroneUnlocked.Add(this, &DroneModuleMerchantTrigger::OnDroneUnlocked);
    }
}

void DroneModuleMerchantTrigger::OnDroneUnlocked() {
    // The flight to the next world unlocks the drone in the frame in which this one is destroyed.
    if (Owner().IsDestroyed())
        return;
    Owner().SetActive(true);
    Tween::Scale(Owner(), Owner().LocalScale(), kAppearSeconds).From(0).Ease(Ease::OutBack);
}

void DroneModuleMerchantTrigger::CheckForModuleRefresh() {
    // Fewer offers than he has room for are all that he could find, and no reason to draw again.
    const auto& offers = Shortcuts::SaveData().LastDroneModuleSellableInfos;
    // More offers than he has room for, such as four when the limit is three, also lead to a new
    // draw.
    if (HasWorldChanged() || offers.empty() || TimeUntilRefresh() <= TimeSpan() || std::ssize(offers) > m_maxItemsSold)
        RefreshSellableModules(HasWorldChanged());
}

void DroneModuleMerchantTrigger::OnUpdate() {
    if (TimeUntilRefresh() > TimeSpan())
        return;
    // The draw stamps the current time, which starts the wait afresh.
    RefreshSellableModules(HasWorldChanged());
    RefreshScreen();
}

void DroneModuleMerchantTrigger::CloseOffersOfFullModules() {
    const auto& offers = Shortcuts::SaveData().LastDroneModuleSellableInfos;
    for (int index = 0; index < std::ssize(offers); ++index) {
        // The order of the two tests matters: the exchange marks the offer, so it may run only for
        // a full module. It returns the old flag, so an offer that was already sold does not have
        // its model shrunk again.
        if (Shortcuts::Get<DroneManager>()->IsDroneModuleMaxLevel(offers[index]->ModuleType) &&
            !std::exchange(offers[index]->Sold, true))
            m_rewardLayout->OnModuleBought(index);
    }
    RefreshScreen();
}

void DroneModuleMerchantTrigger::RefreshScreen() const {
    if (const Ref<UIView> view = UIViewManager::GetGetAliveView(m_upgradeScreenName); view && view->IsVisible())
        view->GetComponent<BuyDroneModuleScreen>()->RefreshButtons();
}

void DroneModuleMerchantTrigger::RefreshSellableModules(bool isWorldFirstRefresh) {
    Offers candidates =
        isWorldFirstRefresh ? Worlds().CurrentWorldDefinition()->DroneModuleSellables : OffersOfWorldsSoFar();
    // Choose takes the first of each rarity and keeps the order of the rest, so this shuffle is
    // the only source of chance in the draw.
    CollectionHelper::Shuffle(candidates);

    GameSaveData& save = Shortcuts::SaveData();
    save.LastDroneModuleSellableRefresh = DateTime::Now();
    // From here on HasWorldChanged is false, which is why callers ask it beforehand and pass the
    // answer in.
    save.LastDroneModuleSellableWorldIndexRefresh = Worlds().GetCurrentWorldIndex();
    save.LastDroneModuleSellableInfos.clear();
    for (DroneModuleSellableInfo& offer : Choose(std::move(candidates), m_maxItemsSold)) {
        offer.Sold = false;
        // Each draw makes new objects, so a button still holding an old offer cannot alter one of
        // these.
        save.LastDroneModuleSellableInfos.push_back(std::make_shared<DroneModuleSellableInfo>(offer));
    }
    m_rewardLayout->RefreshLayout();
}

void DroneModuleMerchantTrigger::OnPlayerEnter() {
    MerchantTrigger::OnPlayerEnter();
    // The screen is given this merchant so that a purchase can reach the models on his counter.
    UIViewManager::GetView(m_upgradeScreenName)->GetComponent<BuyDroneModuleScreen>()->Setup(this);
}
