#pragma once

#include "engine/scene/component.h"

/// Chooses the weapon merchant's suggestion and points an arrow at him.
// TODO: there are no suggestions yet, and nothing creates or registers this.
class MerchantIndicatorHandler : public Component {
public:
    void ToggleMerchantIndicator(bool /*toggleValue*/, const Ref<Object>& /*merchantIndicatorTransform*/) {}
};
