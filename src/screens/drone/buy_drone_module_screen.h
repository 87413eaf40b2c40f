#pragma once

#include "engine/scene/component.h"

class BuyDroneModuleSellerButton;
class DroneModuleMerchantTrigger;

inline namespace QuillLib {
class TranslateTMP;
class UIView;
} // namespace QuillLib

/// The drone merchant's panel: a button for each of his offers, and the time until he has new ones.
class BuyDroneModuleScreen : public Component {
public:
    /// The merchant who opened it; empty when none has, or his world is gone.
    const Ref<::DroneModuleMerchantTrigger>& DroneModuleMerchantTrigger() const { return m_droneModuleMerchantTrigger; }

    void Setup(const Ref<::DroneModuleMerchantTrigger>& droneModuleMerchantTrigger);
    void RefreshButtons();
    void FinishCounting();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    void OnShow();
    void OnHidden();

    Ref<Object> m_offers; ///< The row of the buttons. The panel is smaller without it.
    Ref<TranslateTMP> m_timerText;
    std::vector<Ref<BuyDroneModuleSellerButton>> m_buyDroneModuleSellerButtons;

    Ref<UIView> m_view;
    Ref<::DroneModuleMerchantTrigger> m_droneModuleMerchantTrigger;
};
