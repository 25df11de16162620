/*
 * Stands between the game, the store helper of the Java side and one listener. Requests go out
 * through IAPPlatform, and answers come back on Java threads through the nativeCallback_ methods,
 * which pass them to the listener. The configured products are shared between these threads under
 * `_mutex`, and supply the price when a sale is reported. They must therefore be loaded before a
 * purchase succeeds, or the listener hears of the sale but it is not counted.
 */
#include "torvex_sdk/TorvexClass/java/IAPUtils.h"

#include <strings.h>

#include <iterator>
#include <optional>
#include <utility>

#include "engine/app/MainThread.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/java/IAPPlatform.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"

namespace iap {
namespace {

/// What a type is called in "iap.json", and by the store helper of the Java side.
struct TypeNames {
    // Compared without regard to case.
    const char* configured;
    // Sent to the Java side by initWithProductIds(), in exactly this spelling.
    const char* store;
};
/// In the order of IAPProductType.
constexpr TypeNames typeNames[] = {{"consumable", "Consumable"}, {"non_consumable", "Non_Consumable"}};

// The index in the table becomes the enum value, so both orders must match: "NON_CONSUMABLE" is
// found at index 1, which is NonConsumable.
std::optional<IAPProductType> findType(const std::string& configured) {
    for (size_t i = 0; i < std::size(typeNames); i++) {
        if (strcasecmp(configured.c_str(), typeNames[i].configured) == 0)
            return static_cast<IAPProductType>(i);
    }
    return std::nullopt;
}

constexpr const char* configFile = "iap.json";

/// Reads a product. A mistake in it is logged, and the rest counts all the same.
IAPProductConfig readProduct(const std::string& id, const Json& product) {
    const std::optional<IAPProductType> type = findType(jsonString(product, "type"));
    if (!type)
        torvex::logErrorOnce("{}: The \"type\" of \"{}\" is neither \"consumable\" nor \"non_consumable\".",
                             configFile, id);
    if (!jsonAt(product, "price").is_number())
        torvex::logErrorOnce("{}: \"{}\" has no \"price\", so its sales count as 0.", configFile, id);
    // An unknown type falls back to Consumable, so the product stays in the list and its sales are
    // still found.
    return {id, type.value_or(IAPProductType::Consumable), static_cast<float>(jsonDouble(product, "price"))};
}

/// Reads an array of product ids. Returns nullopt if the text is not JSON.
std::optional<std::vector<std::string>> readIds(const std::string& text) {
    // "[]" gives an empty list and not nullopt, so the listener still learns that the store has
    // answered.
    Json elements;
    if (!parseJsonText(text, &elements))
        return std::nullopt;
    std::vector<std::string> ids;
    for (const Json& element : jsonArray(elements))
        ids.push_back(jsonString(element));
    return ids;
}

}  // namespace

IAPUtils* IAPUtils::getInstance() {
    // Is created once, even if several threads come here first, and is never deleted, so a late
    // callback from Java still finds it.
    static auto* const instance = new IAPUtils();
    return instance;
}

void IAPUtils::setListener(IAPListener* listener) {
    // The callbacks copy this pointer before they test and use it. One that is already running may
    // thus still call the former listener, which has to live on until then.
    _listener = listener;
}

void IAPUtils::loadIAPConfig() {
    Json members;
    std::string text;
    if (!readSettingsFile(configFile, &members, &text))
        return;
    if (!members.contains("products")) {
        torvex::logErrorOnce("{}: There are no \"products\", so no sale counts.", configFile);
        // The Java side does not get the configuration in this case either.
        return;
    }
    {
        // The lock covers only the map and is released before the call into Java. Ids that are
        // already there are overwritten, and others stay.
        const std::lock_guard lock(_mutex);
        for (const auto& [id, product] : jsonObject(members, "products"))
            _products[id] = readProduct(id, product);
    }
    IAPPlatform::loadIAPConfig(text);
}

void IAPUtils::initWithProductIds(const std::map<std::string, IAPProductConfig>& products) {
    {
        const std::lock_guard lock(_mutex);
        // Only the first call has an effect. Later ones change neither the products nor what the
        // Java side has.
        if (std::exchange(_isInitialized, true))
            return;
        // Replaces the whole map, including what loadIAPConfig() has read.
        _products = products;
    }
    // Only the type of each product is sent, for example {"coins":{"type":"Consumable"}}. The
    // prices stay here for counting sales.
    Json types = Json::object();
    for (const auto& [id, product] : products)
        types[id]["type"] = typeNames[static_cast<size_t>(product.type)].store;

    // The other members of the file are kept, and just "products" is replaced by the list of the
    // caller.
    Json members = Json::object();
    readSettingsFile(configFile, &members);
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
    // Without a listener the sale is not counted either.
    if (!listener)
        return;
    // Comes before the lookup, so the listener is told of a sale even if the product is not
    // configured.
    listener->onPurchaseSuccess(productId);

    float price = 0;
    {
        // The price is copied under the lock, which is released before the reports below call
        // other code.
        const std::lock_guard lock(_mutex);
        const auto product = _products.find(productId);
        if (product == _products.end()) {
            torvex::logErrorOnce("{}: \"{}\" was sold, but is no product there, so the sale does not count.",
                                 configFile, productId);
            return;
        }
        price = product->second.price;
    }
    TorvexPlatform::logIAPEventFacebook(price, productId);
    TorvexPlatform::logIAPEventFirebase(price);
    const std::string token = TorvexAppConfig::getInstance()->getAdjustIAPEventToken();
    // Without a token only this event is left out, and the other reports are still made.
    if (!token.empty())
        TorvexPlatform::sendAdjustPriceEvent(token, price);
    // What the player is worth is kept by the main thread.
    engine::performOnMainThread(
        [price] { ad::event::AdWorthEventDataUtils::getInstance()->addUserOldTotalIAPPrice(price); });
}

void IAPUtils::nativeCallback_onPurchaseFail(const std::string& productId, int code,
                                             const std::string& message) {
    if (IAPListener* const listener = _listener)
        listener->onPurchaseFail(productId, code, message);
}

void IAPUtils::nativeCallback_onRestorePurchasesFinished(const std::string& json) {
    IAPListener* const listener = _listener;
    const auto ids = readIds(json);
    // A text that is not JSON is dropped without a call, so the listener cannot take it for an
    // empty list.
    if (listener && ids)
        listener->onRestorePurchasesFinished(*ids);
}

// Parses like the callback for restored purchases, and tells the listener under the same
// conditions.
void IAPUtils::nativeCallback_onSyncPurchasedProducts(const std::string& json) {
    IAPListener* const listener = _listener;
    const auto ids = readIds(json);
    if (listener && ids)
        listener->onSyncPurchasedProducts(*ids);
}

}  // namespace iap
