// The kinds of goal. Only data names them.

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/missions/mission_handler.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "ui_framework/localisation/i18n.h"
#include "world/base/barricade_manager.h"
#include "world/base/section.h"
#include "world/drones/drone.h"
#include "world/level/level_logic.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_wave_logic.h"
#include "world/traps/trap.h"
#include "world/worlds/world_manager.h"

namespace {

/// Upgrades past this level are too dear to ask for.
constexpr int kLastCountedWeaponLevel = 3;

GameSaveData& Save() {
    return Shortcuts::SaveData();
}

/// A translated name as it stands inside a sentence.
std::string LowerCaseName(std::string_view key) {
    constexpr char kLatinLead = '\xc3'; // In UTF-8 the capitals À to Þ follow it as 0x80 to 0x9e.
    std::string name = Strings::ToLower(I18n::GetString(key));
    // Starts at 1 because each byte is judged with the one before it. É is c3 89 and becomes c3
    // a9; ß, c3 9f, lies past the range and is left alone.
    for (std::size_t i = 1; i < name.size(); ++i) {
        if (const auto byte = static_cast<unsigned char>(name[i]); name[i - 1] == kLatinLead && byte <= 0x9e)
            name[i] = static_cast<char>(byte + 0x20);
    }
    return name;
}

std::string WeaponName(WeaponType type) {
    return LowerCaseName(Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(type)->UINameKey);
}

/// Of the weapons that the player can come to own.
template <class Test>
bool AnyWeapon(Test test) {
    return std::ranges::any_of(Shortcuts::Get<WeaponManager>()->Weapons, [&](const auto& entry) {
        return entry.second && !entry.second->HideInInventory() && test(entry.first);
    });
}

// The first letter of the id is what sets rooms apart from other sections, so a section whose id
// lacks the Z does not count for the unlock goal.
bool IsRoom(const Section& section) {
    return section.UniqueId().starts_with('Z');
}

bool IsInArena() {
    return Shortcuts::Get<LevelLogic>()->IsCurrentLevelBonus();
}

// Counted from zero, so it also equals the number of waves finished before the current one.
int InfiniteWaveIndex() {
    return Shortcuts::Get<InfiniteModeWaveLogic>()->WaveIndex();
}

// A null killer gives false, so a kill without a known killer counts for no goal that asks for
// one.
template <class Killer>
bool Is(const IZombieKiller* killer) {
    return dynamic_cast<const Killer*>(killer) != nullptr;
}

// Kills

class KillGoal : public MissionHandler {
public:
    // Final, so each kill goal subscribes the same way and decides only in Counts which kills
    // matter. The lambda holds a bare this, so the subscription must not outlive the handler; it
    // does not, because Listener owns it.
    void Start() final {
        Shortcuts::Get<CrowdController>()->OnZombieKilledEvent.Add(
            Listener(), [this](const ZombieInfo& zombie, const Ref<IZombieKiller>& killer) {
                if (Counts(zombie, killer.Get()))
                    Advance();
            });
    }
    // Overwrites the progress rather than adding to it, so loading twice gives the same result.
    void LoadFromGlobalData() override { MissionData().Progress = LifetimeKills(); }

protected:
    // The count in the save over all play. It has to cover the same kills as Counts, or the
    // progress of an achievement would jump at the next start.
    virtual int LifetimeKills() const = 0;

private:
    virtual bool Counts(const ZombieInfo& zombie, const IZombieKiller* killer) const = 0;
};

class MissionHandlerKillZombie : public KillGoal {
    std::string GetDescription() const override { return I18n::GetString("ui_mission_kill_x", m_goal); }
    bool Counts(const ZombieInfo&, const IZombieKiller*) const override { return true; }
    int LifetimeKills() const override { return Save().KillCount; }
};

class MissionHandlerKillSpecificZombie : public KillGoal {
    void DescribeParameters(Fields& fields) override { fields.Required("m_zombieType", m_zombieType); }
    std::string GetDescription() const override {
        return I18n::GetString("ui_mission_kill_x_specific", m_goal,
                               LowerCaseName("ui_zombies_name_" + Strings::ToLower(EnumName(m_zombieType))));
    }
    bool Counts(const ZombieInfo& zombie, const IZombieKiller*) const override {
        return zombie.ZombieType == m_zombieType;
    }
    int LifetimeKills() const override { return Save().ZombieTypeKillCount.at(static_cast<std::size_t>(m_zombieType)); }

