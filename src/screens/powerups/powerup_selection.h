#pragma once

#include "core/save/game_enums.h"
#include "engine/canvas/sprite.h"
#include "ui_framework/widgets/ui_button.h"

#include <optional>

class Image;
class Text;

inline namespace QuillLib {
class RewardedAdButton;
class TranslateTMP;
} // namespace QuillLib

/// The choice that opens a powerup level: three cards, or else the carousel. Its view binds each card's reward to the
/// operation of that powerup.
class PowerupSelectionScreen : public Component {
public:
    void StunPowerupSelected() { Select(PowerupType::STUN); }
    void StrikePowerupSelected() { Select(PowerupType::STRIKE); }
    void ShieldPowerupSelected() { Select(PowerupType::SHIELD); }
    void TankPowerupSelected() { Select(PowerupType::TANK); }
    void DynamitePowerupSelected() { Select(PowerupType::DYNAMITE); }
    void FuryPowerupSelected() { Select(PowerupType::FURY); }
    void MinePowerUpSelected() { Select(PowerupType::MINE); }
    void MeteorPowerupSelected() { Select(PowerupType::METEOR); }
    void OnNoThanksSelected() { Select(PowerupType::NONE); }

private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    static void Select(PowerupType type);

    Ref<Object> m_puChoiceUI;
    Ref<Object> m_carouselPU;
};

/// The card of one powerup. It costs nothing, a video or gems, as `SlotCosts` says for the place of the slot that it
/// stands in. However it is paid, the reward of its video button is what grants it.
class PowerupSelectionButton : public Component, public IButtonFeedbackProvider {
public:
    /// Empty unless every entry is a whole number.
    static std::vector<int> ParseSlotCosts(std::string_view text);

    enum class ButtonType { Gem, Free };

    /// Sets the card up for its slot.
    void TryParse();
    void EnableRVMode(bool isVideoCard);
    void OnPowerupSelect();
    void OnRVButtonPressed();
    void UpdateUI();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override { TryParse(); }
    void OnUpdate() override;

    /// Empty, with an error logged, when `SlotCosts` cannot be read or has nothing for this slot.
    std::optional<int> ReadSlotCost();
    void OnClick();

    PowerupType m_powerupType = PowerupType::NONE;
    Sprite m_normalButton;
    Sprite m_RVButton;
    Sprite m_normalCard;
    Sprite m_RVCard;
    Ref<Image> m_cardImage;
    Ref<Image> m_powerupImage;
    Ref<TranslateTMP> m_powerupName;
    Ref<Object> m_nonRvContainer;
    Ref<Object> m_freeText;
    Ref<Text> m_gemText;
    Ref<Object> m_gemIcon;
    Ref<Object> m_spinner; ///< Turns in the video icon's place while no video is ready.
    Ref<Object> m_timer;
    Ref<Object> m_rvIcon;

    Ref<Image> m_image;
    Ref<RewardedAdButton> m_rewardedAdButton;
    std::vector<int> m_slotcosts;
    int m_siblingIndex = 0; ///< Of its slot.
    bool m_enableRVMode = false;
    ButtonType m_buttonType = ButtonType::Gem;
    int m_gemsToBuyPowerup = 0;
    bool m_isUsingFreePass = false;
};
