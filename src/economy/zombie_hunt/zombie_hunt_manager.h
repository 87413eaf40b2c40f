#pragma once

#include "engine/scene/component.h"
#include "ui_framework/views/ui_view_name.h"

struct ZombieHuntConditions {
    int levelCompleted = 0; ///< The level index at which the first hunt starts.
    int rvWatched = 0;      ///< Against the videos ever watched; -1 ignores them.
    int failRate = 0;       ///< Against the defeats; -1 ignores them.

    void Describe(Fields& fields);
};

/// The parameter `ZombieHuntConfiguration`.
struct ZombieHuntConfiguration {
    bool zombieHuntEnabled = false;
    std::string huntID;
    int levelGoal = 0;        ///< Levels to win.
    int coinRewardWeight = 0; ///< Both weights are paid once for each level index.
    int gemRewardWeight = 0;
    int rvMultiplier = 0;
    std::string title; ///< Neither text is shown: the screens use translations.
    std::string description;
    int zombieHuntAnnounce = 0;     ///< For how many levels a hunt is announced.
    int zombieHuntRelaunch = 0;     ///< Levels from one hunt's end to the next; 0 for no second hunt.
    int zombieHuntRelaunchCost = 0; ///< Gems for each level that an early start skips; 0 asks for a video.
    ZombieHuntConditions conditions;

    bool CheckConditions(int RVWatched) const;
    void Describe(Fields& fields);
};

enum class ZombieHuntTranslationKey { EVENT_TITLE_KEY, EVENT_DESCRIPTION_KEY };

/// The rules round the zombie hunt, a race against simulated rivals with one step for each level won: when it is
/// announced and when it is offered.
class ZombieHuntManager : public Component {
public:
    static constexpr const char* EVENT_TITLE_SUFFIX = "_event_title";
    static constexpr const char* EVENT_DESCRIPTION_SUFFIX = "_event_description";

    static inline Event<> OnHuntStarted;
    /// Once its reward has been paid.
    static inline Event<> OnHuntEnded;

    const ZombieHuntConfiguration& Configuration() const;
    const std::string& AnnounceScreenName() const { return m_huntAnnounceScreenName; }
    std::string GetTranslationKey(ZombieHuntTranslationKey key) const;

    /// Until the next hunt's start level; 0 or less from there on.
    static int LevelsUntilStart();
    bool IsInAnnounceWindow() const;
    /// True at the window's first level only.
    bool CheckForAnnounceConditions() const;
    bool CheckForConditions() const;

    /// Both wait for their turn in the lobby, if need be until after a later victory.
    void ShowHuntAnnounceScreenWithDelay();
    void ShowHuntStartScreenWithDelay();
    /// Sends the design event of that stage of the hunt.
    void Report(std::string_view stage) const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    bool IsHuntToCome() const;
    void Show(std::string_view viewName, std::string_view stage) const;

    UIViewName m_huntstartScreenName;
    UIViewName m_huntAnnounceScreenName;
};
