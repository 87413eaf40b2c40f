#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Dasko::Sdk {

/// A shipped file that is open on the far side of the bridge.
class IStreamingAssetsReader {
public:
    virtual ~IStreamingAssetsReader() = default;

    /// Without its line break; none at the end.
    virtual std::optional<std::string> readLine() = 0;
    virtual void close() = 0;
};

/// An object of the SDK's Android side, whose method names these are. On a phone the shipped files lie inside the
/// package, and only it can reach them.
class IAndroidBridge {
public:
    static constexpr std::string_view kClassName = "com.daskogames.foundation.Foundation";

    virtual ~IAndroidBridge() = default;

    virtual bool fileInStreamingAssetsExist(const std::filesystem::path& fullPath) = 0;
    /// Null for a file that is not there.
    virtual std::unique_ptr<IStreamingAssetsReader>
    openStreamingAssetsFileForRead(const std::filesystem::path& fullPath) = 0;
};

/// The virtual machine in which the bridge lives. Any thread may call it.
class IAndroidRuntime {
public:
    virtual ~IAndroidRuntime() = default;
    /// A stand-in, which reads the asset folders and has no threads to attach.
    static IAndroidRuntime& Default();

    /// The platform's code, which is 0 for success.
    virtual int AttachCurrentThread() = 0;
    virtual void DetachCurrentThread() = 0;
    virtual std::unique_ptr<IAndroidBridge> NewObject(std::string_view className) = 0;
};

/// Surrounds a call across the bridge. A thread other than the main one is attached by its outermost scope, and
/// detached when that closes.
class AndroidThreadScope {
public:
    explicit AndroidThreadScope(IAndroidRuntime& runtime = IAndroidRuntime::Default());
    AndroidThreadScope(const AndroidThreadScope&) = delete;
    AndroidThreadScope& operator=(const AndroidThreadScope&) = delete;
    ~AndroidThreadScope();

private:
    IAndroidRuntime& m_runtime;
    bool m_isCounted;
};

} // namespace Dasko::Sdk
