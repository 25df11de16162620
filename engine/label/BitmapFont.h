#pragma once

#include <memory>
#include <string>

#include "engine/base/RefCounted.h"
#include "engine/label/BitmapFontFile.h"
#include "engine/math/Geometry.h"

namespace engine {

class FontAtlas;

/// A font whose letters stand in pictures: a text file and its pages beside it.
class BitmapFont : public RefCounted {
public:
    /// Null when the file is missing or no bitmap font. `imageOffset` moves all letters within the picture.
    static BitmapFont* create(const std::string& path, Vec2 imageOffset = {});

    /// A page is the sprite frame of that name when there is one, else a picture file beside the font file.
    /// Null when one is missing. `mergeId` names the merge area that may hold the page, or is "".
    FontAtlas* createFontAtlas(const std::string& mergeId = {});

    const std::string& getFaceName() const { return file_->faceName; }
    int getOriginalFontSize() const { return file_->fontSize; }
    int getSpacingX() const { return file_->spacingX; }
    int getSpacingY() const { return file_->spacingY; }
    int getCommonHeight() const { return file_->lineHeight; }
    int getBase() const { return file_->base; }

private:
    // As it was asked for: packages may keep what lies beside the file elsewhere.
    std::string path_;
    Vec2 imageOffset_;
    // Shared with the atlases.
    std::shared_ptr<const BitmapFontFile> file_;
};

}  // namespace engine
