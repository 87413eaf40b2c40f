#pragma once

#include "core/save/game_enums.h"
#include "engine/audio/sound_name.h"
#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"

class CanvasGroup;
class Image;
class ParticleSystem;
class Text;
class WeaponBase;

inline namespace QuillLib {
class TranslateTMP;
class UI3DImage;
} // namespace QuillLib

/// One weapon at the merchant. The card in the middle has the focus: its weapon is equipped if it can be, its picture
/// comes alive, and it does what the buttons below it have been paid for.
class WeaponCard : public Component {
public:
    static inline Event<WeaponCard&> OnFocusChanged;
    static inline Event<WeaponCard&> OnWeaponUnlocked;
    static inline Event<WeaponCard&> OnWeaponUpgraded;

    /// The next upgrade is offered only for a video.
    static inline bool IsRVUpgradeProbabilityMet = false;
    /// Draws that flag afresh.
    static void SetRVGateProbability();
    static std::string GetTranslatedWeaponKey(const std::string& name) { return "ui_" + name + "_name"; }

    void InitializeCard(const WeaponBase& weaponBase, int fireRate, int damage, WeaponType weaponType, int level);
    WeaponType Type() const { return type; }
    int Level() const { return weaponLevel; }
    bool IsUnlocked() const;
    bool IsFocused() const { return m_isFocused; }

    void SetFocus(bool focused);
    void FocusWithoutEquipping();
    void SetAlpha(float alpha);

    // These take no payment, and do nothing without the focus.
    void OnUpgrade();
    void OnBuy();
    void OnTry();

    void TryToAutoEquip();
    void SetUpgradeArrow();
    void UpdateWeaponTexture();
    int GetUpgradeCost() const;
    int GetBuyCost() const;
    /// The next upgrade earns a star, and stars are kept for videos.
    bool IsNextUpgradeOnlyFromRV() const;
    bool IsWeaponCardContainingTrialWeapon() const;

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

    void Refill();
    void ShowLook();
    void SetupWeaponStars();
    void SetupUnlockNodes();
    void CelebrateUpgrade();
    void CelebrateUnlock();
    void OnSwitchWeapon(WeaponType from, WeaponType to);
    void ShowWhetherInHand();
    bool IsOnTrial() const;

    Ref<TranslateTMP> m_weaponName;
    Ref<TranslateTMP> m_description;
    Ref<TranslateTMP> m_levelText;
    Ref<Text> m_weaponFireRate;
    Ref<TranslateTMP> m_damageLabel;
    Ref<Text> m_weaponDamage;
    Ref<Object> m_upgradeableArrow;
    Ref<Object> m_starHolder;
    Ref<Object> m_UnlockNodeHolder;
    Ref<Object> m_lockIcon;
    Ref<Object> trialTagObject;
    Ref<Object> m_equippedImage;
    Ref<Object> m_takeButton; ///< For a weapon that has the focus and is not in hand.
    std::vector<Ref<Image>> starImages;
    std::vector<Ref<Image>> unlockNodes;
    Ref<Image> crown;
    Sprite disabledStar;
    Sprite enabledStar;
    Sprite disabledNode;
    Sprite enabledNode;
    Ref<Image> m_weaponImage;
    Ref<UI3DImage> m_liveModel; ///< Takes the picture's place while the card has the focus.
    Ref<CanvasGroup> m_canvasGroup;
    Ref<ParticleSystem> m_upgradeFX;
    Ref<ParticleSystem> m_starFX;
    SoundName m_focusSound;
    SoundName m_starSound;
    SoundName m_unlockSound;

    WeaponType type = WeaponType::RIFLE;
    int weaponLevel = 0;
    bool m_isFocused = false;
    float m_swaySeconds = 0;
    Quat m_restingPose;
};
