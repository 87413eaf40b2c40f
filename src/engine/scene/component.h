#pragma once

#include "engine/assets/described.h"
#include "engine/async/routine.h"
#include "engine/base/event.h"
#include "engine/math/math.h"
#include "engine/scene/object.h"

class Collider;
struct Contact;

/// A piece of behaviour on an object. Override the hooks that you need; one that is not overridden costs nothing.
/// Register the class in its `.cpp` with `REGISTER_COMPONENT(SpikeTrap)`, or `REGISTER_COMPONENT(SpikeTrap, -100)` to
/// give it an order value (see `engine/assets/fields.h`).
class Component : public Referable, public Described {
public:
    Component() = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;
    ~Component() override;

    /// The object that this component is on. Not yet set in the constructor.
    Object& Owner() const { return *m_owner; }
    Vec3 Position() const { return m_owner->Position(); }

    /// Authored as "enabled". A disabled component is created, and its routines go on, but it gets no frame hooks.
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return m_enabled && m_owner->IsActive(); }
    /// Whether the create hook has begun.
    bool IsCreated() const { return m_created; }
    /// Disables this component now and frees it at the end of the frame. Its object stays.
    void DestroyComponent();

    template <class T>
    Ref<T> GetComponent() const {
        return m_owner->GetComponent<T>();
    }
    template <class T>
    Ref<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        return m_owner->GetComponentInChildren<T>(inactive);
    }
    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        return m_owner->GetComponentsInChildren<T>(inactive);
    }
    template <class T>
    Ref<T> GetComponentInParent() const {
        return m_owner->GetComponentInParent<T>();
    }

    /// Runs the routine up to its first wait. It dies when the object is deactivated or destroyed; on an inactive
    /// object it does not start.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

private:
    friend class Lifecycle;
    friend class Object;
    friend class ObjectBuilder;

    // A class whose own subclasses extend a hook declares its override protected.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnPhysicsStep();
    virtual void OnUpdate();
    virtual void OnLateUpdate();
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    // Physics tells every created component of an active object, enabled or not.
    virtual void OnTriggerEnter(Collider& /*other*/) {}
    virtual void OnTriggerStay(Collider& /*other*/) {}
    virtual void OnTriggerExit(Collider& /*other*/) {}
    virtual void OnContactBegin(const Contact& /*contact*/) {}

    virtual void OnApplicationFocus(bool /*focused*/) {}
    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationQuit() {}

    /// Checks the data once the whole file has been read: throw to reject it. Called on a template, not on its copies.
    virtual void OnLoaded() {}
    /// After `Object::WatchTransform`: the world transform went stale. Not called again until it has been read, and
    /// meant only for taking note.
    virtual void OnTransformChanged() {}
    /// This object or one of its ancestors got another parent.
    virtual void OnParentChanged() {}
    virtual void OnLayerChanged() {}

    Object* m_owner = nullptr;
    std::vector<RoutineHandle> m_routines;
    int m_order = 0;
    std::array<int, 3> m_hookSlots{-1, -1, -1}; ///< Where it stands in the list of each recurring hook.
    std::uint8_t m_unusedHooks = 0;
    bool m_enabled = true;
    bool m_created = false;
    bool m_creating = false;
    bool m_running = false; ///< Between its enable and disable hooks.
    bool m_started = false;
    bool m_finished = false; ///< Its destruction hook has run.
    bool m_destroyed = false;
};

/// Copies a template or a live subtree, and returns the copy's counterpart of `original`. References inside the
/// subtree are remapped. The copy keeps the original's local transform; without a parent it joins the active scene.
template <class T>
Ref<T> Instantiate(const Ref<T>& original, const Ref<Object>& parent = nullptr) {
    return static_cast<T*>(&Object::Copy(*original, parent.Get(), nullptr, true));
}

/// As above, at a world position and rotation, which the create hooks already see.
template <class T>
Ref<T> Instantiate(const Ref<T>& original, Vec3 position, const Quat& rotation = {},
                   const Ref<Object>& parent = nullptr) {
    const Object::Pose pose{position, rotation};
    return static_cast<T*>(&Object::Copy(*original, parent.Get(), &pose, true));
}

/// As above, but the copy starts inactive, so none of its hooks has run.
template <class T>
Ref<T> InstantiateInactive(const Ref<T>& original, const Ref<Object>& parent = nullptr) {
    return static_cast<T*>(&Object::Copy(*original, parent.Get(), nullptr, false));
}
