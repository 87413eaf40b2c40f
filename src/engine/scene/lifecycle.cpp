/*
 * Carries components through their lives, from creation to freeing. A change of flags, parent or
 * scene comes in through `Refresh`, which works out what became active or inactive and creates,
 * enables or disables the components. Enabled ones enter lists by hook and order value, which
 * `RunHook` walks once `RunStarts` has started the new ones. `Destroy` only switches things off
 * and queues them; `FreeDestroyed` runs the destroy hooks and frees the memory. Since hooks may
 * call back into this code, its loops have to bear lists that change under them.
 */
#include "engine/scene/lifecycle.h"

#include "engine/assets/object_builder.h"
#include "engine/base/strings.h"

namespace {

std::unique_ptr<Lifecycle> g_lifecycle;
/// How many components have been switched off. Until it moves on, what was news still is.
std::uint64_t g_switchOffs = 0;

/// Up to this many components, a sort in place beats one that allocates.
constexpr std::ptrdiff_t kSmallSort = 64;

} // namespace

// The template scene is not live, so `Propagate` finds the objects in it inactive whatever their
// own flags say, and their components stay uncreated.
Lifecycle::Lifecycle() : m_keptScene(new Scene("Kept", true)), m_templateScene(new Scene("Templates", false)) {}

Lifecycle& Lifecycle::Get() {
    if (!g_lifecycle)
        throw std::logic_error("There is no engine");
    return *g_lifecycle;
}

void Lifecycle::Open() {
    g_lifecycle.reset(new Lifecycle);
}

void Lifecycle::Close() {
    Lifecycle& self = Get();
    self.FreeDestroyed();
    // The last hooks may still make objects, and so scenes.
    while (!self.m_scenes.empty() || !self.m_keptScene->m_roots.empty()) {
        // Unloading only switches objects off and queues them, so `FreeDestroyed` follows to run
        // their destroy hooks. Kept objects go after the scenes and are still there for those
        // hooks.
        while (!self.m_scenes.empty())
            self.UnloadScene(*self.m_scenes.back());
        self.FreeDestroyed();
        while (!self.m_keptScene->m_roots.empty())
            self.Destroy(*self.m_keptScene->m_roots.back());
        self.FreeDestroyed();
    }
    for (Object* root : std::exchange(self.m_templateScene->m_roots, {}))
        Free(root);
    g_lifecycle.reset();
}

std::string Lifecycle::Describe(const Component& component) {
    return fmt::format("{} ({})", component.Owner().Path(), Strings::TypeName(typeid(component)));
}

template <class Send>
void Lifecycle::SendTo(Object& object, Send send) {
    for (std::size_t i = 0; i < object.m_components.size(); ++i) {
        Component& component = *object.m_components[i];
        if (component.m_created && !component.m_destroyed)
            Guard(component, [&] { send(component); });
    }
}

template <class Send>
void Lifecycle::SendNews(Object& object, IsNews isNews, Send send) {
    // `isNews` is asked for the first component, and again only after a component somewhere was
    // switched off. If the count is 7 and a hook disables something, it becomes 8, no longer
    // matches `checkedAt`, and the next component gets a fresh answer.
    std::optional<std::uint64_t> checkedAt;
    bool isCurrent = false;
    SendTo(object, [&](Component& component) {
        if (std::exchange(checkedAt, g_switchOffs) != g_switchOffs)
            isCurrent = object.m_active && isNews();
        if (isCurrent)
            send(component);
    });
}

void Lifecycle::SendTriggerEnter(Object& object, Collider& other, IsNews isNews) {
    SendNews(object, isNews, [&](Component& component) { component.OnTriggerEnter(other); });
}

void Lifecycle::SendTriggerStay(Object& object, Collider& other, IsNews isNews) {
    SendNews(object, isNews, [&](Component& component) { component.OnTriggerStay(other); });
}

void Lifecycle::SendTriggerExit(Object& object, Collider& other, IsNews isNews) {
    SendNews(object, isNews, [&](Component& component) { component.OnTriggerExit(other); });
}

void Lifecycle::SendContactBegin(Object& object, const Contact& contact, IsNews isNews) {
    SendNews(object, isNews, [&](Component& component) { component.OnContactBegin(contact); });
}

void Lifecycle::SendParentChanged(Object& object) {
    SendTo(object, [](Component& component) { component.OnParentChanged(); });
    for (std::size_t i = 0; i < object.m_children.size(); ++i)
        SendParentChanged(*object.m_children[i]);
}

