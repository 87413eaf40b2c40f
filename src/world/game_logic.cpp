#include "world/game_logic.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/platform/device.h"

REGISTER_COMPONENT(GameLogic, -1000);

namespace {

constexpr float kRepairDelaySeconds = 0.5f;

void UnlockWeapon(WeaponType weapon) {
    // TODO: go through WeaponManager::UnlockWeapon, which also announces it.
    Shortcuts::SaveData().AllWeaponData[weapon].Unlocked = true;
}

void UnlockSkin(EPlayerSkinType skin) {
    // TODO: go through PlayerSkin::UnlockSkin, which also announces it.
    Shortcuts::SaveData().PlayerSkinData[skin].Unlocked = true;
}

} // namespace

void GameLogic::Describe(Fields& fields) {
    fields.Optional("m_droneSpawnSound", m_droneSpawnSound);
    fields.Optional("m_bloodBanRegions", m_bloodBanRegions);
    fields.Optional("ForceAllISAdsOnEditor", ForceAllISAdsOnEditor);
    fields.Optional("ForceAllRVAdsOnEditor", ForceAllRVAdsOnEditor);
}

void GameLogic::OnCreate() {
    Shortcuts::InitSingleton(this);
    SectionUnlocked = static_cast<int>(std::ranges::count_if(
        Shortcuts::SaveData().SectionData, [](const auto& section) { return section.second.Unlocked; }));
    // TODO: write AudioISCoolDown and the segment's InterstitialCoolDown and RVCooldown into AdSettings.

    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &GameLogic::RepairBarricadeOnEnterLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &GameLogic::OnEnterIngame});

    const std::string locale = Device::Locale();
    m_isBloodBanRegion =
        locale.size() >= 2 && std::ranges::count(m_bloodBanRegions, locale.substr(locale.size() - 2)) > 0;
}

void GameLogic::OnStart() {
    GrantPackContents();
    // TODO: hide and destroy AdManager's banner; past the first level, load it 5 s after the ads are initialised.
}

void GameLogic::GrantPackContents() {
    GameSaveData& save = Shortcuts::SaveData();
    UnlockWeapon(WeaponType::LASERGUN);
    if (!save.FixedStarterPack) {
        const GameParameterList& parameters = Shortcuts::GameParameters();
        GInventory& inventory = Shortcuts::Inventory();
        inventory.AddMoney(Shortcuts::MainCurrency(), static_cast<float>(parameters.StarterPackCoinAmount.Value()));
        inventory.AddMoney(Shortcuts::HardCurrency(), static_cast<float>(parameters.StarterPackGemAmount.Value()));
    }
    UnlockSkin(EPlayerSkinType::CYBORG);
    UnlockSkin(EPlayerSkinType::RAMBO);
    UnlockWeapon(WeaponType::QUAD_ROCKET_LAUNCHER);
    UnlockWeapon(WeaponType::BANANA);
    UnlockSkin(EPlayerSkinType::MONKEY);
    save.FixedStarterPack = true;
    UnlockSkin(EPlayerSkinType::VIP);
}

void GameLogic::RepairBarricadeOnEnterLobby() {
    BehaviourExt::InvokeAfter(this, kRepairDelaySeconds, [this] { SendRepairDrones(); });
}

void GameLogic::SendRepairDrones() {
    // TODO: needs BarricadeManager and RepairDrone: play m_droneSpawnSound and send a drone to each damaged barricade.
}
