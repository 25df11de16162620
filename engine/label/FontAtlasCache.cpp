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

// Once the letters of all fonts take this many pixels, all further sizes of a font share one atlas, which is
// scaled for each. No screen of the game comes near, but a scene from outside may have hundreds of sizes.
constexpr size_t mostPixelsForOwnSizes = 16 << 20;
constexpr float sharedGlyphSize = 32;

bool isCrowded() {
    return GlyphAtlas::countPixelsOfAll() > mostPixelsForOwnSizes;
}

// Glyphs are rendered at screen resolution rather than design resolution, or they would look blurred.
float pixelsPerPoint() {
    const View* view = Director::getInstance()->getView();
    return view ? std::clamp(view->getScaleY(), 1.0f, 4.0f) : 1;
}

// Keys begin with the name, which is the full path if the font is one of the game's files.
std::string keyOf(const std::string& name, float a, float b) {
    char numbers[100];
    std::snprintf(numbers, sizeof(numbers), " %.2f %.2f", a, b);
    return name + numbers;
}

bool hasPictureIn(const std::string& folder, FontAtlas& font) {
    for (int page = 0; const Texture* const picture = font.getTexture(page); ++page) {
        if (picture->getPath().starts_with(folder))
            return true;
    }
    return false;
}

template <typename Atlas, typename Condition>
void removeIf(RefMap<Atlas>* atlases, Condition isUnwanted) {
    std::vector<std::string> unwanted;
    for (const auto& [key, atlas] : *atlases) {
        if (isUnwanted(key, *atlas))
            unwanted.push_back(key);
    }
    for (const std::string& key : unwanted)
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
    const std::string key = keyOf(fullPath, imageOffset.x, imageOffset.y);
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

std::string FontAtlasCache::SizedFont::makeKey() const {
    return keyOf(name + (source == Source::File ? " file" : " system"), size, static_cast<float>(outline));
}

FontAtlas* FontAtlasCache::getGlyphAtlas(Source source, const std::string& name, float size,
                                         int outlineSize) {
    // This order of min and max also turns NaN into a valid size.
    const float points = std::max(1.0f, std::min(size, largestGlyphSize));
    // The full path, because a hot update can replace the file. System fonts may be named by a file, too.
    const FileUtils& files = *FileUtils::getInstance();
    const std::string file = files.isRegularFile(name) ? files.fullPathForFilename(name) : name;
    const auto atResolution = [&](float resolution) {
        const long outline = std::lround(std::clamp(outlineSize, 0, 100) * resolution);
        return SizedFont{source, file, points * resolution, static_cast<int>(outline)};
    };
    const SizedFont font = atResolution(std::min(pixelsPerPoint(), largestGlyphSize / points));
    if (GlyphAtlas* const known = findGlyphAtlas(font))
        return known;
    if (glyphAtlases_.size() >= mostIdleGlyphAtlases || isCrowded())
        removeIf(&glyphAtlases_,
                 [](auto&, const GlyphAtlas& atlas) { return atlas.getReferenceCount() == 1; });
    return getGlyphAtlas(isCrowded() ? atResolution(sharedGlyphSize / points) : font);
}

FontAtlas* FontAtlasCache::getGlyphAtlas(const SizedFont& font) {
    if (GlyphAtlas* const known = findGlyphAtlas(font))
        return known;
    GlyphSource& source = GlyphSource::current();
    std::unique_ptr<GlyphFont> glyphs = font.source == Source::File
                                            ? source.openFile(font.name, font.size, font.outline)
                                            : source.openSystemFont(font.name, font.size, font.outline);
    if (!glyphs)
        return nullptr;
    const RefPtr<GlyphAtlas> atlas = adopt(new GlyphAtlas(std::move(glyphs), font.size, font.outline));
    glyphAtlases_.insert(font.makeKey(), atlas.get());
    return atlas.get();
}

GlyphAtlas* FontAtlasCache::findGlyphAtlas(const SizedFont& font) const {
    // The labels that use an atlas without all letters keep it. The next ones get a new one.
    GlyphAtlas* const known = glyphAtlases_.at(font.makeKey());
    return known && !known->lacksLetters() ? known : nullptr;
}

void FontAtlasCache::removeFontsIn(const std::string& folder) {
    const auto isInFolder = [&folder](const std::string& key, const FontAtlas&) {
        return key.starts_with(folder);
    };
    removeIf(&bitmapFonts_, [&](const std::string& key, FontAtlas& font) {
        return isInFolder(key, font) || hasPictureIn(folder, font);
    });
    removeIf(&glyphAtlases_, isInFolder);
}

void FontAtlasCache::clear() {
    bitmapFonts_.clear();
    glyphAtlases_.clear();
}

}  // namespace engine
