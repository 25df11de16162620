#include "engine/label/FreeTypeGlyphSource.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/LogOnce.h"
#include "engine/files/FileUtils.h"
#include "engine/label/SystemFonts.h"

namespace engine {

namespace {

constexpr float smallestSize = 1;
constexpr float largestSize = 1000;
constexpr int largestOutline = 100;

using Bytes = std::vector<uint8_t>;

struct FaceCloser {
    void operator()(FT_Face face) const { FT_Done_Face(face); }
};

// An open font face and the memory that it reads from.
struct Face {
    std::shared_ptr<const Bytes> bytes;
    std::unique_ptr<FT_FaceRec, FaceCloser> face;
};

// Converts 26.6 fixed point to whole pixels.
int roundPixels(FT_Pos position) {
    return static_cast<int>((position + 32) >> 6);
}

}  // namespace

struct FreeTypeGlyphSource::Library {
    Library() {
        if (FT_Init_FreeType(&freeType) != 0)
            freeType = nullptr;
    }
    ~Library() { FT_Done_FreeType(freeType); }
    Library(const Library&) = delete;
    Library& operator=(const Library&) = delete;

    // Returns the content of a font file, or null if it cannot be read. All sizes of a font share it.
    std::shared_ptr<const Bytes> load(const std::string& path) {
        std::weak_ptr<const Bytes>& known = files[path];
        if (std::shared_ptr<const Bytes> bytes = known.lock())
            return bytes;
        auto bytes = std::make_shared<Bytes>();
        if (FileUtils::getInstance()->getContents(path, bytes.get()) != FileUtils::Status::OK)
            return nullptr;
        known = bytes;
        return bytes;
    }

    // Opens a font from memory. The result's face is null if the bytes are not a scalable font.
    Face openBytes(std::shared_ptr<const Bytes> bytes) const {
        FT_Face face = nullptr;
        if (!bytes ||
            FT_New_Memory_Face(freeType, bytes->data(), static_cast<FT_Long>(bytes->size()), 0, &face) != 0)
            return {};
        return keepScalable(face, std::move(bytes));
    }

    Face openInstalled(const std::string& path) const {
        FT_Face face = nullptr;
        if (FT_New_Face(freeType, path.c_str(), 0, &face) != 0)
            return {};
        return keepScalable(face, nullptr);
    }

    const SystemFonts& getInstalled() {
        if (!installed) {
            installed = std::make_unique<SystemFonts>(
                std::vector<std::string>{"/system/fonts", "/usr/share/fonts", "/usr/local/share/fonts"});
        }
        return *installed;
    }

    // Returns the path of an installed font that has `character`, or "".
    const std::string& findInstalledFileWith(char32_t character) {
        const auto [entry, isNew] = fileOfCharacter.try_emplace(character);
        if (!isNew)
            return entry->second;
        const auto has = [&](const std::string& file) {
            const Face face = openInstalled(file);
            return face.face && FT_Get_Char_Index(face.face.get(), character) != 0;
        };
        // Try the previous fallback first, because neighbouring characters usually come from the same font.
        if (!lastFallback.empty() && has(lastFallback))
            return entry->second = lastFallback;
        const std::vector<std::string>& all = getInstalled().getFiles();
        if (const auto found = std::find_if(all.begin(), all.end(), has); found != all.end())
            entry->second = lastFallback = *found;
        return entry->second;
    }

    FT_Library freeType = nullptr;
    std::map<std::string, std::weak_ptr<const Bytes>> files;
    std::unique_ptr<SystemFonts> installed;
    std::unordered_map<char32_t, std::string> fileOfCharacter;
    std::string lastFallback;

private:
    static Face keepScalable(FT_Face face, std::shared_ptr<const Bytes> bytes) {
        Face opened{std::move(bytes), std::unique_ptr<FT_FaceRec, FaceCloser>(face)};
        return FT_IS_SCALABLE(face) ? std::move(opened) : Face();
    }
};

namespace {

class FreeTypeFont final : public GlyphFont {
public:
    // If `usesFallbacks` is true, characters that the font lacks are taken from other installed fonts.
    FreeTypeFont(std::shared_ptr<FreeTypeGlyphSource::Library> library, Face face, float size,
                 int outlineSize, bool usesFallbacks)
        : library_(std::move(library)),
          face_(std::move(face)),
          size_(static_cast<FT_F26Dot6>(std::clamp(size, smallestSize, largestSize) * 64)),
          usesFallbacks_(usesFallbacks) {
        FT_Set_Char_Size(face_.face.get(), 0, size_, 72, 72);
        if (outlineSize > 0 && FT_Stroker_New(library_->freeType, &stroker_) == 0) {
            FT_Stroker_Set(stroker_, std::min(outlineSize, largestOutline) * 64, FT_STROKER_LINECAP_ROUND,
                           FT_STROKER_LINEJOIN_ROUND, 0);
        }
    }
    ~FreeTypeFont() override {
        if (stroker_)
            FT_Stroker_Done(stroker_);
    }

