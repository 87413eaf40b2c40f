/*
 * Runs a race along the lobby's progress bar between the player and rivals who move by chance.
 * When the lobby is entered from a victory, the controller waits briefly, raises the saved level
 * and fires OnUpdateRace, on which the racers take their turns. The player's glide to the goal
 * ends in FinishRace, which asks LobbyFloor for the end screen. The save record holds the player's
 * progress, while the rivals are rolled anew at setup. A step won but not yet taken is noted at
 * each save and credited at the next start.
 */
#include "screens/zombie_hunt/zombie_hunt_race.h"

#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "economy/rewards/owed_prizes.h"
#include "economy/zombie_hunt/zombie_hunt_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(ZombieHuntOpponent);
REGISTER_COMPONENT(ZombieHuntPlayer);
REGISTER_COMPONENT(ZombieHuntChestAnimation);
REGISTER_COMPONENT(ZombieHuntController);

namespace {

constexpr std::string_view kStartView = "ZombieHuntStartScreen";
constexpr std::string_view kEndView = "ZombieHuntEndScreen";

// Scaled seconds.
constexpr float kMoveSeconds = 1;
// Added to the one second of a move, so a rival takes 1.25 to 1.75 s and arrives after a player
// who set off at the same moment.
constexpr float kLeastLag = 0.25f;
constexpr float kMostLag = 0.75f;
constexpr float kUpdateDelay = 0.9f;
constexpr float kLeaderboardInterval = 0.25f;
constexpr float kShineTurnSeconds = 15.6f;
constexpr float kBobSeconds = 2;

constexpr float kBobHeight = 10;
constexpr float kSpacing = 15;
constexpr float kFigureWidth = 84;
constexpr float kStepAsideSeconds = 0.12f;
constexpr int kLongestFullySpacedRace = 8;
constexpr float kMostDoubledThreshold = 0.75f;
// Larger than any share of 1, so the random draw in MoveToNextStep does not exceed it.
constexpr float kNeverMoves = 10;

struct Temperament {
    float headStart; ///< The share of the race within which a rival begins.
    // The random draw has to exceed this for the rival to move, so a higher value means a slower
    // rival.
    float threshold;
};

// With draws spread evenly from 0 to 1, a threshold of 0.75 lets EASY move on about one turn in
// four and 0.25 lets HARD move on about three in four. MoveThreshold can raise these figures. The
// last line answers for a value outside the three cases.
Temperament TemperamentOf(ZombieHuntOpponent::OpponentDifficulty difficulty) {
    using enum ZombieHuntOpponent::OpponentDifficulty;
    switch (difficulty) {
    case EASY:
        return {0.5f, 0.75f};
    case NORMAL:
        return {0.4f, 0.4f};
    case HARD:
        return {0.3f, 0.25f};
    }
    return {0.2f, 0.75f};
}

void SeedFromClock() {
    constexpr std::int64_t kTicksPerMillisecond = TimeSpan::kTicksPerSecond / 1000;
    // The seed is the millisecond within the current second, from 0 to 999: at 12.345 s it is 345.
    Random::Seed(static_cast<std::uint64_t>(DateTime::Now().Ticks / kTicksPerMillisecond % 1000));
}

ZombieHuntData& Record() {
    return Shortcuts::SaveData().ZombieHuntSaveData;
}

const ZombieHuntConfiguration& Hunt() {
    return Shortcuts::Get<ZombieHuntManager>()->Configuration();
}

EGameState State() {
    return Shortcuts::GameStateManager().State();
}

} // namespace

void ZombieHuntCharacter::Describe(Fields& fields) {
    fields.Required("tmp_TextLeaderBoardPosition", tmp_TextLeaderBoardPosition);
    fields.Required("m_figure", m_figure);
}

