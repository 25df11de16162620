#include "engine/label/FreeTypeGlyphSource.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <utility>
#include <vector>

#include "engine/base/LogOnce.h"
#include "engine/files/FileUtils.h"
#include "engine/label/LetterClock.h"
#include "engine/label/LetterParts.h"
#include "engine/label/SystemFonts.h"
#include "engine/label/Typeface.h"
#include "engine/schedule/Clock.h"

namespace engine {

namespace {

constexpr float smallestSize = 1;
constexpr float largestSize = 1000;
constexpr int largestOutline = 100;

// A font may replace each character by 64 glyphs, and each of those again. Of two thousand honest fonts,
// those for Urdu need most: two for a character, and some characters of others take four.
constexpr size_t mostExtraGlyphsPerCharacter = 3;
constexpr size_t mostExtraGlyphs = 100'000;

size_t mostGlyphsFor(size_t characters) {
    // A mark can be repeated over a whole word.
    constexpr size_t extraGlyphsOfShortTexts = 100;
    return characters + extraGlyphsOfShortTexts +
           std::min(characters * mostExtraGlyphsPerCharacter, mostExtraGlyphs);
}

hb_script_t scriptOf(char32_t character) {
    const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), character);
    // Japanese mixes these within words, under the same rules.
    return script == HB_SCRIPT_HIRAGANA || script == HB_SCRIPT_KATAKANA ? HB_SCRIPT_HAN : script;
}

// Returns true for what the scripts share: digits, punctuation, spaces, symbols and some combining marks.
bool isShared(hb_script_t script) {
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN;
}

// Returns true if the characters on both sides of `position` belong to one syllable although they have glyphs
// of their own: a half letter and the next one, or, in Thai, a consonant and a vowel beside it, or a short
// vowel and the consonant that always follows it.
bool isInSyllable(std::u32string_view text, size_t position) {
    static constexpr std::u32string_view thaiVowelsBefore = U"เแโใไ", thaiSignsAfter = U"ะาำๅๆฯ",
                                         thaiVowelsInside = U"\u0E31\u0E37\u0E47",
                                         thaiTones = U"\u0E48\u0E49\u0E4A\u0E4B";
    constexpr unsigned virama = 9;
    const auto isOneOf = [](std::u32string_view group, char32_t character) {
        return group.find(character) != std::u32string_view::npos;
    };
    const char32_t left = text[position - 1], right = text[position];
    const hb_script_t script = scriptOf(right);
    if (script != scriptOf(left) || isShared(script))
        return false;
    const char32_t vowel = isOneOf(thaiTones, left) && position > 1 ? text[position - 2] : left;
    return hb_unicode_combining_class(hb_unicode_funcs_get_default(), left) == virama ||
           isOneOf(thaiVowelsBefore, left) || isOneOf(thaiSignsAfter, right) ||
           isOneOf(thaiVowelsInside, vowel);
}

// Returns true for characters that need no glyph, because they only change how others look or where a line
// breaks: joiners, direction marks, soft hyphens, variation selectors and the byte-order mark.
bool isInvisible(char32_t character) {
    struct Range {
        char32_t first;
        char32_t last;
    };
    static constexpr Range ranges[] = {{0xAD, 0xAD},     {0x61C, 0x61C},    {0x200B, 0x200F},
                                       {0x202A, 0x202E}, {0x2060, 0x206F},  {0xFE00, 0xFE0F},
                                       {0xFEFF, 0xFEFF}, {0xE0000, 0xE0FFF}};
    return std::any_of(std::begin(ranges), std::end(ranges), [character](const Range& range) {
        return character >= range.first && character <= range.last;
    });
}

// Returns the character at `begin` with the combining marks and the invisible characters that follow it.
std::u32string_view letterAt(std::u32string_view text, size_t begin) {
    size_t end = begin + 1;
    while (end < text.size() && (scriptOf(text[end]) == HB_SCRIPT_INHERITED || isInvisible(text[end])))
        ++end;
    return text.substr(begin, end - begin);
}

