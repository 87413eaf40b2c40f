#pragma once

#include "ui_framework/views/ui_behaviour.h"

class Graphic;
class Material;

inline namespace QuillLib {

/// Makes a set of graphics catch the light together, over and over: a pause, a glow, a pause, a bar that sweeps across.
class ShineEffectHandler : public Referable {
public:
    static void RunOnStart() { s_material = nullptr; }

    void Describe(Fields& fields);
    bool Initialized() const { return m_material != nullptr; }
    /// Gives the graphics the shine's material, and `Reset` gives them their own again.
    void Init();
    void Reset();
    /// Moves on by this frame.
    void Shine();

private:
    enum class ShineStep { IDLE, GLOW, BETWEEN_GLOW_BAR, BAR };

    void ShowProgress(float progress) const;

    static inline Ref<Material> s_material;

    float m_barSpeed = 3;
    float m_glowSpeed = 3;
    float m_delayBetweenShineAndBar = 0.5f;
    float m_delayBetweenLoop = 2;
    std::vector<Ref<Graphic>> m_elementsToShine;

    ShineStep m_step = ShineStep::IDLE;
    float m_time = 0; ///< Through the step, from 0 to 1.
    Ref<Material> m_material;
    std::vector<Ref<Material>> m_originalMaterials;
};

/// Shines while its view shows.
class UIShineEffect : public UIBehaviour {
    void Describe(Fields& fields) override;
    void OnCreate() override { m_shineHandler.Init(); }
    void OnEnable() override;
    void OnDisable() override;
    void VisibleUpdate() override { m_shineHandler.Shine(); }

    ShineEffectHandler m_shineHandler;
};

} // namespace QuillLib
