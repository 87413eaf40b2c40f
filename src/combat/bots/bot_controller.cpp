#include "combat/bots/bot_controller.h"

#include "combat/player/blink.h"
#include "combat/player/player_controller.h"
#include "combat/player/player_helper.h"
#include "combat/player/player_movement.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "core/time/pause_manager.h"
#include "economy/skins/player_skin_replicator.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/widgets/health_bar.h"
#include "world/base/room.h"
#include "world/game_logic.h"
#include "world/modes/infinite_mode_wave_logic.h"
#include "world/navigation/navigation.h"
#include "world/navigation/waypoint.h"

REGISTER_COMPONENT(BotController);

namespace {

constexpr float kLeastMaxHealth = 3;
constexpr float kGrowSeconds = 0.5f;
constexpr float kLieDeadSeconds = 4;
constexpr float kFollowDistance = 2;
constexpr float kFollowSlack = 0.75f;
constexpr float kSteeringSeconds = 0.2f;
constexpr float kSqrLeastInput = 1e-10f;

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

template <class T>
int RandomIndex(const std::vector<T>& list) {
    return Random::Range(0, static_cast<int>(list.size()));
}

} // namespace

void BotController::Describe(Fields& fields) {
    Fighter::Describe(fields);
    fields.Required("m_availableSkins", m_availableSkins);
    fields.Required("m_availableWeapons", m_availableWeapons);
    fields.Required("m_spawnFx", m_spawnFx);
    fields.Required("m_despawnFx", m_despawnFx);
    fields.Optional("m_spawnSound", m_spawnSound);
    fields.Optional("m_despawnSound", m_despawnSound);
}

void BotController::OnLoaded() {
    if (m_availableSkins.empty() || m_availableWeapons.empty())
        throw std::runtime_error("a bot needs at least one skin and one weapon");
}

void BotController::OnCreate() {
    Fighter::OnCreate();
    GetComponent<PlayerSkinReplicator>()->ApplySkin(m_availableSkins[RandomIndex(m_availableSkins)]);

    // At once, since it may be drawn before it starts.
    m_isSpawning = true;
    Tween::Scale(m_characterVisual, m_characterVisual->LocalScale(), kGrowSeconds)
        .From(0)
        .Ease(Ease::OutBack)
        .OnComplete([this] { m_isSpawning = false; });
}

void BotController::OnEnable() {
    Shortcuts::Get<GameLogic>()->ActiveBots.emplace_back(this);
}

void BotController::OnStart() {
    m_health = GetMaxHealth();
    m_playerMovement->MaxSpeed = Player().PlayerMovement()->MaxSpeed;
    m_playerMovement->DefaultSpeed = Player().PlayerMovement()->DefaultSpeed;
    m_healthBar = HealthBar::AttachTo(this, Shortcuts::Get<MasterPoolReference>()->PlayerHealthBar);
    TakeUpWeapon(ChooseWeapon());
    ArmWeapon();
    m_spawnFx->Play();
    Audio::Play(m_spawnSound);

    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &BotController::OnLevelStart});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &BotController::OnEnterLobby});
    if (const Ref<InfiniteModeWaveLogic> waves = Shortcuts::Get<InfiniteModeWaveLogic>())
        waves->OnWaveStart.Add(this, &BotController::OnWaveStart);
}

void BotController::OnDisable() {
    if (const Ref<GameLogic> game = Shortcuts::Get<GameLogic>())
        std::erase(game->ActiveBots, Ref(this));
}

void BotController::OnDestroy() {
    if (const Ref<MasterPoolReference> pools = Shortcuts::Get<MasterPoolReference>(); pools && m_healthBar)
        m_healthBar->ReturnToPool(pools->PlayerHealthBar);
}

WeaponType BotController::ChooseWeapon() const {
    const std::size_t first = RandomIndex(m_availableWeapons);
    for (std::size_t i = 0; i < m_availableWeapons.size(); ++i) {
        const WeaponType type = m_availableWeapons[(first + i) % m_availableWeapons.size()];
        if (!Shortcuts::SaveData().AllWeaponData[type].Unlocked)
            return type;
    }
    return m_availableWeapons[first];
}

void BotController::OnLevelStart(EGameState /*newState*/, EGameState oldState) {
    if (oldState == EGameState::LOBBY)
        ++m_levelAttempts;
}

void BotController::OnEnterLobby() {
    m_health = GetMaxHealth();
    LeaveIfServed(Shortcuts::GameParameters().BotAliveForLevelAmount);
}

void BotController::OnWaveStart(int /*wave*/) {
    LeaveIfServed(Shortcuts::GameParameters().BotAliveForInfiniteModeWaveAmount);
    ++m_levelAttempts;
}

void BotController::LeaveIfServed(int term) {
    if (m_levelAttempts >= term)
        BehaviourExt::InvokeAfter(this, static_cast<float>(Random::Range(3, 5)), [this] { Despawn(); });
}

float BotController::GetMaxHealth() const {
    return std::max(Player().MaxHealth(), kLeastMaxHealth);
}

void BotController::TakeDamage(float amount) {
    // Without a bar it has not started, and has no health yet.
    if (m_isDead || !m_healthBar || Time::Now() < m_immortalityEndTime)
        return;
    TriggerImmortalityFrame();
    m_health -= amount;
    if (m_health <= 0) {
        m_healthBar->OnKilled();
        Die();
    } else {
        m_healthBar->OnDamageTaken();
        StartRoutine(BlinkWhileImmortal(m_renderer));
    }
}

