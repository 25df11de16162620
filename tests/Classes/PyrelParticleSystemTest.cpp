/*
 * Drives the particle system through JSON descriptions and property lists, and judges it by the
 * quads it fills and the colours it draws. Many tests patch a base description of one resting
 * particle, advance time by hand with run, and read the place, size, rotation or tile back from a
 * quad's corners with seen and tile. Because the test chooses the frame lengths, the expected
 * values can be worked out from the samples of the curves. Other tests draw into a small picture,
 * take the system out of the scene, or play the sample effects to their end.
 */
#include <cmath>
#include <set>

#include <nlohmann/json.hpp>

#include "Classes/effects/particles/NoiseModule.h"
#include "Classes/effects/particles/PyrelParticleSystemQuad.h"
#include "Classes/game/game.h"
#include "engine/files/FileUtils.h"
#include "engine/render/GLProgramState.h"
#include "engine/texture/TextureCache.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/SampleContent.h"

using namespace engine;
using nlohmann::json;

namespace {

/// What a particle's quad shows.
struct Seen {
    Vec2 centre;
    Size size;
    /// Degrees, clockwise.
    float rotation;
    Vertex topLeft;
};

testing::AssertionResult near(Vec2 actual, Vec2 expected) {
    // The tolerance is absolute, a hundredth of a point, and also serves for sizes that are passed
    // as vectors.
    if ((actual - expected).length() < 0.01f)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is at " << actual.x << ", " << actual.y;
}

/// Returns a curve that rises evenly from 0 to `end`.
json ramp(float end = 100) {
    json samples;
    // Both ends are included, which makes 101 samples, so the index is the percentage of the
    // lifetime: a particle at half its life reads sample 50, which is 50 for the default end and
    // 25 for ramp(50).
    for (int percent = 0; percent <= 100; percent++)
        samples.push_back(end * static_cast<float>(percent) / 100);
    return samples;
}

class PyrelParticleSystemTest : public PictureTest {
protected:
    PyrelParticleSystemTest() {
        folder.paint("dot.png", 16, 16, [](int, int) { return engine::white; });
        folder.paint("sheet.png", 32, 16, quarters(32, 16));
    }

    /// Returns the description of a burst of one white particle, 10 points square, that rests for a second.
    /// `changes` replaces keys of it, and removes those that it sets to null.
    static std::string describe(const json& changes) {
        json description = R"({"maxParticles": 1, "explosiveness_ratio": 1, "particleLifespan": 1,
            "positionType": 2, "mainTexture": "dot.png", "blendFuncSource": 1, "blendFuncDestination": 771,
            "startParticleSizeWidth": 10, "startParticleSizeHeight": 10,
            "startColorRed": 1, "startColorGreen": 1, "startColorBlue": 1, "startColorAlpha": 1,
            "finishColorRed": 1, "finishColorGreen": 1, "finishColorBlue": 1})"_json;
        // A merge patch treats null as removal and replaces arrays whole, so a test that passes a
        // curve gets exactly that curve.
        description.merge_patch(changes);
        return description.dump();
    }

    void make(const json& changes = json::object()) {
        system = PyrelParticleSystemQuad::createWithJsonString(describe(changes));
        // A failed ASSERT returns from this helper only, not from the test that called it.
        ASSERT_TRUE(system);
        // A system made from a string may come without a texture, which has to be loaded before
        // there are frames to show.
        if (!system->getTexture())
            system->autoUpdateTexture();
    }
    /// Makes a system whose frames are the tiles of "sheet.png".
    void makeWithSheet(const json& changes) {
        json keys = {{"mainTexture", "sheet.png"},
                     {"moduleFlag", 2},
                     {"tileX", 4},
                     {"tileY", 2},
                     {"frameCount", 8},
                     {"flipTileY", 1}};
        // The caller's keys come last and win, so a test can replace the frame count or the flip
        // of the default sheet.
        keys.update(changes);
        make(keys);
    }

    /// Updates the system and returns the number of live particles.
    int run(float dt) {
        system->update(dt);
        return system->getParticleCount();
    }

    Seen seen(int particle = 0) const {
        const Quad& quad = system->getQuads().at(particle);
        const auto place = [](const Vertex& vertex) { return Vec2(vertex.x, vertex.y); };
        // The two edges that start at the top left corner are enough to describe the quad, even
        // when it is rotated: their lengths are the size, and half of their sum leads from the
        // corner to the centre.
        const Vec2 across = place(quad.topRight) - place(quad.topLeft);
        const Vec2 down = place(quad.bottomLeft) - place(quad.topLeft);
        // atan2 measures counterclockwise, because y points up, so the angle is negated to give
        // clockwise degrees. A top edge that points straight up gives -90.
        return {place(quad.topLeft) + (across + down) * 0.5f,
                {across.length(), down.length()},
                -radiansToDegrees(std::atan2(across.y, across.x)),
                quad.topLeft};
    }
    /// Returns which tile of "sheet.png" a particle shows, counted from the top left.
    int tile(int particle = 0) const {
        const Tex2F corner = seen(particle).topLeft.texCoord;
        // A column is a quarter of the sheet wide and a row half of it high, and a row holds four
        // tiles. The corner (0.25, 0.5) therefore gives 1 + 4 = 5, the second tile of the lower
        // row. Rounding absorbs small errors in the coordinates.
        return static_cast<int>(std::lround(corner.u * 4 + corner.v * 8));
    }

    /// Draws the system in the middle of the picture and returns the colour there.
    Color3B drawnColor() {
        // The middle of the picture is (32, 32), so a resting particle 10 points wide covers the
        // pixel that is read.
        openPicture(64, 64);
        system->setPosition(32, 32);
        draw(system.get());
        return color(32, 32);
    }

    TestAssets folder;
    RefPtr<PyrelParticleSystemQuad> system;
};

