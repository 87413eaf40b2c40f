/*
 * Shows the wait for a treasure chest and lets the player shorten it with videos. Both components
 * share one countdown routine, which rewrites the timer text each second and ends in OnTimeUp,
 * where each swaps its waiting controls for a claim button. The canvas needs Setup first, since
 * its button handlers find the chest's saved record by the ID stored there. That record holds
 * whether the timer runs, when it ends and how many videos have been watched, so progress is kept
 * outside the canvas.
 */
#include "screens/chests/chest_canvas.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/chests/treasure_chest_object.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/math/math.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(ChestTimer);
REGISTER_COMPONENT(ChestCanvas);

namespace {

/// "02 : 59", with the hours before it from an hour on.
std::string CountdownText(TimeSpan left) {
    const std::string lastHour = fmt::format("{:02} : {:02}", left.Minutes(), left.Seconds());
    // Uses the total rather than the hours part of a day: 26 hours, 5 minutes and 9 seconds give
    // "26 : 05 : 09".
    const int hours = Math::TruncateToInt(left.TotalHours());
    return hours > 0 ? fmt::format("{:02} : {}", hours, lastHour) : lastHour;
}

} // namespace

void ChestCountdown::Describe(Fields& fields) {
    fields.Required("m_timerText", m_timerText);
}

void ChestCountdown::StartCountdown(const std::string& chestID) {
    // Without this, an earlier countdown would go on writing to the same text.
    StopCountdown();
    m_countdown = StartRoutine(CountDown(chestID));
}

// The ID is taken by value because the routine outlives the call that started it, and a reference
// could dangle when it resumes.
Routine ChestCountdown::CountDown(std::string chestID) {
    // The time left is asked for anew on each pass, so late wake-ups do not add up. A chest that
    // is already due skips the loop and goes straight to OnTimeUp.
    for (TimeSpan left; (left = TreasureChestObject::TimeUntilOpen(chestID)) > TimeSpan{};) {
        m_timerText->SetText(CountdownText(left));
        co_await RealSeconds(1);
        Log::Info("Chest Time Update");
    }
    // The loop last wrote a time above zero, so the text is brought to "00 : 00" here.
    m_timerText->SetText(CountdownText({}));
    OnTimeUp();
}

void ChestTimer::Describe(Fields& fields) {
    ChestCountdown::Describe(fields);
    fields.Required("m_claimButton", m_claimButton);
    fields.Required("m_timerObject", m_timerObject);
}

void ChestTimer::SetTimer(const std::string& chestID) {
    // The waiting state is set before the countdown starts; the other way round, these lines could
    // undo the OnTimeUp of a chest that is already due.
    m_timerObject->SetActive(true);
    m_claimButton->SetActive(false);
    StartCountdown(chestID);
}

void ChestTimer::OnTimeUp() {
    m_claimButton->SetActive(true);
    m_timerObject->SetActive(false);
}

void ChestCanvas::Describe(Fields& fields) {
    ChestCountdown::Describe(fields);
    fields.Required("m_picture", m_picture);
    fields.Required("m_timerContainer", m_timerContainer);
    fields.Required("m_timerContainerRvButton", m_timerContainerRvButton);
    fields.Required("m_timerContainerClaimButton", m_timerContainerClaimButton);
    fields.Required("m_timerContainerOpenNowTextObject", m_timerContainerOpenNowTextObject);
    fields.Required("m_timerContainerMultipleRvObject", m_timerContainerMultipleRvObject);
    fields.Required("m_timerContainerRvCountText", m_timerContainerRvCountText);
    fields.Required("m_buttonContainer", m_buttonContainer);
    fields.Required("m_totalTimeText", m_totalTimeText);
    fields.Required("m_buttonContainerOpenNowTextObject", m_buttonContainerOpenNowTextObject);
    fields.Required("m_buttonContainerMultipleRvObject", m_buttonContainerMultipleRvObject);
    fields.Required("m_buttonContainerRvCountText", m_buttonContainerRvCountText);
    fields.Operation("OnTimerButtonClicked", this, &ChestCanvas::OnTimerButtonClicked);
    fields.Operation("OnRvButtonPressed", this, &ChestCanvas::OnRvButtonPressed);
    fields.Operation("OpenChest", this, &ChestCanvas::OpenChest);
}

