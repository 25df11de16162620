/*
 * Checks a cache that loads picture files into textures: one texture per file however its path is
 * written, replacements for missing pictures, loading in batches and in the background, removal
 * and reloading. Each test paints small pictures into an assets folder and uses a cache of its
 * own, and often tells textures apart by their width. Background loads answer while the test steps
 * the stage.
 */
#include "engine/texture/TextureCache.h"

#include <gtest/gtest.h>

#include "engine/app/Director.h"
#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/Image.h"
#include "engine/texture/Texture.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class TextureCacheTest : public EngineTest {
protected:
    // These settings are shared by the whole program, so one left changed would carry over into
    // later tests.
    ~TextureCacheTest() override {
        EngineConfig::setDefaultEmptyPic("");
        EngineConfig::setPictureReplaceWebp(false);
        EngineConfig::setAddImageAsyncWith2Threads(false);
    }

    void paint(const std::string& name, int size = 4) {
        folder.paint(name, size, size, [](int, int) { return red; });
    }

    TestAssets folder;
    TextureCache cache;
};

TEST_F(TextureCacheTest, SameFileSameTexture) {
    paint("ui/a.png");
    Texture* texture = cache.addImage("ui/a.png");
    ASSERT_TRUE(texture);
    EXPECT_EQ(cache.addImage("ui/a.png"), texture);
    EXPECT_EQ(cache.getTextureForKey(folder.path() + "ui/a.png"), texture);
    // Paths are brought to one form before the lookup. Without that, each detour would load the
    // same file as another texture.
    for (const std::string detour : {"./ui/a.png", "ui/.//a.png", "ui/../ui/a.png"}) {
        EXPECT_EQ(cache.addImage(detour), texture) << detour;
        EXPECT_EQ(cache.addImage(folder.path() + detour), texture) << detour;
    }
    EXPECT_EQ(texture->getPath(), folder.path() + "ui/a.png");
}

TEST_F(TextureCacheTest, MissingPicturesAreReplaced) {
    EXPECT_FALSE(cache.addImage("missing.png"));

    paint("empty.png");
    EngineConfig::setDefaultEmptyPic("empty.png");
    Texture* replacement = cache.addImage("empty.png");
    EXPECT_EQ(cache.addImage("missing.png"), replacement);
    // This name gets null even though a replacement is set.
    EXPECT_FALSE(cache.addImage("(null).tiff"));

    // The decoder ignores the extension, so a PNG with a WebP name is enough here.
    paint("other.webp");
    EXPECT_EQ(cache.addImage("other.png"), replacement);
    // Only other.webp exists. With the setting on, it answers for the PNG name, which also shows
    // that the earlier replacement was not stored under that name.
    EngineConfig::setPictureReplaceWebp(true);
    EXPECT_NE(cache.addImage("other.png"), replacement);

    // The replacement is itself missing now, so the answer is null, although the former
    // replacement is still in the cache.
    EngineConfig::setDefaultEmptyPic("gone.png");
    EXPECT_FALSE(cache.addImage("missing.png"));
}

TEST_F(TextureCacheTest, SeveralFilesAreLoadedTogether) {
    // The two bad names come first, so a failure that ended the batch would lose the twenty good
    // pictures. These differ in width, which would reveal textures stored under the wrong name.
    std::vector<std::string> names{"missing.png", "broken.png"};
    folder.write("broken.png", "\x89PNG and nothing else");
    for (int size = 1; size <= 20; size++) {
        names.push_back(std::to_string(size) + ".png");
        paint(names.back(), size);
    }
    cache.addImages(names);
    for (int size = 1; size <= 20; size++) {
        const Texture* texture = cache.getTextureForKey(std::to_string(size) + ".png");
        ASSERT_TRUE(texture) << size;
        EXPECT_EQ(texture->getPixelsWide(), size);
    }
    EXPECT_FALSE(cache.getTextureForKey("broken.png"));
}

TEST_F(TextureCacheTest, AsynchronousLoadsCallBackOnceEach) {
    paint("a.png");
    paint("cached.png");
    folder.write("broken.png", "\x89PNG and nothing else");
    Texture* cached = cache.addImage("cached.png");

    std::vector<std::pair<std::string, Texture*>> answers;
    const std::vector<std::string> names{"a.png", "cached.png", "missing.png", "a.png", "broken.png"};
    for (const std::string& name : names)
        cache.addImageAsync(name, [&, name](Texture* texture) {
            // By the time of the callback the texture has to be in the cache under its name.
            EXPECT_TRUE(texture == nullptr || texture == cache.getTextureForKey(name));
            answers.emplace_back(name, texture);
        });
    // No callback comes from within addImageAsync, not even for the picture that is already
    // cached.
    EXPECT_TRUE(answers.empty());
    ASSERT_TRUE(stage.stepUntil([&] { return answers.size() >= names.size(); }));
    // A few more steps give a surplus callback the chance to arrive before the exact count is
    // compared.
    step(3);
    EXPECT_EQ(answers.size(), names.size());

    // Answers are matched by name, as their order is left open. Both requests for a.png get the
    // one texture in the cache.
    for (const auto& [name, texture] : answers) {
        if (name == "a.png")
            EXPECT_EQ(texture, cache.getTextureForKey("a.png"));
        else
            EXPECT_EQ(texture, name == "cached.png" ? cached : nullptr);
    }
}

