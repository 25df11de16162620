/*
 * Makes a reduced bitmap font in steps that alternate between the main thread and disk tasks. The
 * main thread looks up the letters, a task arranges them, the main thread draws the page, a task
 * writes the files, and the main thread reports the result. One shared Job carries everything from
 * step to step. Each step starts after the previous one has ended, so the Job needs no lock.
 */
#include "engine_ext/texmerge/OrvFontTool.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/schedule/TaskPool.h"
#include "engine/sprite/RenderTexture.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Image.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/TextureCache.h"
#include "engine_ext/texmerge/MergeFolder.h"
#include "engine_ext/texmerge/ReducedFont.h"

namespace mtp {

namespace {

using engine::RefPtr;
using engine::TaskPool;

/// Everything that belongs to one new font. The main thread makes it and destroys it.
struct Job {
    RefPtr<engine::BitmapFont> font;
    // The letters refer to this atlas's textures by number, so it has to live until the page is
    // drawn.
    RefPtr<engine::FontAtlas> atlas;
    /// The letters to copy, with their places in the old font's textures.
    LetterMap letters;
    std::string newFontName;
    std::function<void(bool)> done;

    CharMapResult layout;
    RefPtr<engine::Image> page;
    // Written by the disk task and read by finish() afterwards. It stays false if the page could
    // not be drawn.
    bool isSaved = false;

