#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Every pool of reusable objects, keyed by the template that it copies. A growing pool hands out idle instances and
/// makes one more when it has none; a circular pool cycles through a fixed set, idle or not.
///
/// An object and any component on it name the same template or instance. What is taken has the type of the template
/// that was passed, unless another is asked for: `MasterPool::SpawnObject<Coin>(coinObject, position)`.
class MasterPool {
public:
    /// An object, given as itself or as one of its components.
    struct Subject {
        Ref<Object> object;

        Subject(Object* self) : object(self) {}
        Subject(const Component* component) : object(component ? &component->Owner() : nullptr) {}
        Subject(Object& self) : Subject(&self) {}
        Subject(const Component& component) : Subject(&component) {}
        template <class T>
        Subject(const Ref<T>& ref) : Subject(ref.Get()) {}
    };

    template <class Wanted, class Given>
    using Result = std::conditional_t<std::is_void_v<Wanted>, Given, Wanted>;

    /// Makes `quantity` instances now, whose create hooks run. Does nothing when the template has a pool.
    static void RegisterObject(Subject obj, bool isCircular, int quantity, const Ref<Object>& parent = nullptr,
                               bool enabledAsDefault = false);
    static bool HasPool(Subject obj);

    /// Takes an instance without moving or activating it. Throws without a pool, and for an empty circular one.
    template <class T = void, class Given>
    static Ref<Result<T, Given>> RetrieveObject(const Ref<Given>& obj) {
        return As<Result<T, Given>>(Take(obj));
    }

    /// Takes an instance, places it in the world and activates it.
    template <class T = void, class Given>
    static Ref<Result<T, Given>> SpawnObject(const Ref<Given>& obj, Vec3 position, const Quat& rotation = {}) {
        Object& instance = Take(obj);
        instance.SetPositionAndRotation(position, rotation);
        instance.SetActive(true);
        return As<Result<T, Given>>(instance);
    }

    /// An instance that is queued already is not queued again.
    static void ReturnObject(Subject sourceObject, Subject objToReturn, bool disableObject = true);

    /// The idle instances of a growing pool, or all of a circular one.
    template <class T = void, class Given>
    static std::vector<Ref<Result<T, Given>>> GetAllObjectsInPool(const Ref<Given>& obj) {
        std::vector<Ref<Result<T, Given>>> instances;
        for (const Ref<Object>& instance : Queued(obj))
            instances.push_back(As<Result<T, Given>>(*instance));
        return instances;
    }

    /// Destroys the queued instances and, unless `removeInstanceOnly`, forgets the pool.
    static void DestroyPool(Subject sourceObject, bool removeInstanceOnly = false);
    /// Forgets every pool.
    static void Reset();

private:
    static Object& Take(Subject obj);
    static std::vector<Ref<Object>> Queued(Subject obj);

    template <class T>
    static Ref<T> As(Object& instance) {
        if constexpr (std::is_same_v<T, Object>)
            return instance;
        else
            return *instance.GetComponent<T>();
    }
};

} // namespace QuillLib
