#include "modes.h"

#include "arguments.h"
#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "driver.h"
#include "economy/pickups/timed_pickups.h"
#include "engine/canvas/text.h"
#include "engine/render/environment.h"
#include "engine/scene/scene.h"
#include "registry.h"
#include "screens/modes/mode_recaps.h"
#include "screens/modes/upgrade_screen_infinite.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "wallet.h"
#include "world/modes/away_mode.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode_wave_logic.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

namespace {

constexpr float kPickupSight = 8;

Ref<ModeRecap> FindRecap() {
    for (const Ref<ModeRecap>& recap : Scenes::FindAll<ModeRecap>()) {
        if (recap->GetUIView()->IsVisible())
            return recap;
    }
    return nullptr;
}

int ReadNumber(const Object& label) {
    return std::stoi(label.GetComponent<Text>()->GetText());
}

/// Leaves a recap, and holds the game to the amounts that were on the screen.
void LeaveRecap(Driver& driver, bool byGauge) {
    if (!driver.WaitUntil([] { return FindRecap() && FindPressable("Claim"); }, 10))
        Fail("no recap has come");
    driver.Wait(1);
    const Ref<Object> view = FindRecap()->Owner();
    const int shownCoins = ReadNumber(*view->Find("Result/Coins/Amount"));
    const int shownGems = ReadNumber(*view->Find("Result/Gems/Amount"));
    const int coinsBefore = Wallet::Coins();
    const int gemsBefore = Wallet::Gems();

    int dueCoins = shownCoins;
    driver.Execute(byGauge ? "tap Multiply" : "tap Claim");
    if (byGauge) {
        // The arena's gauge pays on top of the claim, and the run's in its place.
        dueCoins = ReadNumber(*view->FindDescendant("Reward")) + (InfiniteMode::IsRunning() ? 0 : shownCoins);
        if (dueCoins <= shownCoins)
            Fail("the gauge offers {} coins, and the claim {}", dueCoins, shownCoins);
        driver.Execute("watch");
    }
    driver.Execute("until state == LOBBY within 10");
    driver.Wait(1.5);
    if (Wallet::Coins() - coinsBefore != dueCoins || Wallet::Gems() - gemsBefore != shownGems)
        Fail("{} coins and {} gems were paid, for {} and {} shown", Wallet::Coins() - coinsBefore,
             Wallet::Gems() - gemsBefore, dueCoins, shownGems);
}

json ArenaStatus() {
    const BonusLevelManager& arena = *Shortcuts::Get<BonusLevelManager>();
    return {{"inside", arena.IsInBonusLevel()},
            {"wave", arena.WaveCount()},
            {"kills", arena.KillCount()},
            {"coins", arena.EarnedCoins()},
            {"gems", arena.EarnedGems()}};
}

json RunStatus() {
    const InfiniteModeWaveLogic& waves = *Shortcuts::Get<InfiniteModeWaveLogic>();
    return {{"inside", InfiniteMode::IsRunning()},
            {"wave", waves.WaveIndex() + 1},
            {"kills", waves.KillCount},
            {"coins", waves.EarnedCoins},
            {"gems", waves.EarnedGems}};
}

json FogStatus() {
    const Environment& air = Environment::Current();
    const auto byte = [](float channel) { return Math::RoundToInt(channel * 255); };
    return {{"depth", Math::RoundToInt((air.fogEnd - air.fogStart) * 10) / 10.0},
            {"color", byte(air.fogColor.r) << 16 | byte(air.fogColor.g) << 8 | byte(air.fogColor.b)}};
}

} // namespace

void AnswerArenaOffer(Driver& driver, bool accept) {
    const Ref<UIView> offer = UIViewManager::GetGetAliveView(AwayMode::kArenaOfferView);
    if (!offer || !offer->IsVisible())
        return;
    driver.Wait(0.6);
    driver.Execute(accept ? "tap EnterArena" : "tap NoThanks");
    if (!accept) {
        driver.Wait(0.6);
        driver.Execute("tap Start");
    }
}

std::optional<VisibleButton> FindUpgradeChoice() {
    if (!UpgradeScreenInfinite::IsOpenToChoice())
        return std::nullopt;
    // He likes them in the order of the enumeration: damage first.
    std::vector<Ref<UpgradeButtonInfinite>> cards = Scenes::FindAll<UpgradeButtonInfinite>();
    std::ranges::sort(cards, {}, [](const auto& card) { return card->UpgradeType(); });
    for (const Ref<UpgradeButtonInfinite>& card : cards) {
        if (card->Owner().Name().starts_with("Choice"))
            return FindPressable(card->Owner().Name());
    }
    return std::nullopt;
}

bool HasFallenInRun() {
    return InfiniteMode::IsRunning() && Shortcuts::Get<PlayerController>()->IsDead();
}

std::optional<Vec3> FindPickup() {
    const Vec3 here = Shortcuts::Get<PlayerController>()->Position();
    std::optional<Vec3> nearest;
    float reach = kPickupSight;
    for (const Ref<TimedPickup>& pickup : Scenes::FindAll<TimedPickup>()) {
        if (const float distance = glm::distance(here, pickup->Position()); distance < reach) {
            reach = distance;
            nearest = pickup->Position();
        }
    }
    return nearest;
}

REGISTER_COMMAND("recap claim", [](Driver& driver, Arguments&) { LeaveRecap(driver, false); });
REGISTER_COMMAND("recap gauge", [](Driver& driver, Arguments&) { LeaveRecap(driver, true); });
REGISTER_GAME_STATUS("arena", ArenaStatus);
REGISTER_GAME_STATUS("run", RunStatus);
REGISTER_GAME_STATUS("fog", FogStatus);
