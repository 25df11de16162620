#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBiddingPool.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBiddingPoolAction.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBoundPriceAction.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdPauseShowAction.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRuleGroup.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdStopPreloadAction.h"

namespace ad {

/// Decides which ads are loaded and shown to this player, and above which price. The rules are in
/// "ad_rule.json"; without that file everything is allowed. Main thread only.
class AdRule {
public:
    /// The first call reads the file. It is read again whenever a hot update brings a new one.
    static AdRule* getInstance();

    /// Reads the file again. The rules stay as they are if it is damaged.
    void init();
    /// Chooses the first group that the player belongs to now. The answers below are those of its rule sets.
    void updateGroup();

    /// Returns the lowest price at which the unit may be shown, in dollars for a thousand shows.
    float getBoundPrice(AdShowType showType, AdType adType, const std::string& adKey) const;
    /// Returns whether the unit must not be loaded.
    bool stopPreload(AdShowType showType, AdType adType, const std::string& adKey) const;
    /// Returns whether no ad of this type may be shown at the moment.
    bool adShowTypeStopShow(AdShowType showType) const;
    /// Returns whether the group pauses the ads of this type. All pages are treated alike.
    bool isShowPausePage(AdShowType showType, const std::string& pageName = "") const;

    /// Returns the most expensive unit of the bidding pool that costs no more than `price`, or "".
    std::string getBiddingPoolAdId(AdType type, float price) const {
        return biddingPool_.getAdId(type, price);
    }
    /// Returns the name of the chosen group, or "".
    std::string getGroupName() const { return currentGroup_ ? currentGroup_->getName() : ""; }
    /// Returns the names of the chosen group's rule sets, each with a comma behind it.
    std::string getRuleSetNameStr() const;
    const std::string& getVersion() const { return version_; }

private:
    /// Any of the actions may be missing.
    struct RuleSet {
        std::shared_ptr<AdStopPreloadAction> stopPreload;
        std::shared_ptr<AdBoundPriceAction> boundPrice;
        std::shared_ptr<AdBiddingPoolAction> biddingPool;
        std::shared_ptr<AdPauseShowAction> pauseShow;
    };

    AdRule() = default;

    void use(const nlohmann::json& settings);
    static RuleSet readRuleSet(const SettingsNode& config);
    static void watchHotUpdates();

    std::string version_;
    std::vector<AdRuleGroup> groups_;
    std::map<std::string, RuleSet> ruleSets_;
    AdBiddingPool biddingPool_;

    const AdRuleGroup* currentGroup_ = nullptr;  ///< one of groups_, or null
    RuleSet current_;                            ///< the actions of that group
};

}  // namespace ad
