#pragma once

#include <cstddef>
#include <string>

#include "torvex_sdk/TorvexClass/conversions/GoogleAdsSenders.h"

/// What a conversion tells Google Ads.
struct AdMobRequestEvent {
    S2SEVENT_TYPE type;
    std::string customName = {};  ///< for S2S_EVENT_CUSTOM; each other type has a name of its own
    float value = 0;              ///< in dollars, for S2S_EVENT_IN_APP_PURCHASE
};

/// Sends conversions to Google Ads. Each takes two requests: one for the time, which the conversion must
/// carry, and one for the conversion. Main thread only.
class AdMobNetWork {
public:
    /// Returns the only instance, which is never destroyed. The first call creates it with these credentials,
    /// and later ones ignore theirs.
    static AdMobNetWork* getInstance(const std::string& devToken, const std::string& linkId);

    /// Sends the event once. `callback` may be null. It is called with the answer or an error, unless the
    /// answer about the time is not JSON, which drops the event.
    void SendAdMobEvent(const AdMobRequestEvent& event, const std::string& advertisingId,
                        AdMobCallback callback) const;

private:
    struct Request {
        AdMobRequestEvent event;
        std::string advertisingId;
        AdMobCallback callback;
    };

    AdMobNetWork(std::string devToken, std::string linkId);

    /// Asks the time service with this index, and the next one if it fails.
    void GetUnixTimeAndIP(const Request& request, size_t service) const;
    void PaseTimeSeverData(const Request& request, size_t service, const std::string& body) const;
    void SendS2SRequest(const Request& request, int time) const;
    std::string makeUrl(const Request& request, int time) const;

    const std::string devToken_;
    const std::string linkId_;
};
