/*
 * Runs the first world's tutorial as one long routine that awaits its steps in a fixed order. A
 * step shows an arrow or a view, waits on an object from ftue_steps, tidies up and writes a tag
 * into the save. Progress lives in those tags and not in the routine, so after a restart the
 * routine goes through the finished steps again without waiting. What the steps hide, pause or
 * hold is shared with the rest of the game, so Stop has to give it back when the routine is cut
 * off halfway.
 */
#include "world/tutorial/ftue_manager.h"

#include "combat/player/player_controller.h"
#include "core/camera/camera_manager.h"
#include "core/camera/h_camera_follower.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "screens/story/narrator_dialogue_screen.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/base/section.h"
#include "world/tutorial/ftue_arrow.h"
#include "world/tutorial/ftue_steps.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(FTUEManager, 1);

namespace {

// These strings are stored in the save's FTUETags, so renaming one makes existing saves lose that
// step.
constexpr const char* kGameStarted = "GameStarted";
constexpr const char* kMoneyFirstSection = "MoneyFirstSection";
constexpr const char* kUnlockFirstSection = "UnlockFirstSection";
constexpr const char* kBoughtUpgrade = "BoughtUpgrade";
constexpr const char* kGameStarted2 = "GameStarted2";
constexpr const char* kRepairBarricade = "RepairBarricade";
constexpr const char* kGameStarted3 = "GameStarted3";
constexpr const char* kUnlockSecondSection = "UnlockSecondSection";
constexpr const char* kEquipShotgun = "EquipShotgun";
constexpr const char* kUnlockThirdSection = "UnlockThirdSection";

constexpr const char* kFirstSection = "Z1-2";
constexpr const char* kSecondSection = "Z1-3";
constexpr const char* kThirdSection = "Z1-4";
constexpr const char* kCourtyardTurrets[] = {"T1-1", "T1-2"};
constexpr const char* kWeaponScreen = "NewWeaponUpgrades";

/// Whoever got further than this without the tutorial does not need it.
constexpr int kLastBeginnerLevelIndex = 3;
constexpr int kFirstSectionCoins = 15;
constexpr float kCloseUpBlendSeconds = 2;
constexpr float kCloseUpSeconds = 1.5f;
/// Within them a repair drone has reached the farthest gate.
constexpr float kRepairDroneSeconds = 5;

TokenStack& PreventMove() {
    return Shortcuts::Get<PlayerController>()->PreventMove;
}

// A world without this section is passed over silently.
void SetSectionHidden(const std::string& id, bool hidden) {
    if (const Ref<Section> section = Section::Find(id))
        section->SetHidden(hidden);
}

/// Nothing is for sale while the player cannot see what he has.
void SetCoinsShown(bool shown, bool instantly) {
    UIViewManager::ChangeViewVisibility("CoinScreen", shown, instantly);
    for (const char* turret : kCourtyardTurrets)
        SetSectionHidden(turret, !shown);
}

void HideWhatSells() {
    SetCoinsShown(false, true);
    SetSectionHidden(kFirstSection, true);
    // Its pad is in the courtyard too, and would be the only one to show, before there is a coin counter.
    SetSectionHidden(kSecondSection, true);
}

void SwitchCamera(const Ref<CameraHandler>& handler) {
    Shortcuts::Get<QCameraManager>()->SwitchToNewCamera(handler, kCloseUpBlendSeconds, EasingType::QUAD_OUT);
}

bool IsInLobby() {
    return Shortcuts::GameStateManager().State() == EGameState::LOBBY;
}

/// A step may end during a level, where the button has no business.
void ShowStartButton(bool instantly = false) {
    if (IsInLobby())
        UIViewManager::ShowView("StartButton", instantly);
}

} // namespace

// Adding a tag twice leaves one entry, so steps may tag again each time the routine passes through
// them.
void FTUEManager::AddTag(std::string_view tag) {
    if (!HasTag(tag))
        Shortcuts::SaveData().FTUETags.emplace_back(tag);
}

bool FTUEManager::HasTag(std::string_view tag) {
    return std::ranges::count(Shortcuts::SaveData().FTUETags, tag) > 0;
}

bool FTUEManager::IsCompleted() {
    return HasTag(kUnlockThirdSection);
}

void FTUEManager::Describe(Fields& fields) {
    fields.Required("m_startLine", m_startLine);
}

// The singleton is set first because WaitForWeaponHolderReached finds this manager through
// Shortcuts. The handle is kept so that Stop can end the routine.
void FTUEManager::OnStart() {
    Shortcuts::InitSingleton(this);
    m_tutorial = StartRoutine(StartFTUE());
    Shortcuts::Get<WorldManager>()->OnLoadNewWorld.Add({this, &FTUEManager::OnLoadNewWorld});
}

