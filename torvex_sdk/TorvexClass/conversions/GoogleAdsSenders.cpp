#include "torvex_sdk/TorvexClass/conversions/GoogleAdsSenders.h"

#include "torvex_sdk/TorvexClass/conversions/AdMobNetWork.h"
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"

namespace {

void send(const std::string& devToken, const std::string& linkId, AdMobCallback callback,
          const AdMobRequestEvent& event) {
    IDFATool::getInstance()->getIdfa([=](const std::string& advertisingId) {
        AdMobNetWork::getInstance(devToken, linkId)->SendAdMobEvent(event, advertisingId, callback);
    });
}

}  // namespace

void SendFirstOpenEvent(const std::string& devToken, const std::string& linkId, AdMobCallback callback) {
    send(devToken, linkId, callback, {.type = S2S_EVENT_FIRST_OPEN});
}

void SendGoogleEvent(const std::string& devToken, const std::string& linkId, AdMobCallback callback,
                     int eventType) {
    send(devToken, linkId, callback, {.type = static_cast<S2SEVENT_TYPE>(eventType)});
}

void SendGoogleEventInAppPurchase(const std::string& devToken, const std::string& linkId,
                                  AdMobCallback callback, float value) {
    send(devToken, linkId, callback, {.type = S2S_EVENT_IN_APP_PURCHASE, .value = value});
}

void SendCustomEvent(const std::string& devToken, const std::string& linkId, const std::string& eventName,
                     AdMobCallback callback) {
    send(devToken, linkId, callback, {.type = S2S_EVENT_CUSTOM, .customName = eventName});
}