void BotController::Die() {
    if (std::exchange(m_isDead, true))
        return;
    StopAllRoutines();
    m_playerMovement->EndMoveTo();
    m_currentWeapon->StopAttacking();
    m_animator->SetTrigger("Die");
    OnDeath();
    BehaviourExt::InvokeAfter(this, kLieDeadSeconds, [this] { Despawn(); });
}

void BotController::Despawn() {
    if (std::exchange(m_isDespawning, true))
        return;
    m_despawnFx->Play();
    Audio::Play(m_despawnSound);
    Tween::KillAll(m_characterVisual);
    Tween::Scale(m_characterVisual, 0, kGrowSeconds).Ease(Ease::InBack).OnComplete([this] {
        OnDespawn();
        Owner().Destroy();
    });
}

void BotController::Teleport(Vec3 destination) {
    Fighter::Teleport(destination);
    m_currentTargetWaypoint = nullptr;
    IsPlayerPathDirty = true;
}

bool BotController::IsIn(const Ref<Room>& room) const {
    return std::ranges::count(m_currentRooms, room) > 0;
}

void BotController::OnUpdate() {
    if (m_isSpawning)
        return;
    ScanForTargets(m_currentWeapon->ShootRange);
    if (PlayerHelper::IsBiting(m_currentInfo) && !Player().IsDead())
        TakeDamage(m_currentInfo->AttackDamage);
    if (m_isDead || !Follow())
        return;
    Fire();
    if (m_currentInfo)
        FaceTarget();
    else if (m_zombiesInRange.empty())
        FaceWalk();
    Turn();
}

bool BotController::Follow() {
    // Rooms go with their world.
    std::erase(m_currentRooms, nullptr);
    // It waits to be set down beside him in the next world, where no way leads from the spot that it stands on.
    if (Player().IsTravelling())
        return false;
    const std::vector<Ref<Room>>& playerRooms = Player().CurrentRooms();
    if (playerRooms.empty() || IsIn(playerRooms.back())) {
        const Vec3 player = Player().Position();
        const Vec3 beside = player + Math::Normalized(Math::Flat(Position() - player)) * kFollowDistance;
        Steer(beside, playerRooms.empty() ? 0 : kFollowSlack);
        return true;
    }

    const std::optional<Vec3> waypoint = NextWaypoint();
    if (!std::exchange(m_isLost, !waypoint) && !waypoint)
        Log::Warning("No navigation path, perhaps the world transition is taking place.");
    if (waypoint)
        Steer(*waypoint, 0);
    return waypoint.has_value();
}

bool BotController::LookUpPath() {
    const Ref<Waypoint> goal = Player().ClosestWaypoint();
    if (!goal || m_currentRooms.empty())
        return false;
    const Navigation::Path* path = Shortcuts::Get<Navigation>()->FindPath({goal, m_currentRooms.back()});
    if (!path || path->empty())
        return false;
    m_currentPath = *path;
    // It does not walk back to the start of a way that it is on already.
    const auto ahead = std::ranges::find(m_currentPath, m_currentTargetWaypoint);
    m_waypointPathIndex = ahead != m_currentPath.end() ? ahead - m_currentPath.begin() : 0;
    m_currentTargetWaypoint = m_currentPath[m_waypointPathIndex];
    return true;
}

std::optional<Vec3> BotController::NextWaypoint() {
    if (IsPlayerPathDirty || !m_currentTargetWaypoint)
        IsPlayerPathDirty = !LookUpPath();
    if (IsPlayerPathDirty || !m_currentTargetWaypoint)
        return std::nullopt;

    const Waypoint& target = *m_currentTargetWaypoint;
    const bool hasArrived =
        Math::SqrLength(target.Position() - Position()) < target.WayPointRadiusSqr() && IsIn(target.GetRoom());
    if (hasArrived && m_waypointPathIndex + 1 < m_currentPath.size())
        m_currentTargetWaypoint = m_currentPath[++m_waypointPathIndex];
    return m_currentTargetWaypoint ? std::optional(m_currentTargetWaypoint->Position()) : std::nullopt;
}

void BotController::Steer(Vec3 goal, float slack) {
    const Vec2 offset(goal.x - Position().x, goal.z - Position().z);
    const float distance = glm::length(offset);
    const Vec2 wanted = distance > slack ? Math::Normalized(offset) * std::min(distance, 1.0f) : Vec2(0);
    m_velocity = Math::SmoothDamp(m_velocity, wanted, m_dampVelocity, kSteeringSeconds, Time::Delta(),
                                  m_playerMovement->MaxSpeed);
    if (glm::dot(m_velocity, m_velocity) >= kSqrLeastInput)
        m_playerMovement->Move(m_velocity);
}

void BotController::Fire() {
    if (!m_shootCooldown.Tick() || Shortcuts::Get<PauseManager>()->IsPaused())
        return;
    if (Player().IsDead())
        m_currentWeapon->StopAttacking();
    else
        Shoot();
}

float BotController::GetFireRate() const {
    return Player().GetFireRate();
}

float BotController::GetBulletDamage() const {
    return Player().GetBulletDamage();
}
