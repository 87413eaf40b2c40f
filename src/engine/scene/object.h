#pragma once

#include "engine/base/ref.h"
#include "engine/math/math.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Component;
class Scene;

/// Whether a search looks at inactive objects.
enum class Inactive { Skip, Include };
/// Which transform a reparented object keeps.
enum class Keep { World, Local };

/// A node of a scene: a name, a transform, components and children. Its scene owns it; hold it by `Ref<Object>`.
class Object final : public Referable {
public:
    static constexpr int kLayerCount = 32;

    /// A new, empty, active object under `parent`, or at the top of the active scene.
    static Ref<Object> Create(std::string name, const Ref<Object>& parent = nullptr);
    ~Object() override;

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    /// The names from the top of the scene down, joined by "/".
    std::string Path() const;
    const std::string& Tag() const { return m_tag; }
    int Layer() const { return m_layer; }
    void SetLayer(int layer);
    void SetLayerRecursively(int layer);

    /// Whether this object and all its ancestors are switched on. Never true of a template.
    bool IsActive() const { return m_active; }
    bool IsActiveSelf() const { return m_activeSelf; }
    void SetActive(bool active);
    /// Deactivates the subtree now; it stays usable until it is freed at the end of the frame.
    void Destroy();
    /// Destroys after that many scaled seconds, active or not.
    void DestroyAfter(float seconds);
    bool IsDestroyed() const { return m_destroyed; }
    bool IsTemplate() const;
    Scene& GetScene() const { return *m_scene; }
    /// Moves a top-level object to the scene that is never unloaded.
    void KeepAcrossScenes();

    Ref<Object> Parent() const { return m_parent; }
    void SetParent(const Ref<Object>& parent, Keep keep = Keep::World);
    /// What it kept when it last got another parent.
    Keep LastKept() const { return m_lastKept; }
    /// A view for walking the tree. Use `Children` when hooks may run or the tree may change meanwhile.
    std::span<Object* const> ChildSpan() const { return m_children; }
    std::vector<Ref<Object>> Children() const;
    /// A destroyed child leaves the list at once.
    int ChildCount() const { return static_cast<int>(m_children.size()); }
    Ref<Object> Child(int index) const { return m_children.at(index); }
    int SiblingIndex() const;
    /// An index past the end makes it the last.
    void SetSiblingIndex(int index);
    /// Also true of the object itself.
    bool IsChildOf(const Object& ancestor) const;
    /// Follows a path such as "Body/Arm", "../Hall" or "."; a first step "#Name" is the nearest object of that name:
    /// below this one, or else below the closest ancestor that has one.
    Ref<Object> Find(std::string_view path) const;
    /// The shallowest object of that name in the subtree, this one included.
    Ref<Object> FindDescendant(std::string_view name) const;

    Vec3 LocalPosition() const { return m_localPosition; }
    Quat LocalRotation() const { return m_localRotation; }
    Vec3 LocalScale() const { return m_localScale; }
    Vec3 LocalEulerAngles() const { return Math::EulerAngles(m_localRotation); }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(const Quat& rotation);
    void SetLocalScale(Vec3 scale);
    void SetLocalScale(float scale) { SetLocalScale(Vec3(scale)); }
    void SetLocalEulerAngles(Vec3 degrees) { SetLocalRotation(Math::Euler(degrees)); }

    Vec3 Position() const { return WorldMatrix()[3]; }
    Quat Rotation() const;
    /// Exact as long as no ancestor is both turned and unevenly scaled.
    Vec3 WorldScale() const;
    Vec3 EulerAngles() const { return Math::EulerAngles(Rotation()); }
    void SetPosition(Vec3 position);
    void SetRotation(const Quat& rotation);
    void SetPositionAndRotation(Vec3 position, const Quat& rotation);
    void SetEulerAngles(Vec3 degrees) { SetRotation(Math::Euler(degrees)); }

    Vec3 Forward() const { return Rotation() * Math::kForward; }
    Vec3 Right() const { return Rotation() * Math::kRight; }
    Vec3 Up() const { return Rotation() * Math::kUp; }
    /// These two leave the rotation alone when there is no direction to face.
    void SetForward(Vec3 direction);
    void LookAt(Vec3 point) { SetForward(point - Position()); }
    /// Turns about its own axes.
    void Rotate(Vec3 degrees) { SetLocalRotation(m_localRotation * Math::Euler(degrees)); }

