#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoBase.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategy.h"

namespace ad {

/// Lets an algorithm choose some price levels for each run, and tries up to three of them. The unit at
/// position i of the pool serves price level i.
class PreloadStrategyDynamic : public PreloadStrategy {
public:
    /// The pool of the maker's own ads. They have no prices, and this strategy loads none of them.
    static constexpr const char* houseAdPool = "torvex";

    PreloadStrategyDynamic(AdShowType showType, const std::string& poolName, std::vector<std::string> adKeys);

    void saveDataBeforeStart() override;
    void start(float price) override;
    bool isNeedSubThread() const override { return algorithm_ != nullptr; }
    std::string getCurrentAdKey() override;
    void onAdPreloadSuccess() override;
    void onAdPreloadFailed() override;
    void makeRequestEndInfo(RequestInfo& info) const override;
    void reloadModel() override;

private:
    /// A number that is kept between the launches of the game.
    class Counter {
    public:
        Counter(const char* name, const std::string& pool, int missing = 0);
        int get() const { return value_; }
        void set(int value);
        /// Forgets the value for this launch only.
        void clear(int value) { value_ = value; }

    private:
        std::string key_;
        int value_;
    };

    void step(bool loaded);

    const AdShowType showType_;
    const std::vector<std::string> adKeys_;
    /// Null for houseAdPool.
    const std::shared_ptr<AlgoBase> algorithm_;

    int runsThisSession_ = 0;
    Counter preloads_;
    Counter successes_;
    Counter failures_;
    Counter maxSuccessIndex_;
    // The best unit that has loaded in this run and the cheapest that has failed, or -1.
    Counter lastMaxFilled_;
    Counter lastMinUnfilled_;

    // The current run.
    float price_ = 0;
    std::vector<int> floors_;  ///< positions in adKeys_, ascending
    std::vector<int> tried_;   ///< those of the units that were handed out
    int position_ = 0;         ///< in floors_
    int results_ = 0;
};

}  // namespace ad