// Returns true if the character at `position` is a mark on the one before it, or belongs to its syllable.
bool isInsideLetter(std::u32string_view text, size_t position) {
    const hb_unicode_general_category_t category =
        hb_unicode_general_category(hb_unicode_funcs_get_default(), text[position]);
    return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK || isInSyllable(text, position);
}

// Returns where to cut a text that begins at `begin`, so that none takes too much memory or time while it is
// shaped. That is between words if there are any, and otherwise between letters.
size_t findPieceEnd(std::u32string_view text, size_t begin, size_t end, size_t usualPiece) {
    const size_t space = text.substr(0, end).find(U' ', begin + usualPiece);
    size_t cut = std::min({space, end, begin + 2 * usualPiece});
    while (cut < end && cut > begin + usualPiece && isInsideLetter(text, cut))
        --cut;
    return cut;
}

// Replaces a letter and its marks by the single characters that Unicode has for them ("é").
std::u32string compose(std::u32string_view letter) {
    std::u32string composed;
    for (const char32_t character : letter) {
        hb_codepoint_t joined = 0;
        if (!composed.empty() &&
            hb_unicode_compose(hb_unicode_funcs_get_default(), composed[0], character, &joined))
            composed[0] = joined;
        else
            composed += character;
    }
    return composed;
}

}  // namespace

struct FreeTypeGlyphSource::Library {
    Library(std::vector<std::string> fontFolders, int64_t letterTime)
        : buffer(hb_buffer_create()), fontFolders(std::move(fontFolders)), mostLetterTime(letterTime) {
        FT_Library started = nullptr;
        if (FT_Init_FreeType(&started) == 0)
            freeType.reset(started);
    }

    // Returns the content of one of the game's font files, or null if it cannot be used. All sizes of a font
    // share it.
    std::shared_ptr<FontFile> load(const std::string& name) {
        const std::string path = FileUtils::getInstance()->fullPathForFilename(name);
        std::weak_ptr<FontFile>& known = files[path];
        if (std::shared_ptr<FontFile> file = known.lock())
            return file;
        std::vector<uint8_t> bytes;
        if (FileUtils::getInstance()->getContents(path, &bytes) != FileUtils::Status::OK)
            return nullptr;
        std::shared_ptr<FontFile> file = makeFontFile(std::move(bytes));
        if (!hasReasonableLetters(file->content.get()))
            return nullptr;
        known = file;
        return file;
    }

    // Opens an installed font, whose file stays mapped. If that fails, returns null, and no later search
    // finds the file.
    std::unique_ptr<Typeface> openInstalled(const std::string& path, FT_F26Dot6 size, bool isBold) {
        std::shared_ptr<FontFile>& file = installedFiles[path];
        if (!file)
            file = openFontFile(path);
        std::unique_ptr<Typeface> typeface = Typeface::open(freeType.get(), file, size, isBold);
        if (!typeface) {
            installedFiles.erase(path);
            getInstalled().remove(path);
        }
        return typeface;
    }

    SystemFonts& getInstalled() {
        if (!installed)
            installed = std::make_unique<SystemFonts>(fontFolders);
        return *installed;
    }

    // No single letter of a font from a server is slow, but a text can have many. The processor time that
    // they may take together comes back more slowly, while the game goes on.
    static constexpr int64_t slownessOfReturn = 10;
    void spendLetterTime(int64_t microseconds) {
        letterTimeIsBackAt = std::max(letterTimeIsBackAt, Clock::current().steadyMicroseconds()) +
                             microseconds * slownessOfReturn;
    }
    bool isOutOfLetterTime() const {
        return letterTimeIsBackAt - Clock::current().steadyMicroseconds() > mostLetterTime * slownessOfReturn;
    }

