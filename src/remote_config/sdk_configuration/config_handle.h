#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/event.h"
#include "remote_config/sdk_configuration/config_record.h"

namespace Dasko::Sdk::Configuration {

/// A reader's hold on one record. The record in use never changes under the reader: a catalog update only announces a
/// newer one, and the reader switches when it likes.
template <class T>
class IConfigHandle {
public:
    virtual ~IConfigHandle() = default;

    Event<> UpdateAvailable;

    virtual const std::shared_ptr<const T>& Config() const = 0;
    /// Switches to the newest record.
    virtual void UpdateConfig() = 0;
    virtual bool IsUpToDate() const = 0;
};

/// A handle is told of updates for as long as its reader keeps this pointer.
template <class T>
using ConfigHandlePtr = std::shared_ptr<IConfigHandle<T>>;

class INotifyConfigChanged {
public:
    virtual ~INotifyConfigChanged() = default;
    virtual void NotifyConfigChange(const std::shared_ptr<const ConfigRecord>& config) = 0;

protected:
    static void WarnOfWrongRecord(const ConfigRecord& config, const std::type_info& wanted);
    static void Announce(const Event<>& updateAvailable);
};

template <class T>
class ConfigHandle final : public IConfigHandle<T>, public INotifyConfigChanged {
public:
    explicit ConfigHandle(std::shared_ptr<const T> config) : m_config(config), m_latestConfig(std::move(config)) {}

    const std::shared_ptr<const T>& Config() const override { return m_config; }
    void UpdateConfig() override { m_config = m_latestConfig; }
    bool IsUpToDate() const override { return m_config == m_latestConfig; }

    void NotifyConfigChange(const std::shared_ptr<const ConfigRecord>& config) override {
        auto typed = std::dynamic_pointer_cast<const T>(config);
        if (config && !typed)
            return WarnOfWrongRecord(*config, typeid(T));
        m_latestConfig = std::move(typed);
        Announce(this->UpdateAvailable);
    }

private:
    std::shared_ptr<const T> m_config;
    std::shared_ptr<const T> m_latestConfig;
};

/// Remembers the handles of each record class without keeping them alive.
class WeakHandleStore {
public:
    /// Oldest first.
    using Handles = std::vector<std::weak_ptr<INotifyConfigChanged>>;

    template <class T>
    void Add(const std::shared_ptr<ConfigHandle<T>>& handle) {
        Add(ConfigInfo::TypeOf<T>(), handle);
    }
    /// The handles of the class that their readers still hold; none for a class that never had a handle.
    std::optional<Handles> TryGet(const ClassInfo& type);

private:
    void Add(const ClassInfo& type, std::weak_ptr<INotifyConfigChanged> handle);
    static Handles& GetAndCleanHandles(Handles& handles);

    std::map<const ClassInfo*, Handles> m_handleReferences;
};

/// Hands out the handles and tells them of new records.
class ConfigHandleSource {
public:
    template <class T>
    ConfigHandlePtr<T> GetHandle(std::shared_ptr<const T> config) {
        auto handle = std::make_shared<ConfigHandle<T>>(std::move(config));
        m_handleStore.Add(handle);
        return handle;
    }

    /// Gives one new record to every live handle of the class, newest handle first. No record is read for a class
    /// that never had a handle.
    void NotifyConfigChanged(const ClassInfo& type, const std::function<std::shared_ptr<const ConfigRecord>()>& read);

private:
    WeakHandleStore m_handleStore;
};

} // namespace Dasko::Sdk::Configuration
