// Makes a test of every script in this folder: Play.NAME runs NAME.play. Among its opening comments, a line
// "# args: ..." gives options, and a line "# slow" keeps the script out of builds with sanitizers. "# rates: 5 10"
// plays it at those frame rates too, as Play.NAME_5fps.

#include "engine/base/strings.h"
#include "engine/platform/files.h"
#include "support/process.h"
#include "support/sanitizers.h"

#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>
#include <set>

namespace fs = std::filesystem;

namespace {

class Play : public testing::Test {
public:
    Play(fs::path script, std::string options) : m_script(std::move(script)), m_options(std::move(options)) {}

private:
    void TestBody() override {
        constexpr std::string_view kMark = "# args:";
        std::string options = m_options;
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
    std::string m_options;
};

/// Those of the line "# rates: ..." in its opening comments.
std::vector<std::string> FrameRates(const fs::path& file) {
    constexpr std::string_view kMark = "# rates: ";
    std::ifstream script(file);
    for (std::string line; std::getline(script, line) && line.starts_with('#');)
        if (line.starts_with(kMark))
            return Strings::Split(line.substr(kMark.size()), ' ');
    return {};
}

[[maybe_unused]] const bool kRegistered = [] {
    const std::set<fs::path> files(fs::directory_iterator(Files::ProgramFolder() / "play"), {});
    for (const fs::path& file : files) {
        if (file.extension() != ".play")
            continue;
        std::vector<std::string> rates = FrameRates(file);
        rates.insert(rates.begin(), "");
        for (const std::string& rate : rates) {
            const std::string name = file.stem().string() + (rate.empty() ? "" : fmt::format("_{}fps", rate));
            const std::string options = rate.empty() ? "" : "--fps " + rate;
            testing::RegisterTest("Play", name.c_str(), nullptr, nullptr, file.c_str(), 1,
                                  [file, options]() -> Play* { return new Play(file, options); });
        }
    }
    return true;
}();

} // namespace
