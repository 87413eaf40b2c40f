#pragma once

#include "engine/math/math.h"

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <span>
#include <string>
#include <vector>

class Fields;
class Object;

/// How far a joint or object is from its rest pose.
struct JointPose {
    Vec3 move{0};
    Quat turn{1, 0, 0, 0};
    Vec3 scale{1};

    static JointPose Mix(const JointPose& from, const JointPose& to, float share);
};

/// A vector over time: one value, or keys. Before the first key and after the last it holds still.
struct ClipChannel {
    /// `smooth` flows through the keys without overshooting them.
    enum class Ease { smooth, linear, step };
    struct Key {
        float time = 0;
        Vec3 value{0};
    };

    Vec3 Sample(float time, Ease ease, Vec3 fallback) const;

    std::vector<Key> keys;

private:
    Vec3 Slope(size_t key) const;
};

/// The motion of one joint or child object. Several tracks on one joint add up.
struct ClipTrack {
    void Describe(Fields& fields);
    /// The same motion for the other side of the body.
    ClipTrack Mirrored() const;
    bool Moves() const { return !move.keys.empty() || bob != Vec3(0); }
    bool Turns() const { return !turn.keys.empty() || swing != Vec3(0) || spin != Vec3(0); }
    bool Scales() const { return !scale.keys.empty() || pulse != Vec3(0); }

    std::string joint; ///< A name or a path below the animated object; "." is that object.
    ClipChannel move, turn, scale;
    ClipChannel::Ease ease = ClipChannel::Ease::smooth;
    Vec3 bob{0}, swing{0}, pulse{0}; ///< Heights of a sine wave on position, angles and scale.
    Vec3 spin{0};                    ///< Degrees in each cycle, at an even pace.
    float cycles = 1;                ///< In the length of the clip.
    float phase = 0;                 ///< A share of a cycle.
    bool mirror = false;
    bool alternate = false; ///< Mirrored, and half a cycle later.

    // Set by the controller.
    int target = 0;
    float length = 1; ///< Of the clip that it was written for.
    float delay = 0;
};

/// A call made at one moment of a clip.
struct ClipEvent {
    void Describe(Fields& fields);
    /// Calls the operation on each component of `receiver` that has one of this name, and logs what it throws.
    void Send(Object& receiver) const;

    struct Argument {
        std::shared_ptr<const nlohmann::ordered_json> json;
    };

    float time = 0;
    std::string call;
    Argument argument;
};

/// A named piece of motion. It lives in an `AnimatorController`, whose targets its tracks are numbered by.
struct Clip {
    void Describe(Fields& fields);
    /// Writes the pose at `seconds` for every target; one without a track is at rest.
    void Sample(float seconds, std::span<JointPose> targets) const;
    /// The time within the clip after that many plays of it.
    float SecondsAt(double plays) const;

    std::string name;
    float length = 1;
    bool loop = false;
    std::string pose; ///< An earlier clip whose tracks this one adds to.
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events;
};
