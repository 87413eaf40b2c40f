/*
 * Serves the Android bridge interfaces from local files and keeps track of thread attachment.
 * Default hands out a LocalRuntime, whose bridges open a file as a LocalReader that returns its
 * text line by line. AndroidThreadScope counts nested scopes on each thread, attaching at the
 * outermost one and detaching when that one ends.
 */
#include "remote_config/sdk_configuration/foundation/android_bridge.h"

#include "engine/async/task.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"

namespace Dasko::Sdk {
namespace {

/// Each thread counts only its own, so nothing is shared.
thread_local int t_openScopes = 0;

class LocalReader final : public IStreamingAssetsReader {
public:
    explicit LocalReader(std::string text) : m_text(std::move(text)) {}

    std::optional<std::string> readLine() override {
        if (m_position >= m_text.size())
            return std::nullopt;
        const size_t end = std::min(m_text.find_first_of("\r\n", m_position), m_text.size());
        std::string line = m_text.substr(m_position, end - m_position);
        // Steps over one line end, which is two characters for a CR LF pair. For a, CR, LF, b the
        // first call returns a and moves to 3, the second returns b and moves to 5, past the size
        // of 4, and the third returns nothing.
        m_position = end + (m_text.compare(end, 2, "\r\n") == 0 ? 2 : 1);
        return line;
    }

    // With the text empty, any later readLine returns nothing.
    void close() override { m_text.clear(); }

private:
    std::string m_text;
    size_t m_position = 0;
};

class LocalBridge final : public IAndroidBridge {
    bool fileInStreamingAssetsExist(const std::filesystem::path& fullPath) override {
        // Taking an error code keeps is_regular_file from throwing on a file system error; such a
        // path counts as absent.
        std::error_code unreadable;
        return std::filesystem::is_regular_file(fullPath, unreadable);
    }

    std::unique_ptr<IStreamingAssetsReader>
    openStreamingAssetsFileForRead(const std::filesystem::path& fullPath) override {
        std::optional<std::string> text = Files::Read(fullPath);
        return text ? std::make_unique<LocalReader>(std::move(*text)) : nullptr;
    }
};

class LocalRuntime final : public IAndroidRuntime {
    int AttachCurrentThread() override { return 0; }
    void DetachCurrentThread() override {}
    std::unique_ptr<IAndroidBridge> NewObject(std::string_view) override { return std::make_unique<LocalBridge>(); }
};

} // namespace

IAndroidRuntime& IAndroidRuntime::Default() {
    static LocalRuntime runtime;
    return runtime;
}

AndroidThreadScope::AndroidThreadScope(IAndroidRuntime& runtime)
    : m_runtime(runtime), m_isCounted(!MainThread::IsCurrent()) {
    // The main thread is neither attached nor counted. The destructor reuses the stored decision,
    // so both ends of a scope agree.
    if (!m_isCounted)
        return;
    // Only the outermost scope attaches. A failure is logged and the scope still counts, which
    // keeps the destructor's decrement balanced.
    if (const int code = t_openScopes == 0 ? m_runtime.AttachCurrentThread() : 0; code != 0)
        Log::Warning("Failed to attach thread to Java VM. Code: {0}.", code);
    ++t_openScopes;
}

AndroidThreadScope::~AndroidThreadScope() {
    if (m_isCounted && --t_openScopes == 0)
        m_runtime.DetachCurrentThread();
}

} // namespace Dasko::Sdk
