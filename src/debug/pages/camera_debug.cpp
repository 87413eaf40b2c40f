/*
 * Flies the camera by held keys, turns it in place or round the player, sets its field of view and
 * stores poses. All of it acts on the object that owns the follower, which is looked up anew for
 * each use. Draw notes the default pose first, then draws the controls, which act as they are
 * drawn, and pans last.
 */
#include "debug/pages/camera_debug.h"

#include "combat/player/player_controller.h"
#include "core/camera/h_camera_follower.h"
#include "core/input/input_helper.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"

REGISTER_DEBUG_MENU(CameraDebug, 10);

namespace {

using Arrow = BetterGUI::Arrow;

constexpr float kKeyWidth = 48;
constexpr float kLoadWidth = 50;
constexpr float kForwardSpeed = 6; ///< Metres a second.
constexpr float kRiseSpeed = 3;
constexpr float kTurnSpeed = 45; ///< Degrees a second.
// A drag over half the screen's height moves the camera 15 units, whatever the resolution.
constexpr float kPanPerScreenHeight = 30;
/// Nothing can be drawn at 0 or 180 degrees.
constexpr float kNarrowestView = 1;
constexpr float kWidestView = 179;
constexpr Color kGrey{0.5f, 0.5f, 0.5f, 1};

HCameraFollower& Follower() {
    return *Shortcuts::Get<HCameraFollower>();
}

Object& Rig() {
    return Follower().Owner();
}

// Moves in world space for as long as the key is held. Unscaled time keeps it going while the game
// is paused; at 60 frames a second, the forward key adds 0.1 a frame.
void DrawMoveKey(const std::string& text, Vec3 velocity) {
    if (BetterGUI::RepeatButton(text, kKeyWidth))
        Rig().SetPosition(Rig().Position() + velocity * Time::UnscaledDelta());
}

} // namespace

// The pose is relative to the parent, so loading it later puts the camera back relative to
// wherever the parent is then.
CameraPreset CameraDebug::SavePreset(std::string name) {
    return {std::move(name), Rig().LocalPosition(), Rig().LocalEulerAngles(), Follower().BaseFov()};
}

void CameraDebug::LoadPreset(const CameraPreset& preset) {
    Rig().SetLocalPosition(preset.LocalPosition);
    Rig().SetLocalEulerAngles(preset.LocalRotation);
    // A stored angle of 0 is loaded as 1, and one of 200 as 179.
    Follower().SetBaseFov(std::clamp(preset.FieldOfView, kNarrowestView, kWidestView));
}

Object& CameraDebug::GetFollowTarget() {
    return Shortcuts::Get<PlayerController>()->Owner();
}

void CameraDebug::Draw() {
    // This has to come before the controls, which could already move the camera in this frame.
    if (!m_defaultPreset)
        m_defaultPreset = SavePreset("Default");
    BetterGUI::Column([this] { DrawMovement(); });
    BetterGUI::SameLine(2 * kGap);
    BetterGUI::Column([this] { DrawLens(); });

    if (BetterGUI::ArrowButton("Presets", m_presetsOpen ? Arrow::Down : Arrow::Right, kSmallButton))
        m_presetsOpen = !m_presetsOpen;
    BetterGUI::SameLine();
    BetterGUI::Label("<b>Presets:</b>");
    if (m_presetsOpen)
        DrawPresets();
    // Panning happens only in frames that draw this page, even though the switch stays set.
    if (ShouldPan)
        Pan();
}

// Three rows of three keys. Forward follows the camera's pitch, so it also climbs or sinks, while
// up and down keep to the world's axis. Left and right turn about the world's up axis, which keeps
// the horizon level.
void CameraDebug::DrawMovement() const {
    const auto turnKey = [this](const char* name, Arrow arrow, Vec3 axis, float direction) {
        if (BetterGUI::ArrowRepeatButton(name, arrow, kKeyWidth))
            Turn(axis, direction);
    };
    DrawMoveKey("Fwd", Rig().Forward() * kForwardSpeed);
    BetterGUI::SameLine(kGap);
    turnKey("TiltUp", Arrow::Up, Rig().Right(), 1);
    BetterGUI::SameLine(kGap);
    DrawMoveKey("Up", Math::kUp * kRiseSpeed);

    turnKey("TurnLeft", Arrow::Left, Math::kUp, 1);
    BetterGUI::SameLine(kGap);
    if (BetterGUI::ColoredButton("Pan", ShouldPan ? DebugColors::kGreen : kGrey, kKeyWidth))
        ShouldPan = !ShouldPan;
    BetterGUI::SameLine(kGap);
    turnKey("TurnRight", Arrow::Right, Math::kUp, -1);

    DrawMoveKey("Bwd", Rig().Forward() * -kForwardSpeed);
    BetterGUI::SameLine(kGap);
    turnKey("TiltDown", Arrow::Down, Rig().Right(), -1);
    BetterGUI::SameLine(kGap);
    DrawMoveKey("Dwn", Math::kUp * -kRiseSpeed);
}

