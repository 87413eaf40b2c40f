#pragma once

#include "ui_framework/views/ui_behaviour.h"

class Image;
class Model;
class Text;
struct ChestData;

inline namespace QuillLib {
class TranslateTMP;
}

/// Something that shows the minutes and seconds until a chest opens.
class ChestCountdown : public UIBehaviour {
protected:
    void Describe(Fields& fields) override;
    /// Replaces a countdown that is running. With no time left, `OnTimeUp` comes before this returns.
    void StartCountdown(const std::string& chestID);
    void StopCountdown() { m_countdown.Stop(); }

private:
    virtual void OnTimeUp() = 0;
    Routine CountDown(std::string chestID);

    Ref<Text> m_timerText;
    RoutineHandle m_countdown;
};

/// The countdown above a chest, which gives way to a button.
class ChestTimer : public ChestCountdown {
public:
    void SetTimer(const std::string& chestID);

private:
    void Describe(Fields& fields) override;
    void OnTimeUp() override;

    Ref<Object> m_claimButton;
    Ref<Object> m_timerObject;
};

/// The panel of a locked chest: start its timer, or see how far that is, or open it now for some videos.
class ChestCanvas : public ChestCountdown {
public:
    /// `time` is the wait, and `rvThresholdTime` the part of it that one video replaces, in minutes.
    void Setup(const std::string& chestID, int time, int rvThresholdTime);
    /// Chests differ in their looks.
    void ShowModel(const Ref<Model>& chest);
    void OnTimerButtonClicked();
    /// One video has been watched.
    void OnRvButtonPressed();
    void OpenChest();

private:
    void Describe(Fields& fields) override;
    void OnHidden() override { StopCountdown(); }
    void OnTimeUp() override;

    ChestData& Data() const;
    void ShowVideosNeeded();

    Ref<Image> m_picture;
    Ref<Object> m_timerContainer;
    Ref<Object> m_timerContainerRvButton;
    Ref<Object> m_timerContainerClaimButton;
    Ref<Object> m_timerContainerOpenNowTextObject;
    Ref<Object> m_timerContainerMultipleRvObject;
    Ref<Text> m_timerContainerRvCountText;
    Ref<Object> m_buttonContainer;
    Ref<TranslateTMP> m_totalTimeText;
    Ref<Object> m_buttonContainerOpenNowTextObject;
    Ref<Object> m_buttonContainerMultipleRvObject;
    Ref<Text> m_buttonContainerRvCountText;

    std::string m_chestID;
    int m_chestOpenTime = 0; ///< Minutes.
};
