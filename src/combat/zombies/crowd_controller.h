#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "core/fwd.h"
#include "core/save/game_enums.h"
#include "engine/audio/sound_name.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"

#include <unordered_map>

class Barricade;
class InfiniteModeConfiguration;
class IZombieKiller;
class PlayerController;
class ZombieLevel;

/// Owns the record of every live zombie and drives them all, in one pass of each physics step. It also works out the
/// base stats of the level's zombies and keeps the books of kills. One to a scene.
class CrowdController : public Component {
public:
    /// Raised for every counted death, while the zombie's object is still in play. The killer may be empty.
    Event<ZombieInfo&, const Ref<IZombieKiller>&> OnZombieKilledEvent;
    /// Raised when one that `LeadsLevel` sets out for the base.
    Event<ZombieInfo&> OnBossArrivedEvent;

    SoundName KamikazeExplosionSound;
    SoundName FrozenZombieExplosionSound;
    SoundName GoldGemZombieKill;
    SoundName SpitterShotSound;
    Ref<CameraShakeProfile> KamikazeShakeProfile;
    LayerMask KamikazeExplosionLayerMask;
    LayerMask FrozenExplosionLayerMask;

    /// In the order of spawning. A kill changes this list: to hit several zombies, collect first and hit afterwards.
    const std::vector<ZombiePtr>& Zombies() const { return m_zombies; }
    /// Empty for an object that is not a live zombie.
    ZombiePtr Find(const Object& zombieObject) const;
    ZombiePtr Find(const Component& onZombie) const { return Find(onZombie.Owner()); }
    /// For triggers, which mostly meet other things.
    static ZombiePtr ZombieOf(const Collider& collider);

    /// Takes an object of the type from its pool, for `RegisterZombie`.
    static Ref<Object> SpawnZombieObject(EZombieType zombieType, Vec3 position, const Quat& rotation = {});
    /// Without a barricade the zombie stays in the state NONE, for a script to drive.
    ZombiePtr RegisterZombie(const Ref<Object>& zombieObject, const Ref<Barricade>& barricade, EZombieType zombieType,
                             int wave);
    /// Adds a record that the caller has set up itself.
    void AddZombie(const ZombiePtr& zombieInfo);
    /// Returns the zombie's object to its pool, without a kill.
    void UnregisterZombie(ZombieInfo& zombieInfo, bool removeFromList);
    /// For `ZombieInfo::Hit` alone.
    void OnZombieKilled(ZombieInfo& zombieInfo, const Ref<IZombieKiller>& killer);

    void InitLevel(float zombieSpawnLevel, const ZombieLevel& zombieGameLevel);
    void InitLevel(float zombieSpawnLevel, float zombieSpeedFactor);
    void InitInfiniteWaveLevel(float zombieSpawnLevel, float zombieSpeedFactor,
                               const InfiniteModeConfiguration& modeConfig);
    void SetBonusLevelBaseZombieSpeedFactor(float speed);
    float BaseZombieHealth() const { return m_baseZombieHealth; }
    float BaseZombieCoin() const { return m_baseZombieCoin; }
    float BaseZombieSpeed() const { return m_baseZombieSpeed; }
    float BaseZombieAttack() const { return m_baseZombieAttack; }
    float BaseZombieBarricadeDamageMultiplier() const { return m_baseZombieBarricadeDamageMultiplier; }
    float GetKamikazeDamage(float zombieLevel);

    void OnPlayerChangeRoom();
    void SetAllZombiesToIdle();
    void ResetAllZombiesState();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnLobby();
    float SpeedFactorOfLevel();

    // crowd_step.cpp
    void OnPhysicsStep() override;
    bool ShouldDespawn(ZombieInfo& zombie) const;
    void StepZombie(ZombieInfo& zombie, const PlayerController& player);
    void StepRun(ZombieInfo& zombie, bool isPlayerDead);
    void StepAttack(ZombieInfo& zombie);
    void LetOneGroan();
    void SoundWarnings(const PlayerController& player);

    // special_attacks.cpp
    void StepSpit(ZombieInfo& zombie, const PlayerController& player);
    void StepColdBreathe(ZombieInfo& zombie, const PlayerController& player);
    void StepButcherAttack(ZombieInfo& zombie, const PlayerController& player);
    void StepDigInScream(ZombieInfo& zombie, const PlayerController& player);
    void StepDigIn(ZombieInfo& zombie);
    void StepDigOut(ZombieInfo& zombie);
    void Spit(ZombieInfo& zombie, Vec3 playerPos);
    void LaunchAcidBall(const ZombiePtr& zombieInfo, Vec3 spawnPos, Vec3 landing, Vec3 soundPosition) const;
    Routine BossSpitLine(ZombiePtr zombieInfo, Vec3 spawnPos, Vec3 playerPos);
    Routine BossSpitCircle(ZombiePtr zombieInfo, Vec3 spawnPos, Vec3 playerPos);
    Routine ButcherAttack(ZombiePtr zombieInfo, Vec3 spawnPos, Vec3 particlePosition);
    Routine ColdBreathe(ZombiePtr zombieInfo, Vec3 spawnPos);
    Routine DigAnticipation(ZombiePtr zombieInfo);

    Ref<CameraShakeProfile> m_shakeProfile; ///< The butcher's smash.

    std::vector<ZombiePtr> m_zombies;
    std::unordered_map<const Object*, ZombiePtr> m_zombiesByObject;
    std::vector<ZombiePtr> m_zombieToDespawn;
    float m_groanCooldown = 0;
    std::size_t m_groanTurn = 0;
    float m_warningCooldown = 0;
    std::size_t m_warningTurn = 0;

    float m_zombieSpawnLevel = 0;
    float m_baseZombieHealth = 0;
    float m_baseZombieCoin = 0;
    float m_baseZombieSpeed = 0;
    float m_baseZombieAttack = 0;
    float m_baseZombieBarricadeDamageMultiplier = 1;
};
