#include "engine/canvas/sprite.h"

#include "engine/assets/fields.h"
#include "engine/canvas/text/font.h"
#include "engine/canvas/text/rich_text.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/texture.h"

namespace {

/// `settings/canvas.json`: the sprites that data can name, and those that texts show by number.
class CanvasSettings final : public Asset {
public:
    static constexpr std::string_view kFolder = "settings";

    static const CanvasSettings& Get() {
        static Ref<CanvasSettings> settings;
        if (!settings)
            settings = Assets::Load<CanvasSettings>("canvas");
        return *settings;
    }

    std::map<std::string, Sprite, std::less<>> sprites;
    std::map<int, std::string> inlineSprites;

private:
    void Describe(Fields& fields) override {
        fields.Required("sprites", sprites);
        fields.Required("inline", inlineSprites);
    }
    void OnLoaded() override {
        for (const auto& [index, name] : inlineSprites) {
            if (!sprites.contains(name))
                throw AssetError("there is no sprite \"" + name + "\" to show inline");
        }
    }
};

Sprite BaseSprite(std::string_view name) {
    if (name.empty())
        return {};
    if (constexpr std::string_view kModels = "models/"; name.starts_with(kModels))
        return Sprite::Of(Assets::Load<Model>(name.substr(kModels.size())));
    std::string_view rest = name;
    if (const char32_t code = TakeCodePoint(rest); code > 0x7f) {
        if (!Font::HasIcon(code) || !StripRichText(rest).empty())
            throw AssetError(fmt::format("\"{}\" is not a single icon of the icon font", name));
        Sprite sprite;
        sprite.icon = code;
        return sprite;
    }
    const auto& sprites = CanvasSettings::Get().sprites;
    const auto found = sprites.find(name);
    if (found == sprites.end())
        throw AssetError(fmt::format("settings/canvas.json has no sprite \"{}\"", name));
    return found->second;
}

Sprite ReadName(const Reader& reader) {
    const std::string& name = reader.String();
    try {
        return Sprite::Named(name);
    } catch (const AssetError& error) {
        reader.Fail(error.what());
    }
}

} // namespace

REGISTER_ASSET(CanvasSettings);

Sprite Sprite::Named(std::string_view name) {
    const std::size_t colon = name.rfind(':');
    if (colon == std::string_view::npos)
        return BaseSprite(name);
    Sprite sprite = Named(name.substr(0, colon));
    const std::string_view change = name.substr(colon + 1);
    if (change == "grey")
        sprite.grey = true;
    else if (change == "silhouette")
        sprite.silhouette = true;
    else if (const auto color = Color::Parse(change))
        sprite.color = *color;
    else
        throw AssetError(fmt::format("\"{}\" is neither a colour, \"grey\" nor \"silhouette\"", change));
    return sprite;
}

Sprite Sprite::Of(const Ref<Texture> texture) {
    Sprite sprite;
    sprite.texture = texture;
    sprite.awaitsTexture = true;
    return sprite;
}

Sprite Sprite::Of(const Ref<Model>& model) {
    Sprite sprite;
    sprite.still.model = model;
    return sprite;
}

Sprite::Kind Sprite::GetKind() const {
    if (still.model)
        return Kind::Model;
    if (texture || awaitsTexture)
        return Kind::Texture;
    if (polygon.size() >= 3 || (icon && silhouette))
        return Kind::Symbol;
    if (icon)
        return Kind::Icon;
    if (glow || rays > 0)
        return Kind::Radiance;
    return std::max({radius, outline, lip, gloss, softness, thickness}) > 0 ? Kind::Box : Kind::Plain;
}

void Sprite::Describe(Fields& fields) {
    fields.Optional("color", color);
    fields.Optional("outlineColor", outlineColor);
    fields.Optional("radius", radius);
    fields.Optional("outline", outline);
    fields.Optional("lip", lip);
    fields.Optional("gloss", gloss);
    fields.Optional("softness", softness);
    fields.Optional("thickness", thickness);
    fields.Optional("glow", glow);
    fields.Optional("rays", rays);
    fields.Optional("polygon", polygon);
    fields.Optional("model", still.model);
    fields.Optional("material", still.material);
    fields.Optional("turn", still.turn);
    fields.Optional("pose", still.pose);
    fields.Optional("texture", texture);
    fields.Optional("awaitsTexture", awaitsTexture);
    fields.Optional("border", border);
    fields.Optional("stretch", stretch);
    fields.Optional("grey", grey);
    fields.Optional("silhouette", silhouette);
}

void Codec<Sprite>::Read(Sprite& sprite, const Reader& reader) {
    if (!reader.IsObject()) {
        sprite = reader.IsNull() ? Sprite{} : ReadName(reader);
        return;
    }
    sprite = reader.Has("like") ? ReadName(reader.Member("like")) : Sprite{};
    std::string like;
    Fields fields = detail::FieldsOf(sprite);
    fields.Optional("like", like);
    detail::ReadFields(fields, reader);
}

const Sprite* InlineSprite(int index) {
    const CanvasSettings& settings = CanvasSettings::Get();
    const auto name = settings.inlineSprites.find(index);
    return name == settings.inlineSprites.end() ? nullptr : &settings.sprites.at(name->second);
}
