#include "screens/weapons/try_gun_popup_button.h"

#include "combat/player/player_controller.h"
#include "combat/powerups/powerups_manager.h"
#include "combat/weapons/weapon_base.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "economy/rewards/owed_prizes.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/math/random.h"
#include "screens/weapons/weapon_display.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view.h"
#include "world/modes/infinite_mode.h"

REGISTER_COMPONENT(TryGunPopupButton);
REGISTER_COMPONENT(TryWeaponHolderButton);

namespace {

constexpr float kInfiniteModeDelay = 2.5f;

bool IsLocked(WeaponType type) {
    return !Shortcuts::SaveData().AllWeaponData[type].Unlocked;
}

} // namespace

void TryGunPopupButton::Describe(Fields& fields) {
    fields.Required("m_buttonTransform", m_buttonTransform);
    fields.Required("m_anchorTop", m_anchorTop);
    fields.Required("m_anchorBottom", m_anchorBottom);
    fields.Required("m_weaponPortrait", m_weaponPortrait);
    fields.Required("m_timerImage", m_timerImage);
    fields.Required("m_tryText", m_tryText);
    fields.Required("m_keepText", m_keepText);
    fields.Operation("ClaimReward", this, &TryGunPopupButton::ClaimReward);
}

void TryGunPopupButton::OnCreate() {
    Shortcuts::InitSingleton(this);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME, {this, &TryGunPopupButton::OnGameStart});
    m_gameUntilAsk = Shortcuts::GameParameters().TryWeaponAskFirstCooldown.Value();
    if (const auto owed = OwedPrizes::Load(); owed->TrialGames > 0) {
        m_weaponType = owed->TrialWeapon;
        RemainingGames = owed->TrialGames;
    }
}

void TryGunPopupButton::OnStart() {
    Shortcuts::Get<WeaponManager>()->OnWeaponUnlocked.Add(this, &TryGunPopupButton::OnWeaponUnlocked);
}

bool TryGunPopupButton::IsTryingWeapon() {
    return IsLocked(Shortcuts::SaveData().CurrentWeapon);
}

void TryGunPopupButton::EndTrialTime() {
    RemainingGames = OwedPrizes::Load()->TrialGames = 0;
}

void TryGunPopupButton::StartPrizeTrial(WeaponType type, int games) {
    StartTrial(type, games);
    const auto owed = OwedPrizes::Load();
    owed->TrialWeapon = type;
    owed->TrialGames = games;
}

void TryGunPopupButton::StartTrial(WeaponType type, int games) {
    EndTrialTime();
    m_weaponType = type;
    RemainingGames = games;
    if (Shortcuts::SaveData().CurrentWeapon != type)
        Shortcuts::Get<PlayerController>()->RequestSwitch(type);
}

void TryGunPopupButton::OnWeaponUnlocked(WeaponType type) {
    // Wherever it was bought: the trial of an owned weapon would never count down, and would bar all others.
    if (type == m_weaponType)
        EndTrialTime();
    if (GameSaveData& save = Shortcuts::SaveData(); type == save.CurrentWeapon)
        save.LastEquippedUnlockedWeapon = type;
}

void TryGunPopupButton::OnGameStart(EGameState /*newState*/, EGameState oldState) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (oldState != EGameState::LOBBY || !parameters.EnableTryWeapon.Value() ||
        Shortcuts::LevelManager().CurrentLevelIndex() + 1 < parameters.TryWeaponLevelRequired.Value())
        return;
    if (const Ref<PowerupsManager> powerups = Shortcuts::Get<PowerupsManager>())
        StartRoutine(powerups->ProcessPowerups([this](EGameState) { CountLevelStart(); }, oldState));
    else
        CountLevelStart();
}

void TryGunPopupButton::CountLevelStart() {
    if (IsTryingWeapon()) {
        if (int& owedGames = OwedPrizes::Load()->TrialGames; owedGames > 0)
            --owedGames;
        if (--RemainingGames <= 0)
            Show();
        return;
    }
    if (m_gameUntilAsk <= 0 && !Shortcuts::Get<PlayerController>()->IsTankEquipped() && GetNonUnlockedPremiumWeapon())
        Show();
    --m_gameUntilAsk;
}