    EZombieType m_zombieType = EZombieType::NORMAL;
};

class MissionHandlerKillZombieWeapon : public KillGoal {
    void DescribeParameters(Fields& fields) override { fields.Required("m_weaponType", m_weaponType); }
    std::string GetDescription() const override {
        return I18n::GetString("ui_mission_kill_x_with_weapon", m_goal, WeaponName(m_weaponType));
    }
    // Asked on a clone that has no record yet, so it may look only at the save and the parameters.
    // A weapon still locked could not make the kills.
    bool CanStartQuest() const override { return Save().AllWeaponData[m_weaponType].Unlocked; }
    // Unlike the base version this one goes through UpdateMissionProgress, so a goal that the
    // lifetime count already meets is marked completed and reported here.
    void LoadFromGlobalData() override { UpdateMissionProgress(LifetimeKills()); }
    bool Counts(const ZombieInfo&, const IZombieKiller* killer) const override {
        // The weapon in hand at the moment of the kill decides. The test for the player keeps out
        // the kills that drones and traps make meanwhile.
        return Save().CurrentWeapon == m_weaponType && Is<PlayerController>(killer);
    }
    int LifetimeKills() const override { return Save().AllWeaponData[m_weaponType].KillCount; }

    WeaponType m_weaponType = WeaponType::RIFLE;
};

/// In any mode.
class MissionHandlerKillDynamiteInfinite : public KillGoal {
    std::string GetDescription() const override {
        return I18n::GetString("ui_mission_kill_x_infinite_dynamite", m_goal);
    }
    bool Counts(const ZombieInfo& zombie, const IZombieKiller* killer) const override {
        // The flag on the zombie decides here, so the weapon in hand plays no part. The lifetime
        // count is read from the record of the dynamite weapon.
        return zombie.KilledByDynamite && Is<PlayerController>(killer);
    }
    int LifetimeKills() const override { return Save().AllWeaponData[WeaponType::DYNAMITE].KillCount; }
};

class MissionHandlerKillZombieByDrone : public KillGoal {
    std::string GetDescription() const override { return I18n::GetString("ui_mission_kill_x_with_drone", m_goal); }
    bool Counts(const ZombieInfo&, const IZombieKiller* killer) const override { return Is<Drone>(killer); }
    int LifetimeKills() const override { return Save().DroneKillCount; }
};

class MissionHandlerKillZombieByTrap : public KillGoal {
    std::string GetDescription() const override { return I18n::GetString("ui_mission_kill_x_with_traps", m_goal); }
    bool Counts(const ZombieInfo&, const IZombieKiller* killer) const override { return Is<Trap>(killer); }
    int LifetimeKills() const override { return Save().TrapKillCount; }
};

class MissionHandlerKillZombieInArena : public KillGoal {
    std::string GetDescription() const override { return I18n::GetString("ui_mission_kill_x_in_arena", m_goal); }
    // The place decides and the killer does not, so kills by drones and traps in the arena count
    // too.
    bool Counts(const ZombieInfo&, const IZombieKiller*) const override { return IsInArena(); }
    int LifetimeKills() const override { return Save().ArenaKillCount; }
};

// Victories

class VictoryGoal : public MissionHandler {
protected:
    void Start() override {
        Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::VICTORY, {Listener(), [this] { OnVictory(); }});
    }

private:
    /// The level index has already moved on.
    virtual void OnVictory() = 0;
};

