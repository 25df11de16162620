// Calls every method of the SDK's Java classes from here, and every native method from Java. The bridge logs
// a method that is missing or has another signature, or that throws because it is not bound.

#include <array>
#include <cstdlib>

#include <nlohmann/json.hpp>

#include "engine/app/Director.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/java/JavaCall.h"
#include "engine/java/JniBridge.h"
#include "tests/java/JavaTest.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/java/IAPUtils.h"
#include "torvex_sdk/TorvexClass/java/OrvGoogleRemoteConfig.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace java = engine::java;

// Declared here so that a test can call it directly with an argument that Java's own signature
// would refuse. The name has C linkage, so the linker does not compare parameters: the list must
// match the definition by hand.
extern "C" JNIEXPORT void JNICALL Java_common_CallNative_nativeSaveSnapshotResult(JNIEnv*, jclass, jboolean,
                                                                                  jstring, jlong, jboolean,
                                                                                  jbyteArray, jstring, jlong,
                                                                                  jlong, jlong);

namespace {

constexpr const char* natives = "common/CallNative";
constexpr const char* store = "com/orv/iap/IAPJniHelper";

// Joins the Java side with a store in the device's own folder, so that values kept by one test can
// be read back from a known place. Callbacks write to a shared list, which tests compare as a
// whole: an answer that is missing, doubled or out of order shows at once.
class SdkClassesTest : public JavaTest {
protected:
    void SetUp() override {
        JavaTest::SetUp();
        restart(device.writablePath());
    }
    // Checked in the destructor, when the test has made its last call and the log member is still
    // alive.
    ~SdkClassesTest() override {
        EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("Java:")))
            << "A method is missing or throws.";
    }

    /// Starts the Java side again with the values that are stored in that folder.
    static void restart(const std::string& folder) {
        java::callVoid("common/platform", "openStore", {folder});
    }

    // Comes first among the members, so it is destroyed last and its folder outlasts the others.
    FakeDevice device;
    LogCapture log;
    SteppedEngine engine;
    std::vector<std::string> heard;
};