// Can run again for a later race. The first call subscribes to OnUpdateRace and keeps the points
// and the offset; later calls reset the step, the position and the step size. Subscribing again
// would add a second move to each update. It needs the controller's singleton to be set, and a
// levelToReach of at least 1, because the length of the bar is divided by it.
void ZombieHuntCharacter::Initialize(const Ref<RectTransform>& startPoint, const Ref<RectTransform>& endPoint,
                                     int /*currentLevel*/, int levelToReach, int offSet) {
    if (!std::exchange(IsInitialized, true)) {
        ZombieHuntController::OnUpdateRace.Add(this, [this] { MoveToNextStep(); });
        m_rect = GetComponent<RectTransform>();
        zombieHuntController = Shortcuts::Get<ZombieHuntController>();
        StartPoint = startPoint;
        EndPoint = endPoint;
        startingOffset = {static_cast<float>(offSet), 0};
    }
    CurrentStep = 0;
    m_rect->SetAnchoredPosition(StartPoint->AnchoredPosition() + startingOffset);
    TotalStepsToTravel = levelToReach;
    StepSize = (EndPoint->AnchoredPosition() - StartPoint->AnchoredPosition()) / static_cast<float>(levelToReach);
}

Tween& ZombieHuntCharacter::Glide(int step, float seconds) {
    // A glide still running is ended first, so that two tweens do not pull the same position
    // toward different targets.
    MoveTween.Kill();
    // The step counts at once, while the figure is still on its way. Code that asks for the
    // current step therefore sees the destination, capped at the goal, and not the place on
    // screen.
    CurrentStep = std::min(step, TotalStepsToTravel);
    const Vec2 target = StartPoint->AnchoredPosition() + StepSize * static_cast<float>(step) + startingOffset;
    MoveTween =
        Tween::Property(m_rect, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, target, seconds)
            .Ease(Ease::OutQuint);
    return MoveTween;
}

void ZombieHuntCharacter::MoveToStep(int step) {
    Glide(step, kMoveSeconds + Random::Range(kLeastLag, kMostLag));
}

float ZombieHuntCharacter::GetPositionOnProgressBar() const {
    return m_rect->AnchoredPosition().x;
}

void ZombieHuntCharacter::SetLeaderBoardPosition(int newPos, const Ref<Image>& /*image*/) {
    tmp_TextLeaderBoardPosition->SetText(std::to_string(newPos));
}

void ZombieHuntCharacter::StandAt(float x) {
    // Shifts the figure inside its parent and leaves the racer's own position alone. Ranking sorts
    // by that position, so making room never changes the order. SmoothDamp carries m_asideSpeed
    // from frame to frame, which turns a sudden change of place into a short slide.
    m_aside = Math::SmoothDamp(m_aside, x - GetPositionOnProgressBar(), m_asideSpeed, kStepAsideSeconds, Time::Delta());
    m_figure->SetLocalPosition({m_aside, 0, 0});
}

void ZombieHuntOpponent::Describe(Fields& fields) {
    ZombieHuntCharacter::Describe(fields);
    fields.Required("opponentDifficulty", opponentDifficulty);
}

void ZombieHuntOpponent::Initialize(const Ref<RectTransform>& startPoint, const Ref<RectTransform>& endPoint,
                                    int currentLevel, int levelToReach, int offSet) {
    ZombieHuntCharacter::Initialize(startPoint, endPoint, currentLevel, levelToReach, offSet);
    SeedFromClock();
    // Bounds the random first step. For EASY and a goal of 10 this is 0.5 * 10 = 5; a goal of 5
    // gives 2.5, cut to 2.
    const float headStart = TemperamentOf(opponentDifficulty).headStart * static_cast<float>(TotalStepsToTravel);
    MoveToStep(Random::Range(0, Math::TruncateToInt(headStart)));
    // A rival's place is not restored from a save. Its past turns are played again instead, one
    // for each level the player has behind them, so it can stand elsewhere after a restart.
    for (int turn = 0; turn < currentLevel; ++turn)
        MoveToNextStep();
}

