#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/math/Geometry.h"

namespace engine {

/// An image in memory, stored top row first. Images may be decoded on any thread.
class Image : public RefCounted {
public:
    enum class Format { RGBA8888, RGB888 };

    /// An image that exceeds either limit is rejected as corrupt. The second one is a square with sides of
    /// 4,096 pixels, the largest texture that every phone can show.
    static constexpr int maxSide = 16384;
    static constexpr int64_t maxPixels = 16 << 20;

    /// Decodes a PNG, JPEG or WebP file. Returns false and leaves the image empty if the file is missing or
    /// corrupt. Images with alpha are converted to premultiplied RGBA8888.
    bool initWithImageFile(const std::string& path);
    bool initWithImageData(const uint8_t* bytes, size_t length);
    /// Returns the width and height that a PNG, JPEG or WebP file states, without decoding its pixels. They
    /// are 0 if it is no such file or if it exceeds a limit.
    static Size readSize(const uint8_t* bytes, size_t length);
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
    /// Returns true if the pixels can be reloaded from getFilePath().
    bool isFromFile() const { return fromFile_; }

    /// Returns the bounds of the image without its transparent borders, measured from the upper left corner.
    /// They are empty if the whole image is transparent.
    Rect getVisibleRect() const;

    /// Writes a WebP if the path ends in ".webp", a JPEG without alpha if it ends in ".jpg", and otherwise a
    /// PNG. A WebP is lossless unless `webpQuality` (0 to 100) is given. Alpha is saved as straight (not
    /// premultiplied) alpha. Returns false if the image is empty or cannot be written.
    bool saveToFile(const std::string& path, std::optional<float> webpQuality = std::nullopt) const;

private:
    /// Return false after a failure, which may leave the image half filled.
    bool decode(const uint8_t* bytes, size_t length);
    bool decodePng(const uint8_t* bytes, size_t length);
    bool decodeJpeg(const uint8_t* bytes, size_t length);
    bool decodeWebp(const uint8_t* bytes, size_t length);
    /// Sets the size and allocates the pixel buffer. Returns false if the size is out of bounds, or if
    /// nothing more is wanted.
    bool allocate(int64_t width, int64_t height, Format format);
    void premultiply();
    void clear();

    std::vector<uint8_t> pixels_;
    int width_ = 0;
    int height_ = 0;
    Format format_ = Format::RGBA8888;
    bool premultiplied_ = false;
    bool fromFile_ = false;
    /// Why the last file could not be decoded.
    std::string fault_;
    bool wantsOnlySize_ = false;
    std::string path_;
};

}  // namespace engine