    const Mat4& WorldMatrix() const {
        if (m_worldStale)
            RefreshWorld();
        return m_world;
    }
    Vec3 TransformPoint(Vec3 local) const { return WorldMatrix() * Vec4(local, 1); }
    /// An axis scaled to zero maps to zero.
    Vec3 InverseTransformPoint(Vec3 world) const;
    Vec3 TransformDirection(Vec3 local) const { return Rotation() * local; }
    Vec3 InverseTransformDirection(Vec3 world) const { return glm::conjugate(Rotation()) * world; }
    /// From now on, this object's components get `OnTransformChanged`.
    void WatchTransform() { m_watched = true; }

    /// On an active object, the component's create and enable hooks run inside this call.
    template <class T>
    Ref<T> AddComponent() {
        return AddComponent<T>([](T&) {});
    }
    /// As above; `configure` sets it up before any hook.
    template <class T, class Configure>
    Ref<T> AddComponent(Configure configure) {
        auto& component = static_cast<T&>(Attach(std::make_unique<T>()));
        configure(component);
        Wake(component);
        return component;
    }
    template <class T>
    Ref<T> GetOrAddComponent() {
        const Ref<T> found = GetComponent<T>();
        return found ? found : AddComponent<T>();
    }

    std::span<const std::unique_ptr<Component>> Components() const { return m_components; }
    /// `T` may be a base class or an interface.
    template <class T>
    Ref<T> GetComponent() const {
        for (const auto& component : m_components) {
            if (T* match = dynamic_cast<T*>(component.get()))
                return match;
        }
        return nullptr;
    }
    template <class T>
    std::vector<Ref<T>> GetComponents() const {
        std::vector<Ref<T>> found;
        CollectOwn(found);
        return found;
    }
    /// Searches this object and its ancestors, active or not.
    template <class T>
    Ref<T> GetComponentInParent() const {
        const Ref<T> own = GetComponent<T>();
        return own || !m_parent ? own : m_parent->GetComponentInParent<T>();
    }
    /// Searches this object, then its children depth first. `Inactive::Skip` leaves out children that are switched off.
    template <class T>
    Ref<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        Ref<T> found = GetComponent<T>();
        for (auto child = m_children.begin(); !found && child != m_children.end(); ++child) {
            if (inactive == Inactive::Include || (*child)->m_activeSelf)
                found = (*child)->GetComponentInChildren<T>(inactive);
        }
        return found;
    }
    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        std::vector<Ref<T>> found;
        CollectBelow(found, inactive);
        return found;
    }

    // What `Instantiate` stands on.
    struct Pose {
        Vec3 position;
        Quat rotation;
    };
    static Object& Copy(Object& original, Object* parent, const Pose* pose, bool mayActivate);
    static Component& Copy(Component& original, Object* parent, const Pose* pose, bool mayActivate);

private:
    friend class Lifecycle;
    friend class ObjectBuilder;

    Object(std::string name, Scene& scene, Object* parent);

    static Object& New(std::string name, Scene& scene, Object* parent);
    Component& Attach(std::unique_ptr<Component> component);
    void Wake(Component& component);
    std::vector<Object*>& Siblings() const;
    void MoveToScene(Scene& scene);
    void MarkDestroyed();
    void InvalidateWorld();
    void RefreshWorld() const;

    template <class T>
    void CollectOwn(std::vector<Ref<T>>& found) const {
        for (const auto& component : m_components) {
            if (T* match = dynamic_cast<T*>(component.get()))
                found.emplace_back(match);
        }
    }
    template <class T>
    void CollectBelow(std::vector<Ref<T>>& found, Inactive inactive) const {
        CollectOwn(found);
        for (const Object* child : m_children) {
            if (inactive == Inactive::Include || child->m_activeSelf)
                child->CollectBelow(found, inactive);
        }
    }

    mutable Mat4 m_world;
    mutable Quat m_worldRotation;
    mutable bool m_worldStale = true;
    bool m_watched = false;
    bool m_activeSelf = true;
    bool m_active = false;
    bool m_destroyed = false;
    Keep m_lastKept = Keep::Local;
    int m_layer = 0;
    Vec3 m_localPosition;
    Quat m_localRotation;
    Vec3 m_localScale{1};

    Scene* m_scene;
    Object* m_parent;
    std::vector<Object*> m_children; ///< Owned.
    std::vector<std::unique_ptr<Component>> m_components;
    std::string m_name;
    std::string m_tag;
};
