/*
 * Keeps the answer as JSON text in one file, under one lock for reads and writes. Load looks for
 * the file on the caller's thread and leaves reading and parsing to a worker, while Save works on
 * the thread that calls it.
 */
#include "remote_config/polytrial/polytrial_response_cache.h"

#include <mutex>

#include <fmt/format.h>

#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace DaskoGames::Vireo {
namespace {

using Dasko::Sdk::FileOperationException;
using Dasko::Sdk::NameOf;
using Dasko::Sdk::TargetDirectory;

constexpr const char* kCacheFilePath = "poly-trial/remote-config-cache.json";

// Shared by all instances, since they use the same path and Load hands its worker a copy of the
// cache. A mutex member would also make that copy impossible.
std::mutex s_fileLock;

} // namespace

PolytrialResponseCache::PolytrialResponseCache(Dasko::Sdk::IFileSystem& fileSystem,
                                               std::shared_ptr<Dasko::Sdk::ILogger> logger)
    : m_fileSystem(fileSystem), m_logger(std::move(logger)) {}

Task<std::optional<PolytrialResponseData>> PolytrialResponseCache::Load() const {
    if (!m_fileSystem.FileExists(kCacheFilePath, TargetDirectory::Persistent))
        co_return std::nullopt;
    // The copy keeps the logger alive for the worker, but the file system is held by reference and
    // must outlive the read.
    co_return co_await RunOnWorker([cache = *this] { return cache.Read(); });
}

std::optional<PolytrialResponseData> PolytrialResponseCache::Read() const {
    const std::lock_guard lock(s_fileLock);
    try {
        return PolytrialResponseData::Parse(m_fileSystem.ReadTextFile(kCacheFilePath, TargetDirectory::Persistent));
    } catch (const FileOperationException& error) {
        // The file can vanish between the check in Load and this read. That is an ordinary missing
        // cache, so it is not logged.
        if (error.Error != Dasko::Sdk::FileOperationError::FileNotFound)
            m_logger->LogError(fmt::format("Failed to read PolytrialConfig  cache. {}", error.what()));
    } catch (const std::exception& error) {
        m_logger->LogError(
            fmt::format("Failed to deserialize PolytrialConfig cache. {} {}", NameOf(typeid(error)), error.what()));
    }
    return std::nullopt;
}

void PolytrialResponseCache::Save(const PolytrialResponseData& data) const {
    const std::lock_guard lock(s_fileLock);
    try {
        // The text is built before the write starts, so a failure to serialize leaves the existing
        // file as it was.
        m_fileSystem.WriteTextFile(kCacheFilePath, TargetDirectory::Persistent, data.ToJson());
    } catch (const FileOperationException& error) {
        m_logger->LogError(fmt::format("Failed to save PolytrialConfig to cache. {}", error.what()));
    } catch (const std::exception& error) {
        m_logger->LogError(
            fmt::format("Failed to serialize PolytrialConfig. {} {}", NameOf(typeid(error)), error.what()));
    }
}

} // namespace DaskoGames::Vireo
