/*
 * Loads particle nodes through the scene loaders and checks what arrives in the engine objects.
 * Each check describes a one-node scene as a list of named, typed properties, has the load helper
 * of LoaderTest turn it into a system, and then reads the getters or the log. The first test
 * covers the two plain kinds through their shared base ParticleEmitter, the second covers how a
 * system gets its texture, and the third covers the modular OParticleSystem, where a property
 * counts as known if both its name and its type fit.
 */
#include "lumora/loaders/ParticleLoaders.h"

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/oparticle/OParticleSystem.h"
#include "tests/lumora/LoaderTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::ParticleEmitter;
using engine::Vec2;

/// Provides the image "spark.png".
class ParticleLoaderTest : public LoaderTest {
protected:
    // GoogleTest constructs a new fixture for each test, so the picture is painted before each
    // test body runs.
    ParticleLoaderTest() {
        folder.paint("spark.png", 4, 4, [](int, int) { return engine::red; });
    }
};

// The same property list is loaded under both type names and read through ParticleEmitter, so a
// setting that one of the two loaders misses or stores elsewhere fails for that type.
TEST_F(ParticleLoaderTest, BothKindsTakeTheSameSettings) {
    for (const char* const type : {"CCParticleSystemQuad", "PyrelParticleSystem"}) {
        const auto* const system =
            load<ParticleEmitter>(type, {{"emitterMode", integerLabeled(1)},
                                         {"positionType", integerLabeled(2)},
                                         {"posVar", point(1, 2)},
                                         {"gravity", point(3, 4)},
                                         {"life", floatVar(5, 6)},
                                         {"totalParticles", integer(7)},
                                         {"emissionRate", floatValue(8)},
                                         {"duration", floatValue(9)},
                                         {"blendFunc", blendFunc(1, 1)},
                                         {"startColor", color4FVar({1, 2, 3, 4}, {5, 6, 7, 8})},
                                         {"endColor", color4FVar({4, 3, 2, 1}, {8, 7, 6, 5})}});
        // The scene stores plain numbers for these two choices: 1 has to come out as radiusMode
        // and 2 as positionGrouped.
        EXPECT_EQ(ParticleEmitter::radiusMode, system->getEmitterMode());
        EXPECT_EQ(ParticleEmitter::positionGrouped, system->getPositionType());
        EXPECT_EQ(Vec2(1, 2), system->getPosVar());
        EXPECT_EQ(Vec2(3, 4), system->getGravity());
        EXPECT_EQ(7, system->getTotalParticles());
        EXPECT_EQ(8, system->getEmissionRate());
        EXPECT_EQ(9, system->getDuration());
        EXPECT_EQ((engine::BlendFunc{1, 1}), system->getBlendFunc());
        // One channel per colour is enough to tell the four colours apart. Blue is the third
        // number, so the start gives 3 with variance 7 and the end gives 2 with variance 6; mixing
        // up start and end, or base and variance, changes a result.
        EXPECT_EQ(3, system->getStartColor().b);
        EXPECT_EQ(7, system->getStartColorVar().b);
        EXPECT_EQ(2, system->getEndColor().b);
        EXPECT_EQ(6, system->getEndColorVar().b);
        EXPECT_EQ("", log.text());

        // Each row ties a property name to the getters for its base value and its variance. A new
        // setting with a variance needs just another row here.
        struct {
            const char* name;
            float (ParticleEmitter::*value)() const;
            float (ParticleEmitter::*variance)() const;
        } const cases[] = {
            {"life", &ParticleEmitter::getLife, &ParticleEmitter::getLifeVar},
            {"startSize", &ParticleEmitter::getStartSize, &ParticleEmitter::getStartSizeVar},
            {"endSize", &ParticleEmitter::getEndSize, &ParticleEmitter::getEndSizeVar},
            {"startSpin", &ParticleEmitter::getStartSpin, &ParticleEmitter::getStartSpinVar},
            {"endSpin", &ParticleEmitter::getEndSpin, &ParticleEmitter::getEndSpinVar},
            {"angle", &ParticleEmitter::getAngle, &ParticleEmitter::getAngleVar},
            {"speed", &ParticleEmitter::getSpeed, &ParticleEmitter::getSpeedVar},
            {"tangentialAccel", &ParticleEmitter::getTangentialAccel,
             &ParticleEmitter::getTangentialAccelVar},
            {"radialAccel", &ParticleEmitter::getRadialAccel, &ParticleEmitter::getRadialAccelVar},
            {"startRadius", &ParticleEmitter::getStartRadius, &ParticleEmitter::getStartRadiusVar},
            {"endRadius", &ParticleEmitter::getEndRadius, &ParticleEmitter::getEndRadiusVar},
            {"rotatePerSecond", &ParticleEmitter::getRotatePerSecond,
             &ParticleEmitter::getRotatePerSecondVar},
        };
        // Each setting is loaded alone into its own system. The numbers 12 and 34 differ, so a
        // loader that swaps base and variance, or writes to a neighbouring setting, is caught.
        for (const auto& [name, value, variance] : cases) {
            const auto* const changed = load<ParticleEmitter>(type, {{name, floatVar(12, 34)}});
            // The parentheses around the member access are required, because a call binds more
            // tightly than the ->* operator.
            EXPECT_EQ(12, (changed->*value)()) << name;
            EXPECT_EQ(34, (changed->*variance)()) << name;
        }
    }
}

