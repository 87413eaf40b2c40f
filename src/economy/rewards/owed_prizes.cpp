/*
 * Keeps winnings that have yet to reach the player and can pay them without an animation. The
 * record passes through the save by way of `Describe`, and `Load` fetches it. `Context` supplies
 * the factors on which an amount depends, so a payment by `PayUnseen` can use the same ones as a
 * payment on screen.
 */
#include "economy/rewards/owed_prizes.h"

#include "core/items/inventory.h"
#include "core/save/save_slot_data.h"
#include "economy/rewards/currency_rewards.h"
#include "engine/assets/fields.h"
#include "world/worlds/world_manager.h"

REGISTER_TYPE(OwedPrizes);

// Coins and Gems stay as they are, so a second call pays again. The caller has to clear them in
// its record.
void Earnings::Pay() const {
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), static_cast<float>(Coins));
    Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), static_cast<float>(Gems));
}

void Earnings::Describe(Fields& fields) {
    fields.Optional("Coins", Coins);
    fields.Optional("Gems", Gems);
}

std::shared_ptr<OwedPrizes> OwedPrizes::Load() {
    return LoadModuleRecord<OwedPrizes>();
}

void OwedPrizes::Describe(Fields& fields) {
    fields.Optional("Unpaid", Unpaid);
    fields.Optional("PiggyBankGems", PiggyBankGems);
    fields.Optional("HuntStep", HuntStep);
    fields.Optional("IsStreakLost", IsStreakLost);
    fields.Optional("WheelRewardId", WheelRewardId);
    fields.Optional("StreakGate", StreakGate);
    fields.Optional("TrialWeapon", TrialWeapon);
    fields.Optional("TrialGames", TrialGames);
}

RewardBase::OverrideData OwedPrizes::Context(std::string origin) {
    RewardBase::OverrideData context;
    context.MainCurrencyFactor = Shortcuts::Get<WorldManager>()->GetCoinMultiplier();
    context.CurrencyFXDisplayQuantityText = true;
    context.DroneProgressBarAnimDelay = 0.1f;
    context.Origin = std::move(origin);
    return context;
}

void OwedPrizes::PayUnseen(RewardBase& reward, const RewardBase::OverrideData& overrideData) {
    // A currency's own claim pays through its effect, which is not there once the screen has gone.
    // Its amount, with the factors of the context applied, therefore goes straight to the wallet.
    if (const auto* money = dynamic_cast<const CurrencyRewardBase*>(&reward))
        Shortcuts::Inventory().AddMoney(money->Currency(), static_cast<float>(money->GetAmount(overrideData)));
    else
        reward.Claim(overrideData, nullptr);
}
