/*
 * Offers one set of functions to open, close and search scenes, while `Lifecycle` keeps the list
 * of them and does the building and unloading. What this code adds is the unload event and the
 * walks over the object trees. `Find` and `ObjectCount` start from `Roots`, which gathers a fresh
 * list on each call, and go down through the children.
 */
#include "engine/scene/scene.h"

#include "engine/scene/engine.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scene_unloading.h"

namespace {

Ref<Object> FindBySuffix(Object& object, std::string_view path, Inactive inactive) {
    // An inactive object ends the search of its whole subtree, since nothing below it can be
    // active either.
    if (inactive == Inactive::Skip && !object.IsActive())
        return nullptr;
    // The name test is cheap and spares building the full path of an object that cannot match. The
    // added slashes make a match start at a whole name: "Body/Arm" fits "Hero/Body/Arm" but not
    // "Hero/BigBody/Arm".
    if (path.ends_with(object.Name()) && ("/" + object.Path()).ends_with("/" + std::string(path)))
        return object;
    for (Object* child : object.ChildSpan()) {
        if (const auto found = FindBySuffix(*child, path, inactive))
            return found;
    }
    return nullptr;
}

int CountObjects(const Object& object) {
    int count = 1;
    for (const Object* child : object.ChildSpan())
        count += CountObjects(*child);
    return count;
}

} // namespace

int Scene::BuildIndex() const {
    const auto& names = Engine::Get().Options().scenes;
    const auto found = std::ranges::find(names, m_name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

namespace Scenes {

Ref<Scene> Load(std::string_view name) {
    Scene& scene = Lifecycle::Get().BuildScene(std::string(name));
    Lifecycle::Get().ActivateScene(scene);
    return scene;
}

std::shared_ptr<SceneLoad> LoadAsync(std::string_view name, bool allowActivation) {
    auto load = Lifecycle::Get().QueueLoad(std::string(name));
    load->allowActivation = allowActivation;
    return load;
}

Ref<Scene> CreateEmpty(std::string name) {
    return Lifecycle::Get().AddScene(std::move(name), true);
}

void Unload(const Ref<Scene>& scene) {
    if (!scene)
        return;
    // Asked before the unloading, which may take the scene off the list. A scene outside `Loaded`,
    // such as the one for kept objects, raises no event.
    const bool wasOpen = std::ranges::count(Loaded(), scene) > 0;
    Lifecycle::Get().UnloadScene(*scene);
    if (wasOpen)
        OnUnloaded()(*scene);
}

Event<Scene&>& OnUnloaded() {
    struct Unloading final : EngineSystem {
        Event<Scene&> event;
    };
    return Engine::System<Unloading>().event;
}

Ref<Scene> Active() {
    return Lifecycle::Get().ActiveScene();
}

void SetActive(const Ref<Scene>& scene) {
    Lifecycle::Get().SetActiveScene(scene);
}

std::vector<Ref<Scene>> Loaded() {
    return Lifecycle::Get().LoadedScenes();
}

const std::string& NameAt(int buildIndex) {
    return Engine::Get().Options().scenes.at(buildIndex);
}

Event<Scene&>& OnLoaded() {
    return Lifecycle::Get().OnSceneLoaded;
}

std::vector<Ref<Object>> Roots() {
    // Kept objects come first, so `Find` prefers them to a match in a loaded scene.
    const auto kept = Lifecycle::Get().KeptScene().Roots();
    std::vector<Ref<Object>> roots(kept.begin(), kept.end());
    for (const Ref<Scene>& scene : Loaded())
        roots.insert(roots.end(), scene->Roots().begin(), scene->Roots().end());
    return roots;
}

Ref<Object> Find(std::string_view path, Inactive inactive) {
    for (const Ref<Object>& root : Roots()) {
        if (const auto found = FindBySuffix(*root, path, inactive))
            return found;
    }
    return nullptr;
}

int ObjectCount() {
    int count = 0;
    for (const Ref<Object>& root : Roots())
        count += CountObjects(*root);
    return count;
}

} // namespace Scenes
