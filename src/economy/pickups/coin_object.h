#pragma once

#include "core/fwd.h"
#include "economy/pickups/item.h"
#include "engine/audio/sound_name.h"

class Renderer;
class ZombieInfo;

/// A pooled coin, gem or weapon token. Outside a bonus level it is only a token of what the kill has already added to
/// the level's tally.
class CoinObject : public Item {
public:
    /// Drops a killed zombie's coins and gems, and books them.
    static void StartZombieCoinFlow(const ZombieInfo& zombie);
    /// Throws `coinValue` coins one after another. The caller starts the routine.
    static Routine SpawnCoinFlow(Ref<GCurrency> currency, int coinValue, Vec3 position, bool isOutdoorCoin,
                                 std::function<void()> onFinish = nullptr, float ejectFactorX = 1,
                                 float ejectFactorY = 1, float timeScale = 1, float timeBeforeCoinGrabFactor = 1,
                                 float spawnTimeInterval = 0.02f);
    static Ref<CoinObject> SpawnCoin(const Ref<GCurrency>& currency, Vec3 position, float ejectFactorX = 1,
                                     float ejectFactorY = 1);

    float GetCoinValue() const { return m_coinValue; }

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnContactBegin(const Contact& contact) override;
    void DestroyItem() override;
    void CollectItemEffect() override;
    float MagnetDistance() const override;
    float GrabDistance() const override { return 0.3f; }

    void OnLoadNewWorld();
    void RefreshCoinValue();

    SoundName m_getCoinSound;
    SoundName m_getWeaponTokenSound;
    SoundName m_bounceSound;
    Ref<Renderer> m_renderer;

    Ref<GCurrency> m_currency;
    bool m_isOutdoorCoin = false;
    float m_coinValue = 1;
};
