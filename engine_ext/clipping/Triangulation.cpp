#include "engine_ext/clipping/Triangulation.h"

#include <cstddef>
#include <limits>

using engine::Vec2;

namespace {

/// Cuts off one ear after another: a corner whose triangle with its neighbours holds no other corner.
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
    /// Its neighbours in what is left of the polygon.
    struct Corner {
        size_t previous;
        size_t next;
        // Where the search for a point in the corner's triangle goes on: those before it are outside.
        size_t unchecked = 0;
    };

    /// The first ear; where there is none, the first corner.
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

    /// The edges count as inside, the corners do not.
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
        // Lies in no triangle.
        points_[i].x = std::numeric_limits<float>::quiet_NaN();
    }

    /// Three corners in a row.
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
