#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

#include <string>
#include <vector>

/// A named forest of objects, which it owns.
class Scene final : public Referable {
public:
    const std::string& Name() const { return m_name; }
    /// Its place in `EngineOptions::scenes`; -1 when it is not listed.
    int BuildIndex() const;
    std::span<Object* const> Roots() const { return m_roots; }

private:
    friend class Lifecycle;
    friend class Object;

    Scene(std::string name, bool live) : m_name(std::move(name)), m_live(live) {}

    std::string m_name;
    std::vector<Object*> m_roots;
    bool m_live; ///< Nothing is active in the templates' scene, or in one whose activation is held.
};

/// A scene on its way in. It is built during the next frame and, once allowed, activated at the start of a later one.
struct SceneLoad {
    static constexpr float kHeldProgress = 0.9f;

    bool allowActivation = true;
    float progress = 0;
    bool isDone = false;
    Ref<Scene> scene;
    Event<> OnCompleted;
};

/// The open scenes. A scene's name is its file in `assets/scenes/`; loading adds to what is open.
namespace Scenes {

/// Loads and activates at once. The first scene loaded becomes the active one.
Ref<Scene> Load(std::string_view name);
/// A broken file is thrown out of `Engine::Frame` as an `AssetError`.
std::shared_ptr<SceneLoad> LoadAsync(std::string_view name, bool allowActivation = true);
Ref<Scene> CreateEmpty(std::string name);
/// Destroys its objects; the scene goes with them at the end of the frame.
void Unload(const Ref<Scene>& scene);

/// Where new top-level objects go.
Ref<Scene> Active();
void SetActive(const Ref<Scene>& scene);
/// In the order of loading, without the scene that `Object::KeepAcrossScenes` moves objects to.
std::vector<Ref<Scene>> Loaded();
const std::string& NameAt(int buildIndex);
/// Raised after a scene's create and enable hooks, before its start hooks.
Event<Scene&>& OnLoaded();

/// The top-level objects of every open scene, those kept across scenes included.
std::vector<Ref<Object>> Roots();
/// The first object whose path ends in `path`. Slow: for tests and tools.
Ref<Object> Find(std::string_view path, Inactive inactive = Inactive::Skip);
/// How many objects the open scenes hold.
int ObjectCount();

/// Every `T` in the open scenes. Slow: not for every frame.
template <class T>
std::vector<Ref<T>> FindAll(Inactive inactive = Inactive::Skip) {
    std::vector<Ref<T>> found;
    for (const Ref<Object>& root : Roots()) {
        if (inactive == Inactive::Include || root->IsActive()) {
            const auto below = root->GetComponentsInChildren<T>(inactive);
            found.insert(found.end(), below.begin(), below.end());
        }
    }
    return found;
}
template <class T>
Ref<T> FindFirst(Inactive inactive = Inactive::Skip) {
    const auto all = FindAll<T>(inactive);
    return all.empty() ? nullptr : all.front();
}

} // namespace Scenes
