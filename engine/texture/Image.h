#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/RefCounted.h"

namespace engine {

/// A picture in memory, top row first. Any thread may decode one.
class Image : public RefCounted {
public:
    enum class Format { RGBA8888, RGB888 };

    /// More than this on either side, or in all, counts as damage.
    static constexpr int maxSide = 16384;
    static constexpr int64_t maxPixels = 64 << 20;

    /// PNG, JPEG or WebP. False, the image empty, when the file is missing or damaged. Pictures with alpha
    /// become premultiplied RGBA8888.
    bool initWithImageFile(const std::string& path);
    bool initWithImageData(const uint8_t* bytes, size_t length);
    /// Copies width * height * 4 bytes of RGBA.
    bool initWithRawData(const uint8_t* pixels, int width, int height, bool premultiplied,
                         const std::string& path = {});

    const uint8_t* getData() const { return pixels_.data(); }
    size_t getDataLength() const { return pixels_.size(); }
    int getWidth() const { return width_; }
    int getHeight() const { return height_; }
    Format getFormat() const { return format_; }
    bool hasPremultipliedAlpha() const { return premultiplied_; }
    const std::string& getFilePath() const { return path_; }
    /// Whether the pixels can be had again by reading that file.
    bool isFromFile() const { return fromFile_; }

    /// Writes a PNG, or a lossless WebP when the path ends in ".webp"; alpha is kept, as plain (not
    /// premultiplied) colour.
    bool saveToFile(const std::string& path) const;

private:
    bool decodePng(const uint8_t* bytes, size_t length);
    bool decodeJpeg(const uint8_t* bytes, size_t length);
    bool decodeWebp(const uint8_t* bytes, size_t length);
    /// Makes room for the picture; false when the size is out of bounds.
    bool allocate(int64_t width, int64_t height, Format format);
    void premultiply();
    void clear();

    std::vector<uint8_t> pixels_;
    int width_ = 0;
    int height_ = 0;
    Format format_ = Format::RGBA8888;
    bool premultiplied_ = false;
    bool fromFile_ = false;
    std::string path_;
};

}  // namespace engine
