/*
 * Drives one ad unit through loading, showing and closing, with a fake ad layer and an engine that
 * the test steps by hand. The unit from the factory reports to the listener, which turns the calls
 * into short texts. The test lets time pass and then compares these texts in order. The ad layer
 * supplies the player's click and close.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/tools/FakeAdLayer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

/// Notes what a unit tells.
class Listener : public AdPreloadListener,
                 public AdIntersitialShowListener,
                 public AdVideoShowListener,
                 public AdBannerShowListener {
public:
    // Hands over the notes and leaves the list empty, so the next call shows just what came in
    // between.
    std::vector<std::string> take() { return std::exchange(heard_, {}); }

    /// Runs when a load has ended, after it was noted.
    std::function<void(AdAdapter*)> onLoadEnd;

private:
    // The overrides can be private, since a call through a listener interface is checked against
    // that interface's access.
    void onLoadSuccess(AdAdapter* unit) override { endLoad("loaded", unit); }
    void onLoadFail(AdAdapter* unit) override { endLoad("failed", unit); }
    void onLoadTimeout(AdAdapter* unit) override { endLoad("timed out", unit); }
    void onExpired(AdAdapter*) override { heard_.emplace_back("expired"); }
    void onIntersitialAdShown(AdAdapter*) override { heard_.emplace_back("shown"); }
    void onIntersitialAdShowFailed(const std::string& message) override { heard_.push_back(message); }
    void onIntersitialAdClosed(AdAdapter*) override { heard_.emplace_back("closed"); }
    void onIntersitialAdClicked(AdAdapter*) override { heard_.emplace_back("clicked"); }
    void onVideoAdShown(AdAdapter*) override { heard_.emplace_back("video shown"); }
    void onVideoAdRewardGot(AdAdapter*) override { heard_.emplace_back("reward"); }
    void onVideoAdClosed(AdAdapter*) override { heard_.emplace_back("video closed"); }
    void onVideoAdClicked(AdAdapter*) override { heard_.emplace_back("video clicked"); }
    void onBannerAdShown(AdAdapter*) override { heard_.emplace_back("banner shown"); }

    void endLoad(const std::string& end, AdAdapter* unit) {
        heard_.push_back(end);
        // onLoadEnd is optional, and calling an empty std::function would throw.
        if (onLoadEnd)
            onLoadEnd(unit);
    }

    std::vector<std::string> heard_;
};

class AdUnitTest : public testing::Test {
protected:
    static AdAdapter* unit(AdShowType type, const std::string& platform = "unity") {
        return AdAdapterFactory::getInstance()->getOrCreateAdapter(type, "unit", platform);
    }

    void pass(std::chrono::seconds time) {
        // The clock jumps before the engine steps, so what the steps run already sees the later
        // time; pass(2s) advances 2 s and calls step(2, 1).
        engine.clock().advance(time);
        engine.step(static_cast<int>(time.count()), 1);
    }

    Listener listener;
    MemorySettings settings;
    FakeAdLayer ads;
    SteppedEngine engine;
};

TEST_F(AdUnitTest, AnInterstitialIsLoadedShownAndClosed) {
    AdAdapter* const ad = unit(AdShowType::interstitial);
    ad->preload(&listener);
    EXPECT_FALSE(ad->isReady());
    pass(2s);
    EXPECT_THAT(listener.take(), ElementsAre("loaded"));
    EXPECT_TRUE(ad->isReady());

    ad->show(&listener);
    pass(1s);
    ads.click();
    ads.close();
    pass(1s);
    EXPECT_THAT(listener.take(), ElementsAre("shown", "clicked", "closed"));
    // Showing uses up the load, so the unit is no longer ready after closing.
    EXPECT_FALSE(ad->isReady());
}

}  // namespace
}  // namespace ad
