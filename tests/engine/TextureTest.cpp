#include "engine/texture/Texture.h"

#include "engine/sprite/Sprite.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class TextureTest : public PictureTest {
protected:
    TextureTest() { folder.paint("quarters.png", 10, 6, quarters(10, 6)); }
    TestAssets folder;
};

TEST_F(TextureTest, RepeatsAtAnySize) {
    openPicture(30, 12);
    Sprite* sprite = Sprite::create("quarters.png");
    sprite->setAnchorPoint({0, 0});
    sprite->getTexture()->setTexParameters({0x2600, 0x2600, 0x2901, 0x2901});
    sprite->setTextureRect({0, 0, 30, 12});
    draw(sprite);
    for (int upload = 0; upload < 2; ++upload) {
        for (const int x : {2, 12, 22}) {
            EXPECT_EQ(color(x, 10), red);
            EXPECT_EQ(color(x + 5, 4), green);
            EXPECT_EQ(color(x, 1), blue);
        }
        sprite->getTexture()->recreate();
        drawFrames();
    }
}

TEST_F(TextureTest, PicturesOutliveTheContext) {
    const uint8_t pixels[] = {0, 255, 0, 255};
    const RefPtr<Texture> made = adopt(new Texture());
    ASSERT_TRUE(made->initWithData(pixels, 1, 1, {20, 20}));
    const RefPtr<Sprite> fromFile = Sprite::create("quarters.png");
    const RefPtr<Sprite> fromBytes = Sprite::createWithTexture(made.get());
    fromFile->setAnchorPoint({0, 0});
    fromBytes->setPosition(30, 10);

    for (int context = 0; context < 2; ++context) {
        openPicture(40, 20);
        const RefPtr<Node> root = Node::create();
        root->addChild(fromFile.get());
        root->addChild(fromBytes.get());
        draw(root.get());
        EXPECT_EQ(color(2, 4), red);
        EXPECT_EQ(color(39, 19), green);
        root->removeAllChildren();
    }
}

TEST_F(TextureTest, RefusesWhatTheDriverCannotHold) {
    openPicture(8, 8);
    const RefPtr<Texture> texture = adopt(new Texture());
    EXPECT_FALSE(texture->initWithData(nullptr, 1 << 20, 1, {}));
    EXPECT_FALSE(texture->initWithData(nullptr, 0, 5, {}));
    EXPECT_FALSE(texture->initWithImage(nullptr));
}

TEST_F(TextureTest, NewContentTakesThePlaceOfTheOld) {
    openPicture(8, 8);
    const RefPtr<Texture> texture = adopt(new Texture());
    ASSERT_TRUE(texture->initWithData(nullptr, 4, 4, {}));
    const uint32_t name = texture->getName();
    ASSERT_TRUE(texture->initWithData(nullptr, 8, 8, {}));
    EXPECT_EQ(texture->getName(), name);
}

}  // namespace
}  // namespace engine