// ---- Descriptions

TEST_F(PyrelParticleSystemTest, ReadsAFileOnceItIsValidAndAgainOnceAHotUpdateReplacesIt) {
    EXPECT_FALSE(PyrelParticleSystemQuad::createTextured("pop.json"));
    // A comment is not valid JSON, so this file exists but cannot be parsed. Neither this failure
    // nor the missing file before it may be remembered, since the next version has to load.
    folder.write("pop.json", "{ // no comments\n}");
    EXPECT_FALSE(PyrelParticleSystemQuad::createTextured("pop.json"));

    folder.write("pop.json", describe({{"maxParticles", 7}}));
    EXPECT_FALSE(PyrelParticleSystemQuad::createWithJsonFile("pop.json")->getTexture());
    // The file was read with 7 particles just above, so this change must go unnoticed: the
    // description below still says 7.
    folder.write("pop.json", describe({{"maxParticles", 9}}));
    system = PyrelParticleSystemQuad::createTextured("pop.json");
    EXPECT_EQ(system->getDescription(), "<PyrelParticleSystemQuad | Tag = -1, Total Particles = 7>");
    EXPECT_EQ(system->getSpriteFrameCount(), 1);

    folder.write("patch/pop.json", describe({{"maxParticles", 11}}));
    // The new search path goes in front, so the same name now leads to another file, and that one
    // has to be read in spite of the remembered one.
    FileUtils::getInstance()->addSearchPath(folder.path("patch"), true);
    system = PyrelParticleSystemQuad::createTextured("pop.json");
    EXPECT_EQ(system->getDescription(), "<PyrelParticleSystemQuad | Tag = -1, Total Particles = 11>");
}

TEST_F(PyrelParticleSystemTest, AMistakeInAFileIsNamedOnce) {
    LogCapture log;
    folder.write("boom.json", R"({"maxParticles": 5, "duration": 1,})");
    folder.write("star.json", R"({"maxParticles": "5", "mainTexture": null, "spinChangeLaw": [0, "1"]})");
    folder.write("dust.json", R"({"maxParticels": 5})");
    // The second round loads the same files again and must add no lines. The four expected lines
    // are one for boom.json, two for star.json and one for dust.json, in the order of loading.
    for (int i = 0; i < 2; i++) {
        PyrelParticleSystemQuad::createWithJsonFile("boom.json");
        PyrelParticleSystemQuad::createWithJsonFile("star.json");
        PyrelParticleSystemQuad::createWithJsonFile("dust.json");
    }
    const std::vector<std::string> lines = log.lines();
    ASSERT_EQ(lines.size(), 4) << log.text();
    EXPECT_TRUE(lines[0].starts_with("The effect \"boom.json\" cannot be used: ")) << lines[0];
    // Column 35 is the closing brace, which the trailing comma makes unexpected.
    EXPECT_TRUE(lines[0].find("line 1, column 35") != std::string::npos) << lines[0];
    // The number is written as a string, which is not converted. The null for "mainTexture" in the
    // same file is accepted without a line in the log.
    EXPECT_EQ(lines[1], "The effect \"star.json\" has no number in \"maxParticles\"");
    EXPECT_EQ(lines[2], "The effect \"star.json\" has no list of numbers in \"spinChangeLaw\"");
    // The key is misspelt in the file, so the effect counts as having no capacity.
    EXPECT_EQ(lines[3], "The effect \"dust.json\" shows nothing: it has no \"maxParticles\"");
}

