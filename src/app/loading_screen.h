#pragma once

#include "engine/scene/component.h"

class GameParameterABApplier;
class Image;
class Text;
struct SceneLoad;
inline namespace QuillLib {
class UIView;
}

/// Shows a progress bar while the game scene loads beside its own. It lets that scene start once the remote values are
/// in the game parameters, and then takes its own scene away.
class LoadingScreen : public Component {
public:
    /// The first frames of either scene are slow, and would make the view's animation stutter.
    static constexpr int kFramesBeforeShowing = 20;

    /// Raised once, when the game scene is allowed to start.
    Event<> OnLoadingFinished;

    void PolytrialParsedSuccessfully() { _isPolytrialParsedSuccessfully = true; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override { StartRoutine(Load()); }

    Routine Load();
    Routine FollowProgress(std::shared_ptr<SceneLoad> load);
    void FinishLoading(SceneLoad& load);

    Ref<UIView> m_uiView;
    Ref<Text> progressPercentage;
    Ref<Image> progressFill;
    Ref<GameParameterABApplier> _polyTrialParser;

    bool _isPolytrialParsedSuccessfully = false;
};
