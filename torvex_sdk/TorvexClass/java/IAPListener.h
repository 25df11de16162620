#pragma once

#include <string>
#include <vector>

namespace iap {

/// Is notified of what the store does. Every method is called on a thread of the Java side.
class IAPListener {
public:
    virtual ~IAPListener() = default;

    /// The descriptions of the products are there.
    virtual void onProductInfoSyncFinished() = 0;
    virtual void onPurchaseSuccess(const std::string& productId) = 0;
    virtual void onPurchaseFail(const std::string& productId, int code, const std::string& message) = 0;
    virtual void onRestorePurchasesFinished(const std::vector<std::string>& productIds) = 0;
    virtual void onSyncPurchasedProducts(const std::vector<std::string>& productIds) = 0;
};

}  // namespace iap
