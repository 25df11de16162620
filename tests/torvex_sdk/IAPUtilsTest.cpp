/*
 * Checks the purchase code against a fake Java side: products are read from iap.json and handed to
 * the store as JSON, and the store's answers come back through the nativeCallback methods. A
 * purchase goes to the listener and, with its configured price, to the analytics calls that the
 * fake records. The tests compare these calls, the listener's notes and the log.
 */
#include "torvex_sdk/TorvexClass/java/IAPUtils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Writes down what it is notified of.
class Shop : public iap::IAPListener {
public:
    std::vector<std::string> heard;

private:
    void onProductInfoSyncFinished() override { heard.emplace_back("synced"); }
    void onPurchaseSuccess(const std::string& id) override { heard.push_back("bought " + id); }
    void onPurchaseFail(const std::string& id, int code, const std::string& message) override {
        heard.push_back(id + " failed: " + std::to_string(code) + " " + message);
    }
    void onRestorePurchasesFinished(const std::vector<std::string>& ids) override { note("restored", ids); }
    void onSyncPurchasedProducts(const std::vector<std::string>& ids) override { note("owned", ids); }

    // The ids follow the line, each after a space, so an empty id shows as two spaces and an empty
    // list as the line alone.
    void note(std::string line, const std::vector<std::string>& ids) {
        for (const std::string& id : ids)
            line += " " + id;
        heard.push_back(line);
    }
};

class IAPUtilsTest : public testing::Test {
protected:
    IAPUtilsTest() { assets.write("app.txt", "version = 3\n"); }
    // The instance outlives the fixture, so it must let go of shop before shop is destroyed.
    ~IAPUtilsTest() override { utils->setListener(nullptr); }

    /// Returns the prices that were reported for purchases of `id`.
    std::vector<float> pricesOf(const std::string& id) {
        // Earlier calls are dropped, so the result and later callsOf() counts cover this purchase
        // alone.
        java.forgetCalls();
        utils->nativeCallback_onPurchaseSuccess(id);
        std::vector<float> prices;
        for (const auto& call : java.callsOf("logIAPEventFacebook"))
            prices.push_back(static_cast<float>(std::get<double>(call.arguments[0])));
        return prices;
    }
    std::vector<FakeJavaSide::Call> configs() const { return java.callsOf("loadIAPConfig"); }

    LogCapture log;
    TestAssets assets;
    FakeJavaSide java;
    Shop shop;
    iap::IAPUtils* const utils = iap::IAPUtils::getInstance();
};

TEST_F(IAPUtilsTest, APurchaseIsReportedWithItsConfiguredPrice) {
    const std::string text = R"({"products": {"gems": {"type": "Consumable", "price": 0.99},
        "free": {"type": "NON_CONSUMABLE"}, "odd": {"type": "rented", "price": 5}}})";
    assets.write("iap.json", text);
    utils->loadIAPConfig();
    ASSERT_EQ(configs().size(), 1);
    EXPECT_THAT(configs()[0].arguments, ElementsAre(text));

    // A purchase without a listener is neither reported nor kept for later: "gems" is bought twice
    // in this test but heard once.
    EXPECT_THAT(pricesOf("gems"), IsEmpty()) << "Nobody listens.";
    utils->setListener(&shop);
    EXPECT_THAT(pricesOf("gems"), ElementsAre(0.99f));
    EXPECT_EQ(java.callsOf("logIAPEventFirebase").size(), 1);
    EXPECT_THAT(java.callsOf("sendAdjustAWEEvent"), IsEmpty()) << "There is no token.";
    // A missing price counts as 0, and a bad type does not cost "odd" its price. A product that is
    // not configured has no price to report, yet the listener hears of it.
    EXPECT_THAT(pricesOf("free"), ElementsAre(0));
    EXPECT_THAT(pricesOf("odd"), ElementsAre(5));
    EXPECT_THAT(pricesOf("unknown"), IsEmpty());
    EXPECT_THAT(shop.heard, ElementsAre("bought gems", "bought free", "bought odd", "bought unknown"));

    const std::string lines = log.text();
    EXPECT_THAT(lines, HasSubstr("\"type\" of \"odd\""));
    EXPECT_THAT(lines, HasSubstr("\"free\" has no \"price\""));
    EXPECT_THAT(lines, HasSubstr("\"unknown\" was sold"));
    EXPECT_THAT(lines, testing::Not(HasSubstr("gems")));
}

