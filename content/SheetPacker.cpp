#include "content/SheetPacker.h"

#include <algorithm>
#include <climits>
#include <cstdint>
#include <cstring>

#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/base/Value.h"
#include "engine/files/FileUtils.h"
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

bool isClear(const Image& image, const Box& box) {
    if (image.getFormat() != Image::Format::RGBA8888)
        return false;
    for (int y = box.y; y < box.y + box.height; ++y) {
        for (int x = box.x; x < box.x + box.width; ++x) {
            if (image.getData()[(size_t(y) * image.getWidth() + x) * 4 + 3] != 0)
                return false;
        }
    }
    return true;
}

/// Returns the image's bounds without its transparent borders. The result is at least 1 x 1.
Box findVisible(const Image& image) {
    Box box{0, 0, image.getWidth(), image.getHeight()};
    while (box.height > 1 && isClear(image, {box.x, box.y + box.height - 1, box.width, 1}))
        --box.height;
    while (box.height > 1 && isClear(image, {box.x, box.y, box.width, 1}))
        ++box.y, --box.height;
    while (box.width > 1 && isClear(image, {box.x + box.width - 1, box.y, 1, box.height}))
        --box.width;
    while (box.width > 1 && isClear(image, {box.x, box.y, 1, box.height}))
        ++box.x, --box.width;
    return box;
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

engine::ValueMap describe(const Picture& picture) {
    const Box& box = picture.visible;
    const int width = picture.image->getWidth(), height = picture.image->getHeight();
    // The offset from the centre of the whole image to the centre of its trimmed part, with y up.
    const float offsetX = float(box.x) + float(box.width - width) / 2;
    const float offsetY = float(height - box.height) / 2 - float(box.y);
    engine::ValueMap frame;
    frame["textureRect"] =
        engine::Value(engine::format("{{%d,%d},{%d,%d}}", picture.x, picture.y, box.width, box.height));
    frame["textureRotated"] = engine::Value(false);
    frame["spriteOffset"] = engine::Value(engine::format("{%g,%g}", offsetX, offsetY));
    frame["spriteSourceSize"] = engine::Value(engine::format("{%d,%d}", width, height));
    return frame;
}

}  // namespace

bool packSheet(const std::vector<std::string>& paths, const std::string& page) {
    std::vector<Picture> pictures;
    for (const std::string& path : paths) {
        Picture picture{std::string(engine::lastPathComponent(path)), engine::adopt(new Image()), {}};
        if (!picture.image->initWithImageFile(path)) {
            engine::log("packSheet: %s cannot be read", path.c_str());
            return false;
        }
        picture.visible = findVisible(*picture.image);
        pictures.push_back(std::move(picture));
    }

    int width = 0, height = 0;
    if (!findPage(&pictures, &width, &height)) {
        engine::log("packSheet: no page is large enough for %s", page.c_str());
        return false;
    }

    std::vector<uint8_t> pixels(size_t(width) * height * 4);
    engine::ValueMap frames;
    for (const Picture& picture : pictures) {
        copyPixels(picture, &pixels, width);
        frames[picture.name] = engine::Value(describe(picture));
    }
    engine::ValueMap metadata;
    metadata["textureFileName"] = engine::Value(std::string(engine::lastPathComponent(page)));
    engine::ValueMap sheet;
    sheet["frames"] = engine::Value(std::move(frames));
    sheet["metadata"] = engine::Value(std::move(metadata));

    const RefPtr<Image> image = engine::adopt(new Image());
    return image->initWithRawData(pixels.data(), width, height, true) && image->saveToFile(page) &&
           engine::FileUtils::getInstance()->writeValueMapToFile(sheet,
                                                                 page.substr(0, page.rfind('.')) + ".plist");
}

}  // namespace content
