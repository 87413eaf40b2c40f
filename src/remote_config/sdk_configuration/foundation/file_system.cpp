#include "remote_config/sdk_configuration/foundation/file_system.h"

#include <algorithm>
#include <fnmatch.h>
#include <fstream>

#include <fmt/format.h>

#include "engine/assets/asset.h"
#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "engine/platform/files.h"
#include "remote_config/sdk_configuration/foundation/android_bridge.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk {
namespace {

namespace fs = std::filesystem;

using namespace std::string_view_literals;

void AppendUtf8(std::string& text, char32_t code) {
    constexpr char32_t kLeadBits[] = {0x00, 0xC0, 0xE0, 0xF0};
    int following = (code >= 0x80) + (code >= 0x800) + (code >= 0x10000);
    text += static_cast<char>(kLeadBits[following] | code >> 6 * following);
    while (following-- > 0)
        text += static_cast<char>(0x80 | (code >> 6 * following & 0x3F));
}

/// From UTF-16 or UTF-32, whose units have `width` bytes. What is not a character becomes U+FFFD.
std::string DecodeWide(std::string_view bytes, size_t width, bool isBigEndian) {
    const auto unitAt = [&](size_t at) {
        char32_t unit = 0;
        for (size_t i = 0; i < width && at + width <= bytes.size(); ++i)
            unit = unit << 8 | static_cast<unsigned char>(bytes[at + (isBigEndian ? i : width - 1 - i)]);
        return unit;
    };
    const auto isHigh = [](char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; };
    const auto isLow = [](char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; };
    std::string text;
    for (size_t at = 0; at + width <= bytes.size(); at += width) {
        char32_t code = unitAt(at);
        if (const char32_t next = unitAt(at + width); width == 2 && isHigh(code) && isLow(next)) {
            code = 0x10000 + ((code - 0xD800) << 10) + (next - 0xDC00);
            at += width;
        }
        AppendUtf8(text, isHigh(code) || isLow(code) || code > 0x10FFFF ? U'\uFFFD' : code);
    }
    return text;
}

/// A file is UTF-8 unless its byte-order mark says otherwise. A mark is as long as its encoding's unit, but for
/// UTF-8's.
std::string Decode(std::string bytes) {
    for (const auto mark : {"\xFF\xFE\0\0"sv, "\0\0\xFE\xFF"sv, "\xFF\xFE"sv, "\xFE\xFF"sv}) {
        if (bytes.starts_with(mark))
            return DecodeWide(std::string_view(bytes).substr(mark.size()), mark.size(), mark.back() == '\xFF');
    }
    if (constexpr auto kUtf8Mark = "\xEF\xBB\xBF"sv; bytes.starts_with(kUtf8Mark))
        bytes.erase(0, kUtf8Mark.size());
    return bytes;
}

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
        return ApplicationInfo::TemporaryCachePath() / "Dasko" / relativePath;
    case TargetDirectory::Persistent:
        return ApplicationInfo::PersistentDataPath() / "Dasko" / relativePath;
    case TargetDirectory::StreamingAssets: {
        const fs::path asset = "streaming" / relativePath;
        return Assets::Locate(asset.string()).value_or(ApplicationInfo::StreamingAssetsPath() / relativePath);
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

Task<> IFileSystem::WriteTextFileAsync(Path relativeFilePath, TargetDirectory directory, std::string contents,
                                       bool useTwoStepSave) {
    return RunOnWorker([=, this, contents = std::move(contents)] {
        WriteTextFile(relativeFilePath, directory, contents, useTwoStepSave);
    });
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
        return Decode(std::move(*text));
    });
}

void DefaultFileSystem::WriteTextFile(const Path& relativeFilePath, TargetDirectory directory,
                                      const std::string& contents, bool /*useTwoStepSave*/) {
    const Path path = ToPath(directory, relativeFilePath);
    m_logger->LogTrace("Writing text file to " + path.string() + ".");
    OnFile(path, [&] {
        RefuseShippedFiles(directory);
        Files::Write(path, contents);
    });
}

} // namespace Dasko::Sdk