// This kind has no lifetime counter, so an achievement goes on from the progress in its own
// record.
class MissionHandlerFinishLevel : public VictoryGoal {
    std::string GetDescription() const override { return I18n::GetString("ui_mission_finish_level", m_goal); }
    void OnVictory() override { Advance(); }
};

class MissionHandlerFinishWorld : public VictoryGoal {
    void DescribeParameters(Fields& fields) override { fields.Required("m_targetWorld", m_targetWorld); }
    void Setup(const MissionList::MissionDefinition& definition, std::shared_ptr<::MissionData> data) override {
        VictoryGoal::Setup(definition, std::move(data));
        // A world is finished or not, so the goal is one whatever the data says. It is fixed here
        // and not in Start, because IsFinished may be asked before Start, as AchievementManager
        // does.
        m_goal = 1;
    }
    void Start() override {
        VictoryGoal::Start();
        // The world may have been finished before this handler began to listen, so the state is
        // checked at once instead of waiting for another victory.
        OnVictory();
    }
    std::string GetDescription() const override {
        // WorldIndex counts from zero, and the text from one.
        return I18n::GetString("ui_mission_complete_world", m_targetWorld->WorldIndex + 1);
    }
    bool CanStartQuest() const override { return !IsWorldFinished(); }
    void OnVictory() override {
        if (IsWorldFinished())
            UpdateMissionProgress(m_goal);
    }
    bool IsWorldFinished() const {
        // With an end level of 9, winning it moves the current index to 10, and 9 < 10 holds.
        // While the player is still on level 9 the world is open.
        return Shortcuts::Get<WorldManager>()->GetWorldEndLevel(m_targetWorld) <
               Shortcuts::LevelManager().CurrentLevelIndex();
    }

    Ref<WorldDefinition> m_targetWorld;
};

// The arena and infinite mode

class MissionHandlerEnterArena : public MissionHandler {
    void Start() override {
        Shortcuts::Get<BonusLevelManager>()->OnBonusLevelLoaded.Add(Listener(), [this] { Advance(); });
    }
    std::string GetDescription() const override { return I18n::GetString("ui_mission_enter_arena", m_goal); }
    void LoadFromGlobalData() override { MissionData().Progress = Save().ArenaEnterCount; }
};

class MissionHandlerFinishArenaWaves : public VictoryGoal {
    std::string GetDescription() const override { return I18n::GetString("ui_mission_finish_arena_waves", m_goal); }
    void LoadFromGlobalData() override { MissionData().Progress = Save().ArenaWaveFinishedCount; }
    // An arena run passes through the victory state as well, so the arena test keeps ordinary
    // levels from adding waves. With a WaveCount of 5 the progress grows by 4.
    void OnVictory() override {
        // Less the wave in which he fell, which the lifetime count leaves out too.
        if (IsInArena())
            Advance(Shortcuts::Get<BonusLevelManager>()->WaveCount() - 1);
    }
};

class MissionHandlerFinishInfiniteModeWavesTotal : public MissionHandler {
    void Start() override {
        // Adds up over runs: one that ends in the fifth wave has index 4 and adds 4, and one that
        // ends in the first adds nothing.
        Shortcuts::Get<InfiniteMode>()->OnEndInfiniteMode.Add(Listener(), [this] { Advance(InfiniteWaveIndex()); });
    }
    std::string GetDescription() const override { return I18n::GetString("ui_mission_finish_infinite_waves", m_goal); }
    void LoadFromGlobalData() override { MissionData().Progress = Save().InfiniteWaveFinishedCount; }
};