TEST_F(PyrelParticleSystemTest, KeepsTheCapacityWithinBounds) {
    EXPECT_FALSE(PyrelParticleSystemQuad::createWithJsonString(R"({"maxParticles": -1})"));
    // A fraction is cut off, a huge number is limited to maxParticles, and a string counts as 0.
    // The null removes the key from the description, which also leaves a capacity of 0.
    const std::pair<json, int> cases[] = {
        {2.9, 2}, {1e30, ParticleEmitter::maxParticles}, {"5", 0}, {nullptr, 0}};
    for (const auto& [value, capacity] : cases) {
        make({{"maxParticles", value}});
        // The base description bursts with everything it has, so the count after one frame is the
        // capacity.
        EXPECT_EQ(run(0.1f), capacity) << value;
    }
}

TEST_F(PyrelParticleSystemTest, AShortCurveKeepsItsLastNumber) {
    // Sample 99 lies beyond the three numbers, so the last one, 50, holds: 10 + (30 - 10) * 50 % =
    // 20. An empty list, or a number in place of a list, leaves the width at its start of 10.
    const std::pair<json, float> cases[] = {{{0, 25, 50}, 20}, {json::array(), 10}, {100, 10}};
    for (const auto& [curve, width] : cases) {
        make({{"finishParticleSizeWidth", 30}, {"sizeWidthChangeLaw", curve}});
        // The frame stops just short of the lifespan of one second, at which the particle would be
        // gone.
        run(0.99f);
        EXPECT_FLOAT_EQ(seen().size.width, width) << curve;
    }
}

// ---- Emission

TEST_F(PyrelParticleSystemTest, EmitsSteadilyForItsDurationAndThenRemovesItself) {
    make({{"explosiveness_ratio", nullptr}, {"maxParticles", 100}, {"duration", 0.3}});
    system->setAutoRemoveOnFinish(true);
    scene->addChild(system.get());
    // A particle already ages in the update that emits it. The first 21 are thus a second old at
    // the fourth update and the next 21 at the fifth.
    EXPECT_EQ(run(0.25f), 21) << "85 in a second";
    // This update starts at 0.25, before the duration of 0.3 is over, so it still emits for its
    // full quarter of a second: 85 * 0.5 = 42.5, cut to 42. After it nothing more is emitted.
    EXPECT_EQ(run(0.25f), 42);
    EXPECT_EQ(run(0.25f), 42);
    EXPECT_EQ(run(0.25f), 21);
    // The end of the emission is not enough for the system to leave its parent; the last particle
    // has to die first.
    EXPECT_TRUE(system->getParent());
    EXPECT_EQ(run(0.25f), 0);
    EXPECT_FALSE(system->getParent());
}

TEST_F(PyrelParticleSystemTest, BurstsOnceEvenIfTheFirstFrameTakesNoTime) {
    make({{"maxParticles", 30}, {"explosiveness_ratio", 0.5}, {"duration", -1}});
    // Half of 30 particles come at once although no time has passed. The second frame must not
    // burst again, even though the duration of -1 lets the system run on.
    EXPECT_EQ(run(0), 15);
    EXPECT_EQ(run(0.1f), 15);
}

TEST_F(PyrelParticleSystemTest, ABurstFillsNoMoreThanTheCapacityAndAgainAfterARestart) {
    make({{"maxParticles", 10}, {"explosiveness_ratio", 3}});
    // A ratio of 3 asks for 30 particles, three times the capacity, and only 10 fit.
    EXPECT_EQ(run(0.6f), 10);
    system->resetSystem();
    EXPECT_EQ(run(0.6f), 10);
    // A new capacity starts the burst again without a call of resetSystem: by the end of the next
    // frame the old particles would be 1.2 seconds old and gone, yet 8 are alive.
    system->setTotalParticles(8);
    EXPECT_EQ(run(0.6f), 8);
    system->setTotalParticles(500);
    EXPECT_EQ(run(0.6f), 500);
    // The last index shows that the quads have grown along with the capacity.
    EXPECT_FLOAT_EQ(seen(499).size.width, 10);
}

