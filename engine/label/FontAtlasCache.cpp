#include "engine/label/FontAtlasCache.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <memory>
#include <utility>
#include <vector>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/files/FileUtils.h"
#include "engine/label/BitmapFont.h"

namespace engine {

namespace {

// Unused atlases are evicted at this cache size, because animating a font size creates one every frame.
constexpr size_t mostIdleGlyphAtlases = 24;

// Larger text is rendered at this size and scaled up.
constexpr float largestGlyphSize = 400;

// Glyphs are rendered at screen resolution rather than design resolution, or they would look blurred.
float pixelsPerPoint() {
    const View* view = Director::getInstance()->getView();
    return view ? std::clamp(view->getScaleY(), 1.0f, 4.0f) : 1;
}

std::string keyOf(float a, float b, const std::string& name) {
    char numbers[100];
    std::snprintf(numbers, sizeof(numbers), "%.2f %.2f ", a, b);
    return numbers + name;
}

void removeUnusedFrom(RefMap<GlyphAtlas>* atlases) {
    std::vector<std::string> unused;
    for (const auto& [key, atlas] : *atlases) {
        if (atlas->getReferenceCount() == 1)
            unused.push_back(key);
    }
    for (const std::string& key : unused)
        atlases->erase(key);
}

}  // namespace

FontAtlasCache* FontAtlasCache::getInstance() {
    static auto* instance = new FontAtlasCache();
    return instance;
}

FontAtlas* FontAtlasCache::getBitmapFont(const std::string& path, const std::string& mergeId,
                                         Vec2 imageOffset) {
    const std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
    if (fullPath.empty())
        return nullptr;
    const std::string key = keyOf(imageOffset.x, imageOffset.y, fullPath);
    if (FontAtlas* known = bitmapFonts_.at(key))
        return known;
    BitmapFont* font = BitmapFont::create(path, imageOffset);
    FontAtlas* atlas = font ? font->createFontAtlas(mergeId) : nullptr;
    if (atlas)
        bitmapFonts_.insert(key, atlas);
    return atlas;
}

FontAtlas* FontAtlasCache::getFontFile(const std::string& path, float size, int outlineSize) {
    return getGlyphAtlas(Source::File, path, size, outlineSize);
}

FontAtlas* FontAtlasCache::getSystemFont(const std::string& name, float size, int outlineSize) {
    return getGlyphAtlas(Source::System, name, size, outlineSize);
}

FontAtlas* FontAtlasCache::getGlyphAtlas(Source source, const std::string& name, float size,
                                         int outlineSize) {
    // This order of min and max also turns NaN into a valid size.
    const float points = std::max(1.0f, std::min(size, largestGlyphSize));
    const float resolution = std::min(pixelsPerPoint(), largestGlyphSize / points);
    const float pixels = points * resolution;
    const int outline = static_cast<int>(std::lround(std::clamp(outlineSize, 0, 100) * resolution));

    const std::string key =
        keyOf(pixels, static_cast<float>(outline), (source == Source::File ? "file " : "system ") + name);
    // The labels that use a full atlas keep it. The next ones get a new one, or they would lack letters.
    if (GlyphAtlas* known = glyphAtlases_.at(key); known && !known->isFull())
        return known;
    if (glyphAtlases_.size() >= mostIdleGlyphAtlases)
        removeUnusedFrom(&glyphAtlases_);

    GlyphSource& glyphs = GlyphSource::current();
    std::unique_ptr<GlyphFont> font = source == Source::File ? glyphs.openFile(name, pixels, outline)
                                                             : glyphs.openSystemFont(name, pixels, outline);
    if (!font)
        return nullptr;
    const RefPtr<GlyphAtlas> atlas = adopt(new GlyphAtlas(std::move(font), pixels, outline));
    glyphAtlases_.insert(key, atlas.get());
    return atlas.get();
}

void FontAtlasCache::clear() {
    bitmapFonts_.clear();
    glyphAtlases_.clear();
}

}  // namespace engine