    // The fonts' files below need it, so it is released after them.
    std::unique_ptr<FT_LibraryRec_, Releaser<FT_Done_FreeType>> freeType;
    // Reused for every text.
    std::unique_ptr<hb_buffer_t, Releaser<hb_buffer_destroy>> buffer;
    std::map<std::string, std::weak_ptr<FontFile>> files;
    std::map<std::string, std::shared_ptr<FontFile>> installedFiles;
    std::vector<std::string> fontFolders;
    std::unique_ptr<SystemFonts> installed;
    int64_t mostLetterTime;
    int64_t letterTimeIsBackAt = 0;
};

// What a font may take from the installed ones if its own typeface lacks it.
enum class Fallbacks { None, Regular, Bold };

namespace {

class FreeTypeFont final : public GlyphFont {
public:
    FreeTypeFont(std::shared_ptr<FreeTypeGlyphSource::Library> library, std::unique_ptr<Typeface> typeface,
                 FT_F26Dot6 size, int outlineSize, Fallbacks fallbacks, bool isFromServer)
        : library_(std::move(library)), size_(size), fallbacks_(fallbacks), isFromServer_(isFromServer) {
        typefaces_.push_back(std::move(typeface));
        FT_Stroker stroker = nullptr;
        if (outlineSize > 0 && FT_Stroker_New(library_->freeType.get(), &stroker) == 0) {
            FT_Stroker_Set(stroker, std::min(outlineSize, largestOutline) * 64, FT_STROKER_LINECAP_ROUND,
                           FT_STROKER_LINEJOIN_ROUND, 0);
            stroker_.reset(stroker);
        }
    }

    int getAscent() const override { return typefaces_[0]->getAscent(); }
    int getDescent() const override { return typefaces_[0]->getDescent(); }

    uint32_t findGlyph(char32_t character) override {
        const size_t typeface = findTypeface({&character, 1}, 0);
        return numberOf(typeface, typefaces_[typeface]->findGlyph(character));
    }

    bool getGlyph(uint32_t glyph, Glyph* result) override {
        const size_t typeface = glyph >> glyphBits;
        LetterClock clock;
        clock.beginLetter();
        const bool isDrawn =
            typeface < typefaces_.size() &&
            typefaces_[typeface]->draw(glyph & ((1u << glyphBits) - 1), stroker_.get(), result);
        if (isFromServer_)
            library_->spendLetterTime(clock.ofLetter());
        return isDrawn;
    }

    bool isOutOfTime() const override { return isFromServer_ && library_->isOutOfLetterTime(); }

    std::vector<ShapedGlyph> shape(std::u32string_view text, const std::string& language,
                                   bool isRightToLeft) override {
        hb_segment_properties_t properties = HB_SEGMENT_PROPERTIES_DEFAULT;
        properties.direction = isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR;
        properties.language = hb_language_from_string(language.c_str(), -1);
        std::vector<ShapedGlyph> glyphs;
        glyphs.reserve(text.size());
        hb_buffer_t* const buffer = library_->buffer.get();
        const size_t mostGlyphs = mostGlyphsFor(text.size()), usualPiece = isFromServer_ ? 50 : 1000;
        LetterClock clock;
        for (const Run& run : findRuns(text)) {
            properties.script = run.script;
            for (size_t begin = run.begin, end = 0; begin < run.end; begin = end) {
                end = findPieceEnd(text, begin, run.end, usualPiece);
                if (isOutOfTime()) {
                    addPlainGlyphs(text, run.typeface, begin, end, &glyphs);
                    continue;
                }
                clock.beginLetter();
                typefaces_[run.typeface]->shape(text, begin, end, properties, buffer);
                if (isFromServer_)
                    library_->spendLetterTime(clock.ofLetter());
                addGlyphs(text, run.typeface, buffer, &glyphs);
                if (glyphs.size() <= mostGlyphs)
                    continue;
                logOnce("A text is cut off, because its font makes far more letters of it than it has");
                glyphs.resize(mostGlyphs);
                return glyphs;
            }
        }
        return glyphs;
    }

private:
    // Adjacent characters of one typeface and one script.
    struct Run {
        size_t begin;
        size_t end;
        size_t typeface;
        hb_script_t script;
    };