TEST_F(PyrelParticleSystemTest, FreeParticlesAreSpreadAlongTheEmittersWay) {
    // A fifth of 5 particles makes a burst of one, which leaves room for the four that are added
    // later.
    make({{"positionType", 3}, {"maxParticles", 5}, {"explosiveness_ratio", 0.2}});
    system->setPosition(50, 0);
    run(0);
    system->setPosition(150, 0);
    system->addParticles(4);
    run(0);
    // Places are relative to the emitter, which has moved by 100. The first particle stayed where
    // it was born, at -100. The four new ones are spread over the way in steps of 100 / 4 = 25,
    // beginning at the emitter's new place.
    const float expected[] = {-100, 0, -25, -50, -75};
    for (int i = 0; i < 5; i++)
        EXPECT_TRUE(near(seen(i).centre, {expected[i], 0})) << i;
}

TEST_F(PyrelParticleSystemTest, AParticleThatMovesUpIntoAGapKeepsItsOwnAge) {
    make({{"maxParticles", 2},
          {"explosiveness_ratio", 0.5},
          {"finishParticleSizeWidth", 110},
          {"sizeWidthChangeLaw", ramp()}});
    // Only one particle is born in the burst. It is 0.75 seconds old when the second one joins it,
    // and passes its lifespan in the next frame.
    run(0.75f);
    system->addParticles(1);
    EXPECT_EQ(run(0.5f), 1);
    // The survivor is half a second old: 10 + (110 - 10) * 50 % = 60. Had it taken over the age of
    // the dead particle along with its place, the width would differ.
    EXPECT_FLOAT_EQ(seen().size.width, 60);
}

// ---- Motion

TEST_F(PyrelParticleSystemTest, EachForceMovesAParticleItsOwnWay) {
    // The place after two frames of a quarter of a second.
    const std::pair<json, Vec2> cases[] = {
        {{{"speed", 100}, {"angle", 90}}, {0, 50}},
        {{{"gravityx", 16}, {"gravityy", -32}}, {3, -6}},
        {{{"speed", 100}, {"radialAcceleration", 16}, {"tangentialAcceleration", 32}}, {51, 2}},
        {{{"speed", 100}, {"velocityAcc", 2}, {"velocityAccDamping", 2}}, {65, 0}},
        {{{"speed", 100}, {"velocityAcc", -4}}, {10, 0}},
        {{{"speedXOffset", ramp()}, {"speedYOffset", {8}}}, {18.75f, 4}},
        // The wind is at its samples 50 and 100; at twice the pace it comes round to 100 and 99; backwards it
        // is at 51 and 1.
        {{{"maxWindY", 16}, {"windOffset", ramp()}, {"windCycle", 0.5}, {"duration", -1}}, {0, 200}},
        {{{"maxWindY", 16}, {"windOffset", ramp()}, {"windCycle", 0.25}, {"duration", -1}}, {0, 299}},
        {{{"maxWindY", 16}, {"windOffset", ramp()}, {"windCycle", -0.5}, {"duration", -1}}, {0, 103}},
        // Without a cycle it is at 25, and stays there when the emission has ended.
        {{{"maxWindX", 16}, {"windOffset", ramp()}}, {75, 0}},
        {{{"emitterMode", 7}, {"startRadius", 40}, {"endRadius", 20}, {"rotatePerSecond", 180}}, {0, -30}},
        {{{"emitterMode", 1}, {"startRadius", 40}, {"endRadius", -1}, {"speed", 100}}, {-40, 0}},
        {{{"emitterMode", 1}, {"startRadius", 40}, {"rotationIsDir", true}, {"positionType", 0}}, {-20, 0}},
    };
    // The velocity changes before the place does, in each frame. Gravity of 16 makes the speed 4
    // and then 8, which moves the particle by 1 + 2 = 3. For the wind of 16 the factor 16 * 0.25 *
    // 0.25 is 1, so samples a and b move it by 2a + b: 50 and 100 give 200, 100 and 99 give 299,
    // 51 and 1 give 103, and 25 twice gives 75.
    for (const auto& [keys, place] : cases) {
        make(keys);
        // Two frames are needed because some forces depend on what came before. The radial and
        // tangential ones have no direction at the origin, so they act only in the second frame,
        // from (25, 0): 25 + 104 * 0.25 = 51 across and 32 * 0.25 * 0.25 = 2 up.
        run(0.25f);
        run(0.25f);
        // In the radius modes a particle sits opposite to its angle, so radius 40 at angle 0 is
        // (-40, 0). Halfway from 40 to 20, and after a quarter turn, it is at (0, -30). An end
        // radius of -1 keeps the start, and a missing one counts as 0. The message is cut short
        // because a ramp prints 101 numbers.
        EXPECT_TRUE(near(seen().centre, place)) << keys.dump().substr(0, 70);
    }
}

