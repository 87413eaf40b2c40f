#pragma once

#include "core/save/game_enums.h"
#include "screens/inventory/unlock_note.h"
#include "ui_framework/widgets/ui_button.h"

#include <map>

class Image;

/// One skin in the grid. A tap brings it to the middle of the carousel, and puts it on if it is owned. A skin that only
/// luck brings has no tile until then.
class PlayerSkinSlot : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void Setup(EPlayerSkinType type);
    void RefreshState();
    void SetIsEquipped(bool equipped) { m_equippedImage->SetActive(equipped); }
    void OnClick();
    /// Only a locked colour is refused: a locked hero can be looked at, and bought.
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;

    Ref<Image> m_rawImage;
    Ref<Image> m_backgroundImage;
    Ref<Object> m_equippedImage;
    Ref<Object> m_lockIcon;
    Ref<Object> m_unseenMarker;
    Color m_lockedColor;
    Color m_lockedBackgroundColor;
    Color m_unlockedBackgroundColor;

    EPlayerSkinType m_playerSkinType = EPlayerSkinType::DEFAULT;
};

/// Fills the grid with a tile for every skin, when it is first shown.
class PlayerSkinGridSlotProvider : public UIBehaviour {
public:
    void Refresh();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override { Refresh(); }
    void OnPlayerSkinChanged(EPlayerSkinType skin);
    void OnPlayerSkinUnlocked();

    Ref<Object> m_slotTemplate;
    std::vector<EPlayerSkinType> m_playerSkinTypes;
    std::map<EPlayerSkinType, Ref<PlayerSkinSlot>> m_playerSkinSlots;
};

/// The note, on a locked colour, of where it is earned.
class SkinUnlockInfo : public UnlockNote {
public:
    void Show(Vec3 worldPos, EPlayerSkinType skinType);

private:
    void OnCreate() override;
};

/// Marks the tab's button while an owned skin has not been tapped yet.
class SkinTab : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void VisibleUpdate() override;

    Ref<Object> m_unseenMarker;
};
