#include "remote_config/sdk_configuration/foundation/file_system.h"

#include <algorithm>
#include <fnmatch.h>
#include <fstream>

#include <fmt/format.h>

#include "engine/assets/asset.h"
#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "engine/platform/files.h"
#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/foundation/android_bridge.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

FileOperationError KindOf(const std::exception& cause) {
    int reason = 0;
    if (const auto* fileError = dynamic_cast<const FileError*>(&cause))
        reason = fileError->Reason();
    else if (const auto* systemError = dynamic_cast<const std::system_error*>(&cause))
        reason = systemError->code().value();

    switch (reason) {
    case EACCES:
    case EPERM:
    case EBUSY:
        return FileOperationError::SharingViolation;
    case ENOENT:
        return FileOperationError::FileNotFound;
    case ENOSPC:
    case EDQUOT:
        return FileOperationError::NoDiskSpace;
    default:
        return FileOperationError::Other;
    }
}

/// Runs an operation on a file, and turns whatever it throws into the one type that callers handle.
template <class Operation>
auto OnFile(const fs::path& path, Operation operation) {
    try {
        return operation();
    } catch (const std::exception& cause) {
        std::throw_with_nested(FileOperationException(path, cause));
    }
}

void RefuseShippedFiles(TargetDirectory directory) {
    if (directory == TargetDirectory::StreamingAssets)
        throw std::logic_error("Cannot write to StreamingAssets directory outside of Editor!");
}

std::vector<std::string> LinesOf(std::string_view text) {
    auto lines = Strings::Split(Strings::Replace(Strings::Replace(text, "\r\n", "\n"), "\r", "\n"), '\n');
    if (lines.back().empty())
        lines.pop_back();
    return lines;
}

std::unique_ptr<IAndroidBridge> NewBridge() {
    return IAndroidRuntime::Default().NewObject(IAndroidBridge::kClassName);
}

bool ShippedFileExists(const fs::path& path) {
    const AndroidThreadScope scope;
    return NewBridge()->fileInStreamingAssetsExist(path);
}

std::optional<std::string> ReadShippedFile(const fs::path& path) {
    const AndroidThreadScope scope;
    const std::unique_ptr<IAndroidBridge> bridge = NewBridge();
    const std::unique_ptr<IStreamingAssetsReader> reader = bridge->openStreamingAssetsFileForRead(path);
    if (!reader)
        return std::nullopt;
    std::string text;
    while (const std::optional<std::string> line = reader->readLine())
        text += *line + "\n";
    reader->close();
    return text;
}

class FileWritingStream final : public IFileWriterStream {
public:
    FileWritingStream(const fs::path& path, std::ios::openmode openMode) : m_file(path, openMode | std::ios::binary) {
        if (!m_file)
            throw std::system_error(errno, std::generic_category());
    }

    std::ostream& Writer() override { return m_file; }

private:
    std::ofstream m_file;
};

} // namespace

fs::path ToPath(TargetDirectory directory, const fs::path& relativePath) {
    switch (directory) {
    case TargetDirectory::Cache:
        return Files::DataFolder() / "cache" / "Dasko" / relativePath;
    case TargetDirectory::Persistent:
        return Files::DataFolder() / "Dasko" / relativePath;
    case TargetDirectory::StreamingAssets: {
        const fs::path asset = "streaming" / relativePath;
        return Assets::Locate(asset.string()).value_or(Engine::Get().Options().assetFolders.back() / asset);
    }
    case TargetDirectory::None:
        break;
    }
    return relativePath;
}

FileOperationException::FileOperationException(const fs::path& filePath, const std::exception& cause)
    : std::runtime_error(fmt::format("File operation at {0} failed. Error: {1}. Reason: {2}", filePath.string(),
                                     EnumName(KindOf(cause)), FullNameOf(typeid(cause)))),
      FilePath(filePath), Error(KindOf(cause)) {}

IFileSystem& IFileSystem::Default() {
    static DefaultFileSystem fileSystem;
    return fileSystem;
}

std::vector<std::string> IFileSystem::ReadTextFileLines(const Path& relativeFilePath, TargetDirectory directory) {
    std::vector<std::string> lines = LinesOf(ReadTextFile(relativeFilePath, directory));
    if (directory == TargetDirectory::StreamingAssets)
        std::erase(lines, "");
    return lines;
}

