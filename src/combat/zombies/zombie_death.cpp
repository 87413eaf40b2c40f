// How a zombie dies: who is told, what it drops, and the blasts of the types that explode.

#include "combat/effects/death_fx.h"
#include "combat/effects/return_to_pool.h"
#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/ragdoll.h"
#include "combat/zombies/zombie_info.h"
#include "combat/zombies/zombie_voice.h"
#include "core/camera/camera_shake.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/pickups/coin_object.h"
#include "engine/audio/audio.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/physics.h"
#include "engine/platform/haptics.h"
#include "world/level/level_logic.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_wave_logic.h"

namespace {

constexpr int kWavesPerGemReward = 5;
constexpr float kKamikazeChainDelay = 0.2f;
/// A blast throws ragdolls only when it catches more than this many, and then only of every second one.
constexpr int kCrowdForRagdolls = 10;
// The camera shakes for blasts nearer than these.
constexpr float kKamikazeShakeRange = 11;
constexpr float kFrozenShakeRange = 20;

/// Each blast has its own, because a kill can set off another blast while the list is being walked.
using BlastColliders = std::array<Ref<Collider>, 150>;

void FeelBlast(Vec3 centre, float range) {
    Haptics::Play(HapticPreset::Selection);
    if (const auto player = Shortcuts::Get<PlayerController>()) {
        const float distance = glm::distance(player->Position(), centre);
        Shortcuts::Get<CrowdController>()->KamikazeShakeProfile->AddTrauma(1 - distance / range);
    }
}

} // namespace

void ZombieInfo::Die(const Ref<IZombieKiller>& killer) {
    // The registry, which lets go of the record below, may be its only owner.
    const ZombiePtr self = shared_from_this();
    CrowdController& crowd = *Shortcuts::Get<CrowdController>();
    m_isDead = true;
    if (IsFakeZombie) {
        crowd.UnregisterZombie(*this, true);
    } else {
        AddLastZombieBonus();
        if (const auto waves = Shortcuts::Get<InfiniteModeWaveLogic>())
            waves->OnZombieKilled(*this);
        if (const auto arena = Shortcuts::Get<BonusLevelManager>())
            arena->OnZombieKilled();
        Shortcuts::Get<LevelLogic>()->OnZombieKilled(*this);
        crowd.OnZombieKilled(*this, killer);
        if (ClaimDrop())
            CoinObject::StartZombieCoinFlow(*this);
    }
    OnZombieDeath(Position());
}

void ZombieInfo::AddLastZombieBonus() {
    const LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    // Zombies come to the arena without end, so none of them is the last.
    if (level.IsCurrentLevelBonus() || level.HasZombiesLeftToSpawn() ||
        Shortcuts::Get<CrowdController>()->Zombies().size() != 1)
        return;
    if (!InfiniteMode::IsRunning()) {
        Gems += static_cast<float>(Random::Range(2, 4));
        return;
    }
    const Ref<InfiniteModeWaveLogic> waves = Shortcuts::Get<InfiniteModeWaveLogic>();
    if ((waves->WaveIndex() + 1) % kWavesPerGemReward == 0)
        Gems = static_cast<float>(waves->GetGemsForWave());
}

bool ZombieInfo::ClaimDrop() const {
    LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    if (level.IsCurrentLevelBonus())
        return ZombieType == EZombieType::GOLD || ZombieType == EZombieType::GEM;
    if (!IsBossZombieType() || InfiniteMode::IsRunning())
        return true;

    // A boss pays once, however often its level is tried.
    int& bossesPaid = Shortcuts::SaveData().BossKilledThisLevel;
    if (bossesPaid >= ++level.BossKilledThisLevelAttempt)
        return false;
    ++bossesPaid;
    return true;
}

void ZombieInfo::OnZombieDeath(Vec3 currentPos) {
    const MasterPoolReference& pools = *Shortcuts::Get<MasterPoolReference>();
    Audio::PlayAt(SoundOf(&ZombieVoice::Death, &ZombieVoice::BossDeath), currentPos);
    switch (ZombieType) {
    case EZombieType::GOLD:
    case EZombieType::GEM:
        PlayPooledEffect(ZombieType == EZombieType::GOLD ? pools.GoldZombieDeathFX : pools.GemZombieDeathFX,
                         currentPos + Math::kUp);
        Audio::PlayAt(Shortcuts::Get<CrowdController>()->GoldGemZombieKill, currentPos);
        break;
    case EZombieType::KAMIKAZE:
        ExplodeKamikaze(Math::WithY(currentPos, 0.01f));
        break;
    case EZombieType::FROZEN:
    case EZombieType::BOSS_FROZEN:
        ExplodeFrozen(Math::WithY(currentPos, 1));
        break;
    case EZombieType::DIGGER:
        break;
    default:
        MasterPool::SpawnObject<DeathFX>(pools.DeathFX, currentPos + Math::kUp * 0.5f)
            ->Play(Shortcuts::GameParameters().ZombieBloodColor, 0.7f, 2 * Math::RoundToInt(m_scale.x),
                   std::max(5 * m_scale.x, 10.0f));
    }
}

