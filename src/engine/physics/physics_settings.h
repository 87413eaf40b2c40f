/*
 * Describes the settings asset, which gives the simulation its tuning values and answers which
 * layers collide.
 */
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/math.h"
#include "engine/physics/layers.h"

#include <array>

/// Gravity, the solver's effort, and the layers with their collision table.
class PhysicsSettings : public Asset {
public:
    static constexpr std::string_view kFolder = "settings";

    static const PhysicsSettings& Get();

    std::optional<int> FindLayer(std::string_view name) const;
    // Throws `std::out_of_range` for an index outside the table.
    LayerMask CollidingWith(int layer) const { return m_table.at(layer); }

    Vec3 gravity{0, -9.81f, 0};
    int solverIterations = 10;

private:
    struct Layer {
        int index = 0;
        std::string name;
        std::vector<std::string> collides;

        void Describe(Fields& fields);
    };

    void Describe(Fields& fields) override;
    void OnLoaded() override;

    std::vector<Layer> m_layers;
    // Entry i holds the layers that layer i collides with; `OnLoaded` fills it from the names in
    // `m_layers`.
    std::array<LayerMask, 32> m_table;
};
