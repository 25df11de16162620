#pragma once

#include <map>
#include <memory>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"

namespace ad {

/// Makes all ad units, and owns them until the process ends. There is one unit for each key. Main thread
/// only.
class AdAdapterFactory {
public:
    static AdAdapterFactory* getInstance();

    /// Returns null if no unit has that key.
    AdAdapter* getAdapter(const std::string& key) const;
    /// Returns the unit with that key, whatever its type. If there is none, makes one for the pool `platform`
    /// and announces it to the Java side.
    AdAdapter* getOrCreateAdapter(AdShowType showType, const std::string& key, const std::string& platform);
    /// Does the same for the unit of a bidder, whose type the caller knows.
    AdAdapter* getOrCreateBidderAdapter(AdType type, const std::string& key, const std::string& platform);

    /// Returns the type of the units in the pool `platform`, or AdType_Unknown if the network has no such
    /// ads.
    static AdType adTypeForPlatform(AdShowType showType, const std::string& platform);

private:
    AdAdapterFactory() = default;

    std::map<std::string, std::unique_ptr<AdAdapter>> units_;
};

}  // namespace ad