TEST_F(PyrelParticleSystemTest, ParticlesFlyAsFarOnAFastDisplay) {
    // Flies for half a second of play at either rate: 30 frames at 60 a second, or 60 frames at
    // 120.
    const auto fly = [this](const json& keys, int framesPerSecond) {
        make(keys);
        for (int frame = 0; frame < framesPerSecond / 2; frame++)
            run(1.0f / static_cast<float>(framesPerSecond));
        return seen().centre;
    };
    const json boost = {{"speed", 100}, {"velocityAcc", 4}, {"velocityAccDamping", 2}};
    const json noise = {{"moduleFlag", 8}, {"noise_frequency", 0.001}, {"noise_strength", 1000}};
    for (const json& keys : {boost, noise}) {
        const Vec2 usual = fly(keys, 60);
        // Without a real distance the comparison below would pass for a particle that never moves.
        EXPECT_GT(usual.length(), 20) << keys;
        // Smaller steps add up a little differently, so the two flights may differ by a twentieth
        // of the distance.
        EXPECT_LT(usual.distance(fly(keys, 120)), 0.05f * usual.length()) << keys;
    }
}

TEST_F(PyrelParticleSystemTest, DepthFollowsItsCurve) {
    make({{"maxParticles", 20},
          {"sourcePositionVariancez", 5},
          {"maxSpeendZOffset", 2},
          {"speedZOffset", {100}}});
    // The depths are random and may have either sign, so the largest distance from zero among the
    // 20 particles is compared with a range.
    const auto deepest = [&] {
        float depth = 0;
        for (int i = 0; i < 20; i++)
            depth = std::max(depth, std::abs(seen(i).topLeft.z));
        return depth;
    };
    run(0);
    // At birth the depth comes from the variance alone and reaches 5 at most. That the deepest of
    // 20 stays below 2 is very unlikely.
    EXPECT_NEAR(deepest(), 3.5f, 1.5f);
    run(0.5f);
    // The curve of 100 times the largest factor of 2 gives 100 in half a second, and the place of
    // birth adds up to 5, which makes the upper bound of 105.
    EXPECT_NEAR(deepest(), 75, 30);
}

TEST_F(PyrelParticleSystemTest, NoisePushesSixtyTimesASecond) {
    make({{"moduleFlag", 8 + 16},
          {"noise_frequency", 0.1},
          {"noise_octaves", 2},
          {"noise_lacunarity", 3},
          {"noise_persistence", 0.25},
          {"noise_strength", 50}});
    run(1.0f / 60);
    // The settings of the noise are shared by all its users, so the values of the description are
    // set before the expected push is computed. The empty argument is the origin, where the
    // particle was born.
    CurlNoise::SetCurlSettings({0.1f, 2, 3, 0.25f});
    const Vec3 push = CurlNoise::ComputeCurlWithoutObstacles({}) * 50;
    // A push close to zero would make the comparison below meaningless.
    EXPECT_GT(Vec2(push.x, push.y).length(), 1);
    // One frame of a sixtieth of a second moves the particle by the whole push, not by a sixtieth
    // of it.
    EXPECT_TRUE(near(seen().centre, {push.x, push.y}));

    EXPECT_FALSE(system->getModule(ParticleSystemModuleFlag::textureSheetAnimation));
    std::unique_ptr<ParticleSystemModule> second = std::make_unique<NoiseModule>();
    const ParticleSystemModule* const first = system->getModule(ParticleSystemModuleFlag::noise);
    // A system keeps one module of a kind: the one that came first stays in place, at the same
    // address.
    system->addModule(std::move(second));
    EXPECT_EQ(system->getModule(ParticleSystemModuleFlag::noise), first);
}

// ---- Looks

TEST_F(PyrelParticleSystemTest, SizesFollowTheirCurves) {
    // Sizes after half a second, at sample 50. A height from 10 to 50 at 25 % is 20. An end of -1
    // keeps the start. A curve at 200 % towards the missing end, which counts as 0, would give -10
    // and stops at 0. With a locked ratio the height follows the width, 30 * 5 / 10 = 15, and
    // where the width starts at 0 and gives no ratio, the height equals the width.
    const std::pair<json, Size> cases[] = {
        {{{"finishParticleSizeHeight", 50}, {"sizeHeightChangeLaw", ramp(50)}}, {10, 20}},
        {{{"finishParticleSizeWidth", -1}, {"sizeWidthChangeLaw", ramp()}}, {10, 10}},
        {{{"sizeWidthChangeLaw", ramp(400)}}, {0, 10}},
        {{{"lockAspectRatio", true}, {"startParticleSizeHeight", 30}, {"sizeWidthChangeLaw", ramp()}},
         {5, 15}},
        {{{"lockAspectRatio", true},
          {"startParticleSizeWidth", 0},
          {"finishParticleSizeWidth", 8},
          {"sizeWidthChangeLaw", ramp()}},
         {4, 4}},
    };
    for (const auto& [keys, size] : cases) {
        make(keys);
        run(0.5f);
        EXPECT_TRUE(near({seen().size.width, seen().size.height}, {size.width, size.height}))
            << keys.dump().substr(0, 70);
    }
}

