#include "world/game_logic.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "economy/skins/player_skin.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/platform/device.h"

REGISTER_COMPONENT(GameLogic, -1000);

namespace {

constexpr float kRepairDelaySeconds = 0.5f;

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
    WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    PlayerSkin& skins = *Shortcuts::Get<PlayerSkin>();
    weapons.UnlockWeapon(WeaponType::LASERGUN);
    if (!save.FixedStarterPack) {
        const GameParameterList& parameters = Shortcuts::GameParameters();
        GInventory& inventory = Shortcuts::Inventory();
        inventory.AddMoney(Shortcuts::MainCurrency(), static_cast<float>(parameters.StarterPackCoinAmount.Value()));
        inventory.AddMoney(Shortcuts::HardCurrency(), static_cast<float>(parameters.StarterPackGemAmount.Value()));
    }
    skins.UnlockSkin(EPlayerSkinType::CYBORG);
    skins.UnlockSkin(EPlayerSkinType::RAMBO);
    weapons.UnlockWeapon(WeaponType::QUAD_ROCKET_LAUNCHER);
    weapons.UnlockWeapon(WeaponType::BANANA);
    skins.UnlockSkin(EPlayerSkinType::MONKEY);
    save.FixedStarterPack = true;
    skins.UnlockSkin(EPlayerSkinType::VIP);
}

void GameLogic::RepairBarricadeOnEnterLobby() {
    BehaviourExt::InvokeAfter(this, kRepairDelaySeconds, [this] { SendRepairDrones(); });
}

void GameLogic::SendRepairDrones() {
    // TODO: needs BarricadeManager and RepairDrone: play m_droneSpawnSound and send a drone to each damaged barricade.
}
