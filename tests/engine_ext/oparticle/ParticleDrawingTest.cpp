/*
 * Renders a particle system into a small picture and compares single pixels, which covers
 * textures, sprite frames, their animation, blending and materials from the settings to the
 * screen. The fixture prepares a system with one motionless particle; a test adjusts it, hands it
 * to draw once and calls drawFrames after later changes, before it reads colours again. As the
 * particle covers 10 to 30 in both directions, samples just inside and outside these edges show
 * its extent.
 */
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "tests/engine/PictureTest.h"
#include "tests/engine_ext/oparticle/ParticleSystemTest.h"
#include "tests/tools/TestAssets.h"

namespace OPX {
namespace {

using engine::BlendFunc;
using engine::Color4B;
using engine::SpriteFrame;
using engine::Texture;

/// Pictures of 40 x 40 pixels, with a particle of 20 x 20 in the middle. Its texture is red on the left and
/// green on the right, and blue below.
class ParticleDrawingTest : public engine::PictureTest {
protected:
    ParticleDrawingTest() {
        openPicture(40, 40);
        constexpr uint8_t pixels[] = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 0, 0, 255, 255};
        texture = engine::adopt(new Texture());
        texture->initWithData(pixels, 2, 2, {2, 2});
        // Without smoothing, the texels stay sharp blocks of 10 x 10 pixels, so that samples near
        // their borders have a pure colour.
        texture->setAliasTexParameters();
        system = OParticleSystem::create();
        system->setPosition(20, 20);
        system->setShapeModuleEnabled(false);
        system->setInitialModuleSpeed(always(0));
        system->setInitialModuleSize(always(20));
        system->setInitialModuleRotation(always(0));
        system->setInitialModuleLifetime(always(100));
        system->setEmissionModuleRate(always(0));
        // One particle at time 0, a rate of 0 and a lifetime of 100 seconds: the same particle is
        // there in each picture of a test.
        system->setEmissionModuleBurstData({{{0, 1}}});
    }

