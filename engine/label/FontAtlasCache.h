#pragma once

#include <string>

#include "engine/base/RefMap.h"
#include "engine/label/FontAtlas.h"
#include "engine/label/GlyphAtlas.h"
#include "engine/math/Geometry.h"

namespace engine {

/// A cache of the font atlases that labels share. The cache owns the atlases that it returns; a caller that
/// keeps using one must retain it.
class FontAtlasCache {
public:
    static FontAtlasCache* getInstance();

    /// Returns the atlas of a bitmap font, or null if the font or one of its pages cannot be loaded. A cached
    /// atlas is returned regardless of `mergeId`.
    FontAtlas* getBitmapFont(const std::string& path, const std::string& mergeId = {}, Vec2 imageOffset = {});
    /// Returns the atlas of a font file, or null if it cannot be loaded. Sizes are in points; the atlas may
    /// have been rendered at a different size, so scale its glyphs by `size` / getFontSize().
    FontAtlas* getFontFile(const std::string& path, float size, int outlineSize);
    FontAtlas* getSystemFont(const std::string& name, float size, int outlineSize);

    /// Removes the fonts whose files or pictures are in this folder, a full path that ends in "/". Labels
    /// keep the atlases that they are using.
    void removeFontsIn(const std::string& folder);
    /// Empties the cache in the same way, so that changed files are read again.
    void clear();

private:
    FontAtlasCache() = default;

    enum class Source { File, System };
    /// A font at one size. All measures are in pixels.
    struct SizedFont {
        Source source;
        std::string name;
        float size;
        int outline;

        std::string makeKey() const;
    };
    FontAtlas* getGlyphAtlas(Source source, const std::string& name, float size, int outlineSize);
    FontAtlas* getGlyphAtlas(const SizedFont& font);
    /// Returns the cached atlas, or null if there is none or if it lacks letters.
    GlyphAtlas* findGlyphAtlas(const SizedFont& font) const;

    RefMap<FontAtlas> bitmapFonts_;
    RefMap<GlyphAtlas> glyphAtlases_;
};

}  // namespace engine
