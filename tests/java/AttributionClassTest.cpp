// Calls every method of the attribution's Java class from here, and every native method from Java. The bridge
// logs a method that is missing or has another signature, or that throws because it is not bound.

#include "engine/java/JavaCall.h"
#include "tests/java/JavaTest.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourcePlatformUtils.h"
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"

using adsource::AdSource;
using adsource::AdSourceData;
using adsource::AdSourcePlatformUtils;

namespace {

// The tests need few expectations of their own to prove that a method exists, because the log that
// the bridge writes during a test decides that at its end.
class AttributionClassTest : public JavaTest {
protected:
    void SetUp() override {
        JavaTest::SetUp();
        assets.write("app.txt", "version = 3");
        engine::java::callVoid("common/platform", "openStore", {device.writablePath()});
    }
    // This runs after the test body and TearDown() but before the members are destroyed, so the
    // log still holds what the bridge reported during the test.
    ~AttributionClassTest() override {
        EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("Java:")))
            << "A method is missing or throws.";
    }

    // Goes through Java even when the receiver is native code, so that the binding of the native
    // method is tried as well.
    static void report(const char* method, const std::vector<engine::java::Value>& arguments = {}) {
        engine::java::callVoid("com/facebook/appevents/b/AdSourceUtils", method, arguments);
    }

    FakeDevice device;
    TestAssets assets;
    MemorySettings settings;
    LogCapture log;
    SteppedEngine engine;
    AdSourceData* const data = AdSourceData::getInstance();
};

// No result is checked here. A call that finds no fitting Java method leaves a line with "Java:"
// in the log, and the destructor fails the test for it.
TEST_F(AttributionClassTest, TheJavaSideTakesEveryCall) {
    AdSourcePlatformUtils::callFacebookApi();
    AdSourcePlatformUtils::callGoogleReferrerApi();
    AdSourcePlatformUtils::requestGoogleReferrerBroadcast();
    AdSourcePlatformUtils::callFacebookContentProvider();
    AdSourcePlatformUtils::sendUserRetain();
    AdSourcePlatformUtils::requestServerDate();
}

TEST_F(AttributionClassTest, AnswersArriveInTheNextFrameAndInTheirOrder) {
    report("receiveGoogleReferrerApi", {"utm_source=first"});
    report("receiveGoogleReferrerBroadcast", {"utm_source=second"});
    report("receiveFacebookApi", {"orvgame://fb.com?pid=here"});
    report("receiveFacebookContentProvider", {"campaign", "there"});
    report("receiveAdjustAdSource", {"network", "from", "creative", 0.5});
    // The reports wait for the next frame, so the best source is still an empty one.
    EXPECT_EQ(data->getMaxPrioritySource(), AdSource());
    engine.step();
    // Both referrer reports fill the same source, so "second" shows that the later one was handled
    // last.
    EXPECT_EQ(data->getSource(adsource::FROM_GOOGLE_REFERRER).channel, "second");
    EXPECT_EQ(data->getSource(adsource::FROM_FACEBOOK_API).subChannelFrom, "here");
    EXPECT_EQ(data->getSource(adsource::FROM_ADJUST), (AdSource{.fromType = adsource::FROM_ADJUST,
                                                                .channel = "network",
                                                                .subChannelFrom = "from",
                                                                .subChannelCreative = "creative",
                                                                .price = 0.5}));
    // Adjust reported last, yet the content provider wins, so the order of arrival does not decide
    // here. The report held only "campaign" and "there"; the channel "facebook" is added on the
    // way.
    EXPECT_EQ(data->getMaxPrioritySource(), (AdSource{.fromType = adsource::FROM_FACEBOOK_CONTENT_PROVIDER,
                                                      .channel = "facebook",
                                                      .subChannelFrom = "there",
                                                      .campaignId = "campaign"}));
}

TEST_F(AttributionClassTest, TheAppTellsTheAdvertisingIdsAndStartsRequests) {
    std::string known;
    // Asked before the app has told any id in this test, so the callback has to wait for one.
    IDFATool::getInstance()->getIdfa([&](const std::string& id) { known = id; });
    report("nativeSetAdvertisingIds", {"service", "everybody"});
    // An empty pair must not wipe out the ids from the call before: "everybody" is still expected
    // below.
    report("nativeSetAdvertisingIds", {"", ""});
    report("nativeCallS2S");
    report("nativeSendLog");
    engine.step();
    EXPECT_EQ(IDFATool::getInstance()->getIDFAForUnity(), "everybody");
    EXPECT_EQ(known, "everybody") << "Whoever waits for it is told at once.";
    EXPECT_EQ(data->getSourceLogString(), "@@_@@callS2SApi_start");
}

}  // namespace
