/*
 * Builds product descriptions, either from finished values or from the JSON text of the Java side.
 * Callers have to check `valid` before they use the members.
 */
#include "torvex_sdk/TorvexClass/java/IAPProduct.h"

#include <utility>

#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace iap {

IAPProductInfo::IAPProductInfo(std::string productId, std::string name, std::string desc,
                               std::string displayPrice)
    : valid(true),
      productId(std::move(productId)),
      name(std::move(name)),
      desc(std::move(desc)),
      displayPrice(std::move(displayPrice)) {}

IAPProductInfo::IAPProductInfo(const std::string& json) {
    Json info;
    // Leaves `valid` at its default, false. An empty object counts as no description.
    if (!parseJsonText(json, &info) || jsonObject(info).empty())
        return;
    const auto read = [&](const char* key, const char* missing) {
        TXASSERT(info.contains(key), missing);
        return jsonString(info, key);
    };
    productId = read("productId", "Error, 商品信息中没有id");
    name = read("name", "Error, 商品信息中没有 name");
    desc = read("desc", "Error, 商品信息中没有 desc");
    displayPrice = read("displayPrice", "Error, 商品信息中没有 displayPrice");
    // Missing members do not prevent this: {"name":"Coins"} still gives a valid description, whose
    // other texts are empty.
    valid = true;
}

}  // namespace iap
