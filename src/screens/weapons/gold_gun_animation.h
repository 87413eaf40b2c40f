#pragma once

#include "core/save/game_enums.h"
#include "engine/audio/sound_name.h"
#include "engine/canvas/graphic.h"
#include "ui_framework/views/ui_behaviour.h"

class ParticleSystem;

inline namespace QuillLib {
class TranslateTMP;
}

/// On a weapon's display model: what to add to its place in the golden reveal.
class GoldAnimationWeaponParameter : public Component {
public:
    Vec3 LocalPositionOffset{0};
    Vec3 LocalRotationOffset{0}; ///< Degrees.
    Vec3 LocalScaleOffset{0};

private:
    void Describe(Fields& fields) override;
};

/// The reveal of a golden weapon: it gathers light until it is white, and comes out of the flash in gold. The view's
/// show animation gives the cues.
class GoldGunAnimation : public UIBehaviour {
public:
    /// Puts the reveal in the place of a screen, which comes back when the weapon is claimed.
    static void Present(WeaponType weaponType, const std::string& screenName);

    void Show(WeaponType weaponType, std::function<void()> onFinish);
    void PlayShineFX();
    void SetGunWhite();
    void OnWhiteScreen();
    void OnClaim();
    void InstantiateGun(WeaponType weaponType, bool golden);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;

    Ref<Object> m_gunSpawnTransform;
    Vec3 m_gunSpawnLocalPosition{0};
    Vec3 m_gunSpawnLocalRotation{0};
    Vec3 m_gunSpawnLocalScale{1};
    Ref<Object> m_afterGoldUI;
    Ref<TranslateTMP> m_weaponName;
    Ref<Graphic> m_linearGradient;
    CornerColors m_endScreenGradient;
    Ref<ParticleSystem> m_shineFX;
    Ref<ParticleSystem> m_endShineFX;
    SoundName m_shineSound;
    SoundName m_revealSound;

    std::optional<CornerColors> m_defaultGradient;
    WeaponType m_weaponType = WeaponType::RIFLE;
    Ref<Object> m_gun;
    std::function<void()> m_onEnd;
};
