#include "economy/chests/treasure_chest_object.h"

#include "combat/player/is_player.h"
#include "core/input/virtual_joystick.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/parameter_record.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/stored_moment.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/canvas/image.h"
#include "engine/render/model_renderer.h"
#include "screens/chests/chest_canvas.h"
#include "screens/chests/treasure_chest_screen.h"
#include "services/ads/rewarded_ad_button.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/ui_shine_effect.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_reward.h"

REGISTER_COMPONENT(TreasureChestObject);

namespace {

constexpr std::string_view kUnlockView = "ChestUnlock";

/// Asked of the state rather than remembered, since a room bought in a fight brings out its chest in mid-level.
bool IsPlayerInGame() {
    const EGameState state = Shortcuts::GameStateManager().State();
    return state != EGameState::LOBBY && state != EGameState::LOADING;
}

const RvChestConfiguration& Configuration() {
    return RecordOf<RvChestConfiguration>(Shortcuts::GameParameters().RVChestConfiguration);
}

/// How long a chest keeps closed, once so many others have been started.
int MinutesToWait(double startedBefore) {
    const RvChestConfiguration& timers = Configuration();
    constexpr double kYear = 525'600;
    return Math::TruncateToInt(
        std::min(kYear, timers.timerChestInitialTimer + timers.timerChestAdditionalTimer * startedBefore));
}

bool IsOpened(const std::string& id) {
    const std::vector<std::string>& opened = Shortcuts::SaveData().OpenedChest;
    return std::ranges::find(opened, id) != opened.end();
}

} // namespace

void TreasureChestObject::Describe(Fields& fields) {
    fields.Required("m_uniqueId", m_uniqueId);
    fields.Required("m_visual", m_visual);
    fields.Required("m_openCanvas", m_openCanvas);
    fields.Required("m_timerCanvas", m_timerCanvas);
    fields.Required("m_button", m_button);
    fields.Optional("m_noRVButtonColor", m_noRVButtonColor);
    fields.Optional("m_rvSpinnerWrapper", m_rvSpinnerWrapper);
    fields.Optional("m_shineEffect", m_shineEffect);
    fields.Optional("m_openWithRV", m_openWithRV);
    fields.Required("m_uiViewToOpen", m_uiViewToOpen);
    fields.Optional("m_reward", m_reward);
    fields.Optional("m_isDroneModuleReward", m_isDroneModuleReward);
    fields.Optional("m_enableCurrencyGain", m_enableCurrencyGain);
    fields.Optional("m_openDirectlyWithoutPopup", m_openDirectlyWithoutPopup);
    fields.Operation("OpenChest", this, &TreasureChestObject::OpenChest);
}

TimeSpan TreasureChestObject::TimeUntilOpen(const std::string& chestID) {
    GameSaveData& save = Shortcuts::SaveData();
    const int longest = MinutesToWait(std::max(save.RVChestOpenedCount - 1, 0));
    return StoredMoment(save.AllChestData[chestID].ChestOpenEndTime, TimeSpan::FromMinutes(longest)) - DateTime::Now();
}

ChestData& TreasureChestObject::Data() const {
    return Shortcuts::SaveData().AllChestData[m_uniqueId];
}

void TreasureChestObject::OnCreate() {
    Register();
    if (IsOpened(m_uniqueId))
        return Owner().Destroy();

    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::GAMEOVER, {this, &TreasureChestObject::OnGameOver});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &TreasureChestObject::OnEnterLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &TreasureChestObject::OnEnterGame});
    OnChestUnlocked.Add(this, &TreasureChestObject::UnlockChest);
    OnChestTimerStarted.Add(this, &TreasureChestObject::StartTimer);
    DisableRV();
    if (!IsPlayerInGame())
        OnEnterLobby();
}

