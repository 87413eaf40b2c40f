#pragma once

#include <deque>
#include <mutex>
#include <span>

#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "services/analytics/pipeline/event_record.h"

namespace Dasko::Sdk {

/// One file of stored records, a line each. Every push is flushed.
class EventStorageFileWriter {
public:
    const std::filesystem::path AbsoluteFilePath;

    /// Throws FileOperationException.
    EventStorageFileWriter(IFileSystem& fileSystem, std::filesystem::path path, size_t storageFileSize,
                           std::shared_ptr<ILogger> logger);

    bool IsOpen() const { return m_stream != nullptr; }
    size_t SpaceLeft() const { return m_storageFileSize - std::min(m_counter, m_storageFileSize); }
    bool IsFull() const { return SpaceLeft() == 0; }

    /// Each answers whether all was written, and logs what was not.
    bool Push(const RuntimeAnalyticsEvent& record);
    bool PushSync(std::span<const RuntimeAnalyticsEvent> records);
    void Close();

private:
    void WriteLine(const RuntimeAnalyticsEvent& record);
    /// Throws, and closes the file, when it has failed: a line may have been cut, and the next would be lost with it.
    void Flush();

    size_t m_storageFileSize;
    std::shared_ptr<ILogger> m_logger;
    std::unique_ptr<IFileWriterStream> m_stream;
    size_t m_counter = 0;
};

/// The files that keep records until the collector can be reached. Its failures are logged, never thrown. Hold it in a
/// shared pointer. The operations that give a task start on the main thread and work on another; the rest are for any.
class EventStorage : public std::enable_shared_from_this<EventStorage> {
public:
    using Path = std::filesystem::path;
    using Records = std::vector<RuntimeAnalyticsEvent>;

    const size_t StorageFileSize; ///< Records to a file.

    EventStorage(IFileSystem& fileSystem, Path storageDirectory, size_t storageFileSize);

    Task<> Write(RuntimeAnalyticsEvent record);
    Task<> WriteMany(Records records);
    /// For a pause or the quit: the records are on disk when it returns.
    void WriteManySync(const Records& records);
    /// Blocks; false when a record was lost.
    bool Store(std::span<const RuntimeAnalyticsEvent> records);

    /// A file to which nothing more will be written. Blocks.
    std::optional<Path> GetStorageFilePathForReading();
    std::vector<Path> CurrentStorageFiles() const;
    bool IsEmpty() const { return CurrentStorageFiles().empty(); }
    void Close();

private:
    bool StoreLocked(std::span<const RuntimeAnalyticsEvent> records);
    /// False when there is no writer with space.
    bool RefreshWriter();
    void CloseWriter();

    std::unique_ptr<EventStorageFileWriter> m_currentFileWriter;
    std::mutex m_writeSemaphore;
    IFileSystem& m_fileSystem;
    Path m_storageDirectory;
    std::shared_ptr<ILogger> m_logger;
};

/// Hands the stored records back, file by file. A file stays until each of its records has been consumed or written
/// back, so a kill can make one arrive twice, but loses none. Hold it in a shared pointer.
class EventStorageFileReader : public std::enable_shared_from_this<EventStorageFileReader> {
public:
    /// Answers false to leave the record in storage, which ends the sequence.
    using Consumer = std::function<Task<bool>(RuntimeAnalyticsEvent)>;

    EventStorageFileReader(IFileSystem& fileSystem, std::shared_ptr<EventStorage> eventStorage);

    /// Calls the consumer on the main thread, one record at a time, and disposes the reader at the end.
    Task<> ConsumeEvents(Consumer consumer);
    /// Writes back what has not been consumed, the record in the consumer's hands included. Blocks.
    void Dispose();

private:
    std::optional<RuntimeAnalyticsEvent> Front();
    void PopFront();
    void ReadNextFile();
    bool DeleteFile();

    IFileSystem& m_fs;
    std::shared_ptr<EventStorage> m_eventStorage;
    std::mutex m_mutex; ///< The quit disposes the reader whatever a worker is doing with it.
    std::optional<EventStorage::Path> m_file;
    std::deque<RuntimeAnalyticsEvent> m_analyticsEventBuffer;
    bool m_hasConsumedFromFile = false;
    bool m_isDisposed = false;
};

} // namespace Dasko::Sdk