void Lifecycle::SendLayerChanged(Object& object) {
    SendTo(object, [](Component& component) { component.OnLayerChanged(); });
}

template <class Send>
void Lifecycle::Broadcast(Send send) {
    // A sorted copy, so hooks may make components during the walk; those are not reached. The
    // conditions are tested just before each call, since an earlier hook may have changed them.
    auto components = Scenes::FindAll<Component>();
    std::ranges::stable_sort(components, {}, [](const Ref<Component>& component) { return component->m_order; });
    for (const Ref<Component>& component : components) {
        if (component->m_created && !component->m_destroyed && component->m_owner->m_active)
            Guard(*component, [&] { send(*component); });
    }
}

void Lifecycle::SendFocus(bool focused) {
    Broadcast([focused](Component& component) { component.OnApplicationFocus(focused); });
}

void Lifecycle::SendPause(bool paused) {
    Broadcast([paused](Component& component) { component.OnApplicationPause(paused); });
}

void Lifecycle::SendQuit() {
    Broadcast([](Component& component) { component.OnApplicationQuit(); });
}

void Lifecycle::Refresh(std::span<Object* const> roots) {
    // Nested calls stack their entries above these. If this call holds entries 0 to 2 and a hook
    // activates an object with two components, the inner call works on 3 and 4, then cuts the list
    // back to three entries.
    const std::size_t first = m_changed.size();
    for (Object* root : roots)
        Propagate(*root, root->m_parent ? root->m_parent->m_active : root->m_scene->m_live);
    const std::size_t end = m_changed.size();
    // What a routine holds may change the tree as it goes, so none may stop while `Propagate` walks there.
    for (std::size_t i = first; i < end; ++i) {
        if (!m_changed[i]->m_owner->m_active)
            m_changed[i]->StopAllRoutines();
    }
    SortByOrder(first);
    for (std::size_t i = first; i < end; ++i)
        Refresh(*m_changed[i]);
    m_changed.resize(first);
}

void Lifecycle::Propagate(Object& object, bool parentActive) {
    const bool active = parentActive && object.m_activeSelf && !object.m_destroyed;
    // An unchanged object ends the walk, because the flags below it were applied when they
    // changed. A child that is switched off itself is thus passed over when its parent goes
    // inactive, and its components hear nothing.
    if (std::exchange(object.m_active, active) == active)
        return;
    for (const auto& component : object.m_components)
        m_changed.push_back(component.get());
    for (Object* child : object.m_children)
        Propagate(*child, active);
}

void Lifecycle::SortByOrder(std::size_t first) {
    const auto begin = m_changed.begin() + static_cast<std::ptrdiff_t>(first);
    const auto earlier = [](const Component* a, const Component* b) { return a->m_order < b->m_order; };
    if (m_changed.end() - begin > kSmallSort)
        return std::stable_sort(begin, m_changed.end(), earlier);
    // An insertion sort: `upper_bound` puts a component behind those of equal order, so this is as
    // stable as the other branch. Orders 0, 5, 0 become 0, 0, 5, with the zeros as `Propagate` met
    // them, parents before children.
    for (auto next = begin; next != m_changed.end(); ++next)
        std::rotate(std::upper_bound(begin, next, *next, earlier), next, next + 1);
}

void Lifecycle::Refresh(Component& component) {
    // A create hook may change the state of its own component or object, which leads back here.
    // The inner call does nothing; the outer one reads the final state after the hook, so enabling
    // waits for the end of creation.
    if (component.m_creating)
        return;
    if (!component.m_created && component.m_owner->m_active && !component.m_destroyed) {
        component.m_created = component.m_creating = true;
        Guard(component, [&] { component.OnCreate(); });
        component.m_creating = false;
    }

    const bool running = component.IsActiveAndEnabled() && !component.m_destroyed;
    if (std::exchange(component.m_running, running) == running)
        return;
    if (running) {
        // Joined before the hook, so that a component which disables itself in `OnEnable` is
        // already in the lists that `Leave` clears.
        Join(component);
        Guard(component, [&] { component.OnEnable(); });
    } else {
        ++g_switchOffs;
        for (const Hook hook : {kPhysicsStep, kUpdate, kLateUpdate})
            Leave(component, hook);
        Guard(component, [&] { component.OnDisable(); });
    }
}

