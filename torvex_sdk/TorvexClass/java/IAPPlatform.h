#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/java/IAPProduct.h"

namespace iap {

/// Calls the store helper of the Java side, the class com.orv.iap.IAPJniHelper. Without it, nothing happens.
/// Any thread may call it.
class IAPPlatform {
public:
    /// Hands over the text of "iap.json".
    static void loadIAPConfig(const std::string& json);
    static void purchase(const std::string& productId);
    static IAPProductInfo getProductInfo(const std::string& productId);
    static void setLogMode(bool on);
    static void restorePurchases();
};

}  // namespace iap
