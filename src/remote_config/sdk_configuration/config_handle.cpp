#include "remote_config/sdk_configuration/config_handle.h"

#include "engine/base/log.h"

namespace Dasko::Sdk::Configuration {

void INotifyConfigChanged::WarnOfWrongRecord(const ConfigRecord& config, const std::type_info& wanted) {
    Log::Warning("Failed to notify config change.\nA {} is not a {}.", FullNameOf(typeid(config)), FullNameOf(wanted));
}

void INotifyConfigChanged::Announce(const Event<>& updateAvailable) {
    Log::Guard("UpdateAvailable", updateAvailable);
}

void ConfigHandleSource::Add(const ClassInfo& type, std::weak_ptr<INotifyConfigChanged> handle) {
    // Some readers take a handle at each use, and most documents never change; pruning here bounds the list.
    auto& handles = m_handleReferences[&type];
    std::erase_if(handles, [](const auto& other) { return other.expired(); });
    handles.push_back(std::move(handle));
}

void ConfigHandleSource::NotifyConfigChanged(const ClassInfo& type,
                                             const std::function<std::shared_ptr<const ConfigRecord>()>& read) {
    const auto found = m_handleReferences.find(&type);
    if (found == m_handleReferences.end())
        return;
    const auto config = read();
    // A copy: a listener may take new handles, and those hold the new record already.
    const auto handles = found->second;
    for (auto weak = handles.rbegin(); weak != handles.rend(); ++weak)
        if (const auto handle = weak->lock())
            handle->NotifyConfigChange(config);
}

} // namespace Dasko::Sdk::Configuration
