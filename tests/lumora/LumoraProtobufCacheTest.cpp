/*
 * Checks how the shared cache of parsed scene files finds, replaces and forgets its documents.
 * `addLumoraInfo()` parses a file or returns the document it already has, while
 * `getLumoraInfoForKey()` only looks it up. Both take a short name or a full path, so what a name
 * stands for depends on the current search paths.
 */
#include "lumora/reader/LumoraProtobufCache.h"

#include "engine/files/FileUtils.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {
namespace {

using LumoraProtobufCacheTest = SceneTest;

TEST_F(LumoraProtobufCacheTest, ParsesAFileOnce) {
    LumoraProtobufCache& cache = *LumoraProtobufCache::getInstance();
    SceneBuilder scene;
    scene.root("CCNode");
    save("a.lumora", scene);
    // Looking a file up does not load it, even though it exists by now.
    EXPECT_FALSE(cache.getLumoraInfoForKey("a.lumora"));

    const LumoraInfo::OrvFile* const document = cache.addLumoraInfo("a.lumora");

    ASSERT_TRUE(document);
    // An equal pointer shows that the file was not parsed again.
    EXPECT_EQ(document, cache.addLumoraInfo(folder.path() + "a.lumora")) << "the same file by its full path";
    EXPECT_EQ(document, cache.getLumoraInfoForKey("a.lumora"));
    cache.removeLumoraInfoForKey("a.lumora");
    EXPECT_FALSE(cache.getLumoraInfoForKey("a.lumora"));
}

TEST_F(LumoraProtobufCacheTest, KeepsOnlyTheLatestVersionOfAFile) {
    LumoraProtobufCache& cache = *LumoraProtobufCache::getInstance();
    SceneBuilder scene;
    scene.root("CCNode");
    save("a.lumora", scene);
    save("b.lumora", scene);
    ASSERT_TRUE(cache.addLumoraInfo("a.lumora") && cache.addLumoraInfo("b.lumora"));

    folder.write("patch/a.lumora", folder.read("a.lumora"));
    // The patch folder goes to the front of the search paths, so from here on "a.lumora" means the
    // copy in it.
    engine::FileUtils::getInstance()->addSearchPath(folder.path("patch"), true);
    EXPECT_TRUE(cache.addLumoraInfo("a.lumora"));
    // Loading the patched copy drops the document stored under the old full path. The unrelated
    // "b.lumora" stays.
    EXPECT_FALSE(cache.getLumoraInfoForKey(folder.path("a.lumora")));
    EXPECT_TRUE(cache.getLumoraInfoForKey(folder.path("b.lumora")));
}

// A failed read must not be remembered. The same name is tried with an empty, a damaged and at
// last a good file, with no removal in between.
TEST_F(LumoraProtobufCacheTest, TriesUnreadableFilesAgain) {
    LumoraProtobufCache& cache = *LumoraProtobufCache::getInstance();
    folder.write("a.lumora", "");
    EXPECT_FALSE(cache.addLumoraInfo("a.lumora"));
    folder.write("a.lumora", "damaged");
    EXPECT_FALSE(cache.addLumoraInfo("a.lumora"));

    SceneBuilder scene;
    scene.root("CCNode");
    save("a.lumora", scene);
    EXPECT_TRUE(cache.addLumoraInfo("a.lumora"));
}

}  // namespace
}  // namespace lumora
