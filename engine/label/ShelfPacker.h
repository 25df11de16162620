#pragma once

#include <algorithm>

namespace engine {

/// Packs small images into an atlas page, row by row, with one empty pixel between them.
class ShelfPacker {
public:
    ShelfPacker(int width, int height) : width_(width), height_(height) {}

    /// Reserves space for an image and stores its upper left corner in `x` and `y`. Returns false if it
    /// does not fit.
    bool place(int width, int height, int* x, int* y) {
        if (x_ + width + 1 > width_) {
            x_ = 1;
            y_ += rowHeight_ + 1;
            rowHeight_ = 0;
        }
        if (x_ + width + 1 > width_ || y_ + height + 1 > height_)
            return false;
        *x = x_;
        *y = y_;
        x_ += width + 1;
        rowHeight_ = std::max(rowHeight_, height);
        return true;
    }

    /// Returns the height of the part of the page that is in use.
    int getUsedHeight() const { return y_ + rowHeight_ + 1; }

private:
    int width_;
    int height_;
    int x_ = 1;
    int y_ = 1;
    int rowHeight_ = 0;
};

}  // namespace engine
