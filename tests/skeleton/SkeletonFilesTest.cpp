/*
 * Tests what depends on files and on the shared sprite frame cache: a node that loads its skeleton
 * by file names, the check for a usable file version, and atlas regions turned into sprite frames.
 */
#include "tests/skeleton/SkeletonFiles.h"

#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "skeleton/SkeletonNode.h"
#include "tests/skeleton/SkeletonFixture.h"

namespace skeleton {

TEST(SkeletonFilesTest, NodeIsMadeWhenBothFilesAreKnown) {
    const TestAssets folder;
    writeSkeleton(folder, "bee");
    const engine::RefPtr<SkeletonNode> node = SkeletonNode::create();
    node->setDataFile("bee.skel");
    // The skeleton is loaded once the second name is known. Until then the node has none.
    EXPECT_FALSE(node->getSkeletonData());
    node->setAtlasFile("bee.atlas");
    EXPECT_TRUE(node->findAnimation("walk"));

    // A file that cannot be loaded also takes away the skeleton shown before. The node stays
    // usable: starting an animation returns false, and update() does nothing harmful.
    node->setDataFile("missing.skel");
    EXPECT_FALSE(node->getSkeletonData());
    EXPECT_FALSE(node->setAnimation(0, "walk", false));
    node->update(1);
}

TEST(SkeletonFilesTest, OnlyAnotherVersionMakesAFileUnavailable) {
    const TestAssets folder;
    writeSkeleton(folder, "bee");
    std::string content = engine::FileUtils::getInstance()->getStringFromFile("bee.skel");
    // Changes the version byte and leaves the rest intact.
    content[4] = 99;
    folder.write("newer.skel", content);

    EXPECT_TRUE(SkeletonNode::spineFileAvailable("bee.skel", "bee.atlas"));
    // A missing file still counts as available, so true does not promise that loading will
    // succeed.
    EXPECT_TRUE(SkeletonNode::spineFileAvailable("bee.skel", "missing.atlas"));
    EXPECT_TRUE(SkeletonNode::spineFileAvailable("missing.skel", "bee.atlas"));
    EXPECT_FALSE(SkeletonNode::spineFileAvailable("newer.skel", "bee.atlas"));
}

TEST(SkeletonFilesTest, AtlasPicturesBecomeSpriteFrames) {
    testAtlas()->createSpriteFrame();
    engine::SpriteFrameCache& cache = *engine::SpriteFrameCache::getInstance();
    const engine::SpriteFrame* const lying = cache.findSpriteFrameByName("lying.png");
    ASSERT_TRUE(lying);
    EXPECT_TRUE(lying->isRotated());
    // The place is that on the page, but the size is the upright one: 10 by 20 on the page becomes
    // 20 by 10.
    EXPECT_EQ(engine::Rect({40, 0}, {20, 10}), lying->getRect());
    const engine::SpriteFrame* const quarter = cache.findSpriteFrameByName("quarter.png");
    ASSERT_TRUE(quarter);
    EXPECT_EQ(engine::Vec2(5, -5), quarter->getOffset());
    EXPECT_EQ(engine::Size(20, 20), quarter->getOriginalSize());
    // The cache is shared by the whole process, so the frames would otherwise be found by later
    // tests.
    cache.removeSpriteFrames();
}

}  // namespace skeleton
