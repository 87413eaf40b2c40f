#pragma once

#include "core/fwd.h"
#include "engine/audio/sound_name.h"
#include "engine/platform/haptics.h"
#include "engine/scene/component.h"

inline namespace QuillLib {

/// A coin that is placed in a scene and spins there until the player runs into it. It pays straight into the wallet,
/// and coins taken in quick succession play a rising scale.
class Coin : public Component {
public:
    static void RunOnStart();

private:
    static constexpr float ROTATION_SPEED = 300; ///< Degrees a second.
    static constexpr float UNSPAWN_ROTATION_SPEED = 900;

    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void PlayComboSound() const;
    void Vanish();

    static inline int s_coinCombo = 0;
    static inline float s_coinComboLastTime = 0;

    Ref<GCurrency> m_currency;
    SoundName m_coinSound;
    Ref<Object> m_coinFX;
    HapticPreset m_hapticType = HapticPreset::LightImpact;
    bool m_isUnspawning = false;
};

} // namespace QuillLib
