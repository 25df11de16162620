/*
 * Plays six runs of one app, from its first start to 73 hours later, and checks that no ad,
 * purchase or session is lost or reported twice. Each run is a forked process that builds an
 * AppRun, plays a short script with the network on or off, and ends in kill(). What one run leaves
 * to the next lies in the folder of the shared FakeDevice, such as the Java side's store and the
 * text file "sent". The parent process only waits for its children and finally adds up the lines
 * of "sent".
 */
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <functional>
#include <mutex>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "engine/settings/SettingsStore.h"
#include "engine_ext/Hooks.h"
#include "kvstore/Store.h"
#include "tests/tools/FakeAdLayer.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"
#include "torvex_sdk/TorvexClass/game/TorvexDelegate.h"
#include "torvex_sdk/TorvexClass/java/IAPUtils.h"

using namespace std::chrono_literals;

namespace {

engine::SettingsStore* settings() {
    return engine::SettingsStore::getInstance();
}

/// A Java side whose key-value store outlasts the process, as that of a phone does.
class LastingJavaSide : public FakeAdLayer {
public:
    explicit LastingJavaSide(const std::string& folder) : store_(kv::Store::open("java", folder)) {
        // All four setters share one handler, which goes by the type of the value and not by the
        // name of the setter.
        for (const char* setter : {"setIntForKey", "setStringForKey", "setBoolForKey", "setLongForKey"})
            answerBy(setter, [this](const Arguments& arguments) { return set(arguments); });
        answerBy("getIntForKey", [this](const Arguments& arguments) {
            return Value(store_->getInt32(key(arguments), fallback<int32_t>(arguments)));
        });
        // Reads 32 bits, because set() stores whole numbers as int32_t only. The type of the
        // answer depends on the call: int64_t if there is just a key, int32_t if a default came
        // with it.
        answerBy("getLongForKey", [this](const Arguments& arguments) {
            const int32_t number = store_->getInt32(key(arguments), fallback<int32_t>(arguments));
            return arguments.size() == 1 ? Value(int64_t{number}) : Value(number);
        });
        answerBy("getStringForKey", [this](const Arguments& arguments) {
            return Value(store_->getString(key(arguments), fallback<std::string>(arguments)));
        });
        answerBy("getBoolForKey", [this](const Arguments& arguments) {
            return Value(store_->getBool(key(arguments), fallback<bool>(arguments)));
        });
    }

private:
    static const std::string& key(const Arguments& arguments) { return std::get<std::string>(arguments[0]); }
    template <typename T>
    static T fallback(const Arguments& arguments) {
        // A default of another type than T makes std::get throw, so a getter that is called with
        // the wrong type does not go unnoticed.
        return arguments.size() > 1 ? std::get<T>(arguments[1]) : T();
    }
    // Expects a key and a value. A value that is neither int32_t nor a string has to be a bool, or
    // std::get throws.
    Value set(const Arguments& arguments) {
        if (const auto* const number = std::get_if<int32_t>(&arguments[1]))
            store_->setInt32(key(arguments), *number);
        else if (const auto* const text = std::get_if<std::string>(&arguments[1]))
            store_->setString(key(arguments), *text);
        else
            store_->setBool(key(arguments), std::get<bool>(arguments[1]));
        return {};
    }

    kv::Store* const store_;
};

/// One run of the app. It finds what earlier runs have stored, and writes down what it sends.
class AppRun : private TorvexDelegate {
public:
    /// Starts the app `time` after its first run.
    AppRun(const FakeDevice& device, std::chrono::seconds time, bool hasNetwork) : device_(device) {
        server_.answerBy([this](const HttpServer::Request& request) { return answer(request); });
        setNetwork(hasNetwork);
        // The server belongs to this run alone, so the configuration with its address is written
        // anew, and before init() starts the SDK.
        std::string config = "version = 3\n[gs2s]\ngoogleS2SToken = t\ngoogleS2SLinkId = l\n[server]\n";
        for (const char* const name : {"tracking", "google_ads", "unity_ads", "time_service"})
            config += name + (" = " + server_.url()) + "\n";
        device_.write("package/app.txt", config);

        installEngineHooks();
        // The fake clock begins at the same moment in each process, so the whole time since the
        // first run is added, and before the SDK starts.
        engine_.clock().advance(time);
        settings()->setStringForKey("adsource_idfa", "a-1");
        settings()->setStringForKey("adsource_idfa_real", "a-1");
        iap::IAPUtils::getInstance()->setListener(&shop_);
        TorvexSdk::getInstance()->init(this, 1, 1);
        ad::AdUtils::shared()->passGDPRCheck();
    }

