// Playing without sense, and checking afterwards that the game can still be played.

#include "buttons.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "modes.h"
#include "pilot.h"
#include "powerups.h"
#include "services/ads/dasko_tolva_ad_handler.h"
#include "tutorial.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/base/room.h"
#include "world/worlds/world_level.h"
#include "world/worlds/world_manager.h"

#include <fmt/ranges.h>
#include <nlohmann/json.hpp>
#include <set>

namespace {

std::set<std::string> g_viewsMet;

Vec3 PlayerPosition() {
    return Shortcuts::Get<PlayerController>()->Position();
}

EGameState State() {
    return Shortcuts::GameStateManager().State();
}

/// Wherever standing does something: merchants, stations, build spots, pedestals, elevators and the start zone.
std::vector<Vec3> Circles() {
    std::vector<Vec3> places;
    for (const Ref<Collider>& collider :
         Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->GetComponentsInChildren<Collider>()) {
        if (collider->IsTrigger() && !collider->GetComponent<Room>())
            places.push_back(collider->WorldCentre());
    }
    return places;
}

/// Does at random whatever a finger can do. Pure chance would seldom find a circle or outlive a level, so it also
/// strolls to places and fights in bouts.
class Monkey {
public:
    Monkey(Driver& driver, RandomGenerator& chance) : m_driver(driver), m_chance(chance) {}

    /// As in a hurry on a slow machine: frames of any length, a second finger, and a window that changes its size.
    void ActRoughly() {
        m_driver.SetFramesPerSecond(m_chance.Range(4.0f, 60.0f));
        const float action = m_chance.Value();
        if (action < 0.03f)
            m_driver.Execute(fmt::format("set size {}", Pick(kSizes)));
        if (action < 0.2f)
            return TapTwoTogether();
        if (action > 0.4f)
            return Act();
        Input::PressFinger(kSecondFinger, Somewhere());
        Act();
        Input::ReleaseFinger(kSecondFinger, Somewhere());
        m_driver.Settle();
    }

    void Act() {
        const float action = m_chance.Value();
        if (action < 0.3f)
            TapButton();
        else if (action < 0.38f)
            TapInHaste();
        else if (action < 0.48f)
            m_driver.Tap(Anywhere());
        else if (action < 0.58f)
            Drag();
        else if (action < 0.6f)
            LookAway();
        else if (action < 0.68f)
            Wander();
        else
            Pursue();
        NoteViews();
        m_driver.Wait(m_chance.Range(0.0f, 0.6f));
    }

private:
    static constexpr int kSecondFinger = 1;
    static constexpr std::array kSizes{"540x960", "412x960", "720x960", "1280x720", "270x480"};

    template <class T>
    typename T::const_reference Pick(const T& choices) {
        return choices[m_chance.Range(0, static_cast<int>(choices.size()))];
    }

    /// A button more often than not.
    Vec2 Somewhere() {
        const std::vector<VisibleButton> buttons = VisibleButtons();
        return buttons.empty() || m_chance.Value() < 0.3f ? Anywhere() : Pick(buttons).point;
    }

    void TapTwoTogether() {
        const Vec2 first = Somewhere();
        m_driver.TapTogether(first, Somewhere());
        NoteViews();
    }

    Vec2 Anywhere() {
        const float x = m_chance.Value();
        return Vec2(x, m_chance.Value()) * Vec2(Screen::Size());
    }

    /// Tires of a button, or those that are always there would leave no time for the rest.
    void TapButton() {
        std::vector<VisibleButton> buttons = VisibleButtons();
        std::erase_if(buttons, [](const VisibleButton& button) {
            return !button.CanPress() || Strings::Contains(button.path, "Debug");
        });
        for (int tries = 0; tries < 3 && !buttons.empty(); ++tries) {
            const VisibleButton& button = Pick(buttons);
            if (int& taps = m_taps[button.path]; m_chance.Range(0, 1 + taps * taps) == 0) {
                ++taps;
                return m_driver.Tap(button.point);
            }
        }
    }

    /// True when there was a button that leads on.
    bool MoveOn() {
        std::vector<Vec2> points;
        for (const char* name : {"NoThanks", "Close", "Continue", "Skip", "Claim", "Revive", "NextWorld",
                                 "close-button", "grant-reward-button"}) {
            if (const std::optional<VisibleButton> button = FindPressable(name))
                points.push_back(button->point);
        }
        if (!points.empty())
            m_driver.Tap(Pick(points));
        return !points.empty();
    }

