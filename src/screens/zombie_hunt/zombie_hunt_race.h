#pragma once

#include "core/states/game_state.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"

class Button;
class Image;
class InputField;
class RectTransform;
class Text;
class ZombieHuntController;

/// A racer on the hunt's bar.
class ZombieHuntCharacter : public Component {
public:
    /// `offSet` keeps racers on one step apart. The ends and the offset are taken the first time only.
    virtual void Initialize(const Ref<RectTransform>& startPoint, const Ref<RectTransform>& endPoint, int currentLevel,
                            int levelToReach, int offSet);
    virtual void MoveToNextStep() { MoveToStep(CurrentStep + 1); }
    virtual void MoveToStep(int step);

    int GetCurrentStep() const { return CurrentStep; }
    float GetPositionOnProgressBar() const;
    void SetLeaderBoardPosition(int newPos, const Ref<Image>& image = nullptr);
    /// Eases the picture alone to that place on the bar.
    void StandAt(float x);

protected:
    void Describe(Fields& fields) override;
    Tween& Glide(int step, float seconds);

    int TotalStepsToTravel = 10;
    int CurrentStep = 0;
    Ref<ZombieHuntController> zombieHuntController;

private:
    Ref<Text> tmp_TextLeaderBoardPosition;
    Ref<Object> m_figure;

    Ref<RectTransform> m_rect;
    Ref<RectTransform> StartPoint;
    Ref<RectTransform> EndPoint;
    Vec2 StepSize{0};
    Vec2 startingOffset{0};
    bool IsInitialized = false;
    Tween MoveTween;
    float m_aside = 0; ///< From the racer to its picture.
    float m_asideSpeed = 0;
};

/// A simulated rival. It moves by chance, more slowly when it is near or ahead of the player, and never finishes.
class ZombieHuntOpponent : public ZombieHuntCharacter {
public:
    enum class OpponentDifficulty { EASY, NORMAL, HARD };

    void Initialize(const Ref<RectTransform>& startPoint, const Ref<RectTransform>& endPoint, int currentLevel,
                    int levelToReach, int offSet) override;
    void MoveToNextStep() override;
    /// It moves on its turn when a draw from 0 to 1 is above this.
    float MoveThreshold() const;

private:
    void Describe(Fields& fields) override;

    OpponentDifficulty opponentDifficulty = OpponentDifficulty::EASY;
};

class ZombieHuntPlayer : public ZombieHuntCharacter {
public:
    void Initialize(const Ref<RectTransform>& startPoint, const Ref<RectTransform>& endPoint, int currentLevel,
                    int levelToReach, int offSet) override;
    /// Arriving at the last step finishes the race.
    void MoveToStep(int step) override;
};

/// The chest at the bar's end, bobbing in turning light.
class ZombieHuntChestAnimation : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    Ref<Object> shineOnBox;
    Ref<Object> chestBox;
};

/// Runs the race in the lobby: each victory moves the player one step and gives every rival one turn. Only the player's
/// step is saved. Its object stays active, so that its delays run on while the bar is away.
class ZombieHuntController : public Component {
public:
    static inline Event<> OnUpdateRace;
    static inline Event<> OnPlayerWon;

    /// Does nothing for a goal below 1.
    void Initialize(int currentLevel, int levelGoal);
    void HandleUpdate();
    Routine HandleUpdateWithDelay(float delaySeconds);
    void FinishRace();
    void ShowHuntEndScreen();
    void EndZombieHunt();
    void ToggleUI(bool visible) { UIParent->SetActive(visible); }
    const Ref<ZombieHuntPlayer>& GetPlayer() const { return zombieHuntPlayer; }

    void OnProgressBarButtonPressed();
    void OnForceStartClicked();
    void OnForceUpdateClicked() { HandleUpdate(); }
    void OnForceFinishRaceClicked() { FinishRace(); }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnLateUpdate() override { KeepFiguresApart(); }
    void OnBeforeSave() const;
    void OnGameStart() { ToggleUI(false); }
    void OnLobbyStart(EGameState newState, EGameState oldState);

    bool IsRacing() const;
    /// A victory that the race has not counted yet.
    bool IsStepDue() const;
    bool IsWon() const;
    void AskForEndScreen();
    void SetUpRacers(int currentLevel, int levelGoal);
    Routine KeepLeaderboard();
    /// The leader first. Of two at the same place a rival comes before the player.
    std::vector<Ref<ZombieHuntCharacter>> Ranking() const;
    /// Racers on one step stand side by side, in the order of their places.
    void KeepFiguresApart() const;

    Ref<RectTransform> startPoint;
    Ref<RectTransform> endPoint;
    Ref<Object> UIParent;
    Ref<ZombieHuntPlayer> zombieHuntPlayer;
    std::vector<Ref<ZombieHuntOpponent>> zombieHuntOpponents;
    Ref<Button> progressBarButton;
    Ref<InputField> tmp_startingRound;
    Ref<Button> forceStartButton;
    Ref<Button> forceFinishButton;
    Ref<Button> forceUpdateButton;
    Ref<Object> DebugSettingsMenu;

    bool isInitialized = false;
    RoutineHandle m_delayedUpdate;
};
