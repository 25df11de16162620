#pragma once

#include <cstddef>
#include <string>

#include "torvex_sdk/TorvexClass/conversions/GoogleAdsSenders.h"

/// What a conversion tells Google Ads.
class AdMobRequestEvent {
public:
    /// Without a `name`, the event has that of its type, which is "" for S2S_EVENT_NONE and S2S_EVENT_CUSTOM.
    explicit AdMobRequestEvent(S2SEVENT_TYPE type = S2S_EVENT_NONE, const char* name = nullptr);

    S2SEVENT_TYPE GetEventType() const { return type_; }
    /// Replaces the name, too, if the new type has one.
    void SetEventType(S2SEVENT_TYPE type);
    std::string GetEventName() const { return name_; }
    void SetEventName(const std::string& name) { name_ = name; }
    /// The dollars of S2S_EVENT_IN_APP_PURCHASE. Other types do not send them.
    float GetEventParam1Float() const { return value_; }
    void SetEventParam1Float(float value) { value_ = value; }

private:
    S2SEVENT_TYPE type_ = S2S_EVENT_NONE;
    std::string name_;
    float value_ = 0;
};

/// Sends conversions to Google Ads. Each takes two requests: one for the time, which the conversion must
/// carry, and one for the conversion. Main thread only.
class AdMobNetWork {
public:
    /// Returns the only instance, which is never destroyed. The first call creates it with these credentials,
    /// and later ones ignore theirs.
    static AdMobNetWork* getInstance(const std::string& devToken, const std::string& linkId);

    /// Sends the event once. `appVersion` is that of the install, and `osVersion` is Android's API level.
    /// `callback` may be null. It is called with the answer or an error.
    void SendAdMobEvent(const AdMobRequestEvent& event, const std::string& appVersion,
                        const std::string& osVersion, const std::string& advertisingId,
                        AdMobCallback callback) const;

private:
    struct Request {
        AdMobRequestEvent event;
        std::string appVersion;
        std::string osVersion;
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
