#pragma once

#include <string_view>

class Driver;
class TreasureChestObject;

/// Takes what the game gives beside a level's pay, by touch: missions, achievements, the calendar, chests, the piggy
/// bank, free spins, allies, powerups and the tank. It spends nothing, and what it cannot get at is left for next time.
class Collector {
public:
    Collector(Driver& driver, bool watchesVideos) : m_driver(driver), m_watchesVideos(watchesVideos) {}

    /// From one free lobby to the next.
    void GoRound();
    void ReturnToLobby();
    void CallAlly();
    /// For one who watches videos, when a bubble is drifting by.
    void CatchBubble();

    /// The free card or the video's, when the level that has just started offers a choice.
    void ChoosePowerup();
    /// Whether the fight is at a point where one of the HUD's buttons is worth taking the thumb off the joystick.
    bool WantsHelp();
    void CallHelp();

private:
    void ClaimDailyMenu();
    void EmptyPiggyBank();
    void SpinWheel();
    void WatchForGems();
    void VisitChest(const TreasureChestObject& chest);
    /// Watches the video that it may start, or gives that up. False when there is no such button.
    bool Press(std::string_view button);

    Driver& m_driver;
    bool m_watchesVideos;
    std::string_view m_help; ///< The button that `WantsHelp` chose.
    double m_nextHelpTime = 0;
};
