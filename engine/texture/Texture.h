#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/math/Geometry.h"
#include "engine/render/ContextResource.h"

namespace engine {

class Image;

/// An image on the GPU. After a context loss the same object is reloaded, so pointers to it stay valid.
class Texture : public RefCounted, public ContextResource {
public:
    /// Filter and wrap modes as GL constants. The defaults are GL_LINEAR and GL_CLAMP_TO_EDGE.
    struct TexParams {
        uint32_t minFilter = 0x2601;
        uint32_t magFilter = 0x2601;
        uint32_t wrapS = 0x812F;
        uint32_t wrapT = 0x812F;
    };

    /// Uploads the image. Returns false if it is null, empty or too large for the driver.
    bool initWithImage(const Image* image);
    /// Uploads raw RGBA8888 rows; null `pixels` leaves the content undefined. `contentSize` is the size in
    /// points that getContentSize() returns. Returns false if the pixel size is not positive or is too large.
    bool initWithData(const uint8_t* pixels, int pixelsWide, int pixelsHigh, const Size& contentSize,
                      bool premultiplied = true);

    /// Returns the GL texture name.
    uint32_t getName() const { return name_; }
    int getPixelsWide() const { return pixelsWide_; }
    int getPixelsHigh() const { return pixelsHigh_; }
    Size getContentSize() const { return contentSize_; }
    Size getContentSizeInPixels() const { return {float(pixelsWide_), float(pixelsHigh_)}; }
    bool hasPremultipliedAlpha() const { return premultiplied_; }

    /// Returns the path of the file that the image came from, or "".
    const std::string& getPath() const { return path_; }

    /// Sets the filter and wrap modes. Repeat wrapping is accepted for textures of any size.
    void setTexParameters(const TexParams& params);
    void generateMipmap();
    bool hasMipmaps() const { return mipmaps_; }
    /// Selects nearest-neighbour filtering.
    void setAliasTexParameters();

    /// Uploads the image again after a context loss, from its file if it has one and otherwise from a copy in
    /// memory. A texture without pixel data is only reallocated.
    void recreate() override;

protected:
    ~Texture() override;

private:
    bool create(const void* pixels, int width, int height, uint32_t format);

    uint32_t name_ = 0;
    uint32_t format_ = 0;
    int pixelsWide_ = 0;
    int pixelsHigh_ = 0;
    Size contentSize_;
    TexParams params_;
    std::string path_;
    // A copy of pixels that did not come from a file, kept to restore them after a context loss.
    std::vector<uint8_t> copy_;
    bool premultiplied_ = false;
    bool fromFile_ = false;
    bool mipmaps_ = false;
};

}  // namespace engine
