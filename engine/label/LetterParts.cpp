#include "engine/label/LetterParts.h"

#include <hb.h>

#include <algorithm>
#include <cstddef>
#include <memory>
#include <vector>

#include "engine/label/Typeface.h"

namespace engine {

namespace {

// Most letters have up to three. An Arabic phrase that is a single character has thirty.
constexpr int mostParts = 200;

// A table of big-endian numbers. Those beyond its end are 0.
class Table {
public:
    Table(hb_face_t* font, hb_tag_t tag) : blob_(hb_face_reference_table(font, tag)) {
        data_ = reinterpret_cast<const uint8_t*>(hb_blob_get_data(blob_.get(), &size_));
    }

    unsigned read16(size_t place) const {
        return size_ >= 2 && place <= size_ - 2 ? unsigned(data_[place]) << 8 | data_[place + 1] : 0;
    }
    size_t read32(size_t place) const { return size_t(read16(place)) << 16 | read16(place + 2); }

private:
    std::unique_ptr<hb_blob_t, Releaser<hb_blob_destroy>> blob_;
    const uint8_t* data_;
    unsigned size_ = 0;
};

// The outlines of a TrueType font. OpenType fonts with other outlines have no parts.
class Outlines {
public:
    explicit Outlines(hb_face_t* font)
        : outlines_(font, HB_TAG('g', 'l', 'y', 'f')), places_(font, HB_TAG('l', 'o', 'c', 'a')) {
        constexpr size_t placeFormat = 50;
        hasLongPlaces_ = Table(font, HB_TAG('h', 'e', 'a', 'd')).read16(placeFormat) != 0;
    }

    // Subtracts the number of a glyph's parts, itself included, from `left`. Returns false, and stops, when
    // nothing is left.
    bool subtractParts(unsigned glyph, int* left) const {
        constexpr unsigned hasWideArguments = 0x1, hasScale = 0x8, hasMore = 0x20, hasTwoScales = 0x40,
                           hasMatrix = 0x80;
        constexpr size_t headerSize = 10;
        if (--*left < 0)
            return false;
        size_t place = placeOf(glyph);
        // What stands at the place of an empty letter is the next one.
        if (place == placeOf(glyph + 1))
            return true;
        const bool hasParts = (outlines_.read16(place) & 0x8000) != 0;
        place += headerSize;
        for (unsigned flags = hasParts ? hasMore : 0; (flags & hasMore) != 0;) {
            flags = outlines_.read16(place);
            if (!subtractParts(outlines_.read16(place + 2), left))
                return false;
            place += (flags & hasWideArguments) != 0 ? 8 : 6;
            if ((flags & hasScale) != 0)
                place += 2;
            else if ((flags & hasTwoScales) != 0)
                place += 4;
            else if ((flags & hasMatrix) != 0)
                place += 8;
        }
        return true;
    }

private:
    size_t placeOf(size_t glyph) const {
        return hasLongPlaces_ ? places_.read32(glyph * 4) : places_.read16(glyph * 2) * 2;
    }

    Table outlines_;
    Table places_;
    bool hasLongPlaces_;
};

// Does the same as Outlines::subtractParts(), with the outlines that FreeType finds.
bool subtractParts(FT_Face font, unsigned glyph, int* left) {
    if (--*left < 0)
        return false;
    if (FT_Load_Glyph(font, glyph, FT_LOAD_NO_RECURSE) != 0 ||
        font->glyph->format != FT_GLYPH_FORMAT_COMPOSITE)
        return true;
    // Loading a part replaces the list.
    std::vector<unsigned> parts;
    FT_Int part = 0, place = 0;
    FT_UInt flags = 0;
    FT_Matrix transform;
    while (FT_Get_SubGlyph_Info(font->glyph, FT_UInt(parts.size()), &part, &flags, &place, &place,
                                &transform) == 0)
        parts.push_back(unsigned(part));
    return std::all_of(parts.begin(), parts.end(),
                       [&](unsigned each) { return subtractParts(font, each, left); });
}

}  // namespace

bool isReasonableLetter(FT_Face font, unsigned glyph) {
    int left = mostParts;
    return subtractParts(font, glyph, &left);
}

bool hasReasonableLetters(hb_face_t* font) {
    const Outlines outlines(font);
    const unsigned count = hb_face_get_glyph_count(font);
    for (unsigned glyph = 0; glyph < count; ++glyph) {
        int left = mostParts;
        if (!outlines.subtractParts(glyph, &left))
            return false;
    }
    return count > 0;
}

}  // namespace engine
