#include "engine/label/Typeface.h"

#include FT_GLYPH_H
#include FT_MULTIPLE_MASTERS_H
#include FT_OUTLINE_H
#include <hb-ot.h>

#include <algorithm>
#include <utility>

#include "engine/label/LetterParts.h"

namespace engine {

namespace {

using Blob = std::unique_ptr<hb_blob_t, Releaser<hb_blob_destroy>>;

std::shared_ptr<FontFile> makeFontFile(const Blob& blob) {
    auto file = std::make_shared<FontFile>();
    file->content.reset(hb_face_create(blob.get(), 0));
    return file;
}

// Returns FreeType's face of the file, or null if FreeType cannot read it.
FT_Face openFace(FT_Library freeType, FontFile* file, bool isBold) {
    auto& opened = file->faces[isBold ? 1 : 0];
    if (!opened) {
        unsigned length = 0;
        const Blob blob(hb_face_reference_blob(file->content.get()));
        const char* const data = hb_blob_get_data(blob.get(), &length);
        FT_Face face = nullptr;
        if (FT_New_Memory_Face(freeType, reinterpret_cast<const FT_Byte*>(data), static_cast<FT_Long>(length),
                               0, &face) == 0)
            opened.reset(face);
    }
    return opened.get();
}

// Asks the parent font for the advances and rounds them to whole pixels, which is where glyphs are drawn.
void findRoundAdvances(hb_font_t* font, void*, unsigned count, const hb_codepoint_t* glyphs,
                       unsigned glyphStride, hb_position_t* advances, unsigned advanceStride, void*) {
    hb_font_get_glyph_h_advances(hb_font_get_parent(font), count, glyphs, glyphStride, advances,
                                 advanceStride);
    for (; count > 0; --count) {
        *advances = roundPixels(*advances) * 64;
        advances = reinterpret_cast<hb_position_t*>(reinterpret_cast<char*>(advances) + advanceStride);
    }
}

hb_font_funcs_t* roundingFunctions() {
    static hb_font_funcs_t* const functions = [] {
        hb_font_funcs_t* const made = hb_font_funcs_create();
        hb_font_funcs_set_glyph_h_advances_func(made, findRoundAdvances, nullptr, nullptr);
        return made;
    }();
    return functions;
}

// Sets the weight of a variable font to that of regular or of bold letters, because its default can be much
// thinner. Returns false if the font has no such weight.
bool setWeight(bool isBold, hb_font_t* font, FT_Face face) {
    const float wanted = isBold ? 700 : 400;
    hb_ot_var_axis_info_t axis;
    if (!hb_ot_var_find_axis_info(hb_font_get_face(font), HB_OT_TAG_VAR_AXIS_WEIGHT, &axis))
        return false;
    const hb_variation_t weight{axis.tag, std::clamp(wanted, axis.min_value, axis.max_value)};
    hb_font_set_variations(font, &weight, 1);

    unsigned count = 0;
    const int* const places = hb_font_get_var_coords_normalized(font, &count);
    std::vector<FT_Fixed> coordinates;
    for (unsigned i = 0; i < count; ++i)
        coordinates.push_back(places[i] * 4);  // from 2.14 to 16.16 fixed point
    return FT_Set_Var_Blend_Coordinates(face, count, coordinates.data()) == 0 && weight.value == wanted;
}

// Returns false if a file describes a letter that is much larger than its font. The longest word that is a
// single character takes half of this in the largest size.
bool hasReasonableSize(FT_Glyph shape) {
    constexpr int64_t mostPixels = 4 << 20;
    FT_BBox box;
    FT_Glyph_Get_CBox(shape, FT_GLYPH_BBOX_PIXELS, &box);
    return int64_t(box.xMax - box.xMin) * (box.yMax - box.yMin) <= mostPixels;
}

// Rasterizes the glyph. A stroker, if given, expands the shape by its radius.
void rasterize(FT_GlyphSlot slot, FT_Stroker stroker, GlyphPicture* picture) {
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(slot, &shape) != 0)
        return;
    if ((!stroker || FT_Glyph_StrokeBorder(&shape, stroker, false, true) == 0) && hasReasonableSize(shape) &&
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

}  // namespace

std::shared_ptr<FontFile> makeFontFile(std::vector<uint8_t> bytes) {
    auto* const kept = new std::vector<uint8_t>(std::move(bytes));
    const auto release = [](void* data) { delete static_cast<std::vector<uint8_t>*>(data); };
    return makeFontFile(
        Blob(hb_blob_create(reinterpret_cast<const char*>(kept->data()), static_cast<unsigned>(kept->size()),
                            HB_MEMORY_MODE_READONLY, kept, release)));
}

std::shared_ptr<FontFile> openFontFile(const std::string& path) {
    const Blob blob(hb_blob_create_from_file_or_fail(path.c_str()));
    return blob ? makeFontFile(blob) : nullptr;
}

std::unique_ptr<Typeface> Typeface::open(FT_Library freeType, std::shared_ptr<FontFile> file, FT_F26Dot6 size,
                                         bool isBold) {
    FT_Face const face = file ? openFace(freeType, file.get(), isBold) : nullptr;
    FT_Size ownSize = nullptr;
    if (!face || FT_New_Size(face, &ownSize) != 0)
        return nullptr;

    std::unique_ptr<Typeface> typeface(new Typeface());
    typeface->file_ = std::move(file);
    typeface->size_.reset(ownSize);
    FT_Activate_Size(ownSize);
    hb_face_t* const content = typeface->file_->content.get();
    const std::unique_ptr<hb_font_t, Releaser<hb_font_destroy>> exact(hb_font_create(content));
    const bool hasWeight = setWeight(isBold, exact.get(), face);
    if (!FT_IS_SCALABLE(face) || FT_Set_Char_Size(face, 0, size, 72, 72) != 0)
        return nullptr;
    // FreeType rounds the size for some fonts, and both have to agree on it.
    const auto scale = static_cast<int>(FT_MulFix(face->units_per_EM, face->size->metrics.x_scale));
    hb_font_set_scale(exact.get(), scale, scale);
    typeface->font_.reset(hb_font_create_sub_font(exact.get()));
    hb_font_set_funcs(typeface->font_.get(), roundingFunctions(), nullptr, nullptr);
    // FreeType hints only those glyphs that it finds by a character. In Devanagari these would rise above the
    // half letters beside them, and break the line that joins a word.
    if (typeface->findGlyph(U'क') != 0)
        typeface->hinting_ = FT_LOAD_NO_HINTING;
    constexpr FT_F26Dot6 sizePerThickness = 24;
    if (isBold && !hasWeight && (face->style_flags & FT_STYLE_FLAG_BOLD) == 0)
        typeface->addedThickness_ = size / sizePerThickness;
    return typeface;
}

int Typeface::getAscent() const {
    return roundPixels(size_->metrics.ascender);
}

int Typeface::getDescent() const {
    return roundPixels(-size_->metrics.descender);
}

uint32_t Typeface::findGlyph(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(font_.get(), character, &glyph) ? glyph : 0;
}

void Typeface::shape(std::u32string_view text, size_t begin, size_t end,
                     const hb_segment_properties_t& properties, hb_buffer_t* buffer) const {
    hb_buffer_clear_contents(buffer);
    hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_set_segment_properties(buffer, &properties);
    for (size_t i = begin; i < end; ++i)
        hb_buffer_add(buffer, text[i], static_cast<unsigned>(i));
    // Letters stay apart, as they are in the game's bitmap fonts. Ligatures that a script requires are other
    // features.
    constexpr hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                       HB_FEATURE_GLOBAL_END};
    hb_shape(font_.get(), buffer, &noLigatures, 1);
    if (HB_DIRECTION_IS_BACKWARD(properties.direction))
        hb_buffer_reverse(buffer);
}

bool Typeface::draw(uint32_t glyph, FT_Stroker stroker, Glyph* result) const {
    FT_Face const face = size_->face;
    FT_Activate_Size(size_.get());
    if (!isReasonableLetter(face, glyph) || FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | hinting_) != 0)
        return false;
    result->advance = roundPixels(face->glyph->advance.x);
    if (addedThickness_ > 0) {
        FT_Outline_Embolden(&face->glyph->outline, addedThickness_);
        FT_Outline_Translate(&face->glyph->outline, -addedThickness_ / 2, -addedThickness_ / 2);
    }
    rasterize(face->glyph, nullptr, &result->letter);
    if (stroker)
        rasterize(face->glyph, stroker, &result->outline);
    return true;
}

}  // namespace engine
