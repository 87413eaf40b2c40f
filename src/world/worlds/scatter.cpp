#include "world/worlds/scatter.h"

#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/model_renderer.h"
#include "world/worlds/world_level.h"

REGISTER_COMPONENT(Clearing);
REGISTER_COMPONENT(Scatter);

namespace {

constexpr float kJitter = 0.36f;     ///< Of the spacing: enough to hide the grid, too little for neighbours to meet.
constexpr float kDepthsDistance = 9; ///< Metres from a clearing at which the colours are darkest.
constexpr float kLeastSpacing = 0.5f;

} // namespace

void Clearing::Describe(Fields& fields) {
    fields.Required("size", m_size);
}

float Clearing::DistanceTo(Vec3 point) const {
    const Vec3 local = Owner().InverseTransformDirection(point - Position());
    return glm::length(glm::max(glm::abs(Vec2(local.x, local.z)) - m_size / 2.0f, Vec2(0)));
}

void ScatterKind::Describe(Fields& fields) {
    fields.Required("model", model);
    fields.Optional("weight", weight);
    fields.Optional("scale", scale);
    fields.Optional("colors", colors);
    fields.Optional("material", material);
    fields.Optional("turn", turn);
}

void Scatter::Describe(Fields& fields) {
    fields.Required("kinds", m_kinds);
    fields.Optional("size", m_size);
    fields.Optional("spacing", m_spacing);
    fields.Optional("band", m_band);
    fields.Optional("density", m_density);
    fields.Optional("depths", m_depths);
    fields.Optional("seed", m_seed);
    fields.Optional("castShadows", m_castShadows);
}

void Scatter::OnCreate() {
    const Ref<WorldLevel> world = Owner().GetComponentInParent<WorldLevel>();
    if (!world || m_kinds.empty())
        return;
    const std::vector<Ref<Clearing>> clearings = world->GetComponentsInChildren<Clearing>(Inactive::Include);
    const float spacing = std::max(m_spacing, kLeastSpacing);
    const glm::ivec2 cells(m_size / spacing);

    RandomGenerator chance(m_seed);
    for (int row = 0; row < cells.y; ++row) {
        for (int column = 0; column < cells.x; ++column) {
            const Vec2 cell(column + (row % 2 == 0 ? 0.25f : 0.75f), row + 0.5f);
            const Vec2 place = (cell + chance.InsideUnitCircle() * kJitter) * spacing - m_size / 2.0f;
            const Vec3 position = Position() + Vec3(place.x, 0, place.y);
            float distance = m_band.y;
            bool inBand = clearings.empty();
            for (const Ref<Clearing>& clearing : clearings) {
                const float toThis = clearing->DistanceTo(position);
                inBand |= toThis <= m_band.y;
                distance = std::min(distance, toThis);
            }
            if (chance.Value() < m_density && inBand && distance >= m_band.x)
                Plant(position, distance, chance);
        }
    }
}

const ScatterKind& Scatter::PickKind(RandomGenerator& chance) const {
    float total = 0;
    for (const ScatterKind& kind : m_kinds)
        total += kind.weight;
    float left = chance.Value() * total;
    for (const ScatterKind& kind : m_kinds) {
        left -= kind.weight;
        if (left < 0)
            return kind;
    }
    return m_kinds.back();
}

void Scatter::Plant(Vec3 position, float distance, RandomGenerator& chance) {
    const ScatterKind& kind = PickKind(chance);
    const Ref<Object> plant = Object::Create(kind.model->AssetName(), Owner());
    plant->SetPosition(position);
    plant->SetLocalEulerAngles({0, chance.Range(-kind.turn, kind.turn), 0});
    plant->SetLocalScale(chance.Range(kind.scale.x, kind.scale.y));

    const Ref<ModelRenderer> renderer =
        plant->AddComponent<ModelRenderer>([&kind](ModelRenderer& added) { added.SetModel(kind.model); });
    renderer->castShadows = m_castShadows;
    if (kind.material)
        return renderer->SetMaterial(kind.material);
    const Color own =
        kind.colors.empty() ? renderer->GetColor() : kind.colors[chance.Range(0, static_cast<int>(kind.colors.size()))];
    renderer->SetColor(own + (own * m_depths - own) * std::min(distance / kDepthsDistance, 1.0f));
}