ChestData& ChestCanvas::Data() const {
    return Shortcuts::SaveData().AllChestData[m_chestID];
}

void ChestCanvas::Setup(const std::string& chestID, int time, int rvThresholdTime) {
    // Stored ahead of the early return, as the button handlers use both values even for a chest
    // listed as opened.
    m_chestID = chestID;
    m_chestOpenTime = time;
    if (const auto& opened = Shortcuts::SaveData().OpenedChest; std::ranges::find(opened, chestID) != opened.end())
        return;

    ChestData& chest = Data();
    m_buttonContainer->SetActive(!chest.IsChestTimerStarted);
    m_timerContainer->SetActive(chest.IsChestTimerStarted);
    if (chest.IsChestTimerStarted) {
        m_timerContainerClaimButton->SetActive(false);
        m_timerContainerRvButton->SetActive(true);
        StartCountdown(chestID);
    } else {
        m_totalTimeText->SetTextFast("ui_wait_x_min", time);
        // One video for each full threshold in the wait, and one more: a time of 60 with a
        // threshold of 25 gives 2 + 1 = 3. A threshold of 0 or less gives 1 without dividing. The
        // total is worked out only before the timer starts, so a running chest keeps its own.
        if (rvThresholdTime < time)
            chest.TotalRv = (rvThresholdTime > 0 ? time / rvThresholdTime : 0) + 1;
    }
    ShowVideosNeeded();
}

void ChestCanvas::ShowModel(const Ref<Model>& chest) {
    // This is a copy, so the new model reaches the image only through SetSprite, and the sprite's
    // other settings are kept.
    Sprite picture = m_picture->GetSprite();
    picture.still.model = chest;
    m_picture->SetSprite(picture);
}

void ChestCanvas::ShowVideosNeeded() {
    // A total of 1 counts too and is shown as "0/1". Both containers are updated, whichever of
    // them is visible.
    const bool several = Data().TotalRv > 0;
    m_timerContainerOpenNowTextObject->SetActive(!several);
    m_buttonContainerOpenNowTextObject->SetActive(!several);
    m_timerContainerMultipleRvObject->SetActive(several);
    m_buttonContainerMultipleRvObject->SetActive(several);
    const std::string count = fmt::format("{0}/{1}", Data().RvWatched, Data().TotalRv);
    m_timerContainerRvCountText->SetText(count);
    m_buttonContainerRvCountText->SetText(count);
}

void ChestCanvas::OnTimeUp() {
    m_timerContainerClaimButton->SetActive(true);
    m_timerContainerRvButton->SetActive(false);
}

void ChestCanvas::OnTimerButtonClicked() {
    // Only the first press starts the timer. A later one just hides the view, and so cannot push
    // the end time back.
    if (!std::exchange(Data().IsChestTimerStarted, true)) {
        // The opening time is in minutes: 90 puts the end an hour and a half from now. It is saved
        // before the announcement below, so listeners can read it.
        Data().ChestOpenEndTime = DateTime::Now().AddMinutes(m_chestOpenTime);
        ++Shortcuts::SaveData().RVChestOpenedCount;
        TreasureChestObject::OnChestTimerStarted(m_chestID);
    }
    GetUIView()->Hide();
}

void ChestCanvas::OnRvButtonPressed() {
    ChestData& chest = Data();
    // With a total of 3, the first two presses update the count and the third opens the chest.
    // With a total of 0, nothing is counted and the chest opens at once.
    if (chest.RvWatched < chest.TotalRv)
        ++chest.RvWatched;
    if (chest.RvWatched < chest.TotalRv)
        ShowVideosNeeded();
    else
        OpenChest();
}

void ChestCanvas::OpenChest() {
    TreasureChestObject::OnChestUnlocked(m_chestID);
    GetUIView()->Hide();
}
