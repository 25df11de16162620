/*
 * Builds shader programs from source and checks them by the pixels they draw, the uniforms they
 * expose and the log lines they leave on failure. A GLProgram is the compiled code, and a
 * GLProgramState adds a set of uniform values to it, so several states can use one program.
 * Programs are found by key in GLProgramCache. The drawing tests render into a picture of 20 by 10
 * pixels and read single colors back.
 */
#include "engine/render/GLProgram.h"

#include <gmock/gmock.h>

#include "engine/render/GLProgramState.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/LogCapture.h"

namespace engine {

namespace {

// Multiplies picture, mask, tint and strength, so each uniform has a visible share in the color
// and one that is not set correctly shows up in the result.
constexpr std::string_view tintFragment = R"(
precision mediump float;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform sampler2D u_mask;
uniform vec4 u_tint;
uniform float u_strength;
void main() {
    gl_FragColor = texture2D(u_texture, v_texCoord) * texture2D(u_mask, v_texCoord) * u_tint * u_strength;
}
)";

class GLProgramTest : public PictureTest {
protected:
    void SetUp() override { openPicture(20, 10); }

    RefPtr<Node> root_ = Node::create();
};

}  // namespace

TEST_F(GLProgramTest, SpritesDrawWithAStateOfTheirOwn) {
    GLProgram* const program = GLProgram::createWithFragment(tintFragment);
    ASSERT_NE(program, nullptr);
    const RefPtr<Texture> mask = adopt(new Texture());
    constexpr uint8_t half[4] = {128, 128, 128, 255};
    mask->initWithData(half, 1, 1, {1, 1});

    float x = 0;
    // Both states use the same program. If values were kept in the program, the second tint would
    // color both squares.
    for (const Vec4 tint : {Vec4{1, 0, 0, 1}, Vec4{0, 0.5f, 0, 1}}) {
        GLProgramState* const state = GLProgramState::create(program);
        EXPECT_TRUE(state->isPlain());
        state->setUniformVec4("u_tint", tint);
        state->setUniformFloat("u_strength", 1);
        state->setUniformTexture("u_mask", mask.get());
        // The shader has no such uniform. Setting it must neither fail nor disturb the other
        // values.
        state->setUniformFloat("u_unknown", 3);
        Sprite* const sprite = makeSquare(x, 0, 10, white);
        sprite->setGLProgramState(state);
        root_->addChild(sprite);
        x += 10;
    }
    draw(root_.get());
    // White times the mask's 128 times a tint of 1 gives 128, and with a tint of 0.5 it gives 64.
    // The points are the centers of the two squares.
    EXPECT_EQ(color(5, 5), (Color3B{128, 0, 0}));
    EXPECT_EQ(color(15, 5), (Color3B{0, 64, 0}));
}

TEST_F(GLProgramTest, FailsWithALogLineThatTellsWhy) {
    LogCapture log;
    // The undeclared name makes compilation fail, and the log must carry the compiler's message,
    // which quotes it.
    EXPECT_EQ(GLProgram::createWithFragment("void main() { gl_FragColor = missingName; }"), nullptr);
    EXPECT_THAT(log.take(), testing::HasSubstr("missingName"));
    EXPECT_EQ(GLProgram::createWithFilenames("no.vert", "no.frag"), nullptr);
    EXPECT_THAT(log.take(), testing::HasSubstr("no.vert"));
}

TEST_F(GLProgramTest, DefinesReachTheShaders) {
    const char* const vertex = "attribute vec4 a_position; void main() { gl_Position = a_position * SCALE; }";
    const char* const fragment = R"(
        precision mediump float;
        #ifdef GLOWS
        uniform float u_glow;
        #else
        const float u_glow = 1.0;
        #endif
        void main() { gl_FragColor = vec4(u_glow); })";
    // Semicolons separate the definitions, and a blank separates a name from its value. GLOWS has
    // no value and only selects the branch with the uniform. SCALE is needed in both programs, as
    // the vertex shader does not compile without it.
    GLProgram* const glowing = GLProgram::createWithByteArrays(vertex, fragment, "GLOWS;SCALE 2.0");
    GLProgram* const plain = GLProgram::createWithByteArrays(vertex, fragment, "SCALE 1.0");
    ASSERT_TRUE(glowing && plain);
    EXPECT_TRUE(glowing->hasUniform("u_glow"));
    EXPECT_FALSE(plain->hasUniform("u_glow"));
}

TEST_F(GLProgramTest, CacheReplacesAndUsersOfAProgramShareItsState) {
    GLProgramCache* const cache = GLProgramCache::getInstance();
    GLProgram* const first = GLProgram::createWithFragment(tintFragment);
    GLProgram* const second = GLProgram::createWithFragment(tintFragment);
    cache->addGLProgram(first, "tint");
    // The same key again replaces the first program, so later lookups find the second.
    cache->addGLProgram(second, "tint");
    EXPECT_EQ(cache->getGLProgram("tint"), second);
    EXPECT_EQ(cache->getGLProgram("no such key"), nullptr);
    for (const char* key : {GLProgram::positionTextureColorNoMVP, GLProgram::positionTextureColor,
                            GLProgram::positionTexture, GLProgram::positionColor})
        EXPECT_NE(cache->getGLProgram(key), nullptr) << key;

    GLProgramState* const shared = GLProgramState::getOrCreateWithGLProgramName("tint");
    // Asking by name or by program gives the same state, so a value set on it affects all its
    // users. Only create makes a separate one.
    EXPECT_EQ(GLProgramState::getOrCreateWithGLProgram(second), shared);
    EXPECT_NE(GLProgramState::create(second), shared);
}

TEST_F(GLProgramTest, BuiltInValuesFollowTheTransform) {
    const char* const vertex = R"(
        attribute vec4 a_position;
        uniform mat4 u_place;
        void main() { gl_Position = u_place * a_position; })";
    const char* const fragment = "void main() { gl_FragColor = vec4(1.0); }";
    const RefPtr<GLProgramState> state =
        GLProgramState::create(GLProgram::createWithByteArrays(vertex, fragment));
    // Ties the uniform to a built-in value, which apply fills in from the transform it is given.
    state->setParameterAutoBinding("u_place", "WORLD_VIEW_PROJECTION_MATRIX");

    // The renderer receives a pointer and runs func later, during the draw, so the command has to
    // live until draw returns.
    CustomCommand command;
    const RefPtr<Node> node = adopt(new DrawingNode([&](Renderer* renderer, const Mat4& transform) {
        command.init(0, transform);
        command.func = [&] {
            constexpr float corners[] = {0, 0, 5, 0, 0, 5, 5, 5};
            state->apply(command.transform);
            gl::EnableVertexAttribArray(GLProgram::attributePosition);
            // The pointer refers to the array itself, which must still exist when DrawArrays reads
            // it.
            gl::VertexAttribPointer(GLProgram::attributePosition, 2, GL_FLOAT, GL_FALSE, 0, corners);
            gl::DrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        };
        renderer->addCommand(&command);
    }));
    node->setPosition(10, 5);
    draw(node.get());
    // The square of 5 by 5 moves to (10, 5) and covers the columns 10 to 14 and the rows 5 to 9.
    // The white points are its first and last pixels, and the black ones lie just outside on the
    // left and right.
    EXPECT_EQ(color(10, 5), white);
    EXPECT_EQ(color(14, 9), white);
    EXPECT_EQ(color(9, 5), black);
    EXPECT_EQ(color(15, 5), black);
}

}  // namespace engine
