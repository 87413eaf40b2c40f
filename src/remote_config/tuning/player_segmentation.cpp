#include "remote_config/tuning/player_segmentation.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/stored_moment.h"
#include "engine/assets/serial.h"
#include "remote_config/tuning/dynamic_difficulty.h"
#include "remote_config/tuning/player_measures.h"
#include "services/analytics/dasko_tolva.h"

REGISTER_COMPONENT(PlayerSegmentation);

void PlayerSegmentation::Describe(Fields& fields) {
    fields.Required("m_segments", m_segments);
}

void PlayerSegmentation::OnCreate() {
    Shortcuts::InitSingleton(this);
    // Rules that cannot be used end the hook here with their error, and no pass is made in this scene.
    Serial::FromJson(Shortcuts::GameParameters().PlayerSegmentationConfiguration.Value(), m_playerSegmentationRules,
                     "PlayerSegmentationConfiguration");
    for (const auto& segment : m_segments)
        segment->SetupSegment(m_playerSegmentationRules);
    // The lobby calls listeners of one priority in no fixed order, and the calibration must come first.
    Shortcuts::Get<DynamicDifficulty>()->OnPlayerJudged.Add(this, &PlayerSegmentation::OnLobby);
}

void PlayerSegmentation::OnStart() {
    StartRoutine(CountPlaytime());
}

Routine PlayerSegmentation::CountPlaytime() {
    while (true) {
        co_await Seconds(1);
        ++Shortcuts::SaveData().Playtime;
    }
}

bool PlayerSegmentation::IsSegmentEnabled() const {
    return Shortcuts::SaveData().PlayerSegmentationIterationsDone > 0;
}

void PlayerSegmentation::OnLobby() {
    if (!IsInAlternateMode() && ShouldPerformSegmentation())
        SegmentPlayer();
}

bool PlayerSegmentation::ShouldPerformSegmentation() const {
    const GameSaveData& save = Shortcuts::SaveData();
    const int level = CurrentLevelNumber();
    const int frequency = m_playerSegmentationRules.playerSegmentFrequency;
    // A calibration of the difficulty has just used up the measures of failures and videos.
    if (level == save.LastCalibrationLevel)
        return false;
    return frequency != 0 && level % frequency == 0 &&
           save.PlayerSegmentationIterationsDone < m_playerSegmentationRules.playerSegmentIterations;
}

void PlayerSegmentation::SegmentPlayer() {
    GameSaveData& save = Shortcuts::SaveData();
    save.RetentionDay = (DateTime::Now().Date() - StoredMoment(save.FirstGameStartDateTime).Date()).Days();
    MeasureRewardedVideos();

    std::vector<std::string> labels;
    for (const auto& segment : m_segments) {
        if (!segment->IsPlayerInCurrentSegment())
            continue;
        if (labels.empty())
            segment->SegmentTreatment();
        labels.push_back(std::to_string(segment->Label()));
    }
    DaskoTolva::Bridge().TrackDesignEvent("Segment_labels:" + Strings::Join(labels, "_"), 0);
    ++save.PlayerSegmentationIterationsDone;
}
