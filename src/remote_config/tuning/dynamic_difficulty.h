#pragma once

#include <vector>

#include "core/fwd.h"
#include "engine/scene/component.h"

/// Players with this many lost levels and watched videos since the last calibration. The bounds are inclusive.
struct SegmentationGroup {
    int failThresholdMin = 0;
    int failThresholdMax = 0;
    int RVThresholdMin = 0;
    int RVThresholdMax = 0;
    float segmentDifficultyFactor = 0;

    bool Contains(int failures, int videos) const;
    void Describe(Fields& fields);
};

/// The parameter `DynamicDifficultyConfiguration`.
struct SegmentationRules {
    bool segmentEnable = false;
    int segmentFirstLevel = 0;             ///< The level number of the first calibration.
    int segmentDuration = 0;               ///< Levels between the later ones.
    std::vector<SegmentationGroup> groups; ///< In order of precedence.

    bool CalibratesAt(int levelNumber) const;
    void Describe(Fields& fields);
};

/// Every few levels, judges the player's skill by the levels lost and videos watched, and saves a factor of the
/// zombies' health for it. It also forces the special video bubble on some of the groups.
class DynamicDifficulty : public Component {
public:
    /// On entering the lobby, once a loss has been counted and a calibration that was due has been made.
    Event<> OnPlayerJudged;

    /// While true, the factor takes the place of the segmentation's health multiplier.
    bool IsSegmentEnabled() const { return m_segmentationRules.segmentEnable; }
    float GetDifficultyFactor() const;
    /// The group of this run's last calibration, from 1; 0 when there has been none.
    int GetCurrentDifficultyGroupIndex() const { return m_currentGroupNumber; }
    /// Whether reaching this level by a victory brings the special bubble.
    bool IsSpecialBubbleDue(int levelNumber) const;

private:
    void OnCreate() override;
    void OnStart() override;

    void ReadRules();
    void OnLobby(EGameState newState, EGameState oldState);
    bool ShouldPerformSkillSetting(int levelNumber) const;
    void SetSkillLevel(int levelNumber);

    SegmentationRules m_segmentationRules;
    int m_currentGroupNumber = 0;
    std::vector<int> m_bubbleDifficultyGroups;
};