    /// Ends the process without any notice, as Android does. The process fails if a check has failed.
    [[noreturn]] void kill() {
        // Whatever Unity Ads has accepted, without the app having heard of it, would rightly be sent again.
        setNetwork(false);
        // With the network off, answer() returns before it touches acceptedTimes_ or sent_, so
        // from here on both are read without the lock. The wait ends when no accepted time is left
        // in the logs of unsent events.
        waitUntil([this] {
            const std::string unsent = unsentSessions() + unsentRevenue();
            return std::none_of(acceptedTimes_.begin(), acceptedTimes_.end(), [&](const std::string& time) {
                return unsent.find(time) != std::string::npos;
            });
        });
        // These events go to Java instead of the server, and the list of calls ends with this
        // process, so they are added to the record now.
        for (const auto& call : java_.callsOf("EventUserAdWorthEventAllIn1"))
            note("facebook", std::to_string(std::get<float>(call.arguments[1])));
        for (const auto& call : java_.callsOf("SendGoogleAnalyticsEventLog"))
            if (std::get<std::string>(call.arguments[0]) == "new_day")
                note("new_day");
        // Appends to what earlier runs have written, as write() gets the old text and the new.
        device_.write("sent", device_.read("sent") + sent_);
        // _Exit runs no destructors and no exit handlers, so nothing gets a last chance to be
        // stored. The exit code is the only way for a failed check to reach the parent.
        std::_Exit(testing::Test::HasFailure() ? EXIT_FAILURE : EXIT_SUCCESS);
    }

    // Changes both views of the network: what Java tells the app, and whether the server answers.
    // Once this has returned with false, no further event is accepted, since answer() checks the
    // flag under the same lock.
    void setNetwork(bool hasNetwork) {
        java_.answer("isNetworkAvailable", hasNetwork);
        const std::lock_guard lock(mutex_);
        hasNetwork_ = hasNetwork;
    }

    // Goes second by second with an engine step after each, so that timers fall due one after
    // another instead of all in a single jump.
    void pass(std::chrono::seconds time) {
        for (; time > 0s; time -= 1s) {
            engine_.clock().advance(1s);
            engine_.step(1, 1);
        }
    }

    /// Waits for an answer from a server.
    void waitUntil(const std::function<bool()>& isDone) { EXPECT_TRUE(engine_.stepUntil(isDone)); }
    // "unityads" is the first entry of the data that answer() gives to the attribution request. A
    // later run must find it in what is stored, as the test expects just one such request.
    void waitForAttribution() {
        waitUntil([] { return adsource::AdSourceUtils::getInstance()->getCurrentChannel() == "unityads"; });
    }
    void waitForGoogle() {
        waitUntil([this] {
            // The network may still be on here, so the server can be writing to sent_ at the same
            // time.
            const std::lock_guard lock(mutex_);
            return sent_.find("google") != std::string::npos;
        });
    }
    /// Returns to the game and waits until Unity Ads has received everything.
    void waitForUnity() {
        TorvexSdk::getInstance()->enterBackground();
        TorvexSdk::getInstance()->enterForeground();
        pass(300s);
        // The two logs look different when nothing is left: that of the sessions is an empty
        // string, that of the revenue an empty JSON list.
        waitUntil([] { return unsentSessions().empty() && unsentRevenue() == "[]"; });
    }

    // Shows one interstitial from start to end. "inter" is the only unit in ad.json, so no other
    // ad can be open. The assertion leaves only this method when it fails; the script goes on, and
    // kill() reports the failure.
    void showAd() {
        pass(30s);
        ad::AdUtils::shared()->getInterstitialUtils()->show(
            "page",
            [](const ad::InterstitialShowResult& result) { EXPECT_TRUE(result.success) << result.message; });
        pass(1s);
        ASSERT_EQ(java_.openAd, "inter");
        java_.close();
        // Lets the app handle the closing before the script goes on.
        engine_.step();
    }
    // Reports a purchase as the native side would, without a shop. "gems" has the price 1 in
    // iap.json.
    void buyGems() {
        iap::IAPUtils::getInstance()->nativeCallback_onPurchaseSuccess("gems");
        engine_.step();
    }

private:
    static std::string unsentSessions() {
        return settings()->getStringForKey("UnityEventsSaveKey_SessionTsLog");
    }
    static std::string unsentRevenue() {
        return settings()->getStringForKey("UnityEventsSaveKey_AdRevenueTsLog");
    }

    /// Writes down that an event was sent. Unity Ads knows its events by their times.
    void note(const std::string& kind, const std::string& value = "1", const std::string& time = "-") {
        // sent() splits these lines at white space, so none of the three parts may be empty or
        // contain a space.
        sent_ += kind + " " + value + " " + time + "\n";
    }

