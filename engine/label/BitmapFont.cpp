/*
 * Loads a bitmap font and makes atlases from it whose letters can be drawn from textures. The
 * parsed file gives each letter's place within a page, and a page is either a whole image or a
 * frame in a larger texture, perhaps trimmed, scaled or rotated. Creating an atlas reduces each
 * page to a texture, an origin, a scale and a rotation. These later turn a letter's place in the
 * page into its place in the texture. The font and its atlases share the parsed file, which stays
 * unchanged.
 */
#include "engine/label/BitmapFont.h"

#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/app/Director.h"
#include "engine/base/LogOnce.h"
#include "engine/files/FailedFiles.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontMerger.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"

namespace engine {

namespace {

// One atlas page of a font: either a whole texture or a sprite frame within one.
struct FontPage {
    RefPtr<Texture> texture;
    // The position of the untrimmed page's upper left corner in the texture.
    Vec2 origin;
    // The page's height there if it is stored rotated, otherwise 0.
    float turnedHeight = 0;
    // The number of texture pixels for each pixel of the page.
    float scaleRatio = 1;
};

class BitmapFontAtlas final : public FontAtlas {
public:
    // The map points into the file's letters, which stay in place because the file is const and
    // `file_` keeps it alive. If a character is listed twice, the first entry counts.
    BitmapFontAtlas(std::shared_ptr<const BitmapFontFile> file, Vec2 imageOffset, std::vector<FontPage> pages)
        : file_(std::move(file)), imageOffset_(imageOffset), pages_(std::move(pages)) {
        fontSize_ = static_cast<float>(file_->fontSize);
        lineHeight_ = static_cast<float>(file_->lineHeight);
        for (const auto& [character, letter] : file_->letters)
            definitions_.emplace(character, &letter);
    }

    Texture* getTexture(int page) override { return isPage(page) ? pages_[page].texture.get() : nullptr; }

    float getKerning(char32_t left, char32_t right) override {
        if (file_->kernings.empty())
            return 0;
        const auto found = file_->kernings.find({left, right});
        return found == file_->kernings.end() ? 0 : static_cast<float>(found->second);
    }

protected:
    // Returns false if the font lacks the character or its letter names a page that does not
    // exist. The definition is copied before it is changed, because other atlases may share the
    // file.
    bool makeLetter(uint32_t character, FontLetter* letter) override {
        const auto found = definitions_.find(character);
        if (found == definitions_.end() || !isPage(found->second->textureID))
            return false;
        LetterDefinition& definition = letter->letter = *found->second;
        // The offset is in pixels of the page, so it is added before scaling, and the origin after
        // it. With offset 2, scale 0.5 and origin 100, a U of 10 becomes (10 + 2) * 0.5 + 100 =
        // 106.
        definition.U += imageOffset_.x;
        definition.V += imageOffset_.y;
        const FontPage& page = pages_[definition.textureID];
        definition.scaleRatio = page.scaleRatio;
        definition.U *= page.scaleRatio;
        definition.V *= page.scaleRatio;
        if (page.turnedHeight > 0) {
            definition.rotated = true;
            // The page lies turned clockwise, so its top is on the right in the texture. In a page
            // 100 high, a letter at (10, 20) that takes up 12 pixels across the texture gets U =
            // 100 - 20 - 12 = 68 and V = 10.
            definition.U = std::exchange(definition.V, definition.U);
            definition.U = page.turnedHeight - definition.U - definition.getSizeInTexture().width;
        }
        definition.U += page.origin.x;
        definition.V += page.origin.y;
        return true;
    }

private:
    bool isPage(int page) const { return page >= 0 && page < static_cast<int>(pages_.size()); }

