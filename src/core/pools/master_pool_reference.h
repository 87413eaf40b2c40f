#pragma once

#include "core/fwd.h"
#include "engine/scene/component.h"

class Material;

/// Holds the templates of the game's shared pools, and fills those pools when the game scene is created.
///
///     MasterPool::SpawnObject<RepairDrone>(Shortcuts::Get<MasterPoolReference>()->RepairDroneTemplate, position);
class MasterPoolReference : public Component {
public:
    static void RunOnStart() { InFallbackMode = false; }

    /// Zombies are drawn one by one instead of as a crowd. OpenGL ES 3.0 always has instancing, so this holds only when
    /// it is set before the game scene is created.
    static inline bool InFallbackMode = false;

    Ref<Object> ZombieRagdoll;
    Ref<Object> DeathFX;
    Ref<Object> WallPunchFX;
    Ref<Object> WallBreakFX;
    Ref<Object> ZombieHealthBar;
    Ref<Object> BarricadeHealthBar;
    Ref<Object> PlayerHealthBar;
    Ref<Object> TankHealthBar;
    Ref<Object> CoinTextFX;
    Ref<Object> GemTextFX;
    Ref<Object> WeaponTokenTextFX;
    Ref<Object> RocketExplosionFX;
    Ref<Object> StrikeExplosionFX;
    Ref<Object> StunExplosionFX;
    Ref<Object> KamikazeExplosionFX;
    Ref<Object> ZombieBloodFX;
    Ref<Object> PlayerBloodFX;
    Ref<Object> BananaExplosionFX;
    Ref<Object> GetCoinFX;
    Ref<Object> GetGemFX;
    Ref<Object> CoinTemplate;
    Ref<Object> GemTemplate;
    Ref<Object> RepairDroneTemplate;
    Ref<Object> GoldZombieDeathFX;
    Ref<Object> GemZombieDeathFX;
    Ref<Object> ThunderHammerBoltFX;
    Ref<Object> ThunderHammerHitFX;
    Ref<Object> TeslaHitFX;
    Ref<Object> FrozenZombieExplosionFX;
    Ref<Object> BossFrozenColdBreatheFX;
    Ref<Object> AcidBall;
    Ref<Object> AcidPuddle;
    Ref<Object> HelicopterReference;
    Ref<Object> DynamitePickup;
    Ref<Object> HealthPickup;
    Ref<Material> CoinMaterial;
    Ref<Material> WeaponTokenMaterial;
    Ref<Object> ButcherGroundSmashEffect;
    Ref<Object> DiggerHoleEffect;
    Ref<Object> DiggerAnticipation;
    Ref<Object> DiggerCracks;

    /// Indexed by `EZombieType`.
    const std::vector<Ref<Object>>& ZombieTemplates() const { return m_actualZombieTemplates; }
    Ref<Object> GetCoinTemplate(const Ref<GCurrency>& currency) const;
    Ref<Object> GetCoinFXTemplate(const Ref<GCurrency>& currency) const;
    Ref<Object> GetCoinTextFXTemplate(const Ref<GCurrency>& currency) const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    std::vector<Ref<Object>> m_zombieTemplates;
    std::vector<Ref<Object>> m_zombieTemplateFallbacks; ///< For want of instancing. Empty for the same ones.
    std::vector<Ref<Object>> m_actualZombieTemplates;
};