void FTUEManager::OnLoadNewWorld() {
    // The steps that are left would hide the start button and point at places of the world that has gone.
    if (Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex() != 0)
        Stop();
}

// Without the first coins' tag, level index 3 still gets the tutorial and index 4 does not; with
// the tag, the level no longer matters. Returning here happens before anything is hidden, so
// nothing has to be restored.
Routine FTUEManager::StartFTUE() {
    if (Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex() != 0 ||
        (!HasTag(kMoneyFirstSection) && Shortcuts::LevelManager().CurrentLevelIndex() > kLastBeginnerLevelIndex))
        co_return;
    co_await NextFrame();
    // The intro ends in the courtyard, and shows it as the player will find it.
    if (!HasTag(kGameStarted))
        HideWhatSells();
    co_await WaitForScenarioEnd();

    // With the tags up to kUnlockFirstSection saved, for example, the first three steps fall
    // through and the routine comes to rest in UpgradeWeapon, waiting for the shop.
    co_await TeachMoving();
    co_await EarnFirstCoins();
    co_await OpenFirstSection();
    co_await UpgradeWeapon();
    co_await PlayLevel(kGameStarted2, kRepairBarricade);
    co_await RepairBarricade();
    co_await PlayLevel(kGameStarted3, kUnlockSecondSection);
    ShowStartButton();
    co_await OpenSection(kSecondSection, "second_section", kUnlockSecondSection);
    co_await FindShotgun();
    co_await OpenSection(kThirdSection, "third_section", kUnlockThirdSection);
}

Routine FTUEManager::TeachMoving() {
    UIViewManager::HideView("StartButton", true);
    // Needed again here, since a save that has kGameStarted skips the call in StartFTUE.
    HideWhatSells();
    // The constructor notes where the player stands, so the distance counts from this line. The
    // tag is that of the first coins, so moving is asked for again until they have been earned.
    const WaitForMovement movement(kMoneyFirstSection);
    if (movement.keepWaiting())
        UIViewManager::ShowView("MoveFTUE");
    co_await movement;
    UIViewManager::HideView("MoveFTUE");
}

// The tag is taken by value, so the coroutine keeps its own copy while it is suspended. The
// narrator speaks only if there is something to wait for; HideArrow ends both the arrow and the
// line.
Routine FTUEManager::AskForStart(std::string tag) {
    ShowStartButton();
    ShowArrow("start_button");
    const WaitForGameStart start(tag);
    if (start.keepWaiting())
        m_startLine->Say();
    co_await start;
    HideArrow();
}

Routine FTUEManager::EarnFirstCoins() {
    co_await AskForStart(kMoneyFirstSection);
    // This only records that a first level was begun. The wait above goes by kMoneyFirstSection,
    // so whoever quits during that level is asked to start again.
    AddTag(kGameStarted);
    UIViewManager::HideView("StartButton", true);

    co_await WaitForLobby(kUnlockFirstSection);
    SetCoinsShown(true, false);
    // Coins that were earned before a restart may be in the section by now, and are not asked for again.
    if (!HasTag(kMoneyFirstSection))
        co_await WaitForMoney(kFirstSectionCoins, kUnlockFirstSection);
    // The player may have gone into another level while the coins were still short, and the
    // section is to be shown from the lobby.
    co_await WaitForLobby(kUnlockFirstSection);
    // The lobby has brought the button back; the room comes first.
    UIViewManager::HideView("StartButton", true);
    AddTag(kMoneyFirstSection);
}

Routine FTUEManager::OpenFirstSection() {
    SetSectionHidden(kFirstSection, false);
    ShowArrow("first_section");
    // The tag is checked apart from the wait, because WaitForSectionUnlock believes a locked
    // record over a saved tag.
    if (!HasTag(kUnlockFirstSection)) {
        co_await ShowCloseUp();
        // With no section, record or tag, the wait would never end, so a missing section counts as
        // done.
        if (Section::Find(kFirstSection))
            co_await WaitForSectionUnlock(kFirstSection, kUnlockFirstSection);
    }
    AddTag(kUnlockFirstSection);
    HideArrow();
}

// Looks for a camera beside the arrow, under the parent of its object, and does nothing if there
// is no arrow or no camera. The pause and the movement lock are both held in this manager's name,
// which lets Stop release them if the routine ends during the wait.
Routine FTUEManager::ShowCloseUp() {
    const Ref<CameraHandler> closeUp =
        m_arrow ? m_arrow->Owner().Parent()->GetComponentInChildren<CameraHandler>() : nullptr;
    if (!closeUp)
        co_return;
    Shortcuts::Get<PauseManager>()->AddPauseToken(this);
    SwitchCamera(closeUp);
    PreventMove().AddToken(this);
    co_await RealSeconds(kCloseUpSeconds);
    SwitchCamera(Shortcuts::Get<HCameraFollower>());
    Shortcuts::Get<PauseManager>()->RemovePauseToken(this);
    PreventMove().RemoveToken(this);
}

