#include "engine/label/BackgroundFonts.h"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <future>
#include <set>
#include <utility>
#include <vector>

#include "engine/files/FileUtils.h"
#include "engine/label/LetterClock.h"
#include "engine/schedule/Clock.h"
#include "engine/schedule/WorkerThread.h"

namespace engine {

namespace {

/// How many microseconds of processor time the game still waits for letters. A screen full of text takes a
/// slow phone a tenth of the most that it can be.
class Patience {
public:
    /// Returns what is left, which is always enough for a usual letter.
    int64_t refill() {
        constexpr int64_t least = 1000, timePerPatience = 10;
        const int64_t now = Clock::current().steadyMicroseconds();
        left_ = std::clamp(left_ + std::max<int64_t>(now - refilledAt_, 0) / timePerPatience, least, most);
        refilledAt_ = now;
        return left_;
    }
    void spend(int64_t microseconds) { left_ -= microseconds; }

private:
    static constexpr int64_t most = 2'000'000;

    int64_t left_ = most;
    int64_t refilledAt_ = 0;
};

Patience patience;

}  // namespace

/// The thread that reads a font file, with a font library of its own.
class BackgroundFonts::Reader {
public:
    enum class Outcome { Done, TooSlow, NoThread };

    /// Lets the thread do something, and waits for that. If it takes too long, the thread goes on with it,
    /// and is too slow for anything else until it has finished. The system may also refuse the thread for
    /// now.
    Outcome run(std::function<void(FreeTypeGlyphSource&)> work) {
        constexpr int longestStart = 100;
        if (isBusy())
            return clock_.isRunning() ? Outcome::TooSlow : Outcome::NoThread;
        const auto ended = std::make_shared<std::promise<void>>();
        end_ = ended->get_future();
        const int64_t before = clock_.total(), longest = patience.refill();
        thread_.run([this, work = std::move(work), ended] {
            clock_.beginLetter();
            work(fonts_);
            ended->set_value();
        });
        Outcome outcome = Outcome::Done;
        for (int i = 0; outcome == Outcome::Done && !hasEndedWithin(std::chrono::milliseconds(1)); ++i) {
            if (clock_.isRunning() && clock_.total() - before > longest)
                outcome = Outcome::TooSlow;
            else if (!clock_.isRunning() && i > longestStart)
                outcome = Outcome::NoThread;
        }
        patience.spend(clock_.total() - before);
        if (outcome == Outcome::TooSlow)
            clock_.lowerPriority();
        return outcome;
    }

    /// Destroys a font on the thread, which may still be using it.
    void close(std::shared_ptr<GlyphFont> font) {
        thread_.run([font = std::move(font)] {});
    }

    bool isBusy() const { return end_.valid() && !hasEndedWithin(std::chrono::milliseconds(0)); }

private:
    bool hasEndedWithin(std::chrono::milliseconds time) const {
        return end_.wait_for(time) == std::future_status::ready;
    }

    FreeTypeGlyphSource fonts_;
    LetterClock clock_;
    std::future<void> end_;
    WorkerThread thread_;
};

namespace {

using Reader = BackgroundFonts::Reader;

class BackgroundFont final : public GlyphFont {
public:
    BackgroundFont(std::shared_ptr<Reader> reader, std::shared_ptr<GlyphFont> font)
        : reader_(std::move(reader)),
          font_(std::move(font)),
          ascent_(font_->getAscent()),
          descent_(font_->getDescent()) {}
    ~BackgroundFont() override { reader_->close(std::move(font_)); }

    int getAscent() const override { return ascent_; }
    int getDescent() const override { return descent_; }

    uint32_t findGlyph(char32_t character) override {
        return ask<uint32_t>([character](GlyphFont& font) { return font.findGlyph(character); });
    }

    bool getGlyph(uint32_t glyph, Glyph* result) override {
        if (!letters_.contains(glyph))
            draw({glyph});
        Letters::node_type letter = letters_.extract(glyph);
        if (letter.empty())
            return false;
        *result = std::move(letter.mapped());
        return true;
    }

