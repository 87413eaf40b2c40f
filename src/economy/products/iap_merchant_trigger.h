#pragma once

#include "economy/upgrades/merchant_trigger.h"

/// A merchant whose circle opens the offer screen of a product.
class IAPMerchantTrigger : public MerchantTrigger {
private:
    void Describe(Fields& fields) override;
    void OnPlayerEnter() override;

    std::string m_productId;
};
