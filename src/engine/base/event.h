#pragma once

#include "engine/base/ref.h"

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

/// A listener: an owner plus a function. It goes quiet when the owner is freed, and two delegates are equal when they
/// name the same owner and the same function. The function may take all of the arguments or none.
template <class... Args>
class Delegate {
public:
    Delegate() = default;

    /// `function` is a method of `owner`, or a lambda that lives as long as `owner` does.
    template <class Owner, class Function>
    Delegate(Owner* owner, Function function) : m_owner(Ref<Owner>(owner).Identity()) {
        static_assert(std::is_polymorphic_v<Owner>, "A listener's owner derives from Referable");
        if constexpr (std::is_member_function_pointer_v<Function>) {
            Identify(function);
            m_call = [owner, function]([[maybe_unused]] Args... args) {
                if constexpr (std::is_invocable_v<Function, Owner*, Args&...>)
                    (owner->*function)(args...);
                else
                    (owner->*function)();
            };
        } else {
            Wrap(std::move(function));
        }
    }

    template <class Owner, class Function>
    Delegate(const Ref<Owner>& owner, Function function) : Delegate(&*owner, std::move(function)) {}

    /// A listener without an owner: a static function, or a lambda whose captures outlive the event.
    template <class Function>
        requires(!std::is_same_v<Function, Delegate> &&
                 (std::is_invocable_v<Function&, Args&...> || std::is_invocable_v<Function&>))
    Delegate(Function function) {
        Wrap(std::move(function));
    }

    explicit operator bool() const { return m_call && (!m_owner.IsSet() || m_owner.IsLive()); }
    bool IsOwnedBy(const Referable& owner) const { return m_owner == owner.Identity(); }
    bool operator==(const Delegate& other) const { return m_owner == other.m_owner && m_key == other.m_key; }

    /// Does nothing when empty or when the owner is gone.
    void operator()(Args... args) const {
        if (*this)
            m_call(args...);
    }

private:
    template <class Pointer>
    void Identify(Pointer pointer) {
        static_assert(sizeof(Pointer) <= sizeof(m_key));
        std::memcpy(m_key.data(), static_cast<const void*>(&pointer), sizeof(Pointer));
    }

    template <class Function>
    void Wrap(Function function) {
        if constexpr (std::is_pointer_v<Function>)
            Identify(function);
        else
            Identify(&typeid(Function));
        if constexpr (std::is_invocable_v<Function&, Args&...>)
            m_call = std::move(function);
        else
            m_call = [function = std::move(function)](Args...) mutable { function(); };
    }

    RefId m_owner;
    std::array<std::uintptr_t, 2> m_key{};
    std::function<void(Args...)> m_call;
};

/// A multicast callback. Raising it walks a snapshot of the listeners, so they may come and go, and the event itself
/// may be destroyed, meanwhile. Raising allocates nothing. A listener's exception goes to whoever raised the event.
///
///     trap->OnArmedChanged.Add(this, &Hud::OnTrapArmed);
///     trap->OnArmedChanged.Add(this, [this](bool armed) { m_icon->SetActive(armed); });
///     OnArmedChanged(true);
template <class... Args>
class Event {
public:
    using Listener = Delegate<Args...>;

    void Add(Listener listener) {
        auto listeners = LiveListeners();
        listeners->push_back(std::move(listener));
        m_listeners = std::move(listeners);
    }
    template <class Owner, class Function>
    void Add(const Owner& owner, Function function) {
        Add(Listener(owner, std::move(function)));
    }

    /// Removes the most recently added equal listener, if there is one.
    void Remove(const Listener& listener) {
        auto listeners = LiveListeners();
        for (auto i = listeners->size(); i-- > 0;) {
            if ((*listeners)[i] == listener) {
                listeners->erase(listeners->begin() + static_cast<std::ptrdiff_t>(i));
                break;
            }
        }
        m_listeners = std::move(listeners);
    }
    template <class Owner, class Function>
    void Remove(const Owner& owner, Function function) {
        Remove(Listener(owner, std::move(function)));
    }

    void RemoveAll(const Referable* owner) {
        auto listeners = LiveListeners();
        std::erase_if(*listeners, [owner](const Listener& listener) { return listener.IsOwnedBy(*owner); });
        m_listeners = std::move(listeners);
    }

    void Clear() { m_listeners.reset(); }
    bool HasListeners() const { return !LiveListeners()->empty(); }

    void operator()(Args... args) const {
        if (const auto snapshot = m_listeners) {
            for (const Listener& listener : *snapshot)
                listener(args...);
        }
    }

private:
    std::shared_ptr<std::vector<Listener>> LiveListeners() const {
        auto live = std::make_shared<std::vector<Listener>>();
        if (m_listeners) {
            for (const Listener& listener : *m_listeners) {
                if (listener)
                    live->push_back(listener);
            }
        }
        return live;
    }

    std::shared_ptr<const std::vector<Listener>> m_listeners;
};