    std::vector<ShapedGlyph> shape(std::u32string_view text, const std::string& language,
                                   bool isRightToLeft) override {
        const auto glyphs = ask<std::vector<ShapedGlyph>>(
            [text = std::u32string(text), language, isRightToLeft](GlyphFont& font) {
                return font.shape(text, language, isRightToLeft);
            });
        // All new letters at once, because changing threads for each takes longer than most letters.
        std::set<uint32_t> newOnes;
        for (const ShapedGlyph& shaped : glyphs)
            if (known_.insert(shaped.glyph).second)
                newOnes.insert(shaped.glyph);
        if (!newOnes.empty())
            draw(newOnes);
        return glyphs;
    }

private:
    using Letters = std::map<uint32_t, Glyph>;

    /// Adds letters to `letters_`, as far as they can be drawn in time.
    void draw(const std::set<uint32_t>& glyphs) {
        letters_.merge(ask<Letters>([glyphs](GlyphFont& font) {
            Letters letters;
            for (const uint32_t glyph : glyphs)
                if (Glyph letter; font.getGlyph(glyph, &letter))
                    letters[glyph] = std::move(letter);
            return letters;
        }));
    }

    /// Returns what `question` returns on the thread, or an empty answer if that takes too long.
    template <typename Answer, typename Question>
    Answer ask(Question question) {
        const auto answer = std::make_shared<Answer>();
        const auto outcome =
            reader_->run([=, font = font_](FreeTypeGlyphSource&) { *answer = question(*font); });
        return outcome == Reader::Outcome::Done ? std::move(*answer) : Answer();
    }

    const std::shared_ptr<Reader> reader_;
    std::shared_ptr<GlyphFont> font_;
    const int ascent_;
    const int descent_;
    /// The glyphs of all texts so far.
    std::set<uint32_t> known_;
    /// Those that are drawn and have not been fetched yet.
    Letters letters_;
};

}  // namespace

BackgroundFonts::BackgroundFonts() = default;
BackgroundFonts::~BackgroundFonts() = default;

std::unique_ptr<GlyphFont> BackgroundFonts::openFile(const std::string& path, float size, int outlineSize) {
    return open(path, [=](FreeTypeGlyphSource& fonts) { return fonts.openFile(path, size, outlineSize); });
}

std::unique_ptr<GlyphFont> BackgroundFonts::openSystemFont(const std::string& name, float size,
                                                           int outlineSize) {
    std::unique_ptr<GlyphFont> font =
        open(name, [=](FreeTypeGlyphSource& fonts) { return fonts.openSystemFont(name, size, outlineSize); });
    return font ? std::move(font) : direct_.openSystemFont({}, size, outlineSize);
}

std::unique_ptr<GlyphFont> BackgroundFonts::open(const std::string& name, const Opening& opening) {
    const FileUtils& files = *FileUtils::getInstance();
    const std::string file = files.isRegularFile(name) ? files.fullPathForFilename(name) : "";
    if (file.empty() || file.starts_with(FileUtils::packagePrefix))
        return opening(direct_);
    const std::shared_ptr<Reader> reader = findReader(file);
    const auto font = std::make_shared<std::shared_ptr<GlyphFont>>();
    const auto outcome = reader->run([=](FreeTypeGlyphSource& fonts) { *font = opening(fonts); });
    if (outcome == Reader::Outcome::NoThread)
        return opening(direct_);
    if (outcome == Reader::Outcome::TooSlow || !*font)
        return nullptr;
    return std::make_unique<BackgroundFont>(reader, std::move(*font));
}

std::shared_ptr<BackgroundFonts::Reader> BackgroundFonts::findReader(const std::string& fullPath) {
    std::erase_if(readers_,
                  [](const auto& entry) { return entry.second.use_count() == 1 && !entry.second->isBusy(); });
    std::shared_ptr<Reader>& reader = readers_[fullPath];
    if (!reader)
        reader = std::make_shared<Reader>();
    return reader;
}

}  // namespace engine
