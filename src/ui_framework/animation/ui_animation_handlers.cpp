/*
 * Gets and sets the animated properties of an object, through its transform or one of its
 * components, and draws the frames of the rotation and group alpha handlers. The handler templates
 * call Get to save a value and Set to draw or restore one. Where a property lives on a component,
 * Fits looks for that component, while Get, Set and IsOn dereference it unchecked, so Fits must
 * have held for the target first.
 */
#include "ui_framework/animation/ui_animation_handlers.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/render/renderer.h"

inline namespace QuillLib {

REGISTER_TYPE(UIAnimationScaleHandler);
REGISTER_TYPE(UIAnimationTranslateHandler);
REGISTER_TYPE(UIAnimationAnchorTranslateHandler);
REGISTER_TYPE(UIAnimationRotationHandler);
REGISTER_TYPE(UIAnimationCanvasGroupAlphaHandler);
REGISTER_TYPE(UIAnimationGraphicColorHandler);
REGISTER_TYPE(UIAnimationRendererColorHandler);
REGISTER_TYPE(UIAnimationPunchScaleHandler);
REGISTER_TYPE(UIAnimationPunchTranslateHandler);
REGISTER_TYPE(UIAnimationPunchAnchorTranslateHandler);
REGISTER_TYPE(UIAnimationPunchRotationHandler);
REGISTER_TYPE(UIAnimationGraphicPunchColorHandler);
REGISTER_TYPE(UIAnimationRendererPunchColorHandler);

namespace UIAnimationProperties {

Vec3 Scale::Get(const Object& target) {
    return target.LocalScale();
}
void Scale::Set(Object& target, Vec3 value) {
    target.SetLocalScale(value);
}

Vec3 Position::Get(const Object& target) {
    return target.LocalPosition();
}
void Position::Set(Object& target, Vec3 value) {
    target.SetLocalPosition(value);
}

Vec3 AnchoredPosition::Get(const Object& target) {
    // The handlers work on three axes, so the two of the anchored position are filled up with a
    // zero z.
    return {target.GetComponent<RectTransform>()->AnchoredPosition(), 0};
}
void AnchoredPosition::Set(Object& target, Vec3 value) {
    target.GetComponent<RectTransform>()->SetAnchoredPosition(value);
}
bool AnchoredPosition::Fits(const Object& target) {
    return target.GetComponent<RectTransform>() != nullptr;
}

Vec3 EulerAngles::Get(const Object& target) {
    return target.LocalEulerAngles();
}
void EulerAngles::Set(Object& target, Vec3 value) {
    target.SetLocalEulerAngles(value);
}

float GroupAlpha::Get(const Object& target) {
    return target.GetComponent<CanvasGroup>()->Alpha();
}
void GroupAlpha::Set(Object& target, float value) {
    target.GetComponent<CanvasGroup>()->SetAlpha(value);
}
bool GroupAlpha::Fits(const Object& target) {
    return target.GetComponent<CanvasGroup>() != nullptr;
}
// CanDrive asks this only after Fits has found the group, so there is a component to ask.
bool GroupAlpha::IsOn(const Object& target) {
    return target.GetComponent<CanvasGroup>()->IsActiveAndEnabled();
}

Color GraphicColor::Get(const Object& target) {
    return target.GetComponent<Graphic>()->GetColor();
}
void GraphicColor::Set(Object& target, Color value) {
    target.GetComponent<Graphic>()->SetColor(value);
}
bool GraphicColor::Fits(const Object& target) {
    return target.GetComponent<Graphic>() != nullptr;
}
bool GraphicColor::IsOn(const Object& target) {
    return target.GetComponent<Graphic>()->IsActiveAndEnabled();
}

Color RendererColor::Get(const Object& target) {
    return target.GetComponent<Renderer>()->GetColor();
}
void RendererColor::Set(Object& target, Color value) {
    target.GetComponent<Renderer>()->SetColor(value);
}
bool RendererColor::Fits(const Object& target) {
    return target.GetComponent<Renderer>() != nullptr;
}

} // namespace UIAnimationProperties

void UIAnimationRotationHandler::UpdateAnimation(const UIAnimation& animation, float t) {
    // An animation that goes on starts from the saved look, which is used as it stands; the ends
    // may be relative to the saved original. With 30 degrees saved on z, a relative end of 90
    // gives 120.
    const Quat from = Math::Euler(animation.GoesOn() ? m_look : m_fromEuler.GetValueAdded(m_original));
    const Quat to = Math::Euler(m_toEuler.GetValueAdded(m_original));
    // Slerp takes the shorter arc: from 0 to 270 degrees about one axis it turns 90 degrees
    // backwards, and to 360 it does not move. Normalizing keeps a unit rotation, as slerp falls
    // back to a plain mix when both ends nearly coincide.
    animation.Target->SetLocalRotation(glm::normalize(glm::slerp(from, to, Easing::Ease(animation.Easing, t))));
}

void UIAnimationRotationHandler::Describe(Fields& fields) {
    fields.Optional("m_fromEuler", m_fromEuler);
    fields.Optional("m_toEuler", m_toEuler);
}

void UIAnimationCanvasGroupAlphaHandler::UpdateAnimation(const UIAnimation& animation, float t) {
    // Both ends are absolute, so the saved alpha serves only for restoring. From 0 to 1 an eased
    // 0.25 gives 0.25; going on from a look of 0.6 it gives 0.7.
    const float from = animation.GoesOn() ? m_look : m_from;
    UIAnimationProperties::GroupAlpha::Set(*animation.Target,
                                           Math::Lerp(from, m_to, Easing::Ease(animation.Easing, t)));
}

void UIAnimationCanvasGroupAlphaHandler::Describe(Fields& fields) {
    fields.Optional("m_from", m_from);
    fields.Optional("m_to", m_to);
}

} // namespace QuillLib
