/*
 * Drives the banner of a started ad system through simulated time and checks which show and hide
 * calls reach the Java side. A test sets what a fake unit does (fills, shows), lets time pass and
 * reads the calls as short strings. Reading empties the record, so an expectation covers just the
 * span since the last read or forgetCalls(). In these strings "show" comes with a fresh ad at a
 * refresh, while "showBanner" brings a hidden view back.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsBanner.h"

#include <gmock/gmock.h>

#include "tests/torvex_sdk/ads/StartedAdsTest.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"

using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

/// A banner is on the screen, and two more are loaded.
class AdUtilsBannerTest : public StartedAdsTest {
protected:
    /// Returns what the Java side was told about banners since the last time, such as "hideBanner banner".
    std::vector<std::string> takeBannerCalls() {
        // The filter goes by method alone, so a "show" for an interstitial or a video would be
        // listed as well. forgetCalls() then drops the whole record, including calls that were not
        // listed.
        std::vector<std::string> found;
        for (const auto& call : ads.calls())
            if (call.method == "show" || call.method == "showBanner" || call.method == "hideBanner")
                found.push_back(call.method + " " + std::get<std::string>(call.arguments[0]));
        ads.forgetCalls();
        return found;
    }

    AdUtilsBanner* const banners = AdUtils::shared()->getBannerAdUtils();
};

TEST_F(AdUtilsBannerTest, ANewBannerReplacesTheOldOne) {
    ads.networks["banner"].fills = false;
    pass(30s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner")) << "The same unit had another.";
    // This unit already holds a loaded ad, so it can still be shown once after it stops filling.
    // As it is a different unit, the old one is hidden first.
    ads.networks["banner 2"].fills = false;
    pass(30s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner", "show banner 2"));
    pass(30s);
    EXPECT_THAT(takeBannerCalls(), IsEmpty()) << "There is no other, so the last one stays.";
    ads.networks["banner"].fills = true;
    pass(60s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner 2", "show banner"));
}

// It was once chosen again and again, until it would have been too old.
TEST_F(AdUtilsBannerTest, ABannerThatDoesNotOpenGivesWayToAnother) {
    ads.networks["banner"].shows = false;
    pass(30s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner"));
    pass(30s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner", "show banner 2"));
}

TEST_F(AdUtilsBannerTest, ABannerIsVisibleWhileItIsWantedAndNothingCoversTheGame) {
    banners->_setHide();
    banners->visibleHide();
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner", "hideBanner banner"));
    // Two switches must agree: _setShow() undoes _setHide(), but visibleHide() still holds, so no
    // refresh shows a banner in the next 60 s.
    banners->_setShow();
    EXPECT_FALSE(banners->isBannerVisible());
    pass(60s);
    EXPECT_THAT(takeBannerCalls(), IsEmpty());

    OrvAdLayerController& houseAds = *OrvAdLayerController::getInstance();
    houseAds.showInterstitial();
    // The banner is wanted now, but the house ad covers the game, so the result is a hide and no
    // show.
    banners->visibleShow();
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner"));
    houseAds.closeInterstitial();
    EXPECT_THAT(takeBannerCalls(), ElementsAre("showBanner banner"));
    EXPECT_TRUE(banners->isBannerVisible());
    pass(30s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner"));
}

// It once stayed on the screen, where it was replaced from time to time.
TEST_F(AdUtilsBannerTest, WhileAdsAreOffThereIsNoBanner) {
    ads.networks["banner"].shows = false;
    pass(30s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner"));
    AdUtils::shared()->disableAdSystem(false);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner"));
    // The opening was still pending when ads went off. Its late report needs a second hide, and
    // pass(1s) gives it the frames in which it is handled.
    FakeAdLayer::report("banner", &AdAdapter::sdkCallbackOnAdShow);
    pass(1s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner")) << "It has opened late.";
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdClosed);
    pass(60s);
    AdUtils::shared()->onLevelStart();
    EXPECT_THAT(takeBannerCalls(), IsEmpty());

    AdUtils::shared()->enableAdSystem(false);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("showBanner banner"));
    pass(30s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner"));
}

TEST_F(AdUtilsBannerTest, ABannerStaysHiddenBelowAHouseAd) {
    OrvAdLayerController& houseAds = *OrvAdLayerController::getInstance();
    AdUtils::shared()->getHouseAd().onAsked();
    houseAds.showInterstitial();
    ads.forgetCalls();
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    AdUtils::shared()->disableAdSystem(false);
    // Together, the video's end, switching off and switching on send one hide and no show, because
    // the house ad is still open.
    AdUtils::shared()->enableAdSystem(false);
    EXPECT_FALSE(banners->isBannerVisible());
    houseAds.closeInterstitial();
    EXPECT_TRUE(banners->isBannerVisible());
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner", "showBanner banner"));
}

TEST_F(AdUtilsBannerTest, AnotherBannerCanTakeThePlaceOfAPausedOne) {
    banners->_pauseBanner();
    ads.networks["banner"].fills = false;
    pass(60s);
    EXPECT_THAT(takeBannerCalls(),
                ElementsAre("hideBanner banner", "show banner", "hideBanner banner", "show banner 2"));
    // Refreshes went on during the pause and ended with the other unit. Resuming hides that one
    // and brings the paused view back with showBanner, not with a new ad.
    banners->_resumeBanner();
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner 2", "showBanner banner"));

    banners->_pauseBanner();
    banners->visibleHide();
    ads.forgetCalls();
    banners->_resumeBanner();
    EXPECT_THAT(takeBannerCalls(), ElementsAre("hideBanner banner")) << "No banner is wanted.";
    banners->visibleShow();
    EXPECT_THAT(takeBannerCalls(), ElementsAre("showBanner banner"));
}

TEST_F(AdUtilsBannerTest, TheTimeOfABannerCanBeChangedUntilTheNext) {
    banners->setScheduleAutoRefresh(5);
    pass(10s);
    EXPECT_THAT(takeBannerCalls(), IsEmpty()) << "The time was set already.";
    banners->resetScheduleAutoRefresh(5);
    // The reset works at once but for one banner: the next comes within 6 s, the one after it
    // between 28 and 31 s later.
    pass(6s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner"));
    pass(28s);
    EXPECT_THAT(takeBannerCalls(), IsEmpty());
    pass(3s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner"));
}

class HiddenBannerTest : public AdUtilsBannerTest {
protected:
    HiddenBannerTest() { banners->visibleHide(); }
};

TEST_F(HiddenBannerTest, TheFirstBannerMayComeLate) {
    banners->visibleShow();
    // visibleShow() alone sends nothing here. The first banner comes after 34 to 36 s, the second
    // 28 to 30 s later, so the first wait differs from the usual period.
    pass(34s);
    EXPECT_THAT(takeBannerCalls(), IsEmpty());
    pass(2s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner")) << "50 seconds after the start.";
    pass(28s);
    EXPECT_THAT(takeBannerCalls(), IsEmpty());
    pass(2s);
    EXPECT_THAT(takeBannerCalls(), ElementsAre("show banner"));
}

}  // namespace
}  // namespace ad
