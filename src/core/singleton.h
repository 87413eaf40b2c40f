#pragma once

#include "engine/base/ref.h"

#include <memory>
#include <typeinfo>

namespace detail {
void LogNullSingleton(const std::type_info& type);
void KeepForRun(std::unique_ptr<Referable> object);
} // namespace detail

inline namespace QuillLib {

/// The slot in which the one `T` of the game is found. It owns nothing, is keyed by the exact type, and reads as empty
/// once its object is gone. `T` derives from `Referable`.
template <class T>
class Singleton {
public:
    static Ref<T> Instance() { return s_instance; }
    static bool Exists() { return static_cast<bool>(s_instance); }

    /// The last registration wins; an empty one is refused.
    static void Initialise(const Ref<T>& instance, bool /*resetOnPlay*/ = true) {
        if (instance)
            s_instance = instance;
        else
            detail::LogNullSingleton(typeid(T));
    }
    static void InitialiseGeneric(Referable* instance, bool /*resetOnPlay*/ = true) {
        Initialise(dynamic_cast<T*>(instance), false);
    }
    static void Reset() { s_instance = nullptr; }
    static bool IsEqualsTo(const Referable* instance) { return s_instance.Get() == instance; }

private:
    static inline Ref<T> s_instance;
};

/// Makes a plain manager that lives until the engine goes.
template <class T, class... Args>
Ref<T> CreateForRun(Args&&... args) {
    auto object = std::make_unique<T>(std::forward<Args>(args)...);
    const Ref<T> handle = object.get();
    detail::KeepForRun(std::move(object));
    return handle;
}

} // namespace QuillLib
