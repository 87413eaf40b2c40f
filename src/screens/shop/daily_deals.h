#pragma once

#include "economy/deals/daily_deal.h"
#include "engine/base/date_time.h"
#include "engine/scene/authored_event.h"
#include "ui_framework/widgets/ui_button.h"

class Image;
class Material;
class Text;

inline namespace QuillLib {
class CurrencyFXUI;
class TranslateTMP;
} // namespace QuillLib

/// The tile of one deal. It takes the gems, and pays the coins of a pack.
class DailyDealSlot : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void Setup(const std::shared_ptr<DailyDeal>& deal);
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;
    void SetBought(bool bought);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override { StopListening(); }

    void StopListening();
    void OnDealBought();
    void OnGemsChanged();
    void RefreshPriceColor();

    Ref<Text> m_titleText;
    Ref<Object> m_discountLabel; ///< Hidden for a deal without a discount.
    Ref<Text> m_discountText;
    Ref<Text> m_priceText;
    Ref<Image> m_dealImage;
    Ref<CurrencyFXUI> m_coinFX;
    Ref<Material> m_outlineMaterial;
    Color m_priceColorNoEnough;
    AuthoredEvent m_onBoughtEvent;
    AuthoredEvent m_onRestockEvent;

    Color m_priceColorDefault;
    std::shared_ptr<DailyDeal> m_deal;
    int m_price = 0;
};

/// The shop's panel of up to three deals. A set lasts until the panel is first seen on a later day.
class DailyDealGenerator : public UIBehaviour {
public:
    TimeSpan GetTimeUntilNextDeal() const;
    bool NeedsDealsRefresh() const { return GetTimeUntilNextDeal() <= TimeSpan(); }
    void GenerateNewDeals();
    /// The deal and its id; both are empty when there is none left to offer.
    std::pair<std::shared_ptr<DailyDeal>, std::string> FindFirstValidDeal() const;

    bool NeedsUIRefresh() const { return m_isUIDirty; }
    void RefreshTimerText();
    /// Makes the tiles anew.
    void RefreshSlotUI();
    /// Binds the tiles that there are again.
    void SoftRefresh();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    void VisibleUpdate() override;

    Ref<Object> m_slotContainer;
    Ref<Object> m_slotTemplate;
    Ref<TranslateTMP> m_resetTimeText;

    DailyDealTable m_allDealsList;
    std::vector<std::shared_ptr<DailyDeal>> m_todayDeals;
    std::vector<Ref<DailyDealSlot>> m_slots;
    bool m_isUIDirty = true;
    float m_lastTimerUpdate = 0; ///< Unscaled.
};