void TreasureChestObject::Register() {
    std::erase_if(m_chests, [](const auto& chest) { return !chest || chest->Owner().IsDestroyed(); });
    for (const Ref<TreasureChestObject>& chest : m_chests) {
        if (chest->m_uniqueId == m_uniqueId)
            Log::Error("There are several Chests with the same Unique ID: {}", m_uniqueId);
    }
    m_chests.emplace_back(this);
    Shortcuts::SaveData().AllChestData.try_emplace(m_uniqueId);
}

void TreasureChestObject::DisableRV() {
    m_openWithRV = false;
    if (m_shineEffect)
        m_shineEffect->SetEnabled(false);
    if (m_rvSpinnerWrapper)
        m_rvSpinnerWrapper->Destroy();
    m_button->SetBypassRV(true);
    m_button->GetComponent<Image>()->SetColor(m_noRVButtonColor);
}

void TreasureChestObject::OnTriggerEnter(Collider& other) {
    if (!m_openDirectlyWithoutPopup)
        m_visit.OnContact(other);
    else if (IsPlayer(other))
        OpenChest();
}

void TreasureChestObject::OnTriggerStay(Collider& other) {
    if (!m_visit.Begins(other))
        return;
    if (!Configuration().timerChestEnabled)
        m_openCanvas->Show();
    else if (!IsPlayerInGame())
        OfferTimer();
}

void TreasureChestObject::OnTriggerExit(Collider& other) {
    if (IsPlayer(other))
        m_openCanvas->Hide();
}

void TreasureChestObject::OfferTimer() {
    Shortcuts::Get<VirtualJoystick>()->ReleaseJoystick();
    const Ref<ChestCanvas> panel = UIViewManager::ShowView(kUnlockView)->GetComponent<ChestCanvas>();
    panel->ShowModel(m_visual->GetModel());
    panel->Setup(m_uniqueId, MinutesToWait(Shortcuts::SaveData().RVChestOpenedCount),
                 Configuration().timerChestRVThreshold);
}

void TreasureChestObject::OnEnterGame() {
    m_timerCanvas->GetUIView()->Hide();
}

void TreasureChestObject::OnEnterLobby() {
    if (Data().IsChestTimerStarted)
        StartTimer(m_uniqueId);
}

void TreasureChestObject::OnGameOver() {
    m_openCanvas->Hide();
}

void TreasureChestObject::StartTimer(const std::string& chestID) {
    if (chestID != m_uniqueId || IsOpened(m_uniqueId))
        return;
    m_timerCanvas->GetUIView()->Show();
    m_timerCanvas->SetTimer(m_uniqueId);
}

void TreasureChestObject::UnlockChest(const std::string& chestID) {
    if (chestID != m_uniqueId)
        return;
    // The wait has been served or paid for. If the game ends before the claim, the chest stands ready at the next
    // start.
    Data().IsChestTimerStarted = true;
    Data().ChestOpenEndTime = DateTime::Now();
    OpenChest();
}

void TreasureChestObject::OpenChest() {
    if (IsOpened(m_uniqueId))
        return;
    TreasureChestScreen::Prize prize;
    prize.chest = this;
    prize.rewardTemplate = m_reward;
    prize.configuration = Configuration();
    prize.enableCurrencyGain = m_enableCurrencyGain;
    if (m_isDroneModuleReward) {
        if (const auto [module, quantity] = Shortcuts::Get<DroneManager>()->PickDroneModuleLoot(); module) {
            prize.rewardTemplate = module->Owner();
            prize.rewardQuantity = quantity;
        }
    }
    Shortcuts::Get<VirtualJoystick>()->ReleaseJoystick();
    UIViewManager::GetView(m_uiViewToOpen.Name)->GetComponent<TreasureChestScreen>()->Show(std::move(prize));
}

void TreasureChestObject::ClaimChest() {
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent("OpenChest:" + m_uniqueId);
    Shortcuts::SaveData().OpenedChest.push_back(m_uniqueId);
    Owner().Destroy();
}
