/*
 * Splits a polygon into triangles by cutting off one ear at a time until three corners are left.
 * The corners form a ring of indices inside a vector, so a cut only relinks two neighbours and the
 * other indices stay valid. clip() repeats findEar(), append() and cut(), and each corner
 * remembers how far its ear test got.
 */
#include "engine_ext/Triangulation.h"

#include <array>
#include <cstddef>

using engine::Vec2;

namespace {

/// A corner of what is left of the polygon, linked to its neighbours there.
struct Corner {
    Vec2 point;
    size_t previous;
    size_t next;
    // No corner before this one lies in the triangle of this corner and its neighbours.
    size_t checked = 0;
    bool cut = false;
};

class EarClipper {
public:
    explicit EarClipper(std::span<const Vec2> polygon) {
        const size_t count = polygon.size();
        corners_.reserve(count);
        for (size_t i = 0; i < count; ++i)
            corners_.push_back({polygon[i], (i + count - 1) % count, (i + 1) % count});
    }

    // Needs at least three corners, because the size minus two would wrap around for fewer. The
    // square (0,0), (1,0), (1,1), (0,1) loses its corner 0 as (0,1), (0,0), (1,0), and (1,0),
    // (1,1), (0,1) is left.
    std::vector<Vec2> clip() {
        std::vector<Vec2> triangles;
        triangles.reserve((corners_.size() - 2) * 3);
        for (size_t left = corners_.size(); left > 3; --left) {
            const size_t ear = findEar();
            append(&triangles, corners_[ear].previous);
            cut(ear);
        }
        append(&triangles, first_);
        return triangles;
    }

private:
    /// The first ear; where there is none, the first corner.
    size_t findEar() {
        size_t i = first_;
        do {
            if (isEar(&corners_[i]))
                return i;
            i = corners_[i].next;
        } while (i != first_);
        // Giving up a corner that is no ear lets clip() finish even if the polygon crosses itself.
        return first_;
    }

    bool isEar(Corner* corner) {
        const Vec2 a = corners_[corner->previous].point;
        const Vec2 b = corner->point;
        const Vec2 c = corners_[corner->next].point;
        // The negated comparison also refuses NaN coordinates.
        if (!((b - a).cross(c - a) >= 0))
            return false;
        // The reference advances the corner's own counter. It holds while the triangle is
        // unchanged, since cuts only take points away.
        for (size_t& i = corner->checked; i < corners_.size(); ++i) {
            const Vec2 p = corners_[i].point;
            const bool apart = p != a && p != b && p != c;
            if (!corners_[i].cut && apart && (a - p).cross(b - p) >= 0 && (b - p).cross(c - p) >= 0 &&
                (c - p).cross(a - p) >= 0)
                return false;
        }
        return true;
    }

    void cut(size_t i) {
        Corner& corner = corners_[i];
        Corner& previous = corners_[corner.previous];
        Corner& next = corners_[corner.next];
        corner.cut = true;
        previous.next = corner.next;
        next.previous = corner.previous;
        // Both neighbours have new triangles now, so their searches start over.
        previous.checked = next.checked = 0;
        if (i == first_)
            first_ = corner.next;
    }

    /// Three corners in a row.
    void append(std::vector<Vec2>* triangles, size_t i) const {
        for (int count = 0; count < 3; ++count, i = corners_[i].next)
            triangles->push_back(corners_[i].point);
    }

    std::vector<Corner> corners_;
    size_t first_ = 0;
};

}  // namespace

std::vector<Vec2> triangulate(std::span<const Vec2> polygon) {
    return polygon.size() < 3 ? std::vector<Vec2>() : EarClipper(polygon).clip();
}
