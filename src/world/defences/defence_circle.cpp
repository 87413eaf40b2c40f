#include "world/defences/defence_circle.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/animation/tween.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(DefenceCircle);

namespace {

constexpr float kShrinkSeconds = 0.4f;

} // namespace

void DefenceCircle::OnCreate() {
    Shortcuts::GameStateManager().OnStateChanged.Add({this, &DefenceCircle::OnStateChanged});
}

void DefenceCircle::OnStart() {
    // It may lie in a room that the player has only just bought.
    if (WorldManager::IsFlightDue())
        Close(false);
}

void DefenceCircle::OnStateChanged() {
    if (WorldManager::IsFlightDue())
        Close(true);
}

void DefenceCircle::Close(bool animated) {
    WorldLevel::CloseSpot(*Owner().Parent());
    Tween shrinking =
        Tween::Scale(Owner(), 0, kShrinkSeconds).Ease(Ease::InBack).OnComplete([this] { Owner().SetActive(false); });
    if (!animated)
        shrinking.Complete();
}
