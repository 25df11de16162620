/*
 * Draws a sprite whose outline is a mesh from a file and whose surface is tiled with a sprite
 * frame, and reads back single pixels. The fixture paints a small atlas, registers two frames of
 * it and writes a mesh of 40 x 30 points that the tests share. Most tests set mesh and frame, draw
 * and then sample the four colours of a tile, which shows its position and orientation at once.
 */
#include "engine_ext/sprite/TiledPolygonSprite.h"

#include <gmock/gmock.h>

#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "engine_ext/proto/PrototTriangle.pb.h"
#include "engine_ext/sprite/CustomMaterial.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

/// An atlas of 40 x 20 pixels: the frame "quarters" of 20 x 20 (red and green above blue and white), beside
/// it the blue frame "blue" of 10 x 10.
class TiledPolygonSpriteTest : public PictureTest {
protected:
    TiledPolygonSpriteTest() {
        openPicture(60, 60);
        // Everything from x = 20 on is blue, so the "blue" frame at 25 has blue around it as well.
        folder.paint("atlas.png", 40, 20,
                     [](int x, int y) { return x < 20 ? quarters(20, 20)(x, y) : engine::blue; });
        Texture* const atlas = Director::getInstance()->getTextureCache()->addImage("atlas.png");
        SpriteFrameCache::getInstance()->addSpriteFrame(
            SpriteFrame::createWithTexture(atlas, {{0, 0}, {20, 20}}), "quarters");
        SpriteFrameCache::getInstance()->addSpriteFrame(
            SpriteFrame::createWithTexture(atlas, {{25, 5}, {10, 10}}), "blue");

        // Two tiles wide, one and a half high, not at the sprite's origin.
        writeMesh("wide.tri", {0, 1, 2, 0, 2, 3}, {10, 10, 50, 10, 50, 40, 10, 40});
    }

    // Three indexes make a triangle, and two successive coordinates, x and y, make a vertex.
    void writeMesh(const std::string& name, const std::vector<int>& indexes,
                   const std::vector<float>& coordinates) {
        PrototTriangle::TriangleInfo triangles;
        triangles.mutable_vertexindex()->Add(indexes.begin(), indexes.end());
        triangles.mutable_vertexcoords()->Add(coordinates.begin(), coordinates.end());
        folder.write(name, triangles.SerializeAsString());
    }

    // Takes the upper left corner of a 20 x 20 tile, with y growing upwards, and samples the
    // middle of each quarter.
    void expectQuartersFrom(int left, int top) {
        EXPECT_EQ(color(left + 5, top - 5), red);
        EXPECT_EQ(color(left + 15, top - 5), green);
        EXPECT_EQ(color(left + 5, top - 15), blue);
        EXPECT_EQ(color(left + 15, top - 15), white);
    }

    const TestAssets folder;
    const RefPtr<TiledPolygonSprite> sprite = TiledPolygonSprite::create();
};

TEST_F(TiledPolygonSpriteTest, LaysTilesFromTheUpperLeftCorner) {
    sprite->setPbvertsFile("wide.tri");
    draw(sprite.get());
    EXPECT_EQ(color(30, 30), black) << "no frame yet";

    sprite->setSpriteFrame("quarters");
    drawFrames();
    expectQuartersFrom(10, 40);
    expectQuartersFrom(30, 40);
    // The second row of tiles begins at 20 and the mesh ends at 10, so only the upper half, red
    // and green, is left.
    EXPECT_EQ(color(15, 15), red) << "half a tile more";
    EXPECT_EQ(color(30, 45), black);
    EXPECT_EQ(color(55, 30), black);

    // The mesh may also be set after the frame.
    const RefPtr<TiledPolygonSprite> other = TiledPolygonSprite::create();
    other->setSpriteFrame("quarters");
    other->setPbvertsFile("wide.tri");
    draw(other.get());
    expectQuartersFrom(10, 40);
}

TEST_F(TiledPolygonSpriteTest, ShowsAnotherFrameOfTheSameAtlas) {
    sprite->setPbvertsFile("wide.tri");
    sprite->setSpriteFrame("quarters");
    // The texture stays the same and only the rectangle changes, so a check for a new texture
    // alone would miss this.
    sprite->setSpriteFrame("blue");
    draw(sprite.get());
    for (const int x : {12, 19, 22, 49})
        EXPECT_EQ(color(x, 30), blue) << x;

    sprite->setSpriteFrame("quarters");
    drawFrames();
    expectQuartersFrom(10, 40);
}

// Merged pages hold many frames that way.
TEST_F(TiledPolygonSpriteTest, AFrameThatIsStoredTurnedLooksTheSame) {
    constexpr int width = 20, height = 10, left = 5;
    // The picture is stored turned clockwise: its columns run down the page, and its top row is
    // the rightmost of the ten columns from 5 to 14. So page pixel (14, 0) holds the picture's
    // upper left pixel (0, 0).
    folder.paint("turned.png", 40, 20,
                 [](int x, int y) { return quarters(width, height)(y, height - 1 - (x - left)); });
    Texture* const page = Director::getInstance()->getTextureCache()->addImage("turned.png");
    sprite->setPbvertsFile("wide.tri");
    sprite->setSpriteFrame(
        SpriteFrame::createWithTexture(page, {left, 0, width, height}, true, {}, {width, height}));
    draw(sprite.get());
    // Tiles are 10 high here, so three rows fill the mesh. The samples lie in the second tile of
    // each row, from x = 30.
    for (const int top : {40, 30, 20}) {
        EXPECT_EQ(color(35, top - 2), red) << top;
        EXPECT_EQ(color(45, top - 2), green) << top;
        EXPECT_EQ(color(35, top - 8), blue) << top;
        EXPECT_EQ(color(45, top - 8), white) << top;
    }
}

