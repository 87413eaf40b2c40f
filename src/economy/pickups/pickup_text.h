#pragma once

#include "core/fwd.h"
#include "engine/scene/component.h"

/// Floats what the player has just picked up beside the character. Coins come in streams, so each label sums a moment's
/// worth.
class PickupText : public Component {
public:
    void Add(const Ref<GCurrency>& currency, float amount, Vec3 position);

private:
    struct Haul {
        Ref<GCurrency> currency;
        float amount = 0;
        Vec3 position{0}; ///< Of its latest pickup.
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;

    void OnEnterLobby() { m_announcedCoins = 0; }
    void ShowHauls();
    /// What the haul adds to the level's pay.
    int TakeWorth(const Haul& haul);

    float m_gatherSeconds = 0.3f;
    Vec3 m_offset{0}; ///< Successive labels take it to the right and to the left.

    std::vector<Haul> m_hauls;
    float m_side = 1;
    int m_announcedCoins = 0; ///< Of a fixed pay.
};
