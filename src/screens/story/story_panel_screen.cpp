#include "screens/story/story_panel_screen.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "screens/story/typing.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_ASSET(StoryBoardObject);
REGISTER_COMPONENT(StoryPanelScreen);

namespace {

constexpr std::string_view kViewName = "StoryPanel";

/// A little more than it covers on the screen, since it hangs askew.
glm::ivec2 PicturePixels() {
    const int height = Math::Clamp(Screen::Size().y * 3 / 5, 400, 1200);
    return {height * 4 / 5, height};
}

void SetAlpha(Graphic& graphic, float alpha) {
    Color color = graphic.GetColor();
    color.a = alpha;
    graphic.SetColor(color);
}

} // namespace

void StoryBoardObject::Describe(Fields& fields) {
    fields.Required("storyboardImage", storyboardImage);
    fields.Optional("key", key);
}

void StoryPanelScreen::Describe(Fields& fields) {
    fields.Required("m_storyBoard", m_storyBoard);
    fields.Required("m_DialogueText", m_DialogueText);
    fields.Required("m_translator", m_translator);
    fields.Optional("m_textSpeed", m_textSpeed);
    fields.Required("m_clickToSkipReminder", m_clickToSkipReminder);
    fields.Required("m_reminderText", m_reminderText);
    fields.Operation("HideDialogue", this, &StoryPanelScreen::HideDialogue);
}

void StoryPanelScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
    m_reminderScale = m_clickToSkipReminder->Owner().LocalScale();
}

void StoryPanelScreen::ShowStoryPanel(const Ref<StoryBoardObject>& storyboard, std::function<void()> onStoryComplete) {
    if (!Shortcuts::GameParameters().EnableStoryBoards)
        return;
    onComplete = std::move(onStoryComplete);
    ShowPicture(storyboard->storyboardImage);
    m_translator->SetKey(storyboard->key);
    UIViewManager::ShowView(kViewName);
    StopAllRoutines();
    StartRoutine(Tell());
}

void StoryPanelScreen::HideDialogue() {
    // Only once: the panel can be tapped again while it fades.
    if (const auto complete = std::exchange(onComplete, nullptr))
        complete();
    StopAllRoutines();
    UIViewManager::HideView(kViewName);
}

void StoryPanelScreen::OnHidden() {
    ClearPicture();
    m_translator->SetKey("");
    PutReminderAway();
}

void StoryPanelScreen::PutReminderAway() {
    m_clickToSkipReminder->Owner().SetActive(false);
    m_clickToSkipReminder->Owner().SetLocalScale(m_reminderScale);
}

void StoryPanelScreen::ShowPicture(const Ref<Object>& stage) {
    ClearPicture();
    m_stage = Instantiate(stage);
    const Ref<Camera> camera = m_stage->GetComponentInChildren<Camera>();
    camera->targetTexture = RenderTexture::Create(PicturePixels(), m_stage.Get());
    m_storyBoard->SetTexture(camera->targetTexture);
}

void StoryPanelScreen::ClearPicture() {
    m_storyBoard->SetTexture(nullptr);
    if (m_stage)
        std::exchange(m_stage, nullptr)->Destroy();
}

Routine StoryPanelScreen::Tell() {
    // The panel before this one may still have been fading out.
    PutReminderAway();
    SetReminderAlpha(0);
    co_await TypeOut(m_DialogueText, m_textSpeed, Time::UnscaledNow);

    m_clickToSkipReminder->Owner().SetActive(true);
    for (float alpha = 0; alpha < 1;) {
        co_await EndOfFrame();
        alpha += Time::UnscaledDelta();
        SetReminderAlpha(std::min(alpha, 1.0f));
    }
}

void StoryPanelScreen::SetReminderAlpha(float alpha) {
    SetAlpha(*m_clickToSkipReminder, alpha);
    SetAlpha(*m_reminderText, alpha);
}
