/*
 * Collects by touch what the lobby gives away, and picks the moments in a fight to use a powerup,
 * the tank or the panic button. Nearly every step goes through Press, which finds a button, taps
 * it and deals with a video that starts; a missing button makes it return false, and the step is
 * skipped. The lobby errands end by returning to the lobby, so the next can start from there. In a
 * fight, WantsHelp chooses a button and CallHelp taps it, so they must be called in that order.
 */
#include "collector.h"

#include "buttons.h"
#include "combat/player/player_controller.h"
#include "combat/powerups/powerups_manager.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "driver.h"
#include "economy/chests/treasure_chest_object.h"
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "engine/base/time.h"
#include "engine/scene/scene.h"
#include "pilot.h"
#include "powerups.h"
#include "screens/lobby/reward_marker.h"
#include "screens/powerups/powerup_buttons.h"
#include "services/ads/dasko_tolva_ad_handler.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "ui_framework/widgets/view_utilities.h"

namespace {

// Also how long Press gives a video to start after a tap.
constexpr double kPanelSeconds = 0.6;
constexpr double kFlyInSeconds = 4;
constexpr double kLongestClaimSeconds = 12;
constexpr double kLongestWalkSeconds = 30;
constexpr double kSecondsBetweenHelp = 4;
constexpr int kMostClaimsInATab = 8;
constexpr std::size_t kCrowd = 12;
constexpr float kTooClose = 2.5f;

template <class Marker>
bool IsLit() {
    return std::ranges::any_of(Scenes::FindAll<Marker>(), [](const auto& marker) { return marker->IsLit(); });
}

bool IsCornered() {
    const Vec3 here = Shortcuts::Get<PlayerController>()->Position();
    // A zombie that is in no room is ignored, however near it stands.
    return std::ranges::any_of(Shortcuts::Get<CrowdController>()->Zombies(), [here](const ZombiePtr& zombie) {
        return !zombie->CurrentRooms.empty() && glm::distance(here, zombie->Position()) < kTooClose;
    });
}

/// A chest's panel or its opening has paused the game.
bool IsHeldByChest() {
    return std::ranges::any_of(std::array{"ChestUnlock", "ChestReward", "BigChestReward"}, [](const char* name) {
        const Ref<UIView> view = UIViewManager::GetGetAliveView(name);
        return view && view->IsVisible() && !view->IsHiding();
    });
}

bool IsTankReady() {
    const double waited = (DateTime::Now() - Shortcuts::SaveData().LastTankUseTime).TotalSeconds();
    return waited > Shortcuts::GameParameters().TankCooldown.Value();
}

} // namespace

void Collector::GoRound() {
    ClaimDailyMenu();
    EmptyPiggyBank();
    SpinWheel();
    WatchForGems();
    for (const Ref<TreasureChestObject>& chest : Scenes::FindAll<TreasureChestObject>()) {
        // The list was made before the first visit, so an entry may be empty by the time its turn
        // comes.
        if (chest)
            VisitChest(*chest);
    }
}

void Collector::ReturnToLobby() {
    m_driver.Execute(m_watchesVideos ? "lobby videos" : "lobby");
}

void Collector::CallAlly() {
    Press("Ally");
}

void Collector::CatchBubble() {
    // The special bubble is tried only when there is no ordinary one to press.
    if (m_watchesVideos && (Press("Bubble") || Press("SpecialBubble")))
        m_driver.Wait(kFlyInSeconds);
}

void Collector::ClaimDailyMenu() {
    if (!IsLit<MenuNotifMarker>() || !Press("OpenMissions"))
        return;
    for (const char* tab : {"MissionsTab", "AchievementsTab"}) {
        Press(tab);
        for (int claims = 0; claims < kMostClaimsInATab; ++claims) {
            // A tab is done at the first turn that finds nothing to press; the limit of eight
            // keeps a button that stays on show from holding the loop.
            if (!Press("Collect") && !(m_watchesVideos && Press("SkipWait")))
                break;
        }
    }
    if (IsLit<RewardMarker>() && Press("CalendarTab")) {
        // The save counts the days already taken, so with 2 saved the buttons to press are Day3
        // and VipDay3. One that cannot be pressed is passed over.
        const int day = Shortcuts::SaveData().DailyRewardDay + 1;
        Press(fmt::format("Day{}", day));
        Press(fmt::format("VipDay{}", day));
    }
    ReturnToLobby();
}

void Collector::EmptyPiggyBank() {
    const PiggyBankManager& bank = *Shortcuts::Get<PiggyBankManager>();
    // Worth opening from half full: 50 gems of 100 will do, 49 will not.
    if (2 * bank.GetStoredGems() < bank.GetMaxGemsStorage() || !Press("OpenPiggyBank"))
        return;
    Press("EmptyPiggyBank");
    ReturnToLobby();
}

