/*
 * Ties a goal to its save record and keeps the table of live handlers. A prototype is cloned,
 * Setup binds the clone to a definition and a record, and progress then goes through Advance and
 * UpdateMissionProgress into that record. Setup has to come before anything that reads progress,
 * because the record pointer is null until then.
 */
#include "economy/missions/mission_handler.h"

#include "economy/rewards/reward_base.h"
#include "engine/assets/fields.h"
#include "services/analytics/dasko_tolva.h"

void MissionHandler::Describe(Fields& fields) {
    fields.Optional("m_goal", m_goal);
    DescribeParameters(fields);
}

std::shared_ptr<MissionData> MissionHandler::NewRecord(const MissionList::MissionDefinition& definition) {
    auto data = std::make_shared<::MissionData>();
    data->MissionId = definition.UniqueId;
    definition.Reward->GenerateRandomValue(data->RandomData);
    return data;
}

MissionHandlerPtr MissionHandler::Clone() {
    // The dynamic type picks the factory, so a clone of a derived kind is of that kind.
    const std::shared_ptr<Described> fresh = TypeRegistry::Find(typeid(*this))->create();
    const auto cloned = std::static_pointer_cast<MissionHandler>(fresh);
    CloneIntoInternal(*cloned);
    CloneInto(*cloned);
    return cloned;
}

void MissionHandler::CloneInto(MissionHandler& cloned) {
    // CopyValue works through Describe, and this wrapper shows it only the kind's own parameters;
    // the goal was copied before.
    struct Parameters {
        MissionHandler& handler;
        void Describe(Fields& fields) { handler.DescribeParameters(fields); }
    };
    Parameters copy{cloned};
    CopyValue(copy, Parameters{*this}, Remap());
}

void MissionHandler::Setup(const MissionList::MissionDefinition& definition, std::shared_ptr<::MissionData> data) {
    m_missionDefinition = &definition;
    m_missionData = std::move(data);
}

Referable* MissionHandler::Listener() {
    if (!m_listener)
        m_listener = std::make_unique<Referable>();
    return m_listener.get();
}

void MissionHandler::Advance(int amount) {
    // Added as double, so that a progress near the limit of int cannot overflow in the sum.
    UpdateMissionProgress(Math::TruncateToInt(static_cast<double>(m_missionData->Progress) + amount));
}

void MissionHandler::UpdateMissionProgress(int newProgress) {
    m_missionData->Progress = newProgress;
    // The exchange runs only once the goal is met and yields the old flag, so the event is sent on
    // the first crossing and not on later counts.
    if (IsFinished() && !std::exchange(m_missionData->Completed, true))
        DaskoTolva::Bridge().TrackDesignEvent("Mission Completed: " + m_missionData->MissionId);
}

void MissionHandlerTable::Add(MissionHandlerPtr handler) {
    if (m_vacated.empty())
        return m_places.push_back(std::move(handler));
    // With places 0 to 2 and then 1 vacated, the next handler goes to 1, and the one after it to
    // the end.
    m_places[m_vacated.back()] = std::move(handler);
    m_vacated.pop_back();
}

bool MissionHandlerTable::Remove(const MissionHandler& handler) {
    const auto place = std::ranges::find_if(m_places, [&](const auto& held) { return held.get() == &handler; });
    if (place == m_places.end())
        return false;
    m_vacated.push_back(static_cast<std::size_t>(place - m_places.begin()));
    // The place is emptied, not erased, so the indices in m_vacated stay valid.
    place->reset();
    return true;
}

MissionHandlerPtr MissionHandlerTable::Find(const MissionData& data) const {
    const auto place =
        std::ranges::find_if(m_places, [&](const auto& held) { return held && &held->MissionData() == &data; });
    return place == m_places.end() ? nullptr : *place;
}

std::vector<MissionHandlerPtr> MissionHandlerTable::Handlers() const {
    std::vector<MissionHandlerPtr> handlers = m_places;
    std::erase(handlers, nullptr);
    return handlers;
}

bool MissionHandlerTable::IsAnyWaitingToBeClaimed() const {
    return std::ranges::any_of(m_places, [](const auto& held) { return held && held->IsWaitingToBeClaimed(); });
}
