// The pages that edit the player's progress, and the one that repaints the base.

#include "combat/player/player_controller.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "debug/pages/debug_page.h"
#include "debug/parameters/game_parameter_layout_helper.h"
#include "debug/parameters/game_parameters_list_ui.h"
#include "economy/missions/mission_manager.h"
#include "economy/skins/player_skin.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/weapon_manager.h"
#include "world/drones/drone.h"
#include "world/drones/drone_manager.h"
#include "world/worlds/game_color_manager.h"

namespace {

constexpr float kLevelWidth = 32;
constexpr float kEquipWidth = 42;
constexpr float kActionWidth = 80;

GameSaveData& Save() {
    return Shortcuts::SaveData();
}

// Serves both as the text of a row and as the name of its scope.
template <class E>
std::string LowerName(E value) {
    return Strings::ToLower(EnumName(value));
}

/// Begins a row with a label that leaves this much room at its right end, and goes on there.
void LabelBefore(float width, std::string_view text) {
    BetterGUI::Label(text, Color::White(), BetterGUI::WidthLeft(width));
    BetterGUI::AlignRight(width);
}

/// Other code indexes lists with these numbers at once, so one out of range is not taken.
void DrawNumber(const std::string& label, int& value, int max = std::numeric_limits<int>::max()) {
    LabelBefore(kActionWidth, label);
    // The label also names the field. With a maximum of 6, typing 7 or -1 leaves the old value as
    // it was.
    if (const int typed = GameParameterLayoutHelper::IntField(label, value, kActionWidth); typed >= 0 && typed <= max)
        value = typed;
}

/// Hours, minutes and seconds; in the past, each has its own minus sign.
std::string TimeUntil(DateTime time) {
    // Division and remainder both round toward zero, so the parts of a past time are all negative
    // or zero: 3725 seconds ahead gives 01:02:05, and 3725 seconds ago gives -01:-02:-05. Hours
    // are not wrapped into days, so 90000 seconds gives 25:00:00.
    const auto seconds = static_cast<std::int64_t>((time - DateTime::Now()).TotalSeconds());
    const auto part = [](std::int64_t value) { return fmt::format("{}{:02}", value < 0 ? "-" : "", std::abs(value)); };
    return fmt::format("{}:{}:{}", part(seconds / 3600), part(seconds / 60 % 60), part(seconds % 60));
}

// Edits the colour manager directly and keeps no copy, so it shows changes made elsewhere. Nothing
// here is written to the save.
class EnvironmentDebugMenu : public GameDebugPage {
public:
    EnvironmentDebugMenu() : GameDebugPage("Environment", kTools) {}

private:
    using Colors = GameColorManager;
    // Pairs a getter with its setter as member pointers, so that one loop can edit all the
    // colours. A further colour needs only a row in the table.
    struct Paint {
        const char* label;
        Color (Colors::*get)() const;
        void (Colors::*set)(Color);
    };
    static constexpr Paint kPaints[] = {{"Fog Color", &Colors::FogColor, &Colors::SetFogColor},
                                        {"Ground Outside", &Colors::GroundColor, &Colors::SetGroundColor},
                                        {"Inside Ground", &Colors::GroundInsideColor, &Colors::SetGroundInsideColor},
                                        {"Interactable", &Colors::InteractableColor, &Colors::SetInteractableColor},
                                        {"Wall Color", &Colors::WallColor, &Colors::SetWallColor},
                                        {"Fence Color", &Colors::FenceColor, &Colors::SetFenceColor},
                                        {"Decoration Color", &Colors::DecorationColor, &Colors::SetDecorationColor},
                                        {"Rock Color", &Colors::RockColor, &Colors::SetRockColor}};

