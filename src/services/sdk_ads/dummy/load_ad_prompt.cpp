/*
 * Shows pretended loads as prompts in one shared overlay. Show creates the overlay on first use,
 * counts the loads that run in it and destroys it after the last. Each load gets its own prompt,
 * whose task completes when its time runs out or a tester presses cancel or skip.
 */
#include "services/sdk_ads/dummy/load_ad_prompt.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_group.h"
#include "services/sdk_ads/banner_safe_area_helper.h"

namespace Dasko::Sdk::Ads::Dummy {
namespace {

constexpr double kAddedSeconds = 1;
constexpr float kSafeAreaRefreshSeconds = 0.3f;
constexpr std::string_view kPromptList = "prompt-container";

} // namespace

REGISTER_COMPONENT(AdLoadPrompt);
REGISTER_COMPONENT(LoadAdPromptContainer);

void AdLoadPrompt::OnCreate() {
    OnClicked("cancel-button", {this, [this] { Complete(false); }});
    OnClicked("skip-button", {this, [this] { Complete(true); }});
    // Extends the target, not the elapsed time, so the bar drops back: 1 of 2 seconds is a half,
    // and after a press it is a third.
    OnClicked("add-time-button", {this, [this] { m_loadTime += kAddedSeconds; }});
}

Task<bool> AdLoadPrompt::Run(const std::string& adUnitId, const std::string& adName, double loadTime) {
    m_completion = {};
    m_loadTime = loadTime;
    SetText("ad-load-header", adName + " loading");
    SetText("ad-unit-id-label", adUnitId);
    SetProgress(0);
    return m_completion.GetTask();
}

void AdLoadPrompt::OnUpdate() {
    // A finished prompt may stay in the list unseen, and must not complete again.
    if (IsCompleted())
        return;
    m_elapsedTime += Time::UnscaledDelta();
    // Testing before dividing also covers a load time of 0, which completes here and never reaches
    // the division.
    if (m_elapsedTime >= m_loadTime)
        Complete(true);
    else
        SetProgress(m_elapsedTime / m_loadTime);
}

void AdLoadPrompt::SetProgress(double progress) const {
    Element("progress-bar").GetComponent<Image>()->SetFillAmount(static_cast<float>(progress));
}

void AdLoadPrompt::Complete(bool success) {
    SetProgress(0);
    SetText("ad-unit-id-label", "");
    // Comes last, because the result lets PromptAdLoad go on, and that may destroy this prompt.
    m_completion.SetResult(success);
}

Task<bool> LoadAdPromptContainer::Show(std::string adUnitId, std::string adName, double adLoadDuration) {
    if (!s_instance) {
        const Ref<Object> created = Instantiate(Assets::Template("DaskoDummyAds/LoadAdPromptContainer"));
        created->KeepAcrossScenes();
        s_instance = created->GetComponent<LoadAdPromptContainer>();
    }
    const Ref<LoadAdPromptContainer> overlay = s_instance;
    // With two loads at once the count reaches 2. The first to end leaves 1 and the overlay stays;
    // the second leaves 0 and removes it.
    ++overlay->m_usageCounter;
    const bool loaded = co_await overlay->PromptAdLoad(adUnitId, adName, adLoadDuration);
    if (--overlay->m_usageCounter == 0) {
        overlay->Owner().Destroy();
        s_instance = nullptr;
    }
    co_return loaded;
}

Task<bool> LoadAdPromptContainer::PromptAdLoad(std::string adUnitId, std::string adName, double loadTime) {
    const Ref<Object> list = Element(kPromptList);
    const Ref<Object> prompt = Instantiate(Assets::Template("DaskoDummyAds/AdLoadPrompt"), list);
    const bool loaded = co_await prompt->GetComponent<AdLoadPrompt>()->Run(adUnitId, adName, loadTime);

    // A finished prompt keeps its place while a later one runs, so that no button moves under the tester's finger.
    const Ref<CanvasGroup> group = prompt->GetComponent<CanvasGroup>();
    // Zero alpha also marks the prompt as finished for the loop below.
    group->SetAlpha(0);
    group->SetBlocksTouches(false);
    // Removes finished prompts from the end only. With A, B and C in the list, B ending first just
    // turns invisible; when C ends, C and B both go, and A stops the loop.
    while (list->ChildCount() > 0) {
        const Ref<Object> last = list->Child(list->ChildCount() - 1);
        if (last->GetComponent<CanvasGroup>()->Alpha() > 0)
            break;
        last->Destroy();
    }
    co_return loaded;
}

Routine LoadAdPromptContainer::KeepInSafeArea() {
    for (;;) {
        co_await RealSeconds(kSafeAreaRefreshSeconds);
        const Rect safe = BannerSafeAreaHelper::GetBannerAdjustedSafeArea();
        const float scale = GetComponent<Canvas>()->ScaleFactor();
        // Pixels are divided by the canvas scale. On a screen 2400 high, with a safe area from 200
        // to 2300 and a scale of 2, the top padding is 50 and the bottom 100.
        Element(kPromptList)
            .GetComponent<LayoutGroup>()
            ->SetPadding(
                {.top = (static_cast<float>(Screen::Height()) - safe.max.y) / scale, .bottom = safe.min.y / scale});
    }
}

} // namespace Dasko::Sdk::Ads::Dummy
