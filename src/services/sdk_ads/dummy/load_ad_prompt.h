#pragma once

#include "engine/async/task.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"

namespace Dasko::Sdk::Ads::Dummy {

/// One pretended load, which a tester can finish, fail or prolong.
class AdLoadPrompt final : public DummyAdDocument {
public:
    /// True when the load succeeds. The time is in real seconds.
    Task<bool> Run(const std::string& adUnitId, const std::string& adName, double loadTime);
    bool IsCompleted() const { return m_completion.IsDone(); }

private:
    void OnCreate() override;
    void OnUpdate() override;

    void SetProgress(double progress) const;
    void Complete(bool success);

    double m_loadTime = 0;
    double m_elapsedTime = 0;
    TaskSource<bool> m_completion;
};

/// The overlay that holds the prompts, for as long as any of them runs.
class LoadAdPromptContainer final : public DummyAdDocument {
public:
    static Task<bool> Show(std::string adUnitId, std::string adName, double adLoadDuration);

private:
    void OnEnable() override { StartRoutine(KeepInSafeArea()); }

    Routine KeepInSafeArea();
    Task<bool> PromptAdLoad(std::string adUnitId, std::string adName, double loadTime);

    static inline Ref<LoadAdPromptContainer> s_instance;
    int m_usageCounter = 0;
};

} // namespace Dasko::Sdk::Ads::Dummy
