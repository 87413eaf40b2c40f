/*
 * Keeps the tree of named objects and where each of them stands in the world. A link has two
 * sides, the child's parent pointer and the list of the parent or scene, so methods that move an
 * object change both. Changes of activity, parent or layer are passed to the lifecycle, which
 * calls the components' hooks and frees destroyed objects. World transforms are caches: a setter
 * marks the subtree stale, and the next read works them out from the parents.
 */
#include "engine/scene/object.h"

#include "engine/assets/type_registry.h"
#include "engine/async/task.h"
#include "engine/scene/lifecycle.h"

namespace {

// Takes a `Ref` by value, because the task outlives the call and the object may be gone before the
// time is up.
Task<> DestroyLater(Ref<Object> object, float seconds) {
    co_await Seconds(seconds);
    if (object)
        object->Destroy();
}

Object* Named(std::span<Object* const> objects, std::string_view name) {
    const auto found = std::ranges::find(objects, name, &Object::Name);
    return found == objects.end() ? nullptr : *found;
}

/// Breadth first, leaving out the subtree that has been searched already.
Object* Shallowest(std::span<Object* const> tops, std::string_view name, const Object* searched) {
    std::vector<Object*> queue(tops.begin(), tops.end());
    for (std::size_t i = 0; i < queue.size(); ++i) {
        Object* object = queue[i];
        if (object->Name() == name)
            return object;
        if (object != searched)
            queue.insert(queue.end(), object->ChildSpan().begin(), object->ChildSpan().end());
    }
    return nullptr;
}

/// Templates share a scene, but are strangers to each other.
std::span<Object* const> TopLevel(const Object& object) {
    return object.IsTemplate() ? std::span<Object* const>() : object.GetScene().Roots();
}

Object* Nearest(Object* from, std::string_view name) {
    const Object* searched = nullptr;
    // From C in A/B/C this searches C and all below it, then B without what is below C, then A
    // without what is below B, and last the top-level objects without what is below A.
    for (Object* scope = from; scope; searched = scope, scope = scope->Parent().Get()) {
        if (Object* found = Shallowest({&scope, 1}, name, searched))
            return found;
    }
    return Shallowest(TopLevel(*from), name, searched);
}

Vec3 DivideOrZero(Vec3 value, Vec3 by) {
    // An axis of zero gives 0 instead of an infinity: (6, 4, 2) by (2, 0, 1) is (3, 0, 2).
    return {by.x != 0 ? value.x / by.x : 0, by.y != 0 ? value.y / by.y : 0, by.z != 0 ? value.z / by.z : 0};
}

} // namespace

Object::Object(std::string name, Scene& scene, Object* parent)
    : m_scene(&scene), m_parent(parent), m_name(std::move(name)) {}

Object::~Object() = default;

Object& Object::New(std::string name, Scene& scene, Object* parent) {
    auto* object = new Object(std::move(name), scene, parent);
    object->Siblings().push_back(object);
    if (parent) {
        object->m_layer = parent->m_layer;
        // A child made under a destroyed parent counts as destroyed from the start, so `Propagate`
        // keeps it inactive and it is freed with the parent.
        object->m_destroyed = parent->m_destroyed;
    }
    return *object;
}

Ref<Object> Object::Create(std::string name, const Ref<Object>& parent) {
    Object* object = &New(std::move(name), parent ? *parent->m_scene : Lifecycle::Get().ActiveScene(), parent.Get());
    Lifecycle::Get().Refresh({&object, 1});
    return object;
}

std::string Object::Path() const {
    return m_parent ? m_parent->Path() + "/" + m_name : m_name;
}

void Object::SetLayer(int layer) {
    if (layer < 0 || layer >= kLayerCount)
        throw std::out_of_range("There is no layer " + std::to_string(layer));
    if (std::exchange(m_layer, layer) != layer)
        Lifecycle::Get().SendLayerChanged(*this);
}

