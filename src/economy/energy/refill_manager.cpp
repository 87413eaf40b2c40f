/*
 * Brings the saved refill timers of energy and lives up to date when each manager is created. Both
 * hand their own saved stock, cooldown and configured period to the shared CatchUp, which writes
 * the new cooldown straight into the save.
 */
#include "economy/energy/refill_manager.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/stored_moment.h"
#include "economy/energy/energy_manager.h"
#include "economy/energy/life_manager.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(EnergyManager, -100);
REGISTER_COMPONENT(LifeManager, -100);

void RefillManager::CatchUp(int stock, float& cooldown, float refillDuration) {
    if (stock == -1 || refillDuration <= 0)
        return;
    const double left =
        cooldown - (DateTime::Now() - StoredMoment(Shortcuts::SaveData().LastRecordedTime)).TotalSeconds();
    // A timer that ran out wraps into the current period: 10 s left, 50 s away and a period of 30
    // s give -40 + 60 = 20.
    cooldown = static_cast<float>(left >= 0 ? left : left - refillDuration * std::floor(left / refillDuration));
}

void EnergyManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameSaveData& save = Shortcuts::SaveData();
    CatchUp(save.AvailableEnergy, save.EnergyRefillCooldown, Shortcuts::GameParameters().EnergyRefillDuration);
}

void LifeManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameSaveData& save = Shortcuts::SaveData();
    CatchUp(save.AvailableLife, save.LifeRefillCooldown, Shortcuts::GameParameters().LifeRefillDuration);
}
