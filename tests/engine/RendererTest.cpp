/*
 * Builds small scenes, draws them and checks pixels along with the renderer's counts of batches
 * and vertices. Nodes queue commands as they are visited, and the queue is drawn afterwards, or
 * earlier where a callback calls render. Tests that need a hand-made command add it with
 * addDrawing, whose callback runs during the visit. The commands and the arrays they point to are
 * therefore locals of the test, which outlive the callback.
 */
#include "engine/render/Renderer.h"

#include <vector>

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/render/GLProgram.h"
#include "engine/render/RenderCommand.h"
#include "tests/engine/PictureTest.h"

namespace engine {

namespace {

class RendererTest : public PictureTest {
protected:
    // The node keeps the callback, so what it captures by reference has to live for as long as
    // `root_` is drawn.
    void addDrawing(std::function<void(Renderer*, const Mat4&)> draw) {
        root_->addChild(adopt(new DrawingNode(std::move(draw))).get());
    }

    RefPtr<Node> root_ = Node::create();
};

Vertex vertexAt(float x, float y, Color3B color) {
    Vertex vertex;
    vertex.x = x;
    vertex.y = y;
    vertex.color = toColor4B(color);
    return vertex;
}

Quad quadAt(float x, float y, float size, Color3B color) {
    // The corners go upper left, lower left, upper right, lower right.
    return {vertexAt(x, y + size, color), vertexAt(x, y, color), vertexAt(x + size, y + size, color),
            vertexAt(x + size, y, color)};
}

}  // namespace

TEST_F(RendererTest, DrawsNeighboursOfOneTextureInOneCall) {
    openPicture(40, 20);
    root_->addChild(makeSquare(0, 0, 10, red));
    root_->addChild(makeSquare(10, 0, 10, green));
    root_->addChild(makeSquare(30, 10, 10, blue));
    draw(root_.get());

    EXPECT_EQ(color(0, 0), red);
    EXPECT_EQ(color(9, 9), red);
    EXPECT_EQ(color(10, 0), green);
    EXPECT_EQ(color(30, 10), blue);
    EXPECT_EQ(color(29, 10), black);
    EXPECT_EQ(color(30, 9), black);
    EXPECT_EQ(renderer()->getDrawnBatches(), 1u);
    // Three squares of four vertices each; the gap before the third does not end the batch.
    EXPECT_EQ(renderer()->getDrawnVertices(), 12u);
}

TEST_F(RendererTest, GlobalOrderWinsOverTheTree) {
    openPicture(10, 10);
    Sprite* const first = makeSquare(0, 0, 10, red);
    first->setGlobalZOrder(1);
    // Added first, and so the lower one by tree order, but its global order of 1 draws it last.
    root_->addChild(first);
    root_->addChild(makeSquare(0, 0, 10, green));
    draw(root_.get());
    EXPECT_EQ(color(5, 5), red);
}

TEST_F(RendererTest, BlendsAsTheSpriteSays) {
    openPicture(30, 10);
    root_->addChild(makeSquare(0, 0, 30, {100, 100, 100}));
    struct Case {
        BlendFunc blend;
        Color3B expected;
    };
    // The sprite's colour arrives multiplied by its opacity, 200 * 128 / 255 = 100. Disabled
    // blending writes that 100 as it is; additive blending multiplies by the alpha once more,
    // which puts 50 on top of the gray 100.
    const Case cases[] = {
        {BlendFunc::premultiplied, {150, 50, 50}},  // half of 200 added to half of 100
        {BlendFunc::additive, {150, 100, 100}},     // a quarter of 200 added to all
        {BlendFunc::disabled, {100, 0, 0}},
    };
    float x = 0;
    for (const Case& c : cases) {
        Sprite* const sprite = makeSquare(x, 0, 10, {200, 0, 0});
        sprite->setOpacity(128);
        sprite->setBlendFunc(c.blend);
        root_->addChild(sprite);
        x += 10;
    }
    draw(root_.get());

    // Four sprites make three batches: the gray square and the first red one blend alike and share
    // one.
    EXPECT_EQ(renderer()->getDrawnBatches(), 3u);
    for (int i = 0; i < 3; ++i) {
        const Color3B drawn = color(i * 10 + 5, 5);
        EXPECT_NEAR(drawn.r, cases[i].expected.r, 1) << i;
        EXPECT_NEAR(drawn.g, cases[i].expected.g, 1) << i;
    }
}

TEST_F(RendererTest, DrawsMeshesAndQuadsTogether) {
    openPicture(30, 10);
    // No index names the fifth vertex, but the quad that follows has to count it: its own vertices
    // start at 4 + 5 = 9, and a start at 8 would pull in this point at (15, 5).
    const Vertex corners[] = {vertexAt(10, 0, green), vertexAt(20, 0, green), vertexAt(20, 10, green),
                              vertexAt(10, 10, green), vertexAt(15, 5, blue)};
    const uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    TrianglesCommand mesh;

    Sprite* const left = makeSquare(0, 0, 10, red);
    root_->addChild(left);
    addDrawing([&](Renderer* renderer, const Mat4& transform) {
        mesh.init(0, left->getTexture(), nullptr, left->getBlendFunc(), {corners, indices, 5, 6}, transform);
        renderer->addCommand(&mesh);
    });
    root_->addChild(makeSquare(20, 0, 10, blue));
    draw(root_.get());

    EXPECT_EQ(renderer()->getDrawnBatches(), 1u);
    EXPECT_EQ(color(5, 5), red);
    EXPECT_EQ(color(11, 8), green);
    EXPECT_EQ(color(18, 1), green);
    EXPECT_EQ(color(20, 9), blue);
    EXPECT_EQ(color(29, 0), blue);
}

TEST_F(RendererTest, SplitsWhatOneBatchCannotHold) {
    openPicture(200, 100);
    // 20,000 quads of one pixel, more than the 16,384 that one batch can index.
    std::vector<Quad> quads;
    // Quad i lies in column i % 200 and row i / 200, so the quads tile the picture exactly, and
    // the last one is at (199, 99).
    for (int i = 0; i < 20'000; ++i)
        quads.push_back(quadAt(float(i % 200), float(i / 200), 1, i == 19'999 ? red : green));
    QuadCommand command;
    const RefPtr<Sprite> any = makeSquare(0, 0, 1, white);
    addDrawing([&](Renderer* renderer, const Mat4& transform) {
        command.init(0, any->getTexture(), nullptr, any->getBlendFunc(), quads.data(), quads.size(),
                     transform);
        renderer->addCommand(&command);
    });
    draw(root_.get());

    // The first batch takes 16,384 quads, whose 65,536 vertices use up the 16-bit indices, and the
    // second takes the other 3,616.
    EXPECT_EQ(renderer()->getDrawnBatches(), 2u);
    EXPECT_EQ(renderer()->getDrawnVertices(), 80'000u);
    EXPECT_EQ(color(199, 99), red);
    for (const int i : {0, 16'383, 16'384, 19'998})
        EXPECT_EQ(color(i % 200, i / 200), green) << i;
}

TEST_F(RendererTest, CustomCommandsFindNoBuffersAndMayLeaveAnyState) {
    openPicture(20, 10);
    // Starts at -1, which is no buffer name, so the checks for 0 fail if the command never ran.
    GLint arrayBuffer = -1;
    GLint indexBuffer = -1;
    CustomCommand command;
    command.func = [&] {
        gl::GetIntegerv(GL_ARRAY_BUFFER_BINDING, &arrayBuffer);
        gl::GetIntegerv(GL_ELEMENT_ARRAY_BUFFER_BINDING, &indexBuffer);
        // State left like this would spoil the squares that follow unless the renderer sets its
        // own again: culling both faces, for one, drops all triangles.
        gl::Disable(GL_BLEND);
        gl::Enable(GL_CULL_FACE);
        gl::CullFace(GL_FRONT_AND_BACK);
        gl::Enable(GL_DEPTH_TEST);
        gl::DepthFunc(GL_NEVER);
        gl::UseProgram(0);
        gl::ActiveTexture(GL_TEXTURE3);
        gl::DisableVertexAttribArray(GLProgram::attributePosition);
        GLuint leftBound = 0;
        gl::GenBuffers(1, &leftBound);
        gl::BindBuffer(GL_ARRAY_BUFFER, leftBound);
        gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, leftBound);
    };

    root_->addChild(makeSquare(0, 0, 10, red));
    addDrawing([&](Renderer* renderer, const Mat4& transform) {
        command.init(0, transform);
        renderer->addCommand(&command);
    });
    Sprite* const clear = makeSquare(0, 0, 10, green);
    // Fully transparent over the red square: with blending still off, it would replace the red.
    clear->setOpacity(0);
    root_->addChild(clear);
    root_->addChild(makeSquare(10, 0, 10, blue));
    draw(root_.get());

    EXPECT_EQ(arrayBuffer, 0);
    EXPECT_EQ(indexBuffer, 0);
    EXPECT_EQ(color(5, 5), red);
    EXPECT_EQ(color(15, 5), blue);
}

TEST_F(RendererTest, GroupKeepsItsPlaceWhenTheQueueIsDrawnInItsMiddle) {
    openPicture(20, 10);
    GroupCommand group;
    const RefPtr<Sprite> before = makeSquare(0, 0, 10, red);
    const RefPtr<Sprite> after = makeSquare(10, 0, 10, red);
    // Inside a group only the group's own order counts.
    before->setGlobalZOrder(5);
    after->setGlobalZOrder(5);
    addDrawing([&](Renderer* renderer, const Mat4& transform) {
        // The group itself has order 0, so its content stays below `top` although both squares in
        // it have order 5.
        group.init(0);
        renderer->addCommand(&group);
        renderer->pushGroup(&group);
        before->visit(renderer, transform, 0);
        // Draws what is queued so far with the group still open; `after` must still land in that
        // group, below `top`.
        renderer->render();
        after->visit(renderer, transform, 0);
        renderer->popGroup();
    });
    Sprite* const top = makeSquare(0, 0, 20, green);
    top->setContentSize({20, 5});
    root_->addChild(top);
    draw(root_.get());

    EXPECT_EQ(color(5, 8), red);
    EXPECT_EQ(color(15, 8), red);
    EXPECT_EQ(color(5, 2), green);
    EXPECT_EQ(color(15, 2), green);
}

TEST_F(RendererTest, SkipsWhatTheScreenDoesNotShow) {
    openPicture(10, 10);
    Sprite* const sprite = makeSquare(-11, 0, 10, red);
    root_->addChild(sprite);
    draw(root_.get());
    EXPECT_EQ(renderer()->getDrawnBatches(), 0u);

    renderer()->setVisibilityTestEnabled(false);
    drawFrames();
    renderer()->setVisibilityTestEnabled(true);
    EXPECT_EQ(renderer()->getDrawnBatches(), 1u);

    // Once the sprite is rotated, one of its corners reaches into the view.
    sprite->setAnchorPoint({0.5f, 0.5f});
    sprite->setPosition(-6, 5);
    // The centre is where it was before, but half the diagonal is 7.07, so the corner reaches x =
    // 1.07 at y = 5.
    sprite->setRotation(45);
    drawFrames();
    EXPECT_EQ(color(0, 4), red);
}

TEST_F(RendererTest, EverythingIsValidAgainAfterALostContext) {
    openPicture(10, 10);
    root_->addChild(makeSquare(0, 0, 10, red));
    draw(root_.get());
    ASSERT_EQ(color(5, 5), red);

    // Listeners can already use programs and textures during the event.
    int programAtEvent = 0;
    Trackable owner;
    Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        "event_renderer_recreated", &owner, [&](EventCustom*) {
            GLProgramCache::getInstance()->getGLProgram(GLProgram::positionTextureColorNoMVP)->use();
            gl::GetIntegerv(GL_CURRENT_PROGRAM, &programAtEvent);
        });
    openPicture(10, 10);
    // The listener ran, and the program it asked for is current: 0 would mean none.
    EXPECT_NE(programAtEvent, 0);
    EXPECT_EQ(gl::GetError(), GLenum(GL_NO_ERROR));

    drawFrames();
    EXPECT_EQ(color(5, 5), red);
}

}  // namespace engine
