/*
 * Reads the physics settings from the "physics" asset on first use and keeps them for later calls.
 * Once loaded, the layers' lists of names are turned into a table of masks by layer index.
 */
#include "engine/physics/physics_settings.h"

#include "engine/assets/fields.h"

REGISTER_ASSET(PhysicsSettings);

const PhysicsSettings& PhysicsSettings::Get() {
    static Ref<PhysicsSettings> settings;
    if (!settings)
        settings = Assets::Load<PhysicsSettings>("physics");
    return *settings;
}

std::optional<int> PhysicsSettings::FindLayer(std::string_view name) const {
    const auto found = std::ranges::find(m_layers, name, &Layer::name);
    return found == m_layers.end() ? std::nullopt : std::optional(found->index);
}

void PhysicsSettings::Layer::Describe(Fields& fields) {
    fields.Required("index", index);
    fields.Required("name", name);
    fields.Optional("collides", collides);
}

void PhysicsSettings::Describe(Fields& fields) {
    fields.Optional("gravity", gravity);
    fields.Optional("solverIterations", solverIterations);
    fields.Required("layers", m_layers);
}

void PhysicsSettings::OnLoaded() {
    // All indices are checked before the table is touched, because a layer may name one that comes
    // later in the list, and both indices are used as subscripts.
    for (const Layer& layer : m_layers) {
        if (layer.index < 0 || layer.index >= Object::kLayerCount)
            throw std::out_of_range(fmt::format("the index of layer \"{}\" is out of range", layer.name));
    }
    for (const Layer& layer : m_layers) {
        for (const std::string& name : layer.collides) {
            const std::optional<int> other = FindLayer(name);
            if (!other)
                throw std::invalid_argument(fmt::format("there is no layer \"{}\"", name));
            // Written in both directions, so one mention is enough: if layer 2 lists layer 5,
            // entry 2 gains 5 and entry 5 gains 2.
            m_table[layer.index] = m_table[layer.index].With(*other);
            m_table[*other] = m_table[*other].With(layer.index);
        }
    }
}
