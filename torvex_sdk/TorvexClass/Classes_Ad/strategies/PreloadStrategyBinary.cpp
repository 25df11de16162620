/*
 * Keeps a window from lower_ to upper_ over the sorted units and offers the one at current_. Each
 * result moves one end of the window to current_, and the run ends once no unit lies strictly
 * between the ends.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyBinary.h"

#include <algorithm>
#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

namespace ad {

PreloadStrategyBinary::PreloadStrategyBinary(std::vector<std::string> adKeys) : adKeys_(std::move(adKeys)) {
    const auto price = [](const std::string& adKey) {
        return AdWorthUtils::getInstance()->getEcpmForAdKey(adKey);
    };
    // Units of equal price keep the order in which they were given.
    std::stable_sort(adKeys_.begin(), adKeys_.end(),
                     [&](const std::string& a, const std::string& b) { return price(a) < price(b); });
}

void PreloadStrategyBinary::start(float /*price*/) {
    const int count = static_cast<int>(adKeys_.size());
    hasCurrentAdKey_ = count > 0;
    lower_ = 0;
    current_ = count / 2;
    upper_ = count - 1;
}

void PreloadStrategyBinary::onAdPreloadSuccess() {
    // With five units the run starts at 2. A success there makes the window 2 to 4 and offers 3; a
    // failure at 3 makes it 2 to 3, and the run ends.
    lower_ = current_;
    current_ = (current_ + upper_) / 2;
    hasCurrentAdKey_ = lower_ < upper_ - 1;
}

void PreloadStrategyBinary::onAdPreloadFailed() {
    upper_ = current_;
    current_ = (current_ + lower_) / 2;
    hasCurrentAdKey_ = lower_ < upper_ - 1;
}

}  // namespace ad
