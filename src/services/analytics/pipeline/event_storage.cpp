#include "services/analytics/pipeline/event_storage.h"

#include <fmt/format.h>

#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk {
namespace {

std::string Describe(const std::exception& failure) {
    return FullNameOf(typeid(failure)) + " " + failure.what();
}

void LogReadFailure() {
    LoggerFactory::Create(typeid(EventStorageFileReader))->LogError(std::current_exception());
}

} // namespace

EventStorageFileWriter::EventStorageFileWriter(IFileSystem& fileSystem, std::filesystem::path path,
                                               size_t storageFileSize, std::shared_ptr<ILogger> logger)
    : AbsoluteFilePath(std::move(path)), m_storageFileSize(storageFileSize), m_logger(std::move(logger)),
      m_stream(fileSystem.OpenWritingStream(AbsoluteFilePath, std::ios::app)) {}

void EventStorageFileWriter::WriteLine(const RuntimeAnalyticsEvent& record) {
    const std::optional<std::string> line = DaskoAnalyticsJsonSerializer::SerializeForStorage(record);
    if (!line)
        throw std::runtime_error("The event could not be serialized");
    m_stream->Writer() << *line << '\n';
    ++m_counter;
}

void EventStorageFileWriter::Flush() {
    if (m_stream->Writer().flush())
        return;
    const int reason = errno;
    m_stream = nullptr;
    throw std::system_error(reason, std::generic_category());
}

bool EventStorageFileWriter::Push(const RuntimeAnalyticsEvent& record) {
    if (!IsOpen()) {
        m_logger->LogError("Failed events storage is closed. 1 event will be lost!");
        return false;
    }
    try {
        WriteLine(record);
        Flush();
        return true;
    } catch (const std::exception& failure) {
        m_logger->LogError("Exception while writing event to disk. " + Describe(failure));
        return false;
    }
}

bool EventStorageFileWriter::PushSync(std::span<const RuntimeAnalyticsEvent> records) {
    if (!IsOpen()) {
        m_logger->LogError(fmt::format("Failed events storage is closed. {0} events will be lost!", records.size()));
        return false;
    }
    const size_t before = m_counter;
    for (const RuntimeAnalyticsEvent& record : records) {
        try {
            WriteLine(record);
        } catch (const std::exception& failure) {
            m_logger->LogError(
                fmt::format("Cannot write event {0} to disk. {1}", record.ToString(), Describe(failure)));
        }
    }
    try {
        Flush();
        return m_counter - before == records.size();
    } catch (const std::exception& failure) {
        m_logger->LogError("Error while writing events to disk. " + Describe(failure));
        return false;
    }
}

void EventStorageFileWriter::Close() {
    try {
        if (IsOpen())
            Flush();
    } catch (const std::exception& failure) {
        m_logger->LogError("Cannot close storage slot " + AbsoluteFilePath.filename().string() + ". " +
                           Describe(failure));
    }
    m_stream = nullptr;
}

EventStorage::EventStorage(IFileSystem& fileSystem, Path storageDirectory, size_t storageFileSize)
    : StorageFileSize(storageFileSize), m_fileSystem(fileSystem), m_storageDirectory(std::move(storageDirectory)),
      m_logger(LoggerFactory::Create(typeid(EventStorage))) {}

Task<> EventStorage::Write(RuntimeAnalyticsEvent record) {
    return RunOnWorker([self = shared_from_this(), record = std::move(record)] {
        const std::lock_guard lock(self->m_writeSemaphore);
        if (self->RefreshWriter())
            self->m_currentFileWriter->Push(record);
    });
}

Task<> EventStorage::WriteMany(Records records) {
    return RunOnWorker([self = shared_from_this(), records = std::move(records)] { self->Store(records); });
}

void EventStorage::WriteManySync(const Records& records) {
    if (records.empty())
        return;
    std::unique_lock lock(m_writeSemaphore, std::try_to_lock);
    if (!lock) {
        m_logger->LogError(
            fmt::format("Semaphore is busy, if the session terminates {0} events will be lost.", records.size()));
        lock.lock();
    }
    StoreLocked(records);
}

bool EventStorage::Store(std::span<const RuntimeAnalyticsEvent> records) {
    const std::lock_guard lock(m_writeSemaphore);
    return StoreLocked(records);
}

bool EventStorage::StoreLocked(std::span<const RuntimeAnalyticsEvent> records) {
    bool storedAll = true;
    while (!records.empty()) {
        if (!RefreshWriter()) {
            m_logger->LogError(fmt::format(
                "File writer failed to open, if the session terminates {0} events will be lost.", records.size()));
            return false;
        }
        const size_t count = std::min(m_currentFileWriter->SpaceLeft(), records.size());
        storedAll &= m_currentFileWriter->PushSync(records.first(count));
        records = records.subspan(count);
    }
    return storedAll;
}