    std::shared_ptr<const BitmapFontFile> file_;
    Vec2 imageOffset_;
    std::vector<FontPage> pages_;
    std::unordered_map<char32_t, const LetterDefinition*> definitions_;
};

FontPage pageFromFrame(const SpriteFrame& frame) {
    const Rect& rect = frame.getRectInPixels();
    const Size original = frame.getOriginalSizeInPixels();
    const Vec2 offset = frame.getOffsetInPixels();
    // The widths of the borders that were trimmed from the left and the top.
    const float left = offset.x + (original.width - rect.size.width) / 2;
    // The offset is measured between the centres of the trimmed and the untrimmed image, with y
    // pointing up. If 60 rows were trimmed to 50 and offset.y is 3, then 5 - 3 = 2 rows are
    // missing at the top and 8 at the bottom.
    const float top = (original.height - rect.size.height) / 2 - offset.y;

    FontPage page;
    page.texture = frame.getTexture();
    page.scaleRatio = frame.getScaleRatio();
    if (frame.isRotated()) {
        const float bottom = original.height - rect.size.height - top;
        page.turnedHeight = original.height;
        // Turned clockwise, the page's bottom border lies on the left and its left border on top.
        // With bottom 8 and left 14, a frame at (200, 300) has its page's origin at (192, 286).
        page.origin = rect.origin - Vec2(bottom, left);
    } else {
        page.origin = rect.origin - Vec2(left, top);
    }
    return page;
}

// Finds or loads a page. The result's texture is null if the image cannot be found.
FontPage findPage(const std::string& picture, const std::string& fontPath, const std::string& mergeId) {
    const SpriteFrameCache* frames = SpriteFrameCache::getInstance();
    const SpriteFrame* frame = frames->findSpriteFrameByName(picture);
    if (!frame && !mergeId.empty() && FontMerger::installed()) {
        // Whether this worked shows in the frame cache, so the name is looked up there again.
        FontMerger::installed()->loadPage(mergeId, picture);
        frame = frames->findSpriteFrameByName(picture);
    }
    if (frame)
        return pageFromFrame(*frame);

    FontPage page;
    const std::string path = FileUtils::getInstance()->fullPathFromRelativeFile(picture, fontPath);
    page.texture = Director::getInstance()->getTextureCache()->addImage(path);
    return page;
}

// Returns what is wrong with a file that cannot be parsed.
const char* findFault(std::string_view file) {
    // Called after parsing has failed. The first characters tell the other forms apart, and what
    // remains failed the final test of BitmapFontFile::parse.
    if (file.empty())
        return "it is missing or empty";
    if (file.starts_with("BMF"))
        return "it has the binary form, not the text form";
    if (file.starts_with('<'))
        return "it has the XML form, not the text form";
    return "it has no line height or no pages";
}

}  // namespace

BitmapFont* BitmapFont::create(const std::string& path, Vec2 imageOffset) {
    if (FailedFiles::contains(path))
        return nullptr;
    const std::string text = FileUtils::getInstance()->getStringFromFile(path);
    auto file = std::make_shared<BitmapFontFile>();
    if (!file->parse(text)) {
        // It may also have been impossible to read for a moment.
        if (!text.empty())
            FailedFiles::add(path);
        logOnce("Bitmap font \"%s\" cannot be read: %s", path.c_str(), findFault(text));
        return nullptr;
    }
    auto* font = new BitmapFont();
    font->path_ = path;
    font->imageOffset_ = imageOffset;
    // The getters read through `file_` without a check, so it must be set before the font is
    // handed out.
    font->file_ = std::move(file);
    font->autorelease();
    return font;
}

FontAtlas* BitmapFont::createFontAtlas(const std::string& mergeId) {
    std::vector<FontPage> pages;
    for (const std::string& picture : file_->pages) {
        // The order must be kept, because a letter's textureID is an index into this list.
        pages.push_back(findPage(picture, path_, mergeId));
        if (!pages.back().texture) {
            FailedFiles::addIncomplete(path_);
            return nullptr;
        }
    }
    auto* atlas = new BitmapFontAtlas(file_, imageOffset_, std::move(pages));
    atlas->autorelease();
    return atlas;
}

}  // namespace engine
