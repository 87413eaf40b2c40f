#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

template <class T>
class AnimationSystem;
class AnimatorController;
class BakedClips;
class ModelRenderer;
struct Clip;

/// Animates one figure of a crowd from baked clips: no joint objects, no events, and nothing allocated. Figures with
/// the same model and clips are one draw. It drives the `ModelRenderer` on its own object, or else the first below it.
class CrowdAnimator : public Component {
public:
    static constexpr float kFramesPerSecond = 30;

    /// -1 when there is no such clip.
    int FindClip(std::string_view name) const;
    /// In seconds; 0 for an index that names no clip.
    float ClipLength(int clip) const;
    /// The one that is playing or fading in. Each time it is enabled, it starts the first.
    int CurrentClip() const { return m_current.clip; }

    /// Both ignore an index that names no clip.
    void Play(int clip) { CrossFade(clip, 0); }
    /// Starts the clip from its beginning, unless that clip is running already and `seconds` is above 0.
    void CrossFade(int clip, float seconds);
    /// Whether a clip that does not loop has reached its end, where it stays.
    bool IsPaused() const;

    float CurrentFrame() const { return m_current.seconds * kFramesPerSecond; }
    void SetCurrentFrame(float frame);
    /// The same without a jump of the pose.
    void GlideToFrame(float frame);
    float PlaySpeed() const { return m_playSpeed; }
    /// Cross-fades go on at 0.
    void SetPlaySpeed(float speed) { m_playSpeed = speed; }

    /// The colour of the model's tinted parts.
    void SetTint(Color tint);
    /// Flashes white, as when hit.
    void Flash();
    Ref<ModelRenderer> GetRenderer() const { return m_renderer; }

private:
    friend class AnimationSystem<CrowdAnimator>;

    struct Playback {
        int clip = 0;
        float seconds = 0;
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void Animate();
    void FadeFromHere(float seconds);
    void Advance(Playback& playback, float seconds) const;
    void ShowPose() const;
    bool HasClip(int clip) const;

    Ref<AnimatorController> m_clips;
    Ref<ModelRenderer> m_renderer;
    const BakedClips* m_baked = nullptr;
    Playback m_current;
    Playback m_previous;
    float m_previousShare = 0;
    float m_fadeSeconds = 1;
    float m_playSpeed = 1;
    bool m_listed = false;
};
