#include "core/parameters/game_parameter_command_parser.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/game_parameter_reference.h"
#include "support/game_test.h"

using testing::ElementsAre;
using Ints = std::vector<int>;

namespace {

class GameParametersTest : public GameTest {
protected:
    static GameParameterList& List() { return Shortcuts::GameParameters(); }

    template <class T>
    static std::optional<T> Parse(std::string_view text) {
        GameParameter<T> parameter;
        GameParameterParseResult result;
        GameParameterCommandParser::ParseParameter("P", text, parameter, result);
        EXPECT_EQ(result.ParseSuccesses.size() + result.ParseErrors.size(), 1u);
        return result.ParseErrors.empty() ? std::optional(*result.ParseSuccesses[0].NewValue.As<T>()) : std::nullopt;
    }
};

TEST_F(GameParametersTest, EveryParameterIsInOneCategory) {
    GameParameterList list;
    const auto all = GameParameterHelper::GetAllGameParameter(list);
    EXPECT_EQ(all.front().Name, "ShootRangeFactor");
    EXPECT_EQ(all.back().Parameter, &list.WeaponTrialDealAmount);

    const auto categories = GameParameterHelper::GetAllGameParameterOrderedWithCategory(list);
    std::set<std::string> headers;
    std::size_t listed = 0;
    for (const auto& [header, parameters] : categories) {
        EXPECT_TRUE(headers.emplace(header).second) << header;
        listed += parameters.size();
    }
    EXPECT_EQ(listed, all.size());
    EXPECT_EQ(categories.front().Name, "Player");
    EXPECT_EQ(categories.back().Name, "WeaponMerchantDeals");

    EXPECT_EQ(list.PlayerColor.DefaultValue(), Color::Clear());
    EXPECT_EQ(list.DailyMissionCooldown.DefaultValue(), (Ints{5, 60, 360}));
    EXPECT_EQ(list.MaxEnergyAmount.Value(), 0) << "Only start-up applies the defaults";
    EXPECT_EQ(List().MaxEnergyAmount.Value(), 10);
    for (const auto& [name, parameter] : GameParameterHelper::GetAllGameParameter(List()))
        EXPECT_FALSE(parameter->Equals(Color::Clear())) << name << " needs a shipped colour";
}

TEST_F(GameParametersTest, TheAssetReplacesDefaults) {
    WriteAsset("settings/game_parameters.json", R"({"$type": "GameParameterList", "UseBase2Alternative": false,
        "PlayerScale": {"DefaultValue": 2, "Description": "Big"}, "LevelEconomyData": {"Items": [{"level": 1}]}})");
    RestartGame();
    EXPECT_FALSE(List().EnableNewBaseContent);
    EXPECT_TRUE(List().PlayerScale == 2);
    EXPECT_EQ(List().PlayerScale.GetDescription(), "Big");
    EXPECT_TRUE(List().LevelEconomyData == R"({"Items":[{"level":1}]})");
}

TEST_F(GameParametersTest, ListenersHearOfChangesAndOverridesFollowThem) {
    GameParameter<int>& energy = List().MaxEnergyAmount;
    Ints heard;
    energy.OnChangedWithCall(this, [&](int value) { heard.push_back(value); });

    energy.SetValue("MaxEnergyAmount", 10, true);
    energy.SetValueFromABTest(10);
    EXPECT_FALSE(energy.IsABTestValue());
    energy.SetValue("MaxEnergyAmount", 20, true);
    energy.SetValueFromABTest(30);
    EXPECT_TRUE(energy.IsABTestValue());
    EXPECT_TRUE(energy.HasOverride("MaxEnergyAmount"));
    energy.SetValue("MaxEnergyAmount", "forty", false);
    EXPECT_THROW(energy.SetValueFromABTest(40.0f), std::bad_cast);
    energy.ResetToDefault("MaxEnergyAmount", true);

    EXPECT_THAT(heard, ElementsAre(10, 20, 30, 30, 10));
    EXPECT_FALSE(energy.IsABTestValue());
    EXPECT_EQ(GameParametersManager::GetOverrideCount(), 0);
}

TEST_F(GameParametersTest, AnEqualArrayIsAChangeUnlessItIsRemote) {
    GameParameter<Ints>& cooldowns = List().DailyMissionCooldown;
    int changes = 0;
    cooldowns.OnChanged.Add([&] { ++changes; });
    cooldowns.SetValueFromABTest(Ints{5, 60, 360});
    cooldowns.SetValue("DailyMissionCooldown", cooldowns.GetValue(), true);
    EXPECT_EQ(changes, 0);
    cooldowns.SetValue("DailyMissionCooldown", Ints{5, 60, 360}, true);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(GameParametersManager::GetOverrideCount(), 0);
}

