#pragma once

#include "engine/assets/asset.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_behaviour.h"

class Image;
class Text;

/// One panel of the story, as a file in `assets/story/`.
class StoryBoardObject : public Asset {
public:
    static constexpr std::string_view kFolder = "story";

    /// The template of a small stage with a camera, whose view is the picture.
    Ref<Object> storyboardImage;
    std::string key = "ui_yes";

private:
    void Describe(Fields& fields) override;
};

/// Shows a picture of the story, types its caption, and waits for a tap. It runs on real time.
class StoryPanelScreen : public UIBehaviour {
public:
    /// With `EnableStoryBoards` off it does nothing, and never calls back.
    void ShowStoryPanel(const Ref<StoryBoardObject>& storyboard, std::function<void()> onStoryComplete);
    void HideDialogue();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnHidden() override;

    void ShowPicture(const Ref<Object>& stage);
    void ClearPicture();
    Routine Tell();
    void PutReminderAway();
    void SetReminderAlpha(float alpha);

    Ref<Image> m_storyBoard;
    Ref<Text> m_DialogueText;
    Ref<TranslateTMP> m_translator;
    float m_textSpeed = 10; ///< Letters a second.
    Ref<Image> m_clickToSkipReminder;
    Ref<Text> m_reminderText;

    std::function<void()> onComplete;
    Vec3 m_reminderScale{1};
    Ref<Object> m_stage;
};