float ZombieHuntOpponent::MoveThreshold() const {
    // A rival stops one step short of the goal, which leaves the finish to the player. This return
    // also covers a goal of 1, where the division further down would be by zero.
    if (CurrentStep + 1 >= TotalStepsToTravel)
        return kNeverMoves;
    const float threshold = TemperamentOf(opponentDifficulty).threshold;
    // A rival more than one step behind the player uses its plain threshold and so catches up more
    // readily. The player must have been set up before the rivals for this to read the right step.
    if (zombieHuntController->GetPlayer()->GetCurrentStep() - CurrentStep > 1)
        return threshold;
    // Near or ahead of the player, a rival slows down the further it has come. HARD at step 3 of
    // 10 compares 3 / 9 = 0.33 with 2 * 0.25 = 0.5 and uses 0.5; at step 6 it uses 6 / 9 = 0.67.
    // The cap keeps the doubled value at 0.75, where EASY would otherwise reach 1.5 and stand
    // still.
    const float progress = static_cast<float>(CurrentStep) / static_cast<float>(TotalStepsToTravel - 1);
    return std::max(progress, std::min(2 * threshold, kMostDoubledThreshold));
}

void ZombieHuntOpponent::MoveToNextStep() {
    SeedFromClock();
    if (Random::Value() > MoveThreshold())
        MoveToStep(CurrentStep + 1);
}

void ZombieHuntPlayer::Initialize(const Ref<RectTransform>& startPoint, const Ref<RectTransform>& endPoint,
                                  int currentLevel, int levelToReach, int offSet) {
    ZombieHuntCharacter::Initialize(startPoint, endPoint, currentLevel, levelToReach, offSet);
    MoveToStep(currentLevel);
}

// The race is finished when the glide ends, not when the step is counted, so the figure is seen to
// arrive. The callback uses this object, and Link ties the tween to it.
void ZombieHuntPlayer::MoveToStep(int step) {
    Glide(step, kMoveSeconds).Link(this).OnComplete([this] {
        if (CurrentStep >= TotalStepsToTravel)
            zombieHuntController->FinishRace();
    });
}

void ZombieHuntChestAnimation::Describe(Fields& fields) {
    fields.Required("shineOnBox", shineOnBox);
    fields.Required("chestBox", chestBox);
}

void ZombieHuntChestAnimation::OnStart() {
    Tween::Spin(shineOnBox, {0, 0, 360}, kShineTurnSeconds)
        .Ease(Ease::Linear)
        .Loops(Tween::kForever, LoopMode::Incremental);
    Tween::LocalY(chestBox, chestBox->LocalPosition().y + kBobHeight, kBobSeconds)
        .Ease(Ease::InOutSine)
        .Loops(Tween::kForever, LoopMode::Yoyo);
}

void ZombieHuntController::Describe(Fields& fields) {
    fields.Required("startPoint", startPoint);
    fields.Required("endPoint", endPoint);
    fields.Required("UIParent", UIParent);
    fields.Required("zombieHuntPlayer", zombieHuntPlayer);
    fields.Required("zombieHuntOpponents", zombieHuntOpponents);
    fields.Required("progressBarButton", progressBarButton);
    fields.Required("tmp_startingRound", tmp_startingRound);
    fields.Required("forceStartButton", forceStartButton);
    fields.Required("forceFinishButton", forceFinishButton);
    fields.Required("forceUpdateButton", forceUpdateButton);
    fields.Required("DebugSettingsMenu", DebugSettingsMenu);
}

void ZombieHuntController::OnCreate() {
    ToggleUI(false);
    // The racers look the controller up during their own Initialize, which OnStart can trigger, so
    // it is registered here, a stage earlier.
    Shortcuts::InitSingleton(this);
    ZombieHuntManager::OnHuntEnded.Add(this, &ZombieHuntController::EndZombieHunt);
    progressBarButton->OnClick.Add(this, &ZombieHuntController::OnProgressBarButtonPressed);
    forceStartButton->OnClick.Add(this, &ZombieHuntController::OnForceStartClicked);
    forceUpdateButton->OnClick.Add(this, &ZombieHuntController::OnForceUpdateClicked);
    forceFinishButton->OnClick.Add(this, &ZombieHuntController::OnForceFinishRaceClicked);
}

void ZombieHuntController::OnStart() {
    // Credits a step that was due when the game was last saved. The exchange clears the mark so
    // that it counts once, and it happens before Initialize so that the racers are placed with the
    // step included.
    if (std::exchange(OwedPrizes::Load()->HuntStep, false))
        ++Record().CurrentZombieHuntLevel;
    SaveManager::Instance().OnBeforeSave.Add(this, &ZombieHuntController::OnBeforeSave);
    if (Record().IsZombieHuntStarted)
        Initialize(Record().CurrentZombieHuntLevel, Hunt().levelGoal);
}