void Collector::SpinWheel() {
    const GameSaveData& save = Shortcuts::SaveData();
    // The first spin may be free without being counted among the free spins in the save, so it
    // needs its own test.
    const bool isFirstFree = save.WheelSpinCountTotal == 0 && Shortcuts::GameParameters().WofFirstSpinFree;
    if ((!isFirstFree && save.FreeWheelOfFortuneSpins == 0) || !Press("OpenWheel"))
        return;
    if (Press("Spin"))
        m_driver.WaitUntil([] { return FindPressable("Continue").has_value(); }, kLongestClaimSeconds);
    ReturnToLobby();
}

void Collector::WatchForGems() {
    if (!m_watchesVideos || !Press("OpenShop"))
        return;
    for (int videos = 0; videos < Shortcuts::GameParameters().MaxGemsRVBeforeRecharge.Value(); ++videos)
        Press("FreeGems");
    ReturnToLobby();
}

void Collector::VisitChest(const TreasureChestObject& chest) {
    const ChestData& data = Shortcuts::SaveData().AllChestData.at(chest.UniqueId());
    // Walking to a chest whose timer still runs gains nothing without videos; with them, OpenNow
    // may be on offer there.
    if (!m_watchesVideos && data.IsChestTimerStarted && DateTime::Now() < data.ChestOpenEndTime)
        return;
    const Vec3 place = chest.Position();
    // Ends when a chest's view comes up or after thirty seconds. The walk is made in short
    // stretches so that a panel opened on the way can be closed before each.
    for (const double end = Time::RealNow() + kLongestWalkSeconds; !IsHeldByChest() && Time::RealNow() < end;) {
        // A merchant in whose circle he paused.
        Press("Close");
        WalkTo(m_driver, place, 2);
    }
    m_driver.Wait(kPanelSeconds);
    // The second button is tried only if the first is missing. When neither these nor a video
    // opens the chest, its timer is started instead.
    bool isOpening = Press("OpenReady") || Press("Open");
    for (int videos = 0; m_watchesVideos && videos < kMostClaimsInATab && Press("OpenNow"); ++videos)
        isOpening = true;
    if (isOpening)
        m_driver.WaitUntil([] { return FindPressable("Claim").has_value(); }, kLongestClaimSeconds);
    else
        Press("StartTimer");
    m_driver.Wait(1);
    ReturnToLobby();
}

void Collector::ChoosePowerup() {
    if (!WaitForPowerupChoice(m_driver))
        return;
    const auto slots =
        UIViewManager::GetView(PowerupsManager::kSelectionView)->GetComponentInChildren<ChildOrderRandomizer>();
    constexpr std::string_view kPrefix = "Slot_";
    // The slots are shuffled, so the card is found by its place: the first child for a player
    // without videos, the second for one with them. A child named Slot_2 leads to the button
    // Card_2.
    if (slots)
        Press("Card_" + slots->Owner().Child(m_watchesVideos ? 1 : 0)->Name().substr(kPrefix.size()));
}

bool Collector::WantsHelp() {
    const PlayerController& player = *Shortcuts::Get<PlayerController>();
    if (Time::RealNow() < m_nextHelpTime || player.IsTankEquipped() || player.IsDead())
        return false;
    const bool isCornered = IsCornered();
    // A zombie close by is enough for the powerup, and so are twelve anywhere. The tank and the
    // panic button below need one close by.
    const bool isCrowded = isCornered || Shortcuts::Get<CrowdController>()->Zombies().size() >= kCrowd;
    const auto isUsable = [](const auto& button) { return button->CanPowerupBeUsed(); };
    if (isCrowded && player.IsPowerupSelected() && std::ranges::any_of(Scenes::FindAll<PowerupButton>(), isUsable) &&
        FindPressable("Powerup"))
        m_help = "Powerup";
    else if (isCornered && IsTankReady() && FindPressable("Tank"))
        m_help = "Tank";
    else if (isCornered && m_watchesVideos && FindPressable("Panic"))
        m_help = "Panic";
    else
        return false;
    return true;
}

void Collector::CallHelp() {
    if (const std::optional<VisibleButton> button = FindPressable(m_help))
        m_driver.Tap(button->point);
    if (m_help == "Panic" && m_driver.WaitUntil(&DaskoTolvaAdHandler::IsAdPlaying, 0.2))
        m_driver.Execute("watch");
    // The pause starts even if the button had vanished, so help is not asked for again at once.
    m_nextHelpTime = Time::RealNow() + kSecondsBetweenHelp;
}

bool Collector::Press(std::string_view button) {
    const std::optional<VisibleButton> found = FindPressable(button);
    if (!found)
        return false;
    m_driver.Tap(found->point);
    if (m_driver.WaitUntil(&DaskoTolvaAdHandler::IsAdPlaying, kPanelSeconds)) {
        // Without videos, the "lobby" command is the way out of one that has started.
        m_driver.Execute(m_watchesVideos ? "watch" : "lobby");
        m_driver.Wait(kPanelSeconds);
    }
    // Waits for the game to take touches again, so that the next tap is not lost. The outcome is
    // ignored: true only means that the button was there and was tapped.
    m_driver.WaitUntil([] { return !Shortcuts::Get<InputBlocker>()->IsInputBlocked(); }, kLongestClaimSeconds);
    return true;
}
