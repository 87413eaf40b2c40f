/*
 * Binds each SDK interface to its local implementation, and finds or makes the scene object that
 * an SDK is hosted on.
 */
#include "services/analytics/vendors/vendor_sdks.h"

#include "engine/scene/scene.h"
#include "services/analytics/vendors/local_vendor_sdks.h"

namespace Dasko::Sdk {

IGameAnalyticsSdk& IGameAnalyticsSdk::Instance() {
    return LocalGameAnalyticsSdk::Get();
}

IAppAnalyticsSdk& IAppAnalyticsSdk::Instance() {
    return LocalAppAnalyticsSdk::Get();
}

ISocialNetworkSdk& ISocialNetworkSdk::Instance() {
    return LocalSocialNetworkSdk::Get();
}

IAttributionSdk& IAttributionSdk::Instance() {
    return LocalAttributionSdk::Get();
}

Object& EnsureHostObject(const std::string& name) {
    const auto roots = Scenes::Roots();
    const auto found = std::ranges::find_if(roots, [&name](const Ref<Object>& root) { return root->Name() == name; });
    // The first root of that name is reused, and an object is made only when there is none. Either
    // way it is then kept across scenes.
    const Ref<Object> host = found == roots.end() ? Object::Create(name) : *found;
    host->KeepAcrossScenes();
    return *host;
}

} // namespace Dasko::Sdk