void Lifecycle::Join(Component& component) {
    // A component switched off and on again before its start is listed twice; `m_started` keeps
    // `RunStarts` from calling it twice.
    if (!component.m_started)
        m_unstarted.emplace_back(component);
    for (const Hook hook : {kPhysicsStep, kUpdate, kLateUpdate}) {
        // One bit for each hook, by its enum value: a mask of 5 has bits 0 and 2 set, which leaves
        // only `kUpdate`.
        if (component.m_unusedHooks & 1 << hook)
            continue;
        auto& list = m_hooks[hook][component.m_order].components;
        component.m_hookSlots[hook] = static_cast<int>(list.size());
        list.push_back(&component);
    }
}

void Lifecycle::Leave(Component& component, Hook hook) {
    const int slot = std::exchange(component.m_hookSlots[hook], -1);
    if (slot < 0)
        return;
    // The entry becomes a null instead of being erased, since `RunHook` may be walking the list
    // and other components remember their slots in it. The list is found by `m_order`, which must
    // therefore not change while a component is joined.
    HookList& list = m_hooks[hook][component.m_order];
    list.components[slot] = nullptr;
    list.hasGaps = true;
}

void Lifecycle::RunStarts() {
    while (!m_unstarted.empty()) {
        // Swapped out, so that start hooks can enable more components without disturbing the walk.
        // One that is not running now is dropped unstarted, and `Join` lists it again when it is
        // next enabled.
        m_starting.swap(m_unstarted);
        std::erase(m_starting, nullptr);
        std::ranges::stable_sort(m_starting, {}, [](const Ref<Component>& component) { return component->m_order; });
        for (const Ref<Component>& component : m_starting) {
            if (component->m_running && !std::exchange(component->m_started, true))
                Guard(*component, [&] { component->OnStart(); });
        }
        m_starting.clear();
    }
}

void Lifecycle::RunHook(Hook hook) {
    constexpr void (Component::* kMethods[])() = {&Component::OnPhysicsStep, &Component::OnUpdate,
                                                  &Component::OnLateUpdate};
    RunStarts();
    for (auto& [order, list] : m_hooks[hook]) {
        auto& components = list.components;
        // Gaps are closed before the walk, while no hook is using the list: A, null, C becomes A,
        // C, and the slot of C goes from 2 to 1.
        if (std::exchange(list.hasGaps, false)) {
            std::erase(components, nullptr);
            for (std::size_t i = 0; i < components.size(); ++i)
                components[i]->m_hookSlots[hook] = static_cast<int>(i);
        }
        // The count is fixed beforehand, so a component that joins this list during the walk waits
        // for the next run. Each entry is read afresh, as an earlier hook may have made it null.
        for (std::size_t i = 0, count = components.size(); i < count; ++i) {
            if (Component* component = components[i]; component && component->m_started)
                Guard(*component, [&] { (component->*kMethods[hook])(); });
        }
    }
}

void Lifecycle::Destroy(Object& object) {
    if (object.m_destroyed)
        return;
    if (object.IsTemplate())
        throw std::logic_error("The template " + object.Path() + " cannot be destroyed");
    Object* root = &object;
    object.MarkDestroyed();
    // Out of its parent's list, the object is not reached a second time if the parent is destroyed
    // too. Only the top of the subtree is queued, as the later steps walk down from it.
    std::erase(object.Siblings(), root);
    m_destroyedObjects.push_back(root);
    Refresh({&root, 1});
}

void Lifecycle::Destroy(Component& component) {
    if (std::exchange(component.m_destroyed, true))
        return;
    m_destroyedComponents.emplace_back(component);
    component.StopAllRoutines();
    Refresh(component);
}

void Lifecycle::RunDestroyHook(Component& component) {
    component.m_destroyed = true;
    // A component can come here both for itself and through its object; `m_finished` lets the hook
    // run once, and one that was never created gets none.
    if (!std::exchange(component.m_finished, true) && component.m_created)
        Guard(component, [&] { component.OnDestroy(); });
}

void Lifecycle::RunDestroyHooks(Object& object) {
    for (std::size_t i = 0; i < object.m_components.size(); ++i)
        RunDestroyHook(*object.m_components[i]);
    for (std::size_t i = 0; i < object.m_children.size(); ++i)
        RunDestroyHooks(*object.m_children[i]);
}

void Lifecycle::Free(Object* object) {
    for (Object* child : std::exchange(object->m_children, {}))
        Free(child);
    while (!object->m_components.empty()) {
        // Out of the list before its destructor runs, and from the last attached to the first.
        const auto component = std::move(object->m_components.back());
        object->m_components.pop_back();
    }
    delete object;
}

