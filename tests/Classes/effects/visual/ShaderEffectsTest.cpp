/*
 * Tests the shader effects on their own, within their holders and in rendered pictures. An effect
 * reports its end through an exit event, which the fixture records and on which the capture node
 * and the effect layer drop it. Picture tests compare pixels before, during and after an effect,
 * often with small shaders that swap colour channels, so that the resulting colour tells which
 * effects were applied and in what way. Positions are given in points but colours are read in
 * pixels, and in a fine picture there are two pixels to a point.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <string>
#include <vector>

#include "Classes/effects/visual/shaders/CaptureNode.h"
#include "Classes/effects/visual/shaders/EffectFactory.h"
#include "Classes/effects/visual/shaders/EffectShockWave.h"
#include "Classes/effects/visual/shaders/LayerEffect.h"
#include "Classes/effects/visual/shaders/Ripple.h"
#include "Classes/effects/visual/shaders/ShinyEffect.h"
#include "Classes/effects/visual/shaders/WaterWave.h"
#include "engine/events/Event.h"
#include "engine/sprite/ClippingNode.h"
#include "engine/sprite/LayerColor.h"
#include "engine/ui/ScissorClip.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/SampleContent.h"

namespace {

using namespace engine;
using namespace std::chrono_literals;

/// An effect whose shader rearranges the colour channels, such as "gbra".
class Swizzle : public EffectNode {
public:
    // The name of the channels becomes part of the shader. "gbra" makes green the new red, blue
    // the new green and red the new blue, so pure red turns blue. The file is written and its name
    // stored before the base class is initialised, as the getters below return that name.
    bool init(const TestAssets& assets, const std::string& channels) {
        file_ = channels + ".frag";
        assets.write(file_,
                     "precision mediump float; varying vec2 v_texCoord; uniform sampler2D u_texture;"
                     "void main() { gl_FragColor = texture2D(u_texture, v_texCoord)." +
                         channels + "; }");
        return EffectNode::init();
    }
    using EffectNode::init;

    std::string getFragName() const override { return file_; }
    std::string getVertName() const override { return "shockwave.vert"; }
    // The key differs for each arrangement, so one swizzle does not get the cached program of
    // another.
    std::string getCachedFragKey() const override { return file_; }

private:
    std::string file_;
};

class ShaderEffectsTest : public PictureTest {
protected:
    static constexpr int side = 200;

    ShaderEffectsTest() {
        // The listener is bound to the scene and keeps the bare pointer of each effect that exits.
        // The pointers are only compared, as the effect may be gone by then.
        director->getEventDispatcher()->addCustomEventListener(
            EVENT_EFFECTNODE_EXIT, scene.get(),
            [this](EventCustom* event) { exits.push_back(event->getUserData<EffectNode>()); });
    }

    /// Opens a picture with two pixels for each point.
    void openFinePicture() {
        openPicture(side, side);
        director->getView()->setDesignResolutionSize(side / 2, side / 2, ResolutionPolicy::FixedWidth);
    }
    /// Puts a new capture node in the place of `target`, which is added to the scene first.
    CaptureNode* capture(Node* target) {
        scene->addChild(target);
        CaptureNode* const node = CaptureNode::create();
        node->initWithSize();
        // The target needs a parent by now, because the capture node takes over its place there
        // and adopts the target as its child.
        node->setTarget(target);
        return node;
    }
    EffectNode* swizzle(const std::string& channels) const { return create<Swizzle>(assets, channels); }
    /// Returns fine vertical stripes, which show any sideways displacement.
    Node* makeStripes() {
        Node* const stripes = Node::create();
        // Each square is as large as the picture and is covered by the next from two points on,
        // which leaves stripes two points wide. The red value wraps at 256, so at x = 14 it is 280
        // - 256 = 24; neighbours still differ clearly.
        for (int x = 0; x < side; x += 2)
            stripes->addChild(makeSquare(static_cast<float>(x), 0, side, {uint8_t(x * 20), uint8_t(x), 0}));
        return stripes;
    }

    std::vector<Color3B> takePixels(int frames = 1) {
        drawFrames(frames);
        std::vector<Color3B> pixels;
        // Pixels are stored row by row, at y * side + x. countChanges relies on the same order.
        for (int i = 0; i < side * side; i++)
            pixels.push_back(color(i % side, i / side));
        return pixels;
    }
    /// Counts the pixels within `area` of the last picture that differ visibly from `before`.
    int countChanges(const std::vector<Color3B>& before, const Rect& area = {0, 0, side, side}) const {
        int changes = 0;
        for (int i = 0; i < side * side; i++) {
            const int x = i % side, y = i / side;
            const Color3B a = before[size_t(i)], b = color(x, y);
            // The three channel differences are added up, and a sum of up to 6 passes as rounding.
            // The area is in pixels.
            changes += area.containsPoint(Vec2(float(x), float(y))) &&
                       std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 6;
        }
        return changes;
    }
    /// Updates the effect frame by frame until it switches itself off. Returns the number of frames.
    static int framesOf(EffectNode* effect) {
        int frames = 0;
        // The limit ends the loop for effects that never switch themselves off; a result of 1000
        // therefore means endless.
        for (; effect->isEffectEnable() && frames < 1000; frames++)
            effect->update(SteppedEngine::frameSeconds);
        return frames;
    }

    SampleContent assets;
    std::vector<void*> exits;
};

// ---- The effects' own course

TEST_F(ShaderEffectsTest, ARippleExitsOnceWhenItsTimeIsUp) {
    Ripple* const ripple = Ripple::createRipple({}, 0.3f, 1, 2);
    ripple->update(0.25f);
    EXPECT_TRUE(exits.empty());
    ripple->update(0.25f);
    // This update comes after the end and must not send a second exit event.
    ripple->update(0.25f);
    EXPECT_FALSE(ripple->isEffectEnable());
    EXPECT_EQ(exits, std::vector<void*>{ripple});
}

TEST_F(ShaderEffectsTest, AShockWaveRunsItsCountOfWaves) {
    struct Case {
        int repeat;
        bool decay;
        int frames;
        size_t exits;
    };
    for (const Case& each :
         {Case{1, false, 24, 1}, {3, false, 72, 1}, {0, true, 0, 0}, {-1, true, 1000, 0}}) {
        exits.clear();
        auto* const wave =
            EffectFactory::creatShockWave({}, 500, 1300, each.repeat, each.decay, {30, 1.1f, 300});
        EXPECT_EQ(framesOf(wave), each.frames) << each.repeat;
        EXPECT_EQ(exits.size(), each.exits) << each.repeat;
        EXPECT_EQ(wave->isFinished(), each.exits == 1) << each.repeat;
    }
}

TEST_F(ShaderEffectsTest, OnlyCountedWavesHandTheirDecayOn) {
    const Vec3 params(30, 1.1f, 300);
    auto* const wave = EffectFactory::creatShockWave({}, 500, 1300, 1, true, params);
    EXPECT_EQ(framesOf(wave), 40);
    EXPECT_EQ(wave->getShockParam(), params);
    wave->setRepeat(2);
    // Setting the count switches the finished effect on again. Two separate waves would take 80
    // frames; more than 120 shows that the second starts from the decayed values of the first and
    // lasts longer.
    EXPECT_GT(framesOf(wave), 120);

    wave->setRepeat(-1);
    // Each endless wave takes 40 frames. At frame 39 the first parameter has fallen below half of
    // its 30, and the next frame begins a new wave with the full values.
    for (int frame = 0; frame < 39; frame++)
        wave->update(SteppedEngine::frameSeconds);
    EXPECT_LT(wave->getShockParam().x, 15);
    wave->update(SteppedEngine::frameSeconds);
    EXPECT_EQ(wave->getShockParam(), params);
}

// ---- The capture node

TEST_F(ShaderEffectsTest, TheProjectionForPicturesCountsPixels) {
    openFinePicture();
    CaptureNode::set2DProjection();
    // The view is 100 points wide but 200 pixels, so a scale of 2 / 200 shows that pixels are
    // counted.
    EXPECT_EQ(director->getProjection().m[0], 2.0f / side);
    EXPECT_EQ(director->getProjection().m[5], 2.0f / side);
}

TEST_F(ShaderEffectsTest, TheCaptureNodeTakesItsTargetsPlace) {
    Node* const target = Node::create();
    target->setLocalZOrder(5);
    target->setTag(7);
    // The timer must survive the target's move to its new parent.
    target->schedule([](float) {}, "timer");
    const CaptureNode* const node = capture(target);
    EXPECT_EQ(node->getParent(), scene.get());
    EXPECT_EQ(node->getLocalZOrder(), 0);
    EXPECT_EQ(node->getChildByTag(7), target);
    EXPECT_EQ(target->getLocalZOrder(), 5);
    EXPECT_TRUE(target->isScheduled("timer"));
}

TEST_F(ShaderEffectsTest, ACaptureLooksLikeThePlainPictureWithItsClipsAndItsSharpness) {
    openFinePicture();
    scene->addChild(makeSquare(0, 0, side, blue));
    // The board mixes what a capture could get wrong: a translucent layer, a stencil and a scissor
    // area. The halves in 10.5 and 20.5 points are whole pixels here, 21 and 41, so a capture
    // taken at one pixel per point would differ.
    Node* const board = Node::create();
    board->addChild(LayerColor::create({255, 255, 255, 100}, 70, 90));
    ClippingNode* const stencilled = ClippingNode::create(makeSquare(10.5f, 5, 30, white));
    stencilled->addChild(makeStripes());
    board->addChild(stencilled);
    ScissorClip clip;
    // The renderer is given pointers to these commands, so they must live until the frames are
    // drawn.
    CustomCommand open, close;
    open.func = [&] { clip.open({60, 70, 20.5f, 10}); };
    close.func = [&] { clip.close(); };
    for (CustomCommand* command : {&open, &close}) {
        board->addChild(
            adopt(new DrawingNode([=](Renderer* to, const Mat4&) { to->addCommand(command); })).get());
        // Children are drawn in the order they are added, so the stripes have to come between the
        // opening and the closing command.
        if (command == &open)
            board->addChild(makeStripes());
    }
    CaptureNode* const node = capture(board);
    node->setPosition(3, 4);
    scene->addChild(makeSquare(20, 20, 5, green));
    // Without an effect the capture node shows its children directly, which gives the picture to
    // compare with.
    const std::vector<Color3B> plain = takePixels();

    // This swizzle leaves the colours alone, so any change would come from the capture itself. The
    // next one must change the picture, which proves that the capture is really in use.
    node->addChildEffect(swizzle("rgba"));
    drawFrames(2);
    EXPECT_EQ(countChanges(plain), 0);
    node->addChildEffect(swizzle("gbra"));
    drawFrames();
    EXPECT_GT(countChanges(plain), 1000);
}

TEST_F(ShaderEffectsTest, TheCaptureIsDrawnThroughEachEffectAndAtRestCostsNoDrawCall) {
    openPicture(side, side);
    scene->addChild(makeSquare(100, 100, 10, white));
    CaptureNode* const node = capture(makeSquare(0, 0, 10, red));
    // Each effect draws the captured picture itself and the last one lies on top: red through
    // "brga" is green. If the second worked on the result of the first, the two would cancel out
    // and give red again.
    const WeakPtr<EffectNode> toBlue = swizzle("gbra");
    const WeakPtr<EffectNode> toGreen = swizzle("brga");
    node->addChildEffect(toBlue.get());
    node->addChildEffect(toGreen.get());
    // Removing an effect that the node does not hold must leave the others in place.
    node->removeEffect(swizzle("rgba"));
    drawFrames();
    EXPECT_EQ(color(5, 5), green);

    // The exit event alone makes the node drop the effect; switching one off, as done below, does
    // the same by the next frame.
    director->getEventDispatcher()->dispatchCustomEvent(EVENT_EFFECTNODE_EXIT, toGreen.get());
    drawFrames();
    EXPECT_EQ(color(5, 5), blue);

    toBlue->setEffectEnable(false);
    drawFrames();
    EXPECT_EQ(color(5, 5), red);
    EXPECT_FALSE(toBlue || toGreen);
    // At rest the red square shares one batch with the white square outside the node, so the idle
    // node adds no draw call.
    EXPECT_EQ(renderer()->getDrawnBatches(), 1u);
}

TEST_F(ShaderEffectsTest, WithoutATextureOrAShaderTheChildrenAreShownAsTheyAre) {
    openPicture(side, side);
    // This node never gets a size or a target, so it has no texture to capture into.
    CaptureNode* const bare = CaptureNode::create();
    bare->addChild(makeSquare(0, 0, 10, red));
    bare->addChildEffect(swizzle("gbra"));
    scene->addChild(bare);

    const LogCapture log;
    // The letters are no valid channel selection, so the shader fails to compile and the failure
    // is logged.
    capture(makeSquare(20, 0, 10, red))->addChildEffect(swizzle("broken"));
    drawFrames();
    EXPECT_EQ(color(5, 5), red);
    EXPECT_EQ(color(25, 5), red);
    EXPECT_NE(log.text(), "");
}

TEST_F(ShaderEffectsTest, WavesDistortThePictureAroundTheirCentreAndLeaveItAsItWas) {
    openFinePicture();
    CaptureNode* const node = capture(makeStripes());
    const std::vector<Color3B> plain = takePixels();
    // In pixels the centre is (50, 150), within the upper left quarter that must change. The strip
    // of 50 pixels at the bottom is still out of reach after 15 frames.
    const Vec2 center(25, 75);
    // Both effects are created before the loop, so references keep the second alive until its
    // turn.
    const RefPtr<EffectNode> effects[] = {
        Ripple::createRipple(center, 0.3f, 1, 1),
        EffectFactory::creatShockWave(center, 40, 60, 1, false, {3, 1.1f, 16})};
    for (const RefPtr<EffectNode>& effect : effects) {
        SCOPED_TRACE(effect->getFragName());
        node->addChildEffect(effect.get());
        drawFrames(15);
        EXPECT_GT(countChanges(plain, {0, 100, 100, 100}), 500);
        EXPECT_EQ(countChanges(plain, {0, 0, side, 50}), 0);
        drawFrames(50);
        EXPECT_EQ(countChanges(plain), 0);
    }
}

// ---- The effect layer

TEST_F(ShaderEffectsTest, ALayerChainsItsEffectsAndSparesMarkedChildren) {
    openFinePicture();
    LayerEffect* const layer = LayerEffect::create();
    layer->setPosition(10, 0);
    layer->addChild(makeSquare(0, 0, 10, red));
    layer->addChildWithoutEffect(makeSquare(5, 0, 20, red));
    scene->addChild(layer);
    // The layer stands 20 pixels to the right, so the red square covers pixels 20 to 40 and the
    // marked one 30 to 70. At 35 they overlap and the effect's picture is on top; at 50 only the
    // marked child is left, still red.
    layer->addChildEffect(swizzle("gbra"));
    drawFrames();
    EXPECT_EQ(color(10, 10), black);
    EXPECT_EQ(color(35, 10), blue);
    EXPECT_EQ(color(50, 10), red);

    // Here the effects do work on each other's result: red turns blue, and blue turns green.
    layer->addChildEffect(swizzle("gbra"));
    drawFrames();
    EXPECT_EQ(color(35, 10), green);

    // The layer's own colour goes through both effects as well: green turns red, then blue.
    layer->setColor(green);
    layer->setContentSize({50, 50});
    drawFrames();
    EXPECT_EQ(color(35, 10), green);
    EXPECT_EQ(color(98, 98), blue);
    EXPECT_EQ(color(102, 98), black);
}

TEST_F(ShaderEffectsTest, ALayerUpdatesEverySecondFrameAndDropsEffectsAsTheyExit) {
    LayerEffect* const layer = LayerEffect::create();
    scene->addChild(layer);
    std::vector<WeakPtr<Ripple>> ripples;
    for (int i = 0; i < 3; i++)
        layer->addChildEffect(ripples.emplace_back(Ripple::createRipple({}, 1, 0.04f, 1)).get());
    // The ripples last 0.04 seconds, or 2.4 frames, so the third update ends them. With an update
    // on every second frame that is step 5. All three leave during the same update, so dropping
    // one must not skip the next.
    step(4);
    EXPECT_TRUE(exits.empty());
    step();
    EXPECT_EQ(exits.size(), 3u);
    EXPECT_FALSE(ripples[0] || ripples[1] || ripples[2]);
}

// ---- Effects without a holder

TEST_F(ShaderEffectsTest, AShineCrossesASpriteOfASheetAtItsInterval) {
    openPicture(side, side);
    assets.paint("sheet.png", 400, 400, [](int, int) { return Color4B{100, 0, 0, 255}; });
    Sprite* const sprite = Sprite::create("sheet.png");
    // The sprite shows only the last quarter of the sheet in each direction, so the shine has to
    // be placed within that part and not across the whole texture.
    sprite->setTextureRect({300, 300, 100, 100});
    sprite->setPosition(50, 50);
    scene->addChild(sprite);
    scene->addChild(EffectFactory::createShinyEffect(sprite));
    const Color3B plain{100, 0, 0};
    for (int shine = 0; shine < 2; shine++) {
        // The five seconds alone do not start the shine; the millisecond added below does.
        clock.advance(5s);
        step();
        EXPECT_FALSE(sprite->getGLProgramState());
        clock.advance(1ms);
        // After 21 frames the light is at the upper left and has not reached the lower right; 35
        // frames later it is the other way round.
        drawFrames(21);
        EXPECT_GT(color(20, 80).g, 90);
        EXPECT_EQ(color(80, 20), plain);
        drawFrames(35);
        EXPECT_EQ(color(20, 80), plain);
        EXPECT_GT(color(80, 20).g, 90);
        step(42);
        EXPECT_FALSE(sprite->getGLProgramState());
        EXPECT_FALSE(sprite->isScheduled("update_flash"));
    }
}

TEST_F(ShaderEffectsTest, AShineAndItsSpriteMayEachOutliveTheOther) {
    Sprite* const sprite = makeSquare(0, 0, 10, red);
    const auto shineOnSprite = [&] {
        ShinyEffect* const shine = ShinyEffect::create(sprite);
        scene->addChild(shine);
        // Starts the shine at once instead of after the interval.
        shine->SetShinyState();
        step(5);
        return shine;
    };
    scene->addChild(sprite);
    ShinyEffect* const first = shineOnSprite();
    EXPECT_TRUE(sprite->getGLProgramState());
    first->removeFromParent();
    EXPECT_FALSE(sprite->getGLProgramState());
    EXPECT_FALSE(sprite->isScheduled("update_flash") || sprite->isScheduled("stopLight"));

    // With this blend function the sprite is given no program state, so the second shine leaves it
    // as it is.
    sprite->setBlendFunc({GL_ONE, GL_ONE});
    ShinyEffect* const second = shineOnSprite();
    EXPECT_FALSE(sprite->getGLProgramState());
    // The shine now outlives its sprite. When its interval is over it must switch itself off
    // without touching the sprite.
    sprite->removeFromParent();
    clock.advance(6s);
    step();
    EXPECT_FALSE(second->isEffectEnable());
}

TEST_F(ShaderEffectsTest, WaterMovesOverWhatLiesBelowIt) {
    openFinePicture();
    scene->addChild(makeSquare(0, 0, 50, red));
    scene->addChild(makeSquare(50, 50, 50, green));
    // The higher order puts this square above the water, so its colour must stay exact.
    scene->addChild(makeSquare(70, 10, 10, blue), 1);
    const std::vector<Color3B> plain = takePixels();
    const RefPtr<WaterWave> water = EffectFactory::createWaterWave();
    ASSERT_TRUE(water);
    scene->addChild(water.get());
    const std::vector<Color3B> wet = takePixels();
    EXPECT_GT(countChanges(plain), 200);
    EXPECT_EQ(color(50, 50).r, 255);
    EXPECT_EQ(color(150, 150).g, 255);
    EXPECT_LT(color(50, 150).r, 40);
    EXPECT_EQ(color(150, 30), blue);
    // The later picture is compared with the first wet one, not with the plain one, to show that
    // the water moves.
    drawFrames(30);
    EXPECT_GT(countChanges(wet), 200);
}

TEST_F(ShaderEffectsTest, WaterCoversAWideScreen) {
    openPicture(200, 100);
    // The green begins at x = 150. If the water showed the scene stretched or only covered a
    // square, pixel 185 would lose its green or the middle would gain some.
    scene->addChild(makeSquare(150, 0, 100, green));
    const RefPtr<WaterWave> water = EffectFactory::createWaterWave();
    ASSERT_TRUE(water);
    water->setColor(Color4F{1, 1, 1, 1});
    scene->addChild(water.get());
    drawFrames();
    EXPECT_GT(color(185, 50).g, 250);
    EXPECT_LT(color(100, 50).g, 5);
}

}  // namespace
