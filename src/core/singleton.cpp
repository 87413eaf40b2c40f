#include "core/singleton.h"

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/engine.h"

namespace {

/// Owns the managers that belong to no scene. Later ones may rely on earlier ones, so they go first.
struct KeptManagers : EngineSystem {
    ~KeptManagers() override {
        while (!objects.empty())
            objects.pop_back();
    }

    std::vector<std::unique_ptr<Referable>> objects;
};

} // namespace

void detail::LogNullSingleton(const std::type_info& type) {
    Log::Error("Singleton: {} was initialized with a null value!", Strings::TypeName(type));
}

void detail::KeepForRun(std::unique_ptr<Referable> object) {
    Engine::System<KeptManagers>().objects.push_back(std::move(object));
}
