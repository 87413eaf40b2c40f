#include "core/states/game_state_manager.h"

#include "core/save/game_save_data.h"
#include "core/time/pause_manager.h"
#include "engine/platform/debug_gui.h"
#include "support/game_test.h"
#include "ui_framework/transitions/screen_transition_handler.h"
#include "ui_framework/views/ui_view.h"

using testing::ElementsAre;
using testing::IsEmpty;
using enum EGameState;

namespace {

struct HoldingStep : Referable, IGameStateStep {
    EBlockerActionStepResult OnBlockerState(GameStateChain& held, EGameState, EGameState) override {
        chain = held;
        return EBlockerActionStepResult::BLOCK;
    }

    Ref<GameStateChain> chain;
};

class GameStateTest : public GameTest {
protected:
    GameStateTest() { UseTransitions(""); }

    void UseTransitions(std::string_view transitions) {
        UseSettings(fmt::format(R"("StateTransition": [{}])", transitions));
    }
    void UseSettings(std::string_view settings) {
        WriteAsset("settings/game_states.json", fmt::format(R"({{"$type": "GameStateSettings", {}}})", settings));
        CrashAndRestartGame();
        RunFrames();
    }
    static GameStateManager& States() { return Shortcuts::GameStateManager(); }
};

TEST_F(GameStateTest, CallbacksRunInOrderWhileTheOldStateIsStillCurrent) {
    ASSERT_EQ(States().State(), LOBBY);
    std::vector<std::string> trace;
    const auto note = [&](std::string what) {
        return GameStateManager::Del([&, what](EGameState to, EGameState from) {
            trace.push_back(
                fmt::format("{} {}<-{} in {}", what, EnumName(to), EnumName(from), EnumName(States().State())));
        });
    };
    States().RegisterOnEnterState(INGAME, note("late"), -1);
    States().RegisterOnEnterState(INGAME, note("enter"));
    States().OnStateChanged.Add(note("changed"));
    States().RegisterOnExitState(LOBBY, note("exit"));

    States().SetState(INGAME);
    EXPECT_EQ(States().State(), INGAME);
    EXPECT_THAT(trace, ElementsAre("exit INGAME<-LOBBY in LOBBY", "changed INGAME<-LOBBY in LOBBY",
                                   "enter INGAME<-LOBBY in LOBBY", "late INGAME<-LOBBY in LOBBY"));
}

TEST_F(GameStateTest, OnlyTheCurrentStateAndPendingOnesAreRefused) {
    HoldingStep ad;
    States().RegisterOnAboutToEnterStateStep(VICTORY, ad);
    States().SetState(LOBBY);
    States().SetState(VICTORY);
    States().SetState(GAMEOVER);
    States().SetState(VICTORY);
    EXPECT_THAT(TakeErrors(), ElementsAre("Trying to enter state LOBBY but we're already in that state!",
                                          "Trying to enter state VICTORY but we're already in that state!"));
    EXPECT_EQ(States().State(), GAMEOVER);

    ad.chain->NextStep();
    EXPECT_EQ(States().State(), VICTORY);
    States().SetState(GAMEOVER);
    EXPECT_EQ(States().State(), GAMEOVER);
}

TEST_F(GameStateTest, ARequestThatAnotherReplacedWhileLeavingCanBeMadeAgain) {
    HoldingStep goodbye;
    States().RegisterOnAboutToExitStateStep(LOBBY, goodbye);
    States().SetState(VICTORY);
    States().SetState(INGAME);
    goodbye.chain->NextStep();
    EXPECT_EQ(States().State(), INGAME);
    States().SetState(VICTORY);
    EXPECT_EQ(States().State(), VICTORY);
}

TEST_F(GameStateTest, AMarkedPairSavesBeforeItsEnterCallbacks) {
    UseTransitions(R"({"FromStates": ["INGAME"], "ToStates": ["VICTORY"], "SaveGameData": true})");
    States().RegisterOnEnterState(VICTORY, [] { ++Shortcuts::SaveData().KillCount; });
    Shortcuts::SaveData().KillCount = 10;
    States().SetState(INGAME);
    States().SetState(VICTORY);
    States().SetState(LOBBY);
    States().SetState(VICTORY);

    CrashAndRestartGame();
    EXPECT_EQ(Shortcuts::SaveData().KillCount, 10);
}

TEST_F(GameStateTest, TheFirstMatchingDefinitionChangesItsViewsEvenDuringAPause) {
    // The shipped views need the game scene's managers.
    WriteAsset("settings/ui_framework.json", R"({"$type": "UIFrameworkSettings"})");
    UseTransitions(R"(
        {"FromStates": ["LOBBY"], "ToStates": ["INGAME"], "OnExitFromStatesViewToShow": ["Now"],
         "OnEnterToStatesViewToShow": [{"ViewName": "Later", "Delay": 0.5, "InstantAction": true}]},
        {"FromStates": ["LOBBY"], "ToStates": ["INGAME"], "OnEnterToStatesViewToShow": ["Never"]})");
    WriteAsset("scenes/EmptyMainScene.json", R"({"children": []})");
    Scenes::Load("EmptyMainScene");
    const auto view = [this](std::string_view name) {
        constexpr auto kView = R"({{"Canvas": {{}}, "UIAnimationManager": {{}}, "UIView": {{"m_name": "{}"}}}})";
        return Spawn(fmt::format(kView, name))->GetComponent<UIView>();
    };
    const Ref<UIView> now = view("Now"), later = view("Later"), never = view("Never");
    RunFrames(2);

    Shortcuts::Get<PauseManager>()->AddPauseToken(this);
    States().SetState(INGAME);
    EXPECT_TRUE(now->IsVisible());
    RunSeconds(0.4);
    EXPECT_FALSE(later->IsVisible());
    RunSeconds(0.2);
    EXPECT_TRUE(later->IsVisible());
    EXPECT_FALSE(never->IsVisible());
}

TEST_F(GameStateTest, AScreenTransitionHoldsTheStateUntilItUncoversUnlessItIsRefused) {
    UseTransitions(
        R"({"FromStates": ["LOBBY", "INGAME"], "ToStates": ["INGAME", "VICTORY"], "UseScreenTransition": true,
        "ScreenTransitionDefinition": {"DurationIn": 0.5, "DurationStay": 0.5, "DurationOut": 1}})");
    States().SetState(INGAME);
    RunSeconds(0.9);
    EXPECT_EQ(States().State(), LOBBY);
    RunSeconds(0.2);
    EXPECT_EQ(States().State(), INGAME);

    ASSERT_TRUE(Shortcuts::Get<ScreenTransitionHandler>()->IsVisible());
    States().SetState(VICTORY);
    EXPECT_EQ(States().State(), VICTORY);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("multiple screen transitions")));
}

TEST_F(GameStateTest, TheTimerRunsThroughAPauseAndStartsAgainOnEntry) {
    UseSettings(R"("StateDefinitions": [{}, {}, {"DisplayStateTimer": true}, {}, {}])");
    Shortcuts::Get<PauseManager>()->AddPauseToken(this);
    States().SetState(INGAME);
    RunSeconds(2);
    EXPECT_THAT(DebugGui::Texts(), ElementsAre("Timer: 2.00s"));
    States().SetState(LOBBY);
    RunSeconds(1);
    EXPECT_THAT(DebugGui::Texts(), IsEmpty());
    EXPECT_NEAR(States().GetTimeSinceStateEnter(INGAME), 2, 0.001);
    States().SetState(INGAME);
    EXPECT_EQ(States().GetTimeSinceStateEnter(INGAME), 0);
}

} // namespace
