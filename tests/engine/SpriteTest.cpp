/*
 * Draws sprites into a small picture and reads back single pixels to check placement, mirroring,
 * tinting and materials. The fixture offers one image in two forms, upright in its own file and
 * turned inside a sheet, and both must look the same on screen. Pixel positions count from the
 * lower left, unlike the rows of the painted files. Other tests look at the sprite's state alone:
 * what survives a failed change of picture, when the blend function is reset, and how much memory
 * a sprite takes.
 */
#include "engine/sprite/Sprite.h"

#include <malloc.h>

#include "engine/base/EngineConfig.h"
#include "engine/render/Material.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

/// A 40 x 20 image of four coloured quarters, both as a file and rotated and trimmed in a sprite sheet.
class SpriteTest : public PictureTest {
protected:
    SpriteTest() {
        folder.paint("upright.png", 40, 20, quarters(40, 20));
        // The same image rotated clockwise, at (10, 5).
        folder.paint("sheet.png", 64, 64, [](int x, int y) {
            // Maps a page pixel back to the upright picture. The picture's upper left corner (0,
            // 0) lands at page (29, 5) and its lower left (0, 19) at (10, 5), so it fills 20
            // columns and 40 rows.
            const int pictureX = y - 5, pictureY = 19 - (x - 10);
            const bool inside = pictureX >= 0 && pictureX < 40 && pictureY >= 0 && pictureY < 20;
            return inside ? quarters(40, 20)(pictureX, pictureY) : nothing;
        });
    }

    SpriteFrame* turnedFrame(Vec2 offset = {}, const Size& size = {40, 20}) {
        const RefPtr<Sprite> sheet = Sprite::create("sheet.png");
        // The rectangle starts where the picture lies in the page but gives its upright size, 40 x
        // 20; the flag says that it is turned.
        return SpriteFrame::createWithTexture(sheet->getTexture(), {10, 5, 40, 20}, true, offset, size);
    }

    /// Returns the colours around a point: upper left, upper right, lower left, lower right.
    std::vector<Color3B> around(int x, int y) {
        return {color(x - 4, y + 4), color(x + 4, y + 4), color(x - 4, y - 4), color(x + 4, y - 4)};
    }

    const std::vector<Color3B> upright{red, green, blue, white};
    TestAssets folder;
};

TEST_F(SpriteTest, DrawsUprightAndTurnedPicturesAlike) {
    openPicture(100, 60);
    for (const RefPtr<Sprite>& sprite :
         {RefPtr(Sprite::create("upright.png")), RefPtr(Sprite::createWithSpriteFrame(turnedFrame()))}) {
        sprite->setPosition(50, 30);
        draw(sprite.get());
        EXPECT_EQ(around(50, 30), upright);
        // Centred on x = 50, the sprite covers 30 to 70, so 31 lies just inside its left edge and
        // 29 just outside.
        EXPECT_EQ(color(31, 30), red);
        EXPECT_EQ(color(29, 30), Color3B::black);

        sprite->setFlippedX(true);
        drawFrames();
        EXPECT_EQ(around(50, 30), (std::vector{green, red, white, blue}));
        sprite->setFlippedY(true);
        drawFrames();
        EXPECT_EQ(around(50, 30), (std::vector{white, blue, green, red}));
    }
}

TEST_F(SpriteTest, TrimmedBordersCountAndStretch) {
    openPicture(200, 100);
    // Only 40 x 20 of the original 80 x 40 are stored, with their centre offset by (10, -5). At
    // sprite position (100, 50) the visible part is therefore centred on (110, 45).
    Sprite* sprite = Sprite::createWithSpriteFrame(turnedFrame({10, -5}, {80, 40}));
    EXPECT_EQ(sprite->getContentSize(), Size(80, 40));
    sprite->setPosition(100, 50);
    draw(sprite);
    EXPECT_EQ(around(110, 45), upright);

    // Twice the size doubles the offset as well, to (20, -10). The visible part is now 80 wide
    // around (120, 40), so its left edge is at 80, between the two points probed below.
    sprite->setContentSize({160, 80});
    drawFrames();
    EXPECT_EQ(around(120, 40), upright);
    EXPECT_EQ(color(83, 57), red);
    EXPECT_EQ(color(77, 57), Color3B::black);

    // Mirroring includes the trimmed border: the offset of 20 to the right becomes 20 to the left.
    sprite->setFlippedX(true);
    drawFrames();
    EXPECT_EQ(around(80, 40), (std::vector{green, red, white, blue}));
}

TEST_F(SpriteTest, ColourAndOpacityCascade) {
    openPicture(40, 20);
    Node* parent = Node::create();
    parent->setCascadeOpacityEnabled(true);
    parent->setOpacity(128);
    Sprite* sprite = Sprite::create("upright.png");
    sprite->setAnchorPoint({0, 0});
    sprite->setColor({255, 128, 0});
    parent->addChild(sprite);
    draw(parent);
    // This point is in the white quarter, so it shows the tint itself. The parent's opacity of 128
    // halves 255 and 128 to about 128 and 64.
    EXPECT_NEAR(color(30, 5).r, 128, 2);
    EXPECT_NEAR(color(30, 5).g, 64, 2);
    EXPECT_EQ(color(30, 5).b, 0);

    parent->setOpacity(0);
    drawFrames();
    EXPECT_EQ(color(30, 5), Color3B::black);
}