void TryGunPopupButton::Show() {
    if (InfiniteMode::IsRunning())
        BehaviourExt::InvokeAfter(this, kInfiniteModeDelay, [this] { GetUIView()->Show(); });
    else
        GetUIView()->Show();
}

std::optional<WeaponType> TryGunPopupButton::GetNonUnlockedPremiumWeapon() {
    const WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    std::vector<WeaponType> nonOwnedPremiumGuns;
    for (const auto& [type, weapon] : weapons.Weapons) {
        if (weapon->IsPremium() && IsLocked(type) && type != WeaponType::LIGHT_SABER)
            nonOwnedPremiumGuns.push_back(type);
    }
    if (nonOwnedPremiumGuns.empty())
        return std::nullopt;

    const std::vector<std::string>& order = Shortcuts::GameParameters().TryWeaponOrderWeaponName.Value();
    for (int place = std::max(Shortcuts::SaveData().TryWeaponShowCount, 0); place < std::ssize(order); ++place) {
        const std::optional<WeaponType> type = ParseEnum<WeaponType>(order[place]);
        if (type && IsLocked(*type) && weapons.GetWeaponTemplate(*type))
            return type;
    }
    return nonOwnedPremiumGuns[Random::Range(0, static_cast<int>(nonOwnedPremiumGuns.size()))];
}

void TryGunPopupButton::OnShow() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const RectTransform& place = *(parameters.TryWeaponDisplayOnTop.Value() ? m_anchorTop : m_anchorBottom);
    m_buttonTransform->SetAnchors(place.AnchorMin(), place.AnchorMax());
    m_buttonTransform->SetAnchoredPosition(place.AnchoredPosition());
    m_gameUntilAsk = parameters.TryWeaponAskCooldown.Value();

    const bool keeping = IsTryingWeapon();
    if (keeping) {
        m_offeredWeapon = Shortcuts::SaveData().CurrentWeapon;
    } else if (const std::optional<WeaponType> offered = GetNonUnlockedPremiumWeapon()) {
        m_offeredWeapon = *offered;
        ++Shortcuts::SaveData().TryWeaponShowCount;
    } else {
        return;
    }
    m_timerEndTime = Time::Now() + OfferSeconds();
    m_weaponPortrait->SetTexture(WeaponDisplay::Picture(m_offeredWeapon));
    m_keepText->SetActive(keeping);
    m_tryText->SetActive(!keeping);
}

float TryGunPopupButton::OfferSeconds() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    return (IsTryingWeapon() ? parameters.TryWeaponKeepButtonDuration : parameters.TryWeaponButtonDuration).Value();
}

void TryGunPopupButton::VisibleUpdate() {
    if (GetUIView()->IsHiding())
        return;
    const auto secondsLeft = static_cast<float>(m_timerEndTime - Time::Now());
    m_timerImage->SetFillAmount(secondsLeft / OfferSeconds());
    if (secondsLeft >= 0)
        return;
    GetUIView()->Hide();
    if (IsTryingWeapon())
        Shortcuts::Get<PlayerController>()->RequestSwitch(Shortcuts::SaveData().LastEquippedUnlockedWeapon);
}

void TryGunPopupButton::ClaimReward() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const auto& games = IsTryingWeapon() ? parameters.TryWeaponKeepGameDuration : parameters.TryWeaponGameDuration;
    StartTrial(m_offeredWeapon, games.Value());
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(fmt::format("TryWeapon:{0}", EnumName(m_offeredWeapon)));
    GetUIView()->Hide();
}

void TryWeaponHolderButton::Describe(Fields& fields) {
    fields.Operation("OnClaim", this, &TryWeaponHolderButton::OnClaim);
}

void TryWeaponHolderButton::OnClaim() {
    Shortcuts::Get<TryGunPopupButton>()->StartTrial(m_weaponType, TryGunPopupButton::kPlainTrialGames);
}
