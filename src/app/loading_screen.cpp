#include "app/loading_screen.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/scene/scene.h"
#include "remote_config/tuning/game_parameter_ab_applier.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(LoadingScreen);

namespace {

constexpr int kFramesBeforeHiding = 5; ///< For the same reason as `LoadingScreen::kFramesBeforeShowing`.
constexpr float kMinimumSeconds = 0.4f;
/// The bar only ever approaches the progress; this near, it looks as if it had arrived.
constexpr float kBarSlack = 0.02f;

} // namespace

void LoadingScreen::Describe(Fields& fields) {
    fields.Required("m_uiView", m_uiView);
    fields.Required("progressPercentage", progressPercentage);
    fields.Required("progressFill", progressFill);
    fields.Required("_polyTrialParser", _polyTrialParser);
}

void LoadingScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameParameterABApplier::OnPolytrialParsed.Add(this, &LoadingScreen::PolytrialParsedSuccessfully);
}

Routine LoadingScreen::Load() {
    const Ref<Scene> loadingScene = Owner().GetScene();
    const std::shared_ptr<SceneLoad> load = Scenes::LoadAsync(Scenes::NameAt(loadingScene->BuildIndex() + 1), false);
    load->OnCompleted.Add([completed = load.get()] { Scenes::SetActive(completed->scene); });

    co_await Frames(kFramesBeforeShowing);
    m_uiView->Show();
    co_await FollowProgress(load);

    co_await Frames(kFramesBeforeHiding);
    m_uiView->Hide();
    co_await While([this] { return m_uiView->IsVisible(); });
    Log::Info("The game has loaded");
    Scenes::Unload(loadingScene);
}

Routine LoadingScreen::FollowProgress(std::shared_ptr<SceneLoad> load) {
    for (float waited = 0; !load->isDone; waited += Time::Delta()) {
        if (!load->allowActivation) {
            progressPercentage->SetText(fmt::format("{}%", load->progress * 100));
            progressFill->SetFillAmount(Math::Lerp(progressFill->FillAmount(), load->progress, waited));
            const bool loaded =
                load->progress >= SceneLoad::kHeldProgress && progressFill->FillAmount() >= load->progress - kBarSlack;
            if (loaded && waited > kMinimumSeconds && _isPolytrialParsedSuccessfully)
                FinishLoading(*load);
        }
        co_await NextFrame();
    }
}

void LoadingScreen::FinishLoading(SceneLoad& load) {
    progressFill->SetFillAmount(1);
    OnLoadingFinished();
    _polyTrialParser->SetEnabled(false);
    load.allowActivation = true;
}
