#pragma once

#include <memory>

#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk {

class FilteredLogStream;
namespace Configuration {
class IConfigService;
}

/// Its loggers share one stream, which filters messages as LoggerConfig says and delivers them to every registered
/// log output off the caller's thread.
class StreamLoggerFactory final : public ILoggerFactory {
public:
    explicit StreamLoggerFactory(Configuration::IConfigService& configService);

    std::shared_ptr<ILogger> Create(const std::string& category) override;

    /// Starts delivery. What was logged before is kept until then.
    void Initialize();
    /// Returns when everything logged so far has reached the outputs.
    void Flush();
    /// Ends the workers without losing a message; the loggers go on working, on their callers' threads.
    void Shutdown();

private:
    std::shared_ptr<FilteredLogStream> m_filteredLogStream;
};

} // namespace Dasko::Sdk