bool ZombieHuntController::IsRacing() const {
    return isInitialized && Record().IsZombieHuntStarted;
}

void ZombieHuntController::Initialize(int currentLevel, int levelGoal) {
    // A goal below 1 would make the step size and the spacing divide by zero or turn negative.
    if (levelGoal < 1)
        return;
    // The goal may have been lowered since the step was saved.
    SetUpRacers(std::clamp(currentLevel, 0, levelGoal), levelGoal);
    // Cleared even if the player already stands at the goal. In that case the glide begun in
    // SetUpRacers ends in FinishRace, which sets the completed flag again.
    Record().IsRaceCompleted = Record().IsRewardClaimed = false;
    // State handlers and the leaderboard routine are set up once and serve later races too.
    if (std::exchange(isInitialized, true))
        return;
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &ZombieHuntController::OnGameStart});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &ZombieHuntController::OnLobbyStart});
    StartRoutine(KeepLeaderboard());
}

void ZombieHuntController::SetUpRacers(int currentLevel, int levelGoal) {
    ToggleUI(State() == EGameState::LOBBY);
    // The player comes first, because the rivals compare themselves with the player's step while
    // they replay their turns.
    zombieHuntPlayer->Initialize(startPoint, endPoint, currentLevel, levelGoal, 0);
    // Rivals stand 15 apart for goals up to 8 and closer in longer races, where the steps are
    // shorter. A goal of 16 gives 15 * 0.5 = 7.5, so the offsets are 7, 15 and 22. The sum stays a
    // float and is cut for each rival, so the rounding does not build up.
    const float spacing = kSpacing * std::min(kLongestFullySpacedRace / static_cast<float>(levelGoal), 1.0f);
    float offset = 0;
    for (const Ref<ZombieHuntOpponent>& opponent : zombieHuntOpponents) {
        offset += spacing;
        opponent->Initialize(startPoint, endPoint, currentLevel, levelGoal, Math::TruncateToInt(offset));
    }
}

std::vector<Ref<ZombieHuntCharacter>> ZombieHuntController::Ranking() const {
    std::vector<Ref<ZombieHuntCharacter>> racers(zombieHuntOpponents.begin(), zombieHuntOpponents.end());
    // Added last, so in a tie the stable sort places the player behind the rivals.
    racers.emplace_back(zombieHuntPlayer);
    std::ranges::stable_sort(racers, std::greater(),
                             [](const auto& racer) { return racer->GetPositionOnProgressBar(); });
    return racers;
}

Routine ZombieHuntController::KeepLeaderboard() {
    for (;;) {
        for (int place = 0; const Ref<ZombieHuntCharacter>& racer : Ranking())
            racer->SetLeaderBoardPosition(++place);
        co_await Seconds(kLeaderboardInterval);
    }
}

// Spreads the figures so that neighbours are at least 84 apart. With an end at 400 and racers at
// 380, 370 and 100, the first pass, from the back, gives 454, 370 and 100. The second, from the
// front, pulls the leader back to 400 and the next to 316, and leaves the last at 100.
void ZombieHuntController::KeepFiguresApart() const {
    if (!IsRacing() || !UIParent->IsActive())
        return;
    const std::vector<Ref<ZombieHuntCharacter>> ranking = Ranking();
    std::vector<float> places(ranking.size());
    // Each goes ahead of the one behind, and then back as far as the chest asks for.
    float least = startPoint->AnchoredPosition().x;
    for (std::size_t place = ranking.size(); place-- > 0; least = places[place] + kFigureWidth)
        places[place] = std::max(ranking[place]->GetPositionOnProgressBar(), least);
    float most = endPoint->AnchoredPosition().x;
    for (std::size_t place = 0; place < ranking.size(); most = places[place++] - kFigureWidth) {
        places[place] = std::min(places[place], most);
        ranking[place]->StandAt(places[place]);
    }
}

