/*
 * Follows one FileCache entry from a miss through a hit to its removal, once a new search path
 * puts another file in front.
 */
#include "engine/files/FileCache.h"

#include <gtest/gtest.h>

#include <memory>

#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

TEST(FileCache, KeepsWhatWasMadeOfAFileUntilAnUpdateReplacesTheFile) {
    const TestAssets assets;
    assets.write("map/figure.txt", "old");
    assets.write("shop/figure.txt", "another");
    FileCache<std::shared_ptr<int>> cache;
    EXPECT_FALSE(cache.find("map/figure.txt"));
    // A weak pointer leaves the cache as the only owner, so its expiry below proves that the entry
    // was really dropped.
    const std::weak_ptr<int> made = *cache.add("map/figure.txt", std::make_shared<int>(1));
    EXPECT_EQ(*cache.find("map/figure.txt"), made.lock());
    EXPECT_FALSE(cache.find("shop/figure.txt"));

    assets.write("patch/map/figure.txt", "new");
    FileUtils::getInstance()->addSearchPath(assets.path("patch"), true);
    EXPECT_FALSE(cache.find("map/figure.txt"));
    EXPECT_TRUE(made.expired()) << "Old versions do not pile up.";
}

}  // namespace
}  // namespace engine
