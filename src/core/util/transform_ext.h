/*
 * Edits one world coordinate by reading the whole position, changing one component and writing it
 * back. Adding, multiplying and dividing all go through the same setter, so the other two
 * coordinates are written back as read.
 */
#pragma once

#include "engine/scene/object.h"

inline namespace QuillLib {

/// Changes to one coordinate of an object's world position.
namespace TransformExt {

template <int Axis>
void Set(const Ref<Object>& object, float value) {
    Vec3 position = object->Position();
    position[Axis] = value;
    object->SetPosition(position);
}
template <int Axis>
void Add(const Ref<Object>& object, float value) {
    Set<Axis>(object, object->Position()[Axis] + value);
}
template <int Axis>
void Mul(const Ref<Object>& object, float value) {
    Set<Axis>(object, object->Position()[Axis] * value);
}
template <int Axis>
void Div(const Ref<Object>& object, float value) {
    Set<Axis>(object, object->Position()[Axis] / value);
}

inline constexpr auto SetX = Set<0>, AddX = Add<0>, MulX = Mul<0>, DivX = Div<0>;
inline constexpr auto SetY = Set<1>, AddY = Add<1>, MulY = Mul<1>, DivY = Div<1>;
inline constexpr auto SetZ = Set<2>, AddZ = Add<2>, MulZ = Mul<2>, DivZ = Div<2>;

inline void SetGlobalScale(const Ref<Object>& object, Vec3 globalScale) {
    // With the local scale at 1, the world scale read next comes from the parents alone. Under a
    // parent scaled by 2, a wanted 6 gives a local 3. Without this step the object's old scale
    // would be divided in too. No parent axis may be scaled to 0.
    object->SetLocalScale(1);
    object->SetLocalScale(globalScale / object->WorldScale());
}

} // namespace TransformExt

} // namespace QuillLib
