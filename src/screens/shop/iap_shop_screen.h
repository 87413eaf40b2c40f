#pragma once

#include "ui_framework/views/ui_behaviour.h"

enum class EShopSection { VIP, STARTER_PACK, DAILY_DEALS, NO_ADS, GEMS_PACKS };

/// The shop, one scrolling page of sections.
// TODO: there is no shop yet, and nothing creates or registers this.
class IAPShopScreen : public UIBehaviour {
public:
    void OpenShopAtSection(EShopSection /*section*/) {}
};
