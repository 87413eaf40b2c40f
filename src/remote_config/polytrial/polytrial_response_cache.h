#pragma once

#include <memory>
#include <optional>

#include "engine/async/task.h"
#include "remote_config/polytrial/polytrial_response_data.h"

namespace Dasko::Sdk {
class IFileSystem;
class ILogger;
} // namespace Dasko::Sdk

namespace DaskoGames::Vireo {

/// Keeps the server's last answer on the device. Neither operation fails: trouble is logged, and a file that cannot be
/// used counts as missing.
class PolytrialResponseCache {
public:
    PolytrialResponseCache(Dasko::Sdk::IFileSystem& fileSystem, std::shared_ptr<Dasko::Sdk::ILogger> logger);

    Task<std::optional<PolytrialResponseData>> Load() const;
    /// Blocks, so it belongs on a worker.
    void Save(const PolytrialResponseData& data) const;

private:
    std::optional<PolytrialResponseData> Read() const;

    Dasko::Sdk::IFileSystem& m_fileSystem;
    std::shared_ptr<Dasko::Sdk::ILogger> m_logger;
};

} // namespace DaskoGames::Vireo
