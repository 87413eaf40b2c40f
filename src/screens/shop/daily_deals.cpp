/*
 * Picks up to three deals for the day, keeps them in the save and shows each in a slot that sells
 * it for gems. DailyDealGenerator restores the current set in OnCreate, then renews it from OnShow
 * or VisibleUpdate when NeedsDealsRefresh asks for it. GenerateNewDeals replaces the list and the
 * save records together and marks the tiles as outdated. A slot receives its deal through Setup,
 * and its OnClick takes the gems before it calls BuyDeal.
 */
#include "screens/shop/daily_deals.h"

#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/stored_moment.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/math/random.h"
#include "engine/render/material.h"
#include "screens/shop/shop_payments.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/countdown.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(DailyDealSlot);
REGISTER_COMPONENT(DailyDealGenerator);

namespace {

constexpr int kDealsPerDay = 3;
// Random draws for one place before it is left empty. Draws 0 to 198 pass over deals of the last
// set unless they may repeat; draws 199 to 499 accept those too.
constexpr int kAttempts = 500;
constexpr int kFirstAttemptWithRepeats = 199; ///< Rather yesterday's deal again than an empty place.
constexpr float kTimerSeconds = 1;

} // namespace

void DailyDealSlot::Describe(Fields& fields) {
    fields.Required("m_titleText", m_titleText);
    fields.Required("m_discountLabel", m_discountLabel);
    fields.Required("m_discountText", m_discountText);
    fields.Required("m_priceText", m_priceText);
    fields.Required("m_dealImage", m_dealImage);
    fields.Required("m_coinFX", m_coinFX);
    fields.Optional("m_outlineMaterial", m_outlineMaterial);
    fields.Required("m_priceColorNoEnough", m_priceColorNoEnough);
    fields.Optional("m_onBoughtEvent", m_onBoughtEvent);
    fields.Optional("m_onRestockEvent", m_onRestockEvent);
    fields.Operation("OnClick", this, &DailyDealSlot::OnClick);
}

void DailyDealSlot::OnCreate() {
    m_priceColorDefault = m_priceText->GetColor();
}

void DailyDealSlot::OnStart() {
    Shortcuts::Inventory().RegisterOnMoneyChange(Shortcuts::HardCurrency(), {this, &DailyDealSlot::OnGemsChanged});
}

void DailyDealSlot::StopListening() {
    if (m_deal)
        m_deal->OnDealBought.RemoveAll(this);
}

// Runs again for the same slot on a soft refresh. The old subscription is removed first, or one
// purchase would call OnDealBought twice.
void DailyDealSlot::Setup(const std::shared_ptr<DailyDeal>& deal) {
    StopListening();
    m_deal = deal;
    deal->OnDealBought.Add(this, &DailyDealSlot::OnDealBought);

    const bool isWeapon = deal->DealType() == DailyDealType::WEAPON;
    // A discount of 0.25 becomes 25 and reads "-25%". One of 0.004 rounds to 0, which hides the
    // label.
    const int percent = Math::RoundToInt(deal->GetDiscount() * 100);
    m_price = deal->GetPrice();
    m_titleText->SetText(deal->GetDisplayText());
    m_priceText->SetText(std::to_string(m_price));
    m_discountText->SetText(fmt::format("-{0}%", percent));
    m_discountLabel->SetActive(percent != 0);
    m_dealImage->SetSprite(deal->GetIcon());
    m_dealImage->SetMaterial(isWeapon ? m_outlineMaterial : nullptr);

    // Without a record neither the bought nor the restock event is raised. A deal already taken
    // stays taken, whatever the weapon check gives.
    if (const std::shared_ptr<DealSaveData> record = deal->SavedRecord()) {
        // A weapon that was got elsewhere closes its deal.
        record->Taken |= isWeapon && Shortcuts::SaveData().AllWeaponData[deal->WeaponType()].Unlocked;
        SetBought(record->Taken);
    }
    // Comes last because GetFeedback reads both m_price and the record's Taken flag, which are set
    // above.
    RefreshPriceColor();
}

// Needs a deal to be set. A missing record counts as not taken, so the price alone decides then.
UIButton::FeedbackType DailyDealSlot::GetFeedback() {
    const std::shared_ptr<DealSaveData> record = m_deal->SavedRecord();
    const bool isRefused = (record && record->Taken) || !ShopPayments::CanAffordGems(m_price);
    return UIButton::FeedbackFor(!isRefused);
}

void DailyDealSlot::OnClick() {
    // The same test that colours the price, so a taken or unaffordable deal costs nothing when
    // clicked.
    if (GetFeedback() == UIButton::FeedbackType::FAILURE)
        return;
    ShopPayments::TakeGems(m_price);
    m_deal->BuyDeal();
    ShopPayments::ReportGemsSpent(m_price, "dailyDeal");
}

// Coin deals fly in the amount for this world but report the plain quantity; other kinds of deal
// go straight to the bought state.
void DailyDealSlot::OnDealBought() {
    if (m_deal->DealType() == DailyDealType::SOFT_CURRENCY) {
        ShopPayments::FlyIn(*m_coinFX, m_deal->CoinsInThisWorld());
        ShopPayments::ReportCoinsGained(m_deal->Quantity(), "dailyDealCoinPack");
    }
    SetBought(true);
}

// The restock event is raised on each Setup of an untaken deal, not just on a new one, so what is
// bound to it has to stand repetition.
void DailyDealSlot::SetBought(bool bought) {
    bought ? m_onBoughtEvent() : m_onRestockEvent();
}

void DailyDealSlot::OnGemsChanged() {
    // Gems can change before the first Setup, when GetFeedback would have no deal to read. A
    // hidden slot can wait, since the next OnShow sets it up again and recolours it.
    if (m_deal && GetUIView()->IsVisible())
        RefreshPriceColor();
}

