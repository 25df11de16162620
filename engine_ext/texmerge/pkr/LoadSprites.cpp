#include "engine_ext/texmerge/pkr/LoadSprites.h"

#include <algorithm>
#include <cstring>
#include <optional>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/texture/Image.h"
#include "engine_ext/texmerge/rbp/MaxRects.h"

namespace pkr {

namespace {

using engine::Image;
using rbp::Rect;

// A damaged sheet may have any number of frames, each as large as its texture. These limits keep it from
// taking all memory or hours of work.
constexpr size_t mostSprites = 4000;
constexpr int64_t mostPixels = 64 << 20;

/// Returns the RGBA pixels of the region and of a ring of one pixel around it. Those outside the image are
/// transparent.
std::vector<uint8_t> cutBlock(const Image& image, const Rect& region) {
    const Rect block{region.x - 1, region.y - 1, region.width + 2, region.height + 2};
    std::vector<uint8_t> pixels(size_t(block.width) * size_t(block.height) * 4);
    const size_t channels = image.getFormat() == Image::Format::RGBA8888 ? 4 : 3;
    const int left = std::max(block.x, 0), right = std::min(block.right(), image.getWidth());
    for (int y = std::max(block.y, 0); y < std::min(block.bottom(), image.getHeight()); ++y) {
        const uint8_t* from =
            image.getData() + (size_t(y) * size_t(image.getWidth()) + size_t(left)) * channels;
        uint8_t* to = &pixels[(size_t(y - block.y) * size_t(block.width) + size_t(left - block.x)) * 4];
        for (int x = left; x < right; ++x, from += channels, to += 4) {
            std::memcpy(to, from, channels);
            if (channels == 3)
                to[3] = 255;
        }
    }
    return pixels;
}

/// Continues a picture into the ring around it, at half strength.
void fadeOut(Sprite* sprite) {
    const int width = sprite->width + 2, height = sprite->height + 2;
    const auto pixelAt = [&](int x, int y) {
        return &sprite->block[(size_t(y) * size_t(width) + size_t(x)) * 4];
    };
    for (int y = 0; y < height; ++y) {
        const bool isWholeRow = y == 0 || y == height - 1;
        for (int x = 0; x < width; x += isWholeRow ? 1 : width - 1) {
            const uint8_t* nearest = pixelAt(std::clamp(x, 1, width - 2), std::clamp(y, 1, height - 2));
            std::transform(nearest, nearest + 4, pixelAt(x, y), [](uint8_t channel) { return channel / 2; });
        }
    }
}

/// Extends the visible part of a side by a transparent pixel at either end, and then by one more if that is
/// needed to make the borders cut off it an even number, which keeps the picture's centre on a whole pixel.
void addMargin(int length, int* begin, int* end) {
    if (*end - *begin < length) {
        *begin = std::max(*begin - 1, 0);
        *end = std::min(*end + 1, length);
    }
    if ((length - (*end - *begin)) % 2 != 0)
        *begin > 0 ? --*begin : ++*end;
}

/// Describes a whole image file, and returns the part of it that is packed.
Rect deal_single_img_metrics(const Image& image, bool trim, Sprite* sprite) {
    const int width = image.getWidth(), height = image.getHeight();
    sprite->sourceSize = {float(width), float(height)};
    if (!trim)
        return {0, 0, width, height};
    const engine::Rect visible = image.getVisibleRect();
    if (visible.size.width == 0)
        return {0, 0, 1, 1};
    int left = int(visible.minX()), right = int(visible.maxX());
    int top = int(visible.minY()), bottom = int(visible.maxY());
    addMargin(width, &left, &right);
    addMargin(height, &top, &bottom);
    sprite->offset = {float(left + right - width) / 2, float(height - top - bottom) / 2};
    return {left, top, right - left, bottom - top};
}

/// Describes a frame of a sprite sheet, and returns its place in the texture, which may be anywhere.
Rect describeFrame(const Image_st& frame, Sprite* sprite) {
    sprite->offset = frame.offset;
    sprite->sourceSize = frame.sourceSize;
    sprite->rotated = frame.rotated;
    const auto toInt = [](float value) {
        return static_cast<int>(std::clamp(value, -float(Image::maxSide), float(Image::maxSide)));
    };
    return {toInt(frame.rect.minX()), toInt(frame.rect.minY()), toInt(frame.rect.size.width),
            toInt(frame.rect.size.height)};
}

/// Returns true if the image holds the region, or at least a part of it.
bool isPlausible(const Rect& region, const Image& image) {
    return region.width > 0 && region.width <= image.getWidth() && region.height > 0 &&
           region.height <= image.getHeight() && region.x < image.getWidth() && region.right() > 0 &&
           region.y < image.getHeight() && region.bottom() > 0;
}

/// Returns nullopt if the texture does not hold the picture, or if it has more than `mostPixels`.
std::optional<Sprite> cutSprite(const Image_st& source, const Image& texture, bool trim, int64_t mostPixels) {
    Sprite sprite;
    sprite.name = engine::lastPathComponent(source.name);
    sprite.scaleRatio = source.scaleRatio;
    const Rect region =
        source.fromSheet ? describeFrame(source, &sprite) : deal_single_img_metrics(texture, trim, &sprite);
    if (!isPlausible(region, texture) || int64_t(region.width) * region.height > mostPixels)
        return std::nullopt;
    sprite.width = region.width;
    sprite.height = region.height;
    sprite.block = cutBlock(texture, region);
    if (!source.fromSheet)
        fadeOut(&sprite);
    return sprite;
}

/// Returns the decoded file, or null if it cannot be read.
engine::RefPtr<Image> decode(const std::string& path) {
    engine::RefPtr<Image> image = engine::adopt(new Image());
    if (image->initWithImageFile(path))
        return image;
    engine::log("Packer: image %s cannot be read", path.c_str());
    return nullptr;
}

}  // namespace

std::vector<Sprite> loadSprites(const std::vector<Image_st>& images, bool trim) {
    std::vector<Sprite> sprites;
    std::string path;
    engine::RefPtr<Image> texture;
    int64_t pixelsLeft = mostPixels;
    for (const Image_st& image : images) {
        if (sprites.size() == mostSprites) {
            engine::log("Packer: only the first %zu pictures are packed", mostSprites);
            break;
        }
        // Frames of the same sheet follow each other, so each texture is decoded once.
        if (image.texturePath != path) {
            path = image.texturePath;
            texture = decode(path);
        }
        if (!texture)
            continue;
        std::optional<Sprite> sprite = cutSprite(image, *texture, trim, pixelsLeft);
        if (!sprite) {
            engine::log("Packer: frame %s does not lie in %s", image.name.c_str(), path.c_str());
            continue;
        }
        pixelsLeft -= int64_t(sprite->width) * sprite->height;
        sprites.push_back(std::move(*sprite));
    }
    return sprites;
}

}  // namespace pkr
