#include "world/modes/infinite_world.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/model_renderer.h"
#include "engine/render/rendering.h"
#include "world/base/barricade.h"
#include "world/worlds/game_color_manager.h"
#include "world/worlds/world_theme.h"

// After the crowd has set out.
REGISTER_COMPONENT(InfiniteWorld, 1);

namespace {

constexpr Vec3 kGroundLead{0, 0, 35};
constexpr std::string_view kClearUntil = "_ClearUntil"; ///< Of the shaders of all that the sun lights.
constexpr float kClearFog = 0.6f;
constexpr float kTrailSway = 2.6f;
constexpr float kTrailReach = 2.5f; ///< From its middle to where something may grow.
constexpr float kClearing = 3.6f;   ///< Round the middle of a landmark.
constexpr float kLandmarkTurn = 30;
constexpr float kSeamWidth = 3; ///< Between the last spot of one repeat and the first of the next.
constexpr float kPassage = 1.2f;
constexpr float kArmsLength = 0.5f; ///< From a solid's face to the middle of a zombie who walks into it.
constexpr int kChoices = 6;         ///< Among what might grow in a spot with no room for a tree.

/// The step that brings what is `offset` short of the player back within `reach` of him.
float WrapStep(float offset, float reach) {
    return std::abs(offset) > reach ? std::copysign(2 * reach, offset) : 0;
}

} // namespace

void InfiniteWorld::Describe(Fields& fields) {
    fields.Required("m_groundTransform", m_groundTransform);
    fields.Required("m_decorationSpot", m_decorationSpot);
    fields.Required("m_landmarkSpot", m_landmarkSpot);
    fields.Required("m_trunkTemplate", m_trunkTemplate);
    fields.Required("m_barricade", m_barricade);
}

void InfiniteWorld::Init(const WorldTheme& theme) {
    GameColorManager& colors = *Shortcuts::Get<GameColorManager>();
    m_homeDecorationColor = colors.DecorationColor();
    colors.SetDecorationColor(theme.DecorationColor);

    // Near the player, whoever stands on the ground stands out from it.
    Rendering::Globals().SetFloat(kClearUntil, kClearFog);

    MeasureRepeat();
    PaintGround(theme);
    PlaceLandmarks(theme);
    PlantDecorations(theme);
}

void InfiniteWorld::OnDestroy() {
    Rendering::Globals().Remove(kClearUntil);
    if (const Ref<GameColorManager> colors = Shortcuts::Get<GameColorManager>())
        colors->SetDecorationColor(m_homeDecorationColor);
}

void InfiniteWorld::MeasureRepeat() {
    Vec3 least(Math::kInfinity);
    Vec3 most(-Math::kInfinity);
    for (const Vec3& spot : m_decorationSpot) {
        least = glm::min(least, spot);
        most = glm::max(most, spot);
    }
    m_decorationBounds = (most - least + kSeamWidth) / 2.0f;
    m_trailsApart = {m_decorationBounds.x, m_decorationBounds.z * 2 / 3};
}

void InfiniteWorld::PaintGround(const WorldTheme& theme) {
    ModelRenderer& ground = *m_groundTransform->GetComponentInChildren<ModelRenderer>();
    ground.SetMaterial(theme.WildsMaterial);
    ground.SetColor(theme.OutsideGroundColor);
    MaterialValues& values = ground.Values();
    values.SetColor("_TrailColor", theme.InsideGroundColor);
    values.SetVector("_Pattern", {Position().x, Position().z, m_decorationBounds.x, m_decorationBounds.z});
    values.SetVector("_Trails", {m_trailsApart, kTrailSway, 0});
    values.SetFloat(kClearUntil, 0);
}

/// Trails wind, and meet themselves where the ground repeats. `shaders/include/trails.glsl` draws them.
bool InfiniteWorld::IsOnTrail(Vec3 spot) const {
    const auto isNear = [](float place, float apart, float along, float repeat) {
        const float middle = kTrailSway * std::sin(along / repeat * Math::kPi);
        return std::abs(std::remainder(place - middle, apart)) < kTrailReach;
    };
    return isNear(spot.x, m_trailsApart.x, spot.z, m_decorationBounds.z) ||
           isNear(spot.z, m_trailsApart.y, spot.x, m_decorationBounds.x);
}

