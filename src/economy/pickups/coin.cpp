#include "economy/pickups/coin.h"

#include "combat/effects/return_to_pool.h"
#include "combat/player/is_player.h"
#include "core/items/inventory.h"
#include "core/pools/master_pool.h"
#include "core/states/game_state_manager.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/physics/collider.h"

REGISTER_COMPONENT(Coin);

namespace {

constexpr float s_coinComboDuration = 0.6f;
/// In semitones, where the sound as recorded is 4.
constexpr float s_coinNotes[] = {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
constexpr float kRecordedNote = 4;
constexpr int kEffectPoolSize = 5;
constexpr float kHopHeight = 1.1f;
constexpr float kHopSeconds = 0.1f;

} // namespace

void Coin::RunOnStart() {
    s_coinCombo = 0;
    s_coinComboLastTime = Time::Now();
}

void Coin::Describe(Fields& fields) {
    fields.Required("m_currency", m_currency);
    fields.Optional("m_coinSound", m_coinSound);
    fields.Required("m_coinFX", m_coinFX);
    fields.Optional("m_hapticType", m_hapticType);
}

void Coin::OnStart() {
    MasterPool::RegisterObject(m_coinFX, true, kEffectPoolSize);
}

void Coin::OnUpdate() {
    Owner().Rotate(Math::kUp * ((m_isUnspawning ? UNSPAWN_ROTATION_SPEED : ROTATION_SPEED) * Time::Delta()));
}

void Coin::OnTriggerEnter(Collider& other) {
    if (!IsPlayer(other) || m_isUnspawning || Shortcuts::GameStateManager().State() != EGameState::INGAME)
        return;
    m_isUnspawning = true;
    Shortcuts::Inventory().AddMoney(m_currency, 1);
    Haptics::Play(m_hapticType);
    PlayComboSound();
    Tween::LocalY(Owner(), Owner().LocalPosition().y + kHopHeight, kHopSeconds).OnComplete([this] { Vanish(); });
}

void Coin::PlayComboSound() const {
    if (Time::Now() - s_coinComboLastTime > s_coinComboDuration)
        s_coinCombo = 0;
    if (Time::Now() == s_coinComboLastTime)
        return;
    const float note = s_coinNotes[std::min<std::size_t>(s_coinCombo++, std::size(s_coinNotes) - 1)];
    Audio::Play(m_coinSound, 1, std::exp2((note - kRecordedNote) / 12));
    s_coinComboLastTime = Time::Now();
}

void Coin::Vanish() {
    Owner().SetActive(false);
    PlayPooledEffect(m_coinFX, Position(), Owner().Rotation());
}
