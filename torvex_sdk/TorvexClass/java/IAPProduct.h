#pragma once

#include <string>

namespace iap {

enum class IAPProductType { Consumable = 0, NonConsumable = 1 };

/// A product as "iap.json" configures it.
struct IAPProductConfig {
    /// The store's id of the product.
    std::string productId;
    IAPProductType type = IAPProductType::Consumable;
    float price = 0;
};

/// The store's description of a product.
struct IAPProductInfo {
    IAPProductInfo() = default;
    /// Creates a valid description.
    IAPProductInfo(std::string productId, std::string name, std::string desc, std::string displayPrice);
    /// Reads the JSON text that the Java side returns. The result is invalid if the text describes nothing. A
    /// member that is missing or not a string reads as "".
    explicit IAPProductInfo(const std::string& json);

    bool valid = false;
    std::string productId;
    std::string name;
    std::string desc;
    /// The price in the player's currency, ready to show.
    std::string displayPrice;
};

}  // namespace iap