void ZombieInfo::ExplodeKamikaze(Vec3 centre) {
    CrowdController& crowd = *Shortcuts::Get<CrowdController>();
    BlastColliders found;
    const int count = Physics::OverlapSphere(centre, Shortcuts::GameParameters().KamikazeExplosionRadius, found,
                                             crowd.KamikazeExplosionLayerMask);
    std::vector<ZombiePtr> kamikazes;
    for (int i = 0; i < count; ++i) {
        if (found[i]->Layer() == PLAYER_LAYER) {
            if (const auto player = found[i]->GetComponent<PlayerController>())
                player->TakeDamage(ZombieType, AttackDamage, WaveIndex);
        } else if (const ZombiePtr other = crowd.Find(*found[i])) {
            if (other->ZombieType == EZombieType::KAMIKAZE)
                kamikazes.push_back(other);
            else
                KamikazeHitOtherZombie(*other, centre, i % 2 == 0 && count > kCrowdForRagdolls);
        }
    }
    if (!kamikazes.empty())
        crowd.StartRoutine(DelayedKamikazeHit(shared_from_this(), kKamikazeChainDelay, std::move(kamikazes), centre));

    PlayPooledEffect(Shortcuts::Get<MasterPoolReference>()->KamikazeExplosionFX, centre);
    Audio::PlayAt(crowd.KamikazeExplosionSound, centre);
    FeelBlast(centre, kKamikazeShakeRange);
}

Routine ZombieInfo::DelayedKamikazeHit(ZombiePtr self, float delay, std::vector<ZombiePtr> zombiesToHit,
                                       Vec3 explosionPosition) {
    co_await Seconds(delay);
    for (const ZombiePtr& zombie : zombiesToHit)
        self->KamikazeHitOtherZombie(*zombie, explosionPosition, false);
}

void ZombieInfo::KamikazeHitOtherZombie(ZombieInfo& zombieInfo, Vec3 explosionPosition, bool spawnRagdoll) {
    if (zombieInfo.IsDespawned())
        return;
    zombieInfo.ShotLaunched(Shortcuts::Get<CrowdController>()->GetKamikazeDamage(Level));
    zombieInfo.Hit(this);
    if (spawnRagdoll && zombieInfo.IsDead())
        SpawnZombieExplosionRagdoll(zombieInfo, explosionPosition);
}

void ZombieInfo::SpawnZombieExplosionRagdoll(const ZombieInfo& zombieInfo, Vec3 explosionPosition) {
    Ragdoll::Spawn(zombieInfo)->ThrowFromBlast(explosionPosition);
}

void ZombieInfo::ExplodeFrozen(Vec3 centre) {
    const GameParameterList& p = Shortcuts::GameParameters();
    const bool isBoss = IsBossZombieType();
    const float playerRadius = isBoss ? p.BossFrozenZombieExplosionRadiusPlayer : p.FrozenZombieExplosionRadiusPlayer;
    const float zombieRadius = isBoss ? p.BossFrozenZombieExplosionRadiusZombie : p.FrozenZombieExplosionRadiusZombie;
    const FreezeShare playerFreeze(isBoss ? p.BossFrozenZombieExplosionFreezePercentagePlayer
                                          : p.FrozenZombieExplosionFreezePercentagePlayer);
    const FreezeShare zombieFreeze(isBoss ? p.BossFrozenZombieExplosionFreezePercentageZombie
                                          : p.FrozenZombieExplosionFreezePercentageZombie);

    const auto player = Shortcuts::Get<PlayerController>();
    if (player && Math::SqrLength(player->CurrentPosition() - centre) <= playerRadius * playerRadius)
        player->PlayerMovement()->SetFreezePercentage(playerFreeze);

    const CrowdController& crowd = *Shortcuts::Get<CrowdController>();
    BlastColliders found;
    const int count = Physics::OverlapSphere(centre, zombieRadius, found, crowd.FrozenExplosionLayerMask);
    for (const auto& collider : std::span(found).first(count)) {
        if (const ZombiePtr other = crowd.Find(*collider)) {
            const float falloff = Math::SqrLength(other->Position() - centre) / (zombieRadius * zombieRadius);
            other->m_freezePercentage = zombieFreeze * Math::Clamp01(1 - falloff + 0.8f);
        }
    }

    Audio::PlayAt(crowd.FrozenZombieExplosionSound, centre);
    const Ref<Object>& blast = Shortcuts::Get<MasterPoolReference>()->FrozenZombieExplosionFX;
    PlayPooledEffect(blast, centre)->Owner().SetLocalScale(blast->LocalScale() * (isBoss ? 2.0f : 1.0f));
    FeelBlast(centre, kFrozenShakeRange);
}
