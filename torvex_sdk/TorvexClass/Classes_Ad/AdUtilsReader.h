#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPool.h"

namespace ad {

class AdPage;

/// A unit of an ad pool.
struct AdPoolItem {
    std::string adKey;
    std::string platform;  ///< the name of the pool
    int priority = 0;      ///< the unit's place in the pool, from 0
};

/// The placements of a show type, by their names.
using AdPages = std::map<std::string, std::shared_ptr<AdPage>>;

/// Everything that serves the ads of one show type.
struct AdSection {
    AdPools pools;
    AdBidders bidders;
    /// The units of all pools, highest priority first. Equal ones are in the order of their pools' names.
    std::vector<AdPoolItem> poolItems;
    AdPages pages;
    /// The level from which the first placement shows ads. Without placements it is the largest int.
    int lowestPageLevel = 0;
};

/// Reads the part of the ad configuration that describes one show type, and creates what it describes. Main
/// thread only.
class AdUtilsReader {
public:
    /// `section` must outlive the reader.
    AdUtilsReader(AdShowType showType, const nlohmann::json& section)
        : showType_(showType), section_(section) {}

    /// What a part of the section lacks or has wrong is left out of the result. If that leaves too little to
    /// show ads, a dialog also ends the app.
    AdSection read() const;
    /// Tells AdWorthStatistic which units the section has, and creates nothing. Those of a section that was
    /// read before are forgotten. read() does that, too.
    void registerUnits() const;

    /// Returns the name of a show type's section in the ad configuration, such as "banners", or "" for the
    /// unknown type.
    static std::string getAdTypeKeyString(AdShowType showType);

private:
    /// Has the section's misspelt words logged. They have no effect.
    void checkWords() const;
    void readPoolInfo(AdSection& result) const;
    void readBiddersInfo(AdSection& result) const;
    void readPageInfo(AdSection& result) const;
    std::shared_ptr<AdPage> readPage(const std::string& name, const nlohmann::json& page,
                                     const AdSection& section) const;

    const AdShowType showType_;
    const nlohmann::json& section_;
};

}  // namespace ad