class MissionHandlerInfiniteReachWave : public MissionHandler {
    void DescribeParameters(Fields& fields) override { fields.Required("m_waveToReach", m_waveToReach); }
    void Start() override {
        // Only the wave reached matters, so the goal is one step, and runs do not add up.
        m_goal = 1;
        Shortcuts::Get<InfiniteMode>()->OnEndInfiniteMode.Add(Listener(), [this] {
            // The index counts from zero: with 10 to reach, a run that ends at index 9 is in its
            // tenth wave, and 9 + 1 meets it.
            if (InfiniteWaveIndex() + 1 >= m_waveToReach)
                UpdateMissionProgress(m_goal);
        });
    }
    std::string GetDescription() const override {
        return I18n::GetString("ui_mission_finish_reach_waves", m_waveToReach);
    }

    int m_waveToReach = 0;
};

// The base and the player

class MissionHandlerPowerup : public MissionHandler {
    void Start() override {
        Shortcuts::Get<PlayerController>()->OnPowerupUsed.Add(Listener(), [this] { Advance(); });
    }
    std::string GetDescription() const override {
        return I18n::GetString(m_goal < 2 ? "ui_mission_use_powerup" : "ui_mission_use_powerups", m_goal);
    }
    void LoadFromGlobalData() override { MissionData().Progress = Save().PowerupUsedCount; }
};

class MissionHandlerRepairBarricade : public MissionHandler {
    void Start() override {
        Shortcuts::Get<BarricadeManager>()->OnRepairBarricade.Add(Listener(), [this] { Advance(); });
    }
    std::string GetDescription() const override { return I18n::GetString("ui_mission_repair_barricades", m_goal); }
};

class MissionHandlerUnlockSection : public MissionHandler {
    void Start() override {
        Shortcuts::Get<PlayerController>()->OnSectionUnlocked.Add(Listener(), [this](const Section& section) {
            // Has to use the same test as CanStartQuest, or the mission could be offered with too
            // few rooms left to finish it.
            if (IsRoom(section))
                Advance();
        });
    }
    std::string GetDescription() const override { return I18n::GetString("ui_mission_unlock_section", m_goal); }
    bool CanStartQuest() const override {
        // Enough locked rooms must be left for the whole goal: with a goal of 3 and two rooms
        // locked the mission is passed over. Null entries are skipped.
        return std::ranges::count_if(Section::AllSections, [](const auto& entry) {
                   return entry.second && !entry.second->Unlocked && IsRoom(*entry.second);
               }) >= m_goal;
    }
};

class MissionHandlerUpgrade : public MissionHandler {
    void DescribeParameters(Fields& fields) override { fields.Required("m_upgradeType", m_upgradeType); }
    void Start() override {
        Shortcuts::Get<UpgradeSystem>()->OnUpgrade.Add(Listener(), [this](EUpgradeType type) {
            if (type == m_upgradeType)
                Advance();
        });
    }
    std::string GetDescription() const override {
        return I18n::GetString("ui_mission_upgrade_x_specific", LowerCaseName(UpgradeSystem::NameKeyOf(m_upgradeType)),
                               m_goal);
    }
    bool CanStartQuest() const override {
        const UpgradeSystem& upgrades = *Shortcuts::Get<UpgradeSystem>();
        return upgrades.GetUpgradeLevel(m_upgradeType) < upgrades.GetUpgradeMaxLevel(m_upgradeType) - m_goal;
    }

    EUpgradeType m_upgradeType = EUpgradeType::DAMAGE;
};

// Weapons

/// Counts an event of one weapon, or of any.
class WeaponGoal : public MissionHandler {
protected:
    void DescribeParameters(Fields& fields) override {
        fields.Optional("m_weaponType", m_weaponType);
        fields.Optional("m_anyWeapon", m_anyWeapon);
    }
    // Shared by the kinds below, which hand in their event. With m_anyWeapon set, m_weaponType is
    // not looked at.
    void Count(Event<WeaponType>& event) {
        event.Add(Listener(), [this](WeaponType type) {
            if (m_anyWeapon || type == m_weaponType)
                Advance();
        });
    }
    bool CanStartQuest() const final {
        // Final, so that a subclass says in Suits only whether one weapon will do. For any weapon
        // a single suitable one is enough.
        return m_anyWeapon ? AnyWeapon([this](WeaponType type) { return Suits(type); }) : Suits(m_weaponType);
    }
    virtual bool Suits(WeaponType type) const = 0;

