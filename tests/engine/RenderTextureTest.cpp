/*
 * Draws nodes into textures and checks the pixels, either on the screen through `color`, whose y
 * counts upward, or in an image read back with newImage, whose rows count downward. A texture is
 * filled between begin or beginWithClear and end; `fill` wraps that sequence for a list of nodes.
 * Several tests fill a texture from inside a DrawingNode, in the middle of the screen's own visit,
 * to check that the two drawings do not disturb each other.
 */
#include "engine/sprite/RenderTexture.h"

#include "engine/texture/Image.h"
#include "tests/engine/PictureTest.h"

namespace engine {

namespace {

class RenderTextureTest : public PictureTest {
protected:
    /// Draws the nodes into the texture.
    static void fill(RenderTexture* target, std::initializer_list<Node*> nodes) {
        // Clears to transparent, so pixels that no node covers read back as zero in all channels.
        target->beginWithClear({0, 0, 0, 0});
        for (Node* node : nodes)
            node->visit(renderer(), Mat4::identity, 0);
        target->end();
    }

    /// Returns the pixel at (x, y), counted from the upper left corner.
    static Color4B imagePixel(const Image* image, int x, int y) {
        // Rows are tightly packed with four bytes to a pixel: in an image 4 pixels wide, (3, 1)
        // starts at byte (1 * 4 + 3) * 4 = 28.
        const uint8_t* const p = image->getData() + (size_t(y) * size_t(image->getWidth()) + size_t(x)) * 4;
        return {p[0], p[1], p[2], p[3]};
    }
};

}  // namespace

TEST_F(RenderTextureTest, ShowsItsContentUprightAndCentred) {
    openPicture(40, 40);
    RenderTexture* const target = RenderTexture::create(20, 20);
    // Red below, green above.
    fill(target, {makeSquare(0, 0, 10, red), makeSquare(0, 10, 10, green)});
    target->setPosition(20, 20);
    draw(target);

    // The centred texture covers the points 10 to 30 each way, and the squares only its left half,
    // so (28, 28) stays black.
    EXPECT_EQ(color(11, 11), red);
    EXPECT_EQ(color(11, 28), green);
    EXPECT_EQ(color(28, 28), black);
    EXPECT_EQ(color(9, 9), black);
}

TEST_F(RenderTextureTest, FirstRowOfTheTextureIsTheLowest) {
    openPicture(10, 20);
    const RefPtr<RenderTexture> target = RenderTexture::create(10, 20);
    fill(target.get(), {makeSquare(0, 0, 10, red), makeSquare(0, 10, 10, green)});
    // A plain sprite shows the texture's first row at the top.
    Sprite* const sprite = Sprite::createWithTexture(target->getTexture());
    sprite->setAnchorPoint({0, 0});
    draw(sprite);
    EXPECT_EQ(color(5, 15), red);
    EXPECT_EQ(color(5, 5), green);
}

TEST_F(RenderTextureTest, ReadsBackPremultipliedWithTheTopRowFirst) {
    openPicture(4, 4);
    RenderTexture* const target = RenderTexture::create(4, 2);
    Sprite* const upper = makeSquare(0, 1, 1, {200, 100, 0});
    upper->setOpacity(128);
    fill(target, {upper, makeSquare(3, 0, 1, red)});

    const Image* const image = target->newImage();
    ASSERT_EQ(image->getWidth(), 4);
    ASSERT_EQ(image->getHeight(), 2);
    EXPECT_TRUE(image->hasPremultipliedAlpha());
    // 200 * 128 / 255 gives 100, and 100 * 128 / 255 gives 50. The square lies at y = 1, the upper
    // of two rows, which is row 0 of the image.
    EXPECT_EQ(imagePixel(image, 0, 0), (Color4B{100, 50, 0, 128}));
    EXPECT_EQ(imagePixel(image, 3, 1), (Color4B{255, 0, 0, 255}));
    EXPECT_EQ(imagePixel(image, 3, 0), (Color4B{0, 0, 0, 0}));
}

TEST_F(RenderTextureTest, DrawsWhatLiesOutsideTheScreen) {
    openPicture(4, 4);
    RenderTexture* const target = RenderTexture::create(100, 10);
    // The square starts at x = 90, far outside the 4 x 4 screen, so a visibility test against the
    // screen would drop it. That test has to be on again afterwards.
    fill(target, {makeSquare(90, 0, 10, red)});
    EXPECT_EQ(imagePixel(target->newImage(), 95, 5), (Color4B{255, 0, 0, 255}));
    EXPECT_TRUE(renderer()->isVisibilityTestEnabled());
}

TEST_F(RenderTextureTest, NestsAndServesTwiceInOneFrame) {
    openPicture(20, 10);
    const RefPtr<RenderTexture> inner = RenderTexture::create(10, 10);
    const RefPtr<RenderTexture> outer = RenderTexture::create(20, 10);
    const RefPtr<Node> left = makeSquare(0, 0, 10, red);
    const RefPtr<Node> right = makeSquare(10, 0, 10, green);
    const RefPtr<Node> spot = makeSquare(4, 4, 2, blue);

    outer->beginWithClear({0, 0, 0, 1});
    left->visit(renderer(), Mat4::identity, 0);
    inner->beginWithClear({1, 1, 1, 1});
    spot->visit(renderer(), Mat4::identity, 0);
    inner->end();
    // Ending the inner texture must lead back to the outer one, which then takes the green square.
    right->visit(renderer(), Mat4::identity, 0);
    outer->end();
    // Draw again, on top of the existing content.
    outer->begin();
    // `spot` was already drawn into `inner` in this frame; both textures must show it.
    spot->visit(renderer(), Mat4::identity, 0);
    outer->end();

    const Image* const outerImage = outer->newImage();
    EXPECT_EQ(imagePixel(outerImage, 1, 1), (Color4B{255, 0, 0, 255}));
    EXPECT_EQ(imagePixel(outerImage, 11, 1), (Color4B{0, 255, 0, 255}));
    EXPECT_EQ(imagePixel(outerImage, 5, 5), (Color4B{0, 0, 255, 255}));
    const Image* const innerImage = inner->newImage();
    EXPECT_EQ(imagePixel(innerImage, 1, 1), (Color4B{255, 255, 255, 255}));
    EXPECT_EQ(imagePixel(innerImage, 5, 5), (Color4B{0, 0, 255, 255}));
}

TEST_F(RenderTextureTest, TakesANodeThatTheSceneShowsAfterwards) {
    openPicture(20, 10);
    const RefPtr<RenderTexture> target = RenderTexture::create(20, 10);
    const RefPtr<Node> sprite = makeSquare(0, 0, 10, red);
    const RefPtr<Node> photographer = adopt(new DrawingNode([&](Renderer*, const Mat4&) {
        target->beginWithClear({0, 0, 0, 0});
        // Moves the sprite 10 points to the right for the texture alone; the visit by `root` that
        // follows must place it afresh at 0.
        sprite->visit(renderer(), Mat4::translation(10, 0, 0), 0);
        target->end();
    }));
    const RefPtr<Node> root = Node::create();
    root->addChild(photographer.get());
    root->addChild(sprite.get());
    draw(root.get());
    EXPECT_EQ(color(5, 5), red);
    EXPECT_EQ(color(15, 5), black);
    EXPECT_EQ(imagePixel(target->newImage(), 15, 5), (Color4B{255, 0, 0, 255}));
    EXPECT_EQ(imagePixel(target->newImage(), 5, 5), (Color4B{0, 0, 0, 0}));
}

TEST_F(RenderTextureTest, FilledInTheMiddleOfAVisitItLeavesTheScreenAlone) {
    openPicture(40, 20);
    const RefPtr<RenderTexture> target = RenderTexture::create(10, 10);
    const RefPtr<Node> content = makeSquare(0, 0, 5, blue);
    const RefPtr<Sprite> shown = Sprite::createWithTexture(target->getTexture());
    shown->setPosition(35, 5);
    const RefPtr<Node> filler = adopt(new DrawingNode([&](Renderer* renderer, const Mat4& transform) {
        // The screen's scissor rectangle does not clip the texture, and is restored afterwards.
        gl::Enable(GL_SCISSOR_TEST);
        gl::Scissor(30, 0, 10, 20);
        // Left in force, the scissor rectangle, which starts at x = 30, would cut away the whole
        // texture of 10 pixels.
        fill(target.get(), {content.get()});
        EXPECT_TRUE(gl::IsEnabled(GL_SCISSOR_TEST));
        shown->visit(renderer, transform, 0);
        // Draws the queue now, while the scissor test is still on, because the next line turns it
        // off.
        renderer->render();
        gl::Disable(GL_SCISSOR_TEST);
    }));
    const RefPtr<Node> root = Node::create();
    root->addChild(filler.get());
    root->addChild(makeSquare(10, 10, 10, green));
    draw(root.get());

    // The sprite covers x from 30 to 40 and y from 0 to 10, with the blue quarter at its upper
    // left.
    EXPECT_EQ(color(15, 15), green);
    EXPECT_EQ(color(31, 8), blue);  // a plain sprite shows the texture upside down
    EXPECT_EQ(color(38, 2), black);
}

TEST_F(RenderTextureTest, ScissorRectanglesAreInItsPixels) {
    openPicture(20, 20);
    View* const view = Director::getInstance()->getView();
    // Makes a point two pixels wide on the screen of 20 pixels, while in the texture a point stays
    // one pixel.
    view->setDesignResolutionSize(10, 10, ResolutionPolicy::None);
    const RefPtr<RenderTexture> target = RenderTexture::create(10, 10);
    // Lives outside the node's callback because the renderer takes its address and runs `func`
    // later.
    CustomCommand cut;
    cut.func = [&] {
        gl::Enable(GL_SCISSOR_TEST);
        view->setScissorInPoints({5, 0, 5, 10});
    };
    const RefPtr<Node> cutter = adopt(new DrawingNode([&](Renderer* renderer, const Mat4& transform) {
        cut.init(0, transform);
        renderer->addCommand(&cut);
    }));
    fill(target.get(), {cutter.get(), makeSquare(0, 0, 10, red)});
    EXPECT_FALSE(view->isScissorEnabled());
    EXPECT_EQ(imagePixel(target->newImage(), 4, 5), (Color4B{0, 0, 0, 0}));
    EXPECT_EQ(imagePixel(target->newImage(), 5, 5), (Color4B{255, 0, 0, 255}));

    view->setScissorInPoints({5, 0, 5, 10});
    GLint box[4] = {};
    gl::GetIntegerv(GL_SCISSOR_BOX, box);
    // On the screen, x = 5 points is pixel 10 again.
    EXPECT_EQ(box[0], 10);
}

TEST_F(RenderTextureTest, CanBeAWindowOntoTheScreensOwnPicture) {
    openPicture(40, 40);
    const RefPtr<RenderTexture> target = RenderTexture::create(10, 10);
    target->setKeepMatrix(true);
    // The screen at twice its size, of which the texture takes the points from (20, 30) to (25, 35).
    target->setVirtualViewport({20, 30}, {0, 0, 40, 40}, {0, 0, 80, 80});
    const RefPtr<Node> square = makeSquare(22, 30, 2, red);
    draw(adopt(new DrawingNode([&](Renderer*, const Mat4&) { fill(target.get(), {square.get()}); })).get());
    const Image* const image = target->newImage();
    // At two pixels to a point, the square from (22, 30) to (24, 32) covers the columns 4 to 7 of
    // the texture and its lowest four rows, which are 6 to 9 in the image.
    EXPECT_EQ(imagePixel(image, 3, 9).a, 0);
    EXPECT_EQ(imagePixel(image, 4, 9).a, 255);
    EXPECT_EQ(imagePixel(image, 7, 6).a, 255);
    EXPECT_EQ(imagePixel(image, 7, 5).a, 0);
}

TEST_F(RenderTextureTest, IsEmptyButUsableAfterALostContext) {
    openPicture(10, 10);
    const RefPtr<RenderTexture> target = RenderTexture::create(10, 10, true);
    const RefPtr<Node> content = makeSquare(0, 0, 10, red);
    fill(target.get(), {content.get()});
    // Opening the picture again replaces the context; the texture object stays usable, but its
    // pixels are gone.
    openPicture(10, 10);
    EXPECT_EQ(imagePixel(target->newImage(), 5, 5), (Color4B{0, 0, 0, 0}));
    fill(target.get(), {content.get()});
    EXPECT_EQ(imagePixel(target->newImage(), 5, 5), (Color4B{255, 0, 0, 255}));
}

TEST_F(RenderTextureTest, HasNoEmptySize) {
    // Zero and negative sizes give null instead of an object.
    EXPECT_EQ(RenderTexture::create(0, 10), nullptr);
    EXPECT_EQ(RenderTexture::create(10, -1), nullptr);
}

}  // namespace engine
