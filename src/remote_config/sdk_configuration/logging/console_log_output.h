#pragma once

#include <atomic>
#include <memory>
#include <string_view>

#include "remote_config/sdk_configuration/logging/log_output.h"

namespace Dasko::Sdk {

struct LoggerConfig;
namespace Configuration {
template <class T>
class IConfigHandle;
}

/// Writes one entry of the engine's log.
void WriteConsoleEntry(LogLevel level, std::string_view text, std::string_view context = {});

/// The log output that writes to the engine's log.
class ConsoleLogOutput final : public ILogOutput {
public:
    explicit ConsoleLogOutput(std::shared_ptr<Configuration::IConfigHandle<LoggerConfig>> configHandle);

    void Initialize() override {}
    void Push(const std::vector<LogMessage>& batch) override;

    static void Write(const LogMessage& message, bool prefixWithCategory);

private:
    void TakeLatestConfig();

    std::shared_ptr<Configuration::IConfigHandle<LoggerConfig>> m_configHandle;
    std::atomic<bool> m_prefixWithCategory = false; ///< The handle belongs to the main thread; Push does not.
};

} // namespace Dasko::Sdk
