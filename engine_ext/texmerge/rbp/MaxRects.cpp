/*
 * Places rectangles in a bin by tracking its free space as a list of maximal free rectangles,
 * which may overlap each other. insert() repeatedly scores all remaining sizes against that list,
 * takes the best and hands it to place_rect(), which cuts the used area out of every free
 * rectangle it touches. A lower score is better in every mode. Each choice depends on the list
 * left by the previous one, so scoring and placing must alternate.
 */
#include "engine_ext/texmerge/rbp/MaxRects.h"

#include <algorithm>

namespace rbp {

namespace {

/// Returns how much two intervals have in common.
int32_t commonLength(int32_t begin1, int32_t end1, int32_t begin2, int32_t end2) {
    // Separate intervals give a negative difference, which counts as 0. For 0 to 10 and 6 to 20
    // the result is 4.
    return std::max(std::min(end1, end2) - std::max(begin1, begin2), 0);
}

/// If the rectangles overlap, adds the maximal parts of `free` that `used` leaves free to `*parts`, and
/// returns true.
bool split_free_node(const Rect& free, const Rect& used, std::vector<Rect>* parts) {
    // Rectangles that merely share an edge do not overlap, so such a free rectangle stays whole.
    if (used.x >= free.right() || used.right() <= free.x || used.y >= free.bottom() ||
        used.bottom() <= free.y) {
        return false;
    }
    // Each part keeps the full width or height of `free`, so parts may overlap. Using 4x3 in the
    // corner of a free 10x10 leaves 10x7 below and 6x10 to the right, which share a 6x7 corner.
    // Cutting them apart would hide room for larger rectangles.
    if (used.y > free.y)
        parts->push_back({free.x, free.y, free.width, used.y - free.y});
    if (used.bottom() < free.bottom())
        parts->push_back({free.x, used.bottom(), free.width, free.bottom() - used.bottom()});
    if (used.x > free.x)
        parts->push_back({free.x, free.y, used.x - free.x, free.height});
    if (used.right() < free.right())
        parts->push_back({used.right(), free.y, free.right() - used.right(), free.height});
    return true;
}

/// Returns true if another part contains parts[index]. Of two equal parts, only the first is redundant.
bool isRedundant(const std::vector<Rect>& parts, size_t index) {
    for (size_t i = 0; i < parts.size(); ++i) {
        // The index test decides between equal parts: without it each would rule out the other and
        // the free space would be lost. This way the last of them survives.
        if (i != index && parts[i].contains(parts[index]) && (i > index || parts[i] != parts[index]))
            return true;
    }
    return false;
}

}  // namespace

MaxRects::MaxRects(int32_t width, int32_t height, bool allowRotate)
    : binWidth_(width), binHeight_(height), allowRotate_(allowRotate), freeRects_{{0, 0, width, height}} {}

size_t MaxRects::insert(Mode mode, const std::vector<RectSize>& sizes, std::vector<size_t>* remaining,
                        std::vector<Rect>* placed, std::vector<size_t>* placedIndices) {
    // Clearing allows a caller to reuse its vectors for another attempt. Afterwards, placed[i]
    // belongs to the size with index placedIndices[i].
    placed->clear();
    placedIndices->clear();
    while (!remaining->empty()) {
        Place best;
        auto bestEntry = remaining->end();
        // The order of the input does not decide what comes next: each round compares every
        // remaining size in every free rectangle, so the work grows faster than the number of
        // sizes.
        for (auto entry = remaining->begin(); entry != remaining->end(); ++entry) {
            const Place place = score_rect(sizes[*entry], mode);
            if (place.isBetterThan(best)) {
                best = place;
                bestEntry = entry;
            }
        }
        // Nothing that remains has a place. The indices left in `remaining` tell the caller what
        // is still to be packed.
        if (bestEntry == remaining->end())
            break;
        place_rect(best.rect);
        placed->push_back(best.rect);
        // The index must be read before erase() invalidates the entry.
        placedIndices->push_back(*bestEntry);
        remaining->erase(bestEntry);
    }
    return placed->size();
}

MaxRects::Place MaxRects::score_rect(RectSize size, Mode mode) const {
    Place best;
    // An empty size gets the default Place, which insert() treats as having no place.
    if (size.width <= 0 || size.height <= 0)
        return best;
    const RectSize orientations[] = {size, {size.height, size.width}};
    for (const Rect& free : freeRects_) {
        // The first orientation is the size as given, and the turned one is tried only if rotation
        // is allowed.
        for (int i = 0; i < (allowRotate_ ? 2 : 1); ++i) {
            const RectSize turned = orientations[i];
            if (free.width < turned.width || free.height < turned.height)
                continue;
            const Place place = scorePlace(free, turned, mode);
            if (place.isBetterThan(best))
                best = place;
        }
    }
    return best;
}

MaxRects::Place MaxRects::scorePlace(const Rect& free, RectSize size, Mode mode) const {
    // A candidate always sits in the upper left corner of its free rectangle, so the remaining
    // space stays in one piece to the right and below.
    const Rect rect{free.x, free.y, size.width, size.height};
    // The braces choose the overload of minmax() that returns values. The one with two arguments
    // would return references to temporaries that are gone after this line.
    const auto [shorter, longer] = std::minmax({free.width - size.width, free.height - size.height});
    switch (mode) {
        case Mode::ShortSide:
            return {rect, shorter, longer};
        case Mode::LongSide:
            return {rect, longer, shorter};
        case Mode::BestArea:
            return {rect, free.width * free.height - size.width * size.height, shorter};
        case Mode::BottomLeft:
            // The smallest bottom edge wins, then the smallest x, which fills the bin from y 0
            // onwards.
            return {rect, rect.bottom(), rect.x};
        case Mode::ContactPoint:
            // Negated because more contact is better, while lower scores win.
            return {rect, -score_node_cp(rect)};
    }
    return {};
}

// Adds up the length of the edges that touch the bin's border or a placed rectangle. A 10x5
// rectangle in the corner of a larger empty bin scores 5 + 10 = 15. Each call visits all placed
// rectangles, which makes this mode much slower than the others.
int32_t MaxRects::score_node_cp(const Rect& rect) const {
    int32_t score = 0;
    if (rect.x == 0 || rect.right() == binWidth_)
        score += rect.height;
    if (rect.y == 0 || rect.bottom() == binHeight_)
        score += rect.width;
    for (const Rect& used : usedRects_) {
        if (used.x == rect.right() || used.right() == rect.x)
            score += commonLength(used.y, used.bottom(), rect.y, rect.bottom());
        if (used.y == rect.bottom() || used.bottom() == rect.y)
            score += commonLength(used.x, used.right(), rect.x, rect.right());
    }
    return score;
}

void MaxRects::place_rect(const Rect& rect) {
    std::vector<Rect> parts;
    // The predicate also collects the parts while it removes the rectangles that were split.
    // Afterwards no free rectangle overlaps a used one, which is what lets score_rect() check only
    // the size.
    std::erase_if(freeRects_, [&](const Rect& free) { return split_free_node(free, rect, &parts); });
    // Only the new parts can lie within another free rectangle.
    const size_t kept = freeRects_.size();
    // Survivors are the first `kept` entries, and parts added during the loop come after them.
    // Parts are compared with each other by isRedundant(), which may look at covered ones too:
    // whatever lies within a covered part is covered itself.
    for (size_t i = 0; i < parts.size(); ++i) {
        const bool isCovered = std::any_of(freeRects_.begin(), freeRects_.begin() + ptrdiff_t(kept),
                                           [&](const Rect& free) { return free.contains(parts[i]); });
        if (!isCovered && !isRedundant(parts, i))
            freeRects_.push_back(parts[i]);
    }
    usedRects_.push_back(rect);
}

}  // namespace rbp
