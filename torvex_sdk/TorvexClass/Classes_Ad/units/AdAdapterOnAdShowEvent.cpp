#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterOnAdShowEvent.h"

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

namespace ad {
namespace {

constexpr float longestWaitForPrice = 3;

}  // namespace

void AdAdapterOnAdShowEvent::sdkCallbackOnAdShow() {
    sdkCallbackOnAdmobPaidEvent(0);  // Nothing more can come for the last ad, if it still waits.
    if (!isAdTypeAdmobAd(type_) || !AdConfig::isAdmobMediation()) {
        AdWorthUtils::getInstance()->hasDisplayPlacement(adKey_, type_);
        return;
    }
    // A bidder may have the price of its next ad before this one is recorded.
    expectedPrice_ = AdWorthUtils::getInstance()->getEcpmForAdKey(adKey_);
    engine::mainScheduler().schedule(&AdAdapterOnAdShowEvent::recordWithoutPrice, this, 0, 0,
                                     longestWaitForPrice);
}

void AdAdapterOnAdShowEvent::sdkCallbackOnAdmobPaidEvent(float price) {
    // Without the timer, the ad has been recorded already.
    if (!engine::mainScheduler().isScheduled(&AdAdapterOnAdShowEvent::recordWithoutPrice, this))
        return;
    engine::mainScheduler().unschedule(&AdAdapterOnAdShowEvent::recordWithoutPrice, this);
    if (price > 0)
        AdWorthUtils::getInstance()->hasDisplayPlacementWithPrice(adKey_, type_, price);
    else
        recordWithoutPrice(0);
}

void AdAdapterOnAdShowEvent::recordWithoutPrice(float) {
    AdWorthUtils::getInstance()->hasDisplayPlacementWithPrice(adKey_, type_, expectedPrice_);
}

}  // namespace ad
