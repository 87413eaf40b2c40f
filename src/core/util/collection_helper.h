#pragma once

#include "engine/math/random.h"

#include <utility>
#include <vector>

inline namespace QuillLib {
namespace CollectionHelper {

template <class Collection>
bool IsEmpty(const Collection& collection) {
    return collection.empty();
}

/// Keeps `list` ascending. Where an item lands among its equals decides the order of listeners of equal priority,
/// which the game depends on, so this is not a plain `upper_bound`.
template <class T>
void AddSorted(std::vector<T>& list, T item) {
    const auto place = [&]() -> std::ptrdiff_t {
        if (list.empty() || !(item < list.back()))
            return std::ssize(list);
        if (!(list.front() < item))
            return 0;
        std::ptrdiff_t low = 0;
        std::ptrdiff_t high = std::ssize(list) - 1;
        while (low <= high) {
            const std::ptrdiff_t middle = low + (high - low) / 2;
            if (list[middle] < item)
                low = middle + 1;
            else if (item < list[middle])
                high = middle - 1;
            else
                return middle;
        }
        return low;
    }();
    list.insert(list.begin() + place, std::move(item));
}

/// Takes one draw fewer than there are elements from the shared generator.
template <class List>
void Shuffle(List& list) {
    for (int count = static_cast<int>(list.size()); count > 1; --count)
        std::swap(list[Random::Range(0, count)], list[count - 1]);
}

} // namespace CollectionHelper
} // namespace QuillLib
