/*
 * Measures how much of a fight can be seen on the screen, by keeping for kills, the player's own
 * kills and frames how many had a zombie in view out of how many there were. The driver's frame
 * event and the crowd's kill event feed the counters, which move only in the INGAME state. Take
 * hands them out as JSON and starts them again from zero.
 */
#include "fight_watch.h"

#include "combat/player/player_controller.h"
#include "combat/powerups/tank.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

#include <nlohmann/json.hpp>

// The in-game view and its level bar must exist by now, as both are dereferenced here.
FightWatch::FightWatch(Driver& driver)
    : m_levelBar(RectTransform::Of(*UIViewManager::GetView("IngameScreen")->Owner().Find("#LevelProgress"))) {
    driver.OnFrame.Add(this, &FightWatch::NoteFrame);
    Shortcuts::Get<CrowdController>()->OnZombieKilledEvent.Add(this, &FightWatch::NoteKill);
}

nlohmann::json FightWatch::Take() {
    const auto take = [](Share& share) {
        // Reads and resets in one step: 7 of 10 kills in view give [7, 10], and asking again at
        // once gives [0, 0].
        const auto [seen, all] = std::exchange(share, {});
        return nlohmann::json::array({seen, all});
    };
    return {{"kills", take(m_kills)},
            {"ownKills", take(m_ownKills)},
            {"frames", take(m_frames)},
            {"tanks", std::exchange(m_tanks, 0)},
            {"tankKills", std::exchange(m_tankKills, 0)}};
}

void FightWatch::NoteFrame() {
    if (Shortcuts::GameStateManager().State() != EGameState::INGAME)
        return;
    // One zombie in view is enough for the frame. A frame without zombies counts as one with none
    // in view.
    m_frames.Add(std::ranges::any_of(Shortcuts::Get<CrowdController>()->Zombies(),
                                     [this](const ZombiePtr& zombie) { return IsInView(*zombie); }));
    // Only the change from outside to inside counts, so a long ride is one tank. Take leaves
    // m_isInTank alone, so a ride that spans it is not counted twice.
    const bool wasInTank = std::exchange(m_isInTank, Shortcuts::Get<PlayerController>()->IsTankEquipped());
    m_tanks += m_isInTank && !wasInTank;
}

void FightWatch::NoteKill(ZombieInfo& zombie, const Ref<IZombieKiller>& killer) {
    if (Shortcuts::GameStateManager().State() != EGameState::INGAME)
        return;
    // Every kill counts here, and those by the player or a tank are counted again in their own
    // totals.
    m_kills.Add(IsInView(zombie));
    if (killer.As<PlayerController>())
        m_ownKills.Add(IsInView(zombie));
    m_tankKills += static_cast<bool>(killer.As<Tank>());
}

bool FightWatch::IsInView(const ZombieInfo& zombie) const {
    // Tests a single point above the zombie's position, so a body partly on the screen may still
    // be out of view. A depth of zero or less is rejected, because points behind the camera can
    // also project into the screen.
    const Vec3 chest = Camera::Main()->WorldToScreenPoint(zombie.Position() + Math::kUp);
    const Vec2 screen = Screen::Size();
    return chest.z > 0 && chest.x >= 0 && chest.x <= screen.x && chest.y >= 0 &&
           chest.y <= std::min(screen.y, m_levelBar->ScreenRect().min.y);
}
