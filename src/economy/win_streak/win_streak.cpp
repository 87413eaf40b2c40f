/*
 * Counts victories in a row and pays the prizes set on certain counts. `WinStreak` raises the
 * saved count on entering VICTORY and notes it as the owed gate; `WinStreakRewards` pays that gate
 * when VICTORY is left, or one frame after the start, unless `TakeOwedGate` has struck it out by
 * then. A defeat just remembers the count. The break follows when the lobby is entered from
 * GAMEOVER, or at the next start if the game was saved while the defeat stood.
 */
#include "economy/win_streak/win_streak.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "economy/rewards/currency_rewards.h"
#include "economy/rewards/owed_prizes.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "services/analytics/dasko_tolva.h"
#include "world/level/level_logic.h"

REGISTER_SETTINGS(WinStreakSettings, "win_streak");
REGISTER_COMPONENT(WinStreakRewards);
REGISTER_COMPONENT(WinStreak);

namespace {

constexpr int kFallbackGems = 100;

/// On a victory the index is already that of the next level.
bool IsStreakAtStake() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    return parameters.WinStreakEnabled && !Shortcuts::Get<LevelLogic>()->WasAlternateRun() &&
           Shortcuts::LevelManager().CurrentLevelIndex() >= parameters.WinStreakFirstLevel;
}

void SetStreakCount(int count) {
    Shortcuts::SaveData().StreakCount = count;
    Shortcuts::SaveData().LastStreakRefreshTime = DateTime::Now();
}

} // namespace

void WinStreakRewardDefinition::Describe(Fields& fields) {
    fields.Required("UniqueId", UniqueId);
    fields.Required("RewardBase", RewardBase);
}

void WinStreakSettings::Describe(Fields& fields) {
    fields.Required("SkinRewards", SkinRewards);
    fields.Required("WeaponRewards", WeaponRewards);
}

void WinStreakRewards::Describe(Fields& fields) {
    fields.Required("m_winStreakRewardSettungs", m_winStreakRewardSettungs);
}

void WinStreakRewards::OnCreate() {
    Shortcuts::InitSingleton(this);
    // Leaving the victory screen settles a gate that is still owed; one already taken has been
    // emptied, so nothing is paid twice.
    Shortcuts::GameStateManager().RegisterOnExitState(EGameState::VICTORY, {this, &WinStreakRewards::PayOwedGate});
}

void WinStreakRewards::OnStart() {
    RefreshRewards();
    // By then whatever grants a prize has started too.
    BehaviourExt::InvokeNextFrame(this, [this] { PayOwedGate(); });
}

bool WinStreakRewards::IsRewardIndex(int gate) const {
    return std::ranges::find(winStreakGates, gate) != winStreakGates.end();
}

int WinStreakRewards::GetRewardIndex(int gate) const {
    const auto found = std::ranges::find(winStreakGates, gate);
    // 0 is also the index of the first gate, so ask `IsRewardIndex` first. With gates 3, 5 and 10,
    // 5 gives 1, while 4 gives 0 just as 3 does.
    return found == winStreakGates.end() ? 0 : static_cast<int>(found - winStreakGates.begin());
}

std::shared_ptr<RewardBase> WinStreakRewards::RewardAt(int rewardIndex) const {
    return winStreakRewards.at(static_cast<std::size_t>(rewardIndex)).RewardBase;
}

void WinStreakRewards::RefreshRewards() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    // Both lists are emptied before parsing, so a gate that is no number leaves no gates at all
    // rather than half a table.
    winStreakGates.clear();
    winStreakRewards.clear();

    std::vector<int> gates;
    for (const std::string& word : Strings::Split(parameters.WinStreakGates.Value(), '_')) {
        const std::optional<int> gate = Strings::ParseInt(word);
        if (!gate)
            return Log::Error("COULD NOT PARSE REWARDS");
        gates.push_back(*gate);
    }
    // The order matters: `DefinitionFor` looks at the rewards already in the list to avoid giving
    // the same one twice.
    for (const std::string& token : Strings::Split(parameters.WinStreakRewards.Value(), '_'))
        winStreakRewards.push_back(DefinitionFor(Strings::ToUpper(token)));
    // Gates without a prize are dropped: gates "3_5_10" with rewards "50_SKIN" leave 3 and 5.
    // Surplus rewards stay in the list, but no gate leads to them.
    gates.resize(std::min(gates.size(), winStreakRewards.size()));
    winStreakGates = std::move(gates);
}

// Picks the first skin or weapon that can still be rewarded and is not yet in the table, so two
// "SKIN" tokens give two different skins.
WinStreakRewardDefinition WinStreakRewards::DefinitionFor(const std::string& token) const {
    if (token == "SKIN" || token == "WEAPON") {
        const WinStreakSettings& settings = *m_winStreakRewardSettungs;
        for (const auto& candidate : token == "SKIN" ? settings.SkinRewards : settings.WeaponRewards) {
            if (candidate.RewardBase->CanBeRewarded({}) &&
                std::ranges::count(winStreakRewards, candidate.RewardBase, &WinStreakRewardDefinition::RewardBase) == 0)
                return candidate;
        }
    }
    // "50" gives 50 gems. A "SKIN" or "WEAPON" that found no candidate also ends here and, being
    // no number, gives `kFallbackGems`. The id carries the place in the table, "Gem_0" for the
    // first.
    const int gems = Strings::ParseInt(token).value_or(kFallbackGems);
    return {fmt::format("Gem_{0}", winStreakRewards.size()),
            std::make_shared<RewardCurrency>(Shortcuts::HardCurrency(), gems)};
}

