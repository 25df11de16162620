#include "engine_ext/texmerge/MergedFonts.h"

#include "engine/label/FontMerger.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/MergeFolder.h"
#include "engine_ext/texmerge/TexBatchService.h"

namespace mtp {

namespace {

/// Returns the font that `reducedFont` was made from, or `reducedFont` itself if the area does not know it.
std::string findSourceOf(const std::string& reducedFont, const ModAreaDat& dat) {
    for (const auto& [fntFile, font] : dat.oldFntInfo) {
        if (font.newFntName == reducedFont)
            return fntFile;
    }
    return reducedFont;
}

class MergedFonts final : public engine::FontMerger {
public:
    std::string findFont(const std::string& areaId, const std::string& fontFile,
                         const std::string& text) override {
        if (!__TextureBatchService_Enable)
            return fontFile;
        TexBatchService& service = *TexBatchService::getInstance();
        ModAreaDat& dat = service.getArea(areaId)->getData();
        if (dat.status == AreaStatus::NotMerged)
            service.requestMerge(areaId);
        // The label may already have a reduced font, which lacks the characters of another text.
        const std::string source = findSourceOf(fontFile, dat);
        const ResponseMergeFntResult merged = service.getMergeResultOfFnt(areaId, source, text);
        return merged.usable ? merged.newFntName : source;
    }

    void loadPage(const std::string& areaId, const std::string& picture) override {
        const ResponseMergeResult merged =
            TexBatchService::getInstance()->getMergeResultOfSigleImg(areaId, picture);
        for (const std::string& sheet : merged.plists)
            engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet);
    }
};

}  // namespace

void installMergedFonts() {
    static MergedFonts& fonts = *new MergedFonts;
    engine::FontMerger::install(&fonts);
}

}  // namespace mtp
