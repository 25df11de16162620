#pragma once

#include <string>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// Records the value of each ad that a unit shows. Under AdMob's own mediation the network reports what it
/// has paid, shortly after the ad appears. That price is recorded if it comes within 3 seconds. Main thread
/// only.
class AdAdapterOnAdShowEvent : public engine::Trackable {
public:
    AdAdapterOnAdShowEvent(AdType type, const std::string& adKey) : type_(type), adKey_(adKey) {}

    void sdkCallbackOnAdShow();
    void sdkCallbackOnAdmobPaidEvent(float price);

private:
    void recordWithoutPrice(float);

    AdType type_;
    std::string adKey_;
    float expectedPrice_ = 0;  ///< recorded if the network does not report one
};

}  // namespace ad
