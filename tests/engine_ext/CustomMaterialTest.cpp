#include "engine_ext/sprite/CustomMaterial.h"

#include <gmock/gmock.h>

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class CustomMaterialTest : public PictureTest {
protected:
    CustomMaterialTest() {
        openPicture(20, 20);
        folder.write("materials/plain.vert", plainVertexShader);
        folder.write("materials/glow.frag", R"(
            precision mediump float;
            uniform float u_red;
            uniform vec2 u_greenBlue;
            uniform float u_time;
            void main() { gl_FragColor = vec4(u_red, u_greenBlue * (1.0 + 0.0 * u_time), 1.0); })");
        folder.write("materials/time.frag", R"(
            precision highp float;
            uniform float u_time;
            void main() { gl_FragColor = vec4(u_time, 0.0, 0.0, 1.0); })");
        folder.write("materials/area.frag", R"(
            precision mediump float;
            varying vec2 v_texCoord;
            uniform sampler2D u_picture;
            uniform vec2 u_texRectOffset;
            uniform vec2 u_texRectSize;
            void main() {
                gl_FragColor = texture2D(u_picture, u_texRectOffset + v_texCoord * u_texRectSize);
            })");
    }

    /// Loads a material with one pass, which consists of the shader block followed by `rest`.
    CustomMaterial* load(const std::string& fragmentShader, const std::string& shaderContent = {},
                         const std::string& rest = {}) {
        folder.write("materials/test.material", "material test { technique { pass {\n shader {\n" + shader +
                                                    fragmentShader + "\n" + shaderContent + "}\n" + rest +
                                                    "} } }");
        return CustomMaterial::createWithFilename("materials/test.material");
    }

    Sprite* makeSprite(Material* material) {
        Sprite* const sprite = makeSquare(0, 0, 20, green);
        sprite->setCustomMaterial(material);
        sprite->setMaterialEnable(true);
        return sprite;
    }

    const std::string shader = "vertexShader = plain.vert\n fragmentShader = ";
    const TestAssets folder;
};

TEST_F(CustomMaterialTest, ExposesTheUniformsThatAreMarked) {
    const RefPtr<CustomMaterial> material =
        load("glow.frag", "",
             "uniforms { u_red = 1\n }\n"
             "editorUniforms {\n u_red = true\n u_greenBlue = true\n hidden = false\n }\n"
             "uniforms {\n u_red = 0.2\n u_greenBlue = 1, 0\n hidden = 3\n other = 4\n }\n"
             "uniforms { u_red = 0\n }\n");
    ASSERT_TRUE(material);
    EXPECT_EQ(material->getName(), "test");
    ASSERT_EQ(material->getParamsFloat().size(), 2u);
    EXPECT_FLOAT_EQ(material->getParamsFloat().at(0).value, 0.2f);
    ASSERT_EQ(material->getParamsVec2().size(), 1u);
    EXPECT_EQ(material->getParamsVec2().at(0).name, "u_greenBlue");

    draw(makeSprite(material.get()));
    EXPECT_EQ(color(10, 10), green);

    material->setParamFloat("u_red", 1);
    material->setParamsVec2("u_greenBlue", {0, 0});
    EXPECT_EQ(material->getParamsFloat().at(0).value, 1);
    EXPECT_EQ(material->getParamsFloat().at(1).value, 1);
    drawFrames();
    EXPECT_EQ(color(10, 10), red);
}

TEST_F(CustomMaterialTest, ACopyHasUniformsOfItsOwn) {
    const RefPtr<CustomMaterial> material =
        load("glow.frag", "", "editorUniforms { u_red = true\n }\n uniforms { u_red = 1\n }\n");
    const RefPtr<CustomMaterial> copy = material->clone();
    copy->setParamFloat("u_red", 0);
    EXPECT_EQ(material->getParamsFloat().at(0).value, 1);
    draw(makeSprite(material.get()));
    EXPECT_EQ(color(10, 10), red);
    draw(makeSprite(copy.get()));
    EXPECT_EQ(color(10, 10), black);
}

TEST_F(CustomMaterialTest, AnUnknownBlockEndsItsPass) {
    const CustomMaterial* const material = load("glow.frag", "",
                                                "editorUniforms { u_red = true\n }\n other {}\n"
                                                "uniforms { u_red = 1\n }\n");
    ASSERT_NE(material, nullptr);
    EXPECT_TRUE(material->getParamsFloat().empty());
}

