#include "world/modes/away_mode.h"

#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "screens/hud/bubble_rv.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/game_logic.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode.h"
#include "world/worlds/world_level.h"
#include "world/worlds/world_manager.h"

namespace {

constexpr Vec3 kBotOffset{-2, 0, 0};

bool IsVisible(std::string_view viewName) {
    const Ref<UIView> view = UIViewManager::GetGetAliveView(viewName);
    return view && view->IsVisible();
}

} // namespace

bool AwayMode::IsUnderWay() {
    const Ref<BonusLevelManager> arena = Shortcuts::Get<BonusLevelManager>();
    const Ref<InfiniteMode> run = Shortcuts::Get<InfiniteMode>();
    return (arena && arena->IsInBonusLevel()) || (run && run->IsUnderWay());
}

Earnings AwayMode::UnclaimedEarnings() {
    return InfiniteMode::IsRunning() ? Shortcuts::Get<InfiniteMode>()->UnclaimedEarnings()
                                     : Shortcuts::Get<BonusLevelManager>()->UnclaimedEarnings();
}

bool AwayMode::IsRunOnOffer() {
    return IsVisible(kRunChoiceView) || IsVisible(kRunEntryView);
}

bool AwayMode::CanEnter() {
    return Shortcuts::GameStateManager().State() == EGameState::LOBBY && !IsUnderWay() &&
           !Shortcuts::Get<PlayerController>()->IsTravelling();
}

Routine AwayMode::PlayTransition(ScreenTransitionDefinition transition, std::function<void()> onCovered) {
    transition.OnFullyAppearedAction = std::move(onCovered);
    return ScreenTransitionHandler::ShowInTurn(std::move(transition));
}

Vec3 AwayMode::Home() {
    return Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->SpawnTransform()->Position();
}

void AwayMode::BringBots(Vec3 spawn, bool heal) {
    for (const Ref<BotController>& bot : Shortcuts::Get<GameLogic>()->ActiveBots) {
        bot->Teleport(spawn + kBotOffset);
        if (heal)
            bot->HealFactor(1);
    }
}

std::vector<ZombiePtr> AwayMode::StripZombies() {
    std::vector<ZombiePtr> zombies = Shortcuts::Get<CrowdController>()->Zombies();
    for (const ZombiePtr& zombie : zombies)
        zombie->Coins = zombie->Gems = 0;
    return zombies;
}

void AwayMode::KillZombies(std::span<const ZombiePtr> zombies) {
    for (auto zombie = zombies.rbegin(); zombie != zombies.rend(); ++zombie) {
        if ((*zombie)->IsDespawned())
            continue;
        (*zombie)->ShotLaunched(std::numeric_limits<float>::max());
        (*zombie)->Hit(zombie->get());
    }
}

bool AwayMode::TryOfferTank() {
    const PlayerController& player = *Shortcuts::Get<PlayerController>();
    const float lastPoints = player.MaxHealth() >= 3 ? 2 : 1;
    if (player.Health() <= 0 || player.Health() > lastPoints ||
        !Shortcuts::GameParameters().EnableTankRVBubbleInBonusLevel)
        return false;
    BubbleRV::OfferTank(true);
    return true;
}
