#include "engine/label/FontTrial.h"

#include <hb.h>

#include <algorithm>
#include <chrono>
#include <future>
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
        trial->clock.beginLetter();
        trial->clock.lowerPriority();
        trial->hasPassed.set_value(drawLetters(fullPath, file->content.get(), &trial->clock));
    });
    const auto hasEndedWithin = [&hasPassed](std::chrono::milliseconds time) {
        return hasPassed.wait_for(time) == std::future_status::ready;
    };
    while (!hasEndedWithin(std::chrono::milliseconds(20))) {
        // The clock of a thread that has just ended tells nothing.
        if (trial->clock.ofLetter() > longestLetter && !hasEndedWithin(std::chrono::milliseconds(0))) {
            const std::lock_guard lock(endlessMutex);
            endlessTrials.push_back(trial);
            return false;
        }
    }
    return hasPassed.get();
}

}  // namespace engine
