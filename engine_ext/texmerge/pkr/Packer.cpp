/*
 * Spreads sprites over atlas pages and keeps the required space around them. compute_results()
 * pads the sizes and drops what cannot fit, then calls layOutPage() until no sprite remains. That
 * method tries a page of estimated size with rbp::MaxRects and enlarges it until everything fits
 * or the limit is reached; what is left over goes to the next page. Sprites are referred to by
 * their index in the input throughout, so the size list must stay parallel to the sprite list.
 */
#include "engine_ext/texmerge/pkr/Packer.h"

#include <algorithm>
#include <bit>
#include <cassert>
#include <cmath>
#include <utility>

#include "engine/base/Log.h"

namespace pkr {

namespace {

// The ring around each sprite takes up one pixel on either side of the gap.
constexpr int32_t smallestSpacing = 2;

}  // namespace

// Padding is clamped before the addition, so a negative value counts as 0 and a huge one cannot
// overflow. The default padding of 2 gives a spacing of 4.
Packer::Packer(const PackCfg& cfg)
    : mode_(pack_mode(cfg.mode)),
      allowRotation_(cfg.allowRotation),
      isFixed_(cfg.maxWidth > 0 && cfg.maxHeight > 0 && !cfg.maxIsLimit),
      keepPageSize_(cfg.keepPageSize),
      spacing_(std::clamp(cfg.padding, 0, largestSide) + smallestSpacing) {
    // Enlarging happens after the layout, so the limit is lowered in advance: with a scale of 2,
    // pages are laid out up to 2048 and end up at 4096. A scale below 1 does not raise it.
    const auto largest = static_cast<int32_t>(float(largestSide) / std::max(cfg.scale, 1.0f));
    const bool isLimited = isFixed_ || cfg.maxIsLimit;
    largest_.width = isLimited && cfg.maxWidth > 0 ? std::min(cfg.maxWidth, largest) : largest;
    largest_.height = isLimited && cfg.maxHeight > 0 ? std::min(cfg.maxHeight, largest) : largest;
}

std::optional<rbp::Mode> Packer::pack_mode(std::string_view name) {
    using rbp::Mode;
    constexpr std::pair<std::string_view, Mode> modes[] = {
        {"auto", Mode::BottomLeft},        {"short-side", Mode::ShortSide},
        {"long-side", Mode::LongSide},     {"best-area", Mode::BestArea},
        {"bottom-left", Mode::BottomLeft}, {"contact-point", Mode::ContactPoint},
    };
    for (const auto& [known, mode] : modes) {
        if (known == name)
            return mode;
    }
    return std::nullopt;
}

std::vector<Result> Packer::compute_results(std::vector<Sprite> sprites) const {
    if (!mode_) {
        engine::log("Packer: the mode is unknown");
        return {};
    }
    std::vector<rbp::RectSize> sizes;
    std::vector<size_t> remaining;
    for (const Sprite& sprite : sprites) {
        // Sizes are stored for rejected sprites too. Otherwise the indices in `remaining` would
        // point to the wrong sprites.
        sizes.push_back(paddedSize(sprite));
        if (fits(sizes.back()))
            remaining.push_back(sizes.size() - 1);
        else
            engine::log("Packer: %s is too large for a page", sprite.name.c_str());
    }

    std::vector<Result> pages;
    // This ends because fits() let through only sprites that an empty page of the largest size can
    // take, so each round places at least one.
    while (!remaining.empty()) {
        const Layout layout = layOutPage(sizes, &remaining);
        Result page{layout.page.width, layout.page.height, {}};
        rbp::RectSize used;
        for (size_t i = 0; i < layout.placed.size(); ++i) {
            const rbp::Rect& place = layout.placed[i];
            Sprite& sprite = page.sprites.emplace_back(std::move(sprites[layout.indices[i]]));
            // A padded rectangle has its space on the right and below, so the shift supplies the
            // left and upper border. With a spacing of 4, a sprite 10 wide at x 0 covers 4 to 14,
            // and its neighbour at x 14 starts at 18.
            sprite.pageX = place.x + spacing_;
            sprite.pageY = place.y + spacing_;
            // A turned rectangle shows by its changed width. If the padded size is square, both
            // orientations are the same rectangle and the sprite counts as not turned.
            sprite.placedRotated = place.width != sizes[layout.indices[i]].width;
            used = {std::max(used.width, place.right()), std::max(used.height, place.bottom())};
        }
        if (!isFixed_ && !keepPageSize_) {
            // The used extent already contains the right-hand space, so only the shift is added:
            // one sprite 10 wide gives 14 + 4 = 18.
            page.width = used.width + spacing_;
            page.height = used.height + spacing_;
        }
        pages.push_back(std::move(page));
    }
    return pages;
}

rbp::RectSize Packer::paddedSize(const Sprite& sprite) const {
    return {sprite.width + spacing_, sprite.height + spacing_};
}

bool Packer::fits(rbp::RectSize padded) const {
    // The same border is subtracted from the area in layOutPage(). The two must agree, or a sprite
    // accepted here might never be placed.
    const int32_t width = largest_.width - spacing_, height = largest_.height - spacing_;
    return (padded.width <= width && padded.height <= height) ||
           (allowRotation_ && padded.height <= width && padded.width <= height);
}

rbp::RectSize Packer::calculate_initial_size(const std::vector<rbp::RectSize>& sizes,
                                             const std::vector<size_t>& remaining) const {
    if (isFixed_)
        return largest_;
    // Summed as double, since the total of many sprites can exceed 32 bits.
    double area = 0;
    for (const size_t index : remaining)
        area += double(sizes[index].width) * sizes[index].height;
    // The first guess is a square of the total area, rounded up to a power of two: an area of 1960
    // gives 45, then 64. Waste and borders are ignored, as grow() makes up for them. The cap keeps
    // the conversion in range.
    const auto side = static_cast<int32_t>(std::min(std::ceil(std::sqrt(area)), double(largestSide)));
    const auto power = static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(side)));
    return {std::min(power, largest_.width), std::min(power, largest_.height)};
}

bool Packer::grow(rbp::RectSize* page) const {
    const bool isWidest = page->width >= largest_.width, isHighest = page->height >= largest_.height;
    if (isWidest && isHighest)
        return false;
    // The shorter side grows, and the width if both are equal: 64x64 becomes 128x64, then 128x128.
    // Once one side is at its limit, only the other grows.
    if (isHighest || (!isWidest && page->width <= page->height))
        page->width = std::min(page->width * 2, largest_.width);
    else
        page->height = std::min(page->height * 2, largest_.height);
    return true;
}

Packer::Layout Packer::layOutPage(const std::vector<rbp::RectSize>& sizes,
                                  std::vector<size_t>* remaining) const {
    Layout layout;
    layout.page = calculate_initial_size(sizes, *remaining);
    std::vector<size_t> left;
    do {
        // Every attempt starts again with all remaining sprites, because a layout for a smaller
        // page is not extended. Sprites are left for another page only when this one cannot grow
        // further, which for a fixed size is after the first attempt.
        left = *remaining;
        rbp::MaxRects area(layout.page.width - spacing_, layout.page.height - spacing_, allowRotation_);
        area.insert(*mode_, sizes, &left, &layout.placed, &layout.indices);
    } while (!left.empty() && grow(&layout.page));
    assert(!layout.placed.empty() && "every remaining sprite fits on an empty page");
    *remaining = std::move(left);
    return layout;
}

}  // namespace pkr
