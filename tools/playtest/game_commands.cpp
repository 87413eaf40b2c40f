// Playing the game: levels, walking, and finding the way back to the lobby.

#include "buttons.h"
#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/scene/scene.h"
#include "modes.h"
#include "pilot.h"
#include "services/ads/dasko_tolva_ad_handler.h"
#include "tutorial.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/base/section.h"
#include "world/level/level_logic.h"
#include "world/modes/away_mode.h"
#include "world/worlds/world_manager.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

namespace {

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

EGameState State() {
    return Shortcuts::GameStateManager().State();
}

Ref<Object> FindActive(Object& object, std::string_view name) {
    if (!object.IsActive())
        return nullptr;
    if (name.ends_with(object.Name()) && PathEndsIn(object.Path(), name))
        return object;
    for (Object* child : object.ChildSpan()) {
        if (const Ref<Object> found = FindActive(*child, name))
            return found;
    }
    return nullptr;
}

Vec3 TakeDestination(Arguments& arguments) {
    if (arguments.NextIsNumber()) {
        const double x = arguments.Number();
        return Vec3(x, 0, arguments.Number());
    }
    const std::string name = arguments.Word();
    // The world first: its names may also be those of buttons.
    std::vector<Ref<Object>> roots = Scenes::Roots();
    roots.insert(roots.begin(), Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner());
    for (const Ref<Object>& root : roots) {
        if (const Ref<Object> found = FindActive(*root, name))
            return found->Position();
    }
    Fail("there is no active object \"{}\"", name);
}

void Walk(Driver& driver, Arguments& arguments) {
    constexpr float kNearEnough = 1.8f; ///< What is solid can only be stood next to.
    const EGameState state = State();
    const Vec3 goal = TakeDestination(arguments);
    const float left = WalkTo(driver, goal, arguments.TakeWithin(60));
    if (left > kNearEnough && State() == state)
        Fail("the player got no nearer than {:.1f} m", left);
}

void FightLevel(Driver& driver, Arguments& arguments) {
    constexpr double kLongestLevelSeconds = 600;
    if (!driver.WaitUntil([] { return State() == EGameState::INGAME; }, 3))
        Fail("no level is running");
    const Skill skill = arguments.Take("casual") ? Skill::Casual : Skill::Expert;
    if (!arguments.IsEmpty())
        Fight(driver, arguments.Seconds(), skill);
    else if (!Fight(driver, kLongestLevelSeconds, skill))
        Fail("the level still runs after {} s", kLongestLevelSeconds);
}

bool IsLobbyFree() {
    const Ref<InputBlocker> blocker = Shortcuts::Get<InputBlocker>();
    return State() == EGameState::LOBBY && Time::Scale() > 0 && !AwayMode::IsUnderWay() &&
           !(blocker && blocker->IsInputBlocked()) && FindPressable("Start");
}

/// Takes one of the videos on offer. A button that has started none joins `refused`, and is left alone.
bool TakeVideo(Driver& driver, std::set<std::string_view>& refused) {
    for (const char* name : {"ClaimMore", "Multiply", "Watch", "GetAll", "Pick1", "Bubble", "SpecialBubble"}) {
        if (refused.contains(name) || !FindPressable(name))
            continue;
        driver.Wait(0.6);
        if (const std::optional<VisibleButton> button = FindPressable(name))
            driver.Tap(button->point);
        if (driver.WaitUntil(&DaskoTolvaAdHandler::IsAdPlaying, 1))
            driver.Execute("watch");
        else
            refused.insert(name);
        driver.Wait(1);
        return true;
    }
    return false;
}

void ReturnToLobby(Driver& driver, Arguments& arguments) {
    constexpr double kQuietSeconds = 1.5; ///< Popups come a moment after the lobby does.
    const bool takesVideos = arguments.Take("videos");
    std::set<std::string_view> refused;
    const double end = Time::RealNow() + arguments.TakeWithin(240);
    while (Time::RealNow() < end) {
        const bool isFree = IsLobbyFree() && !driver.WaitUntil([] { return !IsLobbyFree(); }, kQuietSeconds);
        if (takesVideos && TakeVideo(driver, refused))
            continue;
        if (isFree)
            return;
        for (const char* name : {"NoThanks", "Close", "Continue", "Skip", "Claim", "NextWorld", "close-button"}) {
            if (const std::optional<VisibleButton> button = FindPressable(name)) {
                driver.Tap(button->point);
                break;
            }
        }
        TapHighlight(driver);
        // Until the tutorial has had its way, there may be no start button.
        if (!FindPressable("Start"))
            FollowTutorial(driver);
        // The only way out of a level is through it, and out of the arena or a run by falling.
        if (const std::optional<VisibleButton> upgrade = FindUpgradeChoice())
            driver.Tap(upgrade->point);
        else if (State() == EGameState::INGAME && !AwayMode::IsUnderWay())
            Fight(driver, 2);
        driver.Wait(0.3);
    }
    Fail("the lobby is still not free; the state is {}", EnumName(State()));
}

void SetLevel(Driver&, Arguments& arguments) {
    const int index = arguments.Integer();
    if (index < 0 || State() != EGameState::LOBBY)
        Fail("a level index is at least 0, and is set in the lobby");
    QLevelManager& levels = Shortcuts::LevelManager();
    levels.SetCurrentLevelIndex(index);
    levels.UnloadLevel();
    levels.LoadCurrentLevel();
}

WeaponType TakeWeapon(Arguments& arguments) {
    const std::string name = arguments.Word();
    const std::optional<WeaponType> type = ParseEnum<WeaponType>(Strings::ToUpper(name));
    if (!type || !Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(*type))
        Fail("there is no weapon \"{}\"", name);
    return *type;
}

void SetWeapon(Driver& driver, Arguments& arguments) {
    const WeaponType type = TakeWeapon(arguments);
    Shortcuts::Get<WeaponManager>()->UnlockWeapon(type);
    Shortcuts::SaveData().AllWeaponData[type].Level = arguments.Integer();
    Shortcuts::Get<WeaponManager>()->OnWeaponUpgraded(type);
    Player().SwitchToWeapon(type, true);
    driver.Settle();
}

void TryWeapon(Driver& driver, Arguments& arguments) {
    Player().SwitchToWeapon(TakeWeapon(arguments), true);
    driver.Settle();
}

void SetGolden(Driver&, Arguments& arguments) {
    Shortcuts::Get<WeaponManager>()->GoldenUpWeapon(TakeWeapon(arguments));
}

void SetImmortal(Driver& driver, Arguments& arguments) {
    if (Player().IsImmortal.IsHeldBy(&driver))
        Player().IsImmortal.RemoveToken(&driver);
    if (arguments.Switch())
        Player().IsImmortal.AddToken(&driver);
}

void OpenSection(Driver& driver, Arguments& arguments) {
    const std::string id = arguments.Word();
    const Ref<Section> section = Section::Find(id);
    if (!section)
        Fail("this world has no section \"{}\"", id);
    section->UnlockSection();
    driver.Wait(0.5);
}

json Zombies() {
    const LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    const auto& zombies = Shortcuts::Get<CrowdController>()->Zombies();
    float nearest = std::numeric_limits<float>::max();
    for (const ZombiePtr& zombie : zombies)
        nearest = std::min(nearest, glm::distance(zombie->Position(), Player().Position()));
    return {{"alive", zombies.size()},
            {"nearest", nearest},
            {"killed", level.KilledZombies},
            {"total", level.TotalZombies}};
}

json PlayerStatus() {
    const Ref<WeaponBase>& weapon = Player().CurrentWeapon();
    return {{"health", Player().Health()},
            {"weapon", weapon ? EnumName(weapon->WeaponType()) : ""},
            {"weaponDamage", weapon ? weapon->GetBaseDamage() : 0},
            {"x", Player().Position().x},
            {"z", Player().Position().z}};
}

} // namespace

REGISTER_COMMAND("walk", Walk);
REGISTER_COMMAND("fight", FightLevel);
REGISTER_COMMAND("lobby", ReturnToLobby);
REGISTER_COMMAND("set level", SetLevel);
REGISTER_COMMAND("set weapon", SetWeapon);
REGISTER_COMMAND("set golden", SetGolden);
REGISTER_COMMAND("try weapon", TryWeapon);
REGISTER_COMMAND("set immortal", SetImmortal);
REGISTER_COMMAND("set section", OpenSection);
REGISTER_COMMAND("set inventory guide", [](Driver&, Arguments&) { Shortcuts::SaveData().FirstInventoryFTUE = false; });

REGISTER_GAME_STATUS("level", [] { return Shortcuts::LevelManager().CurrentLevelIndex(); });
REGISTER_GAME_STATUS("world", [] { return Shortcuts::Get<WorldManager>()->GetCurrentWorldIndex(); });
REGISTER_GAME_STATUS("zombies", Zombies);
REGISTER_GAME_STATUS("player", PlayerStatus);
