#include "remote_config/sdk_configuration/config_handle.h"

#include "engine/base/log.h"

namespace Dasko::Sdk::Configuration {

void INotifyConfigChanged::WarnOfWrongRecord(const ConfigRecord& config, const std::type_info& wanted) {
    Log::Warning("Failed to notify config change.\nA {} is not a {}.", FullNameOf(typeid(config)), FullNameOf(wanted));
}

void INotifyConfigChanged::Announce(const Event<>& updateAvailable) {
    Log::Guard("UpdateAvailable", updateAvailable);
}

std::optional<WeakHandleStore::Handles> WeakHandleStore::TryGet(const ClassInfo& type) {
    const auto found = m_handleReferences.find(&type);
    return found == m_handleReferences.end() ? std::nullopt : std::optional(GetAndCleanHandles(found->second));
}

void WeakHandleStore::Add(const ClassInfo& type, std::weak_ptr<INotifyConfigChanged> handle) {
    // Some readers take a handle at each use, and most documents never change; cleaning here bounds the list.
    GetAndCleanHandles(m_handleReferences[&type]).push_back(std::move(handle));
}

WeakHandleStore::Handles& WeakHandleStore::GetAndCleanHandles(Handles& handles) {
    std::erase_if(handles, [](const auto& handle) { return handle.expired(); });
    return handles;
}

void ConfigHandleSource::NotifyConfigChanged(const ClassInfo& type,
                                             const std::function<std::shared_ptr<const ConfigRecord>()>& read) {
    // A copy: a listener may take new handles, and those hold the new record already.
    const std::optional<WeakHandleStore::Handles> handles = m_handleStore.TryGet(type);
    if (!handles)
        return;
    const auto config = read();
    for (auto weak = handles->rbegin(); weak != handles->rend(); ++weak)
        if (const auto handle = weak->lock())
            handle->NotifyConfigChange(config);
}

} // namespace Dasko::Sdk::Configuration
