#pragma once

#include "core/save/game_enums.h"
#include "engine/canvas/sprite.h"
#include "engine/math/color.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/preview/ui_3d_image.h"
#include "ui_framework/widgets/ui_button.h"

class Text;
class WeaponSlotPopup;

/// One weapon in the inventory: owned and with its stars, found and with its price, or a silhouette.
class WeaponSlot : public UIBehaviour, public IButtonFeedbackProvider {
public:
    enum class EState { UNLOCKED, LOCKED, NOT_DISCOVERED };

    /// Lights a star for each of the first levels, one after the other if `animate`. True when one of them was dark.
    static bool ShowStars(std::span<const Ref<Object>> stars, int level, bool animate);

    ::WeaponType WeaponType() const { return m_weaponType; }
    EState State() const { return m_state; }

    /// Without a popup the slot is only a picture, and shows no price.
    void Setup(::WeaponType type, const Ref<WeaponSlotPopup>& popupToOpen);
    void RefreshState(bool animateStars);
    void SetIsEquipped(bool equipped) { m_equippedImage->SetActive(equipped); }
    void OnUpgraded();
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnShow() override { m_upgradeAnimation->Owner().SetActive(false); }

    void ShowModel();
    void ShowPrice();

    Ref<UI3DImage> m_ui3DImage;
    Ref<Object> m_equippedImage;
    Ref<Object> m_lockIcon;
    Ref<Object> m_notDiscoveredIcon;
    Ref<Object> m_pricePanel;
    Ref<Text> m_priceText;
    Color m_lockedColor;
    Color m_notDiscoveredColor;
    Ref<Image> m_backgroundImage;
    std::vector<Sprite> m_backgroundSprites; ///< By rarity.
    Color m_unlockedBackgroundColor;
    Color m_lockedBackgroundColor;
    Color m_notDiscoveredBackgroundColor;
    std::vector<Ref<Object>> m_stars;
    Ref<Object> m_hollowStarsContainer;
    Ref<UIAnimationPlayer> m_upgradeAnimation;

    ::WeaponType m_weaponType = ::WeaponType::RIFLE;
    Ref<WeaponSlotPopup> m_popupToOpen;
    EState m_state = EState::NOT_DISCOVERED;
};
