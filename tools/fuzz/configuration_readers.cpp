/*
 * Tries a configuration text on the code that reads it. ReadConfiguration finds the name in
 * kConfigurations, puts the text into that parameter, calls the row's reader and then sets the
 * default again. Readers that need components make them on a Stage, from a template or with Add,
 * and the Stage destroys them afterwards, so what they built from one text does not serve the
 * next. The values read are thrown away: the point is that asking for them works.
 */
#include "configuration_readers.h"

#include "combat/powerups/powerups_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/parameter_record.h"
#include "core/parameters/weapon_configuration.h"
#include "core/shortcuts.h"
#include "economy/chests/rv_chest_configuration.h"
#include "economy/missions/mission_list.h"
#include "economy/rewards/reward_base.h"
#include "economy/wheel/wheel_of_fortune_manager.h"
#include "economy/win_streak/win_streak.h"
#include "economy/zombie_hunt/zombie_hunt_manager.h"
#include "engine/assets/serial.h"
#include "engine/scene/engine.h"
#include "remote_config/tuning/dynamic_difficulty.h"
#include "screens/powerups/powerup_selection.h"
#include "screens/wheel/spin_wheel.h"
#include "world/base/dynamic_room_unlock.h"
#include "world/base/section.h"
#include "world/defences/game_parameters_parser.h"
#include "world/defences/turret_stats.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"

namespace {

/// A part of the game scene that has started, for the length of one input.
class Stage {
public:
    // The frame lets the new components start, so that a reader finds them ready when it asks
    // Shortcuts for them.
    explicit Stage(std::string_view templateName) : m_root(Instantiate(Assets::Template(templateName))) {
        Engine::Get().Frame();
    }
    Stage() : m_root(Object::Create("Stage")) {}
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;
    // The frame after Destroy lets the removal be carried out before another input builds its own
    // stage.
    ~Stage() {
        m_root->Destroy();
        Engine::Get().Frame();
    }

