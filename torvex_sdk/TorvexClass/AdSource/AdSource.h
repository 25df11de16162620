#pragma once

#include <string>

#include <nlohmann/json_fwd.hpp>

namespace adsource {

/// Who told where an install came from. The numbers are part of the stored keys and records.
enum AdSourceFromType : int {
    FROM_FACEBOOK_API = 0,
    FROM_S2S_API = 1,  ///< the maker's own attribution service
    FROM_GOOGLE_REFERRER_BROADCAST =
        2,  ///< No record has this type: both referrers are recorded as the next.
    FROM_GOOGLE_REFERRER = 3,
    FROM_GOOGLE_S2S = 4,  ///< the answer to the first launch that was reported to Google Ads
    FROM_ADJUST = 5,
    FROM_FACEBOOK_CONTENT_PROVIDER = 6,
    FROM_NONE = 99,
};

/// What one source tells about an install. The texts come from strangers, so they may hold any bytes.
struct AdSource {
    AdSourceFromType fromType = FROM_NONE;
    std::string channel = {};  ///< the network, by the name that this source uses for it
    std::string subChannelFrom = {};
    std::string subChannelCreative = {};
    std::string country = {};
    float price = 0;
    std::string campaignId = {};
    std::string fbDeeplink = {};

    /// Reads what toJson() has written. A record without its type changes nothing, and any other member that
    /// is missing becomes empty.
    void initWithJsonObject(const nlohmann::json& object);
    nlohmann::json toJson() const;

    /// Returns how reliable the source is; the highest number wins. A record of no source has 0.
    int getPriority() const;
    static int getPriorityByFromType(AdSourceFromType fromType);
    /// Returns the number of the channel's network: 12 stands for an unknown one, and 13 for none.
    int getChannelPlatform() const;
    /// Returns the deep link, without the parts that other members repeat if it is longer than 100 bytes, and
    /// cut if it still is.
    std::string getProcessedFbDeeplink() const;

    bool operator==(const AdSource&) const = default;
};

}  // namespace adsource