TEST_F(CustomMaterialTest, BlendsAsItsFileSays) {
    const struct {
        const char* state;
        bool used;
        BlendFunc blend;
    } cases[] = {{"", false, BlendFunc::premultiplied},
                 {"blend = true\n blendSrc = src_alpha\n blendDst = ONE\n", true, BlendFunc::additive},
                 {"blend = true\n blend = false\n blendDst = ADD\n", true, {1, 1}},
                 {"blend = TRUE\n", false, BlendFunc::premultiplied}};
    for (const auto& item : cases) {
        const CustomMaterial* const material =
            load("glow.frag", "", std::string("renderState {\n") + item.state + "}\n");
        EXPECT_EQ(material->useBlendFunc(), item.used) << item.state;
        EXPECT_EQ(material->getBlendFunc(), item.blend) << item.state;
    }
}

TEST_F(CustomMaterialTest, TimeRunsWhileItIsDrawn) {
    const RefPtr<CustomMaterial> material = load("time.frag");
    draw(makeSprite(material.get()), 30);
    const int early = color(10, 10).r;
    EXPECT_NEAR(early, 127, 10);
    drawFrames(15);
    EXPECT_NEAR(color(10, 10).r, early + 64, 2);

    material->updateUniformTime(9998.75f);
    material->updateUniformTime(0.6f);
    drawFrames();
    EXPECT_LT(color(10, 10).r, 10) << "starts anew";
}

TEST_F(CustomMaterialTest, TexturesComeFromFilesOrFrames) {
    folder.paint("materials/near.png", 4, 4, [](int, int) { return engine::blue; });
    folder.paint("atlas.png", 40, 20, [](int x, int) { return x < 20 ? engine::red : engine::green; });
    Texture* const atlas = Director::getInstance()->getTextureCache()->addImage("atlas.png");
    SpriteFrame* const right = SpriteFrame::createWithTexture(atlas, {{20, 0}, {20, 20}});
    SpriteFrameCache::getInstance()->addSpriteFrame(right, "right.png");

    draw(makeSprite(load("area.frag", "sampler u_picture { path = near.png\n }\n")));
    EXPECT_EQ(color(10, 10), blue) << "beside the material file";
    draw(makeSprite(
        load("area.frag", "sampler u_picture { path = near.png\n magFilter = LINEAR_MIPMAP_LINEAR\n }\n")));
    EXPECT_EQ(color(10, 10), blue) << "a filter that cannot magnify is passed over";
    draw(makeSprite(load("area.frag", "sampler u_picture { path = right.png\n }\n")));
    EXPECT_EQ(color(10, 10), green);

    // An editor texture is replaced by the sprite's own frame, mipmaps included.
    Sprite* const sprite = makeSprite(load(
        "area.frag", "sampler u_picture {\n path = none.png\n editorTexture = true\n mipmap = TRUE\n }\n"));
    sprite->setSpriteFrame(right);
    draw(sprite);
    EXPECT_EQ(color(2, 10), green);
    EXPECT_EQ(color(18, 10), green);
    sprite->setSpriteFrame(SpriteFrame::createWithTexture(atlas, {{0, 0}, {20, 20}}));
    drawFrames();
    EXPECT_EQ(color(10, 10), red);
    constexpr bool rotated = true;
    sprite->setSpriteFrame(SpriteFrame::createWithTexture(atlas, {{12, 0}, {20, 10}}, rotated, {}, {20, 10}));
    drawFrames();
    EXPECT_EQ(color(10, 9), red) << "stored 10 wide and 20 high";
    draw(Sprite::createWithTexture(atlas));
    EXPECT_EQ(color(5, 5), green) << "others still see the atlas";
}

TEST_F(CustomMaterialTest, BrokenFilesGiveNoMaterial) {
    LogCapture log;
    EXPECT_EQ(CustomMaterial::createWithFilename("missing.material"), nullptr);
    for (const char* text : {"", "material { technique {", "key = value"}) {
        folder.write("broken.material", text);
        EXPECT_EQ(CustomMaterial::createWithFilename("broken.material"), nullptr) << text;
        EXPECT_THAT(log.take(), testing::HasSubstr("broken.material")) << text;
    }

    // If the material's shaders cannot be loaded, the sprite keeps its own program.
    Sprite* const sprite = makeSprite(load("missing.frag", "", "uniforms { u_red = 1\n }\n"));
    EXPECT_THAT(log.take(), testing::HasSubstr("test.material"));
    ASSERT_NE(sprite->getCustomMaterial(), nullptr);
    draw(sprite);
    EXPECT_EQ(color(10, 10), green);
}

}  // namespace
}  // namespace engine
