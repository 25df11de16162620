/*
 * Loads the ad rules, chooses the player's group and answers questions about loading, showing and
 * prices from it. getInstance() reads the file through init(), and a hot update reads it again;
 * both end in use(), which rebuilds all state and calls updateGroup(). That gathers the actions of
 * the group's rule sets in current_, from which the answers come without evaluating the conditions
 * again. When the player's figures change, the old group therefore stays until updateGroup() runs.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/app/MainThread.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"

namespace ad {
namespace {

constexpr const char* ruleFile = "ad_rule.json";
constexpr const char* kAdRuleSaveKey = "ad_rule_group";
/// Conditions and bounds often ask the database. Before an ad, the conditions of all groups may have to, and
/// the rule sets of one group. Large files have some hundred in each.
constexpr size_t mostTypes = 2000;

/// Returns how many conditions and bounds there are, by the "type" that each of them has.
size_t countTypes(const Json& config) {
    // Nested objects count too: an "and" with two simple conditions makes 3.
    size_t count = config.contains("type") ? 1 : 0;
    if (config.is_structured())
        for (const Json& item : config)
            count += countTypes(item);
    return count;
}

/// Reports the group unless it is the one that the player was in last.
void reportGroup(const std::string& name) {
    auto* const settings = engine::SettingsStore::getInstance();
    // Choosing the same group again sends nothing, so repeated calls of updateGroup() do not
    // repeat the event.
    if (settings->getStringForKey(kAdRuleSaveKey) == name)
        return;
    settings->setStringForKey(kAdRuleSaveKey, name);
    using orvAnalytics::OrvGoogleAnalytics;
    OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent(
        "UpdateAdRuleGroup", OrvGoogleAnalytics::StringProperties{{"bound_price_group", name}});
}

}  // namespace

AdRule* AdRule::getInstance() {
    static AdRule* instance = nullptr;
    if (!instance) {
        // Reading the rules may send an event, whose properties may come from here.
        instance = new AdRule();
        // If the file is missing at the first call, hot updates are not watched either.
        if (engine::FileUtils::getInstance()->isFileExist(ruleFile)) {
            instance->init();
            watchHotUpdates();
        }
    }
    return instance;
}

void AdRule::watchHotUpdates() {
    TXHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.append(
        [](const TXHotUpdate::DownloadSummary& summary) {
            // AdRule is for the main thread only, so the file is read and the rules are replaced
            // there.
            if (summary.hasUpdated(ruleFile))
                engine::performOnMainThread([] {
                    if (Json settings; readFirstSettingsFile({ruleFile}, &settings))
                        getInstance()->use(settings);
                });
        });
}

void AdRule::init() {
    if (Json settings; readSettingsFile(ruleFile, &settings))
        use(settings);
}

/// Replaces the rules, unless there are too many new ones.
void AdRule::use(const Json& settings) {
    const SettingsNode file(settings, ruleFile);
    const Json::object_t& sets = jsonObject(settings, "ruleSet");
    // The limit applies to the groups together but to each rule set alone: two sets with 1500
    // types pass, one with 2001 does not. The count comes before anything is replaced, so a
    // rejected file leaves the old rules working.
    if (countTypes(jsonAt(settings, "groups")) > mostTypes ||
        std::any_of(sets.begin(), sets.end(),
                    [](const auto& set) { return countTypes(set.second) > mostTypes; })) {
        file.reject(
            fmt::format("the groups or a rule set have more than {} conditions or bounds", mostTypes));
        return;
    }
    *this = AdRule();
    // The assignment above also clears currentGroup_ and current_, so nothing points into the old
    // groups_.
    file.checkNames({"version", "groups", "global_config", "ruleSet"});
    version_ = file.getString("version");
    biddingPool_ = AdBiddingPool(file.at("global_config").at("bidding_pool"));
    const SettingsNode ruleSets = file.at("ruleSet");
    for (const auto& ruleSet : jsonObject(ruleSets.json()))
        ruleSets_[ruleSet.first] = readRuleSet(ruleSets.at(ruleSet.first));
    for (const SettingsNode& group : file.at("groups").elements()) {
        groups_.emplace_back(group);
        for (const SettingsNode& name : group.at("ruleSets").elements())
            name.lookUp([this](const std::string& word) { return ruleSets_.contains(word); });
    }
    // This must wait until groups_ is complete, because currentGroup_ points into the vector and
    // adding a group could move its elements.
    updateGroup();
}

AdRule::RuleSet AdRule::readRuleSet(const SettingsNode& config) {
    RuleSet set;
    // An action that is absent stays null, which lets updateGroup() keep the one from an earlier
    // rule set.
    if (config.contains("StopPreload"))
        set.stopPreload = std::make_shared<AdStopPreloadAction>(config.at("StopPreload"));
    if (config.contains("BoundPrice"))
        set.boundPrice = std::make_shared<AdBoundPriceAction>(config.at("BoundPrice"));
    if (config.contains("BiddingPool"))
        set.biddingPool = std::make_shared<AdBiddingPoolAction>(config.at("BiddingPool"));
    if (config.contains("PauseShow"))
        set.pauseShow = std::make_shared<AdPauseShowAction>(config.at("PauseShow"));
    config.checkNames();
    return set;
}

void AdRule::updateGroup() {
    // Without a matching group current_ stays empty, and then nothing is banned or paused and the
    // bound is 0.
    current_ = {};
    const auto group = std::find_if(groups_.begin(), groups_.end(),
                                    [](const AdRuleGroup& group) { return group.evaluate(); });
    currentGroup_ = group == groups_.end() ? nullptr : &*group;
    if (!currentGroup_)
        return;
    // Later rule sets replace whole actions and do not merge their contents. If A has StopPreload
    // and BoundPrice and B only BoundPrice, then A's StopPreload and B's BoundPrice apply.
    for (const std::string& name : currentGroup_->getRuleSets()) {
        const auto found = ruleSets_.find(name);
        if (found == ruleSets_.end())
            continue;
        const RuleSet& set = found->second;
        if (set.stopPreload)
            current_.stopPreload = set.stopPreload;
        if (set.boundPrice)
            current_.boundPrice = set.boundPrice;
        if (set.biddingPool)
            current_.biddingPool = set.biddingPool;
        if (set.pauseShow)
            current_.pauseShow = set.pauseShow;
    }
    // Only the pool action that is left after all replacements is updated, and this must happen
    // before the first question to it.
    if (current_.biddingPool)
        current_.biddingPool->update(biddingPool_);
    // currentGroup_ is already set, so an event that asks AdRule for the group gets the new name.
    reportGroup(currentGroup_->getName());
}

float AdRule::getBoundPrice(AdShowType showType, AdType adType, const std::string& adKey) const {
    const float pool = current_.biddingPool ? current_.biddingPool->getBoundPrice(adType, adKey) : 0;
    const float own = current_.boundPrice ? current_.boundPrice->getBoundPrice(showType, adType, adKey) : 0;
    // The stricter bound wins: 2.5 from the pool and 4 from the rule give 4.
    return std::max(pool, own);
}

bool AdRule::stopPreload(AdShowType showType, AdType adType, const std::string& adKey) const {
    return (current_.biddingPool && current_.biddingPool->isBanAdId(adType, adKey)) ||
           (current_.stopPreload && current_.stopPreload->isStopPreload(showType, adType, adKey));
}

bool AdRule::adShowTypeStopShow(AdShowType showType) const {
    // What may not be loaded is not shown either, but only groups that pause shows ask for that.
    return current_.pauseShow &&
           (isShowPausePage(showType) ||
            (current_.stopPreload && current_.stopPreload->isStopPreload(showType, AdType_Unknown, "")));
}

bool AdRule::isShowPausePage(AdShowType showType, const std::string& /*pageName*/) const {
    return current_.pauseShow && current_.pauseShow->isShowPaused(showType);
}

std::string AdRule::getRuleSetNameStr() const {
    std::string names;
    // The names come from the group's own list, even those that updateGroup() skipped for want of
    // a rule set. A and B give "A,B,".
    if (currentGroup_)
        for (const std::string& name : currentGroup_->getRuleSets())
            names += name + ',';
    return names;
}

}  // namespace ad
