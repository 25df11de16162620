#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <string>

#include "engine/app/Director.h"
#include "engine/base/Trackable.h"
#include "engine/schedule/Scheduler.h"
#include "tests/tools/FakeJavaSide.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdReports.h"

/// The ad layer of the Java side, with networks that behave as the test says. Unless told otherwise, every
/// load succeeds, and a full-screen ad opens and stays open until the test closes it. callsOf("preload") and
/// the like tell what the ad units have asked for.
///
/// Answers come in the frames that the test steps, so it needs a SteppedEngine. Main thread only.
class FakeAdLayer : public FakeJavaSide {
public:
    /// How the network of an ad unit behaves.
    struct Network {
        bool answers = true;  ///< whether it answers at all
        bool fills = true;    ///< whether there is an ad to load
        bool shows = true;    ///< whether a loaded ad appears when it is shown
        float price = 0;      ///< what it bids, or 0 for no bid
        std::string token{};  ///< for the bidding service, or "" if the network has none
        float seconds = 0;    ///< how long each of its answers takes
    };

    FakeAdLayer() {
        answerAdKey("preload", [this](const std::string& key) { load(key); });
        answerAdKey("bidQueryPrice", [this](const std::string& key) { bid(key); });
        answerAdKey("notifyAddRequestTiming", [this](const std::string& key) { giveToken(key); });
        answerAdKey("show", [this](const std::string& key) { show(key); });
    }

    /// Reports about a unit, as a network may do at any time.
    static void report(const std::string& adKey, void (ad::AdAdapter::*callback)()) {
        ad::reportToAdUnit(adKey, std::mem_fn(callback));
    }

    // What happens to the full-screen ad that was opened last. The unit is told in the next frame.
    void click() const { report(openAd, &ad::AdAdapter::sdkCallbackOnAdClicked); }
    void reward() const { report(openAd, &ad::AdAdapter::sdkCallbackOnAdVideoAdRewardGot); }
    void close() {
        report(openAd, &ad::AdAdapter::sdkCallbackOnAdClosed);
        openAd.clear();
    }

    /// By the keys of the ad units. The test may change them at any time.
    std::map<std::string, Network> networks;
    /// The key of the unit whose full-screen ad is open, or "".
    std::string openAd;

private:
    /// Lets `method`, whose first argument is an ad unit's key, do something.
    void answerAdKey(const std::string& method, const std::function<void(const std::string&)>& answer) {
        answerBy(method, [answer](const Arguments& arguments) {
            answer(std::get<std::string>(arguments[0]));
            return Value();
        });
    }

    void after(float seconds, const std::function<void()>& answer) {
        engine::Director::getInstance()->getScheduler()->schedule(
            [answer](float) { answer(); }, &answers_, 0, 0, seconds, false, std::to_string(answerCount_++));
    }

    void load(const std::string& key) {
        const Network network = networks[key];
        report(key, &ad::AdAdapter::sdkCallbackOnAdStartLoading);
        if (!network.answers)
            return;
        after(network.seconds, [key, network] {
            if (network.fills)
                report(key, &ad::AdAdapter::sdkCallbackOnAdLoaded);
            else
                ad::reportToAdUnit(
                    key, [](ad::AdAdapter* unit) { unit->sdkCallbackOnAdLoadError(false, "no fill"); });
        });
    }

    void bid(const std::string& key) {
        const Network network = networks[key];
        if (!network.answers)
            return;
        after(network.seconds, [key, price = network.price] {
            ad::reportToBidder(key, [price](ad::AdBidder* bidder) {
                price > 0 ? bidder->nativeCallbackOnPriceReady(price) : bidder->nativeCallbackOnPriceError();
            });
        });
    }

    void giveToken(const std::string& key) {
        const Network network = networks[key];
        if (!network.answers)
            return;
        after(network.seconds, [key, token = network.token] {
            ad::reportToBidder(key, [token](ad::AdBidder* bidder) {
                token.empty() ? bidder->getServerBidTokenFailed() : bidder->gotServerBidToken(token);
            });
        });
    }

    void show(const std::string& key) {
        if (!networks[key].shows)
            return;
        const ad::AdAdapter* const unit = ad::AdAdapterFactory::getInstance()->getAdapter(key);
        if (unit && unit->getAdShowType() != ad::AdShowType::banner)
            openAd = key;
        report(key, &ad::AdAdapter::sdkCallbackOnAdShow);
    }

    engine::Trackable answers_;
    size_t answerCount_ = 0;
};
