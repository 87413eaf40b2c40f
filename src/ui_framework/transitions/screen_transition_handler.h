#pragma once

#include "engine/animation/tween.h"
#include "engine/scene/component.h"

class Image;
class Material;
class Texture;

inline namespace QuillLib {

enum class ETransitionType { FADE, CIRCLE, MASK };

/// How the screen is covered and uncovered. Durations are unscaled seconds.
struct ScreenTransitionDefinition {
    float DurationIn = 0;
    float DurationStay = 0;
    float DurationOut = 0;
    Color BackgroundColor{0, 0, 0, 1};           ///< Its alpha is not used.
    std::function<void()> DisappearAction;       ///< Runs when uncovering starts.
    std::function<void()> OnFullyAppearedAction; ///< Runs when the screen is covered.
    ETransitionType TransitionType = ETransitionType::FADE;
    Ref<Texture> OptionalMask; ///< The shape of a MASK; without one, the last stays.

    void Describe(Fields& fields);
};

/// Covers the screen while the game swaps what lies behind it. There is one for the run:
/// `Shortcuts::Get<ScreenTransitionHandler>()`.
class ScreenTransitionHandler : public Component {
public:
    static void RunOnStart();

    /// False while another transition plays; none of this one's callbacks runs then.
    bool Show(const ScreenTransitionDefinition& definition);
    bool Show(float durationIn, float durationStay, float durationOut, Color backgroundColor,
              std::function<void()> onDisappearAction = {}, std::function<void()> onFullyAppearedAction = {},
              ETransitionType transitionType = ETransitionType::FADE, const Ref<Texture>& optionalMask = nullptr);

    /// Waits for the transition that is playing, where `Show` would refuse.
    static Routine ShowInTurn(ScreenTransitionDefinition definition);

    bool IsVisible() const { return m_lastTween.IsActive(); }
    void PauseScreenTransition() { m_lastTween.Pause(); }
    void ResumeScreenTransition() { m_lastTween.Resume(); }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    /// `cover` runs from 0 to 1.
    void SetCover(ETransitionType type, float cover);

    Ref<Image> m_transitionImage;
    std::vector<std::string> m_shadersForType; ///< By `ETransitionType`; empty for the canvas's own.
    std::vector<Ref<Material>> m_materialForType;
    Tween m_lastTween;
};

} // namespace QuillLib
