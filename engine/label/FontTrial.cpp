#include "engine/label/FontTrial.h"

#include <hb.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/label/FreeTypeGlyphSource.h"
#include "engine/label/LetterClock.h"
#include "engine/label/Typeface.h"
#include "engine/schedule/StartThread.h"

namespace engine {

namespace {

constexpr int64_t longestLetter = 1'000'000;
// A font with tens of thousands of letters would take minutes. Those that are left out cannot hold up the
// game either, see BackgroundFonts.
constexpr int64_t longestTrial = 3'000'000;
constexpr uint64_t fewestLetters = longestTrial / 100'000;

// The largest that a label can draw, which takes longest. It is tried without an outline: a very thick one
// takes ten times as long as the letter, which is half a second for the finest drawings in honest fonts.
constexpr float largestSize = 400;

// A letter that takes a minute cannot be stopped. While so many are still being drawn, each on a thread of
// its own, no further font is accepted: all of them come from somebody who means harm.
constexpr int mostEndlessTrials = 8;

/// Shared by the thread that draws and the one that waits. If a letter takes long, the first ends later.
struct Trial {
    LetterClock clock;
    std::mutex mutex;
    std::condition_variable ended;
    bool hasEnded = false;
    bool hasPassed = false;
    bool isGivenUp = false;
};

std::mutex endlessMutex;
int endlessTrials = 0;

void countEndless(int change) {
    const std::lock_guard lock(endlessMutex);
    endlessTrials += change;
}

std::vector<char32_t> charactersOf(hb_face_t* font) {
    const std::unique_ptr<hb_set_t, Releaser<hb_set_destroy>> set(hb_set_create());
    hb_face_collect_unicodes(font, set.get());
    std::vector<char32_t> characters;
    for (hb_codepoint_t character = HB_SET_VALUE_INVALID; hb_set_next(set.get(), &character);)
        characters.push_back(character);
    return characters;
}

/// Draws each letter of a font, and shapes each of its characters alone, until the time is over.
bool drawLetters(const std::string& path, hb_face_t* file, LetterClock* clock) {
    const std::unique_ptr<GlyphFont> font =
        FreeTypeGlyphSource(std::vector<std::string>()).openFile(path, largestSize, 0);
    if (!font)
        return true;
    const uint64_t count = hb_face_get_glyph_count(file);
    const std::vector<char32_t> characters = charactersOf(file);
    for (uint64_t i = 0; i < count; ++i) {
        if (clock->total() > longestTrial)
            return i >= fewestLetters;
        // In steps of a prime number, so that what is tried comes from all parts of the font.
        const uint64_t next = i * 1'000'003;
        clock->beginLetter();
        Glyph glyph;
        font->getGlyph(static_cast<uint32_t>(next % count), &glyph);
        if (characters.empty())
            continue;
        clock->beginLetter();
        font->shape({&characters[next % characters.size()], 1}, {}, false);
    }
    return true;
}

void run(const std::string& path, hb_face_t* file, Trial* trial) {
    trial->clock.beginLetter();
    trial->clock.lowerPriority();
    const bool hasPassed = drawLetters(path, file, &trial->clock);
    const std::lock_guard lock(trial->mutex);
    trial->hasPassed = hasPassed;
    trial->hasEnded = true;
    if (trial->isGivenUp)
        countEndless(-1);
    trial->ended.notify_all();
}

}  // namespace

bool hasQuickLetters(const std::string& fullPath) {
    const std::shared_ptr<FontFile> file = openFontFile(fullPath);
    if (!file || hb_face_get_glyph_count(file->content.get()) == 0)
        return true;
    {
        const std::lock_guard lock(endlessMutex);
        if (endlessTrials >= mostEndlessTrials)
            return false;
    }
    const auto trial = std::make_shared<Trial>();
    startThread([trial, fullPath, file] { run(fullPath, file->content.get(), trial.get()); });
    std::unique_lock lock(trial->mutex);
    while (!trial->hasEnded) {
        trial->ended.wait_for(lock, std::chrono::milliseconds(20));
        if (!trial->hasEnded && trial->clock.ofLetter() > longestLetter) {
            trial->isGivenUp = true;
            countEndless(1);
            return false;
        }
    }
    return trial->hasPassed;
}

}  // namespace engine
