#pragma once

#include <algorithm>

/// The box around what is drawn in all frames of an animation, in whole points. It always contains the node's
/// origin.
class BakeExtent {
public:
    int getMaxXPos() const { return maxXPos_; }
    void setMaxXPos(int x) { maxXPos_ = x; }
    int getMaxYPos() const { return maxYPos_; }
    void setMaxYPos(int y) { maxYPos_ = y; }
    int getMinXPos() const { return minXPos_; }
    void setMinXPos(int x) { minXPos_ = x; }
    int getMinYPos() const { return minYPos_; }
    void setMinYPos(int y) { minYPos_ = y; }

    /// Enlarges the box so that it contains the point.
    void extendTo(int x, int y) {
        maxXPos_ = std::max(maxXPos_, x);
        maxYPos_ = std::max(maxYPos_, y);
        minXPos_ = std::min(minXPos_, x);
        minYPos_ = std::min(minYPos_, y);
    }

private:
    int maxXPos_ = 0;
    int maxYPos_ = 0;
    int minXPos_ = 0;
    int minYPos_ = 0;
};