// Where the desktop's Java side has a fixed answer, it is compared. For calls without a result,
// the test relies on the log check in the destructor, so a new method on the platform class needs
// a line here to be covered.
TEST_F(SdkClassesTest, ThePlatformAnswersEveryCall) {
    using Platform = TorvexPlatform;
    Platform* const platform = Platform::getInstance();

    EXPECT_EQ(Platform::getAndroidAPIVersion(), 30);
    EXPECT_EQ(Platform::getAndroidVersion(), "11");
    EXPECT_EQ(Platform::getDeviceResolution(), "1080x1920");
    EXPECT_EQ(Platform::getDeviceName(), "desktop");
    EXPECT_EQ(Platform::getPackageName(), "com.brisvale.desktop");
    EXPECT_EQ(Platform::getAppVersion(), 1);
    EXPECT_EQ(Platform::getCountryCode(), Platform::getDeviceCountryCode());
    EXPECT_TRUE(Platform::isNetworkAvailable());
    EXPECT_TRUE(Platform::isInstalledApp("com.brisvale.desktop"));
    EXPECT_EQ(Platform::getScreenOrientation(), "portrait");
    // Joined into one text, which is empty only if all three answers are.
    EXPECT_EQ(Platform::getUserChannel() + Platform::getUserSubChannel() + Platform::getSubChannel(), "");
    // The length of a UUID as text: 32 hexadecimal digits and 4 hyphens.
    EXPECT_EQ(Platform::getLocalSharedDeviceId().size(), 36);
    EXPECT_EQ(Platform::getTotalMemory(), 4096);
    EXPECT_EQ(Platform::getAvailableMemory(), 2048);
    EXPECT_EQ(Platform::getGoogleS2SAgent() + Platform::getHttpUserAgent(), "");
    // Depends on the machine that runs the test, so only the range of time zones is checked, which
    // reaches up to 14 hours.
    EXPECT_LE(std::abs(Platform::getLocalTimeZoneHour()), 14);
    // Only a lower bound, since the install time differs from machine to machine.
    EXPECT_GT(Platform::getInstallTime(), 1'700'000'000);
    EXPECT_FALSE(Platform::is3rdAppMusicPlaying());

    // The callback is not run here. It stays with the platform through the calls that follow,
    // until Java reports a button at the end of the test.
    platform->showDialog("title", "text", {"yes", "no"}, [&](int i) { heard.push_back(std::to_string(i)); });
    Platform::showUpdateGameDialog("p", true);
    Platform::forceUpdateGame("p");
    Platform::showMarket("p");
    Platform::showMarketForTorvex("p");
    Platform::showSelfMarket();
    Platform::showEvaluate();
    Platform::sendMail("a", "b", "c");
    Platform::showGDPRPrivacySettings();
    EXPECT_FALSE(Platform::isPrivacySettingsButtonEnabled());
    Platform::setLoadingFinished();
    Platform::setGameLaunchFinished();
    Platform::setMultipleTouchEnabled(true);
    Platform::setCanShowAdXall();
    Platform::setReturnUserGroup(1);
    Platform::setLogMode(false);
    Platform::restartApplication(0);

    EXPECT_EQ(Platform::getGoogleRemoteConfigString("k"), "");
    EXPECT_FALSE(Platform::getGoogleRemoteConfigBool("k"));
    EXPECT_EQ(Platform::getGoogleRemoteConfigLong("k"), 0);
    EXPECT_EQ(Platform::getGoogleRemoteConfigDouble("k"), 0);

    Platform::SendGoogleAnalyticsEventLog("event", "{}");
    Platform::SetGoogleAnalyticsUserID("id");
    Platform::sendFirebaseOnAdShowEvent("admob", "banner", "level_end", 0.5f);
    Platform::sendFacebookIAAEvent(0.5f);
    Platform::UserDay0Mins20();
    Platform::UserDay0Mins40();
    Platform::UserDay0Mins60();
    Platform::UserDay1Mins120();
    Platform::UserEvery10Mins();
    Platform::UserDay1Login();
    Platform::UserAdWorthGet0005();
    Platform::UserAdWorthChanged(0.5f);
    Platform::UserAdWorthEventAllIn1(1, 0.5f);
    Platform::UserAdWorthLogCustomerEvent("a", "b");
    Platform::UserAdWorthTest11111();
    Platform::UserAdWorthTest22222();
    Platform::UserAdWorthTest33333();
    Platform::UserAdWorthTest44444();
    Platform::UserAdWorthTest55555();
    Platform::UserLogCustomerEvent("event", {{"a", 1}});
    // The two calls go to different overloads: this one takes a number before the parameters and
    // has to reach Java with empty parameters too.
    Platform::UserLogCustomerEvent("event", 0.5f, {});
    Platform::initTiktokSDK("a", "b");
    Platform::sendTiktokEvent("event", 0.5f);
    Platform::sendAdjustPriceEvent("token", 0.5f);
    Platform::logIAPEventFacebook(0.99, "gems");
    Platform::logIAPEventFirebase(0.99);

    Platform::showSavedGameUI();
    // The requests carry no callback, although Java may answer them at once, so an answer that
    // nobody waits for has to be accepted.
    platform->saveSnapshot(false, "a", "b", 1, "data", 2, 3, nullptr);
    platform->saveSnapshot(true, "a", "b", 1, "data", 2, 3, nullptr);
    platform->loadSnapshot("name", nullptr);
    platform->checkGameServiceLoginStatus(nullptr);
    platform->tryGameServiceLogin(nullptr);
    Platform::convertOldKVData();
    EXPECT_EQ(Platform::getUserDefaultFilePath(), "");
    EXPECT_FALSE(Platform::prepareReloadUserDefault());
    Platform::wroteToUserDefaultFileSuccess();
    Platform::wroteToUserDefaultFileFailed();

    // The answer is heard without a step of the engine, unlike that of the login. The number
    // reaches the callback unchanged.
    java::callVoid(natives, "nativeDialogCallBack", {1});
    EXPECT_THAT(heard, ElementsAre("1"));
}

TEST_F(SdkClassesTest, TheKeyValueStoreSurvivesARestart) {
    // The second store needs an existing folder, and it has to be empty, so that the defaults are
    // what is read there.
    device.makeFolder("other");
    TorvexPlatform::setIntForKey("int", -7);
    TorvexPlatform::setLongForKey("long", -8);
    // An equals sign, a line break and letters beyond ASCII would all upset a store that wrote
    // plain lines of text without escaping them.
    TorvexPlatform::setStringForKey("text", "süß = \n关卡");
    TorvexPlatform::setBoolForKey("flag", true);
    restart(device.path("other/"));
    // With the other folder open, the stored -7 must be out of reach, so the default 5 is
    // returned. Without this step the values read later could simply have stayed in memory.
    EXPECT_EQ(TorvexPlatform::getIntForKey("int", 5), 5);
    EXPECT_EQ(TorvexPlatform::getLongForKey("long"), 0);
    EXPECT_EQ(TorvexPlatform::getStringForKey("text"), "");
    EXPECT_FALSE(TorvexPlatform::getBoolForKey("flag"));
    restart(device.writablePath());
    EXPECT_EQ(TorvexPlatform::getIntForKey("int", 5), -7);
    EXPECT_EQ(TorvexPlatform::getLongForKey("long"), -8);
    // The key exists, so the stored -8 has to win over the default 5.
    EXPECT_EQ(TorvexPlatform::getLongForKey("long", 5), -8);
    EXPECT_EQ(TorvexPlatform::getStringForKey("text"), "süß = \n关卡");
    EXPECT_TRUE(TorvexPlatform::getBoolForKey("flag"));
}

TEST_F(SdkClassesTest, AnswersReachTheirRequests) {
    TorvexPlatform* const platform = TorvexPlatform::getInstance();
    TorvexSDK::SaveSnapshotResult saved;
    TorvexSDK::LoadSnapshotResult loaded;
    // Registers fresh callbacks without letting the requests reach Java, so that the test can send
    // the answers itself.
    const auto request = [&] {
        // The desktop's Java side would answer at once, and not with these values.
        java::Bridge* const bridge = java::bridge();
        // Without a bridge the requests only leave their callbacks behind. It has to be installed
        // again before the lambda ends, since the answers below are sent through Java.
        java::installBridge(nullptr);
        platform->saveSnapshot(false, "", "", 0, "", 0, 0, [&](const auto& result) { saved = result; });
        platform->loadSnapshot("", [&](const auto& result) { loaded = result; });
        platform->tryGameServiceLogin([&](const auto& result) { heard.push_back(result.text); });
        java::installBridge(bridge);
    };
    // 2^40 does not fit into 32 bits. Cut to an int, big + 1 would become 1, so a long that is
    // narrowed on the way is noticed.
    constexpr int64_t big = int64_t{1} << 40;
    // The zero would end a C string, and 255 cannot occur in UTF-8. Data that was handled as text
    // would not come back the same.
    const java::Bytes bytes{0, 255};
    const std::string data(bytes.begin(), bytes.end());

    request();
    // The numbers and texts all differ, so two arguments that change places fail the test. The
    // result is there when the call returns: no step is needed.
    java::callVoid(natives, "nativeSaveSnapshotResult",
                   {true, "a", big + 1, true, bytes, "b", big + 2, big + 3, big + 4});
    EXPECT_TRUE(saved.success && saved.flag);
    EXPECT_EQ(saved.text1 + saved.text2, "ab");
    EXPECT_EQ(saved.data, data);
    EXPECT_THAT((std::array{saved.number1, saved.number2, saved.number3, saved.number4}),
                ElementsAre(big + 1, big + 2, big + 3, big + 4));

    java::callVoid(natives, "nativeLoadSnapshotResult", {true, "a", "b", "c", big + 1, big + 2, bytes});
    EXPECT_TRUE(loaded.success);
    EXPECT_EQ(loaded.text1 + loaded.text2 + loaded.text3, "abc");
    EXPECT_EQ(loaded.data, data);
    EXPECT_THAT((std::array{loaded.number1, loaded.number2}), ElementsAre(big + 1, big + 2));

    java::callVoid(natives, "nativeGameServiceLoginStatus", {true, "player"});
    EXPECT_THAT(heard, IsEmpty()) << "The login is answered on the main thread.";
    engine.step();
    EXPECT_THAT(heard, ElementsAre("player"));

    // Java declares a byte array, but nothing makes an app keep to that.
    JNIEnv* const env = JavaMachine::environment();
    // The first round passes null for the array, the second a Java string in its place.
    for (const bool isNull : {true, false}) {
        // Each answer needs its own waiting callback, so the requests are made again for both
        // rounds.
        request();
        const jstring noBytes = isNull ? nullptr : java::toJavaString(env, "text");
        // Called directly, as Java would not compile a string for a byte array. The two JNI types
        // are siblings in C++, which is why the cast goes by way of jobject.
        Java_common_CallNative_nativeSaveSnapshotResult(
            env, nullptr, JNI_TRUE, nullptr, 0, JNI_FALSE,
            static_cast<jbyteArray>(static_cast<jobject>(noBytes)), nullptr, 0, 0, 0);
        // Null counts as a snapshot without data and leaves success as it was sent. An object of
        // another type turns it into a failure, even though JNI_TRUE was passed.
        EXPECT_EQ(saved.success, isNull);
        // The result still held "ab" and the bytes from before, so empty fields also prove that
        // the callback ran again.
        EXPECT_EQ(saved.text1 + saved.data, "");
    }
}

TEST_F(SdkClassesTest, NoticesReachTheMainThread) {
    engine::Trackable owner;
    // The listener gets the text as a pointer to a std::string in the event, so the type asked for
    // here must be the one that was sent.
    engine::Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        "mail", &owner,
        [&](engine::EventCustom* event) { heard.push_back(*event->getUserData<std::string>()); });
    java::callVoid(natives, "nativeSendMessage2Cpp", {"mail", "süß"});
    orvgoogle::OrvGoogleRemoteConfig::getInstance()->registeFetchCallBack(
        [&] { heard.emplace_back("fetched"); });
    java::callVoid(natives, "nativeRemoteConfigFetchComplete");
    EXPECT_THAT(heard, IsEmpty());
    engine.step();
    // One step delivers both notices, in the order in which Java sent them.
    EXPECT_THAT(heard, ElementsAre("süß", "fetched"));
}

