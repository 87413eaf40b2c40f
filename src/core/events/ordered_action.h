#pragma once

#include "core/util/collection_helper.h"
#include "engine/base/event.h"
#include "engine/base/log.h"

inline namespace QuillLib {

/// A callback and its place in the calling order.
template <class T>
struct ActionPriority {
    int Priority = 0;
    T Action;

    bool operator<(const ActionPriority& other) const { return Priority < other.Priority; }
};

/// An event that calls its listeners from the highest priority down, and logs a failing one instead of stopping.
/// Unlike `Event` it walks the live list, so what a listener adds or removes is seen by the same walk.
template <class... Args>
class OrderedAction {
public:
    using Del = Delegate<Args...>;

    void Add(Del del, int priority = 0) {
        if (m_walks == 0)
            std::erase_if(m_delegates, [](const auto& entry) { return !entry.Action; });
        CollectionHelper::AddSorted(m_delegates, {priority, std::move(del)});
    }
    template <class Owner, class Function>
        requires(!std::is_integral_v<Function>)
    void Add(const Owner& owner, Function function, int priority = 0) {
        Add(Del(owner, std::move(function)), priority);
    }

    /// Of two equal listeners, the one that would be called first goes.
    void Remove(const Del& del) {
        for (auto i = std::ssize(m_delegates); i-- > 0;) {
            if (m_delegates[i].Action == del) {
                m_delegates.erase(m_delegates.begin() + i);
                return;
            }
        }
    }
    template <class Owner, class Function>
    void Remove(const Owner& owner, Function function) {
        Remove(Del(owner, std::move(function)));
    }

    void Invoke(Args... args) {
        ++m_walks;
        for (auto i = m_delegates.size(); i-- > 0;) {
            Log::Guard("OrderedAction", [&] {
                // A copy, because the listener may move or remove its own entry.
                const Del listener = m_delegates.at(i).Action;
                listener(args...);
            });
        }
        --m_walks;
    }

private:
    std::vector<ActionPriority<Del>> m_delegates;
    int m_walks = 0;
};

} // namespace QuillLib
