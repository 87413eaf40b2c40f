/*
 * Checks the SDK's file access on real files (saving, listing, failure causes, decoding and
 * splitting into lines) and the attaching of threads to the Java VM. The file tests go through the
 * default IFileSystem, mostly with a target directory and a relative path, and compare what it
 * returns with the files on disk.
 */
#include "engine/platform/files.h"
#include "remote_config/sdk_configuration/foundation/android_bridge.h"
#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "support/engine_test.h"

#include <fstream>

namespace Dasko::Sdk {
namespace {

using testing::ElementsAre;

class SdkFileSystem : public EngineTest {
protected:
    // Returns nullopt if the operation succeeds. Other exception types are not caught and fail the
    // test.
    static std::optional<FileOperationError> FailureOf(const std::function<void()>& operation) {
        try {
            operation();
            return std::nullopt;
        } catch (const FileOperationException& error) {
            return error.Error;
        }
    }

    IFileSystem& files = IFileSystem::Default();
};

TEST_F(SdkFileSystem, ASaveReplacesTheFileWithoutEverRemovingIt) {
    const auto path = Files::DataFolder() / "Dasko/a/b/file.txt";
    for (const bool useTwoStepSave : {false, true}) {
        SCOPED_TRACE(useTwoStepSave);
        const auto write = [&](const std::string& text) {
            files.WriteTextFile("a/b/file.txt", TargetDirectory::Persistent, text, useTwoStepSave);
        };
        write("old");

        // With the temporary name taken, the second step is never reached.
        std::filesystem::create_directory(path.string() + ".tmp");
        // A directory in place of the temporary file makes the write fail. The old text survives
        // in both modes, so each of them writes to the temporary file before it touches the real
        // one.
        EXPECT_TRUE(FailureOf([&] { write("new"); }));
        EXPECT_EQ(Files::Read(path), "old");
        std::filesystem::remove(path.string() + ".tmp");

        // Kept open during the save. When a file is replaced by renaming, an open stream goes on
        // reading the old content, so it must give the o of "old" and not the n of "new".
        std::ifstream openMeanwhile(path);
        write("new");
        EXPECT_EQ(Files::Read(path), "new");
        EXPECT_EQ(openMeanwhile.get(), 'o') << "The old file was written over in place";
    }
    // The file lies in a/b, so it is found from a only when subfolders are searched. It is also
    // the sole match for "*", so no temporary file is left over.
    EXPECT_THAT(files.EnumerateFiles("a", TargetDirectory::Persistent, {"*", true}), ElementsAre(path));
    EXPECT_THAT(files.EnumerateFiles("a", TargetDirectory::Persistent, {"*", false}), ElementsAre());
    EXPECT_THAT(files.EnumerateFiles("a/b", TargetDirectory::Persistent, {"*.json"}), ElementsAre());
}

TEST_F(SdkFileSystem, FailuresTellTheirCause) {
    EXPECT_EQ(FailureOf([&] { files.ReadTextFile("nothing", TargetDirectory::Cache); }),
              FileOperationError::FileNotFound);
    // Streaming assets cannot be written, and this has no cause of its own.
    EXPECT_EQ(FailureOf([&] { files.WriteTextFile("x", TargetDirectory::StreamingAssets, ""); }),
              FileOperationError::Other);
    // The cause follows from the error number, so a full disk can be checked without filling one.
    EXPECT_EQ(FileOperationException("x", FileError("", ENOSPC)).Error, FileOperationError::NoDiskSpace);
    EXPECT_EQ(files.TryReadTextFileAsync("nothing", TargetDirectory::Persistent).Result(), std::nullopt);
}

TEST_F(SdkFileSystem, OnlyAWorkersOutermostScopeAttachesIt) {
    struct : IAndroidRuntime {
        std::string calls;

        int AttachCurrentThread() override {
            calls += "attach ";
            // A failing code: the worker must still make its call, and the detach still follows.
            return -3;
        }
        void DetachCurrentThread() override { calls += "detach "; }
        std::unique_ptr<IAndroidBridge> NewObject(std::string_view) override { return nullptr; }
    } runtime;
    // On the test's own thread neither scope attaches, which leaves just "call ". On the worker
    // the outer scope attaches, the inner one does nothing, and the detach comes after the call,
    // when the outer scope ends.
    const auto nest = [&runtime] {
        const AndroidThreadScope outer(runtime);
        {
            const AndroidThreadScope inner(runtime);
        }
        runtime.calls += "call ";
    };
    nest();
    // Joined before calls is read, so the string is not used by two threads at once.
    std::thread(nest).join();
    EXPECT_EQ(runtime.calls, "call attach call detach ");
    RunFrames();
    EXPECT_THAT(TakeWarnings(), ElementsAre("Failed to attach thread to Java VM. Code: -3."));
}

TEST_F(SdkFileSystem, AByteOrderMarkSaysHowAFileIsEncoded) {
    using namespace std::string_literals;
    // FF FE 00 00 also begins with the shorter mark FF FE, so the longer one must be tried first.
    // Unpaired surrogates and values beyond Unicode's range become U+FFFD. The s suffix keeps the
    // zero bytes, which would otherwise end the text.
    const std::pair<std::string, std::string> cases[] = {
        {"\xEF\xBB\xBFzé", "zé"},
        {"\xFF\xFEz\0\xE9\0\xAC\x20\x3E\xD8\xDF\xDD"s, "zé€🧟"},
        {"\xFE\xFF\0z\xD8\x3E\0z\xD8\x3E"s, "z\uFFFDz\uFFFD"},
        {"\xFF\xFE\0\0\xDF\xF9\x01\0"s, "🧟"},
        {"\0\0\xFE\xFF\0\0\0z\xFF\0\0\0"s, "z\uFFFD"},
    };
    for (const auto& [bytes, text] : cases) {
        files.WriteTextFile("marked.txt", TargetDirectory::Cache, bytes);
        EXPECT_EQ(files.ReadTextFile("marked.txt", TargetDirectory::Cache), text);
    }
}

TEST_F(SdkFileSystem, OnlyShippedFilesLoseTheirEmptyLines) {
    WriteAsset("streaming/lines.txt", "a\r\n\r\nb");
    // Read as text, a shipped file keeps its empty line, gets \n for \r\n and a line end after b.
    // Just the reading by lines drops the empty one.
    EXPECT_EQ(files.ReadTextFile("lines.txt", TargetDirectory::StreamingAssets), "a\n\nb\n");
    EXPECT_THAT(files.ReadTextFileLines("lines.txt", TargetDirectory::StreamingAssets), ElementsAre("a", "b"));

    const auto path = ToPath(TargetDirectory::Cache, "new/lines.txt");
    // Creates the missing folder too. Each stream lives for one statement, so the first is closed
    // before the second one appends.
    files.OpenWritingStream(path, std::ios::trunc)->Writer() << "a\n\n";
    files.OpenWritingStream(path, std::ios::app)->Writer() << "b\n";
    EXPECT_THAT(files.ReadTextFileLines(path), ElementsAre("a", "", "b"));
    files.DeleteFile(path);
    EXPECT_FALSE(files.FileExists(path));
}

} // namespace
} // namespace Dasko::Sdk
