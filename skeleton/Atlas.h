#pragma once

#include <functional>
#include <map>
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
    /// The name of the image file, as written in the atlas.
    std::string name;
    engine::Size size;
    /// Null if the image cannot be loaded. The page's regions then draw nothing.
    engine::RefPtr<engine::Texture> texture;
};

/// One image within an atlas page.
struct AtlasRegion {
    std::string name;
    /// Index of the page.
    size_t page = 0;
    /// The region's rectangle, measured from the page's upper left corner. The size is as stored on the page,
    /// after any rotation.
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    /// Whether the image is stored rotated 90 degrees clockwise.
    bool rotated = false;
    /// The offset from the centre of the untrimmed image to the centre of the trimmed one,
    /// with y pointing up.
    engine::Vec2 offset;
    engine::Size originalSize;

    /// Returns the size of the trimmed image, without rotation.
    engine::Size getTrimmedSize() const {
        return rotated ? engine::Size(height, width) : engine::Size(width, height);
    }
};

/// A texture atlas: named images packed onto shared pages. FORMAT.md describes the file format.
class Atlas : public engine::RefCounted {
public:
    /// Loads an atlas, which the release pool owns. Logs an error and returns null if the file is
    /// missing or malformed.
    static Atlas* create(const std::string& file, TextureLoader& loader);
    static Atlas* create(const std::string& file);

    /// Loads the atlas file. Returns false if it is missing, has no pages or contains an invalid line.
    bool init(const std::string& file, TextureLoader& loader);
    /// Works like init(), but parses `text`. The page images are loaded from the folder of `file`.
    bool initWithText(std::string_view text, const std::string& file, TextureLoader& loader);

    /// Returns the regions in file order.
    const std::vector<AtlasRegion>& getRegions() const { return regions_; }
    /// Returns the first region with this name, or null if there is none.
    const AtlasRegion* findRegion(std::string_view name) const;
    /// Adds every region that has a texture to the engine's sprite frame cache, under its name plus ".png".
    void createSpriteFrame() const;
    const std::vector<AtlasPage>& getPages() const { return pages_; }
    const AtlasPage& getPageOf(const AtlasRegion& region) const { return pages_[region.page]; }

private:
    bool readLine(std::string_view line);

    std::vector<AtlasPage> pages_;
    std::vector<AtlasRegion> regions_;
    /// The place of the first region of each name.
    std::map<std::string, size_t, std::less<>> places_;
};

}  // namespace skeleton
