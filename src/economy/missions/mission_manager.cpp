/*
 * Keeps the player's active missions going from the save to the claim. OnStart chooses the list,
 * resumes the saved records and then either fills an empty list or, in daily mode, gives every
 * open slot a time. OnUpdate turns the times that have come into missions, and FinishQuest frees
 * the slot and starts a new wait. The save holds the records, the waiting times and the index of
 * the next candidate, while the handlers live only in the table, so both must change together.
 */
#include "economy/missions/mission_manager.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/stored_moment.h"
#include "economy/rewards/reward_base.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "services/analytics/dasko_tolva.h"

REGISTER_COMPONENT(MissionManager);

namespace {

constexpr int kMostCandidates = 500;

GameParameterList& Parameters() {
    return Shortcuts::GameParameters();
}

bool HasFreeSlot() {
    return std::ssize(Shortcuts::SaveData().ActiveMissions) < MissionManager::MISSION_COUNT;
}

/// Turns a fixed currency into the gems of the mission's difficulty, for the rest of the run.
void OverrideReward(const MissionList::MissionDefinition& definition) {
    if (Parameters().MissionsRewards.Value() == "0_0_0")
        return;
    RewardBase::OverrideData overrideData;
    overrideData.CurrencyType = Shortcuts::HardCurrency();
    definition.Reward->SetAmount(overrideData, definition.GetRewardAmount());
    definition.Reward->SetOther(overrideData);
}

const std::vector<int>& AllCooldownMinutes() {
    const auto& parameter = Parameters().DailyMissionCooldown;
    // CooldownMinutes takes the last element, which an empty list lacks, so the default steps in.
    return parameter.Value().empty() ? parameter.DefaultValue() : parameter.Value();
}

int CooldownMinutes(int finishedToday) {
    const std::vector<int>& minutes = AllCooldownMinutes();
    // Past the end the last wait repeats: with 10, 30 and 60 minutes, the first claim of the day
    // waits 10, the third and each later one 60.
    return minutes.at(std::min(static_cast<std::size_t>(std::max(finishedToday, 0)), minutes.size() - 1));
}

} // namespace

std::vector<DateTime>& MissionManager::NextMissionTimes() {
    GameSaveData& save = Shortcuts::SaveData();
    // The last was claimed last. Those from before the count began anew may have waited longest.
    int finishedBefore = save.MissionFinishedToday;
    // Claims append to the list, so walking backwards pairs each time with the count it was made
    // under. With 2 finished today and three times, the last gets the wait for count 1, the one
    // before it that for count 0, and the first the longest wait.
    for (DateTime& next : save.NextMissionTimes | std::views::reverse) {
        const int minutes =
            --finishedBefore >= 0 ? CooldownMinutes(finishedBefore) : std::ranges::max(AllCooldownMinutes());
        StoredMoment(next, TimeSpan::FromMinutes(minutes));
    }
    return save.NextMissionTimes;
}

int MissionManager::ChosenList() {
    return std::max(Parameters().MissionList.Value(), 0);
}

void MissionManager::Describe(Fields& fields) {
    fields.Required("m_missionList", m_missionList);
    fields.Required("m_repeatableList", m_repeatableList);
}

void MissionManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void MissionManager::OnStart() {
    if (!Parameters().EnableDailyMissions)
        return;
    m_missionListIndex = static_cast<std::size_t>(ChosenList());
    if (m_missionListIndex >= m_missionList.size()) {
        Log::Error("GameParameter mission list index is an out of range value, using default value...");
        m_missionListIndex = 0;
    }
    // The saved missions come first, since the refill and the schedule both look at how many are
    // active.
    LoadMissions();
    RefillList();
    OnMissionsLoaded(true);
    if (IsDailyMode())
        ScheduleEmptySlots();
}

void MissionManager::LoadMissions() {
    auto& missions = Shortcuts::SaveData().ActiveMissions;
    std::erase_if(missions, [this](const auto& data) {
        // Drops empty records, ids that neither list knows and retired missions still in progress;
        // the loop below relies on finding a definition. A completed retired one stays until it is
        // claimed.
        return !data || !GetMissionDefinition(data->MissionId) || (!data->Completed && IsRetired(data->MissionId));
    });
    for (const std::shared_ptr<MissionData>& data : missions) {
        const MissionList::MissionDefinition& definition = *GetMissionDefinition(data->MissionId);
        Begin(definition.Type->Clone(), definition, data);
    }
}

bool MissionManager::IsRetired(std::string_view key) const {
    return m_missionList.at(m_missionListIndex)->IsRetired(key) ||
           (RepeatableList() && RepeatableList()->IsRetired(key));
}

void MissionManager::RefillList() {
    if (!IsListMode() || !Shortcuts::SaveData().ActiveMissions.empty())
        return;
    for (int slot = 0; slot < MISSION_COUNT; ++slot)
        GenerateNewQuest();
}