void InfiniteWorld::PlaceLandmarks(const WorldTheme& theme) {
    for (std::size_t i = 0; i < m_landmarkSpot.size() && !theme.LandmarkTemplates.empty(); ++i) {
        Object& landmark = Place(theme.LandmarkTemplates[i % theme.LandmarkTemplates.size()], m_landmarkSpot[i],
                                 Random::Range(-kLandmarkTurn, kLandmarkTurn));
        landmark.Find("Earth")->GetComponent<ModelRenderer>()->SetColor(theme.InsideGroundColor);
        NoteSolid(landmark);
    }
}

void InfiniteWorld::PlantDecorations(const WorldTheme& theme) {
    const auto isTaken = [this](Vec3 spot) {
        return IsOnTrail(spot) || std::ranges::any_of(m_landmarkSpot, [spot](Vec3 taken) {
                   return glm::distance(spot, taken) < kClearing;
               });
    };
    for (const Vec3& spot : m_decorationSpot) {
        ThemeDecoration kind = theme.DecorationTemplates.PickRandom();
        if (isTaken(spot))
            continue;
        const auto hasNoRoom = [&] { return kind.Solid > 0 && IsHemmedIn(spot, kind.Solid * kind.Scale.y); };
        for (int choice = 1; choice < kChoices && hasNoRoom(); ++choice)
            kind = theme.DecorationTemplates.PickRandom();
        if (hasNoRoom())
            continue;
        Object& decoration = Place(kind.Template, spot, Random::Value() * 360);
        decoration.SetLocalScale(Random::Range(kind.Scale.x, kind.Scale.y));
        if (kind.Solid > 0) {
            Instantiate(m_trunkTemplate, decoration)->SetLocalScale(kind.Solid);
            NoteSolid(decoration);
        }
    }
}

void InfiniteWorld::NoteSolid(Object& piece) {
    m_solids.push_back({piece, piece.GetComponentInChildren<Collider>()->WorldBounds().Size().x / 2});
}

bool InfiniteWorld::IsHemmedIn(Vec3 spot, float radius) const {
    return std::ranges::any_of(m_solids, [&](const Solid& solid) {
        Vec3 way = spot - (solid.Transform->Position() - Position());
        // The ground repeats.
        way += Vec3(WrapStep(-way.x, m_decorationBounds.x), 0, WrapStep(-way.z, m_decorationBounds.z));
        return glm::length(Math::Flat(way)) < radius + solid.Radius + kPassage;
    });
}

Object& InfiniteWorld::Place(const Ref<Object>& piece, Vec3 spot, float turn) {
    const Vec3 position = Position() + spot;
    const Ref<Object> placed = Instantiate(piece, position, Math::Euler(0, turn, 0), Owner());
    m_decorations.push_back({placed, position});
    return *placed;
}

void InfiniteWorld::OnPhysicsStep() {
    for (const ZombiePtr& zombie : Shortcuts::Get<CrowdController>()->Zombies()) {
        if (zombie->ZombieState() == ZombieInfo::EZombieState::RUN && !zombie->IsStunned())
            LeadRound(*zombie);
    }
}

/// Zombies run straight at the player, and would stand before a landmark for as long as he is right behind it.
void InfiniteWorld::LeadRound(ZombieInfo& zombie) const {
    const Vec3 velocity = zombie.Rigidbody->Velocity();
    for (const Solid& solid : m_solids) {
        const Vec3 inward = Math::Flat(solid.Transform->Position() - zombie.Position());
        const float reach = solid.Radius + kArmsLength;
        if (Math::SqrLength(inward) > reach * reach || glm::dot(inward, velocity) <= 0)
            continue;
        const Vec3 aside = Math::Normalized(glm::cross(Math::kUp, inward));
        const float turn = glm::dot(aside, velocity) < 0 ? -1.0f : 1.0f;
        return zombie.Rigidbody->SetVelocity(aside * turn * glm::length(velocity));
    }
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
