#pragma once

#include "core/save/game_enums.h"
#include "engine/canvas/sprite.h"
#include "engine/math/color.h"
#include "ui_framework/widgets/ui_button.h"

class DroneModuleSlotPopup;
class Image;

inline namespace QuillLib {
class TranslateTMP;
class UI3DImage;
} // namespace QuillLib

/// One drone module in the inventory, with its stars and the parts collected toward the next.
class DroneModuleSlot : public UIBehaviour, public IButtonFeedbackProvider {
public:
    /// Without a popup the slot is only a picture.
    void Setup(EDroneModuleType type, const Ref<DroneModuleSlotPopup>& popupToOpen);
    void RefreshState();
    void SetIsEquipped(bool equipped) { m_equippedImage->SetActive(equipped); }
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;

    bool IsOwned() const;
    void ShowProgress();

    Ref<UI3DImage> m_ui3DImage;
    Ref<Object> m_equippedImage;
    Ref<Object> m_unseenMarker;
    Ref<Object> m_lockIcon;
    std::vector<Ref<Object>> m_stars;
    Ref<Object> m_hollowStarsContainer;
    Ref<TranslateTMP> m_quantityText;
    Ref<Image> m_gaugeMask;
    std::vector<Sprite> m_backgroundSprites; ///< By rarity.
    Ref<Image> m_backgroundImage;
    Color m_lockedColor;
    Color m_lockedBackgroundColor;
    Color m_unlockedBackgroundColor;

    EDroneModuleType m_moduleType = EDroneModuleType::RIFLE;
    Ref<DroneModuleSlotPopup> m_popupToOpen;
};
