#include "content/SheetPacker.h"

#include <algorithm>
#include <climits>
#include <cstdint>
#include <cstring>
#include <optional>

#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/base/Value.h"
#include "engine/files/FileUtils.h"
#include "engine/math/Geometry.h"
#include "engine/texture/Image.h"

namespace content {

namespace {

using engine::Image;
using engine::RefPtr;

constexpr int gap = 2;
constexpr int smallestPage = 128;
constexpr int largestPage = 2048;

struct Box {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
};

struct Picture {
    std::string name;
    RefPtr<Image> image;
    /// The bounds of the image without its transparent borders.
    Box visible;
    /// The position of its upper left corner on the atlas page.
    int x = 0;
    int y = 0;
};

/// Returns the image's bounds without its transparent borders. The result is at least 1 x 1.
Box findVisible(const Image& image) {
    const engine::Rect visible = image.getVisibleRect();
    return {int(visible.minX()), int(visible.minY()), std::max(int(visible.size.width), 1),
            std::max(int(visible.size.height), 1)};
}

/// A skyline packer for a page of fixed width and unlimited height. It places each box as near the top as
/// possible, with a gap to its right and below it.
class Skyline {
public:
    explicit Skyline(int width) : depth_(size_t(width), gap) {}

    /// Finds a position for the box. Returns false if the page is too narrow.
    bool place(int width, int height, int* x, int* y) {
        width += gap;
        *y = INT_MAX;
        for (int left = gap; left + width <= int(depth_.size()); ++left) {
            const int top = *std::max_element(&depth_[left], &depth_[left] + width);
            if (top < *y) {
                *x = left;
                *y = top;
            }
        }
        if (*y == INT_MAX)
            return false;
        const int bottom = *y + height + gap;
        std::fill_n(&depth_[*x], width, bottom);
        height_ = std::max(height_, bottom);
        return true;
    }

