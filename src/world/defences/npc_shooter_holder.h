#pragma once

#include "world/defences/defender_holder.h"

class NPCShooter;
struct Sprite;

/// A guard spot. It places the shooter of its saved level, and its circle opens the panel that upgrades him, now and
/// then for a video instead of coins.
class NPCShooterHolder : public DefenderHolder {
public:
    static void ResetData() { m_shooterHolders.clear(); }

    void SpawnNPC();
    /// Takes the coins; the caller has checked that they are there.
    void UpgradeNPC(int price);
    void UpdateFreeUpgradeProbability();
    /// Of the shooter of the present level, also while the last one is still making way for him.
    const Sprite& Portrait() const;
    bool CanGetFreeUpgrade() const { return m_canGetFreeUpgrade; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnPlayerEnter() override;
    void OnEnterLobby() { UpdateFreeUpgradeProbability(); }
    bool IsAtLastLevel() const;

    static inline std::vector<Ref<NPCShooterHolder>> m_shooterHolders;

    std::vector<Ref<NPCShooter>> m_shooterTemplates;
    float m_shooterRotationAngle = 0;
    bool m_enableFreeUpgrade = true;

    bool m_canGetFreeUpgrade = false;
    Ref<NPCShooter> m_currentShooter;
};
