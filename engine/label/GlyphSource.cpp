#include "engine/label/GlyphSource.h"

#include "engine/label/FontAtlasCache.h"
#include "engine/label/FreeTypeGlyphSource.h"

namespace engine {

namespace {
GlyphSource* installed = nullptr;
}

void GlyphSource::install(GlyphSource* source) {
    installed = source;
    FontAtlasCache::getInstance()->clear();
}

GlyphSource& GlyphSource::current() {
    // Never destroyed: labels may still be drawn by late destructors.
    static auto& fontFiles = *new FreeTypeGlyphSource();
    return installed ? *installed : fontFiles;
}

}  // namespace engine
