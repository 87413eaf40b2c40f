#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "remote_config/sdk_configuration/patching/patch.h"

namespace Dasko::Sdk::VireoConfiguration {

/// Says that a remote variable sets a value of a catalog document.
struct ConfigBinding {
    std::string PolytrialVariableName;
    std::string ConfigId;
    std::string ConfigPropertyPath; ///< Empty for the whole document.

    std::optional<Configuration::PropertyPath> PropertyPath() const;
    bool IsValid() const;
    void Describe(Configuration::ConfigFields& fields);
};

/// The bindings that the SDK's own features bring.
struct PolytrialBindingsConfig : Configuration::ConfigRecord {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-poly-trial-bindings"};

    std::vector<ConfigBinding> Bindings;

    void Describe(Configuration::ConfigFields& fields) override;
};

/// The bindings that the application adds.
struct PolytrialConfig : Configuration::ConfigRecord {
    static constexpr std::string_view ProjectSettingsTabPath = "DASKO/Poly-Trial/Patch Source";
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-poly-trial",
                                                            .ProjectSettingsTabPath = ProjectSettingsTabPath};

    std::vector<ConfigBinding> ConfigBindings;

    void Describe(Configuration::ConfigFields& fields) override;
};

/// The usable bindings, shortest path first, so that a value wins over the sub-document that contains it.
class BindingsRegistry {
public:
    explicit BindingsRegistry(std::vector<ConfigBinding> bindings = {});

    const std::vector<ConfigBinding>& SortedBindings() const { return m_sortedBindings; }
    /// Strictly: no path is a prefix of itself.
    static bool IsPrefixOf(const Configuration::PropertyPath& a, const Configuration::PropertyPath& b);

private:
    void Accept(const ConfigBinding& binding);

    std::vector<ConfigBinding> m_sortedBindings;
};

/// Carries remote variables into the catalog: each new testing configuration becomes a patch of the bound values.
class PolytrialPatchSource final : public Configuration::IPatchSource, public Referable {
public:
    int DefaultPatchPriority() const override { return 10; }
    Guid PatchGuid() const override { return m_patchGuid; }
    void Initialize() override;
    Task<Configuration::Patch> ReadPatchAsync() override;
    void Deinitialize() override;

private:
    void OnConfigUpdated();

    BindingsRegistry m_bindingsRegistry;
    std::optional<std::string> m_configHash;
    Guid m_patchGuid;
};

} // namespace Dasko::Sdk::VireoConfiguration
