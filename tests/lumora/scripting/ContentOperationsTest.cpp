/*
 * Checks the script operations that change what nodes show: images of sprites, skins and
 * animations of skeletons, percentages of progress bars and numbers in labels. Most operations
 * come in pairs, one for a node of the scene and one for a node of the embedded "panel", and the
 * tests call both and compare the two nodes. Mistakes such as a missing file, variable, node or
 * scene are not fatal; they are collected as text, which takeErrors() returns and clears.
 */
#include "engine/label/Label.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "skeleton/SkeletonNode4.h"
#include "tests/lumora/scripting/ScriptTest.h"
#include "tests/skeleton/SkeletonFixture.h"

namespace lumora {
namespace {

using engine::ProgressTimer;
using engine::Sprite;
using skeleton::SkeletonNode;
using skeleton::SkeletonNode4;

/// A scene and one embedded in it, each with images of its own.
class ContentOperationsTest : public ScriptTest {
protected:
    ContentOperationsTest() {
        // Both scenes have a "gem.png", 4 and 6 pixels wide, so the width of a sprite tells from
        // which folder its image came.
        paint("gem.png", 4);
        paint("panel/gem.png", 6);
        // The root path of its player is what directs each scene to its own images when a frame is
        // looked up.
        for (QuorvelOrvManager* const owner : {manager.get(), panel}) {
            const auto player = engine::adopt(new ORVAnimationManager());
            player->setORVRootPath(owner == panel ? "panel/" : "");
            owner->setORVAnimationManager(player.get());
        }
        for (const auto& [name, text] : {std::pair{"gem", "gem.png"},
                                         {"inner gem", "panel/gem.png"},
                                         {"no gem", "none.png"},
                                         {"no sheet", ""}})
            tree->storageTemporaryVariablesString(name, text);
    }
    void paint(const std::string& name, int size) {
        folder.paint(name, size, size, [](int, int) { return engine::Color4B{255, 255, 255, 255}; });
    }
    // Both kinds of skeleton nodes are filled with the same data, so one set of expectations fits
    // them all.
    template <typename Skeleton>
    Skeleton* addSkeleton(QuorvelOrvManager* owner, const std::string& key) {
        Skeleton* const arm = addTo(owner, key, Skeleton::create());
        arm->initWithData(skeleton::readSkeleton(skeleton::armSkeleton).get());
        return arm;
    }
    static std::string_view getPicture(const SkeletonNode* arm) {
        return arm->getSkeleton().getAttachment(1)->picture;
    }

