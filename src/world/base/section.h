#pragma once

#include "engine/animation/tween.h"
#include "engine/base/strings.h"
#include "engine/scene/component.h"

/// A part of the base that is bought with coins. Its object, and so all that is in it, is inactive until then.
class Section : public Component {
public:
    /// The sections of the current world, by id.
    static inline std::map<std::string, Ref<Section>> AllSections;
    static void RunOnStart() { AllSections.clear(); }
    /// Empty when the current world has no such section.
    static Ref<Section> Find(const std::string& uniqueId);
    static std::vector<int> ParseRoomUnlockCost();
    /// The level index from which each room may be opened, where rooms are tied to levels.
    static std::vector<int> ParseRoomUnlockLevels();

    bool Unlocked = false;
    bool CanUnlockSection = true; ///< False while a level gate forbids it.
    bool Hidden = false;          ///< Its station must not show.
    int CoinSpent = 0;

    Event<> OnGoldUpdated;
    Event<> OnUnlocked;
    Event<> OnLocked;
    /// Raised before `Hidden` changes.
    Event<bool> OnHiddenStateChanged;

    const std::string& UniqueId() const { return m_uniqueId; }
    /// Only a room of the first world can be mandatory, since only buying one of those brings the start button back.
    bool IsRoomOfFirstWorld() const { return Strings::Contains(m_uniqueId, "Z1"); }
    int Cost() const { return m_cost; }
    void SetCost(int cost) { m_cost = cost; }
    /// From 0 to 1.
    float PaidShare() const { return m_cost > 0 ? static_cast<float>(CoinSpent) / static_cast<float>(m_cost) : 1; }

    /// Books coins that the caller has taken from the wallet, and unlocks when they cover the cost.
    void Pay(int amount);
    void UnlockSection();
    void UpdateSaveData();
    void SetHidden(bool hidden);
    /// Whether it has just been bought, and still grows to its size.
    bool IsSpringingUp() const { return m_growth.IsActive(); }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;
    void SetCostOfSection();

    std::string m_uniqueId;
    int m_cost = 0;
    std::vector<Ref<Object>> m_objectsToDisableOnUnlock;
    Tween m_growth;
};
