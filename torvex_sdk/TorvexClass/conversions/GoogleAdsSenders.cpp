#include "torvex_sdk/TorvexClass/conversions/GoogleAdsSenders.h"

void SendFirstOpenEvent(const std::string&, const std::string&, AdMobCallback) {}
void SendGoogleEvent(const std::string&, const std::string&, AdMobCallback, int) {}
void SendGoogleEventInAppPurchase(const std::string&, const std::string&, AdMobCallback, float) {}
void SendCustomEvent(const std::string&, const std::string&, const std::string&, AdMobCallback) {}
