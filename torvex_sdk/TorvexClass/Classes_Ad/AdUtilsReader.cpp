/*
 * Turns one show type's part of the ad configuration into the pools, bidders and placements that
 * serve it. read() runs in steps: it has misspelt words logged, registers the units with the
 * statistics, then fills an AdSection with pools, with bidders and last with pages, which look up
 * the first two by name. Each step goes through the same configuration section and leaves it
 * unchanged. A platform that is inactive at that moment is left out of the AdSection, but its
 * units are still registered.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdPage.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

/// This network's ads do not get along with the music of another app.
bool isPlatformActive(const std::string& name) {
    return name != "ironsource" || !TorvexPlatform::is3rdAppMusicPlaying();
}

// Entries that are not strings are dropped and leave no gap in the later numbering: ["a", 5, "b"]
// gives "a" and "b", which registerUnits() numbers 0 and 1.
std::vector<std::string> readAdKeys(const Json& pool) {
    std::vector<std::string> keys;
    for (const Json& key : jsonArray(pool, "ad_unit_list")) {
        if (key.is_string())
            keys.push_back(jsonString(key));
    }
    return keys;
}

}  // namespace

// Does not ask isPlatformActive(), so the registered units do not depend on whether another app is
// playing music.
void AdUtilsReader::registerUnits() const {
    AdWorthStatistic* const statistic = AdWorthStatistic::getInstance();
    statistic->removeUnits(showType_);
    for (const auto& [name, pool] : jsonObject(section_, "pools")) {
        const AdType type = AdAdapterFactory::adTypeForPlatform(showType_, name);
        // A unit's priority is its position in the list, and the count starts again at 0 for each
        // pool.
        int priority = 0;
        for (const std::string& adKey : readAdKeys(pool))
            statistic->insertValueToMap({adKey, showType_, type, name, priority++});
    }
    for (const auto& [platform, bidders] : jsonObject(section_, "bidders")) {
        const AdType type = AdBidderFactory::adTypeForPlatform(showType_, platform);
        // A bidder's priority is the value beside its key, not a position. It is used only here;
        // readBiddersInfo() passes it over.
        for (const auto& [adKey, priority] : jsonObject(bidders))
            statistic->insertValueToMap({adKey, showType_, type, platform, jsonInt(priority)});
    }
}

void AdUtilsReader::checkWords() const {
    const SettingsNode section(section_,
                               AdConfig::getAdConfigFileName() + "/ad/" + getAdTypeKeyString(showType_));
    const SettingsNode pools = section.at("pools");
    for (const auto& [name, pool] : jsonObject(pools.json()))
        pools.at(name).checkNames({"preload_strategy", "preload_timing", "ad_unit_list"});
    const SettingsNode pages = section.at("pages");
    for (const auto& [name, content] : jsonObject(pages.json())) {
        const SettingsNode page = pages.at(name);
        const SettingsNode ctrl = page.at("ctrl");
        // The numbers themselves are dropped; these calls only make the names known to `ctrl`
        // before checkNames() runs. The lists given to checkNames() hold the names that this
        // method does not ask for itself.
        for (const char* const number : {"level", "d", "msg"})
            ctrl.getInt(number);
        ctrl.checkNames();
        page.checkNames({"pools"});
    }
    section.checkNames({"bidders"});
}

AdSection AdUtilsReader::read() const {
    // Comes before readPoolInfo(), whose checks are fatal: a misspelt word may be the very reason
    // why one of them fails.
    checkWords();
    registerUnits();
    AdSection result;
    readPoolInfo(result);
    readBiddersInfo(result);
    readPageInfo(result);
    return result;
}

std::string AdUtilsReader::getAdTypeKeyString(AdShowType showType) {
    switch (showType) {
        case AdShowType::banner:
            return "banners";
        case AdShowType::interstitial:
            return "interstitials";
        case AdShowType::video:
            return "videos";
        default:
            return "";
    }
}

void AdUtilsReader::readPoolInfo(AdSection& result) const {
    TXASSERT(jsonAt(section_, "pools").is_object(), "缺少配置pools", AssertLevel::Fatal);
    for (const auto& [name, pool] : jsonObject(section_, "pools")) {
        // This comes before the checks, so a faulty pool of an inactive platform does not stop the
        // others from being read.
        if (!isPlatformActive(name))
            continue;
        TXASSERT(pool.is_object(), fmt::format("池{}配置错误", name), AssertLevel::Fatal);
        const std::string strategy = jsonString(pool, "preload_strategy");
        TXASSERT(!strategy.empty(), fmt::format("池{}缺少预加载策略", name), AssertLevel::Fatal);
        const std::vector<std::string> adKeys = readAdKeys(pool);
        TXASSERT(!adKeys.empty(), fmt::format("池{}缺少广告单元", name), AssertLevel::Fatal);

        const auto added =
            std::make_shared<AdPool>(showType_, name, adKeys, strategy, jsonString(pool, "preload_timing"));
        result.pools[name] = added;
        int priority = 0;
        // Counts the units that the pool holds, in the pool's own order.
        for (const AdAdapter* const unit : added->getUnits())
            result.poolItems.push_back({unit->getAdKey(), name, priority++});
    }
    // The largest number comes first, so the last units of the pools lead. With the units a0, a1,
    // a2 and b0, b1 the order becomes a2, a1, b1, a0, b0. The sort must be stable to keep a1 ahead
    // of b1.
    std::stable_sort(result.poolItems.begin(), result.poolItems.end(),
                     [](const AdPoolItem& a, const AdPoolItem& b) { return a.priority > b.priority; });
}

void AdUtilsReader::readBiddersInfo(AdSection& result) const {
    for (const auto& [platform, bidders] : jsonObject(section_, "bidders")) {
        if (!isPlatformActive(platform))
            continue;
        // The platform's entry arises with its first key. A platform without keys has no entry,
        // and a placement that names it is logged as naming an unknown pool unless a pool has that
        // name.
        for (const auto& [adKey, priority] : jsonObject(bidders))
            result.bidders[platform].push_back(
                AdBidderFactory::getInstance()->getOrCreateAdapter(showType_, platform, adKey));
    }
}

void AdUtilsReader::readPageInfo(AdSection& result) const {
    // The minimum below needs a start that no level exceeds; the field's default of 0 would win
    // over every positive level. Levels 5 and 3 give 3.
    result.lowestPageLevel = std::numeric_limits<int>::max();
    for (const auto& [name, page] : jsonObject(section_, "pages")) {
        const Json& ctrl = jsonAt(page, "ctrl");
        // Such a placement gets no page, and its level does not count towards the lowest one
        // either.
        if (!ctrl.is_object() || !jsonAt(page, "pools").is_array()) {
            torvex::logErrorOnce("Ads: The placement \"{}\" lacks \"ctrl\" or \"pools\".", name);
            continue;
        }
        result.pages[name] = readPage(name, page, result);
        // A placement without a level shows ads from the start.
        result.lowestPageLevel = std::min(result.lowestPageLevel, jsonInt(ctrl, "level"));
    }
}

std::shared_ptr<AdPage> AdUtilsReader::readPage(const std::string& pageName, const Json& page,
                                                const AdSection& section) const {
    const AdUtils* const ads = AdUtils::shared();
    AdPools pools;
    std::vector<AdBidder*> bidders;
    for (const Json& entry : jsonArray(page, "pools")) {
        const std::string name = jsonString(entry);
        const bool isHouseAd = showType_ == AdShowType::interstitial && name == "torvex";
        // Skipping an inactive name here, before the lookup, also keeps it from being logged as
        // unknown, since readPoolInfo() and readBiddersInfo() have left it out.
        if (!isPlatformActive(name) || (isHouseAd && !ads->isInterstitialAdActivate()))
            continue;
        const auto pool = section.pools.find(name);
        // Placements that name the same pool share one AdPool, so what it has loaded can serve any
        // of them.
        if (pool != section.pools.end())
            pools.insert(*pool);
        // A name may stand for a pool, for bidders or for both, and the page then gets both. Only
        // a name that matches neither is logged.
        const auto found = section.bidders.find(name);
        if (found != section.bidders.end())
            bidders.insert(bidders.end(), found->second.begin(), found->second.end());
        if (pool == section.pools.end() && found == section.bidders.end())
            torvex::logErrorOnce("Ads: The placement \"{}\" names the unknown pool \"{}\".", pageName, name);
    }
    const AdCheckChain checks(showType_, jsonAt(page, "ctrl"), ads->getInterstitialShowGap());
    return std::make_shared<AdPage>(checks, std::move(pools), std::move(bidders));
}

}  // namespace ad