    // A glyph's number holds its typeface in the upper bits.
    static constexpr int glyphBits = 16;
    static uint32_t numberOf(size_t typeface, uint32_t glyph) {
        return static_cast<uint32_t>(typeface << glyphBits) | glyph;
    }

    std::vector<Run> findRuns(std::u32string_view text) {
        std::vector<Run> runs = findRuns(text, 0);
        // Rather than mixing typefaces in a line, take one of them that has all of its letters.
        std::vector<bool> isTried(typefaces_.size());
        isTried[0] = true;
        for (const Run& run : runs) {
            if (isShared(run.script) || isTried[run.typeface])
                continue;
            if (hasLettersOf(text, run.typeface))
                return findRuns(text, run.typeface);
            isTried[run.typeface] = true;
        }
        return runs;
    }

    // Takes characters from the typeface `preferred` as far as it has them.
    std::vector<Run> findRuns(std::u32string_view text, size_t preferred) {
        std::vector<Run> runs;
        for (size_t begin = 0, end = 0; begin < text.size(); begin = end) {
            const std::u32string_view letter = letterAt(text, begin);
            end = begin + letter.size();
            const size_t typeface = findTypeface(letter, preferred);
            const hb_script_t script = scriptOf(letter[0]);
            Run* const last = runs.empty() ? nullptr : &runs.back();
            if (last && typeface == last->typeface &&
                (script == last->script || isShared(script) || isShared(last->script))) {
                last->end = end;
                if (isShared(last->script))
                    last->script = script;
            } else {
                runs.push_back({begin, end, typeface, script});
            }
        }
        return runs;
    }

    bool hasLettersOf(std::u32string_view text, size_t typeface) const {
        return std::all_of(text.begin(), text.end(), [&](char32_t character) {
            return isShared(scriptOf(character)) || typefaces_[typeface]->findGlyph(character) != 0;
        });
    }

    // Returns the typeface that shows a letter with its marks, or without them if no font has them all.
    size_t findTypeface(std::u32string_view letter, size_t preferred) {
        std::u32string visible;
        std::copy_if(letter.begin(), letter.end(), std::back_inserter(visible), std::not_fn(isInvisible));
        const std::u32string composed = compose(visible);
        const auto hasAll = [&](const std::unique_ptr<Typeface>& typeface) {
            const auto has = [&](char32_t character) { return typeface->findGlyph(character) != 0; };
            return std::all_of(visible.begin(), visible.end(), has) ||
                   std::all_of(composed.begin(), composed.end(), has);
        };
        if (hasAll(typefaces_[preferred]))
            return preferred;
        const auto known = std::find_if(typefaces_.begin(), typefaces_.end(), hasAll);
        if (known != typefaces_.end())
            return known - typefaces_.begin();
        if (openFallback(visible))
            return typefaces_.size() - 1;
        return letter.size() > 1 ? findTypeface(letter.substr(0, 1), preferred) : preferred;
    }

    // Adds an installed typeface that has all of `characters`. Returns false if there is none.
    bool openFallback(std::u32string_view characters) {
        if (fallbacks_ == Fallbacks::None)
            return false;
        const bool isBold = fallbacks_ == Fallbacks::Bold;
        std::string path;
        while (!(path = library_->getInstalled().findFileWith(characters, isBold)).empty()) {
            if (auto typeface = library_->openInstalled(path, size_, isBold)) {
                typefaces_.push_back(std::move(typeface));
                return true;
            }
        }
        return false;
    }

    // Adds the glyph that shows each character on its own. Lines may break at invisible ones, so they stay.
    void addPlainGlyphs(std::u32string_view text, size_t typeface, size_t begin, size_t end,
                        std::vector<ShapedGlyph>* glyphs) const {
        for (size_t i = begin; i < end; ++i) {
            const bool isHidden = isInvisible(text[i]);
            const bool continues = !glyphs->empty() && isInsideLetter(text, i);
            ShapedGlyph glyph;
            glyph.glyph = numberOf(typeface, typefaces_[typeface]->findGlyph(isHidden ? U' ' : text[i]));
            glyph.cluster = continues ? glyphs->back().cluster : i;
            if (isHidden)
                glyph.advance = 0;
            glyphs->push_back(glyph);
        }
    }