RewardBase::OverrideData WinStreakRewards::ClaimContext() {
    return OwedPrizes::Context("winStreak");
}

bool WinStreakRewards::TakeOwedGate(int gate) {
    std::optional<int>& owed = OwedPrizes::Load()->StreakGate;
    // An empty optional equals no number, so this also covers the case where nothing is owed.
    if (owed != gate)
        return false;
    owed.reset();
    return true;
}

void WinStreakRewards::PayOwedGate() {
    // Read and emptied in one step, before paying, because both the delayed call after the start
    // and the exit from VICTORY come here.
    const std::optional<int> gate = std::exchange(OwedPrizes::Load()->StreakGate, std::nullopt);
    if (!gate)
        return;
    // The first refresh makes the prize fit what the player has now; the one after the payment
    // moves later gates on from what was just given.
    RefreshRewards();
    // Every counted victory is recorded as owed, so a count that is no gate is quietly dropped
    // here.
    if (IsRewardIndex(*gate))
        OwedPrizes::PayUnseen(*RewardAt(GetRewardIndex(*gate)), ClaimContext());
    RefreshRewards();
}

void WinStreak::OnEnable() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::VICTORY, {this, &WinStreak::UpdateStreakCount});
    states.RegisterOnEnterState(EGameState::GAMEOVER, {this, &WinStreak::OnDefeat});
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &WinStreak::ResetStreakCount});
}

void WinStreak::OnStart() {
    // The flag is cleared as it is read, so one lost streak breaks once. `OnDefeat` has to come
    // before `Break`, whose event needs `m_countAtDefeat`, and that is 0 in a new component.
    if (std::exchange(OwedPrizes::Load()->IsStreakLost, false)) {
        OnDefeat();
        Break();
    }
    SaveManager::Instance().OnBeforeSave.Add(this, &WinStreak::OnBeforeSave);
}

void WinStreak::OnDisable() {
    // It may have gone first as the game ends.
    const Ref<GameStateManager> states = Shortcuts::Get<GameStateManager>();
    if (!states)
        return;
    states->UnregisterOnEnterState(EGameState::VICTORY, {this, &WinStreak::UpdateStreakCount});
    states->UnregisterOnEnterState(EGameState::GAMEOVER, {this, &WinStreak::OnDefeat});
    states->UnregisterOnEnterState(EGameState::LOBBY, {this, &WinStreak::ResetStreakCount});
}

void WinStreak::UpdateStreakCount(EGameState /*newState*/, EGameState /*oldState*/) {
    if (!IsStreakAtStake())
        return;
    const int count = Shortcuts::SaveData().StreakCount + 1;
    SetStreakCount(count);
    Log::Info("STREAK INCREASED. STREAK COUNT: {0}", count);
    // Whether it is a gate is settled when it is paid, by the table as it is then.
    OwedPrizes::Load()->StreakGate = count;
}

void WinStreak::OnDefeat() {
    m_countAtDefeat = Shortcuts::SaveData().StreakCount;
}

// Works the flag out afresh at each save, so a later save withdraws it once the defeat no longer
// stands. A game over that is still pending counts as a defeat already, while a pending return to
// INGAME counts as a revive.
void WinStreak::OnBeforeSave() const {
    GameStateManager& states = Shortcuts::GameStateManager();
    const bool hasFallen = states.State() == EGameState::GAMEOVER || states.IsPending(EGameState::GAMEOVER);
    const bool isRevived = states.IsPending(EGameState::INGAME);
    OwedPrizes::Load()->IsStreakLost = hasFallen && !isRevived && IsStreakAtStake();
}

std::string WinStreak::BreakEventName() const {
    // The first break in a save is sent as "streak_max:7", say, and later ones as
    // "streak_broke:4".
    return (Shortcuts::SaveData().hasStreakBeenRecorded ? "streak_broke:" : "streak_max:") +
           std::to_string(m_countAtDefeat);
}

void WinStreak::ResetStreakCount(EGameState /*newState*/, EGameState oldState) {
    // Entering the lobby from any other state leaves the streak alone.
    if (oldState == EGameState::GAMEOVER && IsStreakAtStake())
        Break();
}

void WinStreak::Break() {
    // Has to be sent before the flag below is set, since `BreakEventName` chooses its prefix by
    // that flag.
    DaskoTolva::Bridge().TrackDesignEvent(BreakEventName(), 0);
    Shortcuts::SaveData().hasStreakBeenRecorded = true;
    SetStreakCount(0);
    Log::Info("STREAK RESET. STREAK COUNT: {0}", 0);
    m_inGameSpentTime = 0;
}
