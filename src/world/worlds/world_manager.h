#pragma once

#include "core/events/ordered_action.h"
#include "engine/scene/component.h"
#include "world/worlds/world_definition.h"
#include "world/worlds/world_level.h"

/// Keeps one world in the scene, the one that the player's level belongs to, and that world's statistics. The first is
/// loaded in its start hook, so listen to `OnLoadNewWorld` from a create hook.
class WorldManager : public Component {
public:
    OrderedAction<WorldLevel&> OnLoadNewWorld;

    const Ref<WorldLevel>& CurrentWorldInstance() const { return m_currentWorldInstance; }
    const Ref<WorldDefinition>& CurrentWorldDefinition() const { return m_currentWorldDefinition; }
    void SetCurrentWorldDefinition(const Ref<WorldDefinition>& world) { m_currentWorldDefinition = world; }
    /// Where the player may travel next.
    const Ref<WorldDefinition>& AboutToJoinWorld() const { return m_aboutToJoinWorld; }
    void SetAboutToJoinWorld(const Ref<WorldDefinition>& world) { m_aboutToJoinWorld = world; }

    int GetCurrentWorldIndex() const { return m_currentWorldDefinition->WorldIndex; }
    float GetCoinMultiplier() const { return m_currentWorldDefinition->CoinMultiplier; }
    /// The current world's statistics in the save.
    WorldData& CurrentWorldData() const;
    /// -1 for a world that is not in the list.
    int GetWorldStartLevel(const Ref<WorldDefinition>& worldDefinition) const;
    /// The last world never ends.
    int GetWorldEndLevel(const Ref<WorldDefinition>& worldDefinition) const;
    /// Empty in the last world.
    Ref<WorldDefinition> NextWorldDefinition() const;
    /// The world that begins with the current level, unless the player is in it already.
    Ref<WorldDefinition> WorldToJoin() const;
    /// Whether there is one, and so no more fight in this base. What is bought for the base now would stay behind.
    static bool IsFlightDue();

    void SwitchToNewWorld(Ref<WorldDefinition> newWorld);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnMoneyChanged(const Ref<GCurrency>& currency, float newValue, float oldValue);
    void OnHCChanged(const Ref<GCurrency>& currency, float newValue, float oldValue);
    void OnGameOver();
    static void AddMissingWorldData();
    void RefreshWeaponDiscovery() const;

    Ref<WorldDefinition> m_base2WorldDefControl; ///< Takes the second world's place in the list.
    Ref<WorldLevel> m_currentWorldInstance;
    Ref<WorldDefinition> m_currentWorldDefinition;
    Ref<WorldDefinition> m_aboutToJoinWorld;
};
