#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEvent.h"

namespace ad::event {

AdWorthEventUtils* AdWorthEventUtils::getInstance() {
    static auto* const instance = new AdWorthEventUtils();
    return instance;
}
AdWorthEventUtils::AdWorthEventUtils() = default;
AdWorthEventUtils::~AdWorthEventUtils() = default;
void AdWorthEventUtils::sendTotalWorthForEventByGame() {}
void AdWorthEventUtils::sendEventsInTimePoint(AWESendingTime) {}
bool AdWorthEventUtils::getEventResult(int) {
    return false;
}
bool AdWorthEventUtils::getEventHasBeSent(int) const {
    return false;
}
void AdWorthEventUtils::setFacebookEventIdxAndValue(int, float) {}
void AdWorthEventUtils::setFacebookCustomEventIdxAndValue(const std::string&, float) {}
void AdWorthEventUtils::sendTiktokEvent(const std::string&, float) {}
std::string AdWorthEventUtils::getAdjustEventTokenWithName(const std::string&) const {
    return {};
}
void AdWorthEventUtils::sendAdJustEvent(const std::string&, float) {}

}  // namespace ad::event