    void Draw() override {
        Colors& colors = *Shortcuts::Get<Colors>();
        // The manager stores whether the ground is enabled while the toggle says whether it is
        // hidden, so the flag is turned round on the way in and again on the way out.
        if (bool hidden = !colors.GroundEnabled(); BetterGUI::Toggle("Hide ground outside", hidden))
            colors.SetGroundEnabled(!hidden);
        if (bool hidden = !colors.OutsideDecorationEnabled(); BetterGUI::Toggle("Hide decorations outside", hidden))
            colors.SetOutsideDecorationEnabled(!hidden);
        // The colour is written back in each frame, changed or not, so the setters run for as long
        // as the page is drawn.
        for (const Paint& paint : kPaints)
            (colors.*paint.set)(GameParametersListUI::DrawColor(paint.label, (colors.*paint.get)()));
    }
};

// Edits the save's drone record and keeps the drone in the scene in step with it.
class DroneDebugMenu : public GameDebugPage {
public:
    DroneDebugMenu() : GameDebugPage("Drone", kCheats) {}

private:
    void Draw() override {
        DroneManager& drones = *Shortcuts::Get<DroneManager>();
        // The toggle writes to the save itself and reports a change. Any drone in the scene goes
        // first in both cases, so unlocking leaves one drone and not two, and locking leaves none.
        if (BetterGUI::Toggle("Unlocked", Save().DroneData.IsUnlocked)) {
            if (const Ref<Drone> old = Shortcuts::Get<Drone>())
                old->Owner().Destroy();
            if (Save().DroneData.IsUnlocked)
                Instantiate(drones.DroneTemplate);
        }
        BetterGUI::Label("<b>Modules:</b>");
        // Only modules with a record in the save are listed.
        for (const auto& [type, module] : Save().DroneModulesData)
            BetterGUI::Scope(LowerName(type), [&] { DrawModule(drones, type, module); });
    }

    static void DrawModule(DroneManager& drones, EDroneModuleType type, const DroneModuleData& module) {
        BetterGUI::Label(fmt::format("Lv.{}", module.Level), Color::White(), kLevelWidth);
        BetterGUI::SameLine();
        // The room on the right holds three buttons and two gaps: 42 + 2 * (4 + 22) = 94.
        LabelBefore(kEquipWidth + 2 * (kGap + kSmallButton),
                    fmt::format("{0} ({1})", LowerName(type), module.Quantity));
        if (ButtonIf(type != Save().DroneData.EquippedModule, "Equip", kEquipWidth)) {
            // A module the player has none of is granted once before it is equipped, so the
            // equipped module is one that is owned.
            if (module.Quantity == 0)
                drones.IncreaseModuleQuantity(type, 1);
            drones.EquipModule(type);
        }
        BetterGUI::SameLine(kGap);
        if (BetterGUI::RepeatButton("+", kSmallButton))
            drones.IncreaseModuleQuantity(type, 1);
        BetterGUI::SameLine(kGap);
        BetterGUI::Enabled(module.Quantity > 0, [&] {
            // The count is tested at the press as well as for the disabled look, since a held
            // button goes on repeating and the count must not fall below zero.
            if (BetterGUI::RepeatButton("-", kSmallButton) && module.Quantity > 0)
                drones.IncreaseModuleQuantity(type, -1);
        });
    }
};

// Keeps a text for each upgrade between frames, so that a half-typed number survives until its
// button is pressed.
class GlobalUpgradesDebugMenu : public GameDebugPage {
public:
    GlobalUpgradesDebugMenu() : GameDebugPage("Global Upgrades", kCheats) {}

private:
    void Draw() override {
        UpgradeSystem& upgrades = *Shortcuts::Get<UpgradeSystem>();
        for (const EUpgradeType type : EnumValues<EUpgradeType>()) {
            const std::string name(EnumName(type));
            const int level = upgrades.GetUpgradeLevel(type);
            // Only the first draw fills the text from the level. If the level was 3 then and rises
            // to 5 in play, the label says 5 and the field still says 3, so typing is not
            // overwritten.
            std::string& text = m_upgradeTypesLevelText.try_emplace(type, std::to_string(level)).first->second;
            BetterGUI::Label(fmt::format("Current {} Level {}", name, level));
            BetterGUI::TextField(name, text, kActionWidth);
            BetterGUI::SameLine();
            const std::optional<int> wanted = Strings::ParseInt(text);
            // The button stands first in the condition, so it is drawn even when the text is no
            // number; a press then does nothing. A negative number is ignored too.
            if (BetterGUI::Button("Set " + name, BetterGUI::kFill) && wanted && *wanted >= 0)
                upgrades.SetUpgradeLevel(type, *wanted);
        }
    }

