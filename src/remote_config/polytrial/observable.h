/*
 * Holds a value and raises ValueChanged when SetValue stores a different one. T needs an equality
 * operator.
 */
#pragma once

#include <utility>

#include "engine/base/event.h"

namespace DaskoGames::Vireo {

/// One value that announces its changes.
template <class T>
class Observable {
public:
    Observable() = default;
    explicit Observable(T value) : m_value(std::move(value)) {}

    Event<const T&> ValueChanged;

    const T& Value() const { return m_value; }
    operator const T&() const { return m_value; }

    /// False, and silent, when the value is the same.
    bool SetValue(T value) {
        if (m_value == value)
            return false;
        // Stored before the event is raised, so a listener that reads Value() finds the new value.
        m_value = std::move(value);
        ValueChanged(m_value);
        return true;
    }

    void Subscribe(const Delegate<const T&>& onValueChanged, bool notifyOnSubscribe = false) {
        ValueChanged.Add(onValueChanged);
        // Only the new callback gets the current value, even when nothing has been set yet.
        if (notifyOnSubscribe)
            onValueChanged(m_value);
    }
    void Unsubscribe(const Delegate<const T&>& callback) { ValueChanged.Remove(callback); }

private:
    T m_value{};
};

} // namespace DaskoGames::Vireo
