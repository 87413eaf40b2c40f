// The ready-made theme handlers. Only data names them.

#include "core/util/easing.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/render/environment.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/rendering.h"
#include "engine/render/texture.h"
#include "ui_framework/themes/base_theme.h"
#include "ui_framework/themes/theme_handler.h"

inline namespace QuillLib {

// Decides which type is read from the theme and which setter receives it; only colours and floats
// blend.
enum class EMaterialPropertyType { COLOR, TEXTURE, FLOAT };

/// Sets a shader value. The first theme applies at once; later colours and numbers may blend in.
class ShaderValueThemeHandler : public ThemeHandler {
public:
    void OnThemeUpdate(BaseTheme& theme) override {
        // A texture has no value between two others, so it is replaced at once.
        if (m_propertyType == EMaterialPropertyType::TEXTURE)
            return Values().SetTexture(m_propertyName, m_themePropertyName.GetValue<Ref<Texture>>(theme));

        // The start is what the shader holds now and not the last target. A number halfway from 0
        // to 1 that gets a new target of 3 goes on from 0.5, without a jump.
        m_smoothStart =
            IsColor() ? Values().GetColor(m_propertyName).ToVec4() : Vec4(Values().GetFloat(m_propertyName));
        // A float fills all four components so that both kinds share one blend, and Write takes x
        // back.
        m_smoothTarget = IsColor() ? m_themePropertyName.GetValue<Color>(theme).ToVec4()
                                   : Vec4(m_themePropertyName.GetValue<float>(theme));
        // The exchange gives the old flag, which is false for the first theme, so that one is
        // written at once whatever m_smoothTime is.
        m_isBlending = std::exchange(m_initialized, true) && m_smoothTime > 0;
        m_smoothProgress = 0;
        if (!m_isBlending)
            Write(m_smoothTarget);
    }

protected:
    void Describe(Fields& fields) override {
        ThemeHandler::Describe(fields);
        fields.Required("m_themePropertyName", m_themePropertyName);
        fields.Optional("m_propertyType", m_propertyType);
        fields.Optional("m_smoothTime", m_smoothTime);
        fields.Optional("m_smoothEasing", m_smoothEasing);
        fields.Optional("m_smoothTimeUnscaled", m_smoothTimeUnscaled);
    }

    // Described by the subclasses, each under a name of its own.
    std::string m_propertyName;

private:
    // Called afresh for every read and write, so a subclass has to lead to the same values each
    // time, or a blend would start in one material and end in another.
    virtual MaterialValues& Values() = 0;

    void OnUpdate() override {
        if (!m_isBlending)
            return;
        m_smoothProgress += m_smoothTimeUnscaled ? Time::UnscaledDelta() : Time::Delta();
        // m_isBlending is set only for a positive m_smoothTime, so this does not divide by zero.
        const float t = m_smoothProgress / static_cast<float>(m_smoothTime);
        // The last step still writes. With 2 seconds, linear easing and a progress of 2.1, t is
        // 1.05, the clamp makes it 1 and the target is met exactly.
        m_isBlending = t < 1;
        // The clamp comes after the easing, so a curve that overshoots is cut off at either end.
        Write(glm::mix(m_smoothStart, m_smoothTarget, Math::Clamp01(Easing::Ease(m_smoothEasing, t))));
    }

    bool IsColor() const { return m_propertyType == EMaterialPropertyType::COLOR; }
    void Write(Vec4 value) {
        if (IsColor())
            Values().SetColor(m_propertyName, {value.r, value.g, value.b, value.a});
        else
            Values().SetFloat(m_propertyName, value.x);
    }

    ThemeProperty m_themePropertyName;
    EMaterialPropertyType m_propertyType = EMaterialPropertyType::COLOR;
    int m_smoothTime = 0; ///< Seconds.
    EasingType m_smoothEasing = EasingType::LINEAR;
    bool m_smoothTimeUnscaled = true;

    // Until the first theme has been applied there is no earlier look to blend from.
    bool m_initialized = false;
    bool m_isBlending = false;
    float m_smoothProgress = 0;
    Vec4 m_smoothStart{0};
    Vec4 m_smoothTarget{0};
};

/// A value of one of a renderer's materials.
class MaterialPropertyThemeHandler final : public ShaderValueThemeHandler {
    void Describe(Fields& fields) override {
        ShaderValueThemeHandler::Describe(fields);
        fields.Required("m_renderer", m_renderer);
        fields.Required("m_materialPropertyName", m_propertyName);
        fields.Optional("m_copyMaterial", m_copyMaterial);
        fields.Optional("m_materialIndex", m_materialIndex);
    }
    MaterialValues& Values() override {
        return *(m_copyMaterial ? m_renderer->OwnMaterial(m_materialIndex) : m_renderer->GetMaterial(m_materialIndex));
    }

    Ref<Renderer> m_renderer;
    bool m_copyMaterial = false;
    int m_materialIndex = 0;
};

/// A global shader value.
class UniformPropertyThemeHandler final : public ShaderValueThemeHandler {
    void Describe(Fields& fields) override {
        ShaderValueThemeHandler::Describe(fields);
        fields.Required("m_uniformPropertyName", m_propertyName);
    }
    // The values are global, so two handlers with the same uniform name overwrite each other.
    MaterialValues& Values() override { return Rendering::Globals(); }
};

// Replaces the renderer's material as a whole. A theme without the field gives an empty Ref, which
// is set all the same.
class MaterialThemeHandler final : public ThemeHandler {
    void Describe(Fields& fields) override {
        ThemeHandler::Describe(fields);
        fields.Required("m_renderer", m_renderer);
        fields.Required("m_material", m_material);
    }
    void OnThemeUpdate(BaseTheme& theme) override {
        m_renderer->SetMaterial(m_material.GetValue<Ref<Material>>(theme));
    }

    Ref<Renderer> m_renderer;
    ThemeProperty m_material;
};

class SkyBoxThemeHandler final : public ThemeHandler {
    void Describe(Fields& fields) override {
        ThemeHandler::Describe(fields);
        fields.Required("m_material", m_material);
    }
    void OnThemeUpdate(BaseTheme& theme) override {
        // Goes to the environment that is current when the theme arrives.
        Environment::Current().sky = m_material.GetValue<Ref<Material>>(theme);
    }

    ThemeProperty m_material;
};

// Colours a graphic. If the theme lacks the field, the colour has zero alpha.
class UIGraphicColorThemeHandler final : public ThemeHandler {
    void Describe(Fields& fields) override {
        ThemeHandler::Describe(fields);
        fields.Required("m_graphic", m_graphic);
        fields.Required("m_color", m_color);
    }
    void OnThemeUpdate(BaseTheme& theme) override { m_graphic->SetColor(m_color.GetValue<Color>(theme)); }

    Ref<Graphic> m_graphic;
    ThemeProperty m_color;
};

// Swaps the graphic's material itself, whereas UIMaterialPropertyThemeHandler changes one value
// within it.
class UIMaterialThemeHandler final : public ThemeHandler {
    void Describe(Fields& fields) override {
        ThemeHandler::Describe(fields);
        fields.Required("m_graphic", m_graphic);
        fields.Required("m_material", m_material);
    }
    void OnThemeUpdate(BaseTheme& theme) override { m_graphic->SetMaterial(m_material.GetValue<Ref<Material>>(theme)); }

    Ref<Graphic> m_graphic;
    ThemeProperty m_material;
};

// A missing field gives a default Sprite, which replaces the one in the image.
class UISpriteThemeHandler final : public ThemeHandler {
    void Describe(Fields& fields) override {
        ThemeHandler::Describe(fields);
        fields.Required("m_image", m_image);
        fields.Required("m_sprite", m_sprite);
    }
    void OnThemeUpdate(BaseTheme& theme) override { m_image->SetSprite(m_sprite.GetValue<Sprite>(theme)); }

    Ref<Image> m_image;
    ThemeProperty m_sprite;
};

/// A colour, texture or number of a graphic's material, whichever the theme's field is.
class UIMaterialPropertyThemeHandler final : public ThemeHandler {
    void Describe(Fields& fields) override {
        ThemeHandler::Describe(fields);
        fields.Required("m_graphic", m_graphic);
        fields.Required("m_propertyName", m_propertyName);
        fields.Optional("m_copyMaterial", m_copyMaterial);
        fields.Required("m_themePropertyName", m_themePropertyName);
    }

    // There is no setting for the kind of value: the field is looked up once and tried as each
    // type in turn. A missing field, another type or an empty texture changes nothing and makes no
    // copy.
    void OnThemeUpdate(BaseTheme& theme) override {
        const std::optional<Fields::Field> field = m_themePropertyName.Lookup(theme);
        if (!field)
            return;
        if (const auto* color = ThemeProperty::As<Color>(*field))
            TargetMaterial().SetColor(m_propertyName, *color);
        else if (const auto* number = ThemeProperty::As<float>(*field))
            TargetMaterial().SetFloat(m_propertyName, *number);
        else if (const auto* texture = ThemeProperty::As<Ref<Texture>>(*field); texture && *texture)
            TargetMaterial().SetTexture(m_propertyName, *texture);
    }

    /// The canvas's own material serves every graphic, so one that has no other always gets a copy.
    Material& TargetMaterial() {
        const Ref<Material> current = m_graphic->GetMaterial();
        // The copy is made once, when the first value is applied, and later themes write to the
        // same one.
        if (!m_materialCopy && (m_copyMaterial || !current)) {
            m_materialCopy =
                current ? current->Copy(this) : Material::Create("UI/Default", BlendMode::Premultiplied, this);
            // Without this the graphic would go on drawing with its former material.
            m_graphic->SetMaterial(m_materialCopy);
        }
        // Without a copy, current cannot be empty here, since an empty one leads to a copy above.
        return *(m_materialCopy ? m_materialCopy : current);
    }

    Ref<Graphic> m_graphic;
    std::string m_propertyName;
    bool m_copyMaterial = false;
    ThemeProperty m_themePropertyName;
    Ref<Material> m_materialCopy;
};

// These classes have no header, so registration is how they are reached. ShaderValueThemeHandler
// is left out because its pure virtual Values makes it abstract.
REGISTER_COMPONENT(MaterialPropertyThemeHandler);
REGISTER_COMPONENT(UniformPropertyThemeHandler);
REGISTER_COMPONENT(MaterialThemeHandler);
REGISTER_COMPONENT(SkyBoxThemeHandler);
REGISTER_COMPONENT(UIGraphicColorThemeHandler);
REGISTER_COMPONENT(UIMaterialThemeHandler);
REGISTER_COMPONENT(UISpriteThemeHandler);
REGISTER_COMPONENT(UIMaterialPropertyThemeHandler);

} // namespace QuillLib