    std::map<EUpgradeType, std::string> m_upgradeTypesLevelText;
};

// Lists the skins, with the button disabled for the one that is worn. The change goes through the
// player's skin component and not straight into the save.
class SkinDebugMenu : public GameDebugPage {
public:
    SkinDebugMenu() : GameDebugPage("Skins", kCheats) {}

private:
    void Draw() override {
        BetterGUI::Label("<b>Equip:</b>");
        for (const EPlayerSkinType type : EnumValues<EPlayerSkinType>()) {
            // The rows all have a button called "Equip", so the scope is what tells them apart.
            BetterGUI::Scope(LowerName(type), [type] {
                LabelBefore(kEquipWidth, LowerName(type));
                if (ButtonIf(type != Save().CurrentPlayerSkin, "Equip", kEquipWidth))
                    Shortcuts::Get<PlayerSkin>()->ApplySkin(type);
            });
        }
    }
};

class WeaponDebugMenu : public GameDebugPage {
public:
    WeaponDebugMenu() : GameDebugPage("Weapons", kCheats) {}

private:
    static constexpr float kGoldWidth = 50;
    // The buttons keep a level between 0 and this.
    static constexpr int kTopLevel = 15;

    void Draw() override {
        BetterGUI::Label("<b>Equip:</b>");
        for (const WeaponType type : EnumValues<WeaponType>())
            BetterGUI::Scope(LowerName(type), [type] { DrawWeapon(type); });
    }

    static void DrawWeapon(WeaponType type) {
        WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
        // A type without a record makes this throw, so the save must hold one for each weapon type
        // before the page is drawn.
        const WeaponData& record = Save().AllWeaponData.at(type);
        // A type with no hand weapon cannot be equipped, but its level and its gold can still be
        // changed here.
        const bool canBeHeld = HandWeapon::Find(type) != nullptr;
        BetterGUI::Label(fmt::format("Lv.{}", record.Level), Color::White(), kLevelWidth);
        BetterGUI::SameLine();
        // Room for four buttons and three gaps: 42 + 50 + 2 * 22 + 3 * 4 = 148.
        LabelBefore(kEquipWidth + kGoldWidth + 2 * kSmallButton + 3 * kGap, LowerName(type));
        if (ButtonIf(canBeHeld && type != Save().CurrentWeapon, "Equip", kEquipWidth)) {
            // The weapon is unlocked before the switch is requested, so that the player does not
            // ask for one that is still locked.
            weapons.UnlockWeapon(type);
            Shortcuts::Get<PlayerController>()->RequestSwitch(type);
        }
        BetterGUI::SameLine(kGap);
        // The caption says what a press will do, not what the weapon is now.
        if (BetterGUI::Button(record.IsGolden ? "Ungold" : "Gold", kGoldWidth))
            record.IsGolden ? weapons.GoldenDownWeapon(type) : weapons.GoldenUpWeapon(type);
        BetterGUI::SameLine(kGap);
        if (ButtonIf(record.Level < kTopLevel, "+", kSmallButton))
            weapons.UpgradeWeapon(type);
        BetterGUI::SameLine(kGap);
        if (ButtonIf(record.Level > 0, "-", kSmallButton))
            weapons.DowngradeWeapon(type);
    }
};

// Edits the daily reward's counters, claims and last claim time in the save. They are separate, so
// a button changes only the part it names.
class DailyRewardDebug : public GameDebugPage {
public:
    DailyRewardDebug() : GameDebugPage("Daily Rewards", kCheats) {}

private:
    // Days count from 0, so a week runs from 0 to 6.
    static constexpr int kLastDay = 6;

