/*
 * Runs the roulette as a chain: each flash calls back when it ends, and the callback either starts
 * the next or finishes. The locked slots are shuffled once, and a running count walks that list in
 * circles. The pick is whatever slot the count rests on at the end.
 */
#include "ui_framework/item_shop/ui_random_unlock.h"

#include "core/util/collection_helper.h"
#include "ui_framework/item_shop/shop_ui_item_slot.h"

UIRandomUnlock::UIRandomUnlock(std::vector<Ref<ShopUIItemSlot>> slots, PickCallback onPicked)
    : m_shopItemSlots(std::move(slots)), m_onPickedCallback(std::move(onPicked)) {}

int UIRandomUnlock::GetUnlockedAmount() const {
    return static_cast<int>(
        std::ranges::count_if(m_shopItemSlots, [](const auto& slot) { return slot->UnlockedItem(); }));
}

void UIRandomUnlock::PickRandomItem() {
    // With no locked slot the list would be empty, and LitSlot would take a remainder by zero.
    if (!CanBeUsed())
        return;
    m_isSpinning = true;
    m_highlightCount = 0;
    m_lockedIndices.clear();
    for (int i = 0; i < std::ssize(m_shopItemSlots); ++i) {
        if (!m_shopItemSlots[i]->UnlockedItem())
            m_lockedIndices.push_back(i);
    }
    CollectionHelper::Shuffle(m_lockedIndices);
    FlashSlot();
}

void UIRandomUnlock::Finish() {
    // Clearing the flag first makes a second call do nothing, such as that from a flash still
    // under way after an early finish.
    if (!std::exchange(m_isSpinning, false))
        return;
    // Jumping to the last count gives the slot that a full spin would have reached: with 3 locked
    // slots, 10 % 3 is entry 1 of the shuffled list.
    m_highlightCount = HIGHTLIGHT_AMOUNT;
    m_onPickedCallback(LitSlot().Item(), LitSlot());
}

ShopUIItemSlot& UIRandomUnlock::LitSlot() const {
    return *m_shopItemSlots[m_lockedIndices[m_highlightCount % m_lockedIndices.size()]];
}

void UIRandomUnlock::FlashSlot() {
    LitSlot().Flash(Delegate<>(this, &UIRandomUnlock::OnFlashed));
}

void UIRandomUnlock::OnFlashed() {
    if (m_highlightCount == HIGHTLIGHT_AMOUNT)
        return Finish();
    ++m_highlightCount;
    FlashSlot();
}