    /// Catches screens while they come and go.
    void TapInHaste() {
        for (int taps = m_chance.Range(2, 5); taps > 0; --taps) {
            if (m_chance.Value() < 0.5f || !MoveOn())
                TapButton();
        }
    }

    void Drag() {
        const Vec2 from = Anywhere();
        const Vec2 to = Anywhere();
        m_driver.Drag(from, to, m_chance.Range(0.05f, 1.0f));
    }

    void LookAway() {
        for (const char* line : {"focus off", "pause on", "wait 0.1", "pause off", "focus on"})
            m_driver.Execute(line);
    }

    void Wander() {
        const Vec2 offset = m_chance.InsideUnitCircle() * 12.0f;
        WalkTo(m_driver, PlayerPosition() + Vec3(offset.x, 0, offset.y), 2);
    }

    void Pursue() {
        if (MoveOn() || Time::Scale() == 0)
            return;
        if (State() == EGameState::INGAME && m_chance.Value() < 0.8f)
            Fight(m_driver, 3);
        else if (m_chance.Value() < 0.5f && FollowTutorial(m_driver))
            return;
        else if (const auto start = FindPressable("Start"); start && m_chance.Value() < 0.1f)
            m_driver.Tap(start->point);
        else if (const std::vector<Vec3> circles = Circles(); !circles.empty())
            WalkTo(m_driver, Pick(circles), 5);
    }

    static void NoteViews() {
        for (const Ref<UIView>& view : UIViewManager::GetAllAliveNamedViews())
            if (view->IsVisible())
                g_viewsMet.insert(view->Name());
        if (DaskoTolvaAdHandler::IsAdPlaying())
            g_viewsMet.insert("Ad");
    }

    Driver& m_driver;
    RandomGenerator& m_chance;
    std::map<std::string, int> m_taps; ///< By button path.
};

void PlayAsMonkey(Driver& driver, Arguments& arguments) {
    // Its own chance, so that it takes no draws from the game.
    static RandomGenerator chance(driver.Options().seed);
    const double end = Time::RealNow() + arguments.Seconds();
    if (arguments.Take("seed"))
        chance = RandomGenerator(arguments.Integer());
    const bool isRough = arguments.Take("rough");
    const double framesPerSecond = 1 / driver.FrameSeconds();
    Monkey monkey(driver, chance);
    while (Time::RealNow() < end)
        isRough ? monkey.ActRoughly() : monkey.Act();
    driver.SetFramesPerSecond(framesPerSecond);
    fmt::print(stderr, "monkey met: {}\n", fmt::join(g_viewsMet, " "));
}

/// A wall may be in the way, but not on all four sides. A shop may be too, which opens where he pauses in its circle.
bool CanWalk(Driver& driver) {
    constexpr float kStep = 1.5f;
    constexpr float kStirred = 0.05f;
    const Vec3 from = PlayerPosition();
    return std::ranges::any_of(std::array{Vec2(0, -1), Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1)}, [&](Vec2 way) {
        WalkTo(driver, from + Vec3(way.x, 0, way.y) * kStep, 1);
        return glm::distance(PlayerPosition(), from) > (FindPressable("Close") ? kStirred : kStep / 2);
    });
}

void StartLevel(Driver& driver) {
    driver.Execute("lobby");
    driver.Execute("tap Start");
    AnswerArenaOffer(driver, false);
    if (driver.WaitUntil(&DaskoTolvaAdHandler::IsAdPlaying, 0.5))
        driver.Execute("watch");
    DeclinePowerup(driver);
}

void ExpectPlayable(Driver& driver, Arguments&) {
    for (const char* line : {"lobby", "expect inputBlocked == false", "expect timeScale == 1"})
        driver.Execute(line);
    if (!CanWalk(driver))
        Fail("the player cannot walk");
    // Those steps may have led into a circle.
    StartLevel(driver);
    if (!driver.WaitUntil([] { return !Shortcuts::Get<CrowdController>()->Zombies().empty(); }, 20))
        Fail("no zombie comes; the state is {}, and the views are {}", EnumName(State()),
             Registry::StatusFields().at("views")().dump());
}

} // namespace

REGISTER_COMMAND("monkey", PlayAsMonkey);
REGISTER_COMMAND("playable", ExpectPlayable);
REGISTER_STATUS("monkeyViews", [] { return g_viewsMet; });
