#pragma once

#include <stdexcept>
#include <string_view>
#include <vector>

#include "remote_config/sdk_configuration/foundation/reflection_utility.h"

namespace Dasko::Sdk::Configuration {

class ConfigFields;

/// The mark that binds a record class to its document in the catalog. All but the id is for authoring tools.
struct ConfigAttribute {
    std::string_view Id;
    bool IsReadOnly = false;
    bool CanCreateManually = true;
    std::string_view ProjectSettingsTabPath = {};
};

/// The settings of one SDK feature. A record class gives its members their defaults, lists them in Describe, and
/// carries its mark as `static constexpr ConfigAttribute kConfig`.
struct ConfigRecord {
    virtual ~ConfigRecord() = default;
    virtual void Describe(ConfigFields& fields) = 0;
    virtual void OnBeforeSerialize() {}
    virtual void OnAfterDeserialize() {}
};

class InvalidConfigTypeException : public std::logic_error {
public:
    using std::logic_error::logic_error;
};

/// Knows the record classes and their ids.
class ConfigInfo {
public:
    /// Mentioning this anywhere in the program is what registers T, before main.
    template <class T>
    static const ClassInfo& TypeOf() {
        static_cast<void>(kRegistered<T>);
        return ReflectionUtility::TypeOf<T>();
    }

    static const std::vector<const ClassInfo*>& ConfigTypes();
    /// Throws InvalidConfigTypeException.
    static const ConfigAttribute& GetConfigAttribute(const ClassInfo& type);
    static bool IsValidConfigType(const ClassInfo& type);
    /// The first class bound to the id, or null.
    static const ClassInfo* GetConfigType(std::string_view id);

private:
    template <class T>
    static inline const bool kRegistered = ReflectionUtility::Register<T, ConfigRecord>({T::kConfig});
};

} // namespace Dasko::Sdk::Configuration
