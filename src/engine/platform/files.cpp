#include "engine/platform/files.h"

#include "engine/base/log.h"

#include <SDL_error.h>
#include <SDL_filesystem.h>
#include <array>
#include <cerrno>
#include <charconv>
#include <cstdlib>
#include <deque>
#include <fcntl.h>
#include <fmt/format.h>
#include <future>
#include <mutex>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

[[noreturn]] void Fail(std::string_view action, const fs::path& path, int error = errno) {
    throw FileError(fmt::format("Cannot {} {}: {}", action, path.string(), std::generic_category().message(error)),
                    error);
}

/// An open file descriptor, closed when it goes out of scope.
class Descriptor {
public:
    Descriptor() = default;
    Descriptor(const fs::path& path, int flags) : m_number(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    Descriptor(Descriptor&& other) noexcept : m_number(std::exchange(other.m_number, -1)) {}
    Descriptor& operator=(Descriptor&& other) noexcept {
        std::swap(m_number, other.m_number);
        return *this;
    }
    ~Descriptor() {
        if (IsOpen())
            close(m_number);
    }

    bool IsOpen() const { return m_number >= 0; }
    int Number() const { return m_number; }

private:
    int m_number = -1;
};

/// The data folder of a process that was given none.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string pattern = fs::temp_directory_path() / "holdfast-XXXXXX";
        if (!mkdtemp(pattern.data()))
            Fail("create", pattern);
        m_path = pattern;
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder() {
        // A forked child shares the folder with its parent, which still needs it.
        std::error_code ignored;
        if (getpid() == m_owner)
            fs::remove_all(m_path, ignored);
    }

    const fs::path& Path() const { return m_path; }

private:
    fs::path m_path;
    pid_t m_owner = getpid();
};

bool WriteAndSync(const fs::path& path, std::string_view bytes) {
    const Descriptor file(path, O_WRONLY | O_CREAT | O_TRUNC);
    if (!file.IsOpen())
        return false;
    while (!bytes.empty()) {
        const ssize_t written = write(file.Number(), bytes.data(), bytes.size());
        if (written >= 0)
            bytes.remove_prefix(size_t(written));
        else if (errno != EINTR)
            return false;
    }
    return fsync(file.Number()) == 0;
}

bool IsPlain(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
}

/// Permission bits say nothing of a full or read-only disk; only a write does.
void ProveWritable(const fs::path& folder) {
    const fs::path probe = folder / ".probe";
    if (!WriteAndSync(probe, "?"))
        Fail("write to the data folder", folder);
    unlink(probe.c_str());
}

