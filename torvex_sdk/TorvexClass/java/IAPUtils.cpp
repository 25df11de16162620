#include "torvex_sdk/TorvexClass/java/IAPUtils.h"

#include <strings.h>

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/files/FileUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/java/IAPPlatform.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace iap {
namespace {

/// What a type is called in "iap.json", and by the store helper of the Java side.
struct TypeNames {
    IAPProductType type;
    const char* configured;
    const char* store;
};
constexpr TypeNames typeNames[] = {
    {IAPProductType::Consumable, "consumable", "Consumable"},
    {IAPProductType::NonConsumable, "non_consumable", "Non_Consumable"},
};

const char* storeName(IAPProductType type) {
    return std::ranges::find(typeNames, type, &TypeNames::type)->store;
}

/// Reads the file's text and its members. A file that is missing or not JSON has neither.
std::string readConfig(Json* members) {
    const std::string text = engine::FileUtils::getInstance()->getStringFromFile("iap.json");
    return parseJsonText(text, members) ? text : std::string();
}

/// Returns false if the product has no valid type.
bool readProduct(const std::string& id, const Json& product, IAPProductConfig* config) {
    TXASSERT(!jsonAt(product, "type").is_null(), "商品配置中未找到type字段");
    TXASSERT(!jsonAt(product, "price").is_null(), "商品配置中未找到price字段");
    const std::string type = jsonString(product, "type");
    const auto* const names =
        std::find_if(std::begin(typeNames), std::end(typeNames),
                     [&](const auto& known) { return strcasecmp(type.c_str(), known.configured) == 0; });
    TXASSERT(names != std::end(typeNames), "商品配置中type字段不合法");
    if (names == std::end(typeNames))
        return false;
    *config = {id, names->type, static_cast<float>(jsonDouble(product, "price"))};
    return true;
}

/// Reads an array of product ids. Returns false if the text is not JSON.
bool readIds(const std::string& text, std::vector<std::string>* ids) {
    Json elements;
    if (!parseJsonText(text, &elements))
        return false;
    for (const Json& element : jsonArray(elements))
        ids->push_back(jsonString(element));
    return true;
}

}  // namespace

IAPUtils* IAPUtils::getInstance() {
    static auto* const instance = new IAPUtils();
    return instance;
}

void IAPUtils::setListener(IAPListener* listener) {
    _listener = listener;
}

void IAPUtils::loadIAPConfig() {
    Json members;
    const std::string text = readConfig(&members);
    if (!jsonObject(members).contains("products"))
        return;
    {
        const std::lock_guard lock(_mutex);
        for (const auto& [id, product] : jsonObject(members, "products")) {
            IAPProductConfig config;
            if (readProduct(id, product, &config))
                _products[id] = config;
        }
    }
    IAPPlatform::loadIAPConfig(text);
}

void IAPUtils::initWithProductIds(const std::map<std::string, IAPProductConfig>& products) {
    {
        const std::lock_guard lock(_mutex);
        if (std::exchange(_isInitialized, true))
            return;
        _products = products;
    }
    Json types = Json::object();
    for (const auto& [id, product] : products)
        types[id]["type"] = storeName(product.type);

    Json members;
    readConfig(&members);
    if (!members.is_object())
        members = Json::object();
    members["products"] = std::move(types);
    IAPPlatform::loadIAPConfig(compactJsonText(members));
}

void IAPUtils::purchase(const std::string& productId) {
    ad::AdConditionGameResume::shared()->pauseBySDK();
    IAPPlatform::purchase(productId);
}

void IAPUtils::restorePurchases() {
    IAPPlatform::restorePurchases();
}

IAPProductInfo IAPUtils::getProductInfo(const std::string& productId) {
    return IAPPlatform::getProductInfo(productId);
}

void IAPUtils::setLogMode(bool on) {
    IAPPlatform::setLogMode(on);
}

void IAPUtils::nativeCallback_onProductInfoSyncFinished() {
    if (IAPListener* const listener = _listener)
        listener->onProductInfoSyncFinished();
}

void IAPUtils::nativeCallback_onPurchaseSuccess(const std::string& productId) {
    IAPListener* const listener = _listener;
    if (!listener)
        return;
    listener->onPurchaseSuccess(productId);

    float price = 0;
    {
        const std::lock_guard lock(_mutex);
        const auto product = _products.find(productId);
        if (product == _products.end())
            return;
        price = product->second.price;
    }
    TorvexPlatform::logIAPEventFacebook(price, productId);
    TorvexPlatform::logIAPEventFirebase(price);
    const std::string token = TorvexAppConfig::getInstance()->getAdjustIAPEventToken();
    if (!token.empty())
        TorvexPlatform::sendAdjustPriceEvent(token, price);
    ad::event::AdWorthEventDataUtils::getInstance()->addUserOldTotalIAPPrice(price);
}

void IAPUtils::nativeCallback_onPurchaseFail(const std::string& productId, int code,
                                             const std::string& message) {
    if (IAPListener* const listener = _listener)
        listener->onPurchaseFail(productId, code, message);
}

void IAPUtils::nativeCallback_onRestorePurchasesFinished(const std::string& json) {
    IAPListener* const listener = _listener;
    std::vector<std::string> ids;
    if (listener && readIds(json, &ids))
        listener->onRestorePurchasesFinished(ids);
}

void IAPUtils::nativeCallback_onSyncPurchasedProducts(const std::string& json) {
    IAPListener* const listener = _listener;
    std::vector<std::string> ids;
    if (listener && readIds(json, &ids))
        listener->onSyncPurchasedProducts(ids);
}

}  // namespace iap
