/*
 * Keeps at most one live component of each holder type and carries it across scene changes. The
 * template's `OnCreate` calls `Reject` for a duplicate, which destroys the object and throws, and
 * `Persist` for the first one. Quitting is noted in an engine system that the holder types share,
 * and from then on `Instance` gives null instead of making a new object.
 */
#include "services/mediation/single_instance_component.h"

#include <fmt/format.h>

#include "engine/scene/engine.h"
#include "engine/scene/scene.h"

namespace Dasko::Sdk::MediationMax {
namespace {

struct QuitNotice final : EngineSystem {
    bool received = false;
};

} // namespace

SingletonAlreadyExistsException::SingletonAlreadyExistsException(const Component& component)
    : std::logic_error(fmt::format("Singleton of type {0} already exists. Destroying \"{1}\"",
                                   FullNameOf(typeid(component)),
                                   component.Owner().GetScene().Name() + "/" + component.Owner().Path())) {}

bool SingleInstanceComponentBase::IsAppQuitting() {
    return Engine::System<QuitNotice>().received;
}

void SingleInstanceComponentBase::OnApplicationQuit() {
    Engine::System<QuitNotice>().received = true;
}

void SingleInstanceComponentBase::Persist() {
    // Searching from the parent leaves this component itself out of the match.
    if (const Ref<Object> parent = Owner().Parent();
        parent && parent->GetComponentInParent<SingleInstanceComponentBase>())
        return;
    Owner().SetParent(nullptr);
    Owner().KeepAcrossScenes();
}

void SingleInstanceComponentBase::Reject() {
    // Made first: a destroyed object leaves its parent, and so has another path.
    const SingletonAlreadyExistsException error(*this);
    Owner().Destroy();
    throw error;
}

} // namespace Dasko::Sdk::MediationMax
