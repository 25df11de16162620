/*
 * Routes ad requests to a replaceable implementation through one shared object. The base
 * implementation answers at once that the ad is over, so a script waiting for a callback can
 * continue even where no ads exist.
 */
#include "engine_ext/facades/OrvAd.h"

#include <utility>

namespace orvprotocol {

void OrvAdImpl::show(const std::string& /*placement*/, const Callback& onDone) {
    if (onDone)
        onDone();
}

// Without a video no reward can be earned, so only the callback for closing without a reward runs,
// before this method returns.
void OrvAdImpl::showVideo(const std::string& /*placement*/, const Callback& /*onReward*/,
                          const Callback& onClosedWithoutReward) {
    if (onClosedWithoutReward)
        onClosedWithoutReward();
}

OrvAd* OrvAd::getInstance() {
    static OrvAd* const instance = new OrvAd;
    return instance;
}

void OrvAd::setOrvAdImpl(std::shared_ptr<OrvAdImpl> implementation) {
    // Null is replaced by the base implementation. This keeps implementation_ non-null, which the
    // forwarding methods rely on when they call through it without a check.
    implementation_ = implementation ? std::move(implementation) : std::make_shared<OrvAdImpl>();
}

// Each method copies the pointer to keep the implementation alive, because the call may replace it.

void OrvAd::show(const std::string& placement, const Callback& onDone) {
    const auto implementation = implementation_;
    implementation->show(placement, onDone);
}

bool OrvAd::hasVideo(const std::string& placement) {
    const auto implementation = implementation_;
    return implementation->hasVideo(placement);
}

void OrvAd::showVideo(const std::string& placement, const Callback& onReward,
                      const Callback& onClosedWithoutReward) {
    const auto implementation = implementation_;
    implementation->showVideo(placement, onReward, onClosedWithoutReward);
}

void OrvAd::cancelShowCallback() {
    const auto implementation = implementation_;
    implementation->cancelShowCallback();
}

}  // namespace orvprotocol