void Object::SetLayerRecursively(int layer) {
    // The object itself comes first, so a layer out of range throws before anything below has
    // changed.
    SetLayer(layer);
    for (Object* child : m_children)
        child->SetLayerRecursively(layer);
}

void Object::SetActive(bool active) {
    Object* self = this;
    if (std::exchange(m_activeSelf, active) != active)
        Lifecycle::Get().Refresh({&self, 1});
}

void Object::Destroy() {
    Lifecycle::Get().Destroy(*this);
}

void Object::DestroyAfter(float seconds) {
    DestroyLater(this, seconds);
}

bool Object::IsTemplate() const {
    return m_scene == &Lifecycle::Get().TemplateScene();
}

void Object::KeepAcrossScenes() {
    if (m_parent || m_destroyed)
        return;
    // Out of the old list before the move and into the new one after it, because `Siblings` picks
    // a root's list by `m_scene`.
    std::erase(Siblings(), this);
    MoveToScene(Lifecycle::Get().KeptScene());
    Siblings().push_back(this);
}

void Object::SetParent(const Ref<Object>& parentRef, Keep keep) {
    Object* parent = parentRef.Get();
    if (parent == m_parent || m_destroyed)
        return;
    if (parent && parent->IsChildOf(*this))
        throw std::logic_error(Path() + " cannot become its own descendant");

    // Read through the old parent, before the link changes.
    const Pose pose{Position(), Rotation()};
    const Vec3 scale = WorldScale();
    std::erase(Siblings(), this);
    m_parent = parent;
    m_lastKept = keep;
    if (parent && parent->m_scene != m_scene)
        MoveToScene(*parent->m_scene);
    Siblings().push_back(this);
    InvalidateWorld();
    if (keep == Keep::World) {
        SetPositionAndRotation(pose.position, pose.rotation);
        // Scale multiplies down the tree: a world scale of 6 under a parent of 2 needs a local 3.
        // When an axis of the parent is zero there is nothing to divide by, and the local scale
        // stays as it was.
        const Vec3 parentScale = parent ? parent->WorldScale() : Vec3(1);
        if (parentScale.x * parentScale.y * parentScale.z != 0)
            SetLocalScale(scale / parentScale);
    }
    if (parent && parent->m_destroyed)
        MarkDestroyed();

    Object* self = this;
    // Components hear of the new parent before the move enables or disables them.
    Lifecycle::Get().SendParentChanged(*this);
    Lifecycle::Get().Refresh({&self, 1});
}

std::vector<Ref<Object>> Object::Children() const {
    return {m_children.begin(), m_children.end()};
}

int Object::SiblingIndex() const {
    return static_cast<int>(std::ranges::find(Siblings(), this) - Siblings().begin());
}

void Object::SetSiblingIndex(int index) {
    auto& siblings = Siblings();
    // An object that is in no list, as after its destruction, is not put back. The size is taken
    // after the removal: index 9 among three siblings clamps to 2, the last place.
    if (std::erase(siblings, this) > 0)
        siblings.insert(siblings.begin() + Math::Clamp(index, 0, static_cast<int>(siblings.size())), this);
}

bool Object::IsChildOf(const Object& ancestor) const {
    return this == &ancestor || (m_parent && m_parent->IsChildOf(ancestor));
}

Ref<Object> Object::Find(std::string_view path) const {
    // A null cursor stands above the top-level objects.
    auto* cursor = const_cast<Object*>(this);
    while (!path.empty()) {
        const std::string_view step = path.substr(0, path.find('/'));
        // "A/B" gives the step "A" and loses two characters; the last step has no slash after it,
        // so `min` keeps the cut within the text.
        path.remove_prefix(std::min(path.size(), step.size() + 1));
        if (step == ".")
            continue;
        // From a top-level object this leads to the null cursor, so "../Gate" finds a top-level
        // Gate, while ".." alone ends as null.
        if (step == ".." && cursor) {
            cursor = cursor->m_parent;
            continue;
        }
        cursor = step.starts_with('#') && cursor ? Nearest(cursor, step.substr(1))
                                                 : Named(cursor ? cursor->ChildSpan() : TopLevel(*this), step);
        if (!cursor)
            break;
    }
    return cursor;
}

