/*
 * Turns what happens to ad units, auctions and loads into short texts for analytics, with separate
 * logs for banners, interstitials and the rest. Callers fetch a log through share() and add to it;
 * the two mode switches apply to all three logs, while load times are taken whatever the modes
 * are. Flow entries are packed into texts when they are read, but load times are appended to one
 * text per pool or bidder as they come in. Reading load times empties them, and a load run record
 * stays until its pool brings a new one.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"

#include <fmt/format.h>

#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBiddable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

constexpr size_t maxEntries = 121;
constexpr size_t maxTimesLength = 1000;  ///< a text of load times that is longer takes no more of them

/// An event property holds 100 characters. The separator of the last entry is not counted here.
constexpr size_t maxTextLength = 98;

bool isFlowLogOn = false;
bool isRequestLogOn = false;

// The priority is looked up when an entry is made and becomes part of its text, so later changes
// of priorities do not alter what is logged.
int priorityOf(const std::string& adKey) {
    return AdWorthStatistic::getInstance()->getPriority(adKey);
}

// The price gets three decimals: type number 3, priority 2 and a price of 0.5 give "3_2_0.500".
std::string unitText(const AdAdapter& unit, float price) {
    return fmt::format("{}_{}_{:.3f}", static_cast<int>(unit.getAdType()), priorityOf(unit.getAdKey()),
                       price);
}

// The length is checked before the entry is appended, so a text can pass the limit by one entry,
// but no entry is cut. Priority 2, 7 seconds and a success give "2:7_1;".
void addTime(std::string& times, const std::string& adKey, int seconds, bool success) {
    if (times.size() <= maxTimesLength)
        times += fmt::format("{}:{}_{};", priorityOf(adKey), seconds, success ? 1 : 0);
}

}  // namespace

AdFlowLogHandle* AdFlowLogHandle::share(AdShowType type) {
    static AdFlowLogHandle banner;
    static AdFlowLogHandle interstitial;
    static AdFlowLogHandle video;
    switch (type) {
        case AdShowType::banner:
            return &banner;
        case AdShowType::interstitial:
            return &interstitial;
        default:
            return &video;
    }
}

void AdFlowLogHandle::setFlowLogMode(bool on) {
    isFlowLogOn = on;
}

void AdFlowLogHandle::setAdRequestLogMode(bool on) {
    isRequestLogOn = on;
}

// Switching the mode off keeps new entries out but leaves the old ones, which getAdFlowInfo()
// still returns.
void AdFlowLogHandle::addEntry(std::string entry) {
    if (isFlowLogOn && flowLog_.size() < maxEntries)
        flowLog_.push_back(std::move(entry));
}

void AdFlowLogHandle::addAdStateInfo(const std::string& adKey, AdType adType, AdFlowLogState state) {
    addEntry(fmt::format("{}_{}_{}", static_cast<int>(state), static_cast<int>(adType), priorityOf(adKey)));
}

void AdFlowLogHandle::addAuctionResult(const std::vector<AdBiddable>& entries) {
    for (const AdBiddable& entry : entries) {
        if (const AdAdapter* const unit = entry.getAdAdapter())
            addEntry("A_" + unitText(*unit, entry.getStatisticPrice()));
    }
}

void AdFlowLogHandle::addServerBidLossAuctionResult(const AdAdapter* unit, float price) {
    if (unit)
        addEntry("SA_" + unitText(*unit, price));
}

// The loop stops at the first entry that has no room, so the texts hold an unbroken run from the
// oldest entry on.
std::vector<std::string> AdFlowLogHandle::getAdFlowInfo(bool clear) {
    std::vector<std::string> texts;
    for (const std::string& entry : flowLog_) {
        // The "*" makes the joined text one longer than this sum: 60 characters and an entry of 38
        // become 99, whereas an entry of 39 begins a new text.
        if (!texts.empty() && texts.back().size() + entry.size() <= maxTextLength)
            texts.back() += "*" + entry;
        else if (texts.size() < size_t{maxFlowTexts})
            texts.push_back(entry);
        else
            break;
    }
    // This also drops the entries that found no room above. The texts are copies and keep their
    // content.
    if (clear)
        clearInfo();
    return texts;
}

void AdFlowLogHandle::getAdFlowInfo(EventProperties& properties, int maxCount, bool clear) {
    int count = 0;
    // The log is cleared before maxCount is applied. With four texts, a maxCount of 2 and clear
    // set, the last two are lost.
    for (std::string& text : getAdFlowInfo(clear)) {
        if (count >= maxCount)
            break;
        properties[fmt::format("flow_{}", count++)] = std::move(text);
    }
}

void AdFlowLogHandle::addAdPoolRequestStrategy(const std::string& poolName, RequestInfo info) {
    if (isRequestLogOn)
        requests_[poolName] = std::move(info);
}

std::map<std::string, std::string> AdFlowLogHandle::getAdRequestInfos() const {
    std::map<std::string, std::string> infos;
    int number = 0;
    for (const auto& [pool, info] : requests_) {
        // Numbers follow the sorted pool names, not the order of loading: "b" alone is 1, and
        // becomes 2 once "a" has a record. That is why each value starts with the pool's name.
        ++number;
        infos[fmt::format("info_channel_{}", number)] = pool + ";" + info.formatInfo2String();
        infos[fmt::format("info_feature_{}", number)] = pool + ";" + vector2String(info.features);
    }
    return infos;
}

RequestInfo AdFlowLogHandle::getAdPlatformRequestInfo(const std::string& poolName) const {
    const auto found = requests_.find(poolName);
    return found != requests_.end() ? found->second : RequestInfo();
}

void AdFlowLogHandle::addPoolRequestTime(const std::string& poolName, const std::string& adKey, int seconds,
                                         bool success) {
    addTime(poolTimes_[poolName], adKey, seconds, success);
}

void AdFlowLogHandle::addRequestPriceRequestTime(const std::string& bidderName, const std::string& adKey,
                                                 int seconds, bool success) {
    addTime(priceRequestTimes_[bidderName], adKey, seconds, success);
}

std::map<std::string, std::string> AdFlowLogHandle::getPoolRequestTimeInfo() {
    // Taking the whole map out also lets the length limit of each text start afresh.
    std::map<std::string, std::string> times = std::exchange(poolTimes_, {});
    // Set after the exchange, so the result has its type even if no times were recorded.
    times["type"] = "pool";
    return times;
}

std::map<std::string, std::string> AdFlowLogHandle::getRequestPriceRequestTimeInfo() {
    std::map<std::string, std::string> times = std::exchange(priceRequestTimes_, {});
    times["type"] = "bid_request";
    return times;
}

}  // namespace ad
