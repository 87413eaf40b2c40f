#include "engine/platform/files.h"
#include "support/process.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using testing::HasSubstr;

namespace {

ProcessResult Play(std::string_view script, const std::string& options = "") {
    return RunShell("holdfast_playtest --scene driver " + options + " -", script);
}

} // namespace

TEST(Playtest, AFailureEndsTheScriptAndNamesItsLine) {
    const std::pair<std::string, std::string> cases[] = {
        {"expect timeScale == 2", "timeScale is 1"},
        {"expect timeScale < 1", "timeScale is 1"},
        {"expect scenes.9 != x", "does not exist"},
        {"expect nonsense == 1", "no \"nonsense\""},
        {"expect time => 1", "is not one of"},
        {"expect timeScale changed 0", "needs an earlier"},
        {"mark scenes", "not a number"},
        {"until texts has Never within 0.5", "after 0.5 s"},
        {"tap Buried", "covered by Screen/Lid"},
        {"tap Missing", "Screen/Start"},
        {"wait soon", "not a number"},
        {"wait 1 2", "left over"},
        {"dance", "no such command"},
    };
    for (const auto& [line, reason] : cases) {
        const ProcessResult result = Play("# A comment.\n" + line + "\nprint\n");
        EXPECT_EQ(result.status, 1) << line;
        EXPECT_THAT(result.errors, testing::AllOf(HasSubstr(":2: " + line), HasSubstr(reason)));
        EXPECT_EQ(result.output, "");
    }
}

TEST(Playtest, AChangeIsCountedFromTheMark) {
    const ProcessResult result =
        RunShell("holdfast_playtest -", "set coins 50\nmark\nset coins 15\nexpect coins changed -35\n"
                                        "expect gems changed 0\nexpect coins changed +35\n");
    EXPECT_THAT(result.errors, HasSubstr(":6: expect coins changed +35: coins changed by -35"));
}

TEST(Playtest, APipedScriptGoesOnAfterARestartAndEndsAtACrash) {
    const ProcessResult result = Play("tap Start\nrestart\nprint\ncrash\ndance\n");
    EXPECT_EQ(result.status, 0) << result.errors;
    EXPECT_EQ(nlohmann::json::parse(result.output)["texts"][0], "Nothing yet");
    EXPECT_THAT(Play("restart\nrestart crash\ndance\n").errors, HasSubstr(":3: dance"));
}

TEST(Playtest, AShotIsAPictureOfTheScreensSize) {
    const std::filesystem::path file = Files::DataFolder() / "new" / "shot.png";
    ASSERT_EQ(Play("shot " + file.string(), "--size 100x200").status, 0);
    // A PNG's header gives its width and height from byte 16 on.
    EXPECT_EQ(Files::Read(file)->substr(16, 8), std::string("\0\0\0\x64\0\0\0\xC8", 8));
}

TEST(Playtest, ALoggedErrorLetsTheScriptRunOnButFailsItUnlessAllowed) {
    const auto playWithDamagedSave = [](const std::string& options) {
        const std::filesystem::path data = Files::DataFolder() / "game";
        Files::Write(data / "saves" / "SaveSlot_default.sav", "junk");
        return RunShell("holdfast_playtest --data-dir '" + data.string() + "' " + options + " -", "print errors\n");
    };
    const ProcessResult failed = playWithDamagedSave("");
    EXPECT_EQ(failed.status, 1);
    EXPECT_EQ(failed.output, "{\"errors\":1}\n");
    EXPECT_THAT(failed.errors, HasSubstr("the game logged an error"));
    EXPECT_EQ(playWithDamagedSave("--allow-error SaveSlot_default").status, 0);
}

TEST(Playtest, ACampaignWithNoWeaponsForSaleFailsWithTheReason) {
    const ProcessResult result = RunShell("holdfast_playtest --param 'WeaponConfiguration={}' -", "campaign 3\n");
    EXPECT_EQ(result.status, 1);
    EXPECT_THAT(result.errors, HasSubstr("campaign 3: WeaponConfiguration has no "));
}