Ref<Object> Object::FindDescendant(std::string_view name) const {
    auto* self = const_cast<Object*>(this);
    return Shallowest({&self, 1}, name, nullptr);
}

void Object::SetLocalPosition(Vec3 position) {
    if (std::exchange(m_localPosition, position) != position)
        InvalidateWorld();
}

void Object::SetLocalRotation(const Quat& rotation) {
    if (std::exchange(m_localRotation, rotation) != rotation)
        InvalidateWorld();
}

void Object::SetLocalScale(Vec3 scale) {
    if (std::exchange(m_localScale, scale) != scale)
        InvalidateWorld();
}

Quat Object::Rotation() const {
    if (m_worldStale)
        RefreshWorld();
    return m_worldRotation;
}

Vec3 Object::WorldScale() const {
    return m_parent ? m_parent->WorldScale() * m_localScale : m_localScale;
}

void Object::SetPosition(Vec3 position) {
    SetLocalPosition(m_parent ? m_parent->InverseTransformPoint(position) : position);
}

void Object::SetRotation(const Quat& rotation) {
    // For unit rotations the conjugate is the inverse, so the parent's rotation times this result
    // gives `rotation` back.
    SetLocalRotation(m_parent ? glm::conjugate(m_parent->Rotation()) * rotation : rotation);
}

void Object::SetPositionAndRotation(Vec3 position, const Quat& rotation) {
    SetPosition(position);
    SetRotation(rotation);
}

void Object::SetForward(Vec3 direction) {
    if (Math::Normalized(direction) != Vec3(0))
        SetRotation(Math::LookRotation(direction));
}

Vec3 Object::InverseTransformPoint(Vec3 world) const {
    // The parents' transforms are undone first, from the root down. With a local position of (1,
    // 0, 0), no rotation and a scale of 2, the point (5, 0, 0) becomes (2, 0, 0).
    const Vec3 inParent = m_parent ? m_parent->InverseTransformPoint(world) : world;
    return DivideOrZero(glm::conjugate(m_localRotation) * (inParent - m_localPosition), m_localScale);
}

Component& Object::Attach(std::unique_ptr<Component> component) {
    Component& attached = *m_components.emplace_back(std::move(component));
    attached.m_owner = this;
    // The order is set before the lifecycle hears of the component, since the hook lists are keyed
    // by it.
    if (const TypeInfo* type = TypeRegistry::Find(typeid(attached)))
        attached.m_order = type->order.Value();
    return attached;
}

void Object::Wake(Component& component) {
    Lifecycle::Get().Refresh(component);
}

std::vector<Object*>& Object::Siblings() const {
    return m_parent ? m_parent->m_children : m_scene->m_roots;
}

void Object::MoveToScene(Scene& scene) {
    m_scene = &scene;
    for (Object* child : m_children)
        child->MoveToScene(scene);
}

void Object::MarkDestroyed() {
    m_destroyed = true;
    for (Object* child : m_children)
        child->MarkDestroyed();
}

void Object::InvalidateWorld() {
    // Whatever lies below a stale object is stale already.
    if (std::exchange(m_worldStale, true))
        return;
    for (Object* child : m_children)
        child->InvalidateWorld();
    // Reached only when the world transform was fresh, so watching components hear of the first
    // change, and of another only after the transform has been read again.
    if (m_watched) {
        for (const auto& component : m_components)
            component->OnTransformChanged();
    }
}

void Object::RefreshWorld() const {
    m_world = Math::Compose(m_localPosition, m_localRotation, m_localScale);
    m_worldRotation = m_localRotation;
    if (m_parent) {
        // `WorldMatrix` has to come first: the next line reads the parent's cached rotation
        // directly and counts on it being up to date.
        m_world = m_parent->WorldMatrix() * m_world;
        m_worldRotation = m_parent->m_worldRotation * m_localRotation;
    }
    m_worldStale = false;
}
