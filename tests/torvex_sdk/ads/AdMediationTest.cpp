/*
 * Plays hours of a game with random actions against a Java side that misbehaves, and checks that
 * the game still gets its answers. A seeded Dice makes the decisions; act() calls the facade,
 * whose requests reach ErraticAdLayer, and this queues reports that come back to the ad units and
 * bidders when time advances. Attempt objects tie both ends together by recording what was
 * reported for a show and how often the game was told. After the wild phase the networks behave,
 * and the test expects ads to be shown normally again.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <functional>
#include <list>
#include <map>
#include <random>
#include <set>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdReports.h"

using namespace std::chrono_literals;

namespace ad {
namespace {

using Duration = std::chrono::milliseconds;

/// Makes all random decisions of a run, so that a seed repeats it.
class Dice {
public:
    explicit Dice(unsigned seed) : generator_(seed) {}

    // Both ends are included, so upTo(11) has twelve results.
    int upTo(int highest) { return std::uniform_int_distribution(0, highest)(generator_); }
    // Draws from 0 to number - 1, so `number` must be at least 1; oneIn(4) is true for one of the
    // four values.
    bool oneIn(int number) { return upTo(number - 1) == 0; }
    // Counts in milliseconds as an int, which is enough for about 24 days.
    Duration upTo(Duration longest) { return Duration(upTo(static_cast<int>(longest.count()))); }

private:
    // Each draw moves the generator on. One draw more or less anywhere changes everything that
    // follows for the same seed.
    std::mt19937 generator_;
};

/// One attempt of the game to show a full-screen ad.
struct Attempt {
    // What the Java side has reported.
    bool isRewarded = false;
    bool isClosed = false;
    // How often the game was told.
    int rewards = 0;
    // Must become 1 for an interstitial even if no ad appeared. For a video it stays 0 if there
    // was none to show.
    int ends = 0;
};

/// A Java side whose networks answer late, twice, never, in any order, and about ads that nobody knows.
class ErraticAdLayer : public FakeJavaSide {
public:
    explicit ErraticAdLayer(Dice* dice) : dice_(*dice) {
        answerAdKey("preload", &ErraticAdLayer::load);
        answerAdKey("bidQueryPrice", &ErraticAdLayer::bid);
        answerAdKey("show", &ErraticAdLayer::show);
    }

    /// Makes the reports that are due.
    void advance(Duration time) {
        now_ += time;
        while (!reports_.empty() && reports_.begin()->first <= now_)
            reports_.extract(reports_.begin()).mapped()();
    }

    /// Returns whether an ad covers the game.
    bool isCovered() const { return now_ < coveredUntil_; }

    // Affects only what is queued from now on. Reports that are already waiting still arrive,
    // however odd they are.
    bool isErratic = true;
    Attempt* attempt = nullptr;  ///< the latest one
    int banners = 0;             ///< how many were shown
    std::string shown;           ///< the unit of the latest full-screen ad

private:
    using Report = std::function<void()>;

    void answerAdKey(const std::string& method, void (ErraticAdLayer::*answer)(const std::string&)) {
        // The Java method itself returns nothing useful; results come later as reports.
        answerBy(method, [this, answer](const Arguments& arguments) {
            (this->*answer)(std::get<std::string>(arguments[0]));
            return Value();
        });
    }

    // Keeps the key and not the unit, so the unit is looked up only when the report is made. A key
    // that belongs to no unit can be used too.
    static Report reportOf(const std::string& key, void (AdAdapter::*callback)()) {
        return [key, callback] { reportToAdUnit(key, std::mem_fn(callback)); };
    }

    /// Makes a report after `delay` or, if the network is erratic, whenever and as often as it likes.
    void later(Duration delay, Duration longestExtraDelay, const Report& report) {
        if (!isErratic) {
            reports_.emplace(now_ + delay, report);
            return;
        }
        // One report in eight is lost, and one in eight of the others comes twice. The extra delay
        // is at most 3 seconds in three of four cases and up to the longest in the fourth, which
        // lets reports overtake each other.
        for (int times = dice_.oneIn(8) ? 0 : dice_.oneIn(8) ? 2 : 1; times > 0; times--)
            reports_.emplace(now_ + delay + dice_.upTo(dice_.oneIn(4) ? longestExtraDelay : 3000ms), report);
        if (dice_.oneIn(20))
            reports_.emplace(now_ + delay, reportOf("nobody", &AdAdapter::sdkCallbackOnAdLoaded));
    }

    void load(const std::string& key) {
        later(0s, 10s, reportOf(key, &AdAdapter::sdkCallbackOnAdStartLoading));
        if (isErratic && dice_.oneIn(5))
            later(0s, 60s, reportOf(key, &AdAdapter::sdkCallbackOnSdkAdContinue));
        if (isErratic && dice_.oneIn(3)) {
            later(1s, 300s, [key] {
                reportToAdUnit(key, [](AdAdapter* unit) { unit->sdkCallbackOnAdLoadError(false, ""); });
            });
            return;
        }
        // The ad is there from the request on and not from its report, so a unit can show it even
        // if reports about it were late or lost. A second load before a show adds nothing.
        loaded_.insert(key);
        later(1s, 300s, reportOf(key, &AdAdapter::sdkCallbackOnAdLoaded));
        if (isErratic && dice_.oneIn(20))
            later(0s, 300s, reportOf(key, &AdAdapter::sdkCallbackChangeLoadedState2Failed));
    }

    void bid(const std::string& key) {
        // Erratic prices run from -2 to 8. Only 8 is above 7 and becomes an error, so negative
        // prices and 0 are reported as if they were real ones.
        const auto price = static_cast<float>(isErratic ? dice_.upTo(10) - 2 : 5);
        later(1s, 200s, [key, price] {
            reportToBidder(key, [price](AdBidder* bidder) {
                price > 7 ? bidder->nativeCallbackOnPriceError() : bidder->nativeCallbackOnPriceReady(price);
            });
        });
    }

    void show(const std::string& key) {
        // There is no report for a show that fails.
        if (loaded_.erase(key) == 0)
            return;
        later(0s, 5s, reportOf(key, &AdAdapter::sdkCallbackOnAdShow));
        const AdShowType type = AdAdapterFactory::getInstance()->getAdapter(key)->getAdShowType();
        // A banner neither covers the game nor gets closed, so it is only counted.
        if (type == AdShowType::banner) {
            banners++;
            return;
        }
        shown = key;
        // An ad lasts between 5 and 45 seconds, even when the networks behave.
        const Duration end = 5s + dice_.upTo(40s);
        coveredUntil_ = now_ + end;
        if (dice_.oneIn(4))
            later(end / 2, 5s, reportOf(key, &AdAdapter::sdkCallbackOnAdClicked));
        // Three of four videos give a reward, due one second before the end. Extra delays can
        // still bring it after the closing. The capture copies the pointer as it is now, so the
        // report belongs to this attempt even if another has begun since.
        if (type == AdShowType::video && !dice_.oneIn(4))
            later(end - 1s, 5s, [key, attempt = attempt] {
                // Set before the unit is told, because the reward callback of the game checks it.
                attempt->isRewarded = true;
                reportToAdUnit(key, std::mem_fn(&AdAdapter::sdkCallbackOnAdVideoAdRewardGot));
            });
        later(end, 5s, [key, attempt = attempt] {
            attempt->isClosed = true;
            reportToAdUnit(key, std::mem_fn(&AdAdapter::sdkCallbackOnAdClosed));
        });
    }

    Dice& dice_;
    Duration now_{0};
    Duration coveredUntil_{0};
    // Reports that are due at the same time run in the order in which they were added.
    std::multimap<Duration, Report> reports_;  ///< by the time when they are due
    std::set<std::string> loaded_;             ///< the units that have an ad
};

/// Somebody plays for hours, and sees ads of many networks. The seed also chooses the type of preloader.
class AdMediationTest : public testing::TestWithParam<unsigned> {
protected:
    AdMediationTest() {
        // The remainder of the seed picks the type, so seeds 0 and 3 both play with "serial".
        const char* const types[] = {"serial", "parallel", "parallel_and_auction_by_admob"};
        assets.write("app.txt", "version = 3\n");
        assets.write("ad.json", fmt::format(R"({{"version": "10.0.0", "package": "com.brisvale.test", "ad": {{
            "platform_ids": [], "global": {{"showGap": 20, "bci": 30, "preload_type": "{}"}},
            "banners": {}, "interstitials": {}, "videos": {}}}}})",
                                            types[GetParam() % 3], section("banner", "banner"),
                                            section("inter", "page"), section("video", "page")));
        // The same page that section() sets up for interstitials and videos, so an ad shown on
        // return comes from the configured interstitials.
        facade.setOnResumePage("page");
        facade.passGDPRCheck();
    }

    /// Returns the configuration of a show type. The keys of its units begin with `name`.
    static std::string section(const std::string& name, const std::string& page) {
        // Units 1 to 5 belong to pools and 6 to 9 to bidders, and the end of the test relies on
        // this to tell them apart. Doubled braces are how fmt writes single ones.
        return fmt::format(R"({{
            "pools": {{"admob": {{"preload_strategy": "Static", "ad_unit_list": ["{0} 1", "{0} 2", "{0} 3"]}},
                       "fyber": {{"preload_strategy": "Binary", "ad_unit_list": ["{0} 4", "{0} 5"]}}}},
            "bidders": {{"pangle": {{"{0} 6": 0}}, "inmobi": {{"{0} 7": 0}}, "admob": {{"{0} 8": 0}},
                         "facebook": {{"{0} 9": 0}}}},
            "pages": {{"{1}": {{"ctrl": {{}},
                                "pools": ["admob", "fyber", "pangle", "inmobi", "facebook"]}}}}}})",
                           name, page);
    }

    void play(Duration time) {
        constexpr Duration frame = 250ms;
        for (; time > 0s; time -= frame) {
            // Time passes even while the game is stopped, since the reports that end an ad depend
            // on it. The engine and the countdown to the next action stand still meanwhile.
            pass(frame);
            // An ad that covers the game also stops it.
            if (java.isCovered() != isStopped)
                isStopped ? comeBack() : leave();
            if (isStopped)
                continue;
            // The step of 0.25 seconds must match `frame`, or the engine and the clock would drift
            // apart.
            engine.step(1, 0.25F);
            untilAction -= frame;
            if (untilAction <= 0s) {
                untilAction = 5s + dice.upTo(120s);
                act();
            }
        }
    }

    void pass(Duration time) {
        // The clock moves first, so code that runs in a report already sees the new time.
        engine.clock().advance(time);
        java.advance(time);
    }

    // Stands for a pause caused by an ad, which is announced with pauseBySDK() before onPause().
    // act() leaves this call out when the player goes away.
    void leave() {
        isStopped = true;
        AdConditionGameResume::shared()->pauseBySDK();
        facade.onPause();
    }
    void comeBack() {
        isStopped = false;
        facade.onResume();
    }

    void act() {
        // Of twelve results four show an interstitial, three a video and two bring server bids. A
        // new level, a change of the network and leaving the game have one each.
        switch (dice.upTo(11)) {
            case 0:
                facade.onLevelStart();
                break;
            case 1:
                java.answer("isNetworkAvailable", !java.isErratic || !dice.oneIn(3));
                break;
            case 2:
                // An ad that the facade shows on return needs an attempt for its reports, and no
                // call of the game creates one.
                java.attempt = &onReturn;
                facade.onPause();
                // The player is away for up to 40 minutes. Reports arrive during this time, but
                // the engine is not stepped.
                pass(dice.upTo(40min));
                facade.onResume();
                break;
            case 3:
            case 4:
                bidOnServer();
                break;
            case 5:
            case 6:
            case 7:
                showVideo();
                break;
            default:
                showInterstitial();
        }
    }

    void showInterstitial() {
        Attempt* const attempt = java.attempt = &interstitials.emplace_back();
        // The callback is expected once, whether an ad was shown or not, so a second call fails at
        // once.
        facade.getInterstitialUtils()->show(
            "page", [attempt](const InterstitialShowResult&) { EXPECT_EQ(++attempt->ends, 1); });
    }

    void showVideo() {
        Attempt* const attempt = java.attempt = &videos.emplace_back();
        const auto onReward = [attempt] {
            EXPECT_EQ(++attempt->rewards, 1);
            // A reward may reach the game only after the Java side has reported one for the same
            // attempt.
            EXPECT_TRUE(attempt->isRewarded);
        };
        const auto onClose = [attempt] { EXPECT_EQ(++attempt->ends, 1); };
        if (facade.getVideoUtils()->hasVideo("page"))
            facade.getVideoUtils()->showVideo("page", onReward, onClose);
    }

    void bidOnServer() {
        // The first entry names an unknown unit and has no price. It also lets each later entry
        // begin with a comma.
        std::string results = R"({"placement_id": "nobody"})";
        for (const char* unit : {"banner 8", "banner 9", "inter 8", "inter 9", "video 8", "video 9"})
            if (dice.oneIn(2))
                results += fmt::format(R"(, {{"placement_id": "{}", "bid_price": {}, "price_ratio": 1}})",
                                       unit, dice.upTo(10));
        AdServerBidPreloader::getInstance()->readReply(R"({"results": [)" + results + "]}", 1);
    }

    // Declared before `java`, which keeps a reference to it.
    Dice dice{GetParam()};
    LogCapture log;
    MemorySettings settings;
    ErraticAdLayer java{&dice};
    TestAssets assets;
    SteppedEngine engine;
    AdUtils& facade = *AdUtils::shared();

    // A list keeps its elements in place as it grows. Callbacks and queued reports hold pointers
    // to them, which a vector would make invalid.
    std::list<Attempt> interstitials;
    std::list<Attempt> videos;
    Attempt onReturn;  ///< stands for all interstitials that the facade shows to those who return
    bool isStopped = false;
    // Starts at zero, so the first frame in which the game runs already brings an action.
    Duration untilAction{0};
};

TEST_P(AdMediationTest, SurvivesWhateverTheJavaSideDoes) {
    play(3h);
    // Reports from the wild phase are still waiting, the latest due 301 seconds after its request.
    // The 30 minutes that follow are enough for them to arrive and for new ads to load.
    java.isErratic = false;
    java.answer("isNetworkAvailable", true);
    play(30min);
    // An ad that is still open has not been closed yet, and its attempt would have no end to
    // count.
    while (java.isCovered())
        play(1s);
    for (const Attempt& interstitial : interstitials)
        EXPECT_EQ(interstitial.ends, 1) << "The game may wait for each.";

    // Loading goes on. Whoever asks in vain, because an ad has become too old, finds another one soon. The
    // ads of bidders, whose units have the numbers from 6, are shown first.
    facade.onLevelStart();
    // Longer than the 8 minutes played below, so no random action interferes with the shows.
    untilAction = 1h;
    java.banners = 0;
    // Tries twice, 2 minutes apart, and returns the unit shown last. `shown` is cleared first, so
    // an ad from earlier cannot pass for a new one.
    const auto lastShown = [this](const std::function<void()>& show) {
        java.shown.clear();
        for (int i = 0; i < 2; i++) {
            show();
            play(2min);
        }
        return java.shown;
    };
    // Compares texts: "inter 6" to "inter 9" are greater than "inter 5", while a pool's unit or
    // the empty text for no ad at all is not.
    EXPECT_GT(lastShown([this] { showInterstitial(); }), "inter 5");
    EXPECT_GT(lastShown([this] { showVideo(); }), "video 5");
    EXPECT_TRUE(interstitials.back().isClosed);
    EXPECT_TRUE(videos.back().isClosed);
    // Counts only the banners of these last minutes, and two or more show that they keep being
    // renewed.
    EXPECT_GE(java.banners, 2);
}

// The upper end is excluded, so seeds 0 to 5 play each of the three types of preloader twice.
INSTANTIATE_TEST_SUITE_P(Seeds, AdMediationTest, testing::Range(0U, 6U));

}  // namespace
}  // namespace ad
