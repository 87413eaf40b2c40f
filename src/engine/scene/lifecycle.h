#pragma once

#include "engine/base/log.h"
#include "engine/scene/scene.h"

#include <functional>
#include <map>

/// Owns the scenes and calls the components' hooks at the right moments. For the engine's own use.
class Lifecycle {
public:
    /// The hooks that recur.
    enum Hook { kPhysicsStep, kUpdate, kLateUpdate, kHookCount };

    static Lifecycle& Get();
    static void Open();
    /// Runs the last hooks and frees every object and scene.
    static void Close();

    // Each of these reaches the created components of an active object, guarded, until one of them makes it no news.
    using IsNews = const std::function<bool()>&;
    static void SendTriggerEnter(Object& object, Collider& other, IsNews isNews);
    static void SendTriggerStay(Object& object, Collider& other, IsNews isNews);
    static void SendTriggerExit(Object& object, Collider& other, IsNews isNews);
    static void SendContactBegin(Object& object, const Contact& contact, IsNews isNews);

    /// Runs `action` and logs what it throws with the component's path.
    template <class Action>
    static void Guard(const Component& component, Action&& action) {
        try {
            action();
        } catch (...) {
            Log::Exception(Describe(component));
        }
    }
    /// "Base/Gate (Barricade)".
    static std::string Describe(const Component& component);

    void RunStarts();
    void RunHook(Hook hook);
    void AdvanceLoads();
    void FreeDestroyed();
    void SendFocus(bool focused);
    void SendPause(bool paused);
    void SendQuit();

    Scene& AddScene(std::string name, bool live);
    /// From its file, with nothing active yet. Leaves no scene behind when the file is broken.
    Scene& BuildScene(std::string name);
    void ActivateScene(Scene& scene);
    void UnloadScene(Scene& scene);
    std::shared_ptr<SceneLoad> QueueLoad(std::string name);
    Scene& ActiveScene();
    void SetActiveScene(const Ref<Scene>& scene) { m_activeScene = scene; }
    Scene& KeptScene() { return *m_keptScene; }
    Scene& TemplateScene() { return *m_templateScene; }
    std::vector<Ref<Scene>> LoadedScenes() const;

    Event<Scene&> OnSceneLoaded;

private:
    friend class Component;
    friend class Object;

    /// The running components of one order value, in the order of their enabling. One that leaves is a null.
    struct HookList {
        std::vector<Component*> components;
        bool hasGaps = false;
    };
    struct PendingLoad {
        std::string name;
        std::shared_ptr<SceneLoad> load;
    };

    Lifecycle();

    /// An unloaded scene lives on until the end of the frame.
    bool IsOpen(const Ref<Scene>& scene) const;
    /// Brings the subtrees' active state, and so their components' hooks, in line with their flags and parents.
    void Refresh(std::span<Object* const> roots);
    void Propagate(Object& object, bool parentActive);
    void Refresh(Component& component);
    void SendParentChanged(Object& object);
    void SendLayerChanged(Object& object);
    void SortByOrder(std::size_t first);
    void Join(Component& component);
    void Leave(Component& component, Hook hook);
    void Destroy(Object& object);
    void Destroy(Component& component);
    static void RunDestroyHooks(Object& object);
    static void Free(Object* object);
    static void RunDestroyHook(Component& component);

    template <class Send>
    static void SendTo(Object& object, Send send);
    template <class Send>
    static void SendNews(Object& object, IsNews isNews, Send send);
    template <class Send>
    void Broadcast(Send send);

    std::vector<std::unique_ptr<Scene>> m_scenes;
    std::unique_ptr<Scene> m_keptScene;
    std::unique_ptr<Scene> m_templateScene;
    Ref<Scene> m_activeScene;
    std::vector<PendingLoad> m_loads;

    std::array<std::map<int, HookList>, kHookCount> m_hooks;
    std::vector<Component*> m_changed; ///< A stack: hooks activate other objects while theirs is being activated.
    std::vector<Ref<Component>> m_unstarted;
    std::vector<Ref<Component>> m_starting;
    std::vector<Object*> m_destroyedObjects;
    std::vector<Ref<Component>> m_destroyedComponents;
    std::vector<std::unique_ptr<Scene>> m_unloadedScenes;
};
