#pragma once

#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "services/sdk_ads/ad_providers.h"

namespace Dasko::Sdk::Ads {

/// Finds the modules that offer a service, and takes it from the one with the highest priority.
class CrossModuleServiceProvider {
public:
    /// `serviceName` is the full name of a module's service provider. One that is not named has priority 0.
    void SetPriority(const std::string& serviceName, int priority) { m_priorityPerServiceName[serviceName] = priority; }

    template <class T>
    std::shared_ptr<T> GetService() {
        using Provider = IServiceProvider<T>;
        const ClassInfo* best = nullptr;
        for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<Provider>()) {
            if (Make(*type) && (!best || Priority(*type) > Priority(*best)))
                best = type;
        }
        if (!best)
            throw std::logic_error("Sequence contains no elements");
        const auto provider = best->Bases.at(typeid(Provider))(m_serviceProviders.at(best));
        return std::static_pointer_cast<Provider>(provider)->GetService({});
    }

private:
    int Priority(const ClassInfo& type) const {
        const auto found = m_priorityPerServiceName.find(type.FullName);
        return found == m_priorityPerServiceName.end() ? 0 : found->second;
    }

    /// One instance serves every interface of its class. False for a module that cannot start on this device.
    bool Make(const ClassInfo& type) {
        const auto [entry, isNew] = m_serviceProviders.try_emplace(&type);
        try {
            if (isNew)
                entry->second = type.Create({});
        } catch (const std::exception&) {
            return false;
        }
        return entry->second != nullptr;
    }

    std::map<const ClassInfo*, std::shared_ptr<void>> m_serviceProviders;
    std::map<std::string, int> m_priorityPerServiceName;
};

} // namespace Dasko::Sdk::Ads
