#pragma once

#include "world/base/section_unlocker.h"

/// A room's station that remote tuning can tie to the player's progress: closed until a level, and then for sale, free,
/// or required before the next level. With `RoomsNewUnlockEnabled` off it is an ordinary station.
class SectionUnlockerPolytry : public SectionUnlocker {
public:
    void OnCharacterInTrigger(float timeInTrigger) override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void SetSectionUnlockLevel() override;

    void OnLevelEnd();
    /// Asks the camera to show the room, if it has not done so yet.
    void AnnounceRoom() const;
    bool IsMandatory() const;
    void HoldBackStartButton() const;
    void HideStartButtonWithDelay();
    void SetGateOpen(bool open);

    Ref<Text> lockTextLevel;
    Ref<Object> backGroundLocked;
    Ref<Object> backGroundUnLocked;
    /// A level index. A room that the list of levels does not reach has no gate.
    std::optional<int> unlockSectionAtLevel;
    bool m_isDue = false; ///< It is mandatory, and its level has come.
};
