/*
 * Lets labels draw with the reduced fonts of their merge area. Until the service has a usable one,
 * the label gets its original font file back. Asking for a font in an area that is not merged also
 * requests the merge, so showing text is enough to start one.
 */
#include "engine_ext/texmerge/MergedFonts.h"

#include "engine/label/FontMerger.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/MergeFolder.h"
#include "engine_ext/texmerge/TexBatchService.h"

namespace mtp {

namespace {

class MergedFonts final : public engine::FontMerger {
public:
    std::string findFont(const std::string& areaId, const std::string& fontFile,
                         const std::string& text) override {
        if (!__TextureBatchService_Enable)
            return fontFile;
        TexBatchService& service = *TexBatchService::getInstance();
        if (service.getArea(areaId)->getData().status == AreaStatus::NotMerged)
            service.requestMerge(areaId);
        const ResponseMergeFntResult merged = service.getMergeResultOfFnt(areaId, fontFile, text);
        return merged.usable ? merged.newFntName : fontFile;
    }

    void loadPage(const std::string& areaId, const std::string& picture) override {
        const ResponseMergeResult merged =
            TexBatchService::getInstance()->getMergeResultOfSigleImg(areaId, picture);
        // If the service names no sheets for the picture, nothing is loaded.
        for (const std::string& sheet : merged.plists)
            engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet);
    }
};

}  // namespace

void installMergedFonts() {
    // The object is never destroyed, so the pointer handed to the engine stays valid even while
    // static objects are torn down at exit.
    static MergedFonts& fonts = *new MergedFonts;
    engine::FontMerger::install(&fonts);
}

}  // namespace mtp
