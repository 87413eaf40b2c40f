/*
 * Keeps one trial at a time: starting one sets its weapon and its count of level starts, and
 * unlocking that weapon ends it. A prize trial is also written to `OwedPrizes`, from which
 * `OnCreate` restores it, so the fields here and that record have to change together.
 */
#include "economy/weapons/weapon_trial.h"

#include "combat/player/player_controller.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/rewards/owed_prizes.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"

REGISTER_COMPONENT(WeaponTrial);
REGISTER_COMPONENT(TryWeaponHolderButton);

void WeaponTrial::OnCreate() {
    Shortcuts::InitSingleton(this);
    if (const auto owed = OwedPrizes::Load(); owed->TrialGames > 0) {
        m_weaponType = owed->TrialWeapon;
        RemainingGames = owed->TrialGames;
    }
}

void WeaponTrial::OnStart() {
    Shortcuts::Get<WeaponManager>()->OnWeaponUnlocked.Add(this, &WeaponTrial::OnWeaponUnlocked);
}

bool WeaponTrial::IsTryingWeapon() {
    GameSaveData& save = Shortcuts::SaveData();
    return !save.AllWeaponData[save.CurrentWeapon].Unlocked;
}

void WeaponTrial::StartTrial(WeaponType type, int games) {
    // This zeroes the saved count too, so a plain trial that replaces a prize leaves nothing
    // behind to restore.
    EndTrialTime();
    m_weaponType = type;
    RemainingGames = games;
    if (Shortcuts::SaveData().CurrentWeapon != type)
        Shortcuts::Get<PlayerController>()->RequestSwitch(type);
}

void WeaponTrial::StartPrizeTrial(WeaponType type, int games) {
    // Has to come before the record is written, because it zeroes `TrialGames` there.
    StartTrial(type, games);
    const auto owed = OwedPrizes::Load();
    owed->TrialWeapon = type;
    owed->TrialGames = games;
}

void WeaponTrial::CountLevelStart() {
    // This may fall from 0 to -1, which still reads as expired; the saved count stops at 0.
    --RemainingGames;
    if (int& owedGames = OwedPrizes::Load()->TrialGames; owedGames > 0)
        --owedGames;
}

void WeaponTrial::EndTrialTime() {
    RemainingGames = OwedPrizes::Load()->TrialGames = 0;
}

void WeaponTrial::OnWeaponUnlocked(WeaponType type) {
    // Wherever it was bought: the trial of an owned weapon would never count down, and would bar all others.
    if (type == m_weaponType)
        EndTrialTime();
    if (GameSaveData& save = Shortcuts::SaveData(); type == save.CurrentWeapon)
        save.LastEquippedUnlockedWeapon = type;
}

void TryWeaponHolderButton::Describe(Fields& fields) {
    fields.Operation("OnClaim", this, &TryWeaponHolderButton::OnClaim);
}

void TryWeaponHolderButton::OnClaim() {
    Shortcuts::Get<WeaponTrial>()->StartTrial(m_weaponType, WeaponTrial::kPlainTrialGames);
}
