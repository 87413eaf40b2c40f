#pragma once

#include "engine/scene/component.h"

class BarricadeRemover;

/// The root of a world's base.
class WorldLevel : public Component {
public:
    /// Where the player starts.
    const Ref<Object>& SpawnTransform() const { return m_spawnTransform; }
    /// Walls up that many entrances, the last first.
    void RemoveBarricades(int numberOfRemovals);
    /// The player leaves every station, merchant and build spot, and can enter none again. Destroying the world would
    /// not tell them so, and their panels would stay open.
    void CloseSpots();
    /// The same for one, by the object that has its trigger.
    static void CloseSpot(Object& spot);

private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    Ref<Object> m_spawnTransform;
    std::vector<Ref<BarricadeRemover>> m_barricadeRemovers;
};
