/*
 * Gathers the serialization rules and converters of every registered
 * IConfigSerializationExtension, the built-in rules among them. The extensions are created on
 * first use and their converters collected once, and both lists are then kept for the life of the
 * program. An extension therefore has to be registered before the first lookup to take part.
 */
#include "remote_config/sdk_configuration/serialization/serialization_extensions.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/math/curve.h"
#include "engine/physics/layers.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/serialization/custom_converters.h"

namespace Dasko::Sdk::Configuration {
namespace {

// Runs during static initialisation, which is how Extensions() comes to find the built-in rules
// among the implementing types.
const bool kRegistered = ReflectionUtility::Register<BuiltInSerializationRules, IConfigSerializationExtension>();

/// A class reference is the class's full name; anything else reads as no class.
class TypeJsonConverter final : public JsonConverterOf<const ClassInfo*> {
    JsonToken Write(const ClassInfo* const& type) const override { return type ? type->FullName : JsonToken(); }

    // Ignores the existing class, unlike the converters that keep it: null or a number clears the
    // reference.
    const ClassInfo* Read(const JsonToken& json, const ClassInfo*) const override {
        return json.IsString() ? ReflectionUtility::GetType(json.ToText()) : nullptr;
    }
};

} // namespace

// Rules out a few kinds and accepts all others, so a type without any handling passes here and
// throws only when it is read or written.
bool BuiltInSerializationRules::CanSerialize(const MemberType& memberType) const {
    return !memberType.IsEngineObject && !memberType.HasNonTextKeys && memberType.Type != typeid(Gradient) &&
           memberType.Type != typeid(Curve) && memberType.Type != typeid(LayerMask);
}

JsonConverterList BuiltInSerializationRules::CreateConverters() const {
    // A copy, so that the addition does not reach the shared list.
    JsonConverterList converters = CustomConverters::All();
    converters.push_back(std::make_shared<TypeJsonConverter>());
    return converters;
}

const std::vector<std::shared_ptr<IConfigSerializationExtension>>& SerializationExtensions::Extensions() {
    static const auto kExtensions = [] {
        std::vector<std::shared_ptr<IConfigSerializationExtension>> extensions;
        for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<IConfigSerializationExtension>()) {
            try {
                // A constructor that throws costs only its own extension; the others are still
                // loaded.
                extensions.push_back(ReflectionUtility::CreateInstance<IConfigSerializationExtension>(type));
            } catch (const std::exception& error) {
                Log::Info("Failed to create instance of {0}: {1}", type->FullName, error.what());
            }
        }
        return extensions;
    }();
    return kExtensions;
}

const JsonConverterList& SerializationExtensions::JsonConverters() {
    static const auto kConverters = [] {
        JsonConverterList converters;
        // The order of extensions carries over to their converters, and FindConverter takes the
        // first match, so an earlier extension wins for the same type.
        for (const auto& extension : Extensions())
            std::ranges::move(extension->CreateConverters(), std::back_inserter(converters));
        return converters;
    }();
    return kConverters;
}

bool SerializationExtensions::IsTypeSupported(const MemberType& memberType) {
    // One extension that accepts the type is enough, so a refusal by the built-in rules can be
    // overruled by another. One that throws counts as a refusal.
    return std::ranges::any_of(Extensions(), [&memberType](const auto& extension) {
        try {
            return extension->CanSerialize(memberType);
        } catch (const std::exception&) {
            return false;
        }
    });
}

const JsonConverter* SerializationExtensions::FindConverter(std::type_index type) {
    // Matches the exact type, so a converter for a base class does not serve its subclasses. The
    // pointer returned stays valid, as the list is never rebuilt.
    const auto found = std::ranges::find(JsonConverters(), type, &JsonConverter::ConvertedType);
    return found == JsonConverters().end() ? nullptr : found->get();
}

} // namespace Dasko::Sdk::Configuration