TEST_F(PyrelParticleSystemTest, PropertyListsGiveItEvenChanges) {
    system = PyrelParticleSystemQuad::create({{"maxParticles", Value(10)},
                                              {"duration", Value(-1)},
                                              {"particleLifespan", Value(1)},
                                              {"startParticleSize", Value(10)},
                                              {"finishParticleSize", Value(20)},
                                              {"rotationEnd", Value(90)},
                                              {"startColorAlpha", Value(1)},
                                              {"textureFileName", Value("dot.png")}});
    // A first short frame emits the first particle at once, since 10 particles in a second make
    // one in 0.1 seconds. After the next frame that particle is exactly half a second old and 5
    // are alive.
    run(0.1f);
    ASSERT_EQ(run(0.4f), 5);
    // No curves are given, and yet each value is halfway: the size from 10 to 20, the rotation
    // from 0 to 90 and the alpha from 1 to 0.
    EXPECT_TRUE(near({seen().size.width, seen().size.height}, {15, 15}));
    EXPECT_NEAR(seen().rotation, 45, 0.01f);
    EXPECT_EQ(seen().topLeft.color.a, 127);
}

TEST_F(PyrelParticleSystemTest, RotationFollowsItsCurveOrTheDirection) {
    // Halfway from 10 to 110 is 60, and an end of -1 keeps the 10. With rotationIsDir the
    // direction replaces the curve and the start is added: straight up is -90, which gives -80,
    // and the diagonal of the last case is -45, which gives -35.
    const std::pair<json, float> cases[] = {
        {{{"rotationEnd", 110}}, 60},
        {{{"rotationEnd", -1}}, 10},
        {{{"rotationEnd", 110}, {"rotationIsDir", true}, {"speed", 1}, {"angle", 90}}, -80},
        // It goes from (0, -40) to (40, 0).
        {{{"rotationIsDir", true},
          {"emitterMode", 1},
          {"startRadius", 40},
          {"endRadius", -1},
          {"rotatePerSecond", 360}},
         -35},
    };
    // The pair is copied, because the keys that the cases share are added to it.
    for (auto [keys, rotation] : cases) {
        keys.update({{"rotationStart", 10}, {"spinChangeLaw", ramp()}});
        make(keys);
        // The first frame brings the circling particle to the place from which the second one
        // gives it a direction.
        run(0.25f);
        run(0.25f);
        EXPECT_NEAR(seen().rotation, rotation, 0.01f);
    }
}

TEST_F(PyrelParticleSystemTest, OnlyAlphaFollowsACurveWhichMayOvershoot) {
    // The colour is multiplied by alpha. Red is halfway to 0 by age alone, so with alpha at 75 %
    // it is 0.5 * 0.75 * 255, cut to 95, while the other channels are 191. At 300 % alpha ends at
    // 0. At -300 % it would be 4, and even the halved red then reaches 255, so the limit applies
    // after the multiplication.
    const std::pair<int, Color4B> cases[] = {
        {25, {95, 191, 191, 191}}, {300, {0, 0, 0, 0}}, {-300, {255, 255, 255, 255}}};
    for (const auto& [faded, expected] : cases) {
        make({{"finishColorRed", 0}, {"colorAChangeLaw", {faded}}});
        run(0.5f);
        EXPECT_EQ(seen().topLeft.color, expected) << faded;
    }
}

// ---- Frames

