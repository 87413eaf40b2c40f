#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// The one way to ask for an ad.
// TODO: there are no ads yet, and nothing creates or registers this manager.
class AdManager : public Component {
public:
    enum class EInterstitialAdResult { FAILED, NOT_NECESSARY, DASKO_SUCCESS, ODEEO_SUCCESS };

    EInterstitialAdResult GetInterstitialState(bool /*bypassTimer*/, bool /*tryPlayOdeeo*/) const {
        return EInterstitialAdResult::NOT_NECESSARY;
    }
    /// Calls `callback`, if there is one, exactly once.
    void ShowInterstitial(std::function<void(EInterstitialAdResult)> callback = nullptr, bool /*bypassTimer*/ = false,
                          bool /*tryPlayOdeeo*/ = false) {
        if (callback)
            callback(EInterstitialAdResult::NOT_NECESSARY);
    }
};

} // namespace QuillLib
