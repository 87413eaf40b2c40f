#pragma once

#include <filesystem>
#include <ios>
#include <memory>
#include <optional>
#include <ostream>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/async/task.h"

namespace Dasko::Sdk {

class ILogger;

enum class TargetDirectory {
    None,            ///< Paths are used as they are.
    Cache,           ///< "cache/Dasko" in the player's data folder.
    Persistent,      ///< "Dasko" in the player's data folder.
    StreamingAssets, ///< "streaming" among the assets; read only.
};

std::filesystem::path ToPath(TargetDirectory directory, const std::filesystem::path& relativePath);

enum class FileOperationError { Other, NoDiskSpace, SharingViolation, FileNotFound };

/// Every failure of the file system. It is thrown around the failure that caused it.
class FileOperationException : public std::runtime_error {
public:
    FileOperationException(const std::filesystem::path& filePath, const std::exception& cause);

    std::filesystem::path FilePath;
    FileOperationError Error;
};

struct FileSearchOptions {
    std::string Pattern = "*"; ///< Of the file's name, with "*" and "?".
    bool IncludeSubdirectories = false;
};

/// A file that is open for writing until this is destroyed.
class IFileWriterStream {
public:
    virtual ~IFileWriterStream() = default;
    virtual std::ostream& Writer() = 0;
};

/// The SDK's text files. The plain operations work on any thread; those that give a task start on the main thread.
class IFileSystem {
public:
    using Path = std::filesystem::path;

    virtual ~IFileSystem() = default;
    static IFileSystem& Default();

    virtual bool FileExists(const Path& relativeFilePath, TargetDirectory directory = {}) = 0;
    /// Full paths, sorted; none when the folder does not exist.
    virtual std::vector<Path> EnumerateFiles(const Path& relativePath, TargetDirectory directory,
                                             const FileSearchOptions& options) = 0;
    virtual void DeleteFile(const Path& relativeFilePath, TargetDirectory directory = {}) = 0;
    /// `openMode` is std::ios::app or std::ios::trunc.
    virtual std::unique_ptr<IFileWriterStream> OpenWritingStream(const Path& absoluteFilePath,
                                                                 std::ios::openmode openMode) = 0;
    /// Every line of a shipped file ends in "\n", the last one too.
    virtual std::string ReadTextFile(const Path& relativeFilePath, TargetDirectory directory) = 0;
    /// Renames a temporary file over the target, also without `useTwoStepSave`: a direct write would leave half a file
    /// when the game is killed.
    virtual void WriteTextFile(const Path& relativeFilePath, TargetDirectory directory, const std::string& contents,
                               bool useTwoStepSave = false) = 0;

    /// The empty lines of a shipped file are left out.
    std::vector<std::string> ReadTextFileLines(const Path& relativeFilePath, TargetDirectory directory = {});
    Task<std::string> ReadTextFileAsync(Path relativeFilePath, TargetDirectory directory);
    /// None for a file that is missing or cannot be read.
    Task<std::optional<std::string>> TryReadTextFileAsync(Path relativeFilePath, TargetDirectory directory);
    Task<> WriteTextFileAsync(Path relativeFilePath, TargetDirectory directory, std::string contents,
                              bool useTwoStepSave = false);
};

class DefaultFileSystem final : public IFileSystem {
public:
    DefaultFileSystem();
    explicit DefaultFileSystem(std::shared_ptr<ILogger> logger);

    bool FileExists(const Path& relativeFilePath, TargetDirectory directory) override;
    std::vector<Path> EnumerateFiles(const Path& relativePath, TargetDirectory directory,
                                     const FileSearchOptions& options) override;
    void DeleteFile(const Path& relativeFilePath, TargetDirectory directory) override;
    std::unique_ptr<IFileWriterStream> OpenWritingStream(const Path& absoluteFilePath,
                                                         std::ios::openmode openMode) override;
    std::string ReadTextFile(const Path& relativeFilePath, TargetDirectory directory) override;
    void WriteTextFile(const Path& relativeFilePath, TargetDirectory directory, const std::string& contents,
                       bool useTwoStepSave) override;

private:
    std::shared_ptr<ILogger> m_logger;
};

} // namespace Dasko::Sdk
