#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine_ext/texmerge/pkr/PackCfg.h"
#include "engine_ext/texmerge/pkr/Sprite.h"
#include "engine_ext/texmerge/rbp/MaxRects.h"

namespace pkr {

/// An atlas page: its size, and the sprites on it in the order in which they were placed.
struct Result {
    int32_t width = 0;
    int32_t height = 0;
    std::vector<Sprite> sprites;
};

/// Lays out sprites on as many atlas pages as they need.
class Packer {
public:
    /// No page, scaled or not, has a longer side. Its pixels are then no more than an Image may have.
    static constexpr int32_t largestSide = 4096;

    explicit Packer(const PackCfg& cfg);

    /// Returns the placement rule with that name, or nullopt if there is none.
    static std::optional<rbp::Mode> pack_mode(std::string_view name);

    /// Distributes the sprites. Those that are too large for a page are logged and left out.
    std::vector<Result> compute_results(std::vector<Sprite> sprites) const;

private:
    /// The placed rectangles include the space to the right of each sprite and below it.
    struct Layout {
        rbp::RectSize page;
        std::vector<rbp::Rect> placed;
        std::vector<size_t> indices;
    };

    rbp::RectSize paddedSize(const Sprite& sprite) const;
    /// Returns true if a sprite of that size fits on an empty page.
    bool fits(rbp::RectSize padded) const;
    rbp::RectSize calculate_initial_size(const std::vector<rbp::RectSize>& sizes,
                                         const std::vector<size_t>& remaining) const;
    /// Doubles one side of a page. Returns false if the page is as large as it may be.
    bool grow(rbp::RectSize* page) const;
    /// Lays out the next page with as many of the remaining sprites as possible, and removes those from
    /// `*remaining`.
    Layout layOutPage(const std::vector<rbp::RectSize>& sizes, std::vector<size_t>* remaining) const;

    std::optional<rbp::Mode> mode_;
    bool allowRotation_;
    /// True if every page has the size `largest_`.
    bool isFixed_;
    bool keepPageSize_;
    /// The space between sprites, and between them and the page's border.
    int32_t spacing_;
    rbp::RectSize largest_;
};

}  // namespace pkr
