#include "engine/label/FontTrial.h"

#include <hb.h>
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <future>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/label/FreeTypeGlyphSource.h"
#include "engine/label/LetterClock.h"
#include "engine/label/LetterParts.h"
#include "engine/label/Typeface.h"
#include "engine/schedule/StartThread.h"

namespace engine {

namespace {

constexpr int64_t longestLetter = 250'000;
// Nobody waits any longer for a letter that takes this.
constexpr int64_t endlessLetter = 5'000'000;
// The largest honest fonts, with 65,535 letters, take some seconds, and a minute on a slow phone.
constexpr int64_t longestTrial = 300'000'000;
constexpr float triedSize = 200;

// A letter that takes a minute cannot be stopped. While so many are still being drawn, each on a thread of
// its own, no further font is accepted: all of them come from somebody who means harm.
constexpr size_t mostEndlessTrials = 8;

/// Shared by the thread that draws and the one that waits. If a letter takes long, the first ends later.
struct Trial {
    LetterClock clock;
    std::promise<bool> hasPassed;
};

std::mutex endlessMutex;
/// Those that nobody waits for any more. The thread of each one keeps it until its letter is done. Never
/// destroyed, because a trial may be running when the process ends.
auto& endlessTrials = *new std::vector<std::weak_ptr<Trial>>();

bool hasTooManyEndlessTrials() {
    const std::lock_guard lock(endlessMutex);
    std::erase_if(endlessTrials, [](const std::weak_ptr<Trial>& trial) { return trial.expired(); });
    return endlessTrials.size() >= mostEndlessTrials;
}

std::vector<char32_t> charactersOf(hb_face_t* font) {
    const std::unique_ptr<hb_set_t, Releaser<hb_set_destroy>> set(hb_set_create());
    hb_face_collect_unicodes(font, set.get());
    std::vector<char32_t> characters;
    for (hb_codepoint_t character = HB_SET_VALUE_INVALID; hb_set_next(set.get(), &character);)
        characters.push_back(character);
    return characters;
}

/// Returns false if a letter of a font has too many parts.
bool hasReasonableParts(const std::string& path, LetterClock* clock) {
    FT_Library started = nullptr;
    FT_Face font = nullptr;
    if (FT_Init_FreeType(&started) != 0)
        return true;
    const std::unique_ptr<FT_LibraryRec_, Releaser<FT_Done_FreeType>> freeType(started);
    if (FT_New_Face(started, path.c_str(), 0, &font) != 0)
        return true;
    for (FT_Long glyph = 0; glyph < font->num_glyphs; ++glyph) {
        clock->beginLetter();
        if (!isReasonableLetter(font, static_cast<unsigned>(glyph)))
            return false;
    }
    return true;
}

/// Draws each letter of a font, and shapes a text of each character. Returns false if one takes too long.
bool drawLetters(const std::string& path, hb_face_t* file, LetterClock* clock) {
    // A large file takes longer to open than a letter may, but not as long as an endless one.
    clock->beginLetter();
    FreeTypeGlyphSource source({}, longestTrial);
    std::vector<std::unique_ptr<GlyphFont>> sizes;
    for (float size = triedSize; size >= 1; size /= 2) {
        if (auto font = source.openFile(path, size, 0))
            sizes.push_back(std::move(font));
    }
    if (sizes.empty())
        return true;
    // FreeType looks at other letters when it draws one, so all are counted first.
    if (!hasReasonableParts(path, clock))
        return false;
    const auto isQuick = [clock](const auto& work) {
        // With the first letter, FreeType prepares the whole font. So a slow one is drawn again.
        for (int attempt = 0; attempt < 2; ++attempt) {
            clock->beginLetter();
            work();
            if (clock->ofLetter() <= longestLetter)
                return clock->total() <= longestTrial;
        }
        return false;
    };
    // A letter that is too large for one size can be drawn in a smaller one.
    const auto draw = [&sizes](unsigned glyph) {
        Glyph drawn;
        for (size_t i = 0; i < sizes.size() && drawn.letter.width == 0; ++i)
            sizes[i]->getGlyph(glyph, &drawn);
    };
    for (unsigned glyph = 0; glyph < hb_face_get_glyph_count(file); ++glyph)
        if (!isQuick([&] { draw(glyph); }))
            return false;
    std::vector<char32_t> characters;
    if (!isQuick([&] { characters = charactersOf(file); }))
        return false;
    // Some letters are slow only beside others.
    constexpr size_t lengthOfText = 100;
    return std::all_of(characters.begin(), characters.end(), [&](char32_t character) {
        return isQuick([&] { sizes[0]->shape(std::u32string(lengthOfText, character), {}, false); });
    });
}

}  // namespace

bool hasQuickLetters(const std::string& fullPath) {
    const std::shared_ptr<FontFile> file = openFontFile(fullPath);
    if (!file || hb_face_get_glyph_count(file->content.get()) == 0)
        return true;
    if (hasTooManyEndlessTrials())
        return false;
    const auto trial = std::make_shared<Trial>();
    std::future<bool> hasPassed = trial->hasPassed.get_future();
    startThread([trial, fullPath, file] {
        constexpr int background = 5;
        setpriority(PRIO_PROCESS, 0, background);  // of this thread only
        trial->hasPassed.set_value(drawLetters(fullPath, file->content.get(), &trial->clock));
    });
    const auto hasEndedWithin = [&hasPassed](std::chrono::milliseconds time) {
        return hasPassed.wait_for(time) == std::future_status::ready;
    };
    while (!hasEndedWithin(std::chrono::milliseconds(20))) {
        // The clock of a thread that has just ended tells nothing.
        if (trial->clock.ofLetter() > endlessLetter && !hasEndedWithin(std::chrono::milliseconds(0))) {
            const std::lock_guard lock(endlessMutex);
            endlessTrials.push_back(trial);
            return false;
        }
    }
    return hasPassed.get();
}

}  // namespace engine