Task<std::string> IFileSystem::ReadTextFileAsync(Path relativeFilePath, TargetDirectory directory) {
    if (directory == TargetDirectory::StreamingAssets)
        co_return ReadTextFile(relativeFilePath, directory);
    co_return co_await RunOnWorker([=, this] { return ReadTextFile(relativeFilePath, directory); });
}

Task<std::optional<std::string>> IFileSystem::TryReadTextFileAsync(Path relativeFilePath, TargetDirectory directory) {
    if (!FileExists(relativeFilePath, directory))
        co_return std::nullopt;
    try {
        co_return co_await ReadTextFileAsync(relativeFilePath, directory);
    } catch (const FileOperationException&) {
        co_return std::nullopt;
    }
}

Task<> IFileSystem::WriteTextFileAsync(Path relativeFilePath, TargetDirectory directory, std::string contents) {
    return RunOnWorker(
        [=, this, contents = std::move(contents)] { WriteTextFile(relativeFilePath, directory, contents); });
}

DefaultFileSystem::DefaultFileSystem() : m_logger(LoggerFactory::Create(typeid(DefaultFileSystem))) {}

DefaultFileSystem::DefaultFileSystem(std::shared_ptr<ILogger> logger) : m_logger(std::move(logger)) {}

bool DefaultFileSystem::FileExists(const Path& relativeFilePath, TargetDirectory directory) {
    const Path path = ToPath(directory, relativeFilePath);
    if (directory == TargetDirectory::StreamingAssets)
        return ShippedFileExists(path);
    std::error_code unreadable;
    return fs::is_regular_file(path, unreadable);
}

std::vector<fs::path> DefaultFileSystem::EnumerateFiles(const Path& relativePath, TargetDirectory directory,
                                                        const FileSearchOptions& options) {
    const Path folder = ToPath(directory, relativePath);
    return OnFile(folder, [&] {
        std::vector<Path> files;
        if (!fs::is_directory(folder))
            return files;
        for (fs::recursive_directory_iterator entry(folder), end; entry != end; ++entry) {
            if (!options.IncludeSubdirectories)
                entry.disable_recursion_pending();
            if (entry->is_regular_file() && fnmatch(options.Pattern.c_str(), entry->path().filename().c_str(), 0) == 0)
                files.push_back(entry->path());
        }
        std::ranges::sort(files);
        return files;
    });
}

void DefaultFileSystem::DeleteFile(const Path& relativeFilePath, TargetDirectory directory) {
    const Path path = ToPath(directory, relativeFilePath);
    OnFile(path, [&] {
        RefuseShippedFiles(directory);
        Files::Remove(path);
    });
}

std::unique_ptr<IFileWriterStream> DefaultFileSystem::OpenWritingStream(const Path& absoluteFilePath,
                                                                        std::ios::openmode openMode) {
    return OnFile(absoluteFilePath, [&] {
        fs::create_directories(absoluteFilePath.parent_path());
        return std::make_unique<FileWritingStream>(absoluteFilePath, openMode);
    });
}

std::string DefaultFileSystem::ReadTextFile(const Path& relativeFilePath, TargetDirectory directory) {
    const Path path = ToPath(directory, relativeFilePath);
    m_logger->LogTrace("Reading text file from " + path.string() + ".");
    return OnFile(path, [&] {
        std::optional<std::string> text =
            directory == TargetDirectory::StreamingAssets ? ReadShippedFile(path) : Files::Read(path);
        if (!text)
            throw std::system_error(ENOENT, std::generic_category());
        if (text->starts_with(kByteOrderMark))
            text->erase(0, kByteOrderMark.size());
        return std::move(*text);
    });
}

void DefaultFileSystem::WriteTextFile(const Path& relativeFilePath, TargetDirectory directory,
                                      const std::string& contents) {
    const Path path = ToPath(directory, relativeFilePath);
    m_logger->LogTrace("Writing text file to " + path.string() + ".");
    OnFile(path, [&] {
        RefuseShippedFiles(directory);
        Files::Write(path, contents);
    });
}

} // namespace Dasko::Sdk
