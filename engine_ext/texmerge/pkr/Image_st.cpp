/*
 * Turns sprite sheet descriptions into a list of pictures for the packer. CreateImages() reads a
 * sheet, finds its image through findTextureOfSheet(), picks the entry names that suit the sheet's
 * format, and appends one Image_st for each wanted frame. Image pixels are not decoded here; an
 * entry only says where they are.
 */
#include "engine_ext/texmerge/pkr/Image_st.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/PropertyList.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/texmerge/MergeUtils.h"

namespace pkr {

namespace {

using engine::entryOf;
using engine::numbersOf;
using engine::ValueMap;

/// The names of a frame's entries, which depend on the sheet's format.
struct FrameKeys {
    const char* rect;
    const char* offset;
    const char* sourceSize;
    const char* rotated;
};

constexpr int newestFormat = 3;
constexpr FrameKeys newestKeys{"textureRect", "spriteOffset", "spriteSourceSize", "textureRotated"};
constexpr FrameKeys olderKeys{"frame", "offset", "sourceSize", "rotated"};

Image_st createImageSt(const std::string& name, const ValueMap& frame, const FrameKeys& keys) {
    Image_st image;
    image.name = name;
    image.fromSheet = true;
    image.rotated = entryOf(frame, keys.rotated).asBool();
    auto [x, y, width, height] = numbersOf<4>(entryOf(frame, keys.rect));
    // The sheet gives the size of the upright picture, while `rect` must be the area taken up in
    // the texture. A rotated frame listed as 30 wide and 50 high covers 50 by 30 pixels there. The
    // source size below stays upright.
    if (image.rotated)
        std::swap(width, height);
    image.rect = {x, y, width, height};
    const auto [offsetX, offsetY] = numbersOf<2>(entryOf(frame, keys.offset));
    image.offset = {offsetX, offsetY};
    const auto [sourceWidth, sourceHeight] = numbersOf<2>(entryOf(frame, keys.sourceSize));
    image.sourceSize = {sourceWidth, sourceHeight};
    return image;
}

}  // namespace

std::string findTextureOfSheet(const std::string& plist, const ValueMap& sheet) {
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    const ValueMap& metadata = entryOf(sheet, "metadata").asValueMap();
    const std::string name = entryOf(metadata, "realTextureFileName").asString();
    // The sheet's own folder comes first, because another one may have an image of the same name.
    for (const std::string& path : {files.fullPathFromRelativeFile(name, plist), name}) {
        if (files.isRegularFile(path))
            return path;
    }
    // Reached if neither path built from the metadata is a file. The image is then looked for by
    // the sheet's own name.
    return mtp::getExistTextureOfPlistName(plist);
}

void Image_st::CreateImages(const std::string& plist, const std::vector<std::string>& frameNames, float scale,
                            std::vector<Image_st>* out) {
    // Held by value for the whole call, because `frames`, `metadata` and `format` refer into it.
    const ValueMap sheet = engine::FileUtils::getInstance()->getValueMapFromFile(plist);
    const ValueMap& frames = entryOf(sheet, "frames").asValueMap();
    const ValueMap& metadata = entryOf(sheet, "metadata").asValueMap();
    const std::string texturePath =
        engine::FileUtils::getInstance()->fullPathForFilename(findTextureOfSheet(plist, sheet));
    if (frames.empty() || texturePath.empty()) {
        engine::log("Packer: sheet %s or its image is missing or damaged", plist.c_str());
        return;
    }
    const engine::Value& format = entryOf(metadata, "format");
    // A sheet that states no format is read like one of the newest format. Any other number
    // selects the older names.
    const FrameKeys& keys = format.isNull() || format.asInt() == newestFormat ? newestKeys : olderKeys;

    const auto add = [&](const std::string& name, const ValueMap& frame) {
        Image_st image = createImageSt(name, frame, keys);
        image.texturePath = texturePath;
        image.scaleRatio = engine::scaleRatioOf(frame, metadata) * scale;
        out->push_back(std::move(image));
    };
    // Names that the sheet lacks are skipped without a log entry. The frames of one sheet are
    // appended in a row with the same texture path, which lets loadSprites() decode the texture
    // just once for them.
    for (const std::string& name : frameNames) {
        if (const auto frame = frames.find(name); frame != frames.end())
            add(name, frame->second.asValueMap());
    }
    // Tests the request and not what was found: a list with only unknown names adds nothing,
    // rather than the whole sheet.
    if (frameNames.empty()) {
        for (const auto& [name, frame] : frames)
            add(name, frame.asValueMap());
    }
}

}  // namespace pkr
