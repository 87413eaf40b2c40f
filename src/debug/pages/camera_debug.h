#pragma once

#include "core/save/save_records.h"
#include "debug/pages/debug_page.h"

/// Moves the game's camera freely, and keeps poses of it in the save.
class CameraDebug : public GameDebugPage {
public:
    using CameraPreset = ::CameraPreset;

    /// While set, a drag pans the camera, and the player neither walks nor fires.
    static inline bool ShouldPan = false;

    CameraDebug() : GameDebugPage("Camera", kTools) {}
    ~CameraDebug() override { ShouldPan = false; }

    static CameraPreset SavePreset(std::string name);
    static void LoadPreset(const CameraPreset& preset);
    static Object& GetFollowTarget();
    /// Returns whether its "X" was pressed.
    static bool DrawPreset(const CameraPreset& preset, bool canBeDeleted);

private:
    void Draw() override;
    void DrawMovement() const;
    void DrawLens();
    void DrawPresets();
    /// For one frame; a positive `direction` carries the camera up or to the left.
    void Turn(Vec3 axis, float direction) const;
    static void Pan();

    bool m_rotateAround = true;
    bool m_presetsOpen = false;
    std::string m_presetName;
    std::optional<CameraPreset> m_defaultPreset; ///< The pose when the page was first drawn.
};
