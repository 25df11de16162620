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

/// An image on the GPU. After a context loss the same object gets its content back, so pointers to it stay
/// valid: at once if it was made of pixels in memory, and otherwise when LostTextures reloads its file.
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
    /// Does the same for rows that the caller no longer needs. The texture keeps them instead of a copy.
    bool initWithPixels(std::vector<uint8_t> pixels, int pixelsWide, int pixelsHigh, const Size& contentSize,
                        bool premultiplied = true);
    /// Replaces `count` rows, from row `first` on, of a texture that was made of raw pixels.
    /// Does nothing if that has failed.
    void updateRows(int first, int count, const uint8_t* pixels);

    /// Returns the GL texture name. If the image is lost, it is reloaded first; GL's current texture unit and
    /// bindings do not change.
    uint32_t getName();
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

    /// Handles a context loss. A texture without a file is uploaded from a copy in memory, and becomes
    /// transparent if it never had pixels.
    void recreate() override;
    /// Returns true from a context loss until the image has been reloaded from its file.
    bool isLost() const { return lost_; }
    /// Uploads what has been decoded from the file of a lost image. An empty image, after a failure, makes
    /// the texture transparent.
    void restore(const Image* image);

protected:
    ~Texture() override;

private:
    bool create(const void* pixels, int width, int height, uint32_t format);
    void createTransparent();

    uint32_t name_ = 0;
    uint32_t format_ = 0;
    int pixelsWide_ = 0;
    int pixelsHigh_ = 0;
    Size contentSize_;
    TexParams params_;
    std::string path_;
    // Pixels that did not come from a file, kept to restore them after a context loss.
    std::vector<uint8_t> copy_;
    bool premultiplied_ = false;
    bool fromFile_ = false;
    bool lost_ = false;
    bool mipmaps_ = false;
};

}  // namespace engine
