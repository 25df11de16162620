#include "engine_ext/texmerge/pkr/Page.h"

#include <stb_image_resize.h>

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

#include "engine/base/Strings.h"

namespace pkr {

namespace {

using engine::format;
using engine::Value;
using engine::ValueMap;

// An entry of the format, which identifies the tool's project. Nothing reads it here.
constexpr char smartUpdate[] =
    "$TexturePacker:SmartUpdate:242f8fd5ea38dcf1b850f0b8ba4de465:5fa7d28e330d29207761052477e82576:"
    "693584bbba79ecadf35d6b2cf3a849c9$";

/// Copies a sprite's block, turned as the layout says, to its place on the page.
void draw(const Sprite& sprite, ptrdiff_t pageWidth, uint8_t* page) {
    const ptrdiff_t columns = sprite.width + 2, rows = sprite.height + 2;
    // Where the block's upper left pixel goes, and how far its neighbours to the right and below are from it.
    ptrdiff_t start = (sprite.pageY - 1) * pageWidth + sprite.pageX - 1;
    ptrdiff_t toRight = 1, toBelow = pageWidth;
    if (sprite.placedRotated && sprite.rotated) {
        // Counter-clockwise, which makes the picture upright again.
        start += (columns - 1) * pageWidth;
        toRight = -pageWidth;
        toBelow = 1;
    } else if (sprite.placedRotated) {
        start += rows - 1;
        toRight = pageWidth;
        toBelow = -1;
    }
    const uint8_t* from = sprite.block.data();
    for (ptrdiff_t row = 0; row < rows; ++row) {
        for (ptrdiff_t column = 0; column < columns; ++column, from += 4)
            std::memcpy(page + (start + row * toBelow + column * toRight) * 4, from, 4);
    }
}

/// Returns the length of a scaled page's side.
int scaledSide(int32_t side, float scale) {
    return std::max(static_cast<int>(float(side) * scale), 1);
}

std::vector<uint8_t> resample(const std::vector<uint8_t>& pixels, const Result& page, float scale) {
    const int width = scaledSide(page.width, scale), height = scaledSide(page.height, scale);
    std::vector<uint8_t> scaled(size_t(width) * size_t(height) * 4);
    constexpr int channels = 4, alphaChannel = 3, packedRows = 0;
    // Although the sides are rounded, the scale must be exact, or the sprites are not where the sheet says.
    const float scaleX = std::max(scale, 1 / float(page.width)),
                scaleY = std::max(scale, 1 / float(page.height));
    stbir_resize_subpixel(pixels.data(), page.width, page.height, packedRows, scaled.data(), width, height,
                          packedRows, STBIR_TYPE_UINT8, channels, alphaChannel,
                          STBIR_FLAG_ALPHA_PREMULTIPLIED, STBIR_EDGE_CLAMP, STBIR_EDGE_CLAMP,
                          STBIR_FILTER_DEFAULT, STBIR_FILTER_DEFAULT, STBIR_COLORSPACE_LINEAR, nullptr,
                          scaleX, scaleY, 0, 0);
    return scaled;
}

/// Returns two measures on a scaled page. Rounding them would move the picture, and cut off its edges.
std::string scaledText(float x, float y, float scale) {
    return format("{%g,%g}", x * scale, y * scale);
}

ValueMap describe(const Sprite& sprite, float scale) {
    auto [width, height] = std::pair(float(sprite.width), float(sprite.height));
    if (sprite.rotated)
        std::swap(width, height);
    const std::string size = scaledText(width, height, scale);
    ValueMap frame;
    frame["aliases"] = Value(engine::ValueVector());
    frame["spriteOffset"] = Value(scaledText(sprite.offset.x, sprite.offset.y, scale));
    frame["textureRotated"] = Value(sprite.rotated != sprite.placedRotated);
    frame["spriteSize"] = Value(size);
    frame["spriteSourceSize"] = Value(scaledText(sprite.sourceSize.width, sprite.sourceSize.height, scale));
    frame["textureRect"] =
        Value("{" + scaledText(float(sprite.pageX), float(sprite.pageY), scale) + "," + size + "}");
    frame["scaleRatio"] = Value(sprite.scaleRatio);
    return frame;
}

}  // namespace

engine::RefPtr<engine::Image> create_png_data(const Result& page, const std::string& path, float scale) {
    std::vector<uint8_t> pixels(size_t(page.width) * size_t(page.height) * 4);
    for (const Sprite& sprite : page.sprites)
        draw(sprite, page.width, pixels.data());
    if (scale != 1)
        pixels = resample(pixels, page, scale);
    engine::RefPtr<engine::Image> image = engine::adopt(new engine::Image());
    image->initWithRawData(pixels.data(), scaledSide(page.width, scale), scaledSide(page.height, scale), true,
                           path);
    return image;
}

ValueMap create_plist_data(const Result& page, const std::string& textureFileName, float scale) {
    ValueMap frames;
    for (const Sprite& sprite : page.sprites)
        frames[sprite.name] = Value(describe(sprite, scale));
    ValueMap metadata;
    metadata["format"] = Value(3);
    metadata["pixelFormat"] = Value("RGBA8888");
    metadata["premultiplyAlpha"] = Value(false);
    metadata["realTextureFileName"] = Value(textureFileName);
    metadata["size"] =
        Value(format("{%d,%d}", scaledSide(page.width, scale), scaledSide(page.height, scale)));
    metadata["smartupdate"] = Value(smartUpdate);
    metadata["textureFileName"] = Value(textureFileName);
    ValueMap sheet;
    sheet["frames"] = Value(std::move(frames));
    sheet["metadata"] = Value(std::move(metadata));
    return sheet;
}

}  // namespace pkr