TEST_F(PyrelParticleSystemTest, ShowsTheTileThatItsAgeCallsFor) {
    // The tile after half a second.
    const std::pair<json, int> cases[] = {
        {{{"frameRate", 0}}, 0},
        {{{"frameRate", 0}, {"flipTileY", 0}}, 4},
        {{{"frameRate", 11}, {"flipTileY", 0}}, 1},
        {{{"frameRate", 5}, {"startFrame", 3}, {"frameCount", 4}}, 5},
        {{{"frameRate", 22}}, 3},
        {{{"frameRate", -1}, {"frameCount", 5}}, 2},
        {{{"frameRate", -1}}, 4},
        {{{"frameRate", -6}}, 0},
    };
    // A positive rate counts frames from the birth: 11 * 0.5 is frame 5, which is tile 1 when the
    // lower row comes first. With 4 frames from 3 on, frame 2 is tile 5. At 22 the count of 11
    // wraps round 8 frames to 3. A rate of -1 spreads the frames over the lifetime, so 5 of them
    // are at 2 and 8 are at 4. Rates of 0 and -6 stay on the first frame.
    for (const auto& [keys, expected] : cases) {
        makeWithSheet(keys);
        run(0.5f);
        EXPECT_EQ(tile(), expected) << keys;
        // The size is divided by the tiles of the sheet: 10 / 4 across and 10 / 2 down.
        EXPECT_EQ(seen().size, Size(2.5f, 5));
    }
}

TEST_F(PyrelParticleSystemTest, CanStartOnAnyTile) {
    makeWithSheet({{"maxParticles", 300}, {"useRandomStartFrame", true}});
    std::set<int> tiles;
    // The update stands in the loop's start, so it runs once. With 300 particles the chance that
    // one of the eight tiles is missing is negligible.
    for (int i = run(0) - 1; i >= 0; i--)
        tiles.insert(tile(i));
    EXPECT_EQ(tiles, (std::set{0, 1, 2, 3, 4, 5, 6, 7}));
}

TEST_F(PyrelParticleSystemTest, KeepsItsFirstTextureAndAtMostAHundredFrames) {
    makeWithSheet({{"frameCount", 2e9}});
    const Texture* const sheet = system->getTexture();
    // A later texture is ignored once the system has one.
    system->setTexture(Director::getInstance()->getTextureCache()->addImage("dot.png"));
    EXPECT_EQ(system->getTexture(), sheet);
    EXPECT_EQ(system->getSpriteFrameCount(), 100);
}

TEST_F(PyrelParticleSystemTest, PrefersASpriteFrameToTheStandInForMissingPictures) {
    EngineConfig::setDefaultEmptyPic("dot.png");
    Texture* const sheet = Director::getInstance()->getTextureCache()->addImage("sheet.png");
    SpriteFrameCache::getInstance()->addSpriteFrame(SpriteFrame::createWithTexture(sheet, {{16, 0}, {16, 8}}),
                                                    "leaf");
    make({{"mainTexture", "leaf"}, {"moduleFlag", 2}, {"tileX", 2}, {"tileY", 2}, {"frameCount", 4}});
    // A sprite frame is used whole, although the description asks for two by two tiles.
    EXPECT_EQ(system->getSpriteFrameCount(), 1);
    EXPECT_EQ(drawnColor(), green);
}

TEST_F(PyrelParticleSystemTest, DrawsNothingWithoutAFrame) {
    make({{"mainTexture", "nowhere.png"}, {"frameRate", 60}});
    EXPECT_EQ(drawnColor(), black);
    // The particle lives on without a picture; only the drawing is left out, and the background
    // stays black.
    EXPECT_EQ(system->getParticleCount(), 1);
}

// ---- Shaders

TEST_F(PyrelParticleSystemTest, DrawsWithTheShaderThatItAsksForOrElseThePlainOne) {
    {
        // The sample content is needed only while the shaders are loaded, and its scope ends
        // before the pictures are painted.
        const SampleContent shaders;
        game::createShaderGLProgram();
    }
    folder.paint("mask.png", 2, 2, [](int, int) { return Color4B{128, 128, 255, 255}; });
    // As a normal map the mask is flat. The light reaches it at about 55 degrees, on top of half its colour.
    const std::pair<int, int> cases[] = {{0, 255}, {1, 64}, {2, 255}, {3, 135}, {9, 255}};
    // Type 1 multiplies the white picture by the mask and by the colour power: 128 * 0.5 = 64.
    // Types 0 and 2 and the unknown 9 leave it white.
    for (const auto& [type, brightness] : cases) {
        make({{"shaderType", type}, {"alphaTexture", "mask.png"}, {"colorPower", 0.5}});
        EXPECT_NEAR(drawnColor().r, brightness, 2) << type;
    }

    make({{"shaderType", 1}, {"alphaTexture", "mask.png"}});
    system->SetColorPower(0.25f);
    // The system's own picture is white, so as a mask it changes nothing and the new colour power
    // alone remains: 255 * 0.25 is about 64.
    system->SetAlphaTexture(system->getTexture());
    EXPECT_NEAR(drawnColor().r, 64, 2);

    // A system that names no second texture gets neither its own picture nor the one of the system before.
    folder.paint("navy.png", 2, 2, [](int, int) { return Color4B{0, 0, 128, 255}; });
    for (const auto& [type, brightness] : {std::pair(1, 128), std::pair(3, 135)}) {
        make({{"shaderType", type}, {"alphaTexture", "navy.png"}});
        // The colour is of no interest here. Drawing puts the first system's second texture in
        // use, so that the next system could pick it up.
        drawnColor();
        make({{"shaderType", type}, {"mainTexture", "navy.png"}, {"colorPower", 1}});
        // With type 1 the blue of 128 comes through unchanged. Multiplied by a navy mask, be it
        // its own picture or the one of the system before, it would be about 64.
        EXPECT_NEAR(drawnColor().b, brightness, 2) << type;
    }
}

