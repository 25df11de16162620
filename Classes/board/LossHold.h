#pragma once

/// Keeps the level from being lost, and the board from being reshuffled, for as long as it, or a copy of it,
/// exists. The celebration of a win waits for it, too.
///
/// Some things are still on their way when the board has come to rest without a move left, and may save the
/// level: hits, and moves that fly to their counter. Each takes a hold along in the callback that delivers
/// it.
class LossHold {
public:
    LossHold() { ++count_; }
    LossHold(const LossHold& /*other*/) { ++count_; }
    LossHold& operator=(const LossHold& /*other*/) = default;
    ~LossHold() { --count_; }

    /// Returns whether there is any hold.
    static bool isAny() { return count_ > 0; }

private:
    static inline int count_ = 0;
};