TEST_F(SdkClassesTest, TheHouseAdsLearnTheDeviceId) {
    // The default is true, so the false has to come from the native method and not from a failed
    // call.
    EXPECT_FALSE(java::callBool(natives, "nativeIsHasTorvexInterstitialAd", {"0"}, true));
    java::callVoid(natives, "nativeTorvexInterstitialAdCallback", {"The game has not started yet."});
    const auto isKnown = [] { return java::callBool(natives, "nativeIsTorvexHasDeviceId"); };
    EXPECT_FALSE(isKnown());
    TorvexPlatform::requestDeviceId();
    // The id does not arrive with the request, so the engine is stepped until Java sees it.
    // Running out of steps returns false and fails the test.
    EXPECT_TRUE(engine.stepUntil(isKnown));
}

TEST_F(SdkClassesTest, TheStoreHelperTakesRequestsAndAnswers) {
    // Turns each notice into a short text, so that the order and the arguments of all of them can
    // be compared in one list.
    class Shop : public iap::IAPListener {
    public:
        explicit Shop(std::vector<std::string>* heard) : heard_(*heard) {}

    private:
        void onProductInfoSyncFinished() override { heard_.emplace_back("synced"); }
        void onPurchaseSuccess(const std::string& id) override { heard_.push_back(id); }
        void onPurchaseFail(const std::string& id, int code, const std::string& message) override {
            // The parts are joined without a separator: "gems", 7 and "!" give "gems7!".
            heard_.push_back(id + std::to_string(code) + message);
        }
        void onRestorePurchasesFinished(const std::vector<std::string>& ids) override {
            heard_.push_back("restored " + std::to_string(ids.size()));
        }
        void onSyncPurchasedProducts(const std::vector<std::string>& ids) override {
            heard_.push_back(ids.at(0));
        }

        std::vector<std::string>& heard_;
    } shop(&heard);

    iap::IAPUtils* const utils = iap::IAPUtils::getInstance();
    utils->setListener(&shop);
    utils->initWithProductIds({});
    utils->setLogMode(true);
    // No products were registered, so a lookup gives an invalid entry.
    EXPECT_FALSE(utils->getProductInfo("gems").valid);
    // The desktop has no store and refuses with code 0, which is heard as "gems0no store". The
    // restore below likewise ends with an empty list, "restored 0".
    utils->purchase("gems");
    utils->restorePurchases();
    java::callVoid(store, "nativeOnProductInfoSyncFinished");
    java::callVoid(store, "nativeOnProductPurchaseSuccess", {"gems"});
    java::callVoid(store, "nativeOnProductPurchaseFail", {"gems", 7, "!"});
    // Java sends lists as JSON text. The entries are numbers here, not texts, and still count as
    // two.
    java::callVoid(store, "nativeOnRestorePurchasesFinished", {"[1, 2]"});
    java::callVoid(store, "nativeSyncPurchasedProducts", {"[\"album\"]"});
    EXPECT_THAT(
        heard, ElementsAre("gems0no store", "restored 0", "synced", "gems", "gems7!", "restored 2", "album"));
    // The helper is a singleton and outlives the shop, which is a local variable. Without this it
    // would keep a pointer to a destroyed listener.
    utils->setListener(nullptr);
}

}  // namespace
