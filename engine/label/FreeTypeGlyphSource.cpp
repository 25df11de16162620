#include "engine/label/FreeTypeGlyphSource.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <utility>
#include <vector>

#include "engine/base/LogOnce.h"
#include "engine/files/FileUtils.h"
#include "engine/label/SystemFonts.h"
#include "engine/label/Typeface.h"

namespace engine {

namespace {

constexpr float smallestSize = 1;
constexpr float largestSize = 1000;
constexpr int largestOutline = 100;

hb_script_t scriptOf(char32_t character) {
    const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), character);
    // Japanese mixes these within words, under the same rules.
    return script == HB_SCRIPT_HIRAGANA || script == HB_SCRIPT_KATAKANA ? HB_SCRIPT_HAN : script;
}

// Returns true for what the scripts share: digits, punctuation, spaces, symbols and some combining marks.
bool isShared(hb_script_t script) {
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN;
}

// Returns true if two adjacent characters with glyphs of their own still belong to one syllable: a half
// letter and the next one, or, in Thai, a consonant and the vowel beside it.
bool areOneSyllable(char32_t left, char32_t right) {
    static constexpr std::u32string_view thaiVowelsBefore = U"เแโใไ", thaiSignsAfter = U"ะาำๅๆฯ";
    constexpr unsigned virama = 9;
    return !isShared(scriptOf(right)) &&
           (hb_unicode_combining_class(hb_unicode_funcs_get_default(), left) == virama ||
            thaiVowelsBefore.find(left) != std::u32string_view::npos ||
            thaiSignsAfter.find(right) != std::u32string_view::npos);
}

}  // namespace

struct FreeTypeGlyphSource::Library {
    Library() : buffer(hb_buffer_create()) {
        if (FT_Init_FreeType(&freeType) != 0)
            freeType = nullptr;
    }
    ~Library() { FT_Done_FreeType(freeType); }
    Library(const Library&) = delete;
    Library& operator=(const Library&) = delete;

    // Returns the content of one of the game's font files, or null if it cannot be read. All sizes of a font
    // share it.
    FontFile load(const std::string& path) {
        std::weak_ptr<hb_face_t>& known = files[path];
        if (FontFile file = known.lock())
            return file;
        std::vector<uint8_t> bytes;
        if (FileUtils::getInstance()->getContents(path, &bytes) != FileUtils::Status::OK)
            return nullptr;
        FontFile file = makeFontFile(std::move(bytes));
        known = file;
        return file;
    }

    // Returns the content of an installed font's file, which stays mapped.
    FontFile loadInstalled(const std::string& path) {
        FontFile& file = installedFiles[path];
        if (!file)
            file = openFontFile(path);
        return file;
    }

    SystemFonts& getInstalled() {
        if (!installed) {
            installed = std::make_unique<SystemFonts>(
                std::vector<std::string>{"/system/fonts", "/usr/share/fonts", "/usr/local/share/fonts"});
        }
        return *installed;
    }

    FT_Library freeType = nullptr;
    // Reused for every text.
    std::unique_ptr<hb_buffer_t, Releaser<hb_buffer_destroy>> buffer;
    std::map<std::string, std::weak_ptr<hb_face_t>> files;
    std::map<std::string, FontFile> installedFiles;
    std::unique_ptr<SystemFonts> installed;
};

namespace {

class FreeTypeFont final : public GlyphFont {
public:
    // If `usesFallbacks` is true, characters that the typeface lacks are taken from other installed fonts.
    FreeTypeFont(std::shared_ptr<FreeTypeGlyphSource::Library> library, std::unique_ptr<Typeface> typeface,
                 FT_F26Dot6 size, int outlineSize, bool usesFallbacks)
        : library_(std::move(library)), size_(size), usesFallbacks_(usesFallbacks) {
        typefaces_.push_back(std::move(typeface));
        FT_Stroker stroker = nullptr;
        if (outlineSize > 0 && FT_Stroker_New(library_->freeType, &stroker) == 0) {
            FT_Stroker_Set(stroker, std::min(outlineSize, largestOutline) * 64, FT_STROKER_LINECAP_ROUND,
                           FT_STROKER_LINEJOIN_ROUND, 0);
            stroker_.reset(stroker);
        }
    }

    int getAscent() const override { return typefaces_[0]->getAscent(); }
    int getDescent() const override { return typefaces_[0]->getDescent(); }

    uint32_t findGlyph(char32_t character) override {
        const size_t typeface = findTypeface(character, 0);
        return numberOf(typeface, typefaces_[typeface]->findGlyph(character));
    }

    bool getGlyph(uint32_t glyph, Glyph* result) override {
        const size_t typeface = glyph >> glyphBits;
        return typeface < typefaces_.size() &&
               typefaces_[typeface]->draw(glyph & ((1u << glyphBits) - 1), stroker_.get(), result);
    }

