/*
 * Runs the load passes of one show type. A pass raises the counters, reports its start, starts the
 * ad pools and then asks the bidders for prices. Pools answer through onPoolFinished() and bidders
 * through _cbBidderRequestFinished(); both check whether others of their kind are still busy, so
 * the auction hears of the pools, or is held on the prices, when the last one is done. The
 * counters and start times kept along the way go into the analytics events. create() must have run
 * for a show type before shared() can find its preloader.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"

#include <fmt/format.h>

#include <algorithm>
#include <cassert>
#include <memory>
#include <utility>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloaderAdmob.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloaderTemp.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using orvAnalytics::OrvGoogleAnalytics;

namespace ad {
namespace {

// The first pass and a pass put off for lack of a network share this key, so either of them is
// found by isScheduled().
constexpr const char* passKey = "ad_net_err_repreload";
constexpr float firstPassDelay = 5;
constexpr float offlineDelay = 180;
constexpr size_t maxPropertyLength = 100;
constexpr size_t mostPoolInfos = 10;

// The map is never deleted, so the preloaders stay valid until the process ends.
std::map<AdShowType, std::unique_ptr<AdPreloader>>& preloaders() {
    static auto* const preloaders = new std::map<AdShowType, std::unique_ptr<AdPreloader>>();
    return *preloaders;
}

std::string indexKey(AdShowType showType) {
    // Each show type counts its own passes: number 1 is stored under "1_TorvexAdPreloadIdx".
    // Renumbering the enum would mix up the stored counts.
    return std::to_string(static_cast<int>(showType)) + "_TorvexAdPreloadIdx";
}

}  // namespace

AdPreloader* AdPreloader::create(AdPreloaderType type, AdShowType showType, const AdPools& pools,
                                 const AdBidders& bidders) {
    std::unique_ptr<AdPreloader>& preloader = preloaders()[showType];
    // A second preloader for the same show type would delete the first, to which shared() may have
    // handed out pointers.
    assert(!preloader);
    switch (type) {
        case AdPreloaderType::serial:
            preloader.reset(new AdPreloaderTemp(showType, pools, bidders));
            break;
        case AdPreloaderType::parallel:
            preloader.reset(new AdPreloader(showType, pools, bidders));
            break;
        case AdPreloaderType::parallelAndAuctionByAdmob:
            preloader.reset(new AdPreloaderAdmob(showType, pools, bidders));
            break;
    }
    return preloader.get();
}

AdPreloader* AdPreloader::shared(AdShowType showType) {
    const auto found = preloaders().find(showType);
    return found != preloaders().end() ? found->second.get() : nullptr;
}

AdPreloader::AdPreloader(AdShowType showType, const AdPools& pools, const AdBidders& bidders)
    : showType_(showType),
      pools_(pools),
      bidders_(bidders),
      auction_(showType, pools, bidders),
      preloadIdx_(engine::SettingsStore::getInstance()->getIntegerForKey(indexKey(showType).c_str())) {}

// ---- Starting a pass

void AdPreloader::schedulePass(float delay, void (AdPreloader::*pass)()) {
    engine::mainScheduler().schedule([this, pass](float) { (this->*pass)(); }, this, 0, 0, delay, false,
                                     passKey);
}

void AdPreloader::firstPreloadAllPool() {
    schedulePass(firstPassDelay, &AdPreloader::preloadAllAd);
}

void AdPreloader::preloadAllAd() {
    // No unit is given here, so the question is about the show type as a whole. Single units are
    // checked again when their turn comes.
    if (AdRule::getInstance()->stopPreload(showType_, AdType_Unknown, ""))
        return;
    if (TorvexPlatform::isNetworkAvailable())
        _preloadAll();
    else if (!engine::mainScheduler().isScheduled(passKey, this))
        schedulePass(offlineDelay, &AdPreloader::_preloadAll);
}

void AdPreloader::_updatePreloadIdx() {
    // passCount_ lives only in this object, while preloadIdx_ is stored and goes on counting after
    // a restart.
    passCount_++;
    preloadIdx_++;
    engine::SettingsStore::getInstance()->setIntegerForKey(indexKey(showType_).c_str(), preloadIdx_);
}

void AdPreloader::_preloadAll() {
    // The counters go up first, so that the start report already carries the index of this pass.
    _updatePreloadIdx();
    _sendRequestStart();
    preloadPools();
    if (hasBidders())
        _requestPriceAll();
}

// ---- Pools

bool AdPreloader::preloadPools() {
    poolPassStart_ = TorvexTool::getInstance()->getCurTimeSec();
    bool isAnyLoading = false;
    for (const auto& [name, pool] : pools_) {
        _preloadPool(name);
        // A pool that is still busy with an earlier run is not started anew, but counts as loading
        // here. So does one that has nothing to load, because its run ends only after a short
        // delay.
        isAnyLoading |= pool->getPreloader().isRunning();
    }
    return isAnyLoading;
}

void AdPreloader::_preloadPool(const std::string& name) {
    // at() throws for an unknown name, so callers must pass the name of an existing pool.
    // isPoolPreloadFinished() is more lenient and takes an unknown pool as finished.
    AdPool& pool = *pools_.at(name);
    if (pool.isStartedByPasses())
        pool.getPreloader().start(auction_.getCurrentMaxLoadedAdPrice().price,
                                  [this](const auto& /*loadedUnits*/) { onPoolFinished(); });
}

