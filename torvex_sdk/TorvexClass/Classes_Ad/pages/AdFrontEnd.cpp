/*
 * Connects the placements of one show type with the preloader that fills them. start() stores the
 * section and creates the preloader; from then on, lookups read the section, while loading and
 * reporting calls are passed to the preloader. Before that the section has no pages and the
 * preloader is null, so these calls find nothing or do nothing.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdFrontEnd.h"

#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {

void AdFrontEnd::start(AdSection section) {
    section_ = std::move(section);
    // The section must be stored first, since the preloader is built from its pools and bidders.
    preloader_ = AdPreloader::create(AdUtils::shared()->getAdPreloaderType(), showType_, section_.pools,
                                     section_.bidders);
    preloader_->firstPreloadAllPool();
}

const AdPage* AdFrontEnd::findPage(const std::string& name) const {
    const auto found = section_.pages.find(name);
    if (found != section_.pages.end())
        return found->second.get();
    // A show type without placements is not treated as an error, so callers may ask before
    // start().
    if (!section_.pages.empty())
        torvex::logErrorOnce("Ads: The ad configuration has no placement \"{}\" among its {}.", name,
                             AdUtilsReader::getAdTypeKeyString(showType_));
    return nullptr;
}

bool AdFrontEnd::checkConditions(const AdPage& page, const std::string& name) const {
    // The conditions are evaluated only once here, so the log names the very one that blocked the
    // ad.
    const std::string* const unmet = page.findUnmetCondition();
    if (!unmet)
        return true;
    torvex::sdkLog().info("Ads: No ad is shown at \"{}\": the condition {} does not hold", name, *unmet);
    orvAnalytics::OrvGoogleAnalytics::getInstance()->onAdShowFailed(showType_, conditionFailure);
    return false;
}

std::vector<std::string> AdFrontEnd::getPageNames() const {
    std::vector<std::string> names;
    for (const auto& [name, page] : section_.pages)
        names.push_back(name);
    return names;
}

float AdFrontEnd::getMaxReadyPrice(const std::string& page) const {
    const AdPage* const found = findPage(page);
    return found ? found->getMaxPriceBiddable().getRealPrice() : 0;
}

void AdFrontEnd::preloadAllAd() const {
    if (preloader_)
        preloader_->preloadAllAd();
}

void AdFrontEnd::preloadAllAdWithPageCheckFalse() const {
    // With a lowest page level of 5, a player whose highest level is 4 gets a pass, and one at 5
    // does not.
    if (!preloader_ || TorvexFile::getInstance()->getMaxLevel() >= section_.lowestPageLevel)
        return;
    preloader_->preloadAllAd();
    preloader_->sendBeforeLevelEndAdRequest();
}

void AdFrontEnd::reloadModel() const {
    if (preloader_)
        preloader_->reloadModel();
}

void AdFrontEnd::onPause() const {
    if (preloader_)
        preloader_->sendOnPauseEvent();
}

}  // namespace ad