    void addGlyphs(std::u32string_view text, size_t typeface, hb_buffer_t* buffer,
                   std::vector<ShapedGlyph>* glyphs) const {
        unsigned count = 0;
        const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* const positions = hb_buffer_get_glyph_positions(buffer, &count);
        for (unsigned i = 0; i < count; ++i) {
            ShapedGlyph glyph;
            glyph.glyph = numberOf(typeface, infos[i].codepoint);
            glyph.cluster = infos[i].cluster;
            const bool continues = i > 0 && infos[i].cluster == infos[i - 1].cluster;
            if (!glyphs->empty() && (continues || isInSyllable(text, glyph.cluster)))
                glyph.cluster = glyphs->back().cluster;
            glyph.advance = roundPixels(positions[i].x_advance);
            glyph.x = roundPixels(positions[i].x_offset);
            glyph.y = roundPixels(positions[i].y_offset);
            glyphs->push_back(glyph);
        }
    }

    std::shared_ptr<FreeTypeGlyphSource::Library> library_;
    FT_F26Dot6 size_;
    std::unique_ptr<FT_StrokerRec_, Releaser<FT_Stroker_Done>> stroker_;
    Fallbacks fallbacks_;
    bool isFromServer_;
    // The font's own typeface, and then the fallbacks that were needed so far.
    std::vector<std::unique_ptr<Typeface>> typefaces_;
};

bool isFromServer(const std::string& name) {
    const FileUtils& files = *FileUtils::getInstance();
    return files.isRegularFile(name) &&
           !files.fullPathForFilename(name).starts_with(FileUtils::packagePrefix);
}

FT_F26Dot6 toFixedPoint(float size) {
    return static_cast<FT_F26Dot6>(std::clamp(size, smallestSize, largestSize) * 64);
}

}  // namespace

FreeTypeGlyphSource::FreeTypeGlyphSource(std::vector<std::string> fontFolders, int64_t letterTime)
    : library_(std::make_shared<Library>(std::move(fontFolders), letterTime)) {}
FreeTypeGlyphSource::~FreeTypeGlyphSource() = default;

std::unique_ptr<GlyphFont> FreeTypeGlyphSource::openFile(const std::string& path, float size,
                                                         int outlineSize) {
    const FT_F26Dot6 fixedSize = toFixedPoint(size);
    auto typeface = Typeface::open(library_->freeType.get(), library_->load(path), fixedSize);
    if (!typeface) {
        logOnce("Font file \"%s\" cannot be read", path.c_str());
        return nullptr;
    }
    return std::make_unique<FreeTypeFont>(library_, std::move(typeface), fixedSize, outlineSize,
                                          Fallbacks::None, isFromServer(path));
}

std::unique_ptr<GlyphFont> FreeTypeGlyphSource::openSystemFont(const std::string& name, float size,
                                                               int outlineSize) {
    const FT_F26Dot6 fixedSize = toFixedPoint(size);
    const bool isBold = SystemFonts::isBold(name);
    std::unique_ptr<Typeface> typeface;
    if (FileUtils::getInstance()->isRegularFile(name))
        typeface = Typeface::open(library_->freeType.get(), library_->load(name), fixedSize);
    std::string path;
    while (!typeface && !(path = library_->getInstalled().findFile(name)).empty())
        typeface = library_->openInstalled(path, fixedSize, isBold);
    if (!typeface) {
        logOnce("No font is installed for \"%s\"", name.c_str());
        return nullptr;
    }
    return std::make_unique<FreeTypeFont>(library_, std::move(typeface), fixedSize, outlineSize,
                                          isBold ? Fallbacks::Bold : Fallbacks::Regular, isFromServer(name));
}

}  // namespace engine
