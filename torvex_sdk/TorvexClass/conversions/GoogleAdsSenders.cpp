/*
 * Turns each kind of conversion into an AdMobRequestEvent and hands it to one shared path, send().
 * That path reads the app and Android versions at once, waits for the advertising id through
 * IDFATool, and only then passes everything to AdMobNetWork. If the id never arrives, nothing is
 * sent and the callback is not called.
 */
#include "torvex_sdk/TorvexClass/conversions/GoogleAdsSenders.h"

#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/conversions/AdMobNetWork.h"
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

namespace {

void send(const std::string& devToken, const std::string& linkId, AdMobCallback callback,
          const AdMobRequestEvent& event) {
    const std::string appVersion = std::to_string(TorvexUserData::getInstance()->getFirstAppVersion());
    const std::string osVersion = std::to_string(TorvexPlatform::getAndroidAPIVersion());
    // Captures copies, since the id may arrive long after this function has returned and its
    // arguments are gone.
    IDFATool::getInstance()->getIdfa([=](const std::string& advertisingId) {
        AdMobNetWork::getInstance(devToken, linkId)
            ->SendAdMobEvent(event, appVersion, osVersion, advertisingId, callback);
    });
}

}  // namespace

void SendFirstOpenEvent(const std::string& devToken, const std::string& linkId, AdMobCallback callback) {
    send(devToken, linkId, callback, AdMobRequestEvent(S2S_EVENT_FIRST_OPEN));
}

void SendGoogleEvent(const std::string& devToken, const std::string& linkId, AdMobCallback callback,
                     int eventType) {
    send(devToken, linkId, callback, AdMobRequestEvent(static_cast<S2SEVENT_TYPE>(eventType)));
}

void SendGoogleEventInAppPurchase(const std::string& devToken, const std::string& linkId,
                                  AdMobCallback callback, float value) {
    AdMobRequestEvent event(S2S_EVENT_IN_APP_PURCHASE);
    // The amount is set before send(), which copies the event for the time when the id is known.
    event.SetEventParam1Float(value);
    send(devToken, linkId, callback, event);
}

void SendCustomEvent(const std::string& devToken, const std::string& linkId, const std::string& eventName,
                     AdMobCallback callback) {
    send(devToken, linkId, callback, AdMobRequestEvent(S2S_EVENT_CUSTOM, eventName.c_str()));
}
