#pragma once

#include "screens/lobby/lobby_controls.h"
#include "screens/popups/full_screen_popup.h"

class ScrollView;

enum class EShopSection { VIP, STARTER_PACK, DAILY_DEALS, NO_ADS, GEMS_PACKS };

/// The shop, one scrolling page of sections. It keeps its place between visits, unless it is opened at a section.
class IAPShopScreen : public UIBehaviour {
public:
    static constexpr std::string_view kViewName = "IAPShopScreen";

    void OpenShopAtSection(EShopSection section);
    void FocusOnTransform(const Object& target);

    void UpdateVIPOrigin(EFullscreenOrigin origin);
    void UpdateStartOrigin(EFullscreenOrigin origin);
    void UpdatePremiumOrigin(EFullscreenOrigin origin);
    void UpdateProOrigin(EFullscreenOrigin origin);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHiding() override;

    std::vector<Ref<Object>> m_shopSections; ///< By `EShopSection`.
    Ref<ScrollView> m_scrollRect;
    float m_scrollRatio = 0; ///< The share of the page that is left above a section.
};

/// Names a section, as the argument of a `ShopOpener`.
class ShopSectionComponent : public Component {
public:
    EShopSection ShopSection = EShopSection::VIP;

private:
    void Describe(Fields& fields) override;
};

/// Leaves the wheel or the popups of infinite mode for a section of the shop: `"ShopOpener.OpenShop(.)"`.
class ShopOpener : public Component {
public:
    void OpenShop(const Ref<ShopSectionComponent>& section);

private:
    void Describe(Fields& fields) override;
};

/// The lobby's way into the shop, from a level or the first defeat on. Its marker calls back a player who has not been
/// there for some hours.
class OpenShopButton : public AwayInDefeat {
public:
    static constexpr std::string_view kViewName = "OpenShopButtonIAP";
    /// The first level index with the button.
    static constexpr int ShowShopButtonAfterLevel = 4;

    void OpenShop();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override;

    void OnLevelLoad();
    void OnLevelStart();
    void OnEnterLobby();

    Ref<Object> m_notifMarker;
    bool m_awaitsItsLevel = false;
    bool m_hasBeenDefeated = false; ///< Since this start.
};