TEST_F(TiledPolygonSpriteTest, KeepsItsPictureWithoutTheFrame) {
    sprite->setPbvertsFile("wide.tri");
    sprite->setSpriteFrame("quarters");
    sprite->setSpriteFrame("unknown");
    EXPECT_EQ(sprite->getSpriteFrame(), nullptr);
    // With both caches empty, the sprite itself has to keep the texture alive.
    SpriteFrameCache::getInstance()->removeSpriteFrames();
    Director::getInstance()->getTextureCache()->removeAllTextures();
    draw(sprite.get(), 2);
    expectQuartersFrom(10, 40);
}

TEST_F(TiledPolygonSpriteTest, TakesAPictureFileForAFrame) {
    folder.paint("single.png", 20, 20, quarters(20, 20));
    sprite->setPbvertsFile("wide.tri");
    sprite->setSpriteFrame("single.png");
    EXPECT_EQ(sprite->getSpriteFrame(), nullptr);

    // Without this setting a picture file is not taken for a frame. With it, the file enters the
    // cache under its own name.
    EngineConfig::setAutoAddSingleImage2Cache(true);
    sprite->setSpriteFrame("single.png");
    sprite->setSpriteFrame("no such.png");
    // The setting is global and has to be reset for the tests that follow.
    EngineConfig::setAutoAddSingleImage2Cache(false);
    draw(sprite.get());
    expectQuartersFrom(30, 40);
    EXPECT_NE(SpriteFrameCache::getInstance()->findSpriteFrameByName("single.png"), nullptr);
}

TEST_F(TiledPolygonSpriteTest, BrokenMeshesAreNotDrawn) {
    // "none.tri" has no triangles. The next two use indexes outside their vertices: 4 where 0 to 3
    // exist, and -1. In "half.tri" the vertex 2 has an x but no y.
    writeMesh("none.tri", {}, {10, 10, 50, 10});
    writeMesh("beyond.tri", {0, 1, 4}, {10, 10, 50, 10, 50, 40, 10, 40});
    writeMesh("negative.tri", {0, 1, -1}, {10, 10, 50, 10, 50, 40});
    writeMesh("half.tri", {0, 1, 2}, {10, 10, 50, 10, 50});
    folder.write("cut.tri", FileUtils::getInstance()->getStringFromFile("wide.tri").substr(0, 20));
    sprite->setSpriteFrame("quarters");

    draw(sprite.get());
    LogCapture log;
    for (const std::string name : {"missing.tri", "beyond.tri", "negative.tri", "half.tri", "none.tri"}) {
        // Loads the good mesh first, so that the black pixel at (45, 15), which lies inside it,
        // proves that the broken one replaced it.
        sprite->setPbvertsFile("wide.tri");
        sprite->setPbvertsFile(name);
        drawFrames();
        EXPECT_EQ(color(45, 15), black) << name;
        // A mesh without triangles is merely empty and is not logged. The others must be named in
        // the log.
        EXPECT_EQ(log.take().find(name) == std::string::npos, name == "none.tri") << name;
    }

    sprite->setPbvertsFile("wide.tri");
    // A file that cannot be parsed is logged as well, but here the mesh loaded before stays and is
    // still drawn.
    sprite->setPbvertsFile("cut.tri");
    EXPECT_THAT(log.take(), testing::HasSubstr("cut.tri"));
    drawFrames();
    expectQuartersFrom(10, 40);
}

TEST_F(TiledPolygonSpriteTest, MaterialsGetItsOwnSpace) {
    folder.write("wave.vert", R"(
        attribute vec4 a_position;
        uniform mat4 u_projection;
        uniform mat4 u_modelview;
        varying vec2 v_place;
        void main() {
            gl_Position = u_projection * u_modelview * a_position;
            v_place = a_position.xy;
        })");
    // Red from x = 30 on in the space of the vertices, black before. The frame is blue, so red can
    // only come from this shader.
    folder.write("wave.frag", R"(
        precision mediump float;
        varying vec2 v_place;
        void main() { gl_FragColor = vec4(step(30.0, v_place.x), 0.0, 0.0, 1.0); })");
    folder.write("wave.material",
                 "material { technique { pass { shader {\n vertexShader = wave.vert\n"
                 " fragmentShader = wave.frag\n } } } }");
    sprite->setCustomMaterial(CustomMaterial::createWithFilename("wave.material"));
    sprite->setMaterialEnable(true);
    sprite->setPbvertsFile("wide.tri");
    sprite->setSpriteFrame("blue");
    sprite->setPosition(-10, 0);
    draw(sprite.get());
    // The sprite is moved by -10, so pixel 15 is 25 in its own space and pixel 25 is 35. In the
    // scene's space both would be below 30 and black.
    EXPECT_EQ(color(15, 20), black);
    EXPECT_EQ(color(25, 20), red);

    sprite->setMaterialEnable(false);
    drawFrames();
    EXPECT_EQ(color(25, 20), blue);
}

}  // namespace
}  // namespace engine