TEST_F(GameParametersTest, OverridesKeepTheirTypesAcrossARestartAndStaleOnesGo) {
    const Color colour{0.1f, 0.2f, 0.3f, 0.4f};
    List().PlayerColor.SetValue("PlayerColor", colour, true);
    EXPECT_TRUE(GameParameterCommandParser::ApplyParametersFromCommand(
        "playerscale = 3; Nonsense=1; EnableHVA=TRUE TryWeaponOrderWeaponName=[uzi;katana]",
        EParameterApplyMode::AS_OVERRIDE));
    EXPECT_THAT(TakeErrors(),
                ElementsAre("GameParameterCommandParser encountered an error with Nonsense: Parameter not found"));
    GameParameterCommandParser::ApplyParametersFromCommand("SpinsCost=1", EParameterApplyMode::AS_AB_TEST);
    GameParametersManager::AddOverride("Retired", 1);
    GameParametersManager::AddOverride("MaxEnergyAmount", 10);
    GameParametersManager::AddOverride("MaxLifeAmount", 2.5f);

    RestartGame();
    EXPECT_EQ(List().PlayerColor.Value(), colour);
    EXPECT_EQ(List().PlayerScale.Value(), 3);
    EXPECT_TRUE(List().EnableHVA);
    EXPECT_THAT(List().TryWeaponOrderWeaponName.Value(), ElementsAre("uzi", "katana"));
    EXPECT_EQ(List().SpinsCost.Value(), 20);
    EXPECT_EQ(List().MaxLifeAmount.Value(), 10);
    EXPECT_FALSE(GameParametersManager::HasOverride("Retired"));
    EXPECT_FALSE(GameParametersManager::HasOverride("MaxEnergyAmount"));
}

TEST_F(GameParametersTest, AReferenceComplainsOnce) {
    EXPECT_EQ(GameParameterReference<float>("FuryDuration").GetValue(), 6);

    const GameParameterReference<int> missing("Nope");
    EXPECT_EQ(missing.GetValue() + missing.GetValue() + GameParameterReference<int>().GetValue(), 0);
    EXPECT_THAT(TakeErrors(), ElementsAre("Failed to find game parameterNope"));

    const GameParameterReference<int> mistyped("FuryDuration");
    EXPECT_THROW(mistyped.Parameter(), std::bad_cast);
    EXPECT_EQ(mistyped.Parameter(), nullptr);
}

TEST_F(GameParametersTest, TextsParseByType) {
    EXPECT_EQ(Parse<float>("1,5"), 1.5f);
    EXPECT_EQ(Parse<float>(" +2e1 "), 20);
    EXPECT_EQ(Parse<int>(" -3"), -3);
    EXPECT_EQ(Parse<bool>(" fAlse "), false);
    EXPECT_EQ(Parse<Color>("#ff000080"), (Color{1, 0, 0, 128 / 255.0f}));
    EXPECT_EQ(Parse<Color>("#0f00"), (Color{0, 1, 0, 0}));
    EXPECT_EQ(Parse<Color>("white"), Color::White());
    EXPECT_EQ(Parse<Vec2>("1.5,2,9"), Vec2(1.5f, 2));
    for (const char* text : {"[5;60;360]", "\"5;60;360\"", "(5;60;360)", "|5;60;360 "})
        EXPECT_EQ(Parse<Ints>(text), (Ints{5, 60, 360})) << text;
    EXPECT_EQ(Parse<std::vector<std::string>>("[]"), std::vector<std::string>{""});

    for (const char* text : {"", "1,000.5", "nan", "1e99", "1x"})
        EXPECT_FALSE(Parse<float>(text)) << text;
    for (const char* text : {"", "5", "[]", "12;34", "-12;3.", "[1;2", "1;2]", "[1;;2]", "[1.5]", "[99999999999]"})
        EXPECT_FALSE(Parse<Ints>(text)) << text;
    EXPECT_FALSE(Parse<bool>("1"));
    EXPECT_FALSE(Parse<Color>("#12345"));
    EXPECT_FALSE(Parse<glm::ivec3>("1,2"));
    EXPECT_FALSE(Parse<EParameterApplyMode>("AS_OVERRIDE"));
}

TEST_F(GameParametersTest, CommandsSplitIntoAssignments) {
    const std::pair<std::string, std::string> cases[] = {
        {"SlotCosts=[level] * 2; WofLimiter=4", "SlotCosts:[level] WofLimiter:4 "},
        {"SlotCosts=[level]*2; DailyMissionCooldown=[1;2]", "SlotCosts:[level]*2; DailyMissionCooldown=[1;2] "},
        {"SlotCosts=[a]\nDailyMissionCooldown=[1;2]", "SlotCosts:[a] DailyMissionCooldown:[1;2] "},
        {R"(SlotCosts = "a;b c" junk)", R"(SlotCosts:"a;b c" )"},
        {"SlotCosts=a=b", "SlotCosts=a!Parameter not found "},
        {"WofLimiter=x", "WofLimiter!Failed to parse parameter type int with value x "},
        {"=1; SlotCosts=; ;;", ""},
        {std::string(200'000, 'a'), ""},
    };
    for (const auto& [command, expected] : cases) {
        const GameParameterParseResult result = GameParameterCommandParser::ParseCommand(command);
        std::string parsed;
        for (const auto& success : result.ParseSuccesses)
            parsed += fmt::format("{}:{} ", success.ParameterName, success.NewValue.ToString());
        for (const auto& error : result.ParseErrors)
            parsed += fmt::format("{}!{} ", error.ParameterName, error.ErrorMessage);
        EXPECT_EQ(parsed, expected);
    }
}

} // namespace
