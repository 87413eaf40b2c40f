#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <typeinfo>

/// Names one `Referable` for as long as it exists. Ids are never reused, and the default id names nothing.
class RefId {
public:
    bool IsLive() const { return m_slot != nullptr && *m_slot == m_generation; }
    bool IsSet() const { return m_slot != nullptr; }
    bool operator==(const RefId&) const = default;

private:
    friend class Referable;

    std::uint64_t* m_slot = nullptr;
    std::uint64_t m_generation = 0;
};

/// Anything that a `Ref` can point to and that can own an event listener: objects, components, assets, and any plain
/// class that derives from this. Main thread only.
class Referable {
public:
    Referable();
    Referable(const Referable&) : Referable() {}
    Referable& operator=(const Referable&) { return *this; }
    virtual ~Referable();

    RefId Identity() const { return m_id; }

private:
    RefId m_id;
};

[[noreturn]] void ThrowDeadRef(const std::type_info& pointerType, bool wasSet);

/// A handle that knows when its target is gone: it then tests false, and using it throws. `T` may be only declared,
/// and may be an interface of a `Referable`.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}

    template <std::derived_from<T> U>
    Ref(U* target) : m_target(target), m_id(IdOf(target)) {}

    template <class U>
        requires std::is_class_v<U> && std::is_convertible_v<U*, T*>
    Ref(U& target) : Ref(&target) {}

    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : m_target(other.Get()), m_id(other.Identity()) {}

    /// The target, or null when there is none or it is gone. Do not keep the pointer.
    T* Get() const { return m_id.IsLive() ? m_target : nullptr; }
    explicit operator bool() const { return m_id.IsLive(); }
    T& operator*() const { return *operator->(); }
    T* operator->() const {
        if (!m_id.IsLive())
            ThrowDeadRef(typeid(T*), m_id.IsSet());
        return m_target;
    }

    /// The target as another type; empty when it is not one.
    template <class U>
    Ref<U> As() const {
        return dynamic_cast<U*>(Get());
    }

    RefId Identity() const { return m_id; }
    /// Stays the same after the target has gone, so a `Ref` can key a hash table.
    std::size_t Hash() const { return std::hash<const void*>{}(m_target); }

    template <class U>
    bool operator==(const Ref<U>& other) const {
        return m_id == other.Identity();
    }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !m_id.IsLive(); }

private:
    template <class U>
    static RefId IdOf(U* target) {
        if constexpr (std::is_base_of_v<Referable, U>) {
            return target ? target->Identity() : RefId{};
        } else {
            const auto* referable = dynamic_cast<const Referable*>(target);
            return referable ? referable->Identity() : RefId{};
        }
    }

    T* m_target = nullptr;
    RefId m_id;
};

template <class T>
Ref(T*) -> Ref<T>;

template <class T>
struct std::hash<Ref<T>> {
    std::size_t operator()(const Ref<T>& ref) const { return ref.Hash(); }
};