/// The system lets go of the lock when the process ends, however it does. Where it knows no such locks there is none.
Descriptor Lock(const fs::path& folder) {
    // A game that has just been closed may still be saving.
    constexpr int kTries = 40;
    constexpr std::chrono::milliseconds kPause(50);
    Descriptor lock(folder, O_RDONLY | O_DIRECTORY);
    for (int tries = 1; flock(lock.Number(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++tries) {
        if (tries == kTries)
            throw FileError(fmt::format("Another copy of the game is using {}", folder.string()), EWOULDBLOCK);
        std::this_thread::sleep_for(kPause);
    }
    return lock;
}

constexpr std::string_view kEmptyKey = "%";

std::mutex s_folderMutex; ///< Guards the data folder and its lock.
fs::path s_dataFolder;
Descriptor s_dataFolderLock;

void ReplaceFile(const fs::path& path, std::string_view bytes) {
    // The temporary name is fixed, so that what a crash leaves is replaced by the next write; writers take turns at it.
    static std::mutex turn;
    const std::lock_guard lock(turn);
    const fs::path folder = fs::absolute(path).parent_path();
    std::error_code error;
    fs::create_directories(folder, error);
    if (error)
        Fail("write", path, error.value());

    const fs::path temporary = path.string() + ".tmp";
    if (!WriteAndSync(temporary, bytes) || rename(temporary.c_str(), path.c_str()) != 0) {
        const int reason = errno;
        unlink(temporary.c_str());
        Fail("write", path, reason);
    }
    // The rename outlives a power cut only once the folder is synced too.
    if (const Descriptor entry(folder, O_RDONLY | O_DIRECTORY); entry.IsOpen())
        fsync(entry.Number());
}

struct PendingWrite {
    fs::path path;
    std::string bytes;
    std::function<void()> onFailure;
};

std::mutex s_pendingMutex;
std::deque<PendingWrite> s_pending; ///< The first is being written.
std::shared_future<void> s_writer;  ///< Ends when there is nothing left.

void WritePending() {
    std::unique_lock lock(s_pendingMutex);
    for (; !s_pending.empty(); s_pending.pop_front()) {
        const PendingWrite& next = s_pending.front();
        lock.unlock();
        try {
            ReplaceFile(next.path, next.bytes);
        } catch (const std::exception& error) {
            Log::Error("{}", error.what());
            if (next.onFailure)
                next.onFailure();
        }
        lock.lock();
    }
}

void AwaitWritesTo(const fs::path& path) {
    {
        const std::lock_guard lock(s_pendingMutex);
        if (std::ranges::find(s_pending, path, &PendingWrite::path) == s_pending.end())
            return;
    }
    Files::AwaitWrites();
}

} // namespace

fs::path Files::DataFolder() {
    const std::lock_guard lock(s_folderMutex);
    if (s_dataFolder.empty()) {
        static const TemporaryFolder temporary;
        s_dataFolder = temporary.Path();
    }
    return s_dataFolder;
}

void Files::SetDataFolder(const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    if (error)
        Fail("create the data folder", folder, error.value());

    const std::lock_guard lock(s_folderMutex);
    const fs::path absolute = fs::absolute(folder);
    // An engine that starts again in this process would run into its own lock.
    if (!s_dataFolderLock.IsOpen() || absolute != s_dataFolder)
        s_dataFolderLock = Lock(absolute);
    s_dataFolder = absolute;
    ProveWritable(absolute);
    // They may be another user's, files where folders belong, or links to a drive that is not there.
    for (const char* part : kSaveFolders) {
        if (fs::exists(fs::symlink_status(absolute / part, error)))
            ProveWritable(absolute / part);
    }
}

fs::path Files::UserDataFolder() {
    char* text = SDL_GetPrefPath("", "holdfast");
    if (!text)
        throw FileError(fmt::format("Cannot create the data folder: {}", SDL_GetError()));
    fs::path folder = text;
    SDL_free(text);
    return folder;
}

fs::path Files::ProgramFolder() {
    return fs::read_symlink("/proc/self/exe").parent_path();
}

std::optional<std::string> Files::Read(const fs::path& path) {
    AwaitWritesTo(path);
    const Descriptor file(path, O_RDONLY);
    if (!file.IsOpen()) {
        if (errno == ENOENT)
            return std::nullopt;
        Fail("read", path);
    }
    std::string bytes;
    std::array<char, 16384> block;
    while (const ssize_t count = read(file.Number(), block.data(), block.size())) {
        if (count > 0)
            bytes.append(block.data(), size_t(count));
        else if (errno != EINTR)
            Fail("read", path);
    }
    return bytes;
}

void Files::Write(const fs::path& path, std::string_view bytes) {
    AwaitWritesTo(path);
    ReplaceFile(path, bytes);
}

void Files::WriteSoon(const fs::path& path, std::string bytes, std::function<void()> onFailure) {
    PendingWrite write{path, std::move(bytes), std::move(onFailure)};
    const std::lock_guard lock(s_pendingMutex);
    if (s_pending.empty())
        s_writer = std::async(std::launch::async, WritePending);
    // What nobody has begun to write is out of date. Only the last, so that a crash never leaves a newer file with an
    // older one that was written before it.
    if (s_pending.size() > 1 && s_pending.back().path == path)
        s_pending.back() = std::move(write);
    else
        s_pending.push_back(std::move(write));
}

void Files::AwaitWrites() {
    std::unique_lock lock(s_pendingMutex);
    const std::shared_future<void> writer = s_writer;
    lock.unlock();
    if (writer.valid())
        writer.wait();
}

void Files::Remove(const fs::path& path) {
    AwaitWritesTo(path);
    if (unlink(path.c_str()) != 0 && errno != ENOENT)
        Fail("remove", path);
}

void Files::Rename(const fs::path& from, const fs::path& to) {
    AwaitWritesTo(from);
    if (rename(from.c_str(), to.c_str()) != 0)
        Fail("rename", from);
}

std::string Files::EscapeKey(std::string_view key) {
    if (key.empty())
        return std::string(kEmptyKey);
    std::string name;
    for (const char c : key)
        name += IsPlain(c) ? std::string(1, c) : fmt::format("%{:02X}", static_cast<unsigned char>(c));
    return name;
}

std::optional<std::string> Files::UnescapeKey(std::string_view name) {
    if (name == kEmptyKey)
        return "";
    std::string key;
    for (size_t i = 0; i < name.size(); ++i) {
        unsigned char byte = name[i];
        if (byte == '%' && i + 2 < name.size()) {
            std::from_chars(&name[i + 1], &name[i + 1] + 2, byte, 16);
            i += 2;
        }
        key += char(byte);
    }
    return EscapeKey(key) == name ? std::optional(key) : std::nullopt;
}
