/*
 * Plays small baked figures of coloured squares on an OrvBakeNode and checks what is on the
 * screen, where the clock stands and which notices and events are heard. Positions of the clock
 * count from 1, but the frames of events count from 0, so an event of frame 3 is due at position
 * 4. The tests let time pass with step() or set the position with updateRealCurrentBakeFrame(),
 * often on a paused node so that drawing does not move it on. Several change or release a node
 * from inside its own callbacks, which the notifying call has to survive.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "tests/lumora/bake/BakeNodeTest.h"

using engine::RefPtr;
using engine::Vec2;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A time step of this length advances an animation at speed 1 by exactly 15/16 of a frame.
constexpr float sixteenth = 0.0625f;

SquareSlot square(const std::string& name, engine::Color3B color, std::vector<BAKE_POS_INT> corners) {
    return {name, color, std::move(corners)};
}

/// A red square at (0, 0), (20, 0), (40, 0) and so on.
SquareAnimation walk(int frames) {
    std::vector<BAKE_POS_INT> corners;
    for (int frame = 0; frame < frames; ++frame)
        corners.push_back({int16_t(20 * frame), 0});
    return {.name = "walk", .frames = frames, .slots = {square("body", {255, 0, 0}, corners)}};
}

SquareAnimation standAt(int16_t x, int16_t y, const std::string& name = "stand", int frames = 10) {
    return {.name = name, .frames = frames, .slots = {square("body", {255, 0, 0}, {{x, y}})}};
}

// ---- The clock

TEST_F(BakeNodeTest, AnAnimationEndsAndKeepsItsLastFrame) {
    const RefPtr<OrvBakeNode> node = addFigure({walk(4)});
    EXPECT_TRUE(node->playAnimation("walk", false, 1));
    step(2, sixteenth);
    // The clock starts at 1, and two steps add 2 * 0.9375.
    EXPECT_FLOAT_EQ(node->getRealCurrentBakeFrame(), 2.875f);
    EXPECT_THAT(heard, IsEmpty());
    step(1, sixteenth);
    // The third step leads to 3.8125, past the end of the four frames, and the listener hears of
    // it once.
    EXPECT_THAT(heard, ElementsAre("walk 1"));
    EXPECT_TRUE(node->IscurrentAnimationFinished());
    step(5, sixteenth);
    EXPECT_EQ(squareAt(60, 0), red);
    EXPECT_EQ(squareAt(40, 0), black);
    EXPECT_FALSE(node->stopCurrentAnimation());
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(BakeNodeTest, AWholePositionShowsTheFrameOfThatNumber) {
    SquareAnimation whole = walk(4);
    // Without this the animation would end at position 3, before the last one looked at below.
    whole.lastDrawOverTime = 1;
    const RefPtr<OrvBakeNode> node = addFigure({whole});
    node->playAnimation("walk", false, 1);
    node->pauseCurrentAnimation();
    EXPECT_EQ(squareAt(0, 0), red);
    for (int frame = 1; frame <= 4; ++frame) {
        node->updateRealCurrentBakeFrame(static_cast<float>(frame));
        EXPECT_EQ(squareAt(20 * (frame - 1), 0), red) << frame;
    }
}

TEST_F(BakeNodeTest, TimeBeyondTheLastFrameShowsItUnmoved) {
    SquareAnimation slow = walk(3);
    slow.lastDrawOverTime = 5;
    const RefPtr<OrvBakeNode> node = addFigure({slow});
    // 2.25 / 15 seconds lead to position 3.25, past the third frame but within the extra time.
    // There is no fourth frame to blend with, so the third stays where it is.
    node->setBakeFrame({"walk", 2.25f / 15, false});
    EXPECT_FALSE(node->IscurrentAnimationFinished());
    EXPECT_EQ(squareAt(40, 0), red);
}

TEST_F(BakeNodeTest, BlendsVerticesAsFarAsItIsBetweenTwoFrames) {
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0)});
    node->playAnimation("stand", true, 1);
    node->updateRealCurrentBakeFrame(3.25f);
    engine::Vertex first[] = {{0, 8, 0, {0, 0, 0, 255}, {}}};
    const engine::Vertex second[] = {{4, 0, 0, {100, 0, 0, 255}, {}}};
    node->mergeTwoVert(first, second, {10, 20});
    // At 3.25 a quarter of the second vertex goes in, so x is 4 / 4 + 10 = 11 and y is 8 * 3 / 4 +
    // 20 = 26. The result replaces the first array.
    EXPECT_EQ(Vec2(first[0].x, first[0].y), Vec2(11, 26));
    EXPECT_EQ(first[0].color, (engine::Color4B{25, 0, 0, 255}));
}

TEST_F(BakeNodeTest, ALoopCarriesTheOvershootOver) {
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0)});
    node->playAnimation("stand", true, 1);
    node->updateRealCurrentBakeFrame(8.5f);
    step(1, sixteenth);
    // Ten frames last from position 1 to 9, so a round is 8 long, and 8.5 + 0.9375 = 9.4375
    // becomes 1.4375. A loop that starts over tells the listener nothing.
    EXPECT_FLOAT_EQ(node->getRealCurrentBakeFrame(), 1.4375f);
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(BakeNodeTest, SpeedIsTheFrameRateOfAllNodesThatPlayTheAnimation) {
    const RefPtr<OrvBakeNode> first = addFigure({standAt(0, 0)});
    const RefPtr<OrvBakeNode> second = addFigure({standAt(0, 0)});
    first->playAnimation("stand", true, 1);
    second->playAnimation("stand", true, 2);
    step(1, sixteenth);
    // The speed of 2 set on the second node makes 30 frames a second for both, so one step adds
    // 1.875.
    EXPECT_FLOAT_EQ(first->getRealCurrentBakeFrame(), 2.875f);
    EXPECT_FLOAT_EQ(first->getAnimDuration("stand"), 10.0f / 30);
    // 0.05 * 15 is 0.75 frames a second, which would add about 0.47 in ten steps. At this rate the
    // clock is expected to stand still instead.
    first->playAnimation("stand", true, 0.05f);
    step(10, sixteenth);
    EXPECT_EQ(first->getRealCurrentBakeFrame(), 1);
}

TEST_F(BakeNodeTest, ANodeThatOthersScheduleTooKeepsItsSpeed) {
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0)});
    // This schedule is there first. If playAnimation() added a second one, two steps would lead to
    // 4.75 instead of 2.875.
    node->scheduleUpdate();
    node->playAnimation("stand", true, 1);
    step(2, sixteenth);
    EXPECT_FLOAT_EQ(node->getRealCurrentBakeFrame(), 2.875f);
    // A timeline takes over the node's own schedule, but not that of others.
    node->setBakeFrame({"stand", 0, true});
    step(1, sixteenth);
    EXPECT_FLOAT_EQ(node->getRealCurrentBakeFrame(), 1.9375f);
}

TEST_F(BakeNodeTest, AnAnimationGoesOnWhenTheNodeComesBackToTheScene) {
    const RefPtr<OrvBakeNode> playing = addFigure({standAt(0, 0)});
    playing->playAnimation("stand", true, 1);
    const RefPtr<OrvBakeNode> updatedByOthers = addFigure({standAt(0, 0)});
    updatedByOthers->setBakeFrame({"stand", 0, true});
    updatedByOthers->scheduleUpdate();
    for (const RefPtr<OrvBakeNode>& node : {playing, updatedByOthers}) {
        // The position is read anew in each round because the other node goes on while this one is
        // out of the scene.
        const float position = node->getRealCurrentBakeFrame();
        node->removeFromParent();
        step(1, sixteenth);
        EXPECT_EQ(node->getRealCurrentBakeFrame(), position);
        scene->addChild(node.get());
        step(1, sixteenth);
        EXPECT_FLOAT_EQ(node->getRealCurrentBakeFrame(), position + 0.9375f);
    }
}

TEST_F(BakeNodeTest, APointInTimeStands) {
    const RefPtr<OrvBakeNode> node = addFigure({walk(4)});
    node->playAnimation("walk", true, 1);
    node->setBakeFrame({"walk", 1.5f / 15, false});
    EXPECT_THAT(heard, ElementsAre("walk 2"));
    step(5);
    // Halfway between the second and the third frame.
    EXPECT_EQ(squareAt(30, 0), red);
    // Far beyond the end: a loop shows the frame that it would have reached.
    node->setBakeFrame({"walk", 5.0f / 15, true});
    // 5 / 15 seconds lead to position 6. Four frames make a round of 2, from 1 to 3, so 6 comes
    // back to 2, whose corner is at 20.
    EXPECT_EQ(squareAt(20, 0), red);
    node->setBakeFrame({"", 0, false});
    EXPECT_EQ(squareAt(20, 0), black);
}

TEST_F(BakeNodeTest, SenselessTimesShowTheFirstFrame) {
    const RefPtr<OrvBakeNode> node = addFigure({walk(4)});
    for (const float time : {-3.0f, -INFINITY, NAN}) {
        node->setBakeFrame({"walk", time, true});
        EXPECT_EQ(squareAt(0, 0), red) << time;
    }
    node->playAnimation("walk", false, -1);
    step(20);
    EXPECT_EQ(squareAt(0, 0), red);
}

TEST_F(BakeNodeTest, AnAnimationWithoutFramesOrSlotsShowsNothing) {
    SquareAnimation timeless = standAt(0, 0, "timeless");
    timeless.frames = 0;
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0), timeless, {.name = "empty"}});
    for (const bool loop : {true, false}) {
        for (const std::string name : {"timeless", "empty", "unknown"}) {
            // The call returns true even for a name that the figure does not have, so its result
            // does not tell whether there is something to see.
            EXPECT_TRUE(node->playAnimation(name, loop, 1));
            EXPECT_EQ(squareAt(0, 0), black) << name;
            node->playMixAnimation("stand", loop, 0);
            // A fade needs an animation to start from. The figure has timeless and empty, which
            // give way to stand, but after an unknown name there is nothing to leave and the node
            // stays blank.
            EXPECT_EQ(squareAt(0, 0), name == "unknown" ? black : red) << name;
            node->playMixAnimation(name, loop, 0);
            EXPECT_EQ(squareAt(0, 0), black) << name;
        }
    }
}

TEST_F(BakeNodeTest, PausingStopsTheClock) {
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0)});
    EXPECT_FALSE(node->pauseCurrentAnimation());
    node->playAnimation("stand", true, 1);
    EXPECT_TRUE(node->pauseCurrentAnimation());
    step(3);
    EXPECT_EQ(node->getRealCurrentBakeFrame(), 1);
    EXPECT_TRUE(node->resumeCurrentAnimation());
    step(3);
    EXPECT_GT(node->getRealCurrentBakeFrame(), 1);
    EXPECT_TRUE(node->stopCurrentAnimation());
    // Resuming undoes a pause, not a stop. Neither this call nor the pause before anything played
    // adds a notice to the list below.
    EXPECT_FALSE(node->resumeCurrentAnimation());
    EXPECT_THAT(heard, ElementsAre("stand 3", "stand 4", "stand 2"));
}

TEST_F(BakeNodeTest, AListenerMayDoAnythingToTheNode) {
    RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0, "flash", 1), standAt(20, 0)});
    node->setOBNListener([&](const std::string& animation, OBN_STATE) {
        if (animation == "flash") {
            node->playAnimation("stand", false, 1);
        } else {
            node->removeFromParent();
            // This gives up the last reference that the test holds while the node is still in the
            // middle of its notice, so the node and this very listener have to last until the call
            // returns.
            node = nullptr;
        }
    });
    node->playAnimation("flash", false, 1);
    EXPECT_EQ(squareAt(20, 0), red);
    step(60);
    EXPECT_FALSE(node);
    EXPECT_EQ(squareAt(20, 0), black);
}

TEST_F(BakeNodeTest, AListenerMayReleaseTheNodeDuringAnyCall) {
    for (const bool byTimeline : {false, true}) {
        RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0), standAt(20, 0, "other")});
        node->playAnimation("stand", true, 1);
        step();
        // The listener is set only now, so the first notice it gets is that stand gives way to
        // other. That releases the node in the middle of the switching call, which must not use it
        // afterwards without holding a reference of its own.
        node->setOBNListener([&](const std::string&, OBN_STATE) {
            node->removeFromParent();
            node = nullptr;
        });
        if (byTimeline)
            node->setBakeFrame({"other", 0, true});
        else
            node->playAnimation("other", true, 1);
        EXPECT_FALSE(node);
        EXPECT_EQ(squareAt(20, 0), black);
    }
}

// Nodes should not do this, but a game's own node might.
TEST_F(BakeNodeTest, ASwitchWhileTheSceneIsDrawnHarmsNoQueuedTriangles) {
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0), standAt(20, 0, "other")});
    node->playAnimation("stand", true, 1);
    // This node is added last and so drawn after the figure, whose triangles are by then waiting
    // in the renderer. What they could point to is taken away or replaced here: the texture, the
    // current animation and the file.
    scene->addChild(engine::adopt(new engine::DrawingNode([&](engine::Renderer*, const engine::Mat4&) {
                        node->setTexture(nullptr);
                        node->switchAnimation("other", true);
                        OrvSpineBakeManage::getInstance()->releaseAimationFile("figure");
                        node->switchAnimation("other", true);
                    })).get());
    EXPECT_EQ(squareAt(0, 0), red);
}

// ---- Events

/// Plays animations of ten frames that end with the last one, and keeps what they tell.
class BakedEvents : public BakeNodeTest {
protected:
    BakedEvents() {
        SquareAnimation walk = standAt(0, 0, "walk"), wait = standAt(0, 0, "wait");
        walk.lastDrawOverTime = wait.lastDrawOverTime = 1;
        walk.events = {{0, {"begin"}}, {3, {"step", "dust"}}, {9, {"end"}}};
        wait.events = {{3, {"yawn"}}};
        node = addFigure({walk, wait});
        node->setEventCallBack([this](const std::string& event) { told += event + " "; });
    }
    /// Returns the events since the last call.
    std::string take() { return std::exchange(told, {}); }

    RefPtr<OrvBakeNode> node;
    std::string told;
};

TEST_F(BakedEvents, FireOnceForEachPlayWhenTheAnimationGetsThere) {
    for (int play = 0; play < 2; ++play) {
        node->playAnimation("walk", true, 1);
        step(3, sixteenth);
        // Three steps reach 3.8125, just short of position 4, where the events of frame 3 are due.
        EXPECT_EQ(take(), "begin ");
        step(1, sixteenth);
        EXPECT_EQ(take(), "step dust ");
        // With these steps the play covers 28.125 frames, several rounds of the loop, but begin,
        // step and dust have been told already and only end is left.
        step(26, sixteenth);
        EXPECT_EQ(take(), "end ") << "the later rounds of the loop are silent";
    }
}

TEST_F(BakedEvents, FireInTheNextRoundIfTheirFramesAreBehind) {
    node->playAnimation("walk", true, 1);
    node->updateRealCurrentBakeFrame(7);
    step(5, sixteenth);
    // 7 + 5 * 0.9375 = 11.6875 is past the end at 10, so end comes first and begin follows in the
    // next round. Step and dust were jumped over and stay due.
    EXPECT_EQ(take(), "end begin ");
    step(3, sixteenth);
    EXPECT_EQ(take(), "step dust ");
    // A new callback makes all events due again. The clock is past frame 3 by now, so end is the
    // first to come.
    node->handleEvent([this](const std::string& event) { told += "new " + event + " "; });
    step(30, sixteenth);
    EXPECT_EQ(take(), "new end new begin new step new dust ");
}

TEST_F(BakedEvents, FireOnceEvenIfTheirFramesAreLeftOut) {
    // At 600 frames a second one step covers 37.5 frames, more than the whole animation. The
    // events have to come from the range that was passed, not from the frame that is shown.
    node->playAnimation("walk", false, 40);
    step(5, sixteenth);
    EXPECT_EQ(take(), "begin step dust end ");
    EXPECT_TRUE(node->IscurrentAnimationFinished());
}

TEST_F(BakedEvents, BelongToTheAnimationThatPlays) {
    node->playAnimation("walk", true, 1);
    step(2, sixteenth);
    EXPECT_EQ(take(), "begin ");
    node->playAnimation("wait", true, 1);
    step(3, sixteenth);
    node->pauseCurrentAnimation();
    step(60);
    // The clock stands at 3.8125, before the yawn at 4. Step and dust have the same frame number
    // but belong to walk, so they must not come either.
    EXPECT_EQ(take(), "");
    node->resumeCurrentAnimation();
    step(2, sixteenth);
    EXPECT_EQ(take(), "yawn ");
    // So they do after a cross-fade.
    drawFrames();
    // Two steps use 0.125 of the 0.2 seconds, and the fade itself has no events. The eight steps
    // after them leave walk enough time to pass position 4 but not to reach 10.
    EXPECT_TRUE(node->playMixAnimation("walk", true, 0.2f));
    step(2, sixteenth);
    EXPECT_EQ(take(), "");
    step(8, sixteenth);
    EXPECT_EQ(take(), "begin step dust ");
}

TEST_F(BakedEvents, ACallbackMayStartAnotherAnimationOrReleaseTheNode) {
    node->setEventCallBack([this](const std::string& event) {
        told += event + " ";
        if (event == "step")
            node->playAnimation("wait", true, 1);
        if (event == "yawn") {
            node->removeFromParent();
            node = nullptr;
        }
    });
    node->playAnimation("walk", false, 40);
    step(1, sixteenth);
    // Dust shares its frame with step, and end lies within the same time step, but both are
    // dropped because the callback has put wait in place of walk.
    EXPECT_EQ(take(), "begin step ");
    EXPECT_FALSE(node->IscurrentAnimationFinished());
    step(5, sixteenth);
    EXPECT_EQ(take(), "yawn ");
    EXPECT_FALSE(node);
}

// ---- Files

TEST_F(BakeNodeTest, FilesOfOneNameInTwoFoldersAreTwoFigures) {
    for (const char* const folder : {"map/", "shop/"})
        assets.makeFolder(folder);
    // Both files are called figure, so only the folder can tell the two sets of baked data apart.
    const RefPtr<OrvBakeNode> map = addFigure({standAt(0, 0)}, "map/figure");
    const RefPtr<OrvBakeNode> shop = addFigure({standAt(40, 0)}, "shop/figure");
    for (const RefPtr<OrvBakeNode>& node : {map, shop})
        node->playAnimation("stand", true, 1);
    EXPECT_EQ(squareAt(0, 0), red);
    EXPECT_EQ(squareAt(40, 0), red);
    shop->setBakeDataFile("cellar/figure.obk");
    shop->playAnimation("stand", true, 1);
    EXPECT_EQ(squareAt(0, 0), red);
    EXPECT_EQ(squareAt(40, 0), black) << "There is no figure in the cellar.";
}

// ---- Looks

TEST_F(BakeNodeTest, OpacityAndColoursDoNotAddUp) {
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0)});
    node->playAnimation("stand", true, 1);
    node->setOpacity(128);
    // Several frames are drawn because an opacity multiplied into kept vertices would add up: the
    // second time would already give 64 instead of 128.
    step(10);
    EXPECT_EQ(squareAt(0, 0), (engine::Color3B{128, 0, 0}));
    node->setOpacity(255);
    EXPECT_EQ(squareAt(0, 0), red);
    // The colour replaces the red of the slot rather than tinting it, since red times this colour
    // would be black. The -2 counts as 0 on the screen but is returned as it was set.
    node->setBakeColor("body", {0, 1, -2, 1});
    step(10);
    EXPECT_EQ(squareAt(0, 0), green);
    EXPECT_EQ(node->getBakeColor("body"), (engine::Color4F{0, 1, -2, 1}));
    node->setBakeColor("body", {0, 1, 0, 0.5f});
    EXPECT_EQ(squareAt(0, 0), (engine::Color3B{0, 127, 0})) << "A transparent slot does not shine.";
    EXPECT_EQ(node->getBakeColor("head"), (engine::Color4F{0, 0, 0, 0}));
}

TEST_F(BakeNodeTest, AFlippedFigureIsMirroredInItsOwnSpace) {
    const RefPtr<OrvBakeNode> node = addFigure({standAt(20, 0)});
    node->playAnimation("stand", true, 1);
    node->setPosition(50, 50);
    node->setFlipX(true);
    // The squares are ten wide, so 20 to 30 becomes -30 to -20 and the left edge lies at 50 - 30 =
    // 20.
    EXPECT_EQ(squareAt(20, 50), red);
    EXPECT_EQ(squareAt(70, 50), black);
    node->setRotation(90);
    // The mirror comes before the rotation: the clockwise quarter turn carries x from -30 to -20
    // over to y from 20 to 30, above the node.
    EXPECT_EQ(squareAt(50, 70), red);
}

TEST_F(BakeNodeTest, ASlotChangesItsPictureWhilePlaying) {
    assets.paint("skins.png", 4, 2, [](int x, int) { return x < 2 ? engine::green : engine::blue; });
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0)});
    node->playAnimation("stand", true, 1);
    // The slot's colour is multiplied into its picture, so the red body has to become white before
    // green and blue can show.
    node->setBakeColor("body", {1, 1, 1, 1});
    const auto addFrame = [&](const std::string& name, float x) {
        engine::Texture* const texture = director->getTextureCache()->addImage("skins.png");
        engine::SpriteFrameCache::getInstance()->addSpriteFrame(
            engine::SpriteFrame::createWithTexture(texture, {x, 0, 2, 2}), name);
    };
    const auto wear = [&](const std::string& name, float left) {
        node->changeSlotTex("body", {{left, 0}, {left + 0.5f, 1}, {2, 2}, {4, 2}, name});
    };
    addFrame("green", 0);
    addFrame("blue", 2);
    EXPECT_EQ(squareAt(0, 0), white);
    wear("green", 0);
    EXPECT_EQ(squareAt(0, 0), green);
    wear("blue", 0.5f);
    EXPECT_EQ(squareAt(0, 0), blue);
    // There is no frame of this name yet, so the slot shows its own picture. The name is looked up
    // again later, and the frame appears once it is there, without another call.
    wear("late", 0.5f);
    EXPECT_EQ(squareAt(0, 0), white);
    addFrame("late", 2);
    EXPECT_EQ(squareAt(0, 0), blue);
}

TEST_F(BakeNodeTest, TheDrawOrderChangesWithTheFrameAndStartsAgainWithALoop) {
    SquareAnimation turn{.name = "turn",
                         .frames = 6,
                         .slots = {square("a", red, {{0, 0}}), square("b", green, {{0, 0}})},
                         .drawOrders = {{0, 1}, {1, 0}},
                         .drawOrderChanges = {{1, 0}, {3, 1}}};
    const RefPtr<OrvBakeNode> node = addFigure({turn});
    node->playAnimation("turn", true, 1);
    const auto colorAtFrame = [&](int frame) {
        node->updateRealCurrentBakeFrame(static_cast<float>(frame));
        node->pauseCurrentAnimation();
        return squareAt(0, 0);
    };
    // The change recorded for 3 shows from 4 on; until then b is drawn last and covers a. Going
    // back to 3 has to undo the change.
    EXPECT_EQ(colorAtFrame(3), green);
    EXPECT_EQ(colorAtFrame(4), red);
    EXPECT_EQ(colorAtFrame(3), green);
    node->resumeCurrentAnimation();
    // Six frames end at position 5, so the next step starts a new round, which has to begin with
    // the first draw order again.
    node->updateRealCurrentBakeFrame(5);
    step(1);
    EXPECT_EQ(colorAtFrame(2), green);
}

TEST_F(BakeNodeTest, EverySlotIsDrawnAfterSeveralChangesOfTheDrawOrderAtOnce) {
    const SquareAnimation juggle{
        .name = "juggle",
        .frames = 10,
        .slots = {square("a", red, {{0, 0}}), square("b", green, {{20, 0}}), square("c", blue, {{40, 0}})},
        .drawOrders = {{0, 1, 2}, {2, 1, 0}, {1, 2, 0}},
        .drawOrderChanges = {{1, 0}, {5, 1}, {6, 2}}};
    const RefPtr<OrvBakeNode> node = addFigure({juggle});
    node->playAnimation("juggle", true, 1);
    // Position 7 lies behind two changes. The model makes up for one per call, so simply asking it
    // once for each slot would give c twice and leave out b.
    node->updateRealCurrentBakeFrame(7);
    drawFrames();
    EXPECT_EQ(color(5, 5), red);
    EXPECT_EQ(color(25, 5), green);
    EXPECT_EQ(color(45, 5), blue);
}

// ---- Cross-fades

TEST_F(BakeNodeTest, ACrossFadeLeadsFromTheShownPoseToAnAnimationThatGoesOn) {
    SquareAnimation jump = walk(6);
    jump.name = "jump";
    for (BAKE_POS_INT& corner : jump.slots[0].corners)
        corner.y = 40;
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0), jump});
    EXPECT_FALSE(node->playMixAnimation("jump", false, 0.25f));
    node->playAnimation("stand", false, 1);
    EXPECT_EQ(squareAt(0, 0), red);

    EXPECT_TRUE(node->playMixAnimation("jump", false, 0.25f));
    EXPECT_FALSE(node->playMixAnimation("stand", false, 0.25f));
    node->pauseCurrentAnimation();
    EXPECT_EQ(squareAt(0, 0), red);
    // The file's rate of 30 makes it last 8 frames.
    node->updateRealCurrentBakeFrame(4);
    // The fade ends at position 7, so 4 is halfway: (4 - 1) / (7 - 1) = 1 / 2, which puts y
    // between 0 and 40.
    EXPECT_EQ(squareAt(0, 20), red);
    node->resumeCurrentAnimation();
    node->updateRealCurrentBakeFrame(7);
    heard.clear();
    // Position 7 is the end already, so a step without any time finishes the fade.
    step(1, 0);
    EXPECT_THAT(heard, ElementsAre(" 5"));
    EXPECT_FALSE(node->IscurrentAnimationFinished());
    node->updateRealCurrentBakeFrame(4);
    node->pauseCurrentAnimation();
    EXPECT_EQ(squareAt(60, 40), red);
}

TEST_F(BakeNodeTest, ACrossFadeChangesNeitherTheLooksNorTheAttachedNodes) {
    assets.paint("skins.png", 8, 2, [](int x, int) { return x < 6 ? engine::blue : engine::green; });
    engine::SpriteFrameCache::getInstance()->addSpriteFrame(
        engine::SpriteFrame::createWithTexture(director->getTextureCache()->addImage("skins.png"),
                                               {6, 0, 2, 2}),
        "green");
    const RefPtr<OrvBakeNode> attached = addFigure({standAt(0, 0)}, "attached");
    const RefPtr<OrvBakeNode> node = addFigure({standAt(20, 0), standAt(20, 0, "other")});
    node->setPosition(50, 50);
    node->setFlipX(true);
    node->setOpacity(128);
    node->setBakeColor("body", {1, 1, 1, 1});
    node->changeSlotTex("body", {{0.75f, 0}, {1, 1}, {2, 2}, {8, 2}, "green"});
    node->addAttachNodeBeforeSlot("body", attached.get());
    attached->playAnimation("stand", true, 1);
    node->playAnimation("stand", true, 1);
    // The first round looks at stand, then starts a fade of 30 frames and goes to its middle,
    // where the second round expects the same picture.
    for (const bool isMixing : {false, true}) {
        EXPECT_EQ(squareAt(20, 50), (engine::Color3B{0, 128, 0})) << isMixing;
        // The attached node is not mirrored with its host, or its square would begin at 40 instead
        // of 50.
        EXPECT_EQ(squareAt(50, 50), (engine::Color3B{128, 0, 0})) << "It fades with its host." << isMixing;
        attached->setVisible(false);
        EXPECT_EQ(squareAt(50, 50), black) << isMixing;
        attached->setVisible(true);
        node->playMixAnimation("other", true, 1);
        node->updateRealCurrentBakeFrame(15);
    }
}

TEST_F(BakeNodeTest, ACrossFadeKeepsTheNodeOfASlotThatItsTargetNeverShows) {
    SquareAnimation other = standAt(20, 0, "other");
    // The slot stays part of the animation but has no frame that shows it, so both animations
    // still have the same slots and can be faded.
    other.slots[0].corners.clear();
    const RefPtr<OrvBakeNode> attached = addFigure({standAt(0, 0)}, "attached");
    const RefPtr<OrvBakeNode> node = addFigure({standAt(20, 0), other});
    node->addAttachNodeBeforeSlot("body", attached.get());
    attached->playAnimation("stand", true, 1);
    node->playAnimation("stand", true, 1);
    EXPECT_EQ(squareAt(20, 0), red);
    EXPECT_TRUE(node->playMixAnimation("other", true, 1));
    EXPECT_EQ(squareAt(20, 0), black);
    EXPECT_EQ(squareAt(0, 0), red);
}

TEST_F(BakeNodeTest, ACrossFadeDrawsItsSlotsInTheOrderOfItsTarget) {
    SquareAnimation stand{.name = "stand",
                          .slots = {square("a", red, {{0, 0}}), square("b", green, {{0, 0}})},
                          .drawOrders = {{1, 0}},
                          .drawOrderChanges = {{0, 0}}};
    SquareAnimation other = stand;
    other.name = "other";
    const RefPtr<OrvBakeNode> node = addFigure({stand, other});
    node->playAnimation("stand", true, 1);
    // The order {1, 0} draws b first and a over it; drawing by slot number would show green.
    EXPECT_EQ(squareAt(0, 0), red);
    EXPECT_TRUE(node->playMixAnimation("other", true, 1));
    EXPECT_EQ(squareAt(0, 0), red);
}

TEST_F(BakeNodeTest, AListenerMayPauseTheTargetOfACrossFade) {
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0), standAt(40, 0, "other")});
    node->playAnimation("stand", true, 1);
    drawFrames();
    // When this notice comes, other has to be the current animation already. The pause must reach
    // it and not the fade that has just ended, and its position must still be 1.
    node->setOBNListener([&](const std::string&, OBN_STATE state) {
        if (state == OBN_MIX_FINISH)
            node->pauseCurrentAnimation();
    });
    EXPECT_TRUE(node->playMixAnimation("other", true, 0.1f));
    step(60);
    EXPECT_TRUE(node->currentAnimationIsPaused());
    EXPECT_EQ(node->getRealCurrentBakeFrame(), 1);
    EXPECT_EQ(squareAt(40, 0), red);
}

TEST_F(BakeNodeTest, AnimationsWithOtherSlotsFollowWithoutACrossFade) {
    SquareAnimation other = standAt(20, 0, "other");
    // Stand has no hat, so the slots of the two cannot be paired and other begins at once. A fade
    // of one second would still show the body near 0.
    other.slots.push_back(square("hat", blue, {{20, 20}}));
    const RefPtr<OrvBakeNode> node = addFigure({standAt(0, 0), other});
    node->playAnimation("stand", true, 1);
    EXPECT_EQ(squareAt(0, 0), red);
    EXPECT_TRUE(node->playMixAnimation("other", true, 1));
    EXPECT_EQ(squareAt(20, 0), red);
    EXPECT_EQ(squareAt(20, 20), blue);
}

// ---- Attached nodes, and following another node

TEST_F(BakeNodeTest, AnAttachedNodeIsDrawnJustBeforeItsSlotFromTheNextAnimationOn) {
    const SquareAnimation figure{.name = "stand",
                                 .frames = 10,
                                 .slots = {square("back", red, {{0, 0}}), square("front", green, {{10, 0}})}};
    const SquareAnimation sword{.name = "swing", .frames = 10, .slots = {square("blade", blue, {{5, 0}})}};
    const RefPtr<OrvBakeNode> host = addFigure({figure});
    const RefPtr<OrvBakeNode> attached = addFigure({sword}, "sword");
    host->playAnimation("stand", true, 1);
    attached->playAnimation("swing", true, 1);

    host->addAttachNodeBeforeSlot("front", attached.get());
    drawFrames();
    // Back covers 0 to 10, the sword 5 to 15 and front 10 to 20. Pixel 8 stays red because the
    // sword is no longer drawn for itself, and the host draws it only after its next
    // playAnimation().
    EXPECT_EQ(color(8, 5), red);
    host->playAnimation("stand", true, 1);
    drawFrames();
    EXPECT_EQ(color(8, 5), blue);
    EXPECT_EQ(color(12, 5), green);

    // Starting an animation does not give it a second clock.
    attached->playAnimation("swing", true, 1);
    step(1, sixteenth);
    EXPECT_FLOAT_EQ(attached->getRealCurrentBakeFrame(), 1.9375f);
    host->removeAttachNode("front");
    drawFrames();
    EXPECT_EQ(color(12, 5), blue) << "It is drawn for itself again, after its former host.";
}

TEST_F(BakeNodeTest, AttachedNodesMayVanish) {
    const RefPtr<OrvBakeNode> host = addFigure({standAt(0, 0)});
    const RefPtr<OrvBakeNode> attached = addFigure({standAt(20, 0)}, "other");
    host->addAttachNodeBeforeSlot("body", attached.get());
    // The two nodes are now attached to each other, and then the host even to itself. Following
    // such links must not go round for ever.
    attached->addAttachNodeBeforeSlot("body", host.get());
    host->addAttachNodeBeforeSlot("body", host.get());
    host->playAnimation("stand", true, 1);
    attached->playAnimation("stand", false, 1);
    attached->setOBNListener([&](const std::string&, OBN_STATE) { host->removeAllAttachNode(); });
    step(60);
    EXPECT_EQ(squareAt(20, 0), red);

    // The test keeps no reference to this node, and the host has to get through the next frames
    // whether it is still there or not.
    host->addAttachNodeBeforeSlot("body", OrvBakeNode::create());
    step(2);
    EXPECT_EQ(squareAt(0, 0), red);
}

TEST_F(BakeNodeTest, AListenerMayChangeTheAttachedNodesAndUpdateThem) {
    const SquareAnimation figure{
        .name = "stand", .frames = 10, .slots = {square("a", red, {{0, 0}}), square("b", red, {{20, 0}})}};
    const RefPtr<OrvBakeNode> host = addFigure({figure});
    const RefPtr<OrvBakeNode> first = addFigure({standAt(0, 0)}, "first");
    const RefPtr<OrvBakeNode> second = addFigure({standAt(0, 0)}, "second");
    host->addAttachNodeBeforeSlot("a", first.get());
    host->addAttachNodeBeforeSlot("b", second.get());
    host->playAnimation("stand", true, 1);
    first->playAnimation("stand", false, 1);
    second->playAnimation("stand", true, 1);
    first->setOBNListener([&](const std::string&, OBN_STATE) {
        // If this notice comes while the host goes through its attached nodes, the list changes
        // under it, and setBakeFrame() then enters the host a second time.
        host->removeAllAttachNode();
        host->addAttachNodeBeforeSlot("b", second.get());
        host->setBakeFrame({"stand", 0, true});
    });
    step(60);
    EXPECT_TRUE(first->IscurrentAnimationFinished());
}

TEST_F(BakeNodeTest, ANodeIsAttachedOnlyToTheLatestSlot) {
    const RefPtr<OrvBakeNode> former = addFigure({standAt(0, 0)});
    const RefPtr<OrvBakeNode> host = addFigure({standAt(20, 0)}, "host");
    const RefPtr<OrvBakeNode> attached = addFigure({standAt(40, 0)}, "attached");
    for (const RefPtr<OrvBakeNode>& node : {former, host, attached})
        node->playAnimation("stand", true, 1);
    former->addAttachNodeBeforeSlot("body", attached.get());
    host->addAttachNodeBeforeSlot("body", attached.get());
    step(1, sixteenth);
    // Two hosts would move the clock twice in one step; 0.9375 shows that only one does.
    EXPECT_FLOAT_EQ(attached->getRealCurrentBakeFrame(), 1.9375f);
    former->removeAttachNode("body");
    step(1, sixteenth);
    EXPECT_FLOAT_EQ(attached->getRealCurrentBakeFrame(), 2.875f);
    host->addAttachNodeBeforeSlot("hat", attached.get());
    step(2, sixteenth);
    // The figure has no slot called hat, and still the node gets its time: 1 + 4 * 0.9375 = 4.75.
    EXPECT_FLOAT_EQ(attached->getRealCurrentBakeFrame(), 4.75f);
    // The node has moved on to hat, so there is nothing to remove at body.
    host->removeAttachNode("body");
    EXPECT_TRUE(host->getAttachments().contains(attached.get()));
}

TEST_F(BakeNodeTest, ANodeFollowsABoneOfItsFather) {
    SquareAnimation carry = standAt(0, 0, "carry", 3);
    carry.bones["hand"] = {{0, 0}, {20, 0}, {40, 0}};
    SquareAnimation lift = standAt(0, 0, "lift", 3);
    lift.bones["elbow"] = {{0, 0}, {0, 10}, {0, 10}};
    lift.bones["hand"] = {{0, 0}, {0, 20}, {0, 40}};
    const RefPtr<OrvBakeNode> father = addFigure({carry, lift});
    const RefPtr<OrvBakeNode> child = addFigure({standAt(0, 10)}, "child");
    child->playAnimation("stand", true, 1);
    child->addFatherNodeBindMove("hand", father.get());
    EXPECT_EQ(squareAt(0, 10), red);
    // One second is far beyond three frames, so the hand is at its last point, (40, 0), to which
    // the child's own (0, 10) is added.
    father->setBakeFrame({"carry", 1, false});
    EXPECT_EQ(squareAt(40, 10), red);
    // The hand is number 0 in carry but 1 in lift, where elbow comes before it. The child has to
    // find it by name again when its father changes the animation.
    father->setBakeFrame({"lift", 1, false});
    EXPECT_EQ(squareAt(0, 50), red);
    EXPECT_TRUE(child->playMixAnimation("stand", true, 1));
    EXPECT_EQ(squareAt(0, 50), red);
    child->playAnimation("stand", true, 1);
    child->setDisPos({10, -10});
    child->setBakeScale({2, 1});
    // x is the displacement of 10 doubled by the scale; y is 40 from the hand, -10 from the
    // displacement and 10 from the child's own square.
    EXPECT_EQ(squareAt(20, 40), red);
    EXPECT_EQ(father->getFatherBoneOffsetIndex("hand"), 1);
    EXPECT_EQ(father->getFatherBoneOffsetByIndex(1), (Vec2{0, 40}));
}

}  // namespace
