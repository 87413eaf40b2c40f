#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

class DroneAppearanceReplicator;
class DroneModuleSlotPopup;
class Text;

inline namespace QuillLib {
class TranslateTMP;
class UIAnimationPlayer;
} // namespace QuillLib

/// Names and describes one drone module in the inventory, counts its kills, and mounts it on the drone's copy. Reached
/// through `Shortcuts`.
class DroneModuleStatPanel : public UIBehaviour {
public:
    void UpdateStats(EDroneModuleType droneModuleType, bool animateStars, bool forceRefreshAnim);
    void Show();
    void Hide();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    void OnPopupHide() { UpdateStats(m_currentDroneModuleType, false, false); }

    Ref<TranslateTMP> m_droneModuleName;
    Ref<TranslateTMP> m_descriptionText;
    std::vector<Ref<Object>> m_stars;
    Ref<Text> m_killCount;
    Ref<Object> m_killCountPanel;
    Ref<DroneModuleSlotPopup> m_slotPopup;
    Ref<DroneAppearanceReplicator> m_droneCopy;

    Ref<UIAnimationPlayer> m_refreshAnimation;
    EDroneModuleType m_currentDroneModuleType = EDroneModuleType::RIFLE;
};