bool EventStorage::RefreshWriter() {
    if (m_currentFileWriter && m_currentFileWriter->IsOpen() && !m_currentFileWriter->IsFull())
        return true;
    CloseWriter();
    try {
        Path path;
        for (int number = 1; path.empty() || m_fileSystem.FileExists(path); ++number)
            path = m_storageDirectory / fmt::format("events_{0}.json", number);
        m_currentFileWriter = std::make_unique<EventStorageFileWriter>(m_fileSystem, path, StorageFileSize, m_logger);
    } catch (const std::exception& failure) {
        m_logger->LogError("Failed to open file writer. Reason: " + Describe(failure));
    }
    return m_currentFileWriter != nullptr;
}

void EventStorage::CloseWriter() {
    if (m_currentFileWriter)
        m_currentFileWriter->Close();
    m_currentFileWriter.reset();
}

void EventStorage::Close() {
    const std::lock_guard lock(m_writeSemaphore);
    CloseWriter();
}

std::vector<EventStorage::Path> EventStorage::CurrentStorageFiles() const {
    try {
        return m_fileSystem.EnumerateFiles(m_storageDirectory, TargetDirectory::None, {.Pattern = "*.json"});
    } catch (const FileOperationException&) {
        m_logger->LogError(std::current_exception());
        return {};
    }
}

std::optional<EventStorage::Path> EventStorage::GetStorageFilePathForReading() {
    const std::vector<Path> files = CurrentStorageFiles();
    if (files.empty())
        return std::nullopt;
    const std::lock_guard lock(m_writeSemaphore);
    if (m_currentFileWriter && m_currentFileWriter->AbsoluteFilePath == files[0]) {
        if (files.size() > 1)
            return files[1];
        CloseWriter();
    }
    return files[0];
}

EventStorageFileReader::EventStorageFileReader(IFileSystem& fileSystem, std::shared_ptr<EventStorage> eventStorage)
    : m_fs(fileSystem), m_eventStorage(std::move(eventStorage)) {}

Task<> EventStorageFileReader::ConsumeEvents(Consumer consumer) {
    const auto self = shared_from_this();
    const auto front = [self] { return self->Front(); };
    const auto dispose = [self] { self->Dispose(); };
    while (true) {
        const std::optional<RuntimeAnalyticsEvent> record = co_await RunOnWorker(front);
        if (!record || !co_await consumer(*record))
            break;
        PopFront();
    }
    co_await RunOnWorker(dispose);
}

std::optional<RuntimeAnalyticsEvent> EventStorageFileReader::Front() {
    const std::lock_guard lock(m_mutex);
    // A file that will not go would be read for ever.
    if (!m_isDisposed && m_analyticsEventBuffer.empty() && DeleteFile())
        ReadNextFile();
    return m_analyticsEventBuffer.empty() ? std::nullopt : std::optional(m_analyticsEventBuffer.front());
}

void EventStorageFileReader::PopFront() {
    const std::lock_guard lock(m_mutex);
    if (!m_analyticsEventBuffer.empty())
        m_analyticsEventBuffer.pop_front();
    m_hasConsumedFromFile = true;
}

void EventStorageFileReader::ReadNextFile() {
    const auto path = m_eventStorage->GetStorageFilePathForReading();
    if (!path)
        return;
    try {
        // Each damaged line logs an error, and a file of ours cannot have more of them than this.
        size_t damagedLinesLeft = m_eventStorage->StorageFileSize;
        for (const std::string& line : m_fs.ReadTextFileLines(*path)) {
            if (auto record = DaskoAnalyticsJsonSerializer::Deserialize(line))
                m_analyticsEventBuffer.push_back(std::move(*record));
            else if (--damagedLinesLeft == 0)
                break;
        }
        m_file = path;
        m_hasConsumedFromFile = false;
    } catch (const FileOperationException&) {
        LogReadFailure();
    }
}

bool EventStorageFileReader::DeleteFile() {
    try {
        if (const auto file = std::exchange(m_file, std::nullopt))
            m_fs.DeleteFile(*file);
        return true;
    } catch (const FileOperationException&) {
        LogReadFailure();
        return false;
    }
}

void EventStorageFileReader::Dispose() {
    const std::lock_guard lock(m_mutex);
    if (std::exchange(m_isDisposed, true))
        return;
    const EventStorage::Records rest(m_analyticsEventBuffer.begin(), m_analyticsEventBuffer.end());
    m_analyticsEventBuffer.clear();
    // A file from which nothing was taken is as good as written back.
    if (rest.empty() || (m_hasConsumedFromFile && m_eventStorage->Store(rest)))
        DeleteFile();
}

} // namespace Dasko::Sdk
