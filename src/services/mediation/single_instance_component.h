#pragma once

#include "engine/scene/component.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"

namespace Dasko::Sdk::MediationMax {

class SingletonAlreadyExistsException : public std::logic_error {
public:
    explicit SingletonAlreadyExistsException(const Component& component);
};

/// What the holders of every type share.
class SingleInstanceComponentBase : public Component {
public:
    static bool IsAppQuitting();

protected:
    /// Takes the object out of its scene, unless another holder above it does that.
    void Persist();
    /// Destroys the object, and throws `SingletonAlreadyExistsException`.
    [[noreturn]] void Reject();

private:
    void OnApplicationQuit() override;
};

/// Keeps exactly one component of class `T`, which derives from this, alive across scenes.
template <class T>
class SingleInstanceComponent : public SingleInstanceComponentBase {
public:
    /// Made on first use. Null once the application is quitting.
    static Ref<T> Instance() {
        if (IsAppQuitting())
            return nullptr;
        if (!s_instance)
            Object::Create(NameOf(typeid(T)))->template AddComponent<T>();
        return s_instance;
    }

protected:
    void OnCreate() override {
        T* self = dynamic_cast<T*>(this);
        if (s_instance || !self)
            Reject();
        Persist();
        s_instance = self;
    }

    void OnDestroy() override {
        if (s_instance.Get() == this)
            s_instance = nullptr;
    }

private:
    friend T;
    SingleInstanceComponent() = default;

    static inline Ref<T> s_instance;
};

} // namespace Dasko::Sdk::MediationMax
