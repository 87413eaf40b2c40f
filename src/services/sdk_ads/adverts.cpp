#include "services/sdk_ads/adverts.h"

namespace Dasko::Sdk {
namespace {

// TODO: the rewarded, interstitial and banner services.
class Adverts final : public IAdverts {
    Task<> InitializeAsync() override { co_return; }
};

} // namespace

std::shared_ptr<IAdverts> CreateAdverts() {
    return std::make_shared<Adverts>();
}

} // namespace Dasko::Sdk
