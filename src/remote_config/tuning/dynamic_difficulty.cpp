/*
 * Judges the player on each entry to the lobby and keeps the resulting factor in the save. The
 * rules are read from a parameter on creation, and the lobby handler then works in a fixed order:
 * it counts a loss, calibrates if that is due, tells the listeners, and last decides on the
 * special bubble. The loss count, the video count and the last calibrated level live in the save,
 * while the current group lives only in this object.
 */
#include "remote_config/tuning/dynamic_difficulty.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/serial.h"
#include "remote_config/tuning/player_measures.h"
#include "screens/hud/bubble_rv.h"

REGISTER_COMPONENT(DynamicDifficulty);

bool SegmentationGroup::Contains(int failures, int videos) const {
    return failures >= failThresholdMin && failures <= failThresholdMax && videos >= RVThresholdMin &&
           videos <= RVThresholdMax;
}

void SegmentationGroup::Describe(Fields& fields) {
    fields.Optional("failThresholdMin", failThresholdMin);
    fields.Optional("failThresholdMax", failThresholdMax);
    fields.Optional("RVThresholdMin", RVThresholdMin);
    fields.Optional("RVThresholdMax", RVThresholdMax);
    fields.Optional("segmentDifficultyFactor", segmentDifficultyFactor);
}

// The first level matches directly; later ones match by remainder. With a first level of 5 and a
// duration of 3 the remainder sought is 2, so levels 5, 8 and 11 calibrate.
bool SegmentationRules::CalibratesAt(int levelNumber) const {
    if (levelNumber <= segmentFirstLevel)
        return levelNumber == segmentFirstLevel;
    // A duration of 0 must not reach the modulo. The level then stands for the remainder, and no
    // level beyond a first level of 0 or more can equal the value sought.
    const int remainder = segmentDuration == 0 ? levelNumber : levelNumber % segmentDuration;
    return remainder == std::abs(int64_t{segmentFirstLevel} - segmentDuration);
}

void SegmentationRules::Describe(Fields& fields) {
    fields.Optional("segmentEnable", segmentEnable);
    fields.Optional("segmentFirstLevel", segmentFirstLevel);
    fields.Optional("segmentDuration", segmentDuration);
    fields.Optional("groups", groups);
}

float DynamicDifficulty::GetDifficultyFactor() const {
    return Shortcuts::SaveData().PlayerSkillFactor;
}

void DynamicDifficulty::OnCreate() {
    Shortcuts::InitSingleton(this);
    ReadRules();
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &DynamicDifficulty::OnLobby});
}

void DynamicDifficulty::ReadRules() {
    try {
        Serial::FromJson(Shortcuts::GameParameters().DynamicDifficultyConfiguration.Value(), m_segmentationRules,
                         "DynamicDifficultyConfiguration");
        Log::Info("Dynamic difficulty is {}, with {} groups", IsSegmentEnabled() ? "on" : "off",
                  m_segmentationRules.groups.size());
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        Log::Warning("Disabling Dynamic Difficulty...");
        // Whatever was read before the error is dropped, and the default rules have segmentation
        // off.
        m_segmentationRules = {};
    }
}

void DynamicDifficulty::OnStart() {
    for (const std::string& part : Strings::Split(Shortcuts::GameParameters().SpecialBubbleGroups.Value(), '_')) {
        const std::optional<int> group = Strings::ParseInt(part);
        // A bad part ends the reading but keeps the groups before it: "1_x_3" leaves just group 1.
        if (!group)
            return Log::Error("Bubble Groups Parsing Error! Details: \"{}\" is not a whole number", part);
        m_bubbleDifficultyGroups.push_back(*group);
    }
}

void DynamicDifficulty::OnLobby(EGameState, EGameState oldState) {
    const int levelNumber = CurrentLevelNumber();
    // Counted before the calibration, so that the loss that led here weighs in it.
    if (oldState == EGameState::GAMEOVER)
        ++Shortcuts::SaveData().FailureRate;
    if (ShouldPerformSkillSetting(levelNumber))
        SetSkillLevel(levelNumber);
    // Raised after the calibration, because player segmentation listens here and compares the
    // level with the one just calibrated.
    OnPlayerJudged();
    const Ref<BubbleRV> bubble = Shortcuts::Get<BubbleRV>();
    if (bubble && oldState == EGameState::VICTORY && IsSpecialBubbleDue(levelNumber))
        bubble->ForceShowSpecialBubble();
}

bool DynamicDifficulty::ShouldPerformSkillSetting(int levelNumber) const {
    // The saved level stops a second calibration when the player comes back to the lobby at the
    // same level, for instance after losing it.
    return IsSegmentEnabled() && !IsInAlternateMode() && levelNumber != Shortcuts::SaveData().LastCalibrationLevel &&
           m_segmentationRules.CalibratesAt(levelNumber);
}

void DynamicDifficulty::SetSkillLevel(int levelNumber) {
    // Must precede the search, which reads the RVWatched that this call refreshes.
    MeasureRewardedVideos();
    GameSaveData& save = Shortcuts::SaveData();
    const auto& groups = m_segmentationRules.groups;
    const auto group = std::ranges::find_if(
        groups, [&save](const SegmentationGroup& g) { return g.Contains(save.FailureRate, save.RVWatched); });
    // Without a match, segmentation goes off in memory, and the saved factor, loss count and
    // calibration level stay as they were.
    if (group == groups.end()) {
        Log::Error("NO MATCHING SKILL GROUP FOUND, PLEASE CHECK IF JSON IS CONSISTENT");
        m_segmentationRules.segmentEnable = false;
        return;
    }
    // Numbered from 1, as 0 means no calibration yet. Where groups overlap, the first that fits
    // wins.
    m_currentGroupNumber = static_cast<int>(group - groups.begin()) + 1;
    save.PlayerSkillFactor = group->segmentDifficultyFactor;
    save.FailureRate = 0;
    save.LastCalibrationLevel = levelNumber;
    Log::Info("Current skill factor: {}", save.PlayerSkillFactor);
    Log::Info("Current Group maxFail: {} Current Group maxFail RV: {}", group->failThresholdMax, group->RVThresholdMax);
}

bool DynamicDifficulty::IsSpecialBubbleDue(int levelNumber) const {
    return levelNumber == Shortcuts::GameParameters().SpecialBubbleLevel &&
           std::ranges::count(m_bubbleDifficultyGroups, m_currentGroupNumber) > 0;
}
