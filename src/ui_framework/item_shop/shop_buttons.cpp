/*
 * Runs the buttons that sell a random item and grant the ad reward. A sale has two halves:
 * `OnClick` takes the price, locks the shop's controls and starts the roulette, which reports to
 * `OnItemPicked`, where the item is added and the controls are released. Both buttons refuse
 * clicks while the controls are locked.
 */
#include "ui_framework/item_shop/shop_buttons.h"

#include "core/items/inventory.h"
#include "core/save/save_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "ui_framework/item_shop/shop_settings.h"
#include "ui_framework/item_shop/shop_ui_item_slot.h"
#include "ui_framework/item_shop/shop_ui_manager.h"
#include "ui_framework/item_shop/ui_shop_page.h"

REGISTER_COMPONENT(ShopRandomUnlockButton);
REGISTER_COMPONENT(ShopUIAdButton);

namespace {
constexpr float kClickSeconds = 0.3f;
constexpr float kRepriceSeconds = 0.2f;
constexpr float kRevealSeconds = 0.3f;
} // namespace

void ShopUIButton::Describe(Fields& fields) {
    fields.Required("m_costText", m_costText);
    fields.Operation("OnClick", this, &ShopUIButton::OnClick);
}

void ShopUIButton::OnCreate() {
    m_shopUIManager = GetComponentInParent<ShopUIManager>();
    // Has to be read before the first `ShowAmount`, which overwrites the text with a formatted
    // number.
    m_textFormat = m_costText->GetText();
}

void ShopUIButton::ShowAmount(const TextArgument& amount) {
    m_costText->SetText(FormatText(m_textFormat, amount));
}

// Completing a punch or a shake puts the button back at rest.

void ShopUIButton::Punch(float seconds) {
    m_tweener.Complete();
    m_tweener = Tween::PunchScale(Owner(), {0.1f, 0.1f, 0}, seconds, 1);
}

void ShopUIButton::Refuse() {
    m_tweener.Complete();
    m_tweener = Tween::PunchPosition(Owner(), {10, 0, 0}, 0.5f, 10, 0.5f);
}

void ShopRandomUnlockButton::Describe(Fields& fields) {
    ShopUIButton::Describe(fields);
    fields.Optional("m_currencyIcon", m_currencyIcon);
}

void ShopRandomUnlockButton::OnCreate() {
    ShopUIButton::OnCreate();
    // Uses the page from the event, because the manager raises it while `CurrentPageIndex` still
    // returns the old page.
    m_shopUIManager->OnPageChanged.Add(this, [this](int page, int) { Refresh(page); });
    // The price has left the wallet, so no save may be without the item.
    SaveManager::Instance().OnBeforeSave.Add(this, [this] {
        if (m_randomUnlock)
            m_randomUnlock->Finish();
    });
    // The event comes only when the page changes, so the first price needs a call of its own.
    Refresh(m_shopUIManager->CurrentPageIndex());
}

void ShopRandomUnlockButton::Refresh(int page) {
    const ShopPage& definition = m_shopUIManager->Settings().ShopPage[page];
    const auto owned =
        std::ranges::count_if(definition.Items, [](const auto& item) { return Shortcuts::Inventory().HasItem(item); });
    // The price depends on how many of this page's items are owned, however they were obtained.
    m_cost = definition.RandomUnlockPrice(static_cast<int>(owned));
    ShowAmount(m_cost);
    Punch(kRepriceSeconds);
}

void ShopRandomUnlockButton::OnClick() {
    // Built before the checks because `CanBeUsed` is one of them. On a refusal it is dropped, and
    // `m_randomUnlock` stays as it was.
    auto roulette = std::make_unique<UIRandomUnlock>(m_shopUIManager->CurrentPage()->GetItemSlots(),
                                                     std::bind_front(&ShopRandomUnlockButton::OnItemPicked, this));
    const ShopPage& page = m_shopUIManager->Settings().ShopPage[m_shopUIManager->CurrentPageIndex()];
    // Copies the cost, so that the sum removed below is the one checked, even though
    // `OnItemPicked` recalculates `m_cost`.
    const GCurrencyAmount price{page.RandomItemCost.Currency, static_cast<float>(m_cost)};
    if (m_shopUIManager->LockControls || !Shortcuts::Inventory().CanAfford(price) || !roulette->CanBeUsed())
        return Refuse();

    Punch(kClickSeconds);
    m_shopUIManager->LockControls = true;
    // Kept in the member before it starts, so that it outlives this call and the handler for saves
    // can finish it.
    m_randomUnlock = std::move(roulette);
    m_randomUnlock->PickRandomItem();
    Shortcuts::Inventory().RemoveMoney(price.Currency, price.Amount);
}

void ShopRandomUnlockButton::OnItemPicked(const Ref<GItem>& item, ShopUIItemSlot& slot) {
    m_shopUIManager->LockControls = false;
    // Comes before both refreshes, which read the inventory: the slot for its lock, the button for
    // its next price.
    Shortcuts::Inventory().AddItem(item);
    slot.PopIn(kRevealSeconds);
    slot.RefreshSlot();
    Refresh(m_shopUIManager->CurrentPageIndex());
}

void ShopUIAdButton::OnStart() {
    ShowAmount(m_shopUIManager->Settings().AdReward.Amount);
}

void ShopUIAdButton::OnClick() {
    if (m_shopUIManager->LockControls)
        return Refuse();
    Punch(kClickSeconds);
    const GCurrencyAmount& reward = m_shopUIManager->Settings().AdReward;
    Shortcuts::Inventory().AddMoney(reward.Currency, reward.Amount);
}