    WeaponType m_weaponType = WeaponType::RIFLE;
    bool m_anyWeapon = false;
};

class MissionHandlerUnlockWeapon : public WeaponGoal {
    void Start() override { Count(Shortcuts::Get<WeaponManager>()->OnWeaponUnlocked); }
    std::string GetDescription() const override {
        return m_anyWeapon ? I18n::GetString("ui_mission_unlock_any_weapon")
                           : I18n::GetString("ui_mission_unlock_weapon", WeaponName(m_weaponType));
    }
    bool Suits(WeaponType type) const override { return !Save().AllWeaponData[type].Unlocked; }
    void LoadFromGlobalData() override {
        // For one weapon the save tells the progress, 0 while locked and 1 after. For any weapon
        // there is no such source, so the record's own count stays.
        if (!m_anyWeapon)
            MissionData().Progress = Suits(m_weaponType) ? 0 : 1;
    }
};

class MissionHandlerUpgradeWeapon : public WeaponGoal {
    void Start() override {
        Count(Shortcuts::Get<WeaponManager>()->OnWeaponUpgraded);
        // The levels that this mission has counted are part of the weapon's, and must not lower the goal at a restart.
        const double counted = m_anyWeapon ? 0 : MissionData().Progress;
        // For one named weapon, a goal of 3 at level 1 with nothing counted gives 0 + 3 - 1 = 2.
        // After one upgrade and a restart it is 1 + 3 - 2 = 2 again, so the goal holds still.
        const int within = Math::TruncateToInt(counted + kLastCountedWeaponLevel - Level(m_weaponType));
        // A weapon already past the limit would give a negative goal; zero makes the mission
        // finished at once. Only this clone's goal changes, so the definition keeps the authored
        // one.
        m_goal = std::max(0, std::min(m_goal, within));
    }
    std::string GetDescription() const override {
        return m_anyWeapon ? I18n::GetString("ui_mission_upgrade_any_weapon", m_goal)
                           : I18n::GetString("ui_mission_upgrade_weapon", WeaponName(m_weaponType), m_goal);
    }
    // The limit is the same as in Start, so a mission offered for one weapon has at least one
    // level left to count.
    bool Suits(WeaponType type) const override { return Level(type) < kLastCountedWeaponLevel; }
    static int Level(WeaponType type) { return Save().AllWeaponData[type].Level; }
};

} // namespace

// Clone finds a kind through its registration, so a new kind needs a line here.
REGISTER_TYPE(MissionHandlerKillZombie);
REGISTER_TYPE(MissionHandlerKillSpecificZombie);
REGISTER_TYPE(MissionHandlerKillZombieWeapon);
REGISTER_TYPE(MissionHandlerKillDynamiteInfinite);
REGISTER_TYPE(MissionHandlerKillZombieByDrone);
REGISTER_TYPE(MissionHandlerKillZombieByTrap);
REGISTER_TYPE(MissionHandlerKillZombieInArena);
REGISTER_TYPE(MissionHandlerFinishLevel);
REGISTER_TYPE(MissionHandlerFinishWorld);
REGISTER_TYPE(MissionHandlerEnterArena);
REGISTER_TYPE(MissionHandlerFinishArenaWaves);
REGISTER_TYPE(MissionHandlerFinishInfiniteModeWavesTotal);
REGISTER_TYPE(MissionHandlerInfiniteReachWave);
REGISTER_TYPE(MissionHandlerPowerup);
REGISTER_TYPE(MissionHandlerRepairBarricade);
REGISTER_TYPE(MissionHandlerUnlockSection);
REGISTER_TYPE(MissionHandlerUpgrade);
REGISTER_TYPE(MissionHandlerUnlockWeapon);
REGISTER_TYPE(MissionHandlerUpgradeWeapon);
