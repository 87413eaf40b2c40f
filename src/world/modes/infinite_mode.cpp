/*
 * Carries the player into a separate world of zombie waves and back, with the waves themselves
 * left to InfiniteModeWaveLogic. EnterInfiniteMode sets m_isEntering and starts a transition; its
 * callback Arrive builds the world and swaps that flag for m_isInInfiniteMode. ExitInfiniteMode
 * sets m_isLeaving, and its callback Leave clears the flags and undoes what Arrive changed in the
 * level manager, the fog and the player. A fall in between goes through OnPlayerDeath, which leads
 * to a revival, an offer of one, or the recap.
 */
#include "world/modes/infinite_mode.h"

#include "combat/effects/death_fx.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/ragdoll_manager.h"
#include "core/input/virtual_joystick.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/parameter_record.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "core/time/behaviour_ext.h"
#include "core/time/stored_moment.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "engine/render/environment.h"
#include "screens/hud/bubble_rv.h"
#include "screens/modes/infinite_revive_button.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/drones/drone_manager.h"
#include "world/modes/away_mode.h"
#include "world/modes/infinite_mode_upgrade_manager.h"
#include "world/modes/infinite_mode_wave_logic.h"
#include "world/modes/infinite_world.h"
#include "world/worlds/inplace_fog.h"
#include "world/worlds/world_level.h"
#include "world/worlds/world_manager.h"
#include "world/worlds/world_theme.h"

REGISTER_COMPONENT(InfiniteMode, -950);

namespace {

constexpr Vec3 kSpawnPoint{-1500, 0, 1500};
constexpr float kGetReadySeconds = 2;
constexpr float kRecapDelay = 2.5f;
constexpr float kReviveSeconds = 1.5f;
constexpr float kReviveLightHeight = 10;
constexpr int kLastReportedWave = 20;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

InfiniteModeWaveLogic& Waves() {
    return *Shortcuts::Get<InfiniteModeWaveLogic>();
}

AnalyticManager& Analytics() {
    return *Shortcuts::Get<AnalyticManager>();
}

// The fog of the ordinary world, which still exists while the mode runs. Arrive switches it off
// and Leave switches it on again.
InplaceFog& WorldFog() {
    return *Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->GetComponent<InplaceFog>();
}

} // namespace

/// A difficulty that cannot be read is not on offer, and leaves the other playable.
template <>
struct Codec<InfiniteModeConfiguration> : RecordCodec<InfiniteModeConfiguration> {
    static void Read(InfiniteModeConfiguration& value, const Reader& reader) {
        // The reset also drops the fields that were read before the failure, so half a record is
        // not mistaken for a usable one.
        if (!Log::Guard("InfiniteModeConfiguration", [&] { RecordCodec::Read(value, reader); }))
            value = {};
    }
};

// The fields are all optional when read, so this is where a missing formula is noticed. Only these
// three are needed to play; the reward formulas may be absent.
bool InfiniteModeConfiguration::IsSet() const {
    return !levelDifficultyFormula.empty() && !zombieLevelFormula.empty() && !zombieHealthFormula.empty();
}

void InfiniteModeConfiguration::Describe(Fields& fields) {
    fields.Optional("levelDifficultyFormula", levelDifficultyFormula);
    fields.Optional("zombieLevelFormula", zombieLevelFormula);
    fields.Optional("upgradeWaveInterval", upgradeWaveInterval);
    fields.Optional("pickupDropMinTime", pickupDropMinTime);
    fields.Optional("pickupDropMaxTime", pickupDropMaxTime);
    fields.Optional("gemsPerBossWaveFormula", gemsPerBossWaveFormula);
    fields.Optional("zombieHealthFormula", zombieHealthFormula);
    fields.Optional("zombieBaseSpeed", zombieBaseSpeed);
    fields.Optional("gemRewardPerWave", gemRewardPerWave);
    fields.Optional("coinRewardPerWaveFormula", coinRewardPerWaveFormula);
}

