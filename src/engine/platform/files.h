#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

/// A file could not be read or written. The message names the path and the reason.
class FileError : public std::runtime_error {
public:
    explicit FileError(const std::string& message, int reason = 0) : std::runtime_error(message), m_reason(reason) {}

    /// The system's error number; 0 when there is none.
    int Reason() const { return m_reason; }

private:
    int m_reason;
};

/// The player's data folder, and whole-file reads and writes that survive a crash. Safe to use from any thread.
class Files {
public:
    /// The folders below the player's data that hold saves.
    static constexpr std::array kSaveFolders = {"saves", "preferences"};

    /// Where the player's data lives. Until one is set this is a fresh temporary folder, removed at exit, so that
    /// tests and tools never touch a real save.
    static std::filesystem::path DataFolder();
    /// Creates the folder if need be, and keeps other processes out of it until this one ends. Throws FileError when it
    /// or a folder in it cannot be written to, or when another copy of the game is using it.
    static void SetDataFolder(const std::filesystem::path& folder);
    /// The platform's per-user folder for this game.
    static std::filesystem::path UserDataFolder();

    /// Where the running program lies; its assets are beside it.
    static std::filesystem::path ProgramFolder();

    /// Nothing when the file does not exist; throws FileError when it exists and cannot be read.
    static std::optional<std::string> Read(const std::filesystem::path& path);
    /// Writes a temporary file, syncs it and renames it over the target, creating folders on the way. Whatever
    /// happens, the target holds its old bytes or the new ones. Throws FileError.
    static void Write(const std::filesystem::path& path, std::string_view bytes);
    /// Has a worker do that, so that a slow disk holds up no frame. Files are written in the order of the calls, and
    /// the functions around this one wait for what is on its way to their file. A failure is logged, and then reported
    /// on the worker.
    static void WriteSoon(const std::filesystem::path& path, std::string bytes, std::function<void()> onFailure = {});
    /// Returns once the worker has nothing left to write.
    static void AwaitWrites();
    /// A file that does not exist is not an error. Throws FileError.
    static void Remove(const std::filesystem::path& path);
    /// Needs not to read the file. Throws FileError.
    static void Rename(const std::filesystem::path& from, const std::filesystem::path& to);

    /// Turns any text into a single file name without dots or separators, and back.
    static std::string EscapeKey(std::string_view key);
    static std::optional<std::string> UnescapeKey(std::string_view name);
};
