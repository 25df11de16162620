/*
 * Checks by single pixels that stencil clipping shows content only inside a shape, or only outside
 * it when inverted, that clips nest, and that an enclosing clip does not reach into a render
 * texture filled in the middle of it. A helper node queues three callbacks around the drawing of
 * its shape and its children, so the stencil state changes when the renderer runs the queue, not
 * while the tree is visited.
 */
#include "engine/render/RenderCommand.h"
#include "engine/render/StencilState.h"
#include "engine/sprite/RenderTexture.h"
#include "tests/engine/PictureTest.h"

namespace engine {

namespace {

/// Shows its children only where `shape` is.
class Clipped : public Node {
public:
    explicit Clipped(Node* shape) : shape_(shape) {}

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) override {
        // The commands are members passed by address and their functions capture this, so the node
        // has to stay alive until the renderer has run them.
        before_.func = [this] { stencil.onBeforeVisit(); };
        between_.func = [this] { stencil.onAfterDrawStencil(); };
        after_.func = [this] { stencil.onAfterVisit(); };
        renderer->addCommand(&before_);
        // The shape is not a child: it gets the parent's transform, so this node's own position
        // does not move it, and Node::visit does not draw it a second time as content.
        shape_->visit(renderer, parentTransform, flags);
        renderer->addCommand(&between_);
        Node::visit(renderer, parentTransform, flags);
        renderer->addCommand(&after_);
    }

    StencilState stencil;

private:
    RefPtr<Node> shape_;
    CustomCommand before_;
    CustomCommand between_;
    CustomCommand after_;
};

class StencilTest : public PictureTest {
protected:
    RefPtr<Clipped> makeClipped(Node* shape, Node* content) {
        RefPtr<Clipped> clipped = adopt(new Clipped(shape));
        clipped->addChild(content);
        return clipped;
    }
};

}  // namespace

TEST_F(StencilTest, ShowsTheContentInsideOrOutsideTheShape) {
    openPicture(30, 10);
    const RefPtr<Clipped> clipped = makeClipped(makeSquare(10, 0, 10, blue), makeSquare(0, 0, 30, red));
    draw(clipped.get());
    // The shape covers x from 10 to 20. Pixel 15 shows the red content and not the blue of the
    // shape, which only marks the stencil.
    EXPECT_EQ(color(5, 5), black);
    EXPECT_EQ(color(15, 5), red);
    EXPECT_EQ(color(25, 5), black);

    clipped->stencil.setInverted(true);
    drawFrames();
    EXPECT_EQ(color(5, 5), red);
    EXPECT_EQ(color(15, 5), black);
    EXPECT_EQ(color(25, 5), red);
}

TEST_F(StencilTest, NestsAndThenLetsGo) {
    openPicture(40, 10);
    // Red shows in the outer shape (10 to 30) minus the inner one (20 to 40). The outer node's later children
    // are clipped by the outer shape only.
    const RefPtr<Clipped> inner = makeClipped(makeSquare(20, 0, 20, white), makeSquare(0, 0, 40, red));
    inner->stencil.setInverted(true);
    const RefPtr<Clipped> outer = makeClipped(makeSquare(10, 0, 20, white), inner.get());
    outer->addChild(makeSquare(25, 0, 40, blue));
    const RefPtr<Node> root = Node::create();
    root->addChild(outer.get());
    root->addChild(makeSquare(0, 0, 5, green));
    draw(root.get());

    // Green lies outside the outer shape and still shows, so clipping has ended by then. At 27
    // both shapes overlap: the red is cut out, but the later blue child shows. Blue would reach
    // beyond 35, where the outer shape has already ended at 30.
    EXPECT_EQ(color(2, 2), green);
    EXPECT_EQ(color(7, 5), black);
    EXPECT_EQ(color(15, 5), red);
    EXPECT_EQ(color(22, 5), black);
    EXPECT_EQ(color(27, 5), blue);
    EXPECT_EQ(color(35, 5), black);
}

TEST_F(StencilTest, DoesNotReachIntoARenderTexture) {
    openPicture(20, 10);
    const RefPtr<RenderTexture> target = RenderTexture::create(20, 10, true);
    const RefPtr<Node> content = makeSquare(0, 0, 20, red);
    target->setPosition(10, 5);
    const RefPtr<Clipped> clippedInside = makeClipped(makeSquare(5, 0, 10, white), content.get());
    const RefPtr<Node> filler = adopt(new DrawingNode([&](Renderer* renderer, const Mat4&) {
        target->beginWithClear({0, 0, 0, 0});
        clippedInside->visit(renderer, Mat4::identity, 0);
        target->end();
        // Runs what is queued so far, so the texture is filled before the enclosing node has
        // queued its last callback.
        renderer->render();
    }));
    const RefPtr<Clipped> clipped = makeClipped(makeSquare(10, 0, 10, white), filler.get());
    clipped->addChild(makeSquare(0, 0, 20, blue));
    const RefPtr<Node> root = Node::create();
    root->addChild(clipped.get());
    draw(root.get());
    // The enclosing stencil still applies after rendering to the texture.
    EXPECT_EQ(color(5, 5), black);
    EXPECT_EQ(color(15, 5), blue);

    root->removeChild(clipped.get());
    root->addChild(target.get());
    drawFrames();
    // The enclosing shape spans 10 to 20. Red at 7 as well as at 12 shows that only the inner
    // shape, 5 to 15, has clipped the texture.
    EXPECT_EQ(color(2, 5), black);
    EXPECT_EQ(color(7, 5), red);
    EXPECT_EQ(color(12, 5), red);
    EXPECT_EQ(color(17, 5), black);
}

}  // namespace engine
