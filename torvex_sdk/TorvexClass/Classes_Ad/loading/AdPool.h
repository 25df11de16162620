#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPoolPreloader.h"

namespace ad {

/// The ad units of one network for one show type, which are loaded ahead of time. Pools live until the
/// process ends. Main thread only.
class AdPool {
public:
    /// Makes the pool with its units. `name` is also the name of their network. `strategy` names the order in
    /// which they are loaded; with an unknown name the pool never loads anything. `timing` tells when load
    /// passes start the pool: "Manual" means never, "ADMOB_SPECIAL_BIND" only for players in that group, and
    /// any other text always.
    AdPool(AdShowType showType, const std::string& name, const std::vector<std::string>& adKeys,
           const std::string& strategy, const std::string& timing);

    /// Returns the units in the order of the configuration.
    const std::vector<AdAdapter*>& getUnits() const { return units_; }
    AdPoolPreloader& getPreloader() { return preloader_; }
    /// Returns whether load passes start this pool at the moment.
    bool isStartedByPasses() const;

    /// Makes all loaded ads of the pool count as not loaded.
    void resestAdapterState() const;
    /// Sorts the units by what their ads are worth, lowest first. This does not change the order in which
    /// they are loaded.
    void init();

private:
    std::vector<AdAdapter*> units_;
    AdPoolPreloader preloader_;
    const std::string timing_;
};

/// The pools of a show type or of a placement, by their names.
using AdPools = std::map<std::string, std::shared_ptr<AdPool>>;

}  // namespace ad
