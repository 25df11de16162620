#include "engine_ext/clipping/Triangulation.h"

#include <cstddef>
#include <limits>

using engine::Vec2;

namespace {

/// Triangulates by ear clipping. An ear is a convex vertex whose triangle with its two neighbours contains
/// no other vertex.
class EarClipper {
public:
    explicit EarClipper(std::span<const Vec2> polygon)
        : points_(polygon.begin(), polygon.end()), corners_(polygon.size()) {
        for (size_t i = 0; i < corners_.size(); ++i) {
            corners_[i].previous = i > 0 ? i - 1 : corners_.size() - 1;
            corners_[i].next = i + 1 < corners_.size() ? i + 1 : 0;
        }
    }

    std::vector<Vec2> clip() {
        std::vector<Vec2> triangles;
        triangles.reserve((points_.size() - 2) * 3);
        for (size_t left = points_.size(); left > 3; --left) {
            const size_t ear = findEar();
            append(&triangles, corners_[ear].previous);
            cut(ear);
        }
        append(&triangles, first_);
        return triangles;
    }

private:
    /// A vertex's links to its neighbours in the remaining polygon.
    struct Corner {
        size_t previous;
        size_t next;
        // The index at which the search for a point inside this vertex's triangle resumes. All earlier points
        // are known to be outside.
        size_t unchecked = 0;
    };

    /// Returns the first ear, or the first vertex if there is no ear.
    size_t findEar() {
        size_t i = first_;
        do {
            if (isEar(i))
                return i;
            i = corners_[i].next;
        } while (i != first_);
        return first_;
    }

    bool isEar(size_t i) {
        Corner& corner = corners_[i];
        const Vec2 a = points_[corner.previous];
        const Vec2 b = points_[i];
        const Vec2 c = points_[corner.next];
        if (!((b - a).cross(c - a) >= 0))
            return false;
        while (corner.unchecked < points_.size() && !isInside(points_[corner.unchecked], a, b, c))
            ++corner.unchecked;
        return corner.unchecked == points_.size();
    }

    /// Returns whether `p` is in the triangle. Its edges count as inside, but its vertices do not.
    static bool isInside(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
        return (a - p).cross(b - p) >= 0 && (b - p).cross(c - p) >= 0 && (c - p).cross(a - p) >= 0 &&
               p != a && p != b && p != c;
    }

    void cut(size_t i) {
        const Corner corner = corners_[i];
        corners_[corner.previous].next = corner.next;
        corners_[corner.next].previous = corner.previous;
        corners_[corner.previous].unchecked = corners_[corner.next].unchecked = 0;
        if (i == first_)
            first_ = corner.next;
        // A NaN coordinate makes isInside() ignore the removed vertex.
        points_[i].x = std::numeric_limits<float>::quiet_NaN();
    }

    /// Appends the triangle formed by vertex `i` and the two that follow it.
    void append(std::vector<Vec2>* triangles, size_t i) const {
        for (int count = 0; count < 3; ++count, i = corners_[i].next)
            triangles->push_back(points_[i]);
    }

    std::vector<Vec2> points_;
    std::vector<Corner> corners_;
    size_t first_ = 0;
};

}  // namespace

std::vector<Vec2> triangulate(std::span<const Vec2> polygon) {
    return polygon.size() < 3 ? std::vector<Vec2>() : EarClipper(polygon).clip();
}