    QuorvelOrvManager* const panel = addSubScene("panel");
    Sprite* const sprite = add("sprite", Sprite::create());
    Sprite* const inner = addTo(panel, "sprite", Sprite::create());
};

// Image files are named from the common root: the panel's sprite needs "panel/gem.png", not its
// own "gem.png".
TEST_F(ContentOperationsTest, SpritesShowImageFiles) {
    call("setSpriteImage('b', 'sprite', 'gem')");
    call("setSuborvSpriteImage('b', 'panel', 'sprite', 'inner gem')");
    EXPECT_EQ(sprite->getContentSize().width, 4);
    EXPECT_EQ(inner->getContentSize().width, 6);
    EXPECT_EQ(takeErrors(), "");

    // A file that is not found leaves the old image in place, hence the unchanged width.
    call("setSpriteImage('b', 'sprite', 'no gem')");
    EXPECT_EQ(sprite->getContentSize().width, 4);
    // The variable is read before the node or the scene is looked up, so each of these calls
    // reports two mistakes.
    call("setSpriteImage('b', 'ghost', 'no variable')");
    call("setSuborvSpriteImage('b', 'cellar', 'sprite', 'no variable')");
    EXPECT_EQ(takeErrors(),
              "b 2 [none.png] 没有找到这个纹理\n"
              " 1 字符串临时变量[no variable]没有被储存\n"
              "b 2 没找到【】中的【ghost】节点\n"
              " 1 字符串临时变量[no variable]没有被储存\n"
              "b 2 找不到这个路径[cellar]对应的orv文件\n");
}

TEST_F(ContentOperationsTest, SpritesShowFramesOfTheirOwnScene) {
    // Both calls use the same frame name, yet the panel's sprite becomes 6 wide: unlike an image
    // file, a frame is looked up below the root path of the sprite's scene.
    call("setSpritePlist('b', 'sprite', 'no sheet', 'gem')");
    call("setSuborvSpritePlist('b', 'panel', 'sprite', 'no sheet', 'gem')");
    EXPECT_EQ(sprite->getContentSize().width, 4);
    EXPECT_EQ(inner->getContentSize().width, 6);
    EXPECT_EQ(takeErrors(), "");

    call("setSpritePlist('b', 'sprite', 'gem', 'no gem')");
    EXPECT_EQ(sprite->getContentSize().width, 4);
    EXPECT_EQ(takeErrors(), "b 2 [gem.png] [none.png] 没有找到这个纹理\n");
}

TEST_F(ContentOperationsTest, SkeletonsDressAndPlay) {
    SkeletonNode* const arm = addSkeleton<SkeletonNode>(manager.get(), "arm");
    SkeletonNode4* const arm4 = addSkeleton<SkeletonNode4>(manager.get(), "arm4");
    SkeletonNode* const innerArm = addSkeleton<SkeletonNode>(panel, "arm");
    SkeletonNode4* const innerArm4 = addSkeleton<SkeletonNode4>(panel, "arm4");
    struct Case {
        const SkeletonNode* node;
        std::string operation;
        std::string target;
    };
    // Each case holds the front of an operation's name and the opened argument list. The loop puts
    // the calls together, for example setSpineSkelFrame('b', 'arm', 'swing', true).
    const Case cases[] = {{arm, "setSpine", "('b', 'arm'"},
                          {arm4, "setSpine4", "('b', 'arm4'"},
                          {innerArm, "setSubOrvSpine", "('b', 'panel', 'arm'"},
                          {innerArm4, "setSubOrvSpine4", "('b', 'panel', 'arm4'"}};
    for (const auto& [node, operation, target] : cases) {
        call(operation + "SkeletonSkin" + target + ", 'glove')");
        EXPECT_EQ(getPicture(node), "lying") << operation;
        call(operation + "SkelFrame" + target + ", 'stretch', false)");
        call(operation + "SkelFrame" + target + ", 'swing', true)");
    }
    EXPECT_EQ(takeErrors(), "");
    // Time passes between the two loops, so the second one reads the poses that all four nodes
    // have reached after 90 frames.
    step(90);
    for (const auto& [node, operation, target] : cases) {
        EXPECT_NEAR(node->getSkeleton().getPose().bones[0].rotation, -45, 1) << operation << " loops";
        EXPECT_EQ(node->getSkeleton().getPose().bones[1].position.x, 10) << operation;
    }

    // Each operation takes its own kind of node and reports the other kind as missing. That
    // SkeletonNode4 can be used as a SkeletonNode must not let 'arm4' pass here.
    call("setSpineSkeletonSkin('b', 'arm4', 'plain')");
    call("setSpine4SkelFrame('b', 'arm', 'swing', true)");
    call("setSubOrvSpineSkeletonSkin('b', 'cellar', 'arm', 'plain')");
    EXPECT_EQ(takeErrors(),
              "b 2 没找到【】中的【arm4】节点\n"
              "b 2 没找到【】中的【arm】节点\n"
              "b 2 [cellar] 子orv不存在\n");
}

TEST_F(ContentOperationsTest, SetsProgressBars) {
    const ProgressTimer* const bar = add("bar", ProgressTimer::create(nullptr));
    const ProgressTimer* const innerBar = addTo(panel, "bar", ProgressTimer::create(nullptr));
    call("orvProgressBar('b', 'bar', 12.5)");
    call("sceneProgressBar('b', 'panel', 'bar', 75)");
    EXPECT_EQ(bar->getPercentage(), 12.5f);
    EXPECT_EQ(innerBar->getPercentage(), 75);
    // The sprite exists but is no progress bar, which is reported in the same words as a missing
    // node.
    call("orvProgressBar('b', 'sprite', 50)");
    EXPECT_EQ(takeErrors(), "b 2 没找到【】中的【sprite】节点\n");
}

TEST_F(ContentOperationsTest, ProgressBarsMoveWithAnEase) {
    const ProgressTimer* const bar = add("bar", ProgressTimer::create(nullptr));
    const ProgressTimer* const innerBar = addTo(panel, "bar", ProgressTimer::create(nullptr));
    for (const auto& [name, number] : {std::pair{"time", 1}, {"from", 20}, {"to", 60}})
        tree->storageTemporaryVariables(name, number);
    call("progressBarUpdate('b', 'bar', 'time', 'from', 'to', 'EaseQuadraticActionIn')");
    call("sceneProgressBarUpdate('b', 'panel', 'bar', 'time', 'to', 'from', '')");
    // The call alone does not move the bar; even the starting value of 20 waits for the first
    // step.
    EXPECT_EQ(bar->getPercentage(), 0);
    // At half the time the quadratic ease has come a quarter of the way, 20 + 40 * 0.25 = 30. The
    // other bar runs backwards without an ease and is midway between 60 and 20.
    step(1, 0.5f);
    EXPECT_FLOAT_EQ(bar->getPercentage(), 30);
    EXPECT_FLOAT_EQ(innerBar->getPercentage(), 40);
    step(1, 0.5f);
    EXPECT_EQ(bar->getPercentage(), 60);
    EXPECT_EQ(innerBar->getPercentage(), 20);
    EXPECT_EQ(takeErrors(), "");
}

TEST_F(ContentOperationsTest, LabelsCountWholeNumbers) {
    const engine::Label* const label = add("label", engine::Label::create());
    const engine::Label* const innerLabel = addTo(panel, "label", engine::Label::create());
    for (const auto& [name, number] :
         {std::pair{"time", 0.5f}, {"from", 10.9f}, {"to", -3.7f}, {"much", 1e20f}})
        tree->storageTemporaryVariables(name, number);
    call("labelNumberIncrease('b', 'label', 'time', 'from', 'to', 'EaseIn')");
    call("sceneLabelNumberIncrease('b', 'panel', 'label', 'time', 'from', 'much', '')");
    step();
    // The start is cut to 10 before counting begins, so the first small step down already shows 9.
    // Counting from 10.9 and cutting afterwards would still show 10.
    EXPECT_EQ(label->getString(), "9");
    step(30);
    EXPECT_EQ(label->getString(), "-3");
    // 1e20 does not fit into an int, so the count ends at the largest 32-bit value instead of
    // overflowing.
    EXPECT_EQ(innerLabel->getString(), "2147483647");
    EXPECT_EQ(takeErrors(), "");

    // Here the node is looked up first, and the missing variables are not reported.
    call("labelNumberIncrease('b', 'ghost', 'none', 'none', 'none', '')");
    EXPECT_EQ(takeErrors(), "b 2 没找到【】中的【ghost】节点\n");
}

}  // namespace
}  // namespace lumora
