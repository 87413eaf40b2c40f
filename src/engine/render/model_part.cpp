/*
 * Turns one described entry of a model into faces and matrices. Check rejects combinations that
 * the later steps do not handle. BuildFaces makes the primitive standing along Y, deforms it there
 * and lays it along its axis last, so that the deforming code knows a single direction. A `to`
 * point touches three methods: UprightFaces sets the length, BuildFaces leaves the shape upright,
 * and Placement aims it.
 */
#include "engine/render/model_part.h"

#include "engine/assets/fields.h"
#include "engine/render/model.h"

#include <glm/gtc/matrix_transform.hpp>

namespace {

constexpr int kMaxSides = 96;
constexpr int kMaxCopies = 1000;
constexpr int kMaxSlots = 4;

/// A push from -1 to 1 on each axis that depends only on the point, so that faces which share a corner stay joined.
Vec3 Scatter(Vec3 point, Vec3 seed) {
    // Rounding to a grid lets corners that differ by a tiny calculation error mostly land in one
    // cell. The seed makes equal parts at different places come out differently.
    const glm::ivec3 cell = glm::round(point * 97.3f) + glm::round(seed * 31.0f);
    std::uint32_t hash = 2166136261u;
    for (int i = 0; i < 3; ++i) {
        hash = (hash ^ static_cast<std::uint32_t>(cell[i])) * 2654435761u;
        hash ^= hash >> 15;
    }
    // Ten bits go to each axis: 0 to 1023 divided by 511.5 gives 0 to 2, and taking off 1 gives -1
    // to 1.
    return Vec3(hash & 1023, (hash >> 10) & 1023, (hash >> 20) & 1023) / 511.5f - 1.0f;
}

/// Moved corners leave a polygon bent, and only triangles are sure to be flat.
Faces Triangulated(const Faces& faces) {
    Faces triangles;
    // A fan around the first corner: corners 0 to 4 give 0-1-2, 0-2-3 and 0-3-4, each wound as its
    // polygon was.
    for (const Face& face : faces)
        for (size_t i = 2; i < face.size(); ++i)
            triangles.push_back({face[0], face[i - 1], face[i]});
    return triangles;
}

} // namespace

ModelPart::Look ModelPart::Look::Within(const Look& group) const {
    // What counts is whether a value was given, not what it is: a glow of 0 or a tint of false
    // still wins over the group's.
    const auto pick = [](const auto& own, const auto& inherited) { return own ? own : inherited; };
    return {pick(color, group.color), pick(joint, group.joint), pick(glow, group.glow),
            pick(shine, group.shine), pick(tint, group.tint),   pick(slot, group.slot)};
}

void ModelPart::Describe(Fields& fields) {
    fields.Optional("box", box);
    fields.Optional("ball", ball);
    fields.Optional("dome", dome);
    fields.Optional("wedge", wedge);
    fields.Optional("cylinder", cylinder);
    fields.Optional("cone", cone);
    fields.Optional("ring", ring);
    fields.Optional("plate", plate);
    fields.Optional("profile", profile);
    fields.Optional("prism", prism);
    fields.Optional("model", model);
    fields.Optional("parts", parts);

    fields.Optional("axis", axis);
    fields.Optional("sides", sides);
    fields.Optional("bevel", bevel);
    fields.Optional("taper", taper);
    fields.Optional("lean", lean);
    fields.Optional("hole", hole);
    fields.Optional("arc", arc);
    fields.Optional("depth", depth);
    fields.Optional("rough", rough);

    fields.Optional("at", at);
    fields.Optional("to", to);
    fields.Optional("turn", turn);
    fields.Optional("scale", scale);
    fields.Optional("mirror", mirror);
    fields.Optional("copies", copies);
    fields.Optional("step", step);
    fields.Optional("spin", spin);

    fields.Optional("color", look.color);
    fields.Optional("joint", look.joint);
    fields.Optional("glow", look.glow);
    fields.Optional("shine", look.shine);
    fields.Optional("tint", look.tint);
    fields.Optional("slot", look.slot);
}