void InfiniteModeData::Describe(Fields& fields) {
    fields.Optional("unlockLevel", unlockLevel);
    fields.Optional("firstEntryCostFree", firstEntryCostFree);
    fields.Optional("modeEntryCost", modeEntryCost);
    fields.Optional("modeChoice", modeChoice);
    fields.Optional("disableDrone", disableDrone);
    fields.Optional("easyModeConfiguration", easyModeConfiguration);
    fields.Optional("difficultModeConfiguration", difficultModeConfiguration);
}

const InfiniteModeData& InfiniteMode::InfiniteModeData() {
    // The leading `::` is needed because inside the class the method of the same name hides the
    // type.
    return RecordOf<::InfiniteModeData>(Shortcuts::GameParameters().InfiniteModeConfiguration);
}

bool InfiniteMode::IsRunning() {
    // Static, so it can be asked without an instance at hand; with no InfiniteMode registered the
    // answer is false.
    const Ref<InfiniteMode> mode = Shortcuts::Get<InfiniteMode>();
    return mode && mode->IsInInfiniteMode();
}

void InfiniteMode::Describe(Fields& fields) {
    fields.Required("m_infiniteWorldTemplate", m_infiniteWorldTemplate);
    fields.Required("m_enterInfiniteModeTransition", m_enterInfiniteModeTransition);
    fields.Required("m_exitInfiniteModeTransition", m_exitInfiniteModeTransition);
    fields.Required("m_availableThemes", m_availableThemes);
}

void InfiniteMode::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void InfiniteMode::OnStart() {
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        player->OnDamageTaken.Add(this, &InfiniteMode::OnPlayerHurt);
}

bool InfiniteMode::CanEnter(bool isDifficultMode) const {
    return InfiniteModeData().Of(isDifficultMode).IsSet() && AwayMode::CanEnter();
}

bool InfiniteMode::EnterInfiniteMode(bool isDifficultMode) {
    if (!CanEnter(isDifficultMode))
        return false;
    // Covers the stretch until Arrive, during which m_isInInfiniteMode is still false.
    m_isEntering = true;
    // Released in Leave, not at the start of the way out.
    LobbyFloor::Take(this, LobbyFloor::Claim::Cover);
    // Each run has one revive offer and one tank offer.
    m_reviveRVDisplayed = m_tankOffered = false;
    // Taken before the transition, so the reported duration includes the way in.
    m_modeStartTime = DateTime::Now();
    ++Shortcuts::SaveData().InfiniteModePlayCount;
    Analytics().TrackDesignEvent("InfiniteMode:Started",
                                 static_cast<float>(Shortcuts::LevelManager().CurrentLevelIndex()));

    Shortcuts::Get<DroneManager>()->UnspawnDrone();
    Shortcuts::Get<VirtualJoystick>()->ReleaseJoystick();
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(true);
    // The lambda carries the chosen difficulty over to Arrive, as the transition calls back
    // without arguments.
    StartRoutine(AwayMode::PlayTransition(m_enterInfiniteModeTransition,
                                          Delegate<>(this, [this, isDifficultMode] { Arrive(isDifficultMode); })));
    return true;
}