    HttpServer::Answer answer(const HttpServer::Request& request) {
        // The lock is held for the whole answer, so a change of the network falls either before or
        // after a request, never between the check of the flag and the note.
        const std::lock_guard lock(mutex_);
        if (!hasNetwork_)
            return {.status = 503};
        if (request.path == "/api/ip")
            return {.body = R"({"client_ip": "1.2.3.4", "unixtime": 1700000000})"};
        if (request.path == "/pagead/conversion/app/1.0") {
            note("google");
            return {.body = R"({"ad_events": [], "errors": [], "attributed": false})"};
        }
        if (request.path == "/v1/events") {
            const std::string kind = parameter(request, "event");
            acceptedTimes_.push_back(parameter(request, "ts"));
            // A session has no worth, so it is noted with 1 to fill the column.
            note(kind, kind == "session" ? "1" : parameter(request, "value"), acceptedTimes_.back());
            return {};
        }
        if (request.query.starts_with("act=114")) {
            note("attribution");
            return {.body = R"({"status": 1, "data": ["unityads", "", "", "US", "0", "c", "u", "g", "1"]})"};
        }
        return {.status = 404};
    }
    // The parameter must be there and must not be the first, because the search includes the "&"
    // before it. For "ts" in "a=1&ts=5&b=2", the "&" is at 3, the value starts at 3 + 2 + 2 = 7
    // and ends before the "&" at 8, which gives "5". The last parameter reaches to the end of the
    // query.
    static std::string parameter(const HttpServer::Request& request, const std::string& name) {
        const size_t start = request.query.find("&" + name + "=") + name.size() + 2;
        return request.query.substr(start, request.query.find('&', start) - start);
    }

    void torvexInterstitialAdCallback(const std::string& /*text*/) override {}
    void torvexInterstitialAdOpen() override {}
    void torvexInterstitialAdClose() override {}

    struct Shop : iap::IAPListener {
        void onProductInfoSyncFinished() override {}
        void onPurchaseSuccess(const std::string& /*id*/) override {}
        void onPurchaseFail(const std::string& /*id*/, int /*code*/, const std::string& /*text*/) override {}
        void onRestorePurchasesFinished(const std::vector<std::string>& /*ids*/) override {}
        void onSyncPurchasedProducts(const std::vector<std::string>& /*ids*/) override {}
    };

    // The order of the members matters: java_ needs device_ when it is created, and the fields
    // that answer() uses exist before server_.
    const FakeDevice& device_;
    /// Guards the next three, which the server changes as long as there is a network.
    std::mutex mutex_;
    bool hasNetwork_ = false;
    std::vector<std::string> acceptedTimes_;  ///< of the events for Unity Ads
    std::string sent_;  ///< a line for each event that was accepted: its kind, value and time
    HttpServer server_;
    Shop shop_;
    LastingJavaSide java_{device_.path()};
    SteppedEngine engine_;
};

// Holds the device that all runs share, starts the runs and evaluates their record.
class AdWorthJourneyTest : public testing::Test {
protected:
    AdWorthJourneyTest() {
        // The record starts empty, as each run reads it before adding its own lines.
        device_.write("sent", "");
        device_.write("package/ad.json", R"({"version": "10.0.0", "package": "com.brisvale.test", "ad": {
            "platform_ids": [], "global": {"showGap": 20, "bci": 30},
            "banners": {"pools": {}, "pages": {}}, "videos": {"pools": {}, "pages": {}}, "interstitials": {
                "pools": {"admob": {"preload_strategy": "Static", "ad_unit_list": ["inter"]}},
                "pages": {"page": {"ctrl": {}, "pools": ["admob"]}}}}})");
        device_.write("package/ad_worth.json",
                      R"({"package": "com.brisvale.test", "countries": {"US": {"inter": 20}}})");
        device_.write("package/iap.json", R"({"products": {"gems": {"type": "consumable", "price": 1}}})");
        // An ad at 20 per thousand is worth 0.02, which is enough for the 0.01 of event 1. Six ads
        // make only 0.12, so event 2 with its 0.5 needs the purchase. Event 3 does not depend on
        // worth at all.
        device_.write("package/ad_worth_event.json", R"({
            "version": "9.2.2", "extras": {"condition_config": {}}, "events": {
                "1": {"conditions": {"worthInterval": {"key": 1, "relp": "GE", "value": 0.01}},
                      "sendPlatform": {"facebook": {"idx": 3, "send": "normal"},
                                       "worthUpdate": {"key": 1, "update": "zero"}}},
                "2": {"conditions": {"hasBeenSent": {"value": false},
                                     "worthInterval": {"key": 2, "relp": "GE", "value": 0.5}},
                      "sendPlatform": {"googleCustom": "valuable"}},
                "3": {"conditions": {}, "sendPlatform": {"firebase": {"name": "new_day"}},
                      "sendingTime": ["dayFirstLogin"]}}})");
    }

    /// Lets the app run in a process of its own, `time` after its first run.
    void launch(std::chrono::seconds time, bool hasNetwork, const std::function<void(AppRun&)>& play) {
        // Each run builds on what the earlier ones have stored, so after a failure the rest would
        // only add misleading ones.
        if (HasFailure())
            return;
        // The child gets a copy of this test, including the path of the device. AppRun is built
        // only in children, so this test never sets up the SDK in the parent.
        const pid_t process = fork();
        if (process == 0) {
            AppRun app(device_, time, hasNetwork);
            play(app);
            // Does not return. Otherwise the child would go on with the next launch itself.
            app.kill();
        }
        int status = 0;
        waitpid(process, &status, 0);
        // This is the raw status of waitpid, which is also nonzero if a signal has ended the
        // child.
        EXPECT_EQ(status, 0) << "in the run after " << time.count() << " s";
    }

    struct Sum {
        int count = 0;
        double value = 0;
    };
    /// Adds up the events of a kind that were sent in all runs.
    Sum sent(const std::string& wantedKind) const {
        Sum sum;
        // Times are compared within one kind only, so a session and an ad may share one.
        std::set<std::string> times;
        std::istringstream text(device_.read("sent"));
        double value = 0;
        for (std::string kind, time; text >> kind >> value >> time;) {
            if (kind != wantedKind)
                continue;
            // Events with "-" have no time to tell them apart. For them, only the count or the sum
            // can reveal a repetition.
            EXPECT_TRUE(time == "-" || times.insert(time).second) << kind << " was sent twice: " << time;
            sum.count++;
            sum.value += value;
        }
        return sum;
    }

    FakeDevice device_;
};

