#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategy.h"

namespace ad {

/// Searches for the most expensive unit that still loads by halving the list, which it sorts by price.
class PreloadStrategyBinary : public PreloadStrategy {
public:
    explicit PreloadStrategyBinary(std::vector<std::string> adKeys);

    void start(float price) override;
    std::string getCurrentAdKey() override { return adKeys_[current_]; }
    void onAdPreloadSuccess() override;
    void onAdPreloadFailed() override;

private:
    std::vector<std::string> adKeys_;  ///< the cheapest first
    int lower_ = 0;
    int current_ = 0;
    int upper_ = 0;
};

}  // namespace ad
