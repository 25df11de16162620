#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace rbp {

struct RectSize {
    int32_t width = 0;
    int32_t height = 0;
};

/// A rectangle with its upper left corner at (x, y). The y axis points down.
struct Rect {
    int32_t x = 0;
    int32_t y = 0;
    int32_t width = 0;
    int32_t height = 0;

    int32_t right() const { return x + width; }
    int32_t bottom() const { return y + height; }
    bool contains(const Rect& other) const {
        return other.x >= x && other.y >= y && other.right() <= right() && other.bottom() <= bottom();
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

/// What makes one place better than another.
enum class Mode {
    ShortSide,     ///< the smaller leftover side of the free rectangle is as short as possible
    LongSide,      ///< the larger leftover side is as short as possible
    BestArea,      ///< the free rectangle is as small as possible
    BottomLeft,    ///< the rectangle ends as near to the top as possible, and then as far to the left
    ContactPoint,  ///< as much of the edge as possible touches other rectangles or the border
};

/// Places rectangles in an area without overlap. It keeps the maximal free rectangles, which may overlap each
/// other, and puts each rectangle into the upper left corner of one of them.
class MaxRects {
public:
    /// If `allowRotate` is true, rectangles may be turned by 90 degrees.
    MaxRects(int32_t width, int32_t height, bool allowRotate);

    /// Places the sizes whose indices are in `*remaining`, always choosing the one that fits best next.
    /// Places as many as it can, and leaves the others in `*remaining` in their order. `*placed` receives the
    /// rectangles, with the sides swapped if they were turned, and `*placedIndices` the index of each.
    /// Returns their number.
    size_t insert(Mode mode, const std::vector<RectSize>& sizes, std::vector<size_t>* remaining,
                  std::vector<Rect>* placed, std::vector<size_t>* placedIndices);

    /// Returns the maximal free rectangles. No one contains another.
    const std::vector<Rect>& getFreeRects() const { return freeRects_; }

private:
    /// A place for one size. Lower scores are better, and the first one counts more. Without a place the
    /// rectangle is empty.
    struct Place {
        Rect rect;
        int32_t score1 = INT32_MAX;
        int32_t score2 = INT32_MAX;

        bool isBetterThan(const Place& other) const {
            return score1 < other.score1 || (score1 == other.score1 && score2 < other.score2);
        }
    };

    /// Returns the best place. On a tie the earlier free rectangle wins, and the upright rectangle.
    Place score_rect(RectSize size, Mode mode) const;
    Place scorePlace(const Rect& free, RectSize size, Mode mode) const;
    /// Returns how much of the rectangle's edge touches placed rectangles or the border.
    int32_t score_node_cp(const Rect& rect) const;
    void place_rect(const Rect& rect);

    int32_t binWidth_;
    int32_t binHeight_;
    bool allowRotate_;
    std::vector<Rect> usedRects_;
    // The order decides ties.
    std::vector<Rect> freeRects_;
};

}  // namespace rbp
