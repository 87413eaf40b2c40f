#pragma once

#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool_reference.h"
#include "core/states/game_state_manager.h"
#include "support/game_test.h"
#include "world/level/level_logic.h"

/// The real game in its second level, whose barricades can break, with the level's own waves held back. The player
/// stands at the origin of the first room, has health to spare and holds his fire.
class CrowdTest : public GameTest {
protected:
    using State = ZombieInfo::EZombieState;

    CrowdTest();

    static CrowdController& Crowd() { return *Shortcuts::Get<CrowdController>(); }
    static PlayerController& Player() { return *Shortcuts::Get<PlayerController>(); }
    static LevelLogic& Level() { return *Shortcuts::Get<LevelLogic>(); }
    static MasterPoolReference& Pools() { return *Shortcuts::Get<MasterPoolReference>(); }
    static GameParameterList& Parameters() { return Shortcuts::GameParameters(); }
    static Ref<Object> InWorld(std::string_view name);
    /// The north gate.
    static Ref<Barricade> Gate();

    /// One that came from the north gate, facing the player.
    static ZombiePtr AddZombie(EZombieType type, Vec3 position);
    /// As above, but it never moves by itself.
    static ZombiePtr AddStanding(EZombieType type, Vec3 position);
    static void Shoot(const ZombiePtr& zombie, float damage);
    static void Kill(const ZombiePtr& zombie) { Shoot(zombie, 1e9f); }
    static float DamageTaken() { return Player().MaxHealth() - Player().Health(); }

    /// The components of that class on active objects.
    template <class T>
    static std::vector<Ref<T>> InPlay() {
        std::vector<Ref<T>> found;
        for (const auto& root : Scenes::Roots()) {
            if (root->IsActive())
                std::ranges::copy(root->template GetComponentsInChildren<T>(), std::back_inserter(found));
        }
        return found;
    }
};
