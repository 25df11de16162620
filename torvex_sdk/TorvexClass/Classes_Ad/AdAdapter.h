#pragma once

#include <string>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// One ad unit of a network. Loading and showing are not implemented yet.
class AdAdapter : public engine::Trackable {
public:
    AdAdapter(AdType type, const std::string& adKey) : type_(type), adKey_(adKey) {}

    AdType getAdType() const { return type_; }
    const std::string& getAdKey() const { return adKey_; }

    /// Whoever shows the ad of this unit reports to it with these.
    virtual void sdkCallbackOnAdShow() {}
    virtual void sdkCallbackOnAdClicked() {}
    virtual void sdkCallbackOnAdClosed() {}

private:
    AdType type_;
    std::string adKey_;
};

}  // namespace ad
