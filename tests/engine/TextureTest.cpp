/*
 * Draws textures into small pictures and reads single points back, to show that textures survive
 * the loss of their graphics context. openPicture begins a new context, which leaves textures from
 * files lost until a frame or LostTextures::restore decodes their files again, while a texture
 * made from bytes returns from the bytes it was given. The files painted for LostTextureTest have
 * one colour each, so one point tells whether the texture is there. Points count from the lower
 * left corner.
 */
#include "engine/texture/Texture.h"

#include "engine/app/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/render/GLProgram.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Gl.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/LostTextures.h"
#include "engine/texture/TextureCache.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/RefusedThreads.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class TextureTest : public PictureTest {
protected:
    // The sides of 10 and 6 are no powers of two, which plain OpenGL ES 2.0 does not repeat by
    // itself. Within the file (2, 4) is red, (7, 4) is green and (2, 1) is blue.
    TextureTest() { folder.paint("quarters.png", 10, 6, quarters(10, 6)); }
    TestAssets folder;
};

TEST_F(TextureTest, RepeatsAtAnySize) {
    openPicture(30, 12);
    Sprite* sprite = Sprite::create("quarters.png");
    sprite->setAnchorPoint({0, 0});
    sprite->getTexture()->setTexParameters({0x2600, 0x2600, 0x2901, 0x2901});
    // The rectangle is larger than the file, so the picture shows 3 x 2 copies of it. The point
    // (22, 10) lies in the upper right copy at (22 - 20, 10 - 6) = (2, 4), which is red.
    sprite->setTextureRect({0, 0, 30, 12});
    draw(sprite);
    for (int upload = 0; upload < 2; ++upload) {
        for (const int x : {2, 12, 22}) {
            EXPECT_EQ(color(x, 10), red);
            EXPECT_EQ(color(x + 5, 4), green);
            EXPECT_EQ(color(x, 1), blue);
        }
        // The second round shows that the content and the repeat setting both survive this.
        sprite->getTexture()->recreate();
        drawFrames();
    }
}

TEST_F(TextureTest, PicturesOutliveTheContext) {
    const uint8_t before[] = {0, 0, 0, 255}, after[] = {0, 255, 0, 255};
    // Made before the test opens a picture, so the texture has to keep its bytes for the contexts
    // that follow.
    const RefPtr<Texture> made = adopt(new Texture());
    ASSERT_TRUE(made->initWithData(before, 1, 1, {20, 20}));
    // The new row must reach the kept bytes too. If only the first ones were uploaded again, the
    // point would be black instead of green.
    made->updateRows(0, 1, after);
    const RefPtr<Sprite> fromFile = Sprite::create("quarters.png");
    const RefPtr<Sprite> fromBytes = Sprite::createWithTexture(made.get());
    fromFile->setAnchorPoint({0, 0});
    // The sprite is centred here and 20 points wide and high, so it covers x from 20 to 40, and
    // (39, 19) is just inside its upper right corner.
    fromBytes->setPosition(30, 10);

    for (int context = 0; context < 2; ++context) {
        openPicture(40, 20);
        const RefPtr<Node> root = Node::create();
        root->addChild(fromFile.get());
        root->addChild(fromBytes.get());
        draw(root.get());
        EXPECT_EQ(color(2, 4), red);
        EXPECT_EQ(color(39, 19), green);
        // A node has one parent at a time, so both sprites must leave this root before the next
        // one can take them.
        root->removeAllChildren();
    }
}

/// Files that are on the screen are reloaded for the first frame in the new context, and the others later.
class LostTextureTest : public TextureTest {
protected:
    LostTextureTest() {
        for (const char* const name : {"seen.png", "hidden.png"})
            folder.paint(name, 8, 8, [](int, int) { return engine::green; });
        folder.paint("red.png", 8, 8, [](int, int) { return engine::red; });
    }

    static RefPtr<Texture> load(const char* name) {
        return Director::getInstance()->getTextureCache()->addImage(name);
    }
    /// Shows the whole texture in a picture of its own, which takes the context from all others.
    Color3B colorInNewContext(Texture* texture) {
        openPicture(8, 8);
        Sprite* const sprite = Sprite::createWithTexture(texture);
        sprite->setAnchorPoint({0, 0});
        draw(sprite);
        return color(4, 4);
    }
};

TEST_F(LostTextureTest, TheScreenComesFirstAndTheRestByItself) {
    const RefPtr<Texture> seen = load("seen.png"), hidden = load("hidden.png");
    openPicture(8, 8);
    // Both were loaded before this picture was opened, and nothing has drawn them since.
    EXPECT_TRUE(seen->isLost() && hidden->isLost());
    EXPECT_EQ(colorInNewContext(seen.get()), green);
    EXPECT_FALSE(seen->isLost());
    EXPECT_TRUE(hidden->isLost());
    // No sprite shows this texture, so only the work that frames do by themselves can bring it
    // back.
    EXPECT_TRUE(stage.stepUntil([&] { return !hidden->isLost(); }));
}

TEST_F(LostTextureTest, ContextsAndTexturesMayGoWhileAFileIsDecoded) {
    RefPtr<Texture> hidden = load("hidden.png");
    const RefPtr<Texture> seen = load("seen.png");
    openPicture(8, 8);
    // The frame starts to decode one of them.
    step();
    // Another context begins while a file may still be in work for the earlier one. What arrives
    // late must not spoil the texture in its new context.
    EXPECT_EQ(colorInNewContext(hidden.get()), green);
    openPicture(8, 8);
    step();
    // The cache and the test each hold a reference, and both have to go before the texture can die
    // while files are being decoded.
    director->getTextureCache()->removeTexture(hidden.get());
    hidden = nullptr;
    EXPECT_TRUE(stage.stepUntil([&] { return !seen->isLost(); }));
    EXPECT_EQ(colorInNewContext(seen.get()), green);
}

