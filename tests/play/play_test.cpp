// Makes a test of every script in this folder: Play.NAME runs NAME.play. Among its opening comments, a line
// "# args: ..." gives options, and a line "# slow" keeps the script out of builds with sanitizers.

#include "engine/platform/files.h"
#include "support/process.h"

#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>
#include <set>

namespace fs = std::filesystem;

namespace {

constexpr bool kIsSanitized = __has_feature(address_sanitizer) || __has_feature(thread_sanitizer);

class Play : public testing::Test {
public:
    explicit Play(fs::path script) : m_script(std::move(script)) {}

private:
    void TestBody() override {
        constexpr std::string_view kMark = "# args:";
        std::string options;
        std::ifstream script(m_script);
        for (std::string line; std::getline(script, line) && line.starts_with('#');) {
            if (kIsSanitized && line == "# slow")
                GTEST_SKIP() << "too slow under the sanitizers";
            if (line.starts_with(kMark))
                options += line.substr(kMark.size());
        }
        const ProcessResult result =
            RunShell(fmt::format("holdfast_playtest {} 'play/{}'", options, m_script.filename().string()));
        EXPECT_EQ(result.status, 0) << result.errors;
    }

    fs::path m_script;
};

[[maybe_unused]] const bool kRegistered = [] {
    const std::set<fs::path> files(fs::directory_iterator(Files::ProgramFolder() / "play"), {});
    for (const fs::path& file : files)
        if (file.extension() == ".play")
            testing::RegisterTest("Play", file.stem().c_str(), nullptr, nullptr, file.c_str(), 1,
                                  [file]() -> Play* { return new Play(file); });
    return true;
}();

} // namespace
