#pragma once

#include "economy/upgrades/upgrade_trigger.h"
#include "engine/audio/sound_name.h"

class Defender;
class ParticleSystem;

/// What the spots of turrets and of shooters share: a saved level, a defender that is replaced at each level, and a
/// circle that goes for good at the last one.
class DefenderHolder : public UpgradeTrigger {
public:
    const std::string& UniqueId() const { return m_uniqueId; }

protected:
    void Describe(Fields& fields) override;
    void OnPlayerExit() override { HideScreen(); }

    /// The template of the current level; a level beyond the list keeps the last look.
    template <class T>
    const Ref<T>& TemplateOfLevel(const std::vector<Ref<T>>& templates) const {
        return templates.at(std::clamp<std::size_t>(std::max(m_currentLevel, 0), 0, templates.size() - 1));
    }
    /// Makes a new defender spring up, resting at that many degrees.
    void Raise(Defender& defender, float restAngle) const;
    /// Shrinks the defender away and then calls `spawnNext`. Further upgrades in the meantime share that one call.
    void Replace(Defender& defender, std::function<void()> spawnNext);

    int m_currentLevel = 0;

private:
    void GuardStartButton();

    std::string m_uniqueId;
    Ref<ParticleSystem> m_upgradeFX;
    SoundName m_upgradeSound;
    RoutineHandle m_guarding;
    bool m_isReplacing = false;
};