    std::string pageFile() const { return getPictureOfReducedFont(newFontName); }
};

engine::Sprite* showLetter(const engine::LetterDefinition& letter, engine::FontAtlas* atlas) {
    // A letter of 20 by 30 with a ratio of 0.5 is cut out as 10 by 15. The same size serves as the
    // frame's full size, so the sprite has no empty border that would shift it on the page.
    const engine::Size size = engine::Size(letter.width, letter.height) * letter.scaleRatio;
    return engine::Sprite::createWithSpriteFrame(engine::SpriteFrame::createWithTexture(
        atlas->getTexture(letter.textureID), {{letter.U, letter.V}, size}, letter.rotated, {}, size,
        letter.scaleRatio));
}

/// Draws the new page, or returns null if the driver cannot.
engine::Image* drawPage(const Job& job) {
    engine::RenderTexture* const target = engine::RenderTexture::create(job.layout.width, job.layout.height);
    if (!target)
        return nullptr;
    const RefPtr<engine::Node> letters = engine::Node::create();
    for (const auto& [character, place] : job.layout.letters) {
        // at() cannot fail here, because the layout was computed from this same map.
        engine::Sprite* const sprite = showLetter(job.letters.at(character), job.atlas.get());
        sprite->setAnchorPoint({0, 1});
        // The layout measures V downwards from the page's top, while node positions count upwards.
        // With the anchor at the sprite's top left corner, a page height of 128 and a V of 10 give
        // y = 118, which puts the letter's top edge 10 below the top.
        sprite->setPosition(place.U, float(job.layout.height) - place.V);
        letters->addChild(sprite);
    }
    target->beginWithClear({0, 0, 0, 0});
    // The node is not part of any scene, so it is visited by hand, and between begin and end its
    // drawing goes to the page.
    letters->visit(engine::Director::getInstance()->getRenderer(), engine::Mat4::identity, 0);
    target->end();
    // Drawing takes time that no animation should have to catch up with.
    engine::Director::getInstance()->setNextDeltaTimeZero();
    return target->newImage();
}

/// Writes the image as a PNG file with straight alpha. Image::saveToFile() would do that by itself, but cuts
/// the colours of translucent pixels a little lower, and the edges of letters consist of those.
bool savePage(const engine::Image& page, const std::string& path) {
    std::vector<uint8_t> pixels(page.getData(), page.getData() + page.getDataLength());
    for (size_t i = 0; i < pixels.size(); i += 4) {
        const int alpha = pixels[i + 3];
        // The drawn colours are multiplied by alpha, which is undone here: a colour of 64 with
        // alpha 128 becomes 64 * 255 / 128 = 127. The limit of 255 catches colours that exceed
        // their alpha, and alpha 0 is handled apart to avoid a division by zero.
        for (size_t c = i; c < i + 3; ++c)
            pixels[c] = static_cast<uint8_t>(alpha == 0 ? 0 : std::min(pixels[c] * 255 / alpha, 255));
    }
    const RefPtr<engine::Image> straight = engine::adopt(new engine::Image());
    return straight->initWithRawData(pixels.data(), page.getWidth(), page.getHeight(), false) &&
           straight->saveToFile(path);
}

bool saveFont(const Job& job) {
    const std::string folder = getMergeFolder();
    // The picture is written first, and the font file only if that worked, so a failed picture
    // never gets a new font file that refers to it. If the second write fails, the new picture
    // stays behind.
    return savePage(*job.page, folder + job.pageFile()) &&
           engine::FileUtils::getInstance()->writeStringToFile(
               generateFNTContent(job.pageFile(), *job.font, job.layout), folder + job.newFontName);
}

void finish(const Job& job) {
    if (job.isSaved) {
        // Earlier files with these names may have been loaded.
        engine::Director::getInstance()->getTextureCache()->removeTextureForKey(getMergeFolder() +
                                                                                job.pageFile());
        engine::FontAtlasCache::getInstance()->removeFontsIn(getMergeFolder());
    } else {
        engine::log("Reduced font %s cannot be drawn or written", job.newFontName.c_str());
    }
    // Comes after the caches are cleared, so that a receiver who loads the font at once gets the
    // new files.
    job.done(job.isSaved);
}

void drawAndSave(const std::shared_ptr<Job>& job) {
    job->page = drawPage(*job);
    // Without a page there is nothing to write, but the job still has to go through finish(),
    // since `done` must be called in any case.
    if (!job->page) {
        finish(*job);
        return;
    }
    TaskPool::getInstance()->enqueue(
        TaskPool::Queue::Disk, [job] { job->isSaved = saveFont(*job); }, [job] { finish(*job); });
}

void arrange(Job* job) {
    // Runs in a disk task and touches only the job, which the task's lambda keeps alive.
    job->layout =
        generateCharacterMapMinimum(job->letters, job->font->getSpacingX(), job->font->getSpacingY());
}

}  // namespace

OrvFontTool* OrvFontTool::getInstance() {
    static OrvFontTool* const instance = new OrvFontTool;
    return instance;
}

OrvFontTool::OrvFontTool() {
    openMergeFolder();
}

bool OrvFontTool::createUserLetterWithNewAtlasName(const std::string& fntFile, const std::string& newFontName,
                                                   const std::string& characters,
                                                   std::function<void(bool)> done) {
    const auto job = std::make_shared<Job>();
    job->font = engine::BitmapFont::create(fntFile);
    job->atlas = job->font ? job->font->createFontAtlas() : nullptr;
    // If the font or its atlas could not be created, the map stays empty, so the one test below
    // covers these cases too.
    if (job->atlas)
        job->letters = findLetters(characters, job->atlas.get());
    // The name is appended to the merge folder's path, so "a/b.fnt" is refused: its last component
    // "b.fnt" differs from the whole name.
    const bool isFileName = !newFontName.empty() && engine::lastPathComponent(newFontName) == newFontName;
    if (job->letters.empty() || !isFileName) {
        engine::log("Reduced font %s cannot be made from %s", newFontName.c_str(), fntFile.c_str());
        // The caller gets this call before the function has returned, and must be prepared for
        // that.
        done(false);
        return false;
    }
    job->newFontName = newFontName;
    job->done = std::move(done);
    TaskPool::getInstance()->enqueue(
        TaskPool::Queue::Disk, [job] { arrange(job.get()); }, [job] { drawAndSave(job); });
    return true;
}

}  // namespace mtp