    int getHeight() const { return height_; }

private:
    /// The first free row of each column.
    std::vector<int> depth_;
    int height_ = 0;
};

/// Assigns each image a position on a page of that width. Returns the page's height, or 0 if the page
/// is too narrow.
int arrange(std::vector<Picture>* pictures, int pageWidth) {
    Skyline skyline(pageWidth);
    for (Picture& picture : *pictures) {
        if (!skyline.place(picture.visible.width, picture.visible.height, &picture.x, &picture.y))
            return 0;
    }
    return skyline.getHeight();
}

/// Arranges the images on the page with the smallest area. Returns false if they fit on none.
bool findPage(std::vector<Picture>* pictures, int* width, int* height) {
    std::stable_sort(pictures->begin(), pictures->end(),
                     [](const Picture& a, const Picture& b) { return a.visible.height > b.visible.height; });
    int64_t smallestArea = INT64_MAX;
    for (int tried = smallestPage; tried <= largestPage; tried += smallestPage) {
        const int needed = arrange(pictures, tried);
        if (needed > 0 && needed <= largestPage && int64_t(tried) * needed < smallestArea) {
            smallestArea = int64_t(tried) * needed;
            *width = tried;
            *height = needed;
        }
    }
    return smallestArea != INT64_MAX && arrange(pictures, *width) > 0;
}

void copyPixels(const Picture& picture, std::vector<uint8_t>* page, int pageWidth) {
    const Box& box = picture.visible;
    const int channels = picture.image->getFormat() == Image::Format::RGBA8888 ? 4 : 3;
    for (int row = 0; row < box.height; ++row) {
        const uint8_t* from =
            picture.image->getData() + (size_t(box.y + row) * picture.image->getWidth() + box.x) * channels;
        uint8_t* to = page->data() + (size_t(picture.y + row) * pageWidth + picture.x) * 4;
        for (int column = 0; column < box.width; ++column, from += channels, to += 4) {
            std::memcpy(to, from, channels);
            if (channels == 3)
                to[3] = 255;
        }
    }
}

/// Returns the offset from the centre of the whole image to the centre of its trimmed part, with y up.
engine::Vec2 offsetOf(const Picture& picture) {
    const Box& box = picture.visible;
    return {float(box.x) + float(box.width - picture.image->getWidth()) / 2,
            float(picture.image->getHeight() - box.height) / 2 - float(box.y)};
}

engine::ValueMap describe(const Picture& picture) {
    const Box& box = picture.visible;
    const engine::Vec2 offset = offsetOf(picture);
    engine::ValueMap frame;
    frame["textureRect"] =
        engine::Value(engine::format("{{%d,%d},{%d,%d}}", picture.x, picture.y, box.width, box.height));
    frame["textureRotated"] = engine::Value(false);
    frame["spriteOffset"] = engine::Value(engine::format("{%g,%g}", offset.x, offset.y));
    frame["spriteSourceSize"] =
        engine::Value(engine::format("{%d,%d}", picture.image->getWidth(), picture.image->getHeight()));
    return frame;
}

struct Page {
    std::vector<Picture> pictures;
    int width = 0;
    int height = 0;
};

/// Packs the image files and writes the page's image to `path`. Returns nullopt if that fails.
std::optional<Page> writePage(const std::vector<std::string>& files, const std::string& path) {
    Page page;
    for (const std::string& file : files) {
        Picture picture{std::string(engine::lastPathComponent(file)), engine::adopt(new Image()), {}};
        if (!picture.image->initWithImageFile(file)) {
            engine::log("packSheet: %s cannot be read", file.c_str());
            return std::nullopt;
        }
        picture.visible = findVisible(*picture.image);
        page.pictures.push_back(std::move(picture));
    }
    if (!findPage(&page.pictures, &page.width, &page.height)) {
        engine::log("packSheet: no page is large enough for %s", path.c_str());
        return std::nullopt;
    }

    std::vector<uint8_t> pixels(size_t(page.width) * page.height * 4);
    for (const Picture& picture : page.pictures)
        copyPixels(picture, &pixels, page.width);
    const RefPtr<Image> image = engine::adopt(new Image());
    if (!image->initWithRawData(pixels.data(), page.width, page.height, true) || !image->saveToFile(path))
        return std::nullopt;
    return page;
}

std::string withExtension(const std::string& path, const char* extension) {
    return path.substr(0, path.rfind('.')) + extension;
}

}  // namespace

bool packSheet(const std::vector<std::string>& pictures, const std::string& page) {
    const std::optional<Page> packed = writePage(pictures, page);
    if (!packed)
        return false;
    engine::ValueMap frames;
    for (const Picture& picture : packed->pictures)
        frames[picture.name] = engine::Value(describe(picture));
    engine::ValueMap metadata;
    metadata["textureFileName"] = engine::Value(std::string(engine::lastPathComponent(page)));
    engine::ValueMap sheet;
    sheet["frames"] = engine::Value(std::move(frames));
    sheet["metadata"] = engine::Value(std::move(metadata));
    return engine::FileUtils::getInstance()->writeValueMapToFile(sheet, withExtension(page, ".plist"));
}

bool packAtlas(const std::vector<std::string>& pictures, const std::string& page) {
    const std::optional<Page> packed = writePage(pictures, page);
    if (!packed)
        return false;
    std::string text = engine::format("page %d %d %s\n", packed->width, packed->height,
                                      std::string(engine::lastPathComponent(page)).c_str());
    for (const Picture& picture : packed->pictures) {
        const engine::Vec2 offset = offsetOf(picture);
        text += engine::format("region %d %d %d %d %s\ntrimmed %g %g %d %d\n", picture.x, picture.y,
                               picture.visible.width, picture.visible.height, picture.name.c_str(), offset.x,
                               offset.y, picture.image->getWidth(), picture.image->getHeight());
    }
    return engine::FileUtils::getInstance()->writeDataToFile(std::vector<uint8_t>(text.begin(), text.end()),
                                                             withExtension(page, ".atlas"));
}

}  // namespace content
