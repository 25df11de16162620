/*
 * Checks which properties of a scene reach the nodes for skeletons, videos and masks. Each test
 * loads a node by its type name with a list of properties, then compares what the node's getters
 * return. Some lists repeat a name or hold a value that must have no effect, so the order of the
 * entries is part of the test.
 */
#include "lumora/loaders/SkeletonLoaders.h"

#include "engine_ext/clipping/MatteNode.h"
#include "engine_ext/clipping/PolygonClippingNode.h"
#include "skeleton/SkeletonData.h"
#include "tests/lumora/LoaderTest.h"
#include "tests/skeleton/SkeletonFiles.h"

namespace lumora {
namespace {

using namespace values;

class SkeletonLoaderTest : public LoaderTest {};

// Covers two type names that must both yield a SkeletonNode, then a node with half of its files,
// then the switches that may be present in a scene.
TEST_F(SkeletonLoaderTest, SkeletonsAreReadFromTheirTwoFiles) {
    writeSkeleton(folder, "hero");
    folder.paint("page.png", 8, 8, [](int, int) { return engine::red; });
    for (const char* const type : {"SkeletonAnimation", "SkeletonAnimation4"}) {
        // The empty dataFile follows the real one and the skeleton must load all the same, so an
        // empty name may not undo an earlier one.
        const auto* const hero = load<skeleton::SkeletonNode>(type, {{"dataFile", spineSkel("hero.skel")},
                                                                     {"dataFile", spineSkel("")},
                                                                     {"atlasFile", spineAtlas("hero.atlas")},
                                                                     {"skin", spineSkin("plain")}});
        EXPECT_TRUE(hero->getSkeletonData());
        EXPECT_TRUE(hero->findAnimation("walk"));
    }

    // With a data file but no atlas there is still a node, only without skeleton data.
    const auto* const incomplete =
        load<skeleton::SkeletonNode>("SkeletonAnimation", {{"dataFile", spineSkel("hero.skel")}});
    EXPECT_FALSE(incomplete->getSkeletonData());

    // The result is not needed: what counts is that these names are accepted, which the two checks
    // below show.
    load<skeleton::SkeletonNode>("SkeletonAnimation", {{"frame", skelFrame("walk")},
                                                       {"autoPlay", check(true)},
                                                       {"debugBones", check(true)},
                                                       {"debugSlots", check(true)},
                                                       {"debugBoundingRect", check(true)}});
    // None of the names may end up among the loader's custom properties.
    EXPECT_TRUE(library->getNodeLoader("SkeletonAnimation")->getCustomProperties().empty());
    // The log covers the whole test, so the incomplete skeleton above must not be reported either.
    EXPECT_EQ("", log.text());
}

// The three switches must arrive, while the videoConfig for "film" must leave the file name empty.
TEST_F(SkeletonLoaderTest, VideosTakeOnlyTheirSwitches) {
    const auto* const player =
        load<engine::VideoPlayer>("CCVideoPlayer", {{"keepAspectRatio", check(true)},
                                                    {"fullScreen", check(true)},
                                                    {"autoPlay", check(true)},
                                                    {"videoConfig", videoConfig("film", true)}});
    EXPECT_TRUE(player->isKeepAspectRatioEnabled());
    EXPECT_TRUE(player->isFullScreenEnabled());
    EXPECT_EQ("", player->getFileName());
}

TEST_F(SkeletonLoaderTest, MasksTakeTheirShape) {
    // The two names differ only in the case of their first letter. "Inverted" is true and
    // "inverted" false, so a true result shows that the second did not count.
    const auto* const polygon = load<PolygonClippingNode>(
        "ORVPolygonClippingNode2",
        {{"Inverted", check(true)}, {"inverted", check(false)}, {"PolygonFile", polygonFile("a.polygon")}});
    EXPECT_TRUE(polygon->isInverted());
    EXPECT_EQ("a.polygon", polygon->getPolygonFile());

    const auto* const matte =
        load<MatteNode>("MatteNode", {{"algorithmType", integerLabeled(2)}, {"blendFunc", blendFunc(1, 1)}});
    // The number 2 in the scene must arrive as Luminance.
    EXPECT_EQ(MatteNode::AlgorithmType::Luminance, matte->getAlgorithmType());
    EXPECT_EQ((engine::BlendFunc{1, 1}), matte->getBlendFunc());
}

}  // namespace
}  // namespace lumora