TEST_F(LostTextureTest, IsTransparentIfItsFileIsGone) {
    const RefPtr<Texture> texture = load("seen.png");
    FileUtils::getInstance()->removeFile(folder.path() + "seen.png");
    // Black is the empty picture behind the sprite. The texture no longer counts as lost although
    // nothing could be read, and it keeps the width of 8 from its first load.
    EXPECT_EQ(colorInNewContext(texture.get()), black);
    EXPECT_FALSE(texture->isLost());
    EXPECT_EQ(texture->getPixelsWide(), 8);
}

TEST_F(LostTextureTest, FollowsItsFile) {
    const RefPtr<Texture> texture = load("seen.png");
    const std::string moved = folder.path("moved.png");
    FileUtils::getInstance()->renameFile(folder.path("seen.png"), moved);
    // The rename alone moves only the file; the lost texture would still look for it under the old
    // path.
    LostTextures::followFile(folder.path("seen.png"), moved);
    // Each round loses the texture again, so the new path has to last beyond the first reload.
    for (int context = 0; context < 2; context++)
        EXPECT_EQ(colorInNewContext(texture.get()), green);
}

/// Moves a file while another one is read, as a hot update may do.
class MovingFile : public FileRedirector {
public:
    MovingFile(std::string from, std::string to) : from_(std::move(from)), to_(std::move(to)) {
        FileUtils::getInstance()->setRedirector(this);
    }
    ~MovingFile() override { FileUtils::getInstance()->setRedirector(nullptr); }

    void targetFileNameFromDirAndFile(std::string*, std::string*) override {}
    bool getDataFromCache(const std::string& fullPath, std::vector<uint8_t>*) override {
        // A read of from_ itself moves nothing. The first read of another file moves it, and later
        // renames find no from_ and fail, so the textures are told once.
        if (fullPath != from_ && FileUtils::getInstance()->renameFile(from_, to_))
            LostTextures::followFile(from_, to_);
        // No content is handed over here, so the file is read from its folder as usual.
        return false;
    }
    bool needDecode(const std::string&) override { return false; }
    void decode(const std::string&, std::vector<uint8_t>*) override {}

private:
    const std::string from_, to_;
};

TEST_F(LostTextureTest, FollowsAFileThatMovesWhileOthersAreDecoded) {
    folder.paint("large.png", 20, 20, [](int, int) { return engine::green; });
    const RefPtr<Texture> large = load("large.png"), small = load("seen.png");
    openPicture(8, 8);
    // Created after both files have been loaded, so that only the reads of restore can set off the
    // move.
    const MovingFile moving(folder.path("seen.png"), folder.path("moved.png"));
    // Without threads, the files are decoded one after the other.
    const RefusedThreads refused;
    LostTextures::restore({large.get(), small.get()});
    EXPECT_EQ(small->getPath(), folder.path("moved.png"));
}

TEST_F(LostTextureTest, ReturnsThoughTheSystemRefusesThreads) {
    const RefPtr<Texture> texture = load("seen.png");
    openPicture(8, 8);
    // With no thread to be had, the drawing thread has to decode the file itself before the sprite
    // can appear.
    const RefusedThreads refused;
    Sprite* const sprite = Sprite::createWithTexture(texture.get());
    sprite->setAnchorPoint({0, 0});
    draw(sprite);
    EXPECT_EQ(color(4, 4), green);
}

TEST_F(LostTextureTest, TakesSettingsWhileItIsLost) {
    const RefPtr<Texture> texture = load("quarters.png");
    openPicture(30, 12);
    // The texture has nothing in this context that could take the parameters yet, so it must
    // remember them for its return.
    texture->setTexParameters({GL_NEAREST, GL_NEAREST, GL_REPEAT, GL_REPEAT});
    Sprite* const sprite = Sprite::createWithTexture(texture.get());
    sprite->setAnchorPoint({0, 0});
    sprite->setTextureRect({0, 0, 30, 12});
    draw(sprite);
    // The point is (2, 4) of the third copy in its row, so it is red only if the texture repeats.
    EXPECT_EQ(color(22, 10), red);
}

TEST_F(LostTextureTest, ReturnsAmongTheTexturesOfAShaderToo) {
    const RefPtr<Texture> mask = load("seen.png");
    const RefPtr<GLProgramState> sum = GLProgramState::create(GLProgram::createWithFragment(R"(
        precision mediump float;
        varying vec2 v_texCoord;
        uniform sampler2D u_texture;
        uniform sampler2D u_mask;
        void main() { gl_FragColor = texture2D(u_texture, v_texCoord) + texture2D(u_mask, v_texCoord); })"));
    const RefPtr<Sprite> sprite = makeSquare(0, 0, 8, red);
    sprite->setTexture(load("red.png").get());
    sprite->setGLProgramState(sum.get());
    openPicture(8, 8);
    // No sprite has the mask as its texture. The frame can learn only from this uniform that the
    // mask is needed and still lost.
    sum->setUniformTexture("u_mask", mask.get());
    draw(sprite.get());
    EXPECT_EQ(color(4, 4), (Color3B{255, 255, 0}));
}

TEST_F(TextureTest, RefusesWhatTheDriverCannotHold) {
    openPicture(8, 8);
    const RefPtr<Texture> texture = adopt(new Texture());
    // Null data is no reason to refuse, as the next test shows. Here the sizes are: 1 << 20 is
    // 1,048,576 pixels in one row, and a width of 0 leaves no pixels at all.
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
    // The larger content goes under the same name, so a name that was stored earlier still leads
    // to what the texture holds now.
    EXPECT_EQ(texture->getName(), name);
}

}  // namespace
}  // namespace engine