void AdPreloader::onPoolFinished() {
    // With three pools, the first two to finish find another one running and report nothing; the
    // third sends the reports for all. A pool no longer counts as running when its own callback
    // comes.
    if (_isAllPoolPreloadFinish()) {
        _sendRequestEnd();
        _sendRequestTime(AdFlowLogHandle::share(showType_)->getPoolRequestTimeInfo(), poolPassStart_);
        _sendCurrentPoolInfo();
    }
    _cbPoolPreloadFinished();
}

void AdPreloader::_cbPoolPreloadFinished() {
    if (_isAllPoolPreloadFinish())
        auction_.onAdPoolPreloadFinish();
}

bool AdPreloader::isPoolPreloadFinished(const std::string& name) const {
    const auto found = pools_.find(name);
    return found == pools_.end() || !found->second->getPreloader().isRunning();
}

bool AdPreloader::_isAllPoolPreloadFinish() const {
    // With no pools at all this is true.
    return std::none_of(pools_.begin(), pools_.end(),
                        [](const auto& pool) { return pool.second->getPreloader().isRunning(); });
}

void AdPreloader::reloadModel() const {
    for (const auto& [name, pool] : pools_)
        pool->getPreloader().reloadModel();
}

// ---- Bidders

void AdPreloader::_requestPriceAll() {
    bool isAnyAsked = false;
    for (const auto& [platform, bidders] : bidders_) {
        for (AdBidder* const bidder : bidders) {
            const AdAdapter& unit = *bidder->getAdAdapter();
            // A bidder passed over here is left as it is, so a price that it already has is not
            // lost.
            if (!bidder->isCanRequestPrice() ||
                AdRule::getInstance()->stopPreload(unit.getAdShowType(), unit.getAdType(), unit.getAdKey()))
                continue;
            isAnyAsked = true;
            bidder->requestPrice([this] { _cbBidderRequestFinished(); });
        }
    }
    if (isAnyAsked)
        priceRequestStart_ = TorvexTool::getInstance()->getCurTimeSec();
    else
        auction_.doAuction();
}

void AdPreloader::_cbBidderRequestFinished() {
    _prepareAuction();
}

void AdPreloader::_prepareAuction() {
    // Each answer leads here, but only the last one gets past this line. A bidder must therefore
    // have left the requestingPrice state before it runs its callback, or its own answer would
    // hold up the auction. The bidders' time limit keeps a silent network from blocking it for
    // good.
    if (isAnyPriceRequested())
        return;
    sendPriceRequestTimes();
    auction_.doAuction();
}

bool AdPreloader::isAnyPriceRequested() const {
    return std::any_of(bidders_.begin(), bidders_.end(), [](const auto& entry) {
        return std::any_of(entry.second.begin(), entry.second.end(), [](const AdBidder* bidder) {
            return bidder->getState() == AdBidderState::requestingPrice;
        });
    });
}

