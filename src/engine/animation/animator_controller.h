#pragma once

#include "engine/animation/clip.h"
#include "engine/animation/state_behaviour.h"
#include "engine/assets/asset.h"

#include <map>

/// A test of one parameter, written "Open", "!Hidden" or "Speed > 0.1".
struct AnimatorCondition {
    enum class Test { Equal, NotEqual, Less, Greater };

    bool HoldsFor(float value) const;

    std::string parameter;
    Test test = Test::NotEqual;
    float operand = 0;
};

/// A way out of a state, taken once all its conditions hold.
struct AnimatorTransition {
    struct Conditions {
        std::vector<AnimatorCondition> all;
    };

    void Describe(Fields& fields);

    std::string to;
    Conditions when;
    float after = 0;    ///< Plays of the state that must have passed.
    float fade = 0.15f; ///< Seconds.
    int state = 0;      ///< Index of `to`.
};

/// A clip, a blend of clips, or nothing, which lets the layers below show through.
struct AnimatorState {
    struct Motion {
        void Describe(Fields& fields);

        std::string clip;
        Vec2 at{0};
        int index = 0; ///< Of the clip.
    };
    static constexpr size_t kMaxMotions = 12;

    void Describe(Fields& fields);

    std::string name;
    std::optional<std::string> clip; ///< The state's own name unless given; "" for none.
    std::vector<Motion> blend;       ///< After loading, also holds a lone clip.
    std::vector<std::string> blendBy;
    float speed = 1;
    std::string speedBy;
    bool wholeBody = false;                 ///< Silences the layers above.
    AnimatorTransition::Conditions enterOn; ///< Leads here from any other state.
    float fade = 0.15f;                     ///< Seconds, for `enterOn`.
    std::vector<AnimatorTransition> transitions;
    std::vector<std::shared_ptr<StateBehaviour>> behaviours;
};

/// States that drive some or all of the targets, over the layers before. It starts in its first state.
struct AnimatorLayer {
    void Describe(Fields& fields);
    /// -1 when there is none.
    int FindState(std::string_view stateName) const;

    std::string name;
    std::vector<std::string> mask; ///< Empty for every target that its clips name.
    std::vector<AnimatorState> states;
    std::vector<int> targets;
};

/// A file of `assets/animations/`: clips, and the parameters and layers that choose among them. One without layers
/// gets a state for each clip, so it also serves as a plain list of clips.
class AnimatorController : public Asset {
public:
    static constexpr std::string_view kFolder = "animations";

    /// Something that the clips move, and which parts of its transform they touch.
    struct Target {
        std::string path;
        bool moves = false, turns = false, scales = false;
    };

    const std::vector<Clip>& Clips() const { return m_clips; }
    /// -1 when there is none.
    int FindClip(std::string_view name) const;
    const std::vector<AnimatorLayer>& Layers() const { return m_layers; }
    const std::vector<Target>& Targets() const { return m_targets; }
    float DefaultValue(std::string_view parameter) const;
    bool IsTrigger(std::string_view parameter) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void MergeIncludes();
    void AddClip(Clip clip);
    void ExpandTracks(Clip& clip) const;
    int TargetIndex(const std::string& path);
    void Link(Clip& clip);
    void Link(AnimatorLayer& layer);
    void Link(AnimatorState& state, const AnimatorLayer& layer) const;
    void RequireParameter(const std::string& name) const;

    std::vector<Ref<AnimatorController>> m_includes;
    std::vector<Clip> m_clips;
    std::map<std::string, float, std::less<>> m_floats; ///< Whole numbers too.
    std::vector<std::string> m_bools;
    std::vector<std::string> m_triggers;
    std::vector<AnimatorLayer> m_layers;
    bool m_hasOwnLayers = false;
    std::vector<Target> m_targets;
};
