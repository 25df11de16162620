#include "engine_ext/facades/OrvAd.h"

#include <utility>

namespace orvprotocol {

OrvAd* OrvAd::getInstance() {
    static OrvAd* const instance = new OrvAd;
    return instance;
}

void OrvAd::setOrvAdImpl(std::shared_ptr<OrvAdImpl> implementation) {
    implementation_ = std::move(implementation);
}

// Each method copies the pointer to keep the implementation alive, because the call may replace it.

void OrvAd::show(const std::string& placement, const Callback& onDone) {
    if (const auto implementation = implementation_)
        implementation->show(placement, onDone);
}

bool OrvAd::hasVideo(const std::string& placement) {
    const auto implementation = implementation_;
    return implementation && implementation->hasVideo(placement);
}

void OrvAd::showVideo(const std::string& placement, const Callback& onReward,
                      const Callback& onClosedWithoutReward) {
    if (const auto implementation = implementation_)
        implementation->showVideo(placement, onReward, onClosedWithoutReward);
    else if (onClosedWithoutReward)
        onClosedWithoutReward();
}

void OrvAd::cancelShowCallback() {
    if (const auto implementation = implementation_)
        implementation->cancelShowCallback();
}

}  // namespace orvprotocol
