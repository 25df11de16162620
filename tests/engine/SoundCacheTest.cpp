/*
 * Checks that a full SoundCache gives up the least recently used sound but keeps a pinned one.
 */
#include "engine/audio/SoundCache.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(SoundCacheTest, TheSoundThatWasUsedLongestAgoMakesRoomUnlessItIsPinned) {
    const auto sound = std::make_shared<Sound>();
    sound->samples.resize(50);
    SoundCache cache(200);
    cache.pin("pinned");
    for (const char* const path : {"pinned", "a", "b"})
        cache.add(path, sound);
    // This lookup counts as a use, which leaves "b" as the oldest unpinned sound.
    EXPECT_TRUE(cache.find("a"));

    cache.add("c", sound);
    EXPECT_FALSE(cache.find("b"));
    for (const char* const path : {"pinned", "a", "c"})
        EXPECT_TRUE(cache.find(path)) << path;
}

}  // namespace
}  // namespace engine
