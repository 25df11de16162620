#pragma once

#include <memory>
#include <string>

#include "engine/base/RefCounted.h"
#include "engine/label/BitmapFontFile.h"
#include "engine/math/Geometry.h"

namespace engine {

class FontAtlas;

/// A font with pre-rendered glyphs: a text description file and the atlas pages next to it.
class BitmapFont : public RefCounted {
public:
    /// Returns null if the file is missing or is not a bitmap font. `imageOffset` is added to the position of
    /// every glyph in its page.
    static BitmapFont* create(const std::string& path, Vec2 imageOffset = {});

    /// Creates an atlas for the font, or returns null if a page is missing. Each page is the sprite frame
    /// with that name if there is one, otherwise an image file next to the font file. `mergeId` names the
    /// merge area that may contain the pages, or is "".
    FontAtlas* createFontAtlas(const std::string& mergeId = {});

    const std::string& getFaceName() const { return file_->faceName; }
    int getOriginalFontSize() const { return file_->fontSize; }
    int getSpacingX() const { return file_->spacingX; }
    int getSpacingY() const { return file_->spacingY; }
    int getCommonHeight() const { return file_->lineHeight; }
    int getBase() const { return file_->base; }

private:
    // The path as the caller gave it, because a package may store the neighbouring files elsewhere.
    std::string path_;
    Vec2 imageOffset_;
    // Shared with the atlases.
    std::shared_ptr<const BitmapFontFile> file_;
};

}  // namespace engine