void InfiniteMode::Arrive(bool isDifficultMode) {
    m_instancedWorld = Instantiate(m_infiniteWorldTemplate, kSpawnPoint);
    // An empty theme list makes `at` throw. The theme is drawn anew for each run and also supplies
    // the fog colour below.
    m_chosenTheme = m_availableThemes.at(Random::Range(0, static_cast<int>(m_availableThemes.size())));
    m_instancedWorld->Init(*m_chosenTheme);
    Shortcuts::Get<InfiniteModeUpgradeManager>()->ResetUpgrades();

    // The mode writes its own fog values into the environment next, and the world's fog component
    // stays off until Leave.
    WorldFog().SetEnabled(false);
    Environment& air = Environment::Current();
    air.fogStart = FOG_START;
    air.fogEnd = FOG_END;
    air.fogColor = m_chosenTheme->FogColor;

    m_isEntering = false;
    m_isInInfiniteMode = true;
    // The ordinary levels are on hold for the whole run; Leave lifts this.
    Shortcuts::LevelManager().SetDisabled(true);
    Player().SetupNewSpawn(kSpawnPoint);
    Player().SwitchInfiniteMode(true);
    if (!InfiniteModeData().disableDrone)
        Shortcuts::Get<DroneManager>()->SpawnDrone();
    // Setup has to come first, as it hands over the new world and the difficulty that the first
    // wave starts with.
    Waves().Setup(m_instancedWorld, isDifficultMode);
    Waves().StartCurrentWave();
    AwayMode::BringBots(kSpawnPoint, true);

    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    OnStartInfiniteMode();
    // The wave has been started above so that the listeners of the event find it set up, but its
    // zombies are held back. Two seconds later the input and the spawning are released together.
    Waves().StopSpawn();
    BehaviourExt::InvokeAfter(this, kGetReadySeconds, [] {
        Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
        Waves().ResumeSpawn();
    });
}

void InfiniteMode::OnPlayerHurt() {
    if (m_isInInfiniteMode && !m_tankOffered)
        m_tankOffered = AwayMode::TryOfferTank();
}

void InfiniteMode::OnPlayerDeath() {
    // Respawn starts the spawning again; if the run goes to the recap it stays stopped.
    Waves().StopSpawn();
    Player().ForceDeath();
    // Its tank would be of no use to him now.
    if (const Ref<BubbleRV> bubble = Shortcuts::Get<BubbleRV>())
        bubble->Hide();
    // The upgrade goes first and does not use up the offer. Without it, the first fall finds
    // m_reviveRVDisplayed false and shows the button, while the exchange sets the flag; the second
    // finds it true and goes to the recap after the delay.
    if (Shortcuts::Get<UpgradeSystem>()->GetUpgradeLevel(EUpgradeType::REVIVE) > 0)
        RespawnPlayer();
    else if (std::exchange(m_reviveRVDisplayed, true))
        BehaviourExt::InvokeAfter(this, kRecapDelay, [this] { ShowRecap(); });
    else
        Shortcuts::Get<InfiniteReviveButton>()->Display();
}

void InfiniteMode::RespawnPlayer() {
    StartRoutine(Respawn());
}

// A coroutine: the light falls onto the player, and he gets up when it lands.
Routine InfiniteMode::Respawn() {
    const Ref<ParticleSystem> light = Player().ReviveFallingLightFX();
    // Only the height is changed, so the light keeps its sideways place relative to its parent.
    light->Owner().SetLocalPosition(Math::WithY(light->Owner().LocalPosition(), kReviveLightHeight));
    light->Play();
    // The tween and the wait below share one duration, which is what makes the landing and the
    // revival coincide.
    Tween::LocalY(light->Owner(), 0, kReviveSeconds).Ease(Ease::OutCubic);
    co_await Seconds(kReviveSeconds);
    // The run may have ended during the wait. The player is then home already and must not be
    // revived a second time, nor the waves be started.
    if (!m_isInInfiniteMode)
        co_return;

    // Spent only now that the revival goes through. It also runs after a revival without the
    // upgrade, where the level is 0 anyway.
    Shortcuts::Get<UpgradeSystem>()->SetUpgradeLevel(EUpgradeType::REVIVE, 0);
    Player().Revive();
    // While an upgrade is due the spawning stays stopped here.
    if (!Waves().IsUpgradeDue())
        Waves().ResumeSpawn();
}

