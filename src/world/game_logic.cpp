#include "world/game_logic.h"

#include "combat/h_math_utils.h"
#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/pools/master_pool.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "economy/skins/player_skin.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/platform/device.h"
#include "services/ads/ad_manager.h"
#include "services/ads/ad_settings.h"
#include "world/base/barricade.h"
#include "world/base/barricade_manager.h"
#include "world/drones/repair_drone.h"

REGISTER_COMPONENT(GameLogic, -1000);

namespace {

constexpr float kRepairDelaySeconds = 0.5f;
constexpr float kDroneLaunchDistance = 2; ///< From the player.
constexpr float kBannerDelaySeconds = 5;

void PaceAds() {
    AdSettings& ads = *Shortcuts::Get<AdSettings>();
    const auto& treatment = Shortcuts::SaveData().SegmentationTreatment;
    ads.DelayBetweenOdeeoISAds = static_cast<float>(Shortcuts::GameParameters().AudioISCoolDown.Value());
    ads.m_delayBetweenInterstitialAds = static_cast<float>(treatment.InterstitialCoolDown);
    ads.RVCoolDownSeconds = treatment.RVCooldown;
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
    PaceAds();

    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &GameLogic::RepairBarricadeOnEnterLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &GameLogic::OnEnterIngame});

    const std::string locale = Device::Locale();
    m_isBloodBanRegion =
        locale.size() >= 2 && std::ranges::count(m_bloodBanRegions, locale.substr(locale.size() - 2)) > 0;
}

void GameLogic::OnStart() {
    GrantPackContents();
    if (const Ref<AdManager> ads = Shortcuts::Get<AdManager>()) {
        ads->HideBanner();
        ads->DestroyBanner();
        ads->OnInitializedEvent.Add({this, &GameLogic::OnAdsInitialized});
    }
}

void GameLogic::OnAdsInitialized() {
    if (Shortcuts::LevelManager().CurrentLevelIndex() > 0)
        BehaviourExt::InvokeAfter(this, kBannerDelaySeconds, [] { Shortcuts::Get<AdManager>()->LoadBanner(); });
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
    const BarricadeManager& barricades = *Shortcuts::Get<BarricadeManager>();
    if (!barricades.BarricadeNeedFix())
        return;
    Audio::Play(m_droneSpawnSound);

    const Ref<Object> droneTemplate = Shortcuts::Get<MasterPoolReference>()->RepairDroneTemplate;
    const float height = droneTemplate->GetComponent<RepairDrone>()->PreferredHeight();
    const Vec3 player = m_player->CurrentPosition();
    for (const Ref<Barricade>& barricade : barricades.Barricades) {
        if (!barricade->Owner().IsActive() || !barricade->CanBeRepaired())
            continue;
        const Vec3 direction = HMathUtils::FastNormalized(barricade->Position() - player);
        const Vec3 start = Math::Flat(player + direction * kDroneLaunchDistance) + Math::kUp * height;
        MasterPool::SpawnObject<RepairDrone>(droneTemplate, start, Math::LookRotation(direction))->Setup(barricade);
    }
}