    const TestAssets folder;
    engine::RefPtr<Texture> texture;
    engine::RefPtr<OParticleSystem> system;
};

TEST_F(ParticleDrawingTest, ShowsAWholeTexture) {
    draw(system.get(), 2);
    EXPECT_EQ(color(20, 20), black) << "there is no texture yet";
    system->setTexture(texture.get());
    drawFrames();
    EXPECT_EQ(color(11, 29), red);
    EXPECT_EQ(color(29, 29), green);
    EXPECT_EQ(color(11, 11), blue);
    EXPECT_EQ(color(9, 20), black);
    EXPECT_EQ(color(20, 31), black);

    system->setRendererRenderMode(RenderNothing);
    drawFrames();
    EXPECT_EQ(color(11, 29), black);
}

// The texture has 2 x 1 pixels but measures 1 x 0.5 points. The frame's rectangle is given in
// points and must still reach from the red pixel to the green one; taken as pixels, it would show
// red alone.
TEST_F(ParticleDrawingTest, ShowsAWholeTextureWhoseSizeInPointsIsAnother) {
    constexpr uint8_t pixels[] = {255, 0, 0, 255, 0, 255, 0, 255};
    const engine::RefPtr<Texture> wide = engine::adopt(new Texture());
    wide->initWithData(pixels, 2, 1, {1, 0.5f});
    wide->setAliasTexParameters();
    draw(system.get());
    for (const bool asFrame : {false, true}) {
        system->setTexture(asFrame ? nullptr : wide.get());
        if (asFrame)
            system->setDisplayFrame(SpriteFrame::createWithTexture(wide.get(), {{}, wide->getContentSize()}));
        drawFrames();
        EXPECT_EQ(color(12, 20), red) << asFrame;
        EXPECT_EQ(color(28, 20), green) << asFrame;
    }
}

// The untrimmed size of 4 x 4 fills the 20 pixels of the particle, so one unit is 5 pixels. The
// offset of 1 moves the middle of the green part to 20 + 5 = 25: 22 and 26 lie on it, while 18 and
// 29 fall into the trimmed margin and stay black.
TEST_F(ParticleDrawingTest, ShowsASpriteFrameInItsShape) {
    // The green half of a square picture whose left half was trimmed.
    system->setDisplayFrame(
        SpriteFrame::createWithTexture(texture.get(), {1, 0, 1, 1}, false, {1, 0}, {4, 4}));
    draw(system.get(), 2);
    EXPECT_EQ(color(22, 20), green);
    EXPECT_EQ(color(26, 20), green);
    EXPECT_EQ(color(18, 20), black);
    EXPECT_EQ(color(29, 20), black);
}

TEST_F(ParticleDrawingTest, AnimatesSpriteFrames) {
    const engine::Rect rects[] = {{0, 0, 1, 1}, {1, 0, 1, 1}, {0, 1, 1, 1}};
    for (int i = 0; i < 3; i++) {
        SpriteFrame* const frame = SpriteFrame::createWithTexture(texture.get(), rects[i]);
        // The names have to match the prefix and the indices that are set below: flip1.png to
        // flip3.png.
        engine::SpriteFrameCache::getInstance()->addSpriteFrame(frame,
                                                                "flip" + std::to_string(i + 1) + ".png");
    }
    system->setDisplayFrame(SpriteFrame::createWithTexture(texture.get(), rects[0]));
    system->setUVModuleEnabled(true);
    system->setUVModuleMode(UVModule::frameNames);
    system->setUVModuleFrameNamePrefix("flip");
    system->setUVModuleFrameStartIndex(1);
    system->setUVModuleFrameEndIndex(3);
    // Of three frames, 0.5 selects 0.5 * 3 = 1.5, thus index 1, which is green; 0.9 selects 2.7,
    // thus index 2, which is blue. The system's own frame is red, so neither colour can come from
    // it.
    system->setUVModuleCurve(always(0.5f));
    draw(system.get(), 2);
    EXPECT_EQ(color(20, 20), green);
    system->setUVModuleCurve(always(0.9f));
    drawFrames();
    EXPECT_EQ(color(20, 20), blue);
}

// After a merge the system's own picture comes from a page, on which those of the animation need not be.
TEST_F(ParticleDrawingTest, AnimatesSpriteFramesOfAnotherTextureThanItsOwn) {
    constexpr uint8_t white[] = {255, 255, 255, 255};
    const engine::RefPtr<Texture> page = engine::adopt(new Texture());
    page->initWithData(white, 1, 1, {1, 1});
    const auto add = [](Texture* source, const engine::Rect& rect, int number) {
        engine::SpriteFrameCache::getInstance()->addSpriteFrame(SpriteFrame::createWithTexture(source, rect),
                                                                "spin" + std::to_string(number) + ".png");
    };
    add(texture.get(), {0, 0, 1, 1}, 1);
    add(texture.get(), {1, 0, 1, 1}, 2);
    add(page.get(), {0, 0, 1, 1}, 3);
    system->setUVModuleEnabled(true);
    system->setUVModuleMode(UVModule::frameNames);
    system->setUVModuleFrameNamePrefix("spin");
    system->setUVModuleFrameStartIndex(1);
    system->setUVModuleFrameEndIndex(3);
    // With all three frames, 0.9 would select the third, which is white and lies on the page.
    // Green shows that only the two of the first frame's texture count: 0.9 * 2 = 1.8, thus index
    // 1.
    system->setUVModuleCurve(always(0.9f));
    system->setDisplayFrame(SpriteFrame::createWithTexture(page.get(), {0, 0, 1, 1}));
    draw(system.get(), 2);
    EXPECT_EQ(color(20, 20), green);
    // Without the animation, the system has to return to its own white frame and to the texture of
    // the page.
    system->setUVModuleEnabled(false);
    drawFrames();
    EXPECT_EQ(color(20, 20), (engine::Color3B{255, 255, 255}));
}

TEST_F(ParticleDrawingTest, FadesWithAnyKindOfTexture) {
    MinMaxGradientData half;
    half.maxColor = {255, 255, 255, 128};
    system->setInitialModuleColor(half);
    draw(system.get());
    for (const bool isPremultiplied : {false, true}) {
        constexpr uint8_t white[] = {255, 255, 255, 255};
        const engine::RefPtr<Texture> plain = engine::adopt(new Texture());
        plain->initWithData(white, 1, 1, {1, 1}, isPremultiplied);
        system->setTexture(plain.get());
        system->setBlendFunc(BlendFunc::premultiplied);
        drawFrames();
        // White at an alpha of 128 over black gives 255 * 128 / 255 = 128. This blending adds the
        // colour as it is, so a colour that was not multiplied by its alpha before would give 255.
        EXPECT_NEAR(color(20, 20).r, 128, 1) << isPremultiplied;
    }
}

TEST_F(ParticleDrawingTest, MaterialsDrawAnyNumberOfParticles) {
    folder.write("plain.vert", plainVertexShader);
    // Red where u is at least 0.5 and green where v is. The upper left quarter is therefore black,
    // the upper right one red and the lower left one green, which shows that the texture
    // coordinates reach the shader.
    folder.write("corner.frag", R"(
        precision mediump float;
        varying vec2 v_texCoord;
        void main() { gl_FragColor = vec4(step(0.5, v_texCoord), 0.0, 1.0); })");
    folder.write("corner.material", R"(material corner { technique { pass { shader {
        vertexShader = plain.vert
        fragmentShader = corner.frag
        } } } })");
    system->setUseMaterialFile(true);
    system->setMaterialFile("corner.material");
    system->setInitialModuleMaxNumParticles(6000);
    system->setEmissionModuleBurstData({{{0, 5999}}});
    draw(system.get(), 2);
    EXPECT_EQ(color(11, 29), black);
    EXPECT_EQ(color(29, 29), red);
    EXPECT_EQ(color(11, 11), green);
    EXPECT_EQ(renderer()->getDrawnBatches(), 2u);

    // Only the last particle, which is drawn in the second batch, is somewhere else.
    system->GetParticles().position[system->GetParticleCount() - 1] = {0, 15, 0};
    drawFrames();
    // The moved particle has its middle at y = 20 + 15 = 35, and the others end at 30. Red at 39
    // can only come from it, so the second batch draws its own particles rather than the first
    // ones again.
    EXPECT_EQ(color(29, 39), red);

    system->setMaterialFile("missing.material");
    drawFrames();
    // A material that cannot be loaded draws nothing, not even the picture of the previous
    // material.
    EXPECT_EQ(color(29, 29), black);
}

}  // namespace
}  // namespace OPX
