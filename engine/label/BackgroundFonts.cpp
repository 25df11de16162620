#include "engine/label/BackgroundFonts.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <optional>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/files/FileUtils.h"
#include "engine/label/LetterClock.h"
#include "engine/schedule/Clock.h"
#include "engine/schedule/WorkerThread.h"

namespace engine {

namespace {

/// How much time the game still has for the letters of font files: to wait for them, and to place them. On a
/// slow phone, a screen full of text takes a tenth of the most that it can be.
class Patience {
public:
    bool isLeft() {
        const int64_t now = Clock::current().steadyMicroseconds();
        left_ = std::min(most, left_ + std::max<int64_t>(now - refilledAt_, 0) / timePerPatience);
        refilledAt_ = now;
        return left_ > 0;
    }
    void spend(int64_t microseconds) { left_ -= microseconds; }

private:
    static constexpr int64_t most = 1'000'000;
    static constexpr int64_t timePerPatience = 10;

    int64_t left_ = most;
    int64_t refilledAt_ = 0;
};

Patience patience;

/// What a thread has been asked to do. It belongs to that thread until it is done.
struct Job {
    std::atomic<bool> isDone = false;
};

struct Text : Job {
    std::vector<ShapedGlyph> glyphs;
};

using Letters = std::map<uint32_t, std::optional<Glyph>>;

/// A font file at one size.
struct SizedFont {
    /// These belong to the thread that reads the file.
    std::unique_ptr<GlyphFont> font;
    std::set<uint32_t> drawn;

    /// Nobody wants its texts any more.
    std::atomic<bool> isDropped = false;
    /// The letters that are drawn and have not been fetched yet, with a lock. One that cannot be drawn is
    /// nullopt.
    Letters letters;
    std::mutex mutex;
};

struct Metrics : Job {
    bool isFont = false;
    int ascent = 0;
    int descent = 0;
};

}  // namespace

/// The thread that reads a font file, with a font library of its own.
class BackgroundFonts::Reader {
public:
    /// Queues a job. `work` must call beginLetter() before anything that can take long.
    void start(std::shared_ptr<Job> job, std::function<void(Reader&)> work) {
        ++openJobs_;
        thread_.run([this, job = std::move(job), work = std::move(work)] {
            work(*this);
            const std::lock_guard lock(mutex_);
            job->isDone = true;
            --openJobs_;
            done_.notify_all();
        });
    }

    /// Returns whether the job is done. Waits for it as long as the game can afford that.
    bool finish(const Job& job) {
        // The system may refuse the thread for now.
        constexpr int longestStart = 1000;
        constexpr int64_t longestLetter = 1'000'000;
        std::unique_lock lock(mutex_);
        int64_t before = clock_.total();
        for (int i = 0; !job.isDone && patience.isLeft() && (clock_.isRunning() || i < longestStart); ++i) {
            done_.wait_for(lock, std::chrono::milliseconds(1));
            const int64_t now = clock_.total();
            patience.spend(now - std::exchange(before, now));
        }
        if (!job.isDone && clock_.ofLetter() > longestLetter)
            clock_.lowerPriority();
        return job.isDone;
    }

    bool isIdle() const { return openJobs_ == 0; }

    // ---- For jobs

    void beginLetter() { clock_.beginLetter(); }
    FreeTypeGlyphSource& fonts() { return fonts_; }

private:
    FreeTypeGlyphSource fonts_;
    LetterClock clock_;
    std::mutex mutex_;
    std::condition_variable done_;
    std::atomic<int> openJobs_ = 0;
    WorkerThread thread_;
};

namespace {

using Reader = BackgroundFonts::Reader;

class BackgroundFont final : public GlyphFont {
public:
    explicit BackgroundFont(std::shared_ptr<Reader> reader) : reader_(std::move(reader)) {}
    ~BackgroundFont() override {
        font_->isDropped = true;
        reader_->start(std::make_shared<Job>(), [font = font_](Reader&) { delete font; });
    }

    /// Must be called once. Returns false if `open` returns null, or if it takes too long.
    bool open(std::function<std::unique_ptr<GlyphFont>(FreeTypeGlyphSource&)> open) {
        const auto metrics = std::make_shared<Metrics>();
        reader_->start(metrics, [metrics, font = font_, open = std::move(open)](Reader& reader) {
            if (font->isDropped)
                return;
            reader.beginLetter();
            font->font = open(reader.fonts());
            metrics->isFont = font->font != nullptr;
            if (metrics->isFont) {
                metrics->ascent = font->font->getAscent();
                metrics->descent = font->font->getDescent();
            }
        });
        if (!reader_->finish(*metrics))
            return false;
        ascent_ = metrics->ascent;
        descent_ = metrics->descent;
        return metrics->isFont;
    }

    int getAscent() const override { return ascent_; }
    int getDescent() const override { return descent_; }

