#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"
#include "engine/texture/Texture.h"

namespace skeleton {

class TextureLoader;

struct AtlasPage {
    /// The picture file as the atlas names it.
    std::string name;
    engine::Size size;
    /// Null when there is no such picture; its regions then draw nothing.
    engine::RefPtr<engine::Texture> texture;
};

/// One picture on a page.
struct AtlasRegion {
    std::string name;
    /// Index of the page.
    size_t page = 0;
    /// Where it lies on the page, from the upper left corner, with its size as it lies there.
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    /// The picture lies turned by 90 degrees clockwise.
    bool rotated = false;
    /// From the middle of the untrimmed picture to the middle of what is left; y runs upwards.
    engine::Vec2 offset;
    engine::Size originalSize;

    /// The size of what is left after trimming, upright.
    engine::Size getTrimmedSize() const {
        return rotated ? engine::Size(height, width) : engine::Size(width, height);
    }
};

/// Pictures by name on shared pages. The layout of its files is written down in FORMAT.md.
class Atlas : public engine::RefCounted {
public:
    /// Owned by the release pool; null, with a log line, when the file is missing or broken.
    static Atlas* create(const std::string& file, TextureLoader& loader);
    static Atlas* create(const std::string& file);

    /// False when there is no such file or it has a line that cannot be understood.
    bool init(const std::string& file, TextureLoader& loader);
    /// The same from text; the pages stand beside `file`.
    bool initWithText(std::string_view text, const std::string& file, TextureLoader& loader);

    /// In the order of the file.
    const std::vector<AtlasRegion>& getRegions() const { return regions_; }
    /// The first region of that name, or null.
    const AtlasRegion* findRegion(std::string_view name) const;
    /// Puts every picture into the engine's sprite-frame cache, as its name followed by ".png".
    void createSpriteFrame() const;
    const AtlasPage& getPageOf(const AtlasRegion& region) const { return pages_[region.page]; }

private:
    bool readLine(std::string_view line);

    std::vector<AtlasPage> pages_;
    std::vector<AtlasRegion> regions_;
};

}  // namespace skeleton
