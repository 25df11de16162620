/*
 * Walks from the middle of the list in one direction, which the first result decides; a result
 * that points the other way ends the run.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyStatic.h"

#include <utility>

namespace ad {

// The empty list is tested first because size() - 1 would wrap around. Four units start at
// position 1, five at 2.
PreloadStrategyStatic::PreloadStrategyStatic(std::vector<std::string> adKeys)
    : adKeys_(std::move(adKeys)), middle_(adKeys_.empty() ? 0 : (adKeys_.size() - 1) / 2) {}

void PreloadStrategyStatic::start(float /*price*/) {
    current_ = middle_;
    hasCurrentAdKey_ = !adKeys_.empty();
}

void PreloadStrategyStatic::onAdPreloadSuccess() {
    // Below the middle, earlier units have failed, so a success there ends the run.
    hasCurrentAdKey_ = current_ >= middle_ && current_ + 1 < adKeys_.size();
    if (hasCurrentAdKey_)
        current_++;
}

void PreloadStrategyStatic::onAdPreloadFailed() {
    hasCurrentAdKey_ = current_ <= middle_ && current_ > 0;
    if (hasCurrentAdKey_)
        current_--;
}

}  // namespace ad
