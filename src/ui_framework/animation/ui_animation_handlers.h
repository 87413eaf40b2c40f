/*
 * Drives one property of a UI object per handler, by combining small parts at compile time. A
 * property struct tells how to read and write a value and whether a target has it; the handler
 * templates add saving and restoring, and then either an easing between two ends or a punch. The
 * original must be saved before anything is drawn: relative ends and punch paths are computed from
 * it, and restoring writes it back. The concrete structs choose a property and, where needed,
 * default values.
 */
#pragma once

#include "engine/assets/fields.h"
#include "ui_framework/animation/ui_animation.h"
#include "ui_framework/animation/ui_animation_values.h"

inline namespace QuillLib {

/// How handlers reach each property of a target.
namespace UIAnimationProperties {

template <class Type, AnimationTargetProperty Id>
struct Property {
    using Value = Type;
    static constexpr AnimationTargetProperty kId = Id;
    // These defaults suit a property that needs no component. Others hide them with their own
    // versions; nothing here is virtual, so the handlers must call them through the property
    // struct itself.
    static bool Fits(const Object&) { return true; }
    static bool IsOn(const Object& target) { return target.IsActive(); }
};

// Value is looked up in the struct that uses the macro, so each one declares accessors for its own
// type.
#define UI_ANIMATION_ACCESSORS                                                                                         \
    static Value Get(const Object& target);                                                                            \
    static void Set(Object& target, Value value)

struct Scale : Property<Vec3, AnimationTargetProperty::SCALE> {
    UI_ANIMATION_ACCESSORS;
};
struct Position : Property<Vec3, AnimationTargetProperty::POSITION> {
    UI_ANIMATION_ACCESSORS;
};
// Shares its id with Position, so handlers of either kind report the same property although they
// write through different setters.
struct AnchoredPosition : Property<Vec3, AnimationTargetProperty::POSITION> {
    UI_ANIMATION_ACCESSORS;
    static bool Fits(const Object& target);
};
struct EulerAngles : Property<Vec3, AnimationTargetProperty::ROTATION> {
    UI_ANIMATION_ACCESSORS;
};
struct GroupAlpha : Property<float, AnimationTargetProperty::CANVAS_GROUP_ALPHA> {
    UI_ANIMATION_ACCESSORS;
    static bool Fits(const Object& target);
    static bool IsOn(const Object& target);
};
struct GraphicColor : Property<Color, AnimationTargetProperty::GRAPHIC_COLOR> {
    UI_ANIMATION_ACCESSORS;
    static bool Fits(const Object& target);
    static bool IsOn(const Object& target);
};
/// "_Color" of this renderer alone.
struct RendererColor : Property<Color, AnimationTargetProperty::MATERIAL_PROPERTY> {
    UI_ANIMATION_ACCESSORS;
    // IsOn is not replaced here, so an active object is enough, and the renderer's own state is
    // not asked.
    static bool Fits(const Object& target);
};

#undef UI_ANIMATION_ACCESSORS

template <class Value>
float Distance(Value a, Value b) {
    return glm::distance(a, b);
}
// Preferred to the template for colours, which are turned into vectors for glm; alpha counts as a
// fourth axis.
inline float Distance(Color a, Color b) {
    return glm::distance(a.ToVec4(), b.ToVec4());
}

} // namespace UIAnimationProperties

/// What all handlers of one property share: saving and restoring it.
template <class Property>
class UIAnimationPropertyHandler : public UIAnimationHandler {
public:
    bool Fits(const Object& target) const final { return Property::Fits(target); }
    bool CanDrive(const Object& target) const final { return Property::Fits(target) && Property::IsOn(target); }
    void SaveOriginalState(const UIAnimation& animation) final { m_original = Property::Get(*animation.Target); }
    void RestoreOriginalState(const UIAnimation& animation) final { Property::Set(*animation.Target, m_original); }
    // The look is where the target stands at this moment. It is kept apart from the original, so
    // that going on from it leaves relative ends and restoring untouched.
    void SaveLook(const UIAnimation& animation) final { m_look = Property::Get(*animation.Target); }
    AnimationTargetProperty GetTargetPropertyId() const final { return Property::kId; }

protected:
    // The part of the way that lies between the look and the end, from 0 to 1. From 0 to 10 with a
    // look of 4 it is 6 / 10 = 0.6; a look of -5 gives 1.5, clamped to 1. Ends that coincide give
    // 1, which also avoids dividing by zero.
    float ShareOfWay(typename Property::Value from, typename Property::Value to) const {
        const float way = UIAnimationProperties::Distance(from, to);
        return way > 0 ? Math::Clamp01(UIAnimationProperties::Distance(m_look, to) / way) : 1;
    }

    typename Property::Value m_original{};
    typename Property::Value m_look{};
};

/// Eases from one end to the other; `Resolve` makes a value of an end and the saved value.
template <class Property, class End, auto Resolve>
class UIAnimationFromToHandler : public UIAnimationPropertyHandler<Property> {
public:
    End m_from;
    End m_to;

    UIAnimationFromToHandler(End from, End to) : m_from(from), m_to(to) {}

    void UpdateAnimation(const UIAnimation& animation, float t) override {
        // Ends are resolved against the original in every frame, not against the moving target, so
        // a relative end of 10 on a saved 5 stays at 15.
        const auto from = animation.GoesOn() ? this->m_look : (m_from.*Resolve)(this->m_original);
        const auto to = (m_to.*Resolve)(this->m_original);
        // Unclamped, so that an eased value past 1 overshoots: between 0 and 10, 1.1 gives 11.
        Property::Set(*animation.Target, Math::LerpUnclamped(from, to, Easing::Ease(animation.Easing, t)));
    }
    // Measured over the full way between the two ends, even when the animation goes on from a look
    // somewhere along it.
    float ShareLeft() const override {
        return this->ShareOfWay((m_from.*Resolve)(this->m_original), (m_to.*Resolve)(this->m_original));
    }
    void Describe(Fields& fields) override {
        fields.Optional("m_from", m_from);
        fields.Optional("m_to", m_to);
    }
};

struct UIAnimationScaleHandler
    : UIAnimationFromToHandler<UIAnimationProperties::Scale, Vector3Relative, &Vector3Relative::GetValueScaled> {
    // Grows from zero to the saved scale: a relative end multiplies here, so 1 on a saved scale of
    // 2 gives 2.
    UIAnimationScaleHandler() : UIAnimationFromToHandler({}, {Vec3(1), true}) {}
};
struct UIAnimationTranslateHandler
    : UIAnimationFromToHandler<UIAnimationProperties::Position, Vector3Relative, &Vector3Relative::GetValueAdded> {
    // Moves from the local origin to the saved position, as the start is absolute and the end adds
    // nothing to what was saved.
    UIAnimationTranslateHandler() : UIAnimationFromToHandler({}, {Vec3(0), true}) {}
};
struct UIAnimationAnchorTranslateHandler : UIAnimationFromToHandler<UIAnimationProperties::AnchoredPosition,
                                                                    Vector3Relative, &Vector3Relative::GetValueAdded> {
    UIAnimationAnchorTranslateHandler() : UIAnimationFromToHandler({}, {Vec3(0), true}) {}
};

/// By default it fades the saved colour in.
template <class Property>
struct UIAnimationColorHandler : UIAnimationFromToHandler<Property, ColorRelative, &ColorRelative::GetValue> {
    // The base depends on a template parameter, so its name has to be reached through this class.
    // With a saved alpha of 0.8 the fade runs from 0.8 * 0 = 0 to 0.8 * 1 = 0.8.
    UIAnimationColorHandler()
        : UIAnimationColorHandler::UIAnimationFromToHandler({{1, 1, 1, 0}, ColorRelative::ColorBlend::MULTIPLY},
                                                            {Color::White(), ColorRelative::ColorBlend::MULTIPLY}) {}
};
struct UIAnimationGraphicColorHandler : UIAnimationColorHandler<UIAnimationProperties::GraphicColor> {};
struct UIAnimationRendererColorHandler : UIAnimationColorHandler<UIAnimationProperties::RendererColor> {};

/// Turns the short way round.
struct UIAnimationRotationHandler : UIAnimationPropertyHandler<UIAnimationProperties::EulerAngles> {
    Vector3Relative m_fromEuler;
    // Relative, so each of the three angles ends 90 degrees past its saved one.
    Vector3Relative m_toEuler{Vec3(90), true};

    void UpdateAnimation(const UIAnimation& animation, float t) override;
    void Describe(Fields& fields) override;
};

struct UIAnimationCanvasGroupAlphaHandler : UIAnimationPropertyHandler<UIAnimationProperties::GroupAlpha> {
    float m_from = 0;
    float m_to = 1;

    void UpdateAnimation(const UIAnimation& animation, float t) override;
    // An alpha of 0.25 on the way from 0 to 1 leaves a share of 0.75.
    float ShareLeft() const override { return ShareOfWay(m_from, m_to); }
    void Describe(Fields& fields) override;
};

/// Shakes the property around its saved value.
template <class Property, class Punch>
struct UIAnimationPunchHandler : UIAnimationPropertyHandler<Property> {
    Punch m_punch;

    UIAnimationPunchHandler() = default;
    UIAnimationPunchHandler(typename Property::Value punch, float vibrato) {
        m_punch.Punch = punch;
        m_punch.Vibrato = vibrato;
    }

    // Builds the whole path around the original, so SaveOriginalState must come before this, and
    // this before the first UpdateAnimation, which only reads the path.
    void Prepare(const UIAnimation&) override { m_punch.InitPunch(this->m_original); }
    void UpdateAnimation(const UIAnimation& animation, float t) override {
        Property::Set(*animation.Target, m_punch.GetValue(animation.Easing, t));
    }
    void Describe(Fields& fields) override { fields.Optional("m_punch", m_punch); }
};

struct UIAnimationPunchScaleHandler : UIAnimationPunchHandler<UIAnimationProperties::Scale, Vector3Punch> {
    UIAnimationPunchScaleHandler() : UIAnimationPunchHandler(Vec3(0.2f), 2) {}
};
struct UIAnimationPunchTranslateHandler : UIAnimationPunchHandler<UIAnimationProperties::Position, Vector3Punch> {
    // With full elasticity, the four swings end at +30, -22.5, +15 and 0 on x, counted from the
    // saved position.
    UIAnimationPunchTranslateHandler() : UIAnimationPunchHandler({30, 0, 0}, 4) {}
};
struct UIAnimationPunchAnchorTranslateHandler
    : UIAnimationPunchHandler<UIAnimationProperties::AnchoredPosition, Vector3Punch> {
    UIAnimationPunchAnchorTranslateHandler() : UIAnimationPunchHandler({30, 0, 0}, 4) {}
};
struct UIAnimationPunchRotationHandler : UIAnimationPunchHandler<UIAnimationProperties::EulerAngles, Vector3Punch> {
    // Punches the Euler angles as plain numbers, unlike the rotation handler, which turns along an
    // arc. The two swings take z to 90 below its saved angle and back.
    UIAnimationPunchRotationHandler() : UIAnimationPunchHandler({0, 0, -90}, 2) {}
};

template <class Property>
using UIAnimationPunchColorHandler = UIAnimationPunchHandler<Property, ColorPunch>;
// Passes no arguments, so the defaults of ColorPunch hold: 0.1 is added to red, green and blue,
// and then taken away again.
struct UIAnimationGraphicPunchColorHandler : UIAnimationPunchColorHandler<UIAnimationProperties::GraphicColor> {};
struct UIAnimationRendererPunchColorHandler : UIAnimationPunchColorHandler<UIAnimationProperties::RendererColor> {};

} // namespace QuillLib