    // The reference is good for as long as the stage is. Stage().Add<T>().Table() works in one
    // expression, because the temporary stage lives until the end of the full expression.
    template <class Manager>
    Manager& Add() const {
        return *m_root->AddComponent<Manager>();
    }

private:
    Ref<Object> m_root;
};

const GameParameterList& Parameters() {
    return Shortcuts::GameParameters();
}

void ReadWheel() {
    const Stage stage("scene/events");
    for (const char* slot : {"Gem_1", "Gem_2", "Gem_3", "Skin", "Weapon"}) {
        // The reward is parsed from text, so its amount and its name are both asked for, to reach
        // what parsing alone would leave untouched.
        const auto reward = Shortcuts::Get<WheelOfFortuneManager>()->GetRewardForId(slot).RewardBase;
        reward->GetAmount({});
        reward->DisplayName({});
    }
}

void ReadStreak() {
    const Stage stage("scene/events");
    const WinStreakRewards& streak = *Shortcuts::Get<WinStreakRewards>();
    // Asks about every streak length from 0 to 50, both ends included. RewardAt is called only for
    // a count that IsRewardIndex confirms, through the index that GetRewardIndex gives for it.
    for (int count = 0; count <= 50; ++count) {
        if (streak.IsRewardIndex(count))
            streak.RewardAt(streak.GetRewardIndex(count))->DisplayName({});
    }
}

void ReadHunt() {
    const Stage stage("scene/events");
    const ZombieHuntManager& hunt = *Shortcuts::Get<ZombieHuntManager>();
    hunt.CheckForAnnounceConditions();
    hunt.CheckForConditions();
    hunt.GetTranslationKey(ZombieHuntTranslationKey::EVENT_TITLE_KEY);
}

void ReadSegments() {
    const Stage stage("scene/remote_tuning");
    Shortcuts::Get<DynamicDifficulty>()->IsSpecialBubbleDue(Parameters().SpecialBubbleLevel);
}

void ReadDifficulty() {
    SegmentationRules rules;
    // Rules that fail to load end the reader here, so neither the levels nor the segments are
    // tried with a half-filled SegmentationRules.
    if (!Log::Guard("rules", [&] { Serial::FromJson(Parameters().DynamicDifficultyConfiguration.Value(), rules); }))
        return;
    for (int level = 1; level <= 30; ++level)
        rules.CalibratesAt(level);
    ReadSegments();
}

void ReadTurrets() {
    const Stage stage;
    stage.Add<GameParametersParser>();
    // Both turret parameters share this reader, so a text for one is read together with the
    // other's present value. The last level comes from the stats themselves, which keeps the
    // question within the table that was parsed.
    for (const TurretType type : {TurretType::Bullet, TurretType::Laser}) {
        const TurretStats stats = TurretStats::Of(type);
        stats.Damage(stats.LastLevel());
        stats.FireRate(stats.LastLevel());
        stats.Range(stats.LastLevel());
    }
}

void ReadInfiniteMode() {
    const InfiniteModeData& data = InfiniteMode::InfiniteModeData();
    data.Of(false).IsSet();
    data.Of(true).IsSet();
}

void ReadMissionRewards() {
    for (const MissionDifficulty difficulty : {MissionDifficulty::Easy, MissionDifficulty::Hard})
        MissionList::MissionDefinition{.MissionDifficulty = difficulty}.GetRewardAmount();
}

// Ties a parameter's name to its member in GameParameterList and to the function that exercises
// it. The member pointer lets one table serve whichever parameter list it is applied to.
struct Configuration {
    std::string_view name;
    GameParameter<std::string> GameParameterList::* parameter;
    void (*read)();
};

// Makes the text name from the member's own name, so the two cannot drift apart. The reader is
// taken as __VA_ARGS__, so that a lambda may contain commas.
#define ROW(name, ...) {#name, &GameParameterList::name, __VA_ARGS__}

const Configuration kConfigurations[] = {
    ROW(BestRewardSpin, [] { SpinWheel::ParseBestSpins(); }),
    ROW(BulletTurretStats, ReadTurrets),
    ROW(DynamicDifficultyConfiguration, ReadDifficulty),
    ROW(DynamicRoomUnlockConfiguration, [] { Stage().Add<DynamicRoomUnlock>().Table().GetRoomUnlockCost("Z1-2"); }),
    ROW(InfiniteModeConfiguration, ReadInfiniteMode),
    ROW(LaserTurretStats, ReadTurrets),
    ROW(MissionsRewards, ReadMissionRewards),
    ROW(PlayerSegmentationConfiguration, ReadSegments),
    ROW(PowersLevels, [] { Stage().Add<PowerupsManager>(); }),
    ROW(RVChestConfiguration, [] { RecordOf<RvChestConfiguration>(Parameters().RVChestConfiguration); }),
    ROW(RoomsNewUnlockCosts, [] { Section::ParseRoomUnlockCost(); }),
    ROW(RoomsNewUnlockLevels, [] { Section::ParseRoomUnlockLevels(); }),
    ROW(SlotCosts, [] { PowerupSelectionButton::ParseSlotCosts(Parameters().SlotCosts.Value()); }),
    ROW(SpecialBubbleGroups, ReadSegments),
    ROW(WeaponConfiguration, [] { RecordOf<WeaponConfiguration>(Parameters().WeaponConfiguration); }),
    ROW(WinStreakGates, ReadStreak),
    ROW(WinStreakRewards, ReadStreak),
    ROW(WofBestReward, ReadWheel),
    ROW(WofGemsReward, ReadWheel),
    ROW(ZombieConfiguration, [] { LevelLogic::ZombieConfiguration(); }),
    ROW(ZombieHuntConfiguration, ReadHunt),
};

} // namespace

void ReadConfiguration(std::string_view assignment) {
    const std::size_t equals = assignment.find('=');
    // Without an equals sign substr takes the whole input, so a bare name can still match a row.
    // That is why the check below tests for the sign as well.
    const auto row = std::ranges::find(kConfigurations, assignment.substr(0, equals), &Configuration::name);
    if (equals == std::string_view::npos || row == std::end(kConfigurations))
        return;
    GameParameter<std::string>& parameter = Shortcuts::GameParameters().*row->parameter;
    // Only the first equals sign divides: "SlotCosts=a=b" gives the parameter "a=b", and
    // "SlotCosts=" gives it an empty text.
    parameter.SetValueFromABTest(std::string(assignment.substr(equals + 1)));
    row->read();
    // Puts the default back, so that the next input does not meet this text in another reader.
    parameter.SetValueFromABTest(parameter.DefaultValue());
}
