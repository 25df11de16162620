/*
 * Checks a packer that places rectangles in a fixed area under five placement rules. Small cases
 * pin down the exact place each rule chooses, and a larger random set checks what must hold under
 * each rule: nothing overlaps, free rectangles are maximal, and nothing that still fits is left
 * over. Each run goes through Placement, which inserts in its constructor and keeps the results
 * for inspection.
 */
#include "engine_ext/texmerge/rbp/MaxRects.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>

namespace rbp {

// GoogleTest finds this by argument-dependent lookup, so it has to be in the namespace of Rect and
// not in the unnamed one below.
void PrintTo(const Rect& rect, std::ostream* out) {
    *out << "(" << rect.x << ", " << rect.y << ", " << rect.width << ", " << rect.height << ")";
}

namespace {

constexpr Mode allModes[] = {Mode::ShortSide, Mode::LongSide, Mode::BestArea, Mode::BottomLeft,
                             Mode::ContactPoint};

// The comparisons are strict, so rectangles that only share an edge do not overlap: with one
// ending at x = 30 and the next starting there, 30 < 30 is false.
bool overlap(const Rect& a, const Rect& b) {
    return a.x < b.right() && b.x < a.right() && a.y < b.bottom() && b.y < a.bottom();
}

/// Inserts the sizes into an area of 100 x 100.
struct Placement {
    Placement(Mode mode, bool allowRotate, const std::vector<RectSize>& sizes)
        : area(100, 100, allowRotate), remaining(sizes.size()) {
        // remaining starts as the indices 0 to n - 1 and keeps those that found no place;
        // indices[i] tells which size placed[i] came from.
        std::iota(remaining.begin(), remaining.end(), size_t(0));
        area.insert(mode, sizes, &remaining, &placed, &indices);
    }

    MaxRects area;
    std::vector<size_t> remaining;
    std::vector<Rect> placed;
    std::vector<size_t> indices;
};

TEST(MaxRectsTest, PlacesWhereTheRuleSays) {
    constexpr bool turning = true, upright = false;
    // In the first case the 10 x 30 rectangle would end at y = 30 upright but ends at 10 when
    // turned. For 10 x 18 after 80 x 80, the strip below leaves 90 and 2 over, the one on the
    // right 10 and 82. The short side rule compares 2 with 10 and goes below; the long side rule
    // compares 90 with 82 and goes right.
    const struct {
        const char* name;
        Mode mode;
        bool allowRotate;
        std::vector<RectSize> sizes;
        std::vector<Rect> places;
    } cases[] = {
        {"lowest end", Mode::BottomLeft, turning, {{30, 10}, {10, 30}}, {{0, 0, 30, 10}, {30, 0, 30, 10}}},
        {"lowest end", Mode::BottomLeft, upright, {{30, 10}, {10, 30}}, {{0, 0, 30, 10}, {30, 0, 10, 30}}},
        {"most contact",
         Mode::ContactPoint,
         turning,
         {{30, 10}, {20, 20}},
         {{0, 0, 30, 10}, {0, 10, 20, 20}}},
        // The first leaves a strip of 100 x 20 below and one of 20 x 100 on the right.
        {"short side", Mode::ShortSide, upright, {{80, 80}, {10, 18}}, {{0, 0, 80, 80}, {0, 80, 10, 18}}},
        {"long side", Mode::LongSide, upright, {{80, 80}, {10, 18}}, {{0, 0, 80, 80}, {80, 0, 10, 18}}},
        {"too large", Mode::BottomLeft, turning, {{101, 1}, {5, 5}}, {{0, 0, 5, 5}}},
        {"empty", Mode::BottomLeft, turning, {{5, 0}, {5, 5}}, {{0, 0, 5, 5}}},
    };
    for (const auto& [name, mode, allowRotate, sizes, places] : cases)
        EXPECT_EQ(Placement(mode, allowRotate, sizes).placed, places) << name << ", turning " << allowRotate;
}

TEST(MaxRectsTest, KeepsTheLargestFreeRectangles) {
    // Free rectangles may overlap each other: these two share the area from (30, 10) to (100,
    // 100).
    const std::vector<Rect> free{{0, 10, 100, 90}, {30, 0, 70, 100}};
    EXPECT_EQ(Placement(Mode::BottomLeft, true, {{30, 10}}).area.getFreeRects(), free);
}

TEST(MaxRectsTest, FillsTheAreaWithoutOverlap) {
    std::mt19937 random(1);
    std::vector<RectSize> sizes;
    for (int i = 0; i < 120; ++i)
        sizes.push_back({1 + int(random() % 25), 1 + int(random() % 25)});

    for (const Mode mode : allModes) {
        SCOPED_TRACE(int(mode));
        const Placement result(mode, true, sizes);
        EXPECT_GT(result.placed.size(), 30u);
        EXPECT_EQ(result.placed.size() + result.remaining.size(), sizes.size());
        const std::vector<Rect>& free = result.area.getFreeRects();
        for (size_t i = 0; i < result.placed.size(); ++i) {
            const Rect& rect = result.placed[i];
            const RectSize size = sizes[result.indices[i]];
            // A placed rectangle may have been turned, so its sides are compared in sorted order.
            EXPECT_EQ(std::minmax(rect.width, rect.height), std::minmax(size.width, size.height));
            EXPECT_TRUE((Rect{0, 0, 100, 100}).contains(rect));
            for (size_t other = 0; other < i; ++other)
                EXPECT_FALSE(overlap(rect, result.placed[other]));
            for (const Rect& gap : free)
                EXPECT_FALSE(overlap(rect, gap));
        }
        for (const Rect& gap : free) {
            // The one match is the gap itself; a second would mean a duplicate or a gap nested in
            // a larger one.
            EXPECT_EQ(std::count_if(free.begin(), free.end(), [&](const Rect& f) { return f.contains(gap); }),
                      1);
            for (const size_t left : result.remaining) {
                const auto [width, height] = sizes[left];
                EXPECT_FALSE(gap.width >= width && gap.height >= height);
                EXPECT_FALSE(gap.width >= height && gap.height >= width);
            }
        }
    }
}

}  // namespace
}  // namespace rbp
