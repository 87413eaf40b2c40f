/*
 * Turns keyed values and sine waves into poses, and makes the timed calls that go with them. The
 * codecs and Describe functions declare how the data is read; a channel interpolates one vector
 * over time, and Clip::Sample combines the channels and waves of the tracks on a target into one
 * JointPose. Sampling needs keys that rise in time, tracks grouped by target, and a target and
 * length set on each track beforehand.
 */
#include "engine/animation/clip.h"

#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/render/model.h"

#include <nlohmann/json.hpp>

/// A vector, or a list of keys, each [time, x, y, z] or [time, value].
template <>
struct Codec<ClipChannel> {
    static void Read(ClipChannel& channel, const Reader& reader) {
        channel.keys.clear();
        // Anything but a list of lists goes to the vector reader, so [1, 2, 3] becomes a single
        // key at time 0, whose value Sample returns for any time.
        if (!reader.IsArray() || reader.Size() == 0 || !reader.At(0).IsArray()) {
            channel.keys.push_back({0, reader.As<Vec3>()});
            return;
        }
        for (const auto& key : reader.As<std::vector<std::vector<float>>>()) {
            if (key.size() != 2 && key.size() != 4)
                reader.Fail("a key is [time, x, y, z] or [time, value]");
            // Equal times are refused too, since Slope and Sample divide by the time between
            // neighbouring keys.
            if (!channel.keys.empty() && key[0] <= channel.keys.back().time)
                reader.Fail("the times of keys must rise");
            channel.keys.push_back({key[0], key.size() == 2 ? Vec3(key[1]) : Vec3(key[1], key[2], key[3])});
        }
    }
};

template <>
struct Codec<ClipEvent::Argument> {
    static void Read(ClipEvent::Argument& argument, const Reader& reader) {
        argument.json = std::make_shared<nlohmann::ordered_json>(reader.Json());
    }
};

JointPose JointPose::Mix(const JointPose& from, const JointPose& to, float share) {
    return {glm::mix(from.move, to.move, share), Math::Lerp(from.turn, to.turn, share),
            glm::mix(from.scale, to.scale, share)};
}

// The rate of change per second at a key. The end keys are flat; between them, slopes of 2 and 6
// on either side give 2 * 2 * 6 / 8 = 3, and slopes of opposite sign give 0.
Vec3 ClipChannel::Slope(size_t key) const {
    Vec3 slope{0};
    if (key == 0 || key + 1 == keys.size())
        return slope;
    const Vec3 in = (keys[key].value - keys[key - 1].value) / (keys[key].time - keys[key - 1].time);
    const Vec3 out = (keys[key + 1].value - keys[key].value) / (keys[key + 1].time - keys[key].time);
    // The harmonic mean, and flat at a turning point, keeps the curve between its keys.
    for (int i = 0; i < 3; ++i)
        slope[i] = in[i] * out[i] > 0 ? 2 * in[i] * out[i] / (in[i] + out[i]) : 0;
    return slope;
}

Vec3 ClipChannel::Sample(float time, Ease ease, Vec3 fallback) const {
    if (keys.empty())
        return fallback;
    const size_t next = std::ranges::upper_bound(keys, time, {}, &Key::time) - keys.begin();
    if (next == 0)
        return keys.front().value;
    const Key& from = keys[next - 1];
    if (next == keys.size() || ease == Ease::step)
        return from.value;
    const Key& to = keys[next];
    const float span = to.time - from.time;
    const float t = (time - from.time) / span;
    if (ease == Ease::linear)
        return glm::mix(from.value, to.value, t);
    // A cubic Hermite curve. The slopes are per second, hence the factor `span`, and their part
    // vanishes at both keys. With values 0, 4 and 10 at 0, 2 and 3 seconds, time 1 gives 2 + (0 -
    // 3 * 0.5) * (0.25 * 2) = 1.25.
    return glm::mix(from.value, to.value, t * t * (3 - 2 * t)) +
           (Slope(next - 1) * (1 - t) - Slope(next) * t) * (t * (1 - t) * span);
}