void Lifecycle::FreeDestroyed() {
    // Every hook runs before anything is freed, so the hooks can still use all that goes with them.
    std::size_t objects = 0;
    std::size_t components = 0;
    while (objects < m_destroyedObjects.size() || components < m_destroyedComponents.size()) {
        if (components < m_destroyedComponents.size())
            RunDestroyHook(*m_destroyedComponents[components++]);
        else
            RunDestroyHooks(*m_destroyedObjects[objects++]);
    }
    // Components go before objects, because an owner may itself be queued and must still exist for
    // its list to be searched.
    for (const Ref<Component>& component : std::exchange(m_destroyedComponents, {})) {
        auto& owned = component->m_owner->m_components;
        const auto entry = std::ranges::find(owned, component.Get(), &std::unique_ptr<Component>::get);
        const auto freed = std::move(*entry);
        owned.erase(entry);
    }
    for (Object* object : std::exchange(m_destroyedObjects, {}))
        Free(object);
    m_unloadedScenes.clear();
}

Scene& Lifecycle::AddScene(std::string name, bool live) {
    return *m_scenes.emplace_back(new Scene(std::move(name), live));
}

Scene& Lifecycle::BuildScene(std::string name) {
    Scene& scene = AddScene(std::move(name), false);
    try {
        ObjectBuilder::BuildScene(scene);
    } catch (...) {
        UnloadScene(scene);
        throw;
    }
    return scene;
}

void Lifecycle::ActivateScene(Scene& scene) {
    scene.m_live = true;
    // What its create hooks make, such as the contents of pools, is its own, and must not go with the scene before it.
    const Ref<Scene> previous = std::exchange(m_activeScene, scene);
    Refresh(scene.m_roots);
    Log::Guard("Loading " + scene.Name(), [&] { OnSceneLoaded(scene); });
    // When there was no previous scene, or a hook has unloaded it, the new scene stays active.
    if (IsOpen(previous))
        m_activeScene = previous;
}

bool Lifecycle::IsOpen(const Ref<Scene>& scene) const {
    return scene && std::ranges::count(m_scenes, scene.Get(), &std::unique_ptr<Scene>::get) > 0;
}

void Lifecycle::UnloadScene(Scene& scene) {
    const auto entry = std::ranges::find(m_scenes, &scene, &std::unique_ptr<Scene>::get);
    if (entry == m_scenes.end())
        return;
    // Ownership moves to the unloaded scenes, so the reference stays good while the roots are
    // destroyed. The scene leaves `m_scenes` first, so disable hooks no longer find it among the
    // loaded ones.
    m_unloadedScenes.push_back(std::move(*entry));
    m_scenes.erase(entry);
    if (m_activeScene == &scene) {
        const auto loaded = LoadedScenes();
        m_activeScene = loaded.empty() ? nullptr : loaded.front();
    }
    while (!scene.m_roots.empty())
        Destroy(*scene.m_roots.front());
}

std::shared_ptr<SceneLoad> Lifecycle::QueueLoad(std::string name) {
    return m_loads.emplace_back(PendingLoad{std::move(name), std::make_shared<SceneLoad>()}).load;
}

void Lifecycle::AdvanceLoads() {
    // A load takes at least two calls: one builds the scene and sets the held progress, a later
    // one activates it once allowed. A load whose scene was unloaded in between drops out without
    // completing. Loads queued by hooks land in the fresh list and wait for the next call.
    for (PendingLoad& pending : std::exchange(m_loads, {})) {
        SceneLoad& load = *pending.load;
        if (load.progress == 0) {
            load.scene = BuildScene(pending.name);
            load.progress = SceneLoad::kHeldProgress;
        } else if (load.allowActivation && IsOpen(load.scene)) {
            ActivateScene(*load.scene);
            load.progress = 1;
            load.isDone = true;
            Log::Guard("Loading " + pending.name, load.OnCompleted);
        }
        if (!load.isDone && IsOpen(load.scene))
            m_loads.push_back(std::move(pending));
    }
}

Scene& Lifecycle::ActiveScene() {
    return m_activeScene ? *m_activeScene : *m_keptScene;
}

std::vector<Ref<Scene>> Lifecycle::LoadedScenes() const {
    std::vector<Ref<Scene>> loaded;
    for (const auto& scene : m_scenes) {
        if (scene->m_live)
            loaded.emplace_back(*scene);
    }
    return loaded;
}
