#include "engine/particles/particle_effect.h"

#include "engine/assets/fields.h"
#include "engine/canvas/text/font.h"
#include "engine/canvas/text/rich_text.h"
#include "engine/render/model.h"

REGISTER_ASSET(ParticleEffect);

template <>
struct Codec<FloatRange> {
    static void Read(FloatRange& range, const Reader& reader) {
        const auto ends = reader.As<Vec2>();
        range = {ends.x, ends.y};
    }
};

template <>
struct Codec<LifeCurve> {
    static void Read(LifeCurve& curve, const Reader& reader) {
        curve.values = reader.IsArray() ? reader.As<std::vector<float>>() : std::vector{reader.As<float>()};
    }
};

template <>
struct Codec<ColorChoice> {
    static void Read(ColorChoice& choice, const Reader& reader) {
        choice.colors = reader.IsArray() ? reader.As<std::vector<Color>>() : std::vector{reader.As<Color>()};
    }
};

float LifeCurve::At(float age, float whenEmpty) const {
    if (values.size() < 2)
        return values.empty() ? whenEmpty : values.front();
    const float place = age * static_cast<float>(values.size() - 1);
    const size_t key = std::min(static_cast<size_t>(place), values.size() - 2);
    return Math::Lerp(values[key], values[key + 1], place - static_cast<float>(key));
}

void ParticleEmitter::Describe(Fields& fields) {
    fields.Optional("burst", burst);
    fields.Optional("cycles", cycles);
    fields.Optional("at", at);
    fields.Optional("interval", interval);
    fields.Optional("rate", rate);
    fields.Optional("perMetre", perMetre);
    fields.Optional("max", max);
    fields.Optional("from", from);
    fields.Optional("offset", offset);
    fields.Optional("radius", radius);
    fields.Optional("box", box);
    fields.Optional("direction", direction);
    fields.Optional("spread", spread);
    fields.Optional("grounded", grounded);
    fields.Required("life", life);
    fields.Optional("speed", speed);
    fields.Required("size", size);
    fields.Optional("rotation", rotation);
    fields.Optional("spin", spin);
    fields.Optional("gravity", gravity);
    fields.Optional("drag", drag);
    fields.Optional("speedLimit", speedLimit);
    fields.Optional("sway", sway);
    fields.Optional("bounce", bounce);
    fields.Optional("dieOnHit", dieOnHit);
    fields.Optional("look", look);
    fields.Optional("icon", icon);
    fields.Optional("model", model);
    fields.Optional("facing", facing);
    fields.Optional("aspect", aspect);
    fields.Optional("stretch", stretch);
    fields.Optional("flutter", flutter);
    fields.Optional("glow", glow);
    fields.Optional("color", color);
    fields.Optional("ramp", ramp);
    fields.Optional("grow", grow);
    fields.Optional("fade", fade);
    fields.Optional("erode", erode);
}

void ParticleEffect::Describe(Fields& fields) {
    fields.Required("emitters", emitters);
    fields.Optional("duration", duration);
    fields.Optional("prewarm", prewarm);
    fields.Optional("loop", loop);
    fields.Optional("local", local);
    fields.Optional("unscaled", unscaled);
    fields.Optional("color", color);
    fields.Optional("sound", sound);
}

void ParticleEffect::OnLoaded() {
    const auto require = [this](bool holds, std::string_view problem) {
        if (!holds)
            throw AssetError(fmt::format("particles/{}.json: {}", AssetName(), problem));
    };
    require(!emitters.empty(), "an effect needs an emitter");
    for (ParticleEmitter& emitter : emitters) {
        require(emitter.life.min > 0 && emitter.life.max > 0 && emitter.max > 0, "life and max must be above 0");
        require(loop || duration > 0 || emitter.rate + emitter.perMetre == 0, "a rate needs a duration or a loop");
        require(!local || (!emitter.bounce && !emitter.grounded), "only an effect in world space knows the floor");
        if (!emitter.icon.empty()) {
            std::string_view text = emitter.icon;
            emitter.iconCode = TakeCodePoint(text);
            require(Font::HasIcon(emitter.iconCode), "there is no icon " + emitter.icon);
        }
    }
}
