#pragma once

namespace ad {

/// Chooses how ads are loaded. Strategies are not implemented yet.
class StrategyConfigUtils {
public:
    static StrategyConfigUtils* getInstance() {
        static auto* const instance = new StrategyConfigUtils();
        return instance;
    }

    /// The number of this session, counted over all runs.
    static inline int _sessionNum = 0;
    /// Whether a return to the game has begun a new session in this run.
    static inline bool _isNewSession = false;

private:
    StrategyConfigUtils() = default;
};

}  // namespace ad