    void Draw() override {
        GameSaveData& save = Save();
        DrawNumber("Daily reward day", save.DailyRewardDay, kLastDay);
        DrawNumber("Daily reward week", save.DailyRewardWeek);
        // Only the standard claims are cleared; the day, the week and the time of the last claim
        // stay.
        if (BetterGUI::Button("Reset Claim", BetterGUI::kFill)) {
            for (const auto& day : save.DailyRewardData)
                day->ClaimedStandard = false;
        }
        // The next reward comes at ten o'clock on the day after the last claim. A claim at 01:00
        // and one at 23:00 on a Monday both lead to Tuesday at 10:00.
        const DateTime next = save.LastDailyRewardClaim.Date() + TimeSpan::FromDays(1) + TimeSpan::FromHours(10);
        LabelBefore(kActionWidth, "Next reward in " + TimeUntil(next));
        // Three days back puts the next reward at ten o'clock two days ago, which is past at any
        // hour. One day back would not do before ten in the morning.
        if (BetterGUI::Button("Skip", kActionWidth))
            save.LastDailyRewardClaim = DateTime::Now() - TimeSpan::FromDays(3);
        // The last claim time is kept, so the countdown above does not change.
        if (BetterGUI::Button("Reset data", BetterGUI::kFill)) {
            save.DailyRewardDay = save.DailyRewardWeek = 0;
            save.DailyRewardData.clear();
        }
    }
};

// Shows the running missions, then the waits for new ones, and lets either be cut short.
class MissionDebug : public GameDebugPage {
public:
    MissionDebug() : GameDebugPage("Daily Missions", kCheats) {}

private:
    void Draw() override {
        DrawNumber("Mission Index", Save().MissionIndex);
        int row = 0;
        // Rows are scoped by number, since two missions of the same type and goal would have the
        // same label.
        for (const MissionHandlerPtr& handler : Shortcuts::Get<MissionManager>()->MissionDataToHandler().Handlers())
            BetterGUI::Scope(fmt::format("Mission{}", ++row), [&] { DrawMission(*handler); });
        row = 0;
        // Taken by reference, so that "Skip" writes the new time into the save. The count starts
        // again, and the other prefix keeps these scopes apart from the missions'.
        for (DateTime& time : Save().NextMissionTimes) {
            BetterGUI::Scope(fmt::format("Wait{}", ++row), [&] {
                LabelBefore(kActionWidth, TimeUntil(time));
                if (BetterGUI::Button("Skip", kActionWidth))
                    time = DateTime::Now();
            });
        }
    }

    static void DrawMission(MissionHandler& mission) {
        // The text comes from the handler's run-time type, so a new kind of mission needs no
        // change here.
        LabelBefore(kActionWidth, fmt::format("{} {}", Strings::TypeName(typeid(mission)), mission.Goal()));
        // The full goal is reported as progress, so the amount already done need not be known. A
        // finished mission cannot be completed again.
        if (ButtonIf(!mission.IsFinished(), mission.IsFinished() ? "Completed" : "Complete", kActionWidth))
            mission.UpdateMissionProgress(mission.Goal());
    }
};

// Edits the deals in the save.
class DailyDealDebug : public GameDebugPage {
public:
    DailyDealDebug() : GameDebugPage("Daily Deals", kCheats) {}

private:
    void Draw() override {
        // Only the time of the last refresh is put back to the default; the deals themselves are
        // not replaced here, so the rows below are drawn from the same list.
        if (BetterGUI::Button("Refresh Deals", BetterGUI::kFill))
            Save().LastDailyDealRefreshTime = DateTime();
        int row = 0;
        for (const auto& deal : Save().ActiveDailyDeals) {
            BetterGUI::Scope(fmt::format("Deal{}", ++row), [&] {
                LabelBefore(kActionWidth, deal->Id);
                // This flips the flag alone: taking a deal here neither charges the player nor
                // hands anything out.
                if (BetterGUI::Button(deal->Taken ? "Restore" : "Take", kActionWidth))
                    deal->Taken = !deal->Taken;
            });
        }
    }
};

} // namespace

// The tools page has a low place and the cheats start at 110. Steps of ten leave room to put a
// page between two others.
REGISTER_DEBUG_MENU(EnvironmentDebugMenu, 20);
REGISTER_DEBUG_MENU(DroneDebugMenu, 110);
REGISTER_DEBUG_MENU(GlobalUpgradesDebugMenu, 120);
REGISTER_DEBUG_MENU(SkinDebugMenu, 130);
REGISTER_DEBUG_MENU(WeaponDebugMenu, 140);
REGISTER_DEBUG_MENU(DailyRewardDebug, 150);
REGISTER_DEBUG_MENU(MissionDebug, 160);
REGISTER_DEBUG_MENU(DailyDealDebug, 170);
