#include "engine_ext/facades/OrvAd.h"
#include "engine_ext/facades/OrvAudio.h"
#include "tests/lumora/scripting/ScriptTest.h"
#include "tests/tools/FakeClock.h"

namespace lumora {
namespace {

using namespace std::chrono_literals;
using orvprotocol::OrvAd;
using orvprotocol::OrvAdImpl;
using orvprotocol::OrvAudio;
using orvprotocol::OrvAudioImpl;

/// Records what is asked of the app's ads and sounds.
class ServiceOperationsTest : public ScriptTest {
protected:
    // Shows nothing and keeps the callbacks of the latest request, so a test decides when an ad
    // closes or pays. A new request overwrites them.
    struct Ads : OrvAdImpl {
        bool hasVideo(const std::string& placement) override { return placement == ready; }
        void show(const std::string& placement, const Callback& onDone) override {
            shown = placement;
            onClosed = onDone;
        }
        void showVideo(const std::string& placement, const Callback& onDone,
                       const Callback& onDoneWithoutReward) override {
            shown = placement;
            onReward = onDone;
            onClosed = onDoneWithoutReward;
        }
        void cancelShowCallback() override { ++cancelled; }

        std::string ready;
        std::string shown;
        Callback onReward;
        Callback onClosed;
        int cancelled = 0;
    };
    // Overriding one playAudio would hide the other overloads of the base class, hence the using
    // declaration.
    struct Sounds : OrvAudioImpl {
        using OrvAudioImpl::playAudio;
        void playAudio(const std::string& bank, const std::string& event) override {
            played += bank + ":" + event + "\n";
        }
        std::string played;
    };

    ServiceOperationsTest() {
        OrvAd::getInstance()->setOrvAdImpl(ads);
        OrvAudio::getInstance()->setAudioImpl(sounds);
    }
    // The ad and audio services outlive the test, so they get plain implementations back. This
    // happens before the base class destroys its trees, so what those still ask for no longer
    // reaches the recorders.
    ~ServiceOperationsTest() override {
        OrvAd::getInstance()->setOrvAdImpl(std::make_shared<OrvAdImpl>());
        OrvAudio::getInstance()->setAudioImpl(std::make_shared<OrvAudioImpl>());
    }

    const std::shared_ptr<Ads> ads = std::make_shared<Ads>();
    const std::shared_ptr<Sounds> sounds = std::make_shared<Sounds>();
};

TEST_F(ServiceOperationsTest, PlaysSounds) {
    tree->storageTemporaryVariablesString("bank", "candy.bnk");
    tree->storageTemporaryVariablesString("event", "crunch");
    call("playWiseSound('b', 'bank', 'event')");
    EXPECT_EQ(sounds->played, "candy.bnk:crunch\n");
    EXPECT_EQ(takeErrors(), "");
    // The arguments are names of temporary variables, not the texts themselves. Both missing names
    // are reported, not just the first.
    call("playWiseSound('b', 'no bank', 'no event')");
    EXPECT_EQ(takeErrors(), " 1 字符串临时变量[no bank]没有被储存\n 1 字符串临时变量[no event]没有被储存\n");
}

TEST_F(ServiceOperationsTest, TellsWhetherAVideoIsReady) {
    EXPECT_EQ(call("rewardVideoIsLoad('lives')"), "false");
    ads->ready = "lives";
    EXPECT_EQ(call("rewardVideoIsLoad('lives')") + call("rewardVideoIsLoad('coins')"), "truefalse");
    // Asking whether a video is ready leaves no step in the trace.
    EXPECT_EQ(takeTrace(), "");
}

TEST_F(ServiceOperationsTest, TreeWaitsUntilAnAdHasClosed) {
    call("showInterstitialAds('b', 'level end')");
    EXPECT_EQ(ads->shown, "level end");
    EXPECT_EQ(call("getInterstitialAdsState('')"), "3");
    ads->onClosed();
    EXPECT_EQ(call("getInterstitialAdsState('')"), "1");
    EXPECT_EQ(ads->cancelled, 0);
    EXPECT_EQ(takeErrors(), "");
}

// A reward counts if it comes before the close or shortly after it. With the close at 0 s, the
// tree still waits at 1 s and a reward then pays; at 2 s the wait has failed.
TEST_F(ServiceOperationsTest, ScriptPaysOnlyForARewardBeforeOrSoonAfterTheClose) {
    FakeClock clock;
    const std::string outcome = "getCustomString('outcome')";
    const auto watch = [&] {
        call("setCustomDataVar('b', 'outcome', '')");
        // The selector passes on success; on failure it writes "no reward" and passes as well. The
        // condition then stops the tree unless the outcome is still empty, so "paid" is written
        // after a reward and not otherwise.
        run({"showRewardVideoAds('b', 'lives')",
             "<selector><action>getRewardVideoAdsState('lives')</action>"
             "<action>setCustomDataVar('b', 'outcome', 'no reward')</action></selector>",
             "<condition>getCustomString('outcome') == ''</condition>",
             "setCustomDataVar('b', 'outcome', 'paid')"});
        step(2);
        EXPECT_EQ(ads->shown, "lives");
        EXPECT_EQ(call(outcome), "");
    };
    watch();
    ads->onReward();
    ads->onClosed();
    step(2);
    EXPECT_EQ(call(outcome), "paid");

    watch();
    ads->onClosed();
    clock.advance(1s);
    step(2);
    EXPECT_EQ(call(outcome), "");
    ads->onReward();
    step(2);
    EXPECT_EQ(call(outcome), "paid");

    watch();
    ads->onClosed();
    clock.advance(2s);
    step(2);
    EXPECT_EQ(call(outcome), "no reward");
    EXPECT_EQ(ads->cancelled, 0);
    EXPECT_EQ(takeErrors(), "");
}

TEST_F(ServiceOperationsTest, VideoThatCannotBeShownIsAFailureAtOnce) {
    // Without an implementation no callback could ever come, so the state must be a failure
    // straight away.
    OrvAd::getInstance()->setOrvAdImpl(nullptr);
    call("showRewardVideoAds('b', 'lives')");
    EXPECT_EQ(call("getRewardVideoAdsState('')"), "2");
}

TEST_F(ServiceOperationsTest, AbandonedAdDoesNotEndTheNextWaiting) {
    call("showInterstitialAds('b', 'first')");
    // Copied now, because the second request overwrites the recorder's callback. Called late, it
    // must leave the second wait running.
    const OrvAdImpl::Callback closeFirst = ads->onClosed;
    call("showInterstitialAds('b', 'second')");
    EXPECT_EQ(ads->cancelled, 1);
    EXPECT_EQ(ads->shown, "second");
    closeFirst();
    EXPECT_EQ(call("getInterstitialAdsState('')"), "3");
    tree->stop();
    EXPECT_EQ(ads->cancelled, 2);

    call("showRewardVideoAds('b', 'third')");
    // The close came without a reward, so the tree is still waiting for a late one when it is
    // stopped. Even then nothing may be cancelled, and the count stays at 2.
    ads->onClosed();
    tree->stop();
    EXPECT_EQ(ads->cancelled, 2) << "it has closed, and another one may be open";
}

}  // namespace
}  // namespace lumora
