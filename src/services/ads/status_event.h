#pragma once

#include "engine/base/event.h"

#include <algorithm>

inline namespace QuillLib {

/// An event about a value, which tells each new listener the present value at once. Adding a listener that is already
/// there does nothing.
template <class T>
class StatusEvent {
public:
    explicit StatusEvent(std::function<T()> current) : m_current(std::move(current)) {}

    void Add(const Delegate<T>& listener) {
        std::erase_if(m_listeners, [](const Delegate<T>& known) { return !known; });
        if (std::ranges::count(m_listeners, listener) > 0)
            return;
        m_listeners.push_back(listener);
        listener(m_current());
    }
    void Remove(const Delegate<T>& listener) { std::erase(m_listeners, listener); }

    void operator()(T value) const {
        for (const Delegate<T>& listener : std::vector(m_listeners))
            listener(value);
    }

private:
    std::function<T()> m_current;
    std::vector<Delegate<T>> m_listeners;
};

/// An event that happens once. A listener that comes afterwards is called at once.
class LatchedEvent {
public:
    void Add(const Delegate<>& listener) {
        m_listeners.Add(listener);
        if (m_raised)
            listener();
    }
    void Remove(const Delegate<>& listener) { m_listeners.Remove(listener); }

    void operator()() {
        m_raised = true;
        m_listeners();
    }

private:
    Event<> m_listeners;
    bool m_raised = false;
};

} // namespace QuillLib