void DailyDealSlot::RefreshPriceColor() {
    m_priceText->SetColor(GetFeedback() == UIButton::FeedbackType::FAILURE ? m_priceColorNoEnough
                                                                           : m_priceColorDefault);
}

void DailyDealGenerator::Describe(Fields& fields) {
    fields.Required("m_slotContainer", m_slotContainer);
    fields.Required("m_slotTemplate", m_slotTemplate);
    fields.Required("m_resetTimeText", m_resetTimeText);
}

void DailyDealGenerator::OnCreate() {
    m_allDealsList = Shortcuts::Get<DailyDealsList>()->AllDeals();
    // Deals get their ids before the saved set is matched against the list.
    for (const auto& [id, deal] : m_allDealsList)
        deal->InitDeal(id);
    // Keeps the saved order. An empty record, or an id that is no longer in the list, is skipped,
    // so fewer than three deals may be restored.
    for (const std::shared_ptr<DealSaveData>& record : Shortcuts::SaveData().ActiveDailyDeals) {
        const auto entry =
            std::ranges::find_if(m_allDealsList, [&](const auto& deal) { return record && deal.first == record->Id; });
        if (entry != m_allDealsList.end())
            m_todayDeals.push_back(entry->second);
    }
}

TimeSpan DailyDealGenerator::GetTimeUntilNextDeal() const {
    // Counts to the midnight after the last refresh. A refresh at 15:00 on the 3rd aims at 00:00
    // on the 4th, so at 22:30 on the 3rd the result is 1 hour 30 minutes; after that midnight it
    // is negative.
    return StoredMoment(Shortcuts::SaveData().LastDailyDealRefreshTime).Date().AddDays(1) - DateTime::Now();
}

void DailyDealGenerator::GenerateNewDeals() {
    m_isUIDirty = true;
    // Emptied before the draw and filled during it, because FindFirstValidDeal looks in this list
    // for deals already chosen today.
    m_todayDeals.clear();
    // Collected apart from the save until all places are drawn. Overwriting the saved set earlier
    // would make yesterday's deals look fresh to the search.
    std::vector<std::shared_ptr<DealSaveData>> records;
    for (int place = 0; place < kDealsPerDay; ++place) {
        if (const auto [deal, id] = FindFirstValidDeal(); deal) {
            m_todayDeals.push_back(deal);
            records.push_back(std::make_shared<DealSaveData>(DealSaveData{.Id = id}));
        }
    }
    GameSaveData& save = Shortcuts::SaveData();
    save.LastDailyDealRefreshTime = DateTime::Now();
    save.ActiveDailyDeals = std::move(records);
}

// Gives an empty pair when the list is empty or no draw fits; the caller then leaves that place
// out.
std::pair<std::shared_ptr<DailyDeal>, std::string> DailyDealGenerator::FindFirstValidDeal() const {
    for (int attempt = 0; attempt < kAttempts && !m_allDealsList.empty(); ++attempt) {
        const auto& [id, deal] = m_allDealsList[Random::Range(0, static_cast<int>(m_allDealsList.size()))];
        // The save still holds the last set.
        const bool isFresh =
            attempt >= kFirstAttemptWithRepeats || deal->CanBeSameAsYesterday() || !deal->SavedRecord();
        // The late draws relax the freshness rule alone: a deal still may not appear twice in one
        // day and must be displayable.
        if (isFresh && std::ranges::count(m_todayDeals, deal) == 0 && deal->CanBeDisplayed())
            return {deal, id};
    }
    return {};
}

void DailyDealGenerator::OnShow() {
    // Comes before the timer and the slots, since the timer counts from the refresh time saved
    // here and the slots show the deals chosen here.
    if (NeedsDealsRefresh())
        GenerateNewDeals();
    RefreshTimerText();
    // Even when the tiles can stay, Setup runs again so that taken marks and price colours match
    // the present save.
    NeedsUIRefresh() ? RefreshSlotUI() : SoftRefresh();
}

// Renews the deals while the screen stays open. The timer text is rewritten about once a second,
// on unscaled time, rather than on each update.
void DailyDealGenerator::VisibleUpdate() {
    if (NeedsDealsRefresh())
        GenerateNewDeals();
    if (Time::UnscaledNow() - m_lastTimerUpdate >= kTimerSeconds)
        RefreshTimerText();
    if (NeedsUIRefresh())
        RefreshSlotUI();
}

void DailyDealGenerator::RefreshTimerText() {
    ShowCountdown(*m_resetTimeText, GetTimeUntilNextDeal());
    m_lastTimerUpdate = Time::UnscaledNow();
}

void DailyDealGenerator::RefreshSlotUI() {
    // Empties m_slots before the old tiles are destroyed, so the list holds none of them when the
    // new ones are added.
    for (const Ref<DailyDealSlot>& slot : std::exchange(m_slots, {}))
        slot->Owner().Destroy();
    for (const std::shared_ptr<DailyDeal>& deal : m_todayDeals) {
        const Ref<Object> tile = Instantiate(m_slotTemplate, m_slotContainer);
        tile->SetName("Deal_" + deal->DealId());
        // Slots are added in the order of m_todayDeals, because SoftRefresh pairs the two lists by
        // index.
        m_slots.push_back(tile->GetComponent<DailyDealSlot>());
    }
    SoftRefresh();
    m_isUIDirty = false;
}

void DailyDealGenerator::SoftRefresh() {
    // Stops at the shorter list: with three slots and two deals, the third slot is left as it is.
    for (std::size_t i = 0; i < std::min(m_slots.size(), m_todayDeals.size()); ++i)
        m_slots[i]->Setup(m_todayDeals[i]);
}
