#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategy.h"

namespace ad {

/// Starts in the middle of the list. While ads load it goes on towards the end, and while they fail towards
/// the start. It never turns.
class PreloadStrategyStatic : public PreloadStrategy {
public:
    explicit PreloadStrategyStatic(std::vector<std::string> adKeys);

    void start(float price) override;
    std::string getCurrentAdKey() override { return adKeys_[current_]; }
    void onAdPreloadSuccess() override;
    void onAdPreloadFailed() override;

private:
    const std::vector<std::string> adKeys_;
    const size_t middle_;
    size_t current_ = 0;
};

}  // namespace ad
