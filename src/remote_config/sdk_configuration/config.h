#pragma once

#include <memory>
#include <stdexcept>

#include "engine/async/task.h"
#include "remote_config/sdk_configuration/config_handle.h"

namespace Dasko::Sdk::Configuration {

class ConfigNotInitializedException : public std::logic_error {
public:
    ConfigNotInitializedException()
        : std::logic_error(
              "Configuration has not been initialized. Call 'Config.Initialize' before accessing Config.") {}
};

/// Hands out the records of the catalog.
class IConfigService {
public:
    virtual ~IConfigService() = default;

    virtual bool IsInitialized() const = 0;
    virtual Task<> Initialize() = 0;
    virtual void Deinitialize() = 0;
    /// Applies the sources' patches, if any of them is new. A request made during an update is dropped.
    virtual void RequestCatalogUpdate() = 0;

    /// A fresh record; it has its defaults where the catalog is silent.
    template <class T>
    std::shared_ptr<T> GetConfig() {
        return std::static_pointer_cast<T>(ReadConfig(ConfigInfo::TypeOf<T>()));
    }
    template <class T>
    ConfigHandlePtr<T> GetHandle() {
        return HandleSource().GetHandle<T>(GetConfig<T>());
    }

private:
    virtual std::shared_ptr<ConfigRecord> ReadConfig(const ClassInfo& type) = 0;
    virtual ConfigHandleSource& HandleSource() = 0;
};

/// The SDK's typed settings: the shipped catalog, as the registered patch sources have changed it. Main thread only.
///
///     m_handle = Config::GetHandle<LoggerConfig>();
///     if (m_handle->Config()->PrefixLogMessageWithItsCategory) ...
class Config {
public:
    static inline Event<> Initialized;

    static Task<> Initialize();
    static void Deinitialize();
    static bool IsInitialized();

    /// Null before Initialize and after Deinitialize.
    static const std::shared_ptr<IConfigService>& Service();
    static void SetService(std::shared_ptr<IConfigService> service);

    template <class T>
    static ConfigHandlePtr<T> GetHandle() {
        if (!Service())
            throw ConfigNotInitializedException();
        return Service()->GetHandle<T>();
    }

    /// Does nothing before the configuration is initialized.
    static void RequestCatalogUpdate();
};

} // namespace Dasko::Sdk::Configuration