TEST_F(SpriteTest, UnknownPicturesKeepTheOldOne) {
    Sprite* sprite = Sprite::create("upright.png");
    sprite->setPosition(7, 8);
    Texture* texture = sprite->getTexture();
    sprite->setSpriteFrame("unknown");
    sprite->setSpriteFrame(nullptr);
    sprite->setTexture("unknown.png");
    // A failed init leaves an existing sprite as it was, while a successful one below changes
    // picture and size but not the position.
    EXPECT_FALSE(sprite->initWithFile("unknown.png"));
    EXPECT_FALSE(sprite->initWithSpriteFrameName("unknown"));
    EXPECT_EQ(sprite->getTexture(), texture);
    EXPECT_EQ(sprite->getContentSize(), Size(40, 20));

    EXPECT_TRUE(sprite->initWithFile("sheet.png"));
    EXPECT_EQ(sprite->getContentSize(), Size(64, 64));
    EXPECT_EQ(sprite->getPosition(), Vec2(7, 8));

    EXPECT_FALSE(Sprite::create("unknown.png"));
    EXPECT_FALSE(Sprite::createWithSpriteFrameName("unknown"));
    EXPECT_FALSE(Sprite::createWithTexture(nullptr));
    EXPECT_TRUE(Sprite::create());
}

TEST_F(SpriteTest, FrameNamesMayStandForPictures) {
    EngineConfig::setAutoAddSingleImage2Cache(true);
    Sprite* sprite = Sprite::createWithSpriteFrameName("upright.png");
    // The setting is global, so it is put back before an assertion can leave the test.
    EngineConfig::setAutoAddSingleImage2Cache(false);
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->getSpriteFrame(),
              SpriteFrameCache::getInstance()->findSpriteFrameByName("upright.png"));
}

TEST_F(SpriteTest, OnlyAnotherTextureChangesTheBlendFunction) {
    SpriteFrame* frame = turnedFrame();
    Sprite* sprite = Sprite::createWithSpriteFrame(frame);
    sprite->setBlendFunc(BlendFunc::additive);
    // Another part of the same texture keeps the chosen blend function; the frame from another
    // file below resets it.
    sprite->setSpriteFrame(SpriteFrame::createWithTexture(frame->getTexture(), {0, 0, 5, 5}));
    EXPECT_EQ(sprite->getBlendFunc(), BlendFunc::additive);
    sprite->setSpriteFrame(SpriteFrame::create("upright.png"));
    EXPECT_EQ(sprite->getBlendFunc(), BlendFunc::premultiplied);
}

/// A material that draws additive green and records the calls that the sprite makes to it.
class NotingMaterial : public Material {
public:
    NotingMaterial() {
        const RefPtr<Technique> technique = Technique::create("");
        const RefPtr<Pass> pass = Pass::create();
        // The shader ignores the texture, so green on screen proves that the material was used.
        pass->setGLProgramState(GLProgramState::create(
            GLProgram::createWithFragment("void main() { gl_FragColor = vec4(0.0, 1.0, 0.0, 1.0); }")));
        technique->passes.pushBack(pass.get());
        addTechnique(technique.get());
    }
    void updateUniformTime(float) override { ++updates; }
    void setParamsTexture(SpriteFrame* frame) override { frames.push_back(frame); }
    bool useBlendFunc() const override { return true; }
    BlendFunc getBlendFunc() const override { return BlendFunc::additive; }

    int updates = 0;
    // Holds no references; the pointers serve for comparison only.
    std::vector<SpriteFrame*> frames;
};

TEST_F(SpriteTest, DrawsWithItsMaterialWhileThatIsEnabled) {
    openPicture(40, 20);
    const RefPtr<NotingMaterial> material = adopt(new NotingMaterial());
    SpriteFrame *first = turnedFrame(), *second = SpriteFrame::create("upright.png");
    Sprite* sprite = Sprite::createWithSpriteFrame(first);
    sprite->setAnchorPoint({0, 0});
    sprite->setCustomMaterial(material.get());
    sprite->setSpriteFrame(second);
    // The sprite hands over its current frame when it gets the material, and each new frame after
    // that, even while the material is not enabled.
    EXPECT_EQ(material->frames, (std::vector{first, second}));

    draw(sprite);
    EXPECT_EQ(color(5, 15), red);
    EXPECT_EQ(material->updates, 0);

    sprite->setMaterialEnable(true);
    drawFrames(2);
    EXPECT_EQ(color(5, 15), green);
    // One update per drawn frame, and none for the frame drawn before the material was enabled.
    EXPECT_EQ(material->updates, 2);
    EXPECT_EQ(sprite->getBlendFunc(), BlendFunc::additive);

    sprite->setMaterialEnable(false);
    drawFrames();
    EXPECT_EQ(color(5, 15), red);

    // A material that cannot be loaded removes the current one.
    sprite->setCustomMaterial("missing.material");
    EXPECT_FALSE(sprite->getCustomMaterial());
}

TEST_F(SpriteTest, CostsAtMostOneKibibyte) {
    constexpr size_t count = 1000;
    Node* parent = Node::create();
    // Loaded before the first reading, so that the texture does not count as part of the sprites.
    Texture* texture = RefPtr<Sprite>(Sprite::create("upright.png"))->getTexture();
    const size_t before = mallinfo2().uordblks;
    for (size_t i = 0; i < count; ++i) {
        const RefPtr<Sprite> sprite = adopt(new Sprite());
        sprite->initWithTexture(texture, {0, 0, 8, 8});
        // The parent keeps the sprites alive until the second reading. Its list of children is
        // included in the measured cost.
        parent->addChild(sprite.get());
    }
    const size_t after = mallinfo2().uordblks;
    // Under a sanitizer the allocator reports no usage, so this passes trivially.
    EXPECT_LE((after - before) / count, 1024u);
}

}  // namespace
}  // namespace engine