    int getAscent() const override { return roundPixels(face_.face->size->metrics.ascender); }
    int getDescent() const override { return roundPixels(-face_.face->size->metrics.descender); }

    bool getGlyph(char32_t character, Glyph* glyph) override {
        FT_Face face = findFace(character);
        if (FT_Load_Char(face, character, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0)
            return false;
        glyph->advance = roundPixels(face->glyph->advance.x);
        draw(face->glyph, nullptr, &glyph->letter);
        if (stroker_)
            draw(face->glyph, stroker_, &glyph->outline);
        return true;
    }

    int getKerning(char32_t left, char32_t right) override {
        FT_Face face = face_.face.get();
        if (!FT_HAS_KERNING(face))
            return 0;
        FT_Vector kerning{0, 0};
        FT_Get_Kerning(face, FT_Get_Char_Index(face, left), FT_Get_Char_Index(face, right),
                       FT_KERNING_DEFAULT, &kerning);
        return roundPixels(kerning.x);
    }

private:
    FT_Face findFace(char32_t character) {
        if (!usesFallbacks_ || FT_Get_Char_Index(face_.face.get(), character) != 0)
            return face_.face.get();
        const std::string& file = library_->findInstalledFileWith(character);
        if (file.empty())
            return face_.face.get();
        const auto [entry, isNew] = fallbacks_.try_emplace(file);
        if (isNew) {
            entry->second = library_->openInstalled(file);
            if (entry->second.face)
                FT_Set_Char_Size(entry->second.face.get(), 0, size_, 72, 72);
        }
        return entry->second.face ? entry->second.face.get() : face_.face.get();
    }

    // Rasterizes the glyph. A stroker, if given, expands the shape by its radius.
    static void draw(FT_GlyphSlot slot, FT_Stroker stroker, GlyphPicture* picture) {
        FT_Glyph shape = nullptr;
        if (FT_Get_Glyph(slot, &shape) != 0)
            return;
        if ((!stroker || FT_Glyph_StrokeBorder(&shape, stroker, false, true) == 0) &&
            FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
            const auto drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
            const FT_Bitmap& bitmap = drawn->bitmap;
            picture->width = static_cast<int>(bitmap.width);
            picture->height = static_cast<int>(bitmap.rows);
            picture->left = drawn->left;
            picture->top = drawn->top;
            for (int row = 0; row < picture->height; ++row) {
                const uint8_t* begin = bitmap.buffer + std::ptrdiff_t(row) * bitmap.pitch;
                picture->coverage.insert(picture->coverage.end(), begin, begin + bitmap.width);
            }
        }
        FT_Done_Glyph(shape);
    }

    std::shared_ptr<FreeTypeGlyphSource::Library> library_;
    Face face_;
    FT_F26Dot6 size_;
    FT_Stroker stroker_ = nullptr;
    bool usesFallbacks_;
    std::map<std::string, Face> fallbacks_;
};

}  // namespace

FreeTypeGlyphSource::FreeTypeGlyphSource() : library_(std::make_shared<Library>()) {}
FreeTypeGlyphSource::~FreeTypeGlyphSource() = default;

std::unique_ptr<GlyphFont> FreeTypeGlyphSource::openFile(const std::string& path, float size,
                                                         int outlineSize) {
    Face face = library_->openBytes(library_->load(path));
    if (!face.face) {
        logOnce("Font file \"%s\" cannot be read", path.c_str());
        return nullptr;
    }
    return std::make_unique<FreeTypeFont>(library_, std::move(face), size, outlineSize, false);
}

std::unique_ptr<GlyphFont> FreeTypeGlyphSource::openSystemFont(const std::string& name, float size,
                                                               int outlineSize) {
    const bool isFile = FileUtils::getInstance()->isRegularFile(name);
    Face face = isFile ? library_->openBytes(library_->load(name)) : Face();
    if (!face.face)
        face = library_->openInstalled(library_->getInstalled().findFile(name));
    if (!face.face) {
        logOnce("No font is installed for \"%s\"", name.c_str());
        return nullptr;
    }
    return std::make_unique<FreeTypeFont>(library_, std::move(face), size, outlineSize, true);
}

}  // namespace engine
