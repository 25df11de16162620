#pragma once

#include <string>

#include "engine/base/RefMap.h"
#include "engine/label/FontAtlas.h"
#include "engine/math/Geometry.h"

namespace engine {

/// The fonts that labels share. What it answers belongs to it; a label that goes on using an atlas holds it.
class FontAtlasCache {
public:
    static FontAtlasCache* getInstance();

    /// Null when the font or its picture cannot be loaded. An atlas that is already there answers whatever
    /// the merge area is.
    FontAtlas* getBitmapFont(const std::string& path, const std::string& mergeId = {}, Vec2 imageOffset = {});
    /// Sizes are points; the atlas may hold larger letters, to be scaled down to that size.
    FontAtlas* getFontFile(const std::string& path, float size, int outlineSize);
    FontAtlas* getSystemFont(const std::string& name, float size, int outlineSize);

    /// Forgets all fonts, so that changed files are read again. Labels keep those that they use.
    void clear();

private:
    FontAtlasCache() = default;

    enum class Source { File, System };
    FontAtlas* getGlyphAtlas(Source source, const std::string& name, float size, int outlineSize);

    RefMap<FontAtlas> bitmapFonts_;
    RefMap<FontAtlas> glyphAtlases_;
};

}  // namespace engine
