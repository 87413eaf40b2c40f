/*
 * Keeps the gem count of the piggy bank across levels and saves. Gems earned in a level are
 * counted raw, turned into a capped reward after the victory, and land in the bank one at a time
 * through LandGem. A save made during the landing records the rest as owed, and the next OnStart
 * pays that debt in. The stage index in the save picks the capacity, and the fill level decides
 * whether the screen asks for its turn in the lobby.
 */
#include "economy/piggy_bank/piggy_bank_manager.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "economy/rewards/owed_prizes.h"
#include "engine/assets/fields.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(PiggyBankManager, -30);

namespace {

constexpr float kFirstShowingFill = 0.8f;

} // namespace

void PiggyBankManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::INGAME, {this, &PiggyBankManager::OnLevelStart});
    states.RegisterOnEnterState(EGameState::VICTORY, {this, &PiggyBankManager::OnVictory});
}

void PiggyBankManager::OnLevelStart(EGameState /*state*/, EGameState oldState) {
    m_isLanding = false;
    // Coming back from GAMEOVER continues the same level, so the gems counted before the defeat
    // are kept.
    const bool isRevive = oldState == EGameState::GAMEOVER;
    if (!isRevive)
        m_gemsEarnedThisLevel = 0;
}

void PiggyBankManager::OnVictory() {
    const bool isUnlocked =
        Shortcuts::LevelManager().CurrentLevelIndex() >= Shortcuts::GameParameters().PiggyBankUnlockLevel.Value();
    // An alternate run or a level below the unlock level lands nothing, so saves made after it owe
    // nothing.
    m_isLanding = isUnlocked && !Shortcuts::Get<LevelLogic>()->WasAlternateRun();
    m_landedGems = 0;
}

void PiggyBankManager::OnBeforeSave() const {
    // With 12 gems earned and 5 landed, the save owes 7. The landed ones are already in
    // PiggyBankGemAmount and must not be counted twice.
    OwedPrizes::Load()->PiggyBankGems = m_isLanding ? GetEarnedGemsThisLevel() - m_landedGems : 0;
}

void PiggyBankManager::OnStart() {
    // The exchange returns the old flag while setting it, so the starting gems are given once per
    // save.
    if (!std::exchange(Shortcuts::SaveData().PiggyBankDefaultGemsSet, true))
        AddGemsInPiggyBank(Shortcuts::GameParameters().PiggyStartAmount);
    // Clears the debt as it is paid, so that it cannot be paid again. This has to happen before
    // the save hook is added, because the hook overwrites the debt, with 0 when nothing is
    // landing.
    AddGemsInPiggyBank(std::exchange(OwedPrizes::Load()->PiggyBankGems, 0));
    SaveManager::Instance().OnBeforeSave.Add(this, &PiggyBankManager::OnBeforeSave);
}

void PiggyBankManager::LandGem() {
    ++m_landedGems;
    AddGemsInPiggyBank(1);
}

void PiggyBankManager::AddGemsInPiggyBank(int amount) {
    int& gems = Shortcuts::SaveData().PiggyBankGemAmount;
    gems = std::min(GetMaxGemsStorage(), gems + amount);
}

int PiggyBankManager::GetEarnedGemsThisLevel() const {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const int gems =
        Math::RoundToInt(parameters.PiggyBankEarnedGemMultiplier.Value() * static_cast<float>(m_gemsEarnedThisLevel));
    // The cap is applied last and so wins over the minimum. With a multiplier of 0.5 and a cap of
    // 10, 30 gems give 15 and are cut to 10, while 0 gems give 1.
    return std::min(parameters.PiggyBankMaxEarnedGems.Value(), std::max(1, gems));
}

int PiggyBankManager::GetMaxGemsStorage() const {
    const std::vector<int>& limits = Shortcuts::GameParameters().PiggyBankGemLimit;
    // LevelUp raises the stage without a limit, so stages past the end of the list keep its last
    // capacity. The list needs at least one entry, or at() throws.
    return limits.at(Math::Clamp(Shortcuts::SaveData().PiggyBankStageIndex, 0, static_cast<int>(limits.size()) - 1));
}

int PiggyBankManager::GetStoredGems() const {
    return std::min(Shortcuts::SaveData().PiggyBankGemAmount, GetMaxGemsStorage());
}

bool PiggyBankManager::IsFirstShowingDue() const {
    const GameSaveData& save = Shortcuts::SaveData();
    // Applies to the first stage only: a bank that holds 100 asks to be shown from 80 gems on.
    return save.PiggyBankStageIndex == 0 && !save.FirstTimePiggyBankScreenShown &&
           static_cast<float>(GetStoredGems()) >= kFirstShowingFill * static_cast<float>(GetMaxGemsStorage());
}

void PiggyBankManager::ShowPiggyBankScreen() {
    const auto isDue = [this] {
        return IsFirstShowingDue() || (IsPiggyBankFull() && !Shortcuts::SaveData().PiggyBankScreenShownForCurrentLevel);
    };
    LobbyFloor::Ask(LobbyFloor::Turn::PiggyBank, this, isDue, [this] {
        GameSaveData& save = Shortcuts::SaveData();
        // Both flags are worked out at the moment of showing, and |= keeps one that is already
        // set. At 80 of 100 only the first is set, so the full bank can still show itself later;
        // at 100 one showing settles both.
        save.FirstTimePiggyBankScreenShown |= IsFirstShowingDue();
        save.PiggyBankScreenShownForCurrentLevel |= IsPiggyBankFull();
        UIViewManager::ShowView(kViewName);
    });
}

void PiggyBankManager::CheckPiggyBankScreenShownForLevel() {
    if (!Shortcuts::SaveData().PiggyBankScreenShownForCurrentLevel)
        ShowPiggyBankScreen();
}

void PiggyBankManager::LevelUp() {
    GameSaveData& save = Shortcuts::SaveData();
    save.PiggyBankGemAmount = 0;
    ++save.PiggyBankStageIndex;
    save.PiggyBankScreenShownForCurrentLevel = false;
    // Raised last, so listeners find the bank empty and the new stage in place.
    OnLevelUp();
}
