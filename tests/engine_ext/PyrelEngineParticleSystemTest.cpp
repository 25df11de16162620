/*
 * Tests a particle system that stands beside the engine's own one and differs from it in how it
 * finds its texture, restarts and is counted. The fixture gives one name to both an image file and
 * a sprite frame, so the texture that a system ends up with shows where it looked first. Textures
 * are compared by pointer, which works because the texture cache returns the same object for the
 * same file.
 */
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"

#include "engine/app/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/texture/TextureCache.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

using namespace engine;

namespace {

/// An image "dot.png", and two sprite sheets with one frame each: "dot.png" and "star".
class PyrelEngineParticleSystemTest : public PictureTest {
protected:
    PyrelEngineParticleSystemTest() {
        openPicture(64, 64);
        folder.paint("dot.png", 4, 4, quarters(4, 4));
        folder.paint("sheet.png", 32, 32, quarters(32, 32));
        addSheet("dots.plist", "dot.png");
        addSheet("stars.plist", "star");
    }

    // Builds the dictionary a sprite sheet file would contain, with a single frame of 10 x 10 in
    // the corner of the 32 x 32 sheet.
    static void addSheet(const char* sheet, const char* frameName, bool rotated = false) {
        ValueMap frame;
        frame["textureRect"] = Value("{{0,0},{10,10}}");
        frame["spriteOffset"] = Value("{0,0}");
        frame["textureRotated"] = Value(rotated);
        frame["spriteSourceSize"] = Value("{10,10}");
        ValueMap list;
        list["frames"].makeMap()[frameName] = Value(frame);
        SpriteFrameCache::getInstance()->addSpriteFramesWithDictionary(list, load("sheet.png"), sheet);
    }
    static Texture* load(const char* file) {
        return Director::getInstance()->getTextureCache()->addImage(file);
    }

    TestAssets folder;
};

TEST_F(PyrelEngineParticleSystemTest, PrefersSpriteFramesToPictures) {
    const ValueMap list = {{"maxParticles", Value(5)}, {"textureFileName", Value("dot.png")}};
    // The name fits a frame in the sheet and a file of its own. This system takes the frame, the
    // engine's takes the file.
    EXPECT_EQ(PyrelEngineParticleSystemQuad::create(list)->getTexture(), load("sheet.png"));
    EXPECT_EQ(ParticleSystemQuad::create(list)->getTexture(), load("dot.png"));
}

TEST_F(PyrelEngineParticleSystemTest, ATurnedFrameIsShownUpright) {
    addSheet("turned.plist", "turned", true);
    const RefPtr<PyrelEngineParticleSystemQuad> system = PyrelEngineParticleSystemQuad::create(
        ValueMap{{"maxParticles", Value(1)}, {"textureFileName", Value("turned")}});
    ASSERT_TRUE(system);
    system->setLife(1);
    system->addParticles(1);
    // Fills the quads without letting time pass, so the only particle is still alive.
    system->updateWithNoTime();
    const Tex2F corner = system->getQuads().front().topLeft.texCoord;
    // The frame takes up 10 of the sheet's 32 pixels, so its right edge is at 10 / 32. Unturned,
    // this corner would have 0.
    EXPECT_EQ(corner.u, 10 / 32.0f) << "the upper left corner is stored at the upper right";
    EXPECT_EQ(corner.v, 0);
}

TEST_F(PyrelEngineParticleSystemTest, AlwaysRestartsWhenShown) {
    const RefPtr<PyrelEngineParticleSystemQuad> system = PyrelEngineParticleSystemQuad::create();
    EXPECT_EQ(system->getTotalParticles(), 150);
    system->setVisible(false);
    EXPECT_FALSE(system->isActive());
    // Becoming visible is enough to start it again; nothing else is called.
    system->setVisible(true);
    EXPECT_TRUE(system->isActive());
}

TEST_F(PyrelEngineParticleSystemTest, IsApartFromTheEnginesOwnSystems) {
    const RefPtr<PyrelEngineParticleSystemQuad> system = PyrelEngineParticleSystemQuad::create();
    system->setLife(1);
    // The rate is high enough to reach the limit of 150 within the frames drawn.
    system->setEmissionRate(1e6f);
    // A factor of 0 would leave the engine's systems without particles, and this one must not heed
    // it.
    ParticleSystem::setTotalParticleCountFactor(0);
    draw(system.get(), 2);
    // The factor is static, so it is put back before anything is checked.
    ParticleSystem::setTotalParticleCountFactor(1);
    EXPECT_EQ(system->getParticleCount(), 150);
    EXPECT_EQ(PyrelEngineParticleSystem::getAllPyrelEngineParticleSystems(),
              std::vector<PyrelEngineParticleSystem*>{system.get()});
    EXPECT_TRUE(ParticleSystem::getAllParticleSystems().empty());
}

TEST_F(PyrelEngineParticleSystemTest, FollowsItsFrameOnlyIntoTheGivenSheets) {
    const RefPtr<PyrelEngineParticleSystemQuad> system = PyrelEngineParticleSystemQuad::create();
    system->setParticlyKeyInfo(true, "star", {"stars.plist"});
    // The frame is in another sheet than the one allowed here, so no texture is set.
    system->resetTextureByKeyInfo({"dots.plist"});
    EXPECT_EQ(system->getTexture(), nullptr);
    system->resetTextureByKeyInfo({"stars.plist"});
    EXPECT_EQ(system->getTexture(), load("sheet.png"));
}

TEST_F(PyrelEngineParticleSystemTest, TellsItsOwnerWhenItLeaves) {
    FileUtils::getInstance()->writeValueMapToFile({{"maxParticles", Value(5)}},
                                                  folder.path() + "pooled.plist");
    std::string left;
    const PyrelEngineParticleSystem::ExitCallback note = [&](const std::string& file, auto*) {
        left += file;
    };
    const RefPtr<Node> layer = Node::create();
    // The layer has to be in a running scene for its children to enter and leave.
    draw(layer.get());
    for (PyrelEngineParticleSystem* const system :
         {PyrelEngineParticleSystemQuad::create("pooled.plist"), PyrelEngineParticleSystemQuad::create()}) {
        system->setCbOnExit(note);
        layer->addChild(system);
        layer->removeChild(system);
    }
    // The second system was made without a file and adds nothing to the string.
    EXPECT_EQ(left, "pooled.plist");
}

}  // namespace
