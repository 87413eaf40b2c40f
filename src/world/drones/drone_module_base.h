#pragma once

#include "combat/weapons/fire_cooldown.h"
#include "core/save/game_enums.h"
#include "engine/scene/component.h"

#include <any>

class Drone;
class Texture;

/// What the drone fights with: a behaviour in every frame, and an action on a cooldown. A copy that is not on a drone
/// is only a preview, and does neither.
class DroneModuleBase : public Component {
public:
    /// The key of every module's preview.
    static inline const std::string kPreviewKey = "default";

    EDroneModuleType DroneModuleType() const { return m_droneModuleType; }
    bool HideInInventory() const { return m_hideInInventory; }
    bool HideKillCount() const { return m_hideKillCount; }
    const std::string& UINameKey() const { return m_uiNameKey; }
    const std::string& UIDescriptionKey() const { return m_uiDescriptionKey; }
    /// A still of it. Ask the template, which keeps the picture.
    Ref<Texture> Picture() const;
    int Level() const;

    /// The drone has just mounted it.
    virtual void Init(const std::any& data) = 0;
    /// The drone is about to destroy it.
    virtual void OnDespawn() = 0;
    void ResetCooldown() { m_actionCooldown.Restart(GetActionInterval()); }

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    virtual void DoBehaviour() = 0;
    /// True restarts the cooldown; otherwise it is tried again in the next frame.
    virtual bool DoAction() = 0;
    /// Scaled seconds.
    virtual float GetActionInterval() const = 0;
    /// Evaluates its formulas again.
    virtual void RefreshStats() = 0;

    Ref<::Drone> Drone; ///< Empty for a preview.

private:
    void OnStart() override;
    void OnUpdate() override;

    void OnLevelStart() { RefreshStats(); }
    void OnLevelChanged(EDroneModuleType type, int level);

    EDroneModuleType m_droneModuleType = EDroneModuleType::RIFLE;
    bool m_hideInInventory = false;
    bool m_hideKillCount = false;
    std::string m_uiNameKey;
    std::string m_uiDescriptionKey;
    FireCooldown m_actionCooldown;
};
