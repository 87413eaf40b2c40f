#pragma once

#include "engine/physics/layers.h"
#include "engine/scene/component.h"

class NarratorLine;

/// What a tutorial arrow in the world does while it is out: it lays a trail from the player to its place and has the
/// narrator say why. During a level it keeps quiet, and a player who cannot pay is sent to the start button instead.
class FTUEGuide : public Component {
public:
    /// Whether the player is being led to a place, and stands there already.
    static bool HasLedTo(Vec3 player);

    /// Whether the player is being led to this object just now.
    bool IsLeading() const { return m_advice == Advice::GoThere; }

private:
    enum class Advice { None, GoThere, EarnCoins };

    void Describe(Fields& fields) override;
    void OnLateUpdate() override;
    void OnDisable() override { Give(Advice::None); }

    int Price() const;
    void Give(Advice advice);
    void Hush();
    void Speak();
    void MoveToDamagedBarricade();
    /// The corners of the shortest way to this object, both ends included.
    std::vector<Vec3> WayFrom(Vec3 start) const;
    /// In metres, with a surcharge where a panel would open or a pad take coins on the way.
    float LegCost(Vec3 from, Vec3 to) const;
    void LayTrail();

    Ref<Object> m_marker;
    Ref<Object> m_trail; ///< Its children are the marks on the floor.
    Ref<NarratorLine> m_line;
    Ref<NarratorLine> m_earnLine;
    /// Corners for ways round walls and circles.
    std::vector<Vec3> m_detours;
    LayerMask m_walls;
    LayerMask m_triggers;    ///< What answers whoever steps on it.
    std::string m_sectionId; ///< What is paid for there, if anything.
    bool m_leadsToRepair = false;

    Advice m_advice = Advice::None;
    bool m_hasSpoken = false;
};