TEST_F(TextureCacheTest, APictureIsLoadedAgainAfterItWasRemoved) {
    paint("a.png");
    std::vector<Texture*> answers;
    // The second round loads anew what the first has removed. In the third, a direct load
    // overtakes the one in the background, and both have to give the same texture.
    for (size_t round = 1; round <= 3; ++round) {
        cache.addImageAsync("a.png", [&](Texture* texture) { answers.push_back(texture); });
        // In the last round the picture is needed before it has arrived.
        const Texture* const early = round == 3 ? cache.addImage("a.png") : nullptr;
        ASSERT_TRUE(stage.stepUntil([&] { return answers.size() >= round; }));
        EXPECT_EQ(answers.size(), round);
        EXPECT_TRUE(answers.back());
        EXPECT_TRUE(!early || answers.back() == early);
        // The cache may hold the last reference, so pointers from earlier rounds must not be
        // followed after this.
        cache.removeTextureForKey("a.png");
    }
}

TEST_F(TextureCacheTest, TwoThreadsLoadAllTheSame) {
    EngineConfig::setAddImageAsyncWith2Threads(true);
    size_t loaded = 0;
    for (int i = 0; i < 20; ++i) {
        const std::string name = std::to_string(i) + ".png";
        paint(name, i + 1);
        cache.addImageAsync(name, [&loaded, i](Texture* texture) {
            // A failed ASSERT leaves only this callback, so the count stays below 20 and the wait
            // below fails too.
            ASSERT_TRUE(texture);
            EXPECT_EQ(texture->getPixelsWide(), i + 1);
            ++loaded;
        });
    }
    EXPECT_TRUE(stage.stepUntil([&] { return loaded == 20; }));
}

TEST_F(TextureCacheTest, BareNamesFollowTheSearchPaths) {
    paint("old/ad.png");
    paint("new/ad.png", 8);
    FileUtils::getInstance()->setSearchPaths({folder.path() + "old"});
    // Stores the old picture under its full path. Once the search path changes, the same bare name
    // leads to another path, so the cached one must not answer.
    cache.addImage("ad.png");
    FileUtils::getInstance()->setSearchPaths({folder.path() + "new"});
    Texture* texture = cache.addImage("ad.png");
    EXPECT_EQ(texture->getPixelsWide(), 8);

    // Removal follows the current search path as well: the new picture goes and the old one stays.
    cache.removeTextureForKey("ad.png");
    EXPECT_FALSE(cache.getTextureForKey(folder.path() + "new/ad.png"));
    EXPECT_TRUE(cache.getTextureForKey(folder.path() + "old/ad.png"));
}

TEST_F(TextureCacheTest, TexturesInUseStay) {
    paint("used.png");
    paint("unused.png");
    // This reference, besides the cache's own, is what makes the texture count as used.
    const RefPtr<Texture> used = cache.addImage("used.png");
    cache.addImage("unused.png");
    // The last name was never loaded and must do no harm.
    cache.checkAndRemoveWithKeys({"used.png", "unused.png", "never.png"});
    EXPECT_EQ(cache.getTextureForKey("used.png"), used.get());
    EXPECT_FALSE(cache.getTextureForKey("unused.png"));

    cache.addImage("unused.png");
    cache.removeUnusedTextures();
    EXPECT_EQ(cache.getTextureForKey("used.png"), used.get());
    EXPECT_FALSE(cache.getTextureForKey("unused.png"));
}

TEST_F(TextureCacheTest, ReloadingKeepsTheObject) {
    paint("a.png");
    Texture* texture = cache.addImage("a.png");
    paint("a.png", 8);
    // The new picture goes into the existing object, so whoever holds the texture sees the change:
    // its width goes from 4 to 8.
    EXPECT_TRUE(cache.reloadTexture("a.png"));
    EXPECT_EQ(cache.addImage("a.png"), texture);
    EXPECT_EQ(texture->getPixelsWide(), 8);

    folder.write("a.png", "damaged");
    // A picture that cannot be decoded must leave the texture as it was.
    EXPECT_FALSE(cache.reloadTexture("a.png"));
    EXPECT_EQ(texture->getPixelsWide(), 8);
}

TEST_F(TextureCacheTest, ImagesUnderAKey) {
    const uint8_t pixel[] = {1, 2, 3, 4};
    const RefPtr<Image> image = adopt(new Image());
    image->initWithRawData(pixel, 1, 1, true);
    // The key names no file. Later calls find the texture by the key alone, even with a null
    // image, while a null image under an unknown key gives null.
    Texture* texture = cache.addImage(image.get(), "made up");
    ASSERT_TRUE(texture);
    EXPECT_EQ(cache.addImage("made up"), texture);
    EXPECT_EQ(cache.addImage(nullptr, "made up"), texture);
    EXPECT_FALSE(cache.addImage(nullptr, "nothing"));
}

}  // namespace
}  // namespace engine