Routine FTUEManager::UpgradeWeapon() {
    // The tag has to be ruled out before going in, since WaitForFirstWeaponUpgrade keeps waiting
    // for as long as it is saved.
    if (!HasTag(kBoughtUpgrade) && !Shortcuts::SaveData().FirstWeaponUpgraded) {
        ShowArrow("merchant");
        co_await WaitForEnterShop(kWeaponScreen, kBoughtUpgrade);
        HideArrow();
        PreventMove().AddToken(this);
        co_await WaitForFirstWeaponUpgrade(kBoughtUpgrade);
        PreventMove().RemoveToken(this);
        UIViewManager::HideView(kWeaponScreen);
    }
    AddTag(kBoughtUpgrade);
    // TeachMoving hides this section on each run, so it must be shown even when the upgrade was
    // bought long ago.
    SetSectionHidden(kSecondSection, false);
}

// Only starting the level is required; whether it was won is not checked. The started tag skips
// the request, and the next step's tag skips the wait for the lobby.
Routine FTUEManager::PlayLevel(std::string startedTag, std::string nextTag) {
    co_await AskForStart(startedTag);
    AddTag(startedTag);
    co_await WaitForLobby(nextTag);
}

Routine FTUEManager::RepairBarricade() {
    const WaitForRepair repair(kRepairBarricade);
    // The player is asked only for what the repair drones leave.
    const float patienceEnd = Time::Now() + kRepairDroneSeconds;
    // Ends when nothing needs repair, when a level starts or when the five seconds are over,
    // whichever comes first. If a level starts first, the step is tagged without asking for the
    // repair.
    co_await Until([&] { return !repair.keepWaiting() || !IsInLobby() || Time::Now() >= patienceEnd; });
    if (repair.keepWaiting() && IsInLobby()) {
        // No new level can be started from the button until the repair is done; the next
        // AskForStart shows it again.
        UIViewManager::HideView("StartButton", true);
        ShowArrow("repair");
        co_await repair;
        HideArrow();
    }
    AddTag(kRepairBarricade);
}

// The arrow depends on whether the section can be unlocked at this moment, and is not reconsidered
// during the wait. A section that is not found is tagged at once, so the tutorial goes on.
Routine FTUEManager::OpenSection(std::string sectionId, std::string arrowId, std::string tag) {
    if (const Ref<Section> section = Section::Find(sectionId)) {
        if (section->CanUnlockSection)
            ShowArrow(arrowId);
        if (!HasTag(tag))
            co_await WaitForSectionUnlock(sectionId, tag);
    }
    AddTag(tag);
    HideArrow();
}

Routine FTUEManager::FindShotgun() {
    ShowArrow("shotgun");
    if (Shortcuts::GameParameters().EnableShotgunFTUE)
        co_await WaitForWeaponHolderReached(kEquipShotgun);
    AddTag(kEquipShotgun);
    HideArrow();
}

// Only the latest arrow is remembered, so each step hides its own before another is shown.
void FTUEManager::ShowArrow(std::string_view id) {
    m_arrow = FTUEArrow::SpawnArrow(id);
}

void FTUEManager::HideArrow() {
    m_startLine->Hush();
    if (m_arrow)
        m_arrow->Owner().SetActive(false);
}

void FTUEManager::CutShort() {
    // A new step's tag must be added here too, or a tutorial that was cut short would stop at that
    // step after a restart.
    for (const char* tag : {kGameStarted, kMoneyFirstSection, kUnlockFirstSection, kBoughtUpgrade, kGameStarted2,
                            kRepairBarricade, kGameStarted3, kUnlockSecondSection, kEquipShotgun, kUnlockThirdSection})
        AddTag(tag);
    Shortcuts::SaveData().FirstWeaponUpgraded = true;
    Shortcuts::SaveData().FirstTimeWeaponUIClosed = true;
    Stop();
}

void FTUEManager::Stop() {
    if (!m_tutorial)
        return;

    // The routine ends before anything is restored, so it cannot hide things again afterwards.
    m_tutorial.Stop();
    HideArrow();
    Shortcuts::Get<PauseManager>()->RemovePauseToken(this, false);
    // Both the close-up and the weapon upgrade hold this token. Only the close-up moves the
    // camera, but going back to the follower suits both.
    if (PreventMove().IsHeldBy(this)) {
        PreventMove().RemoveToken(this);
        SwitchCamera(Shortcuts::Get<HCameraFollower>());
    }
    // These two and the courtyard turrets, which return with the coins, are what HideWhatSells
    // hid; the third section was never hidden.
    SetSectionHidden(kFirstSection, false);
    SetSectionHidden(kSecondSection, false);
    UIViewManager::HideView("MoveFTUE", true);
    SetCoinsShown(true, true);
    ShowStartButton(true);
}
