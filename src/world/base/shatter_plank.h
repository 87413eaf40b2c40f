#pragma once

#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

/// One plank of a barricade. It bursts into pieces, and grows back when repaired.
class ShatterPlank : public Component {
public:
    /// Still true while it grows back.
    bool IsShattered() const { return m_isShattered; }

    void Break() { Break(Position()); }
    void Break(Vec3 position);
    /// Vanishes without pieces.
    void SilentBreak();
    void Reset(float delay, float pitch, bool silently);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void MakeSpare();

    Ref<Object> m_baseContainer;
    Ref<Object> m_shatterContainer;
    Ref<Object> m_tmpShatterContainer; ///< Unbroken pieces, for after the next repair.
    float m_explosionForce = 0;
    float m_explosionRadius = 0;
    Vec3 m_explosionOffset{0};
    bool m_useTransform = false;
    SoundName m_plankRepairSound;
    bool m_isShattered = false;
    Tween m_regrowth;
};