    std::vector<ShapedGlyph> shape(std::u32string_view text, const std::string& language) override {
        const hb_language_t tag = hb_language_from_string(language.c_str(), -1);
        std::vector<ShapedGlyph> glyphs;
        glyphs.reserve(text.size());
        hb_buffer_t* const buffer = library_->buffer.get();
        for (const Run& run : findRuns(text)) {
            typefaces_[run.typeface]->shape(text, run.begin, run.end, run.script, tag, buffer);
            addGlyphs(text, run.typeface, buffer, &glyphs);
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
        const bool lacksLetters = std::any_of(runs.begin(), runs.end(), [](const Run& run) {
            return run.typeface != 0 && !isShared(run.script);
        });
        // Rather than mixing two typefaces in a line, take one that has all of its letters.
        if (const size_t other = lacksLetters ? findFallback(lettersOf(text), 0) : 0; other != 0)
            runs = findRuns(text, other);
        return runs;
    }

    // Takes characters from the typeface `preferred` as far as it has them.
    std::vector<Run> findRuns(std::u32string_view text, size_t preferred) {
        std::vector<Run> runs;
        for (size_t i = 0; i < text.size(); ++i) {
            const hb_script_t script = scriptOf(text[i]);
            Run* const last = runs.empty() ? nullptr : &runs.back();
            // A combining mark stays with its letter.
            const size_t typeface =
                last && script == HB_SCRIPT_INHERITED ? last->typeface : findTypeface(text[i], preferred);
            if (last && typeface == last->typeface &&
                (script == last->script || isShared(script) || isShared(last->script))) {
                last->end = i + 1;
                if (isShared(last->script))
                    last->script = script;
            } else {
                runs.push_back({i, i + 1, typeface, script});
            }
        }
        return runs;
    }

    static std::u32string lettersOf(std::u32string_view text) {
        std::u32string letters;
        std::copy_if(text.begin(), text.end(), std::back_inserter(letters),
                     [](char32_t character) { return !isShared(scriptOf(character)); });
        return letters;
    }

    size_t findTypeface(char32_t character, size_t preferred) {
        if (typefaces_[preferred]->findGlyph(character) != 0)
            return preferred;
        for (size_t typeface = 0; typeface < typefaces_.size(); ++typeface) {
            if (typefaces_[typeface]->findGlyph(character) != 0)
                return typeface;
        }
        return findFallback({&character, 1}, preferred);
    }

    // Returns an installed typeface that has all of `characters`, or `otherwise` if there is none.
    size_t findFallback(std::u32string_view characters, size_t otherwise) {
        const std::string path = usesFallbacks_ ? library_->getInstalled().findFileWith(characters) : "";
        if (path.empty())
            return otherwise;
        const auto [entry, isNew] = fallbacks_.try_emplace(path, otherwise);
        if (isNew) {
            if (auto typeface = Typeface::open(library_->freeType, library_->loadInstalled(path), size_)) {
                entry->second = typefaces_.size();
                typefaces_.push_back(std::move(typeface));
            }
        }
        return entry->second;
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
            if (!glyphs->empty() &&
                (continues || areOneSyllable(text[glyph.cluster - 1], text[glyph.cluster])))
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
    bool usesFallbacks_;
    // The font's own typeface, and then the fallbacks that were needed so far.
    std::vector<std::unique_ptr<Typeface>> typefaces_;
    std::map<std::string, size_t> fallbacks_;
};

FT_F26Dot6 toFixedPoint(float size) {
    return static_cast<FT_F26Dot6>(std::clamp(size, smallestSize, largestSize) * 64);
}

}  // namespace

FreeTypeGlyphSource::FreeTypeGlyphSource() : library_(std::make_shared<Library>()) {}
FreeTypeGlyphSource::~FreeTypeGlyphSource() = default;

std::unique_ptr<GlyphFont> FreeTypeGlyphSource::openFile(const std::string& path, float size,
                                                         int outlineSize) {
    const FT_F26Dot6 fixedSize = toFixedPoint(size);
    auto typeface = Typeface::open(library_->freeType, library_->load(path), fixedSize);
    if (!typeface) {
        logOnce("Font file \"%s\" cannot be read", path.c_str());
        return nullptr;
    }
    return std::make_unique<FreeTypeFont>(library_, std::move(typeface), fixedSize, outlineSize, false);
}

std::unique_ptr<GlyphFont> FreeTypeGlyphSource::openSystemFont(const std::string& name, float size,
                                                               int outlineSize) {
    const FT_F26Dot6 fixedSize = toFixedPoint(size);
    std::unique_ptr<Typeface> typeface;
    if (FileUtils::getInstance()->isRegularFile(name))
        typeface = Typeface::open(library_->freeType, library_->load(name), fixedSize);
    if (!typeface) {
        typeface = Typeface::open(
            library_->freeType, library_->loadInstalled(library_->getInstalled().findFile(name)), fixedSize);
    }
    if (!typeface) {
        logOnce("No font is installed for \"%s\"", name.c_str());
        return nullptr;
    }
    return std::make_unique<FreeTypeFont>(library_, std::move(typeface), fixedSize, outlineSize, true);
}

}  // namespace engine
