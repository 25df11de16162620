#pragma once

#include <string>

class AdMobResponseEvent;

/// What a player has done, as Google Ads distinguishes it. "ad_worth_event.json" has these numbers.
enum S2SEVENT_TYPE : int {
    S2S_EVENT_NONE = 0,
    S2S_EVENT_FIRST_OPEN = 1,
    S2S_EVENT_IN_APP_PURCHASE = 2,
    S2S_EVENT_VIEW_ITEM_LIST = 3,
    S2S_EVENT_VIEW_ITEM = 4,
    S2S_EVENT_ADD_TO_CART = 5,
    S2S_EVENT_SESSION_START = 6,
    S2S_EVENT_VIEW_SEARCH_RESULTS = 7,
    S2S_EVENT_ECOMMERCE_PURCHASE = 8,
    S2S_EVENT_CUSTOM = 9,
};

/// Receives the answer to a conversion, which it must not keep. May be null.
using AdMobCallback = void (*)(AdMobResponseEvent* event);

/// Report a conversion to Google Ads as soon as the device's advertising id is known. Each conversion is sent
/// once. `callback` is called once, on the main thread, with the answer or with an error, but not before the
/// id arrives. All conversions of a run are sent with the token and link id of the first. Main thread only.
void SendFirstOpenEvent(const std::string& devToken, const std::string& linkId, AdMobCallback callback);
/// `eventType` is an S2SEVENT_TYPE.
void SendGoogleEvent(const std::string& devToken, const std::string& linkId, AdMobCallback callback,
                     int eventType);
/// `value` is in dollars.
void SendGoogleEventInAppPurchase(const std::string& devToken, const std::string& linkId,
                                  AdMobCallback callback, float value);
void SendCustomEvent(const std::string& devToken, const std::string& linkId, const std::string& eventName,
                     AdMobCallback callback);