void InfiniteMode::ShowRecap() {
    // Measured as the recap opens, so the time spent reading it does not count. ReportEnd sends
    // this value later.
    m_modeDuration = static_cast<float>((DateTime::Now() - StoredMoment(m_modeStartTime)).TotalSeconds());
    Shortcuts::Get<VirtualJoystick>()->ReleaseJoystick();
    UIViewManager::ShowView("InfiniteModeRecap");
}

Earnings InfiniteMode::UnclaimedEarnings() const {
    // Nothing is unclaimed once the way out has begun, although m_isInInfiniteMode holds until
    // Leave.
    return m_isInInfiniteMode && !m_isLeaving ? Earnings{Waves().EarnedCoins, Waves().EarnedGems} : Earnings{};
}

void InfiniteMode::ExitInfiniteMode() {
    // The exchange is reached only inside the mode, so a call from elsewhere does not set
    // m_isLeaving. A second call during the way out returns here, which keeps the report and the
    // transition to one each.
    if (!m_isInInfiniteMode || std::exchange(m_isLeaving, true))
        return;
    ReportEnd();
    // With the drone disabled Arrive spawned none, so there is none to remove. Leave spawns one
    // for the lobby in either case.
    if (!InfiniteModeData().disableDrone)
        Shortcuts::Get<DroneManager>()->UnspawnDrone();
    StartRoutine(AwayMode::PlayTransition(m_exitInfiniteModeTransition, Delegate<>(this, &InfiniteMode::Leave)));
}

void InfiniteMode::ReportEnd() const {
    Analytics().TrackDesignEvent("InfiniteMode:Duration", m_modeDuration);
    // The wave is part of the event's name, so the cap limits how many names there can be: wave 7
    // ends in 7, wave 35 in 20.
    Analytics().TrackDesignEvent(
        fmt::format("InfiniteMode:Ended:{0}", std::min(Waves().WaveIndex(), kLastReportedWave)));
    // Tokens and gems are sent even when their total is 0; coins are not sent from here.
    for (const auto& [currency, amount] :
         {std::pair{"blue_tokens", Waves().EarnedWeaponTokens}, {"hard_currency", Waves().EarnedGems}}) {
        Analytics().TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Source, currency,
                                       static_cast<float>(amount), "continuity", "infiniteModeEnd");
    }
}

void InfiniteMode::Leave() {
    // Also as the place where he gets up after the next defeat.
    Player().SetupNewSpawn(AwayMode::Home());
    Player().Respawn(false);
    Shortcuts::Get<DroneManager>()->SpawnDrone();
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);

    // The player has been moved home by now, so the world is no longer under him.
    m_instancedWorld->Owner().Destroy();
    // Cleared before the end event at the bottom, so its listeners already see the mode as over.
    m_isInInfiniteMode = m_isLeaving = false;
    LobbyFloor::Release(this);
    Shortcuts::LevelManager().SetDisabled(false);
    // The colour of the world's theme is put back before its own fog takes over again.
    Environment::Current().fogColor = Shortcuts::Get<WorldManager>()->CurrentWorldDefinition()->WorldTheme->FogColor;
    WorldFog().SetEnabled(true);

    // Strips and kills in one go, as there is no transition to wait for here.
    AwayMode::KillZombies(AwayMode::StripZombies());
    Player().SwitchInfiniteMode(false);
    // A stick that was picked up and never thrown stays behind.
    if (const GameSaveData& save = Shortcuts::SaveData(); save.CurrentWeapon == WeaponType::DYNAMITE)
        Player().SwitchToWeapon(save.LastEquippedUnlockedWeapon, true);
    AwayMode::BringBots(AwayMode::Home(), true);
    Shortcuts::Get<RagdollManager>()->DespawnAllRagdolls();
    // Entries can be null, hence the check before each is cleared.
    for (const Ref<DeathFX>& effect : DeathFX::AllDeathFX) {
        if (effect)
            effect->Clear();
    }
    // Raised last, when player, bots and fog are back in their lobby state.
    OnEndInfiniteMode();
}
