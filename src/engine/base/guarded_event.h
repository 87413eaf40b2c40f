#pragma once

#include "engine/base/log.h"

/// An event that everyone hears: what a listener throws is logged, and keeps it from no other.
template <class... Args>
class GuardedEvent {
public:
    using Listener = Delegate<Args...>;

    void Add(Listener listener) {
        std::erase_if(m_listeners, [](const Listener& other) { return !other; });
        m_listeners.push_back(std::move(listener));
    }
    template <class Owner, class Function>
    void Add(const Owner& owner, Function function) {
        Add(Listener(owner, std::move(function)));
    }
    void Remove(const Listener& listener) { std::erase(m_listeners, listener); }

    void operator()(Args... args) const {
        // A copy, since listeners may come and go meanwhile.
        for (const Listener& listener : std::vector(m_listeners))
            Log::Guard("A listener", [&] { listener(args...); });
    }

private:
    std::vector<Listener> m_listeners;
};
