#pragma once

#include "core/save/save_records.h"
#include "economy/missions/mission_list.h"

/// The goal of one mission or achievement: it counts one kind of game event into its save record. The kinds are in
/// `mission_handlers.cpp`. A definition holds a prototype, and a live handler is a clone of that.
class MissionHandler : public Described {
public:
    /// A record for a mission or an achievement that begins now, with its reward's random part drawn.
    static std::shared_ptr<::MissionData> NewRecord(const MissionList::MissionDefinition& definition);

    /// A new handler of the same kind, goal and parameters, not yet set up.
    std::shared_ptr<MissionHandler> Clone();

    virtual void Setup(const MissionList::MissionDefinition& definition, std::shared_ptr<::MissionData> data);
    /// Counts from now until `OnDestroy`, also past the goal.
    virtual void Start() = 0;
    void OnDestroy() { m_listener.reset(); }
    /// In the player's language.
    virtual std::string GetDescription() const = 0;
    /// Whether it makes sense to offer this mission now. It is asked before `Setup`.
    virtual bool CanStartQuest() const { return true; }
    /// Takes the progress from the save's lifetime counter, where the kind has one. Only achievements do so.
    virtual void LoadFromGlobalData() {}
    void UpdateMissionProgress(int newProgress);
    bool IsFinished() const { return m_missionData->Progress >= m_goal; }
    bool IsWaitingToBeClaimed() const { return IsFinished() && !m_missionData->Claimed; }

    ::MissionData& MissionData() const { return *m_missionData; }
    const MissionList::MissionDefinition& MissionDefinition() const { return *m_missionDefinition; }
    int Goal() const { return m_goal; }

    void Describe(Fields& fields) final;

protected:
    /// Of the kind; every handler has a goal.
    virtual void DescribeParameters(Fields&) {}
    /// The owner of whatever `Start` subscribes. `OnDestroy` frees it, and so ends the subscriptions.
    Referable* Listener();
    void Advance(int amount = 1);

    int m_goal = 1;

private:
    void CloneIntoInternal(MissionHandler& cloned) const { cloned.m_goal = m_goal; }
    void CloneInto(MissionHandler& cloned);

    std::shared_ptr<::MissionData> m_missionData;
    const MissionList::MissionDefinition* m_missionDefinition = nullptr; ///< Lives for the whole run.
    std::unique_ptr<Referable> m_listener;
};

using MissionHandlerPtr = std::shared_ptr<MissionHandler>;

/// Live handlers by their record, since two active missions may share an id. They are listed in the order of adding,
/// but a new one takes the place that was vacated last.
class MissionHandlerTable {
public:
    void Add(MissionHandlerPtr handler);
    /// False when it was not there.
    bool Remove(const MissionHandler& handler);
    /// Null when that record has none.
    MissionHandlerPtr Find(const MissionData& data) const;
    std::vector<MissionHandlerPtr> Handlers() const;
    bool IsAnyWaitingToBeClaimed() const;

private:
    std::vector<MissionHandlerPtr> m_places;
    std::vector<std::size_t> m_vacated;
};
