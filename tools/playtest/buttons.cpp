// Touching the screen, and what there is on it to touch and to read.

#include "buttons.h"

#include "driver.h"
#include "engine/base/strings.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/platform/debug_gui.h"
#include "engine/platform/input.h"
#include "engine/scene/object.h"

#include <nlohmann/json.hpp>

// Debug controls are listed ahead of canvas buttons, so a search for the first match prefers them
// when both paths end in the same name.
std::vector<VisibleButton> VisibleButtons() {
    std::vector<VisibleButton> buttons;
    // The two fields left out keep their defaults, interactable and uncovered, so a debug control
    // counts as pressable.
    for (const DebugGui::Control& control : DebugGui::Controls())
        buttons.push_back({"Debug/" + control.name, control.point});
    for (const Canvases::ButtonOnScreen& button : Canvases::Buttons()) {
        const std::string cover = button.coveredBy ? button.coveredBy->Path() : "";
        // The debug panel's claim on the point outranks the canvas cover: if both lie over the
        // button, only the panel is named.
        buttons.push_back({button.path, button.point, button.interactable,
                           Input::IsCaptured(button.point) ? "the debug panel" : cover});
    }
    return buttons;
}

std::optional<VisibleButton> FindPressable(std::string_view name) {
    for (const VisibleButton& button : VisibleButtons())
        if (button.CanPress() && PathEndsIn(button.path, name))
            return button;
    return std::nullopt;
}

namespace {

std::vector<std::string> PressablePaths() {
    std::vector<std::string> paths;
    for (const VisibleButton& button : VisibleButtons())
        if (button.CanPress())
            paths.push_back(button.path);
    return paths;
}

std::vector<std::string> VisibleTexts() {
    std::vector<std::string> texts = Canvases::VisibleTexts();
    std::ranges::copy(DebugGui::Texts(), std::back_inserter(texts));
    return texts;
}

/// A button that is switched off can still be touched, if only to see that nothing happens.
Vec2 PointOfButton(const std::string& name) {
    // A pressable match wins even when a covered or switched-off one with the same ending lies in
    // front of it.
    if (const auto button = FindPressable(name))
        return button->point;
    for (const VisibleButton& button : VisibleButtons()) {
        if (!PathEndsIn(button.path, name))
            continue;
        // Nothing that matches can be pressed by now, so the frontmost match decides: covered is
        // an error, and an uncovered one must be switched off.
        if (!button.coveredBy.empty())
            Fail("{} is covered by {}", button.path, button.coveredBy);
        return button.point;
    }
    Fail("no such button is showing; these are: {}", Strings::Join(PressablePaths(), ", "));
}

Vec2 TakePoint(Arguments& arguments) {
    // Braces evaluate their values from left to right, so x is read before y.
    const Vec2 fraction{arguments.Number(), arguments.Number()};
    if (glm::clamp(fraction, 0.0f, 1.0f) != fraction)
        Fail("a point runs from 0 to 1");
    return fraction * Vec2(Screen::Size());
}

void Tap(Driver& driver, Arguments& arguments) {
    // Two arguments with a number in front are a point; anything else is taken whole as a name.
    const bool isPoint = arguments.Count() == 2 && arguments.NextIsNumber();
    driver.Tap(isPoint ? TakePoint(arguments) : PointOfButton(arguments.Rest()));
}

void Together(Driver& driver, Arguments& arguments) {
    // Both buttons are looked up before either is touched, so a missing second one fails with no
    // finger down.
    const Vec2 first = PointOfButton(arguments.Word());
    driver.TapTogether(first, PointOfButton(arguments.Word()));
}

void Hold(Driver& driver, Arguments& arguments) {
    const Vec2 point = PointOfButton(arguments.Word());
    // A drag from a point to itself keeps the finger still for the given time.
    driver.Drag(point, point, arguments.Seconds());
}

void Drag(Driver& driver, Arguments& arguments) {
    const bool isFromButton = !arguments.NextIsNumber();
    const Vec2 from = isFromButton ? PointOfButton(arguments.Word()) : TakePoint(arguments);
    // From a button, the two numbers are an offset in shares of the screen. It skips the check in
    // TakePoint and may be negative: 0 -0.5 on a screen 1080 high changes y by -540.
    const Vec2 to = isFromButton ? from + Vec2{arguments.Number(), arguments.Number()} * Vec2(Screen::Size())
                                 : TakePoint(arguments);
    driver.Drag(from, to, arguments.Seconds());
}

void Finger(Driver& driver, Arguments& arguments) {
    const int finger = arguments.Integer();
    const std::string motion = arguments.Word();
    // A word that is neither "down" nor "up" selects MoveFinger here; the check below stops
    // unknown words before anything is fed.
    const auto feed = motion == "down" ? &Input::PressFinger
                      : motion == "up" ? &Input::ReleaseFinger
                                       : &Input::MoveFinger;
    if (motion != "down" && motion != "to" && motion != "up")
        Fail("a finger goes down, to or up");
    feed(finger, TakePoint(arguments));
    driver.Frame();
}

} // namespace

REGISTER_COMMAND("tap", Tap);
REGISTER_COMMAND("together", Together);
REGISTER_COMMAND("finger", Finger);
REGISTER_COMMAND("hold", Hold);
REGISTER_COMMAND("drag", Drag);
// Lists only what can be pressed now, so a switched-off button is missing here although `tap`
// still accepts it.
REGISTER_STATUS("buttons", PressablePaths);
REGISTER_STATUS("texts", VisibleTexts);