void CameraDebug::Turn(Vec3 axis, float direction) const {
    // To look up or left from where it is, the camera turns against the way in which it would orbit there.
    const Quat turn =
        Math::AngleAxis((m_rotateAround ? direction : -direction) * kTurnSpeed * Time::UnscaledDelta(), axis);
    // In place, the offset from the pivot is zero and only the rotation changes. Round the player,
    // the offset turns by the same angle, so the distance is kept and the player stays at the same
    // spot in the view.
    const Vec3 pivot = m_rotateAround ? GetFollowTarget().Position() : Rig().Position();
    // Normalizing stops rounding errors from building up over many frames of turning.
    Rig().SetPositionAndRotation(pivot + turn * (Rig().Position() - pivot), glm::normalize(turn * Rig().Rotation()));
}

void CameraDebug::DrawLens() {
    float fov = Follower().BaseFov();
    BetterGUI::Label(fmt::format("FOV: {:g}°", std::round(fov * 100) / 100));
    // The slider sets whole degrees: 60.7 becomes 60. A loaded preset can still hold a fraction,
    // which the label shows to two places.
    if (BetterGUI::Slider("FOV", fov, kNarrowestView, kWidestView))
        Follower().SetBaseFov(std::floor(fov));
    BetterGUI::Toggle("Rotate Around", m_rotateAround);
    if (BetterGUI::Button("Reset Look At", BetterGUI::kFill))
        Rig().LookAt(Rig().Parent()->Position());
}

void CameraDebug::DrawPresets() {
    std::vector<CameraPreset>& presets = Shortcuts::SaveData().CameraPresets;
    BetterGUI::Scope("Default", [this] { DrawPreset(*m_defaultPreset, false); });
    // The row is erased after the loop, so the indexes and references in use stay valid while the
    // rows are drawn.
    std::optional<std::size_t> removed;
    for (std::size_t i = 0; i < presets.size(); ++i) {
        // The scope goes by position, since nothing stops two presets from having the same name.
        BetterGUI::Scope(fmt::format("Preset{}", i + 1), [&] {
            if (DrawPreset(presets[i], true))
                removed = i;
        });
    }
    if (removed)
        presets.erase(presets.begin() + *removed);

    BetterGUI::Space(10);
    BetterGUI::Label("<b>Save New:</b>");
    BetterGUI::Label("Name", Color::White(), kLoadWidth);
    BetterGUI::SameLine();
    BetterGUI::TextField("Name", m_presetName, BetterGUI::WidthLeft(kLoadWidth));
    BetterGUI::AlignRight(kLoadWidth);
    // A name of blanks alone is refused. The exchange empties the field as the preset is made.
    if (ButtonIf(!Strings::Trim(m_presetName).empty(), "Save", kLoadWidth))
        presets.push_back(SavePreset(std::exchange(m_presetName, {})));
}

bool CameraDebug::DrawPreset(const CameraPreset& preset, bool canBeDeleted) {
    constexpr float kButtonsWidth = kLoadWidth + kGap + kSmallButton;
    BetterGUI::Label(preset.Name, Color::White(), BetterGUI::WidthLeft(kButtonsWidth));
    BetterGUI::AlignRight(kButtonsWidth);
    if (BetterGUI::Button("Load", kLoadWidth))
        LoadPreset(preset);
    BetterGUI::SameLine(kGap);
    return RedButtonIf(canBeDeleted, "X", kSmallButton);
}

void CameraDebug::Pan() {
    // The empty list is ruled out first, since the code below takes its first touch. A touch on
    // the interface does not pan.
    if (Input::Touches().empty() || !InputHelper::IsTouchNoUI(0))
        return;
    const Vec2 shift = Input::Touches().front().delta * kPanPerScreenHeight / static_cast<float>(Screen::Height());
    // The rotation turns the drag into the camera's own plane; with no depth part, the camera
    // moves neither nearer nor farther along its view.
    Rig().SetPosition(Rig().Position() + Rig().Rotation() * Vec3(shift, 0));
}
