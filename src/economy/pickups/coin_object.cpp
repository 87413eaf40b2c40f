#include "economy/pickups/coin_object.h"

#include "combat/effects/return_to_pool.h"
#include "combat/zombies/zombie_info.h"
#include "core/items/currency.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/pickups/pickup_text.h"
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "economy/skins/player_skin.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/renderer.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"
#include "world/modes/bonus_level_manager.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(CoinObject);

namespace {

constexpr float kUpwardImpulse = 5;
constexpr float kMaxSpin = 20;

/// What one dropped coin stands for.
float MainCoinValue() {
    const float world = Shortcuts::Get<WorldManager>()->GetCoinMultiplier();
    const int rounded = Math::RoundToInt(world * Shortcuts::GameParameters().VipCoinMultiplier);
    return static_cast<float>(rounded) * Shortcuts::Get<PlayerSkin>()->GetCoinMultiplier();
}

/// Whether every coin flies to the player, from however far.
bool IsSweepingUp() {
    if (!Shortcuts::GameParameters().CollectAllCoinsOnWaveEnd &&
        !Shortcuts::Get<GameLogic>()->GlobalCoinMagnetEnabled())
        return false;
    const EGameState state = Shortcuts::GameStateManager().State();
    return state == EGameState::LOBBY || state == EGameState::VICTORY ||
           Shortcuts::Get<LevelLogic>()->IsInAlternateMode();
}

} // namespace

void CoinObject::StartZombieCoinFlow(const ZombieInfo& zombie) {
    const int coins = Math::RoundToInt(zombie.Coins);
    const int gems = Math::RoundToInt(zombie.Gems * Shortcuts::GameParameters().VipGemMultiplier);
    const Vec3 position = zombie.Position() + Math::kUp;
    GameLogic& host = *Shortcuts::Get<GameLogic>();
    host.StartRoutine(SpawnCoinFlow(Shortcuts::MainCurrency(), coins, position, zombie.CurrentRooms.empty()));
    host.StartRoutine(SpawnCoinFlow(Shortcuts::HardCurrency(), gems, position, zombie.CurrentRooms.empty()));

    LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    if (level.IsInAlternateMode())
        return;
    Shortcuts::Get<PiggyBankManager>()->AddGemsEarnedInThisLevel(gems);
    level.CoinEarnedThisLevel += coins * Math::RoundToInt(MainCoinValue());
}

Routine CoinObject::SpawnCoinFlow(Ref<GCurrency> currency, int coinValue, Vec3 position, bool isOutdoorCoin,
                                  std::function<void()> onFinish, float ejectFactorX, float ejectFactorY,
                                  float timeScale, float timeBeforeCoinGrabFactor, float spawnTimeInterval) {
    for (int left = coinValue; left > 0; --left) {
        const Ref<CoinObject> coin = SpawnCoin(currency, position, ejectFactorX, ejectFactorY);
        coin->m_isOutdoorCoin = isOutdoorCoin;
        coin->m_timeBeforeGrab *= timeBeforeCoinGrabFactor;
        coin->Rigidbody()->AddTorque(Vec3{Random::Value(), Random::Value(), Random::Value()} * kMaxSpin,
                                     ForceMode::VelocityChange);
        co_await Seconds(spawnTimeInterval / timeScale);
    }
    if (onFinish)
        onFinish();
}

Ref<CoinObject> CoinObject::SpawnCoin(const Ref<GCurrency>& currency, Vec3 position, float ejectFactorX,
                                      float ejectFactorY) {
    const MasterPoolReference& pools = *Shortcuts::Get<MasterPoolReference>();
    const auto coin = MasterPool::SpawnObject<CoinObject>(pools.GetCoinTemplate(currency), position);
    const float x = Random::Range(-RESOURCE_FORCE_OFFSET, RESOURCE_FORCE_OFFSET);
    const float z = Random::Range(-RESOURCE_FORCE_OFFSET, RESOURCE_FORCE_OFFSET);
    coin->Rigidbody()->AddForce({x * ejectFactorX, ejectFactorY * kUpwardImpulse, z * ejectFactorX},
                                ForceMode::Impulse);
    coin->m_currency = currency;
    if (currency != Shortcuts::HardCurrency())
        coin->m_renderer->SetMaterial(currency == Shortcuts::WeaponTokenCurrency() ? pools.WeaponTokenMaterial
                                                                                   : pools.CoinMaterial);
    coin->RefreshCoinValue();
    return coin;
}

void CoinObject::Describe(Fields& fields) {
    fields.Optional("m_getCoinSound", m_getCoinSound);
    fields.Optional("m_getWeaponTokenSound", m_getWeaponTokenSound);
    fields.Optional("m_bounceSound", m_bounceSound);
    fields.Required("m_renderer", m_renderer);
}

void CoinObject::OnStart() {
    // Not at creation: the pools are filled before the world manager exists.
    Shortcuts::Get<WorldManager>()->OnLoadNewWorld.Add(this, &CoinObject::OnLoadNewWorld);
}

void CoinObject::OnEnable() {
    Item::OnEnable();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    m_timeBeforeGrab = Time::Now() + parameters.TimeBeforeCoinCanBePickedUp;
    m_timeBeforeDeath = Time::Now() + parameters.TimeBeforeCoinDisappears;
    m_isOutdoorCoin = false;
}

void CoinObject::OnUpdate() {
    Item::OnUpdate();
    if (Owner().IsActive() && !Rigidbody()->IsKinematic() && Rigidbody()->IsSleeping())
        Freeze();
}

void CoinObject::OnContactBegin(const Contact& /*contact*/) {
    Audio::PlayAt(m_bounceSound, Position());
}

void CoinObject::OnLoadNewWorld() {
    if (!Owner().IsActiveSelf())
        return;
    RefreshCoinValue();
    DestroyItem();
}

void CoinObject::RefreshCoinValue() {
    m_coinValue = m_currency == Shortcuts::MainCurrency() ? MainCoinValue() : 1;
}

float CoinObject::MagnetDistance() const {
    if (IsSweepingUp())
        return std::numeric_limits<float>::max();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const float distance = m_isOutdoorCoin ? parameters.OutdoorCoinMagnetDistance : parameters.CoinMagnetDistance;
    return distance * distance;
}

void CoinObject::CollectItemEffect() {
    if (Shortcuts::Get<LevelLogic>()->IsCurrentLevelBonus()) {
        BonusLevelManager& arena = *Shortcuts::Get<BonusLevelManager>();
        if (m_currency == Shortcuts::MainCurrency())
            arena.AddCoins(Math::RoundToInt(m_coinValue));
        else
            arena.AddGems(Math::RoundToInt(m_coinValue));
    }
    Audio::Play(m_currency == Shortcuts::WeaponTokenCurrency() ? m_getWeaponTokenSound : m_getCoinSound);
    if (const auto labels = Shortcuts::Get<PickupText>())
        labels->Add(m_currency, m_coinValue, Position());
    PlayPooledEffect(Shortcuts::Get<MasterPoolReference>()->GetCoinFXTemplate(m_currency), Position());
    DestroyItem();
}

void CoinObject::DestroyItem() {
    MasterPool::ReturnObject(Shortcuts::Get<MasterPoolReference>()->GetCoinTemplate(m_currency), this);
}