// Three kinds of system are given the same image, two through "texture" and one through
// "displayFrame", and must end up with the same texture.
TEST_F(ParticleLoaderTest, ParticlesShowAFrameOrAPicture) {
    // A texture property may name a sprite frame.
    const auto* const engines =
        load<engine::ParticleSystemQuad>("CCParticleSystemQuad", {{"texture", texture("spark.png")}});
    const auto* const own = load<PyrelEngineParticleSystemQuad>("PyrelParticleSystem",
                                                                {{"displayFrame", spriteFrame("spark.png")}});
    const auto* const modular =
        load<OPX::OParticleSystem>("OParticleSystem", {{"texture", texture("spark.png")}});
    // This has to stop the test on failure: if no system had a texture, the comparisons below
    // would find equal nulls and pass.
    ASSERT_TRUE(engines->getTexture());
    EXPECT_EQ(engines->getTexture(), own->getTexture());
    EXPECT_EQ(engines->getTexture(), modular->getTexture());
    EXPECT_EQ("", log.text());

    // The property is given twice. The second image cannot be found, and the texture set by the
    // first must survive that failure while the log reports it.
    EXPECT_EQ(engines->getTexture(),
              load<ParticleEmitter>("CCParticleSystemQuad",
                                    {{"texture", texture("spark.png")}, {"texture", texture("missing.png")}})
                  ->getTexture());
    EXPECT_NE(std::string::npos, log.text().find("The texture of a particle system is missing\n"));
}

// The first load pairs each name with a fitting type and expects no complaint; the loop then gives
// known names a value of another type and expects exactly that complaint.
TEST_F(ParticleLoaderTest, ModularSystemsKnowTheirSettingsByNameAndType) {
    const auto* const system =
        load<OPX::OParticleSystem>("OParticleSystem", {{"PositionZ", floatValue(5)},
                                                       {"Rotation3D", floatXYZ(1, 2, 3)},
                                                       {"tag", integerLabeled(7)},
                                                       {"Looping", check(true)},
                                                       {"Prewarm", separatorCheck(true)},
                                                       {"RandomSeed", integer(1)},
                                                       {"ScalingMode", integerLabeled(1)},
                                                       {"SizeBySpeedModuleRange", floatXY(1, 2)},
                                                       {"UVModuleFrameNamePrefix", string("coin")},
                                                       {"MaterialFile", materialFile("a.material")},
                                                       {"InitialModuleSpeed", minMaxCurveData({})},
                                                       {"InitialModuleColor", minMaxGradientData({})},
                                                       {"EmissionModuleBurst", emissionData({{1, 2}})}});
    EXPECT_EQ(5, system->getPositionZ());
    EXPECT_EQ(3, system->getRotation3D().z);
    EXPECT_EQ(7, system->getTag());
    // The search is for this one word, so other messages in the log do not fail the test. The
    // properties without a getter check above are covered by this line alone.
    EXPECT_EQ(std::string::npos, log.text().find("Unexpected")) << log.text();

    // Looping, for example, was accepted as a check above and comes here as an integer.
    // ScalingMode likewise changes from a labelled integer to a string.
    for (const auto& [name, value] : Properties{{"Looping", integer(1)},
                                                {"LengthInSec", check(true)},
                                                {"MaterialFile", floatValue(1)},
                                                {"ScalingMode", string("1")},
                                                {"InitialModuleSpeed", minMaxGradientData({})}}) {
        load<OPX::OParticleSystem>("OParticleSystem", {{name, value}});
        EXPECT_NE(std::string::npos, log.text().find("Unexpected property: '" + name + "'!\n")) << name;
        // A refused property must not be kept as a custom property of the loader either, where it
        // would look like a setting that the scene's maker had added.
        EXPECT_TRUE(library->getNodeLoader("OParticleSystem")->getCustomProperties().empty()) << name;
    }
}

}  // namespace
}  // namespace lumora