    uint32_t findGlyph(char32_t character) override {
        const std::vector<ShapedGlyph> found = take(*ask([character](SizedFont& font) {
            return std::vector<ShapedGlyph>{{.glyph = font.font->findGlyph(character)}};
        }));
        return found.empty() ? 0 : found[0].glyph;
    }

    bool getGlyph(uint32_t glyph, Glyph* result) override {
        Letters::node_type letter = fetch(glyph);
        if (letter.empty()) {
            take(*ask([glyph](SizedFont& font) {
                font.drawn.erase(glyph);
                return std::vector<ShapedGlyph>{{.glyph = glyph}};
            }));
            letter = fetch(glyph);
        }
        if (letter.empty() || !letter.mapped())
            return false;
        *result = std::move(*letter.mapped());
        return true;
    }

    std::vector<ShapedGlyph> shape(std::u32string_view text, const std::string& language,
                                   bool isRightToLeft) override {
        constexpr size_t mostTexts = 200;
        if (texts_.size() > mostTexts)
            std::erase_if(texts_, [](const auto& entry) { return entry.second->isDone.load(); });
        const std::u32string kept(text);
        std::shared_ptr<Text>& answer = texts_[{kept, language, isRightToLeft}];
        if (!answer)
            answer = ask([kept, language, isRightToLeft](SizedFont& font) {
                return font.font->shape(kept, language, isRightToLeft);
            });
        return take(*answer);
    }

private:
    /// Lets the thread find out which glyphs show a text, and draw them.
    std::shared_ptr<Text> ask(std::function<std::vector<ShapedGlyph>(SizedFont&)> shape) {
        const auto text = std::make_shared<Text>();
        reader_->start(text, [text, font = font_, shape = std::move(shape)](Reader& reader) {
            reader.beginLetter();
            if (!font->isDropped)
                text->glyphs = shape(*font);
            for (const ShapedGlyph& shaped : text->glyphs) {
                if (font->isDropped || !font->drawn.insert(shaped.glyph).second)
                    continue;
                reader.beginLetter();
                Glyph glyph;
                const bool isDrawn = font->font->getGlyph(shaped.glyph, &glyph);
                const std::lock_guard lock(font->mutex);
                font->letters[shaped.glyph] = isDrawn ? std::optional(std::move(glyph)) : std::nullopt;
            }
        });
        return text;
    }

    /// Returns the glyphs of a text, or none if they are still being drawn, or if the game has had too many
    /// letters to place lately.
    std::vector<ShapedGlyph> take(const Text& text) {
        constexpr int64_t timePerLetter = 2;
        if (!reader_->finish(text) || !patience.isLeft())
            return {};
        patience.spend(static_cast<int64_t>(text.glyphs.size()) * timePerLetter);
        return text.glyphs;
    }

    Letters::node_type fetch(uint32_t glyph) {
        const std::lock_guard lock(font_->mutex);
        return font_->letters.extract(glyph);
    }

    const std::shared_ptr<Reader> reader_;
    SizedFont* const font_ = new SizedFont();
    int ascent_ = 0;
    int descent_ = 0;
    /// The texts that were asked for lately, by their characters, language and direction.
    std::map<std::tuple<std::u32string, std::string, bool>, std::shared_ptr<Text>> texts_;
};

}  // namespace

BackgroundFonts::BackgroundFonts() = default;
BackgroundFonts::~BackgroundFonts() = default;

std::unique_ptr<GlyphFont> BackgroundFonts::openFile(const std::string& path, float size, int outlineSize) {
    auto font = std::make_unique<BackgroundFont>(findReader(path));
    const bool isOpen =
        font->open([=](FreeTypeGlyphSource& fonts) { return fonts.openFile(path, size, outlineSize); });
    return isOpen ? std::move(font) : nullptr;
}

std::unique_ptr<GlyphFont> BackgroundFonts::openSystemFont(const std::string& name, float size,
                                                           int outlineSize) {
    if (!FileUtils::getInstance()->isRegularFile(name))
        return installed_.openSystemFont(name, size, outlineSize);
    auto font = std::make_unique<BackgroundFont>(findReader(name));
    if (font->open([=](FreeTypeGlyphSource& fonts) { return fonts.openSystemFont(name, size, outlineSize); }))
        return font;
    return installed_.openSystemFont({}, size, outlineSize);
}

std::shared_ptr<BackgroundFonts::Reader> BackgroundFonts::findReader(const std::string& path) {
    std::erase_if(readers_,
                  [](const auto& entry) { return entry.second.use_count() == 1 && entry.second->isIdle(); });
    std::shared_ptr<Reader>& reader = readers_[FileUtils::getInstance()->fullPathForFilename(path)];
    if (!reader)
        reader = std::make_shared<Reader>();
    return reader;
}

}  // namespace engine
