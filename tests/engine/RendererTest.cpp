#include "engine/render/Renderer.h"

#include <functional>
#include <vector>

#include "engine/render/GLProgram.h"
#include "engine/render/GLProgramState.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/Texture.h"
#include "tests/engine/PictureTest.h"

namespace engine {

namespace {

constexpr Color3B red{255, 0, 0};
constexpr Color3B green{0, 255, 0};
constexpr Color3B blue{0, 0, 255};

/// A picture of one colour.
Texture* plainTexture(int width, int height) {
    const std::vector<uint8_t> white(size_t(width) * size_t(height) * 4, 255);
    const RefPtr<Texture> texture = adopt(new Texture());
    texture->initWithData(white.data(), width, height, {float(width), float(height)});
    texture->retain();
    texture->autorelease();
    return texture.get();
}

class RendererTest : public PictureTest {
protected:
    /// A coloured square of 10 points, its lower left corner at (x, y), below `root`.
    Sprite* addSquare(float x, float y, Color3B color) {
        Sprite* const sprite = Sprite::createWithTexture(texture_.get());
        sprite->setAnchorPoint({0, 0});
        sprite->setPosition(x, y);
        sprite->setColor(color);
        root_->addChild(sprite);
        return sprite;
    }

    RefPtr<Texture> texture_ = plainTexture(10, 10);
    RefPtr<Node> root_ = Node::create();
};

}  // namespace

TEST_F(RendererTest, DrawsNeighboursOfOneTextureInOneCall) {
    openPicture(40, 20);
    addSquare(0, 0, red);
    addSquare(10, 0, green);
    addSquare(30, 10, blue);
    draw(root_.get());

    EXPECT_EQ(color(0, 0), red);
    EXPECT_EQ(color(9, 9), red);
    EXPECT_EQ(color(10, 0), green);
    EXPECT_EQ(color(30, 10), blue);
    EXPECT_EQ(color(29, 10), Color3B::black);
    EXPECT_EQ(color(30, 9), Color3B::black);
    EXPECT_EQ(renderer()->getDrawnBatches(), 1u);
    EXPECT_EQ(renderer()->getDrawnVertices(), 12u);
}

}  // namespace engine
