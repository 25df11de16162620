#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterOnAdShowEvent.h"

#include "engine/app/Director.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

namespace ad {
namespace {

constexpr float longestWaitForPrice = 3;

engine::Scheduler& scheduler() {
    return *engine::Director::getInstance()->getScheduler();
}

}  // namespace

void AdAdapterOnAdShowEvent::sdkCallbackOnAdShow() {
    if (isAdTypeAdmobAd(type_) && AdConfig::isAdmobMediation())
        scheduler().schedule(&AdAdapterOnAdShowEvent::recordWithoutPrice, this, 0, 0, longestWaitForPrice);
    else
        recordWithoutPrice(0);
}

void AdAdapterOnAdShowEvent::sdkCallbackOnAdmobPaidEvent(float price) {
    // Without the timer, the ad has been recorded already.
    if (!scheduler().isScheduled(&AdAdapterOnAdShowEvent::recordWithoutPrice, this))
        return;
    scheduler().unschedule(&AdAdapterOnAdShowEvent::recordWithoutPrice, this);
    if (price > 0)
        AdWorthUtils::getInstance()->hasDisplayPlacementWithPrice(adKey_, type_, price);
    else
        recordWithoutPrice(0);
}

void AdAdapterOnAdShowEvent::recordWithoutPrice(float) {
    AdWorthUtils::getInstance()->hasDisplayPlacement(adKey_, type_);
}

}  // namespace ad
