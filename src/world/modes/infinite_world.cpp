#include "world/modes/infinite_world.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/model_renderer.h"
#include "world/base/barricade.h"
#include "world/worlds/world_theme.h"

REGISTER_COMPONENT(InfiniteWorld);

namespace {

constexpr Vec3 kGroundLead{0, 0, 35};
constexpr float kSeamWidth = 3; ///< Between the last spot of one repeat and the first of the next.

/// The step that brings what is `offset` short of the player back within `reach` of him.
float WrapStep(float offset, float reach) {
    return std::abs(offset) > reach ? std::copysign(2 * reach, offset) : 0;
}

} // namespace

void InfiniteWorld::Describe(Fields& fields) {
    fields.Required("m_groundTransform", m_groundTransform);
    fields.Required("m_decorationSpot", m_decorationSpot);
    fields.Required("m_barricade", m_barricade);
}

void InfiniteWorld::Init(const WorldTheme& theme) {
    m_groundTransform->GetComponentInChildren<ModelRenderer>()->SetColor(theme.OutsideGroundColor);

    Vec3 least(Math::kInfinity);
    Vec3 most(-Math::kInfinity);
    for (const Vec3& spot : m_decorationSpot) {
        const ThemeDecoration kind = theme.DecorationTemplates.PickRandom();
        const Vec3 position = Position() + spot;
        const Ref<Object> decoration =
            Instantiate(kind.Template, position, Math::Euler(0, Random::Value() * 360, 0), Owner());
        decoration->SetLocalScale(Random::Range(kind.Scale.x, kind.Scale.y));
        m_decorations.push_back({decoration, position});
        least = glm::min(least, spot);
        most = glm::max(most, spot);
    }
    m_decorationBounds = (most - least + kSeamWidth) / 2.0f;
}

void InfiniteWorld::OnUpdate() {
    const Vec3 player = Math::Flat(Shortcuts::Get<PlayerController>()->Position());
    m_groundTransform->SetPosition(player + kGroundLead);
    for (Decoration& decoration : m_decorations) {
        const Vec3 offset = player - decoration.CachedPosition;
        const Vec3 step(WrapStep(offset.x, m_decorationBounds.x), 0, WrapStep(offset.z, m_decorationBounds.z));
        if (step != Vec3(0))
            decoration.Transform->SetPosition(decoration.CachedPosition += step);
    }
}