// ---- Reports

std::string AdPreloader::getOtherIdx() const {
    // The first use of the strategies' configuration begins the session.
    const int session = StrategyConfigUtils::getInstance()->_sessionNum;
    // Index 57, the third pass of this object and session 12 give "57_3_12". The events that carry
    // this text can be matched to one pass by it.
    return fmt::format("{}_{}_{}", preloadIdx_, passCount_, session);
}

void AdPreloader::_sendRequestStart() const {
    EventProperties properties{{"other_idx", getOtherIdx()}, {"ad_format", getAdshowTypeString(showType_)}};
    std::string list;
    char number = '0';
    // Stores the collected text as loaded_ad_0, loaded_ad_1 and so on, and empties it for the next
    // property.
    const auto addList = [&] { properties[std::string("loaded_ad_") + number++] = std::exchange(list, ""); };
    for (const std::string& info : auction_.getCurrentLoadedAdInfo()) {
        // Entries are kept whole. With three of 40 characters, the first two and their commas take
        // 82; 82 + 40 is over 100, so these two become loaded_ad_0 and the third begins the next
        // property.
        if (list.size() + info.size() > maxPropertyLength)
            addList();
        list += info + ',';
    }
    // The loop stores a list only when the next entry does not fit, so the last one is still open
    // here. Without loaded ads, no such property is sent.
    if (!list.empty())
        addList();
    OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent("Ad_Request_Start", properties);
}

void AdPreloader::_sendRequestEnd() const {
    OrvGoogleAnalytics::StringProperties properties = AdFlowLogHandle::share(showType_)->getAdRequestInfos();
    properties["pos"] = getAdshowTypeString(showType_);
    properties["req_idx"] = std::to_string(preloadIdx_);
    properties["model_ver"] = std::to_string(StrategyConfigUtils::getInstance()->getModelCurVersion());
    properties["admob_type"] = AdConfig::_mediation;
    OrvGoogleAnalytics::getInstance()->onAdRequestEnd(properties);
}

// The map is taken by value, so that the common properties can be added without changing the
// caller's data.
void AdPreloader::_sendRequestTime(std::map<std::string, std::string> times, int64_t start) const {
    times["time_req_start"] = std::to_string(start);
    times["adShowType"] = getAdshowTypeString(showType_);
    times["other_idx"] = getOtherIdx();
    OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent("RequestTime", times);
}

void AdPreloader::sendPriceRequestTimes() const {
    // The start time is the one that _requestPriceAll() noted when it last asked at least one
    // bidder.
    _sendRequestTime(AdFlowLogHandle::share(showType_)->getRequestPriceRequestTimeInfo(), priceRequestStart_);
}

void AdPreloader::_sendCurrentPoolInfo() const {
    std::vector<AdBiddable> entries = AdAuction::poolsToBiddables(pools_, true);
    AdAuction::sortPrice(entries);
    OrvGoogleAnalytics::StringProperties properties{{"pos", getAdshowTypeString(showType_)}};
    // The entries are sorted before the cut, so price decides which ten are sent if there are
    // more.
    for (size_t i = 0; i < std::min(entries.size(), mostPoolInfos); i++) {
        const AdAdapter& unit = *entries[i].getAdAdapter();
        properties[fmt::format("ad_info_{}", i)] =
            fmt::format("{};{};{:.2f}", static_cast<int>(unit.getAdType()), unit.getAdKey(),
                        entries[i].getStatisticPrice());
    }
    OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent("CurrentAdPoolInfo", properties);
}

void AdPreloader::sendFlowLog(const std::string& event) const {
    // These two properties are the same as in Ad_Request_Start, so both events can be grouped by
    // pass and ad format.
    EventProperties properties{{"other_idx", getOtherIdx()}, {"ad_format", getAdshowTypeString(showType_)}};
    AdFlowLogHandle::share(showType_)->getAdFlowInfo(properties, AdFlowLogHandle::maxFlowTexts, false);
    OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent(event, properties);
}

}  // namespace ad
