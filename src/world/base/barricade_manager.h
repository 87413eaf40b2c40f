#pragma once

#include "engine/scene/component.h"

class Barricade;

/// Knows every barricade, their looks and their strength, and repairs them all.
class BarricadeManager : public Component {
public:
    /// By the level of the barricade upgrade; the last serves all higher ones.
    std::vector<Ref<Object>> BarricadeVisualsTemplates;
    std::vector<Ref<Barricade>> Barricades;
    /// Raised by every repair, also of a barricade that needed none.
    Event<Barricade&> OnRepairBarricade;

    float GetBarricadeMaxHealth();
    Ref<Object> GetVisualTemplate() const;

    void RepairAll();
    /// In gems when `RepairUseGems` is on, else in coins.
    int RepairAllPrice();
    bool BarricadeNeedFix() const { return DamagedCount() > 0; }
    /// One needs it and the player can pay.
    bool CanRepair();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    int DamagedCount() const;
};