void ModelPart::Check() const {
    // `parts` is not counted, so a part may have both a shape and children, and one without a
    // shape passes as a group.
    const int shapes = !!box + !!ball + !!dome + !!wedge + !!cylinder + !!cone + !!ring + !!plate + !profile.empty() +
                       !prism.empty() + !!model;
    if (shapes > 1)
        throw AssetError("a part has more than one shape");
    if (sides < 3 || sides > kMaxSides || copies < 0 || copies > kMaxCopies)
        throw AssetError("a part's \"sides\" or \"copies\" is out of range");
    if (look.slot && (*look.slot < 0 || *look.slot >= kMaxSlots))
        throw AssetError("a part's \"slot\" is out of range");
    if (profile.size() == 1 || prism.size() == 1 || prism.size() == 2)
        throw AssetError("a \"profile\" needs two points, and a \"prism\" three");
    if (to && !(box || cylinder || cone))
        throw AssetError("only a box, a cylinder or a cone can reach \"to\" a point");
    for (const ModelPart& part : parts)
        part.Check();
}

// Sizes are given as the part finally lies, so the number along its axis moves to Y here and
// BuildFaces swaps it back. With the axis x, a box of 4, 1, 2 is built as 1, 4, 2.
Vec3 ModelPart::UprightSize(Vec3 size) const {
    if (axis == Axis::x)
        return {size.y, size.x, size.z};
    return axis == Axis::z ? Vec3(size.x, size.z, size.y) : size;
}

Faces ModelPart::UprightFaces() const {
    const auto reaching = [&](Vec3 size) { return to ? Math::WithY(size, glm::distance(at, *to)) : size; };
    const auto round = [&](Vec2 size) { return reaching({size.x, size.y, size.x}); };
    if (box)
        return Shapes::Box(reaching(UprightSize(*box)), bevel);
    if (ball)
        return Shapes::Ball(UprightSize(*ball), sides);
    if (dome)
        return Shapes::Dome(UprightSize(*dome), sides);
    if (wedge)
        return Shapes::Wedge(UprightSize(*wedge));
    if (cylinder)
        return Shapes::Cylinder(round(*cylinder), sides, bevel);
    if (cone)
        return Shapes::Cone(round(*cone), sides);
    if (ring)
        return Shapes::Ring(round(*ring), sides, hole, arc);
    if (plate)
        return Shapes::Plate(*plate);
    if (!prism.empty())
        return Shapes::Prism(prism, depth);
    if (profile.empty())
        return {};
    std::vector<Shapes::Band> bands;
    bands.reserve(profile.size());
    for (const Vec2& point : profile)
        bands.push_back({Vec2(point.x), point.y});
    return Shapes::Turned(bands, sides);
}

void ModelPart::Deform(Faces& faces) const {
    // The range has to be complete before the second pass, because roughness changes corner.y too.
    float bottom = Math::kInfinity, top = -Math::kInfinity;
    for (const Face& face : faces) {
        for (const Vec3& corner : face) {
            bottom = std::min(bottom, corner.y);
            top = std::max(top, corner.y);
        }
    }
    for (Face& face : faces) {
        for (Vec3& corner : face) {
            const float height = Math::InverseLerp(bottom, top, corner.y);
            // Tapering comes before leaning, so the taper does not shrink the lean. With a taper
            // of 0.5 and a lean of 0.2, x = 1 stays 1 at the bottom and becomes 0.7 at the top.
            const Vec2 plan = Vec2(corner.x, corner.z) * glm::mix(Vec2(1), taper, height) + lean * height;
            corner = {plan.x, corner.y, plan.y};
            if (rough > 0)
                corner += Scatter(corner, at) * rough;
        }
    }
}

Faces ModelPart::BuildFaces() const {
    Faces faces = rough > 0 ? Triangulated(UprightFaces()) : UprightFaces();
    Deform(faces);
    if (axis == Axis::y || to)
        return faces;
    // Swapping two axes mirrors the shape, which turns its faces inside out.
    const int swapped = axis == Axis::x ? 0 : 2;
    for (Face& face : faces) {
        for (Vec3& corner : face)
            std::swap(corner.y, corner[swapped]);
        std::ranges::reverse(face);
    }
    return faces;
}

Mat4 ModelPart::Placement(int copy) const {
    const auto count = static_cast<float>(copy);
    // Copy 0 gets no step or spin. The repetition is multiplied from the left, so a spin carries
    // the part round the group's origin: with a spin of 90 about Y and `at` 2 along X, four copies
    // stand in a circle of radius 2.
    const Mat4 repeated = Math::Compose(step * count, Math::Euler(spin * count), Vec3(1));
    // The turn acts first, while the part is still upright, so a turn about Y rolls it about the
    // line between the two points.
    if (to)
        return repeated *
               Math::Compose((at + *to) * 0.5f, Math::FromToRotation(Math::kUp, *to - at) * Math::Euler(turn), scale);
    return repeated * Math::Compose(at, Math::Euler(turn), scale);
}
