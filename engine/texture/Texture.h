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

/// A picture on the GPU. After a lost context it is valid again under the same object.
class Texture : public RefCounted, public ContextResource {
public:
    /// GL constants.
    struct TexParams {
        uint32_t minFilter = 0x2601;
        uint32_t magFilter = 0x2601;
        uint32_t wrapS = 0x812F;
        uint32_t wrapT = 0x812F;
    };

    /// Uploads the picture; false without pixels.
    bool initWithImage(const Image* image);
    /// Uploads raw RGBA8888 rows (null leaves the content open). `contentSize` is the size in points that
    /// users see.
    bool initWithData(const uint8_t* pixels, int pixelsWide, int pixelsHigh, const Size& contentSize,
                      bool premultiplied = true);

    /// The GL name.
    uint32_t getName() const { return name_; }
    int getPixelsWide() const { return pixelsWide_; }
    int getPixelsHigh() const { return pixelsHigh_; }
    Size getContentSize() const { return contentSize_; }
    Size getContentSizeInPixels() const { return {float(pixelsWide_), float(pixelsHigh_)}; }
    bool hasPremultipliedAlpha() const { return premultiplied_; }

    /// The file that the picture came from, or "".
    const std::string& getPath() const { return path_; }

    /// Accepted on textures of any size, repeat wrapping included.
    void setTexParameters(const TexParams& params);
    const TexParams& getTexParameters() const { return params_; }
    void generateMipmap();
    bool hasMipmaps() const { return mipmaps_; }
    /// Nearest and linear filtering.
    void setAliasTexParameters();
    void setAntiAliasTexParameters();

    /// Uploads the picture again after the GL context was lost: one of a file from its file, others from a
    /// copy. Without content the texture gets its room.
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
    // Pixels that no file holds, for a lost context.
    std::vector<uint8_t> copy_;
    bool premultiplied_ = false;
    bool fromFile_ = false;
    bool mipmaps_ = false;
};

}  // namespace engine