TEST_F(IAPUtilsTest, ADamagedFileIsNamedInTheLog) {
    // The comma after the product makes the JSON invalid.
    assets.write("iap.json", R"({"products": {"gems": {"type": "consumable", "price": 1},}})");
    utils->loadIAPConfig();
    EXPECT_THAT(configs(), IsEmpty());
    EXPECT_THAT(log.text(), HasSubstr("iap.json"));

    // Valid JSON, but under the key "product", so it is refused with another message.
    assets.write("iap.json", R"({"product": {"gems": {"type": "consumable", "price": 1}}})");
    utils->loadIAPConfig();
    EXPECT_THAT(configs(), IsEmpty());
    EXPECT_THAT(log.text(), HasSubstr("no \"products\""));
}

TEST_F(IAPUtilsTest, AdjustHearsOfPurchasesIfItHasAToken) {
    // This replaces the file from the constructor, which has no token.
    assets.write("app.txt", "version = 3\n[adjust]\nadjust_iap_event_token = abc\n");
    assets.write("iap.json", R"({"products": {"gems": {"type": "consumable", "price": 0.5}}})");
    utils->loadIAPConfig();
    utils->setListener(&shop);
    EXPECT_THAT(pricesOf("gems"), ElementsAre(0.5f));
    const auto events = java.callsOf("sendAdjustAWEEvent");
    ASSERT_EQ(events.size(), 1);
    EXPECT_THAT(events[0].arguments, ElementsAre(std::string("abc"), 0.5f));
}

TEST_F(IAPUtilsTest, OnlyAFileWithProductsGoesToTheStore) {
    // An empty file, a list, a broken object and an object without products are all turned away,
    // whereas an empty "products" below is enough.
    for (const char* text : {"", "[]", "{", R"({"shop": 1})"}) {
        assets.write("iap.json", text);
        utils->loadIAPConfig();
        EXPECT_THAT(configs(), IsEmpty()) << text;
    }
    assets.write("iap.json", R"({"products": {}})");
    utils->loadIAPConfig();
    EXPECT_EQ(configs().size(), 1);
}

TEST_F(IAPUtilsTest, TheGameMayNameItsProductsOnce) {
    assets.write("iap.json", R"({"shop": 1, "products": {"old": {"type": "consumable"}}})");
    const std::map<std::string, iap::IAPProductConfig> products{
        {"gems", {"gems", iap::IAPProductType::Consumable, 1}},
        {"album", {"album", iap::IAPProductType::NonConsumable, 2}}};
    // The given products replace "old" from the file while "shop" is kept. The second, empty call
    // changes nothing, so there is one configuration and "album" still costs 2.
    utils->initWithProductIds(products);
    utils->initWithProductIds({});
    ASSERT_EQ(configs().size(), 1);
    // Prices stay out of the text for the store, and the keys come sorted.
    EXPECT_THAT(configs()[0].arguments,
                ElementsAre(std::string(R"({"products":{"album":{"type":"Non_Consumable"},)"
                                        R"("gems":{"type":"Consumable"}},"shop":1})")));
    utils->setListener(&shop);
    EXPECT_THAT(pricesOf("album"), ElementsAre(2));
}

TEST_F(IAPUtilsTest, TheListenerHearsTheStoresAnswers) {
    utils->setListener(&shop);
    utils->nativeCallback_onProductInfoSyncFinished();
    utils->nativeCallback_onPurchaseFail("gems", 7, "cancelled");
    // The 5 is no text and becomes an empty id. "{}" still ends the restore with no ids, but the
    // unreadable "[" brings no notification.
    utils->nativeCallback_onRestorePurchasesFinished(R"(["a", 5, "b"])");
    utils->nativeCallback_onRestorePurchasesFinished("{}");
    utils->nativeCallback_onSyncPurchasedProducts(R"(["c"])");
    utils->nativeCallback_onSyncPurchasedProducts("[");
    EXPECT_THAT(shop.heard,
                ElementsAre("synced", "gems failed: 7 cancelled", "restored a  b", "restored", "owned c"));
}

TEST_F(IAPUtilsTest, ReadsTheStoresDescriptionOfAProduct) {
    java.answer("getProductInfoJsonString",
                std::string(R"({"productId": "p", "name": "n", "desc": "d", "displayPrice": "$1"})"));
    const iap::IAPProductInfo info = utils->getProductInfo("p");
    EXPECT_TRUE(info.valid);
    EXPECT_EQ(info.productId + info.name + info.desc + info.displayPrice, "pnd$1");
    for (const char* text : {"", "{}", "null", "[1]", "{"})
        EXPECT_FALSE(iap::IAPProductInfo(text).valid) << text;
    // A name that is no text is read as empty without making the product invalid.
    const iap::IAPProductInfo partial(R"({"name": 5, "desc": "d"})");
    EXPECT_TRUE(partial.valid);
    EXPECT_EQ(partial.name + partial.desc, "d");
}

}  // namespace