void ClipTrack::Describe(Fields& fields) {
    fields.Required("joint", joint);
    fields.Optional("move", move);
    fields.Optional("turn", turn);
    fields.Optional("scale", scale);
    fields.Optional("ease", ease);
    fields.Optional("bob", bob);
    fields.Optional("swing", swing);
    fields.Optional("pulse", pulse);
    fields.Optional("spin", spin);
    fields.Optional("cycles", cycles);
    fields.Optional("phase", phase);
    fields.Optional("mirror", mirror);
    fields.Optional("alternate", alternate);
}

ClipTrack ClipTrack::Mirrored() const {
    // Mirroring in x flips sideways offsets and the turns about y and z; scale and pulse stay as
    // they are.
    const Vec3 offsets{-1, 1, 1}, angles{1, -1, -1};
    ClipTrack twin = *this;
    twin.joint = MirroredJointName(joint);
    for (ClipChannel::Key& key : twin.move.keys)
        key.value *= offsets;
    for (ClipChannel::Key& key : twin.turn.keys)
        key.value *= angles;
    twin.bob *= offsets;
    twin.swing *= angles;
    twin.spin *= angles;
    // Half a cycle, so 0.25 seconds for 4 cycles in 2 seconds. The length must be set before the
    // track is mirrored.
    twin.delay = alternate ? length / (2 * cycles) : 0;
    return twin;
}

void ClipEvent::Describe(Fields& fields) {
    fields.Required("time", time);
    fields.Required("call", call);
    fields.Optional("argument", argument);
}

void ClipEvent::Send(Object& receiver) const {
    // By index, since a call may add components.
    for (size_t i = 0; i < receiver.Components().size(); ++i) {
        Component& component = *receiver.Components()[i];
        Fields fields(call);
        static_cast<Described&>(component).Describe(fields);
        const auto operation = fields.TakeOperation();
        if (!operation)
            continue;
        try {
            if (operation->TakesArgument()) {
                const nlohmann::ordered_json none;
                const ReadContext context{call, true, &receiver};
                operation->ReadArgument(Reader(argument.json ? *argument.json : none, context));
            }
            operation->Call(component);
        } catch (...) {
            // Caught for each component, so the remaining ones still get the call.
            Log::Exception(receiver.Path());
        }
    }
}

void Clip::Describe(Fields& fields) {
    fields.Required("name", name);
    fields.Optional("length", length);
    fields.Optional("loop", loop);
    fields.Optional("pose", pose);
    fields.Optional("tracks", tracks);
    fields.Optional("events", events);
}

// 2.25 plays of a 4 second loop is second 1, while a clip that does not loop stays at second 4.
float Clip::SecondsAt(double plays) const {
    return static_cast<float>(loop ? plays - std::floor(plays) : std::min(plays, 1.0)) * length;
}

void Clip::Sample(float seconds, std::span<JointPose> targets) const {
    std::ranges::fill(targets, JointPose{});
    // The tracks of a target lie together, so its angles can be summed before they become a rotation.
    for (auto track = tracks.begin(); track != tracks.end();) {
        const int target = track->target;
        JointPose& result = targets[target];
        Vec3 angles{0};
        for (; track != tracks.end() && track->target == target; ++track) {
            float time = seconds + track->delay;
            // A time equal to the length is not wrapped, so a clip held at its end shows its last
            // pose.
            if (time > track->length)
                time = Math::Repeat(time, track->length);
            // Counted over the track's own length, which may differ from this clip's. Halfway
            // through, 2 cycles and a phase of 0.25 give 1.25, where the sine peaks at 1.
            const float cycle = time / track->length * track->cycles + track->phase;
            const float wave = std::sin(2 * Math::kPi * cycle);
            result.move += track->move.Sample(time, track->ease, Vec3(0)) + track->bob * wave;
            angles += track->turn.Sample(time, track->ease, Vec3(0)) + track->swing * wave + track->spin * cycle;
            result.scale *= track->scale.Sample(time, track->ease, Vec3(1)) + track->pulse * wave;
        }
        result.turn = Math::Euler(angles);
    }
}