// ---- Leaving

TEST_F(PyrelParticleSystemTest, ASystemFromAFileEmptiesItselfAndTellsItsOwnerWhenItLeaves) {
    folder.write("pop.json", describe(json::object()));
    std::vector<std::string> returned;
    const auto countAfterLeaving = [&](PyrelParticleSystemQuad* leaver) {
        // The reference held here keeps the system alive after it has left the scene, so its
        // particles can still be counted.
        system = leaver;
        system->setCbOnExit([&](const std::string& file, auto*) { returned.push_back(file); });
        scene->addChild(system.get());
        run(0.1f);
        system->removeFromParent();
        return system->getParticleCount();
    };
    EXPECT_EQ(countAfterLeaving(PyrelParticleSystemQuad::createWithJsonFile("pop.json")), 0);
    EXPECT_EQ(countAfterLeaving(PyrelParticleSystemQuad::createWithJsonString(describe(json::object()))), 1);
    // Only the system that came from a file calls back, with the name it was loaded by. The one
    // made from a string also keeps its particle.
    EXPECT_EQ(returned, std::vector<std::string>{"pop.json"});
}

TEST_F(PyrelParticleSystemTest, ASystemFromAPropertyListTellsItsOwnerAsTheEnginesSystemsDo) {
    folder.write("pop.plist", R"(<plist><dict><key>maxParticles</key><integer>5</integer></dict></plist>)");
    system = PyrelParticleSystemQuad::create("pop.plist");
    ASSERT_TRUE(system);
    std::vector<std::string> returned;
    // The callback is set through the base class, as code does that knows only the engine's own
    // systems.
    ParticleSystem& base = *system;
    base.setCbOnExit([&](const std::string& file, auto*) { returned.push_back(file); });
    scene->addChild(system.get());
    system->removeFromParent();
    EXPECT_EQ(returned, std::vector<std::string>{"pop.plist"});
}

// ---- The sample content

TEST_F(PyrelParticleSystemTest, TheSampleEffectsShowSomethingAndEndInTime) {
    const SampleContent effects;
    const std::pair<float, std::vector<std::string>> secondsAndNames[] = {
        {0.75f,
         {"boom", "boomsky", "boomsmoke", "lboom", "big_cross_light", "pt_candy_27_1_1", "pt_candy_27_1_2",
          "pt_candy_27_g1", "pt_candy_15_s1", "pt_candy_15_s2", "pt_candy_15_s3", "pt_candy_15_s4",
          "pt_candy_15_s5"}},
        {1.15f, {"lboom1", "rianball_1", "pt_candy_27_g2"}},
        {1.5f, {"smoke_yellow2"}},
        {2.85f, {"rainball2", "rianball_3"}},
    };
    for (const auto& [seconds, names] : secondsAndNames) {
        for (const std::string& name : names) {
            SCOPED_TRACE(name);
            system = PyrelParticleSystemQuad::createTextured(name + ".json");
            ASSERT_TRUE(system && system->getTexture());
            // A tenth of a second has to be enough to show something. It is also part of the time
            // allowed below.
            ASSERT_GT(run(0.1f), 0);
            EXPECT_GT(seen().size.height, 10);
            EXPECT_GT(seen().topLeft.color.a, 100);
            // The rest of the time passes in frames of 0.05 seconds: for 0.75 that is 0.65 / 0.05
            // = 13. Rounding keeps an inexact quotient from losing a frame.
            for (long frame = std::lround((seconds - 0.1f) / 0.05f); frame > 0; frame--)
                run(0.05f);
            EXPECT_FALSE(system->isActive());
            EXPECT_EQ(system->getParticleCount(), 0);
        }
    }
}

}  // namespace