void MissionManager::ScheduleEmptySlots() {
    GameSaveData& save = Shortcuts::SaveData();
    const DateTime now = DateTime::Now();
    if (now >
        StoredMoment(save.LastDailyMissionTodayTime).AddMinutes(Parameters().DailyMissionCooldownResetTime.Value())) {
        save.LastDailyMissionTodayTime = now;
        save.MissionFinishedToday = 0;
    }
    // Each slot is either an active mission or a waiting time. One that is neither gets the
    // present moment, and so falls due at the next update.
    while (std::ssize(save.ActiveMissions) + std::ssize(save.NextMissionTimes) < MISSION_COUNT)
        save.NextMissionTimes.push_back(now);
}

void MissionManager::OnUpdate() {
    if (!Parameters().EnableDailyMissions || !IsDailyMode() || !HasFreeSlot())
        return;
    const DateTime now = DateTime::Now();
    auto due = std::erase_if(NextMissionTimes(), [now](DateTime time) { return time <= now; });
    for (; due > 0 && HasFreeSlot(); --due)
        GenerateNewQuest();
}

Ref<MissionList> MissionManager::RepeatableList() const {
    // The repeatable list goes with the main list at the same place; a main list without one gets
    // null.
    return m_missionListIndex < m_repeatableList.size() ? m_repeatableList[m_missionListIndex] : nullptr;
}

const MissionList::MissionDefinition* MissionManager::GetMissionDefinition(std::string_view key) const {
    if (const auto* definition = m_missionList.at(m_missionListIndex)->GetMissionDefinition(key))
        return definition;
    return RepeatableList() ? RepeatableList()->GetMissionDefinition(key) : nullptr;
}

const MissionList::MissionDefinition* MissionManager::DefinitionAt(std::size_t missionIndex) const {
    const auto& main = m_missionList.at(m_missionListIndex)->MissionDefinitions;
    if (missionIndex < main.size())
        return &main[missionIndex];
    if (!RepeatableList() || RepeatableList()->MissionDefinitions.empty())
        return nullptr;
    const auto& repeatable = RepeatableList()->MissionDefinitions;
    // The index keeps growing and goes round the repeatable list: with 10 main and 4 repeatable
    // missions, index 15 is (15 - 10) % 4 = 1.
    return &repeatable[(missionIndex - main.size()) % repeatable.size()];
}

void MissionManager::GenerateNewQuest() {
    GameSaveData& save = Shortcuts::SaveData();
    save.MissionIndex = std::max(save.MissionIndex, 0);
    // In a repeatable list where nothing can start now, the index would go round for ever without
    // this limit.
    for (int step = 0; step < kMostCandidates; ++step) {
        const MissionList::MissionDefinition* candidate = DefinitionAt(static_cast<std::size_t>(save.MissionIndex));
        // Nothing is left to offer. The index stays put, so missions added to the end of the main
        // list later will still be offered.
        if (!candidate)
            return;
        // One that cannot start is passed over for good.
        ++save.MissionIndex;
        const MissionHandlerPtr handler = candidate->Type->Clone();
        if (!handler->CanStartQuest())
            continue;
        save.ActiveMissions.push_back(MissionHandler::NewRecord(*candidate));
        DaskoTolva::Bridge().TrackDesignEvent("Mission Available: " + candidate->UniqueId);
        Begin(handler, *candidate, save.ActiveMissions.back());
        return OnNewMission(handler);
    }
}

void MissionManager::Begin(const MissionHandlerPtr& handler, const MissionList::MissionDefinition& definition,
                           std::shared_ptr<MissionData> data) {
    OverrideReward(definition);
    handler->Setup(definition, std::move(data));
    // In the table before Start, because Start may complete the goal at once, as that of a
    // finished world does.
    m_missionDataToHandler.Add(handler);
    handler->Start();
}

std::vector<MissionHandlerPtr> MissionManager::GetFinishedQuests() const {
    std::vector<MissionHandlerPtr> handlers = m_missionDataToHandler.Handlers();
    std::erase_if(handlers, [](const MissionHandlerPtr& handler) { return !handler->IsWaitingToBeClaimed(); });
    return handlers;
}

void MissionManager::FinishQuest(const MissionHandlerPtr& handler) {
    // A second claim of the same handler ends here, so it cannot add another cooldown.
    if (!m_missionDataToHandler.Remove(*handler))
        return;
    GameSaveData& save = Shortcuts::SaveData();
    handler->MissionData().Claimed = true;
    handler->OnDestroy();
    std::erase_if(save.ActiveMissions, [&](const auto& data) { return data.get() == &handler->MissionData(); });
    if (IsDailyMode()) {
        // The count from before this claim picks the wait, which is what NextMissionTimes reckons
        // with. The time goes to the end of the list for the same reason.
        save.NextMissionTimes.push_back(DateTime::Now().AddMinutes(CooldownMinutes(save.MissionFinishedToday)));
        ++save.MissionFinishedToday;
    }
}