TEST_F(AdWorthJourneyTest, NothingIsLostAndNothingIsSentTwice) {
    launch(0s, true, [](AppRun& app) {
        app.waitForAttribution();
        app.showAd();
        app.showAd();
        app.waitForUnity();
        app.showAd();  // The app is killed before anybody has heard of this one.
    });
    // Starts offline, so whatever the first run left unsent has to wait until the network comes
    // back.
    launch(1h, false, [](AppRun& app) {
        app.pass(60s);
        app.setNetwork(true);
        app.pass(180s);  // until the next attempt to load an ad
        app.showAd();
        app.pass(10s);
    });
    // The purchase happens offline and the run ends offline, so its events must outlast two
    // processes until the run at 72 h.
    launch(24h, true, [](AppRun& app) {
        app.showAd();
        app.setNetwork(false);
        app.buyGems();
        app.pass(600s);
    });
    // Nothing can be delivered in this run, yet its session has to arrive later.
    launch(48h, false, [](AppRun& app) { app.pass(600s); });
    launch(72h, true, [](AppRun& app) {
        app.showAd();
        app.pass(30s);
        app.waitForGoogle();
        app.waitForUnity();
    });
    // Gives anything that would be sent a second time the chance to be, and checks that the totals
    // have survived all runs: 3 + 1 + 1 + 0 + 1 + 0 = 6 ads.
    launch(73h, true, [](AppRun& app) {
        app.pass(60s);
        app.waitForUnity();
        EXPECT_EQ(ad::AdWorthDataUtils::getInstance()->getUserTotalAdShow(), 6);
        EXPECT_FLOAT_EQ(ad::AdWorthDataUtils::getInstance()->getUserTotalAdWorth(), 6 * 20);
    });

    EXPECT_EQ(sent("attribution").count, 1);
    EXPECT_EQ(sent("session").count, 6) << "one for each run";
    // The runs at 0, 24 and 72 h count. Those at 1 and 73 h fall on days that had already begun.
    EXPECT_EQ(sent("new_day").count, 3) << "On the third day there was no network.";
    EXPECT_EQ(sent("google").count, 1);
    // Six ads at 20 / 1000 = 0.02 each.
    EXPECT_NEAR(sent("ad_revenue").value, 0.12, 1e-6);
    // 0.12 for the ads and 1 for the gems. The tolerance is wider here because these values were
    // floats, written with six decimals.
    EXPECT_NEAR(sent("facebook").value, 1.12, 1e-5) << "the ads and the purchase";
}

}  // namespace
