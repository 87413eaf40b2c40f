#pragma once

#include "core/fwd.h"
#include "engine/base/ref.h"

#include <functional>
#include <vector>

inline namespace QuillLib {

class ShopUIItemSlot;

/// A roulette that flashes the locked slots of a page in a random order, and picks the last that it flashed.
class UIRandomUnlock : public Referable {
public:
    /// Flashes after the first.
    static constexpr int HIGHTLIGHT_AMOUNT = 10;

    using PickCallback = std::function<void(const Ref<GItem>&, ShopUIItemSlot&)>;

    UIRandomUnlock(std::vector<Ref<ShopUIItemSlot>> slots, PickCallback onPicked);

    int GetUnlockedAmount() const;
    bool CanBeUsed() const { return GetUnlockedAmount() < std::ssize(m_shopItemSlots); }
    void PickRandomItem();
    /// A roulette that is still spinning makes its pick at once.
    void Finish();

private:
    ShopUIItemSlot& LitSlot() const;
    void FlashSlot();
    void OnFlashed();

    std::vector<Ref<ShopUIItemSlot>> m_shopItemSlots;
    PickCallback m_onPickedCallback;
    bool m_isSpinning = false;
    int m_highlightCount = 0;
    std::vector<int> m_lockedIndices;
};

} // namespace QuillLib
