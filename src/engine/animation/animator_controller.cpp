/*
 * Reads animation controllers and, once loaded, turns their names into indices. `OnLoaded` merges
 * the included controllers first, then adds the file's own clips over them, and links clips before
 * layers, because a layer collects its targets from linked tracks. Clips, layers and masks share
 * one target table, which only grows, so an index stays valid once given. Whatever cannot be
 * resolved throws an `AssetError` during loading, so later code can use the stored indices
 * unchecked.
 */
#include "engine/animation/animator_controller.h"

#include "engine/assets/fields.h"

#include <fmt/format.h>
#include <sstream>

REGISTER_ASSET(AnimatorController);

namespace {

// Finds the first element whose member `name` equals `wanted`, so of two entries with the same
// name the later one is never found.
template <class List, class Name>
int IndexOf(const List& list, std::string_view wanted, Name name) {
    const auto found = std::ranges::find(list, wanted, name);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

// `first` must be a different vector, since a vector cannot insert a range of its own elements.
template <class T>
void Prepend(std::vector<T>& list, const std::vector<T>& first) {
    list.insert(list.begin(), first.begin(), first.end());
}

// A bare "Open" keeps the defaults and so means "not equal to 0", while "!Open" becomes "equal to
// 0". "Speed > 0.5" gives the parameter, the test and the operand 0.5, and needs the spaces,
// because the text is split at them.
AnimatorCondition ReadCondition(const Reader& reader) {
    using Test = AnimatorCondition::Test;
    static const std::map<std::string, Test> kTests{
        {"==", Test::Equal}, {"!=", Test::NotEqual}, {"<", Test::Less}, {">", Test::Greater}};

    std::istringstream words(reader.String());
    // Keeps the decimal separator a point, whatever the global locale is.
    words.imbue(std::locale::classic());
    AnimatorCondition condition;
    std::string test;
    words >> condition.parameter;
    if (words >> test) {
        if (!kTests.contains(test) || !(words >> condition.operand))
            reader.Fail("a condition is \"Name\", \"!Name\" or such as \"Name > 0.5\"");
        condition.test = kTests.at(test);
    } else if (condition.parameter.starts_with('!')) {
        condition = {condition.parameter.substr(1), Test::Equal};
    }
    return condition;
}

} // namespace

/// One condition or a list of them.
template <>
struct Codec<AnimatorTransition::Conditions> {
    static void Read(AnimatorTransition::Conditions& conditions, const Reader& reader) {
        // Reading replaces earlier conditions instead of adding to them.
        conditions.all.clear();
        if (reader.IsString())
            return conditions.all.push_back(ReadCondition(reader));
        for (size_t i = 0; i < reader.Size(); ++i)
            conditions.all.push_back(ReadCondition(reader.At(i)));
    }
};

bool AnimatorCondition::HoldsFor(float value) const {
    if (test == Test::Less || test == Test::Greater)
        return test == Test::Less ? value < operand : value > operand;
    // Covers both remaining tests. For a value of 1 against 0, the first comparison is false;
    // under `NotEqual` the second is false too, so the condition holds.
    return (value == operand) == (test == Test::Equal);
}

// `state` is not read from the file; linking works it out from `to`.
void AnimatorTransition::Describe(Fields& fields) {
    fields.Required("to", to);
    fields.Optional("when", when);
    fields.Optional("after", after);
    fields.Optional("fade", fade);
}

void AnimatorState::Motion::Describe(Fields& fields) {
    fields.Required("clip", clip);
    fields.Required("at", at);
}

void AnimatorState::Describe(Fields& fields) {
    fields.Required("name", name);
    fields.Optional("clip", clip);
    fields.Optional("blend", blend);
    fields.Optional("blendBy", blendBy);
    fields.Optional("speed", speed);
    fields.Optional("speedBy", speedBy);
    fields.Optional("wholeBody", wholeBody);
    fields.Optional("enterOn", enterOn);
    fields.Optional("fade", fade);
    fields.Optional("transitions", transitions);
    fields.Optional("behaviours", behaviours);
}

void AnimatorLayer::Describe(Fields& fields) {
    fields.Optional("name", name);
    fields.Optional("mask", mask);
    fields.Required("states", states);
}

int AnimatorLayer::FindState(std::string_view stateName) const {
    return IndexOf(states, stateName, &AnimatorState::name);
}

void AnimatorController::Describe(Fields& fields) {
    fields.Optional("include", m_includes);
    fields.Optional("clips", m_clips);
    fields.Optional("floats", m_floats);
    fields.Optional("bools", m_bools);
    fields.Optional("triggers", m_triggers);
    fields.Optional("layers", m_layers);
}

int AnimatorController::FindClip(std::string_view name) const {
    return IndexOf(m_clips, name, &Clip::name);
}

// Bools and triggers have no entry among the floats, so they default to 0, which counts as false.
float AnimatorController::DefaultValue(std::string_view parameter) const {
    const auto found = m_floats.find(parameter);
    return found == m_floats.end() ? 0 : found->second;
}

bool AnimatorController::IsTrigger(std::string_view parameter) const {
    return std::ranges::count(m_triggers, parameter) > 0;
}

void AnimatorController::OnLoaded() {
    // The file's own clips step aside so that the included ones go in first and can be replaced by
    // name.
    std::vector<Clip> ownClips = std::exchange(m_clips, {});
    MergeIncludes();
    for (Clip& clip : ownClips) {
        // Expanded before it is added, so `pose` can name an included clip or an earlier one of
        // this file, even the included clip that this one is about to replace.
        ExpandTracks(clip);
        AddClip(std::move(clip));
    }
    for (Clip& clip : m_clips)
        Link(clip);

    // Noted after the merge, so inherited layers count as well. The layer made up below does not,
    // and is therefore not passed on to a controller that includes this one.
    m_hasOwnLayers = !m_layers.empty();
    if (!m_hasOwnLayers) {
        AnimatorLayer& layer = m_layers.emplace_back();
        for (const Clip& clip : m_clips)
            layer.states.emplace_back().name = clip.name;
    }
    for (AnimatorLayer& layer : m_layers)
        Link(layer);
}

// Relies on each included controller having been through its own `OnLoaded`: its tracks are taken
// as already expanded, and `m_hasOwnLayers` is set only there.
void AnimatorController::MergeIncludes() {
    std::vector<AnimatorLayer> lowerLayers;
    for (const Ref<AnimatorController>& other : m_includes) {
        for (const Clip& clip : other->m_clips)
            AddClip(clip);
        // `insert` keeps existing entries, so this file's defaults win, then those of the earliest
        // include. Clips go the other way: a later include replaces an earlier one.
        m_floats.insert(other->m_floats.begin(), other->m_floats.end());
        Prepend(m_bools, other->m_bools);
        Prepend(m_triggers, other->m_triggers);
        if (other->m_hasOwnLayers)
            lowerLayers.insert(lowerLayers.end(), other->m_layers.begin(), other->m_layers.end());
    }
    // Included layers go below this file's own, in the order of the includes. They are linked
    // again here, by name, so they pick up clips that this file replaces.
    Prepend(m_layers, lowerLayers);
}

void AnimatorController::AddClip(Clip clip) {
    // Replaced in place, so the clip keeps its position in the list.
    if (const int known = FindClip(clip.name); known >= 0)
        m_clips[known] = std::move(clip);
    else
        m_clips.push_back(std::move(clip));
}

void AnimatorController::ExpandTracks(Clip& clip) const {
    const auto fail = [&](std::string_view problem) {
        throw AssetError(fmt::format("clip \"{}\": {}", clip.name, problem));
    };
    // Written as a negation so that NaN fails too.
    if (!(clip.length > 0))
        fail("its length must be above 0");
    // The count is fixed beforehand, so the mirrored copies added at the end are not mirrored
    // again. `track` must not be used after the `push_back`, which may move the tracks.
    for (size_t i = 0, written = clip.tracks.size(); i < written; ++i) {
        ClipTrack& track = clip.tracks[i];
        track.length = clip.length;
        if (!(track.cycles > 0))
            fail("\"cycles\" must be above 0");
        if (track.mirror || track.alternate)
            clip.tracks.push_back(track.Mirrored());
    }
    if (!clip.pose.empty()) {
        const int base = FindClip(clip.pose);
        if (base < 0)
            fail(fmt::format("there is no earlier clip \"{}\"", clip.pose));
        // The base clip's tracks come before the clip's own and keep the length of the clip they
        // came from.
        Prepend(clip.tracks, m_clips[base].tracks);
    }
    // Events at the same time stay in file order. Once sorted, the first and last are enough to
    // check the range, and both 0 and the full length are allowed.
    std::ranges::stable_sort(clip.events, {}, &ClipEvent::time);
    if (!clip.events.empty() && (clip.events.front().time < 0 || clip.events.back().time > clip.length))
        fail("an event lies outside it");
}

int AnimatorController::TargetIndex(const std::string& path) {
    if (IndexOf(m_targets, path, &Target::path) < 0)
        m_targets.push_back({path});
    return IndexOf(m_targets, path, &Target::path);
}

// Gives the tracks indices into this controller's table, overwriting those that an included clip
// brought from its own. The flags add up over all clips: if one clip moves a joint and another
// turns it, the target has both.
void AnimatorController::Link(Clip& clip) {
    for (ClipTrack& track : clip.tracks) {
        track.target = TargetIndex(track.joint);
        Target& target = m_targets[track.target];
        target.moves |= track.Moves();
        target.turns |= track.Turns();
        target.scales |= track.Scales();
    }
    // Brings the tracks of one target together. It must be stable, so that those of the base pose
    // stay ahead of the clip's own.
    std::ranges::stable_sort(clip.tracks, {}, &ClipTrack::target);
}

void AnimatorController::Link(AnimatorLayer& layer) {
    if (layer.states.empty())
        throw AssetError("a layer needs a state, and a file without layers needs a clip");
    // A set, so that each target is listed once and in ascending order.
    std::set<int> targets;
    for (const std::string& path : layer.mask)
        targets.insert(TargetIndex(path));
    for (AnimatorState& state : layer.states) {
        // Must come before the loop below, because it fills in a lone clip and sets
        // `motion.index`.
        Link(state, layer);
        for (const AnimatorState::Motion& motion : state.blend) {
            for (const ClipTrack& track : m_clips[motion.index].tracks) {
                if (layer.mask.empty())
                    targets.insert(track.target);
            }
        }
    }
    layer.targets.assign(targets.begin(), targets.end());
}

void AnimatorController::Link(AnimatorState& state, const AnimatorLayer& layer) const {
    const auto found = [&](int index, std::string_view kind, std::string_view name) {
        if (index < 0)
            throw AssetError(fmt::format("state \"{}\": there is no {} \"{}\"", state.name, kind, name));
        return index;
    };
    // An unset `clip` compares unequal to any string, so the state then takes the clip of its own
    // name. On an inherited state `blend` is already filled, so nothing is added twice.
    if (state.blend.empty() && state.clip != "")
        state.blend.push_back({state.clip.value_or(state.name)});
    if (state.blend.size() > AnimatorState::kMaxMotions || state.blendBy.size() > 2 ||
        (state.blend.size() > 1 && state.blendBy.empty()))
        throw AssetError(fmt::format("state \"{}\": a blend takes one or two parameters and at most {} clips",
                                     state.name, AnimatorState::kMaxMotions));
    for (AnimatorState::Motion& motion : state.blend) {
        motion.index = found(FindClip(motion.clip), "clip", motion.clip);
        // With fewer than two parameters there is no second axis, so a `y` given in the file is
        // dropped.
        if (state.blendBy.size() < 2)
            motion.at.y = 0;
    }

    for (const std::string& parameter : state.blendBy)
        RequireParameter(parameter);
    if (!state.speedBy.empty())
        RequireParameter(state.speedBy);
    for (const AnimatorCondition& condition : state.enterOn.all)
        RequireParameter(condition.parameter);
    for (AnimatorTransition& transition : state.transitions) {
        // Looked up in this layer only, so a transition cannot lead to a state of another layer.
        transition.state = found(layer.FindState(transition.to), "state", transition.to);
        for (const AnimatorCondition& condition : transition.when.all)
            RequireParameter(condition.parameter);
    }
}

// Turns a misspelt parameter into a loading error; `DefaultValue` would quietly give 0 for it.
void AnimatorController::RequireParameter(const std::string& name) const {
    if (!m_floats.contains(name) && !IsTrigger(name) && std::ranges::count(m_bools, name) == 0)
        throw AssetError(fmt::format("\"{}\" is not among the floats, bools or triggers", name));
}
