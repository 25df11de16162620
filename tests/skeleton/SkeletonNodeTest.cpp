/*
 * Tests the node that puts a skeleton into a scene: its completion listener, its behaviour without
 * a skeleton, its clock and its drawing. Each update moves the animations, poses the skeleton and
 * then calls the listener, which may change, update or even release the node. Some cases call
 * update() directly for exact times. Others draw real frames, where the scene moves the node by
 * itself and a frame counts as a sixtieth of a second.
 */
#include "skeleton/SkeletonNode.h"

#include "tests/engine/PictureTest.h"
#include "tests/skeleton/SkeletonFixture.h"

namespace skeleton {

namespace {

class SkeletonNodeTest : public engine::PictureTest {
protected:
    float armRotation() const { return node_->getSkeleton().getPose().bones[0].rotation; }

    // Must come before the node, which is created from it.
    engine::RefPtr<SkeletonData> data_ = readSkeleton(armSkeleton);
    engine::RefPtr<SkeletonNode> node_ = SkeletonNode::createWithData(data_.get());
};

/// A skeleton node that skips SkeletonNode::onExit() when it leaves the scene.
class Wanderer : public SkeletonNode {
public:
    void onExit() override { Node::onExit(); }
};

}  // namespace

TEST_F(SkeletonNodeTest, ListenerMayStartTheNextAnimation) {
    std::vector<std::string> told;
    node_->setCompleteListener([&](int track, const std::string& name) {
        told.push_back(std::to_string(track) + name);
        node_->clearTracks();
        node_->setAnimation(0, "instant", false);
        // The name is passed by reference, and the animation it came from has just been cleared
        // and replaced. It must still be readable here.
        EXPECT_EQ(told.back(), std::to_string(track) + name);
    });
    node_->setAnimation(1, "swing", false);
    node_->update(1.5f);
    EXPECT_EQ(told, std::vector<std::string>({"1swing"}));
    // The end pose of "swing" is shown although the listener has already replaced it, since the
    // pose is set before the listener runs.
    EXPECT_FLOAT_EQ(armRotation(), -90);
    node_->update(1);
    node_->update(1);
    // An animation started by the listener completes in the next update and not within the same
    // one. Otherwise a listener that restarts "instant" would never come to an end.
    EXPECT_EQ(told, std::vector<std::string>({"1swing", "0instant", "0instant"}));
}

TEST_F(SkeletonNodeTest, ListenerMayUpdateRemakeAndReleaseTheNode) {
    int calls = 0;
    node_->setCompleteListener([&](int, const std::string&) {
        ++calls;
        node_->setAnimation(0, "instant", false);
        // Updates the node from within its own update. Without a limit, listener and update would
        // call each other forever.
        node_->update(0);
    });
    node_->setAnimation(0, "instant", false);
    node_->update(0);
    EXPECT_LE(calls, 2);

    // Replaces the skeleton, removes the listener while it is running and drops the test's
    // reference to the node. update() must keep both node and listener alive until it is done with
    // them.
    node_->setCompleteListener([this](int, const std::string&) {
        node_->initWithData(data_.get());
        node_->setCompleteListener(nullptr);
        node_ = nullptr;
    });
    node_->setAnimation(0, "swing", false);
    // A second track ends in the same update, so another completion may still be waiting when the
    // first call gives up the node.
    node_->setAnimation(1, "swing", false);
    node_->update(1);
    EXPECT_FALSE(node_);
}

TEST_F(SkeletonNodeTest, WithoutASkeletonEverythingIsHarmless) {
    openPicture(8, 8);
    EXPECT_EQ(SkeletonNode::createWithBinaryFile("missing.skel", "missing.atlas"), nullptr);
    EXPECT_EQ(SkeletonNode::createWithData(nullptr), nullptr);

    node_->setPosition(3, 4);
    // A failed load removes the old skeleton but leaves the node's own properties, such as its
    // position, alone.
    EXPECT_FALSE(node_->initWithJsonFile("missing.json", testAtlas().get(), 1));
    EXPECT_EQ(node_->getSkeletonData(), nullptr);
    EXPECT_EQ(node_->getPositionY(), 4);
    EXPECT_FALSE(node_->setAnimation(0, "swing", true));
    EXPECT_FALSE(node_->addAnimation(0, "swing", true));
    EXPECT_FALSE(node_->setSkin("plain"));
    node_->setEmptyAnimations(0);
    node_->clearTracks();
    node_->setToSetupPose();
    node_->setSlotsToSetupPose();
    node_->update(1);
    draw(node_.get());

    // The node can be given a skeleton again after the failure.
    EXPECT_TRUE(node_->initWithData(data_.get()));
    EXPECT_TRUE(node_->setAnimation(0, "swing", true));
}

TEST_F(SkeletonNodeTest, AdvancesByItselfWhileInTheScene) {
    openPicture(8, 8);
    node_->setAnimation(0, "swing", false);
    draw(node_.get(), 30);
    const float rotation = armRotation();
    // 30 frames are half a second, which is half of "swing". The tolerance of 2 degrees is a
    // little more than one frame, which turns the arm by 1.5.
    EXPECT_NEAR(rotation, -45, 2);
    node_->unscheduleUpdate();
    drawFrames(10);
    // Compared exactly, because without scheduled updates the time must not move at all.
    EXPECT_EQ(armRotation(), rotation);
}

TEST_F(SkeletonNodeTest, GoesOnAfterLeavingWithoutItsExitStep) {
    openPicture(8, 8);
    const engine::RefPtr<Wanderer> wanderer = engine::adopt(new Wanderer());
    wanderer->initWithData(data_.get());
    wanderer->setAnimation(0, "swing", false);
    const engine::RefPtr<engine::Node> parent = engine::Node::create();
    parent->addChild(wanderer.get());
    draw(parent.get(), 30);

    const float time = wanderer->getState().getTrackTime(0);
    parent->removeChild(wanderer.get(), false);
    drawFrames(10);
    // The clock stands still outside the scene even though SkeletonNode::onExit() did not run.
    EXPECT_EQ(wanderer->getState().getTrackTime(0), time);
    parent->addChild(wanderer.get());
    drawFrames(15);
    // 15 frames add 0.25 seconds. A node that was scheduled twice after its return would gain 0.5,
    // and one that never resumed would gain nothing.
    EXPECT_NEAR(wanderer->getState().getTrackTime(0), time + 0.25f, 0.02f);
}

TEST_F(SkeletonNodeTest, DrawsSlotsInOrderWithColourOpacityAndBlend) {
    openPicture(60, 10);
    const engine::RefPtr<SkeletonData> data = readSkeleton(R"(
        "bones": [{"name": "a", "position": [5, 5]}, {"name": "b", "position": [10, 5]},
                  {"name": "c", "position": [35, 5]}],
        "slots": [{"name": "red", "bone": "a", "color": "#ff0000", "attachment": "square"},
                  {"name": "green", "bone": "b", "color": "#00ff00", "attachment": "square"},
                  {"name": "under", "bone": "c", "color": "#ff0000", "attachment": "square"},
                  {"name": "light", "bone": "c", "color": "#0000ff", "blend": "additive",
                   "attachment": "square"}],
        "skins": [{"name": "k", "attachments": [
            {"slot": "red", "picture": "square"}, {"slot": "green", "picture": "square"},
            {"slot": "under", "picture": "square"}, {"slot": "light", "picture": "square"}]}],
        "animations": [{"name": "swap", "drawOrder": [[0, ["green", "red", "under", "light"]]]}])");
    const engine::RefPtr<SkeletonNode> node = SkeletonNode::createWithData(data.get());
    const engine::RefPtr<engine::Node> parent = engine::Node::create();
    parent->addChild(node.get());
    draw(parent.get());
    EXPECT_EQ(color(2, 5), red);
    // The squares are 10 wide, so red covers x from 0 to 10 and green from 5 to 15. At 7 both lie,
    // and the later slot wins.
    EXPECT_EQ(color(7, 5), green);
    // Additive blue on red keeps both channels, which gives magenta.
    EXPECT_EQ(color(35, 5), engine::Color3B({255, 0, 255}));
    // The three normally blended slots share one batch. The additive one needs its own.
    EXPECT_EQ(renderer()->getDrawnBatches(), 2u);

    // The new animation is shown immediately, although the node is no longer updated.
    node->unscheduleUpdate();
    node->setAnimation(0, "swap", true);
    drawFrames();
    EXPECT_EQ(color(7, 5), red);

    parent->setCascadeOpacityEnabled(true);
    parent->setOpacity(51);
    node->setColor({255, 0, 0});
    drawFrames();
    // An opacity of 51 is a fifth of 255, so red on black becomes 51. The node's red multiplies
    // the slot colours, which leaves nothing of the green one.
    EXPECT_EQ(color(2, 5), engine::Color3B({51, 0, 0}));
    EXPECT_EQ(color(12, 5), black);
}

}  // namespace skeleton
