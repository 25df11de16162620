#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <string>

#include "torvex_sdk/TorvexClass/java/IAPListener.h"
#include "torvex_sdk/TorvexClass/java/IAPProduct.h"

namespace iap {

/// Stands between the game and the store: forwards the game's requests to the Java side, and its answers to
/// the game's listener. A purchase is also reported to the analytics and advertising services. Any thread may
/// use it.
class IAPUtils {
public:
    static IAPUtils* getInstance();

    /// Sets who is notified, or null for nobody. The listener is not owned and must live as long as the
    /// process. While there is none, the store's answers are dropped.
    void setListener(IAPListener* listener);

    /// Reads the products from "iap.json" and hands the file to the Java side. Does nothing if the file has
    /// no "products".
    void loadIAPConfig();
    /// Replaces the products, keyed by their ids, and hands them to the Java side together with the rest of
    /// "iap.json". Only the first call has an effect.
    void initWithProductIds(const std::map<std::string, IAPProductConfig>& products);

    /// Opens the store's purchase dialog. Returning from it shows no ad. Call it on the main thread.
    void purchase(const std::string& productId);
    void restorePurchases();
    /// Returns an invalid description if the store does not know the product.
    IAPProductInfo getProductInfo(const std::string& productId);
    void setLogMode(bool on);

    // The store's answers, on a thread of the Java side. `json` is the text of an array of product ids.
    void nativeCallback_onProductInfoSyncFinished();
    void nativeCallback_onPurchaseSuccess(const std::string& productId);
    void nativeCallback_onPurchaseFail(const std::string& productId, int code, const std::string& message);
    void nativeCallback_onRestorePurchasesFinished(const std::string& json);
    void nativeCallback_onSyncPurchasedProducts(const std::string& json);

private:
    IAPUtils() = default;

    std::atomic<IAPListener*> _listener = nullptr;
    /// Guards the members below.
    std::mutex _mutex;
    bool _isInitialized = false;
    std::map<std::string, IAPProductConfig> _products;
};

}  // namespace iap