void ZombieHuntController::OnLobbyStart(EGameState /*newState*/, EGameState oldState) {
    if (!IsRacing())
        return;
    // Started before AskForEndScreen, because IsWon adds the pending step when it finds this
    // routine.
    if (oldState == EGameState::VICTORY)
        m_delayedUpdate = StartRoutine(HandleUpdateWithDelay(kUpdateDelay));
    // Before the figure has arrived, so that nothing else takes the turn of its prize.
    AskForEndScreen();
    ToggleUI(true);
}

Routine ZombieHuntController::HandleUpdateWithDelay(float delaySeconds) {
    co_await Seconds(delaySeconds);
    HandleUpdate();
}

void ZombieHuntController::HandleUpdate() {
    // Tested again, since the hunt may have ended during the delay.
    if (!IsRacing())
        return;
    // The step counts wherever the player is by now. In a flight the whole view is away.
    ToggleUI(State() == EGameState::LOBBY);
    if (zombieHuntPlayer->GetCurrentStep() >= Hunt().levelGoal)
        return;
    // The record is raised before the event, so anything that answers OnUpdateRace finds the new
    // level saved.
    ++Record().CurrentZombieHuntLevel;
    OnUpdateRace();
}

void ZombieHuntController::OnBeforeSave() const {
    // Written at each save, true or false, so that a mark from an earlier save does not outlive
    // the step it stood for.
    OwedPrizes::Load()->HuntStep = IsStepDue();
}

// A step is due from the victory screen until the delayed update has run, unless the player is at
// the goal already. The saved level does not include it yet.
bool ZombieHuntController::IsStepDue() const {
    return IsRacing() && (m_delayedUpdate || State() == EGameState::VICTORY) &&
           zombieHuntPlayer->GetCurrentStep() < Hunt().levelGoal;
}

bool ZombieHuntController::IsWon() const {
    // Counts a step that is still waiting: at step 9 of 10 with the update pending, the race is
    // already won.
    const int steps = zombieHuntPlayer->GetCurrentStep() + (m_delayedUpdate ? 1 : 0);
    return IsRacing() && (Record().IsRaceCompleted || steps >= Hunt().levelGoal);
}

void ZombieHuntController::AskForEndScreen() {
    LobbyFloor::Ask(LobbyFloor::Turn::HuntEnd, this, [this] { return IsWon(); }, [this] { ShowHuntEndScreen(); });
}

void ZombieHuntController::FinishRace() {
    // The exchange lets the first arrival through and stops later ones, so OnPlayerWon fires once
    // per race.
    if (!Record().IsZombieHuntStarted || std::exchange(Record().IsRaceCompleted, true))
        return;
    OnPlayerWon();
    AskForEndScreen();
}

void ZombieHuntController::ShowHuntEndScreen() {
    UIViewManager::ShowView(kEndView);
}

void ZombieHuntController::EndZombieHunt() {
    ZombieHuntData& record = Record();
    record.CurrentZombieHuntLevel = 0;
    // The next hunt is set relative to where the player is now: a relaunch distance of 5 at level
    // index 12 gives 17.
    record.NextZombieHuntStartLevel = Math::TruncateToInt(static_cast<double>(Hunt().zombieHuntRelaunch) +
                                                          Shortcuts::LevelManager().CurrentLevelIndex());
    // This flag ends the race. The state handlers stay registered, and IsRacing makes them return
    // early.
    record.IsZombieHuntStarted = false;
    record.FirstZombieHuntIterationDone = true;
    ToggleUI(false);
}

void ZombieHuntController::OnProgressBarButtonPressed() {
    UIViewManager::ShowView(kStartView);
}

void ZombieHuntController::OnForceStartClicked() {
    if (Record().IsZombieHuntStarted)
        return;
    const std::optional<int> round = Strings::ParseInt(tmp_startingRound->Value());
    if (!round)
        Log::Warning("Failed to convert Input text to an integer.");
    // Text that is not a number counts as 0. With a goal of 10, an entry of 12 becomes 10 and -3
    // becomes 0. The max is outermost, so the result is not negative even if the goal is. The hunt
    // is not started here; the start view opens with this level in the record.
    Record().CurrentZombieHuntLevel = std::max(std::min(round.value_or(0), Hunt().levelGoal), 0);
    UIViewManager::ShowView(kStartView);
}
