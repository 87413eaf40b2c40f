#pragma once

#include "engine/scene/component.h"

class FTUEArrow;
class NarratorLine;

/// The tutorial of the first world: move, fight, open a room, upgrade the gun, mend the barricade, find the shotgun.
/// Each finished step leaves a tag in the save. It always runs from its beginning, and falls through those steps.
class FTUEManager : public Component {
public:
    static void AddTag(std::string_view tag);
    static bool HasTag(std::string_view tag);
    /// Whether the save has the tag of the last step.
    static bool IsCompleted();

    bool ReachedWeaponHolder() const { return m_reachedWeaponHolder; }
    void OnWeaponHolderOpened() { m_reachedWeaponHolder = true; }

    Routine StartFTUE();
    /// Marks every step as done, and stops.
    void CutShort();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnLoadNewWorld();
    /// Gives back whatever the running step has hidden or held.
    void Stop();

    Routine TeachMoving();
    Routine AskForStart(std::string tag);
    Routine EarnFirstCoins();
    Routine OpenFirstSection();
    Routine ShowCloseUp();
    Routine UpgradeWeapon();
    Routine PlayLevel(std::string startedTag, std::string nextTag);
    Routine RepairBarricade();
    Routine OpenSection(std::string sectionId, std::string arrowId, std::string tag);
    Routine FindShotgun();

    void ShowArrow(std::string_view id);
    void HideArrow();

    Ref<NarratorLine> m_startLine;
    bool m_reachedWeaponHolder = false;
    RoutineHandle m_tutorial;
    Ref<FTUEArrow> m_arrow;
};
