#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

#include <functional>

/// The frame of the inventory. It switches between the tabs, reopens on the last one, and may ask for an interstitial
/// on the way in and out.
class InventoryTab : public UIBehaviour {
public:
    enum class ETabType { WEAPON, DRONE, SKIN };

    static constexpr std::string_view kViewName = "Inventory";

    /// With the old tab and the new one.
    Event<ETabType, ETabType> OnTabChange;

    ETabType CurrentTabType() const { return m_currentTabType; }
    void ShowTab(ETabType tabType);

    /// Opens the inventory, if need be, on one weapon or skin.
    void OpenOn(WeaponType weapon);
    void OpenOn(EPlayerSkinType skin);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override;
    void OnHiding() override;

    UIView& View(ETabType tabType) const;
    void OpenAt(ETabType tabType, std::function<void()> present);

    std::vector<Ref<UIView>> m_tabs; ///< By `ETabType`.
    Ref<Object> m_tabsWrapper;
    ETabType m_currentTabType = ETabType::WEAPON; ///< Its view is the one that starts shown.
};
