/*
 * Tests particle systems from emission to pixels. The first part steps systems by hand and checks
 * particle counts, lifetimes and the corners of their quads, with expected values that follow from
 * rate, life and step length. The second part creates systems from property lists, including
 * damaged ones and embedded pictures. The last part draws single large particles and samples the
 * colours of their quarters. Several tests switch settings shared by the whole process, which have
 * to be set back before other tests run.
 */
#include <cstdlib>

#include "engine/base/Base64.h"
#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/render/Renderer.h"
#include "engine/texture/TextureCache.h"
#include "tests/engine/EngineTest.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

constexpr float tolerance = 0.01f;

/// Creates a system of identical, motionless particles that live for one second.
ParticleSystemQuad* makeSystem(int count) {
    // The result is not checked, although creation returns null for a count out of range, so
    // callers have to pass a small positive one.
    ParticleSystemQuad* const system = ParticleSystemQuad::createWithTotalParticles(count);
    system->setDuration(ParticleEmitter::endless);
    system->setLife(1);
    system->setEndSize(ParticleEmitter::sameAsStart);
    system->setStartColor({1, 1, 1, 1});
    system->setEndColor({1, 1, 1, 1});
    return system;
}

/// Returns the centre of the particle's quad in world coordinates.
Vec2 placeOf(const ParticleSystemQuad* system, size_t particle) {
    // Opposite corners are averaged, which gives the centre for turned quads and for quads of no
    // size as well.
    const Quad& quad = system->getQuads().at(particle);
    return system->convertToWorldSpace(
        Vec2(quad.bottomLeft.x + quad.topRight.x, quad.bottomLeft.y + quad.topRight.y) / 2);
}

class ParticleTest : public EngineTest {
protected:
    // These settings are static and would carry over into later tests. The destructor also runs
    // after a failed assertion has ended a test early.
    ~ParticleTest() override {
        EngineConfig::setParticleVisibleReset(false);
        EngineConfig::setParticleOpacity(false);
        EngineConfig::setParticleUpdateOptimize(false);
        EngineConfig::setCCBParticleUseEmitrate(false);
        ParticleSystem::setTotalParticleCountFactor(1);
    }

    ParticleSystemQuad* addSystem(int count) {
        ParticleSystemQuad* const system = makeSystem(count);
        scene->addChild(system);
        return system;
    }
};

// ---- Emission

TEST_F(ParticleTest, BearsAtTheEmissionRateUpToTheTotal) {
    ParticleSystemQuad* const system = addSystem(50);
    system->setEmissionRate(30);
    system->setLife(100);
    // One second at 30 per second bears 30, give or take one for rounding. A life of 100 seconds
    // keeps deaths out of the count.
    step(10, 0.1f);
    EXPECT_NEAR(system->getParticleCount(), 30, 1);
    // Another second would make 60, but the total of 50 stops it.
    step(10, 0.1f);
    EXPECT_TRUE(system->isFull());

    system->resetSystem();
    ParticleSystem::setTotalParticleCountFactor(0.5f);
    // Three seconds at 30 would bear 90, but the factor lowers the limit to 50 * 0.5 = 25.
    step(30, 0.1f);
    EXPECT_EQ(system->getParticleCount(), 25);
}

TEST_F(ParticleTest, StopsAfterItsDurationAndLetsTheLivingGoOn) {
    ParticleSystemQuad* const system = addSystem(50);
    system->setEmissionRate(20);
    // With a duration of zero a single update still emits: 20 * 0.1 = 2 particles.
    system->setDuration(0);
    step(1, 0.1f);
    EXPECT_FALSE(system->isActive());
    EXPECT_EQ(system->getParticleCount(), 2);
    // The two are at most 0.9 seconds old now and live for one second. The next two steps take
    // them past that.
    step(8, 0.1f);
    EXPECT_EQ(system->getParticleCount(), 2);
    step(2, 0.1f);
    EXPECT_EQ(system->getParticleCount(), 0);

    system->start();
    step(1, 0.1f);
    EXPECT_EQ(system->getParticleCount(), 2);
}

TEST_F(ParticleTest, ARestartedBurstIsCompleteAndWithoutThePreviousOne) {
    ParticleSystemQuad* const system = addSystem(10);
    system->setEmissionRate(1000);
    system->setDuration(0.05f);
    // The step is longer than the whole duration, yet the burst must fill all ten places.
    step(1, 0.1f);
    EXPECT_TRUE(system->isFull());
    system->start();
    // The old particles are gone at once, before any update has run.
    EXPECT_EQ(system->getParticleCount(), 0);
    step(1, 0.1f);
    EXPECT_TRUE(system->isFull());
}

TEST_F(ParticleTest, APauseIsNotMadeUpFor) {
    ParticleSystemQuad* const system = addSystem(100);
    system->setEmissionRate(10);
    system->pauseEmissions();
    // This second would have brought ten particles. After the pause 0.2 seconds yield about two,
    // so a result near twelve would mean that the pause was made up for.
    step(10, 0.1f);
    EXPECT_EQ(system->getParticleCount(), 0);
    system->resumeEmissions();
    step(2, 0.1f);
    EXPECT_LE(system->getParticleCount(), 3);
}

TEST_F(ParticleTest, TheFirstFrameMayFillTheSystem) {
    ParticleSystemQuad* const system = addSystem(40);
    system->setEmissionRate(20);
    // At 20 per second one frame would bring hardly any, so the 40 come from this switch.
    system->setEmitFirstFrameEnabled(true);
    step();
    EXPECT_EQ(system->getParticleCount(), 40);
}

TEST_F(ParticleTest, NeverBearsMoreThanItHasRoomFor) {
    const RefPtr<ParticleSystem> plain = ParticleSystem::createWithTotalParticles(5);
    // The plain system was created with room for five. Neither a higher total nor a large factor
    // may make it write past that.
    plain->setTotalParticles(100);
    plain->setLife(1);
    plain->setEmissionRate(1e6f);
    ParticleSystem::setTotalParticleCountFactor(50);
    plain->update(0.1f);
    EXPECT_EQ(plain->getParticleCount(), 5);
    plain->addParticles(3);
    EXPECT_EQ(plain->getParticleCount(), 5);

    EXPECT_EQ(ParticleSystemQuad::createWithTotalParticles(-1), nullptr);
    EXPECT_EQ(ParticleSystemQuad::createWithTotalParticles(1 << 30), nullptr);
}

TEST_F(ParticleTest, ANewTotalLimitsTheRestartedSystem) {
    ParticleSystemQuad* const system = addSystem(20);
    system->setEmissionRate(1000);
    step();
    // One default frame at 1000 per second gives 16 whole particles, fewer than the 20 there is
    // room for.
    ASSERT_EQ(system->getParticleCount(), 16);
    system->setTotalParticles(4);
    // A new total also sets the rate to total / life, here 4 / 1.
    EXPECT_FLOAT_EQ(system->getEmissionRate(), 4);
    // Two half seconds are a full life, so the 16 old particles are gone and the new limit
    // applies.
    step(2, 0.5f);
    EXPECT_LE(system->getParticleCount(), 4);

    // With this setting a new total leaves the rate alone, so it stays at 4 and has to be raised
    // by hand below.
    EngineConfig::setCCBParticleUseEmitrate(true);
    system->setTotalParticles(200);
    EXPECT_FLOAT_EQ(system->getEmissionRate(), 4);
    system->setEmissionRate(1e6f);
    step(2);
    // The total is far above the original 20, so this kind of system has to grow its storage,
    // unlike the plain one.
    EXPECT_EQ(system->getParticleCount(), 200);
}

// ---- Lifetime

TEST_F(ParticleTest, TheDeadLeaveTheLivingPacked) {
    struct Case {
        // A dead particle's place is taken by the last one, which must then be checked itself.
        // With lives {1, 9, 1, 9} the fourth moves into the first place and the third is dropped,
        // leaving speeds {4, 2}.
        std::vector<float> lives;
        std::vector<float> speedsLeft;
    };
    // Each particle's speed is its 1-based index, which identifies the survivors.
    const Case cases[] = {
        {{9, 1}, {1}},          {{1, 9}, {2}},       {{9, 1, 1}, {1}},       {{1, 1, 1}, {}},
        {{1, 9, 1, 9}, {4, 2}}, {{1, 1, 9, 1}, {3}}, {{9, 9, 9}, {1, 2, 3}},
    };
    for (const Case& item : cases) {
        const RefPtr<ParticleSystemQuad> system = makeSystem(4);
        for (size_t i = 0; i < item.lives.size(); i++) {
            system->setLife(item.lives[i]);
            system->setSpeed(static_cast<float>(i + 1));
            system->addParticles(1);
        }
        // Two seconds end the lives of 1 and spare those of 9.
        system->update(2);
        std::vector<float> speedsLeft;
        // A particle has flown twice its speed to the right by now, so halving x gives back the
        // speed that identifies it.
        for (int i = 0; i < system->getParticleCount(); i++)
            speedsLeft.push_back(std::round(placeOf(system.get(), i).x / 2));
        EXPECT_EQ(speedsLeft, item.speedsLeft) << testing::PrintToString(item.lives);
    }
}

TEST_F(ParticleTest, MayLeaveWithItsLastParticle) {
    ParticleSystemQuad* const system = addSystem(10);
    // The system may leave its parent during its own update. After 0.6 seconds its particles still
    // live and it has to stay; after 1.6 it must be gone.
    system->setAutoRemoveOnFinish(true);
    system->setEmissionRate(100);
    system->setDuration(0);
    step(2, 0.3f);
    EXPECT_EQ(scene->getChildrenCount(), 1u);
    step(2, 0.5f);
    EXPECT_EQ(scene->getChildrenCount(), 0u);
}

TEST_F(ParticleTest, KnowsTheSystemsInTheScene) {
    ParticleSystemQuad* const system = addSystem(10);
    EXPECT_EQ(ParticleSystem::getAllParticleSystems(), std::vector<ParticleSystem*>{system});
    // The list has to be up to date straight after removal, without a frame in between.
    system->removeFromParent();
    EXPECT_TRUE(ParticleSystem::getAllParticleSystems().empty());
}

TEST_F(ParticleTest, RestartsWhenShownIfTheConfigurationSaysSo) {
    ParticleSystemQuad* const system = addSystem(10);
    system->setVisible(false);
    EXPECT_TRUE(system->isActive());
    system->setVisible(true);

    // From here on hiding stops the system and showing restarts it, while setVisibleOnly() changes
    // the visibility without stopping it.
    EngineConfig::setParticleVisibleReset(true);
    system->setVisible(false);
    EXPECT_FALSE(system->isActive());
    system->setVisible(true);
    EXPECT_TRUE(system->isActive());
    system->setVisibleOnly(false);
    EXPECT_TRUE(system->isActive());
}

TEST_F(ParticleTest, HiddenSystemsMayRest) {
    ParticleSystemQuad* const system = addSystem(10);
    system->setEmissionRate(100);
    system->setVisible(false);
    // With this setting a hidden system skips its updates. Without it, one frame bears a single
    // particle at 100 per second, so the skipped frame is not made up for.
    EngineConfig::setParticleUpdateOptimize(true);
    step();
    EXPECT_EQ(system->getParticleCount(), 0);
    EngineConfig::setParticleUpdateOptimize(false);
    step();
    EXPECT_EQ(system->getParticleCount(), 1);
}

// ---- Motion and appearance

TEST_F(ParticleTest, FliesByGravityAndAcceleration) {
    struct Case {
        const char* name;
        Vec2 gravity;
        float radial;
        float tangential;
        Vec2 place;
    };
    // The positions after one second in ten steps, starting at (10, 0) with a speed of 100 to the right.
    const Case cases[] = {
        {"straight", {0, 0}, 0, 0, {110, 0}},
        {"falling", {0, -100}, 0, 0, {110, -55}},
        {"pushed away", {0, 0}, 100, 0, {165, 0}},
    };
    for (const Case& item : cases) {
        const RefPtr<ParticleSystemQuad> system = makeSystem(1);
        system->setLife(10);
        // A source away from the origin gives the radial push a direction from the very first
        // step.
        system->setSourcePosition({10, 0});
        system->setSpeed(100);
        system->setGravity(item.gravity);
        system->setRadialAccel(item.radial);
        system->setTangentialAccel(item.tangential);
        system->addParticles(1);
        // Each step changes the velocity before the position. Falling thus covers 100 * 0.1 * 0.1
        // * (1 + 2 + ... + 10) = 55, and the radial push adds the same 55 to 10 + 100.
        for (int i = 0; i < 10; i++)
            system->update(0.1f);
        const Vec2 place = placeOf(system.get(), 0);
        EXPECT_NEAR(place.x, item.place.x, tolerance) << item.name;
        EXPECT_NEAR(place.y, item.place.y, tolerance) << item.name;
    }
}

TEST_F(ParticleTest, TangentialAccelerationTurnsCounterClockwise) {
    const RefPtr<ParticleSystemQuad> system = makeSystem(1);
    system->setSourcePosition({10, 0});
    system->setTangentialAccel(10);
    system->addParticles(1);
    // The particle sits to the right of the origin, so the push goes up: a speed of 10 * 0.1 = 1
    // moves it by 0.1 in this step.
    system->update(0.1f);
    EXPECT_NEAR(placeOf(system.get(), 0).x, 10, tolerance);
    EXPECT_NEAR(placeOf(system.get(), 0).y, 0.1f, tolerance);
}

TEST_F(ParticleTest, CirclesInRadiusMode) {
    const RefPtr<ParticleSystemQuad> system = makeSystem(1);
    system->setEmitterMode(ParticleEmitter::radiusMode);
    system->setStartRadius(100);
    system->setEndRadius(50);
    system->setRotatePerSecond(180);
    system->addParticles(1);
    // Half of the life shrinks the radius from 100 to 75 and turns the particle by 90 degrees,
    // which puts it straight below the centre.
    system->update(0.5f);
    EXPECT_NEAR(placeOf(system.get(), 0).x, 0, tolerance);
    EXPECT_NEAR(placeOf(system.get(), 0).y, -75, tolerance);
}

TEST_F(ParticleTest, PositionTypesSayWhatTheLivingStayWith) {
    struct Case {
        int type;
        Vec2 place;
    };
    // The particle is born at (110, 0) in the world. Then the parent moves up by 30 and the system
    // right by 5. A free particle ignores both moves, a relative one follows the parent, and a
    // grouped one follows both.
    const Case cases[] = {
        {ParticleEmitter::positionFree, {110, 0}},
        {ParticleEmitter::positionRelative, {110, 30}},
        {ParticleEmitter::positionGrouped, {115, 30}},
    };
    for (const Case& item : cases) {
        const RefPtr<Node> parent = Node::create();
        parent->setPosition(100, 0);
        ParticleSystemQuad* const system = makeSystem(1);
        parent->addChild(system);
        system->setPositionType(item.type);
        system->setPosition(10, 0);
        system->addParticles(1);
        parent->setPosition(100, 30);
        system->setPosition(15, 0);
        // Places the quads anew without ageing the particle.
        system->updateWithNoTime();
        EXPECT_NEAR(placeOf(system, 0).x, item.place.x, tolerance) << item.type;
        EXPECT_NEAR(placeOf(system, 0).y, item.place.y, tolerance) << item.type;
    }
}

TEST_F(ParticleTest, ColoursAndSizeRunFromStartToEnd) {
    const RefPtr<ParticleSystemQuad> system = makeSystem(1);
    system->setStartColor({1, 0, 0.5f, 1});
    system->setEndColor({0, 1, 0.5f, 0});
    system->setStartSize(10);
    system->setEndSize(30);
    system->setTextureWithRect(nullptr, {0, 0, 8, 8}, false, {}, {8, 8});
    // Blue is zero in the node's colour, so it wipes out the particles' constant blue of 0.5.
    system->setColor({255, 255, 0});
    system->addParticles(1);
    system->update(0.25f);

    const Quad& quad = system->getQuads().front();
    // A quarter of the life has passed: red and alpha are 0.75 * 255, cut to 191, and green is
    // 0.25 * 255, cut to 63. The size is 10 + 0.25 * 20 = 15.
    EXPECT_EQ(quad.topLeft.color, (Color4B{191, 63, 0, 191}));
    EXPECT_NEAR(quad.topRight.x - quad.topLeft.x, 15, tolerance);
}

TEST_F(ParticleTest, FadesWithItsParentIfTheConfigurationSaysSo) {
    EngineConfig::setParticleOpacity(true);
    scene->setCascadeOpacityEnabled(true);
    ParticleSystemQuad* const system = addSystem(1);
    // Values that are set after the first opacity change must be preserved too.
    system->setStartColor({1, 0.5f, 0, 1});
    system->setBlendFunc(BlendFunc::nonPremultiplied);

    // At 99 the system blends additively, and at 100 it goes back to its own function.
    scene->setOpacity(99);
    EXPECT_TRUE(system->isBlendAdditive());
    // Writing back the temporary function must not replace the remembered one.
    system->setBlendFunc(system->getBlendFunc());
    scene->setOpacity(100);
    EXPECT_EQ(system->getBlendFunc(), BlendFunc::nonPremultiplied);

    // The vertex colours are also multiplied by the node's displayed opacity.
    scene->setOpacity(51);
    system->addParticles(1);
    system->updateWithNoTime();
    // An opacity of 51 is a fifth of 255. It applies once to the start colour and once to the
    // vertices, so red goes from 255 to 51 to 10.
    EXPECT_EQ(system->getQuads().front().topLeft.color.r, 255 / 5 / 5);
}

// ---- Property lists

class ParticleFileTest : public PictureTest {
protected:
    ParticleFileTest() {
        openPicture(100, 100);
        folder.paint("effects/dot.png", 4, 4, [](int, int) { return engine::red; });
    }

    /// Returns a property list for ten particles, with the given entries.
    static ValueMap describe(const ValueMap& entries) {
        ValueMap list = entries;
        // emplace() keeps an existing key, so a test's own entry wins over these defaults.
        list.emplace("maxParticles", Value(10));
        list.emplace("particleLifespan", Value(2.0f));
        return list;
    }

    /// Returns the image file in embedded form: a zlib stream with one stored block.
    std::string embed(const std::string& picture) const {
        const std::vector<uint8_t> bytes = FileUtils::getInstance()->getDataFromFile(picture);
        // A stored block holds its length in 16 bits, so the picture file has to be smaller than
        // 64 KiB.
        const auto length = static_cast<uint16_t>(bytes.size());
        std::vector<uint8_t> stream = {0x78, 0x01, 0x01};
        // The length is written low byte first, followed by its complement. A length of 0x0102
        // becomes 02 01 FD FE.
        for (const int part : {length & 255, length >> 8, ~length & 255, ~length >> 8 & 255})
            stream.push_back(static_cast<uint8_t>(part));
        stream.insert(stream.end(), bytes.begin(), bytes.end());
        // Adler-32 checksum of the uncompressed bytes, which ends the stream with its high byte
        // first.
        uint32_t low = 1, high = 0;
        for (const uint8_t byte : bytes) {
            low = (low + byte) % 65521;
            high = (high + low) % 65521;
        }
        for (const uint32_t part : {high >> 8, high & 255, low >> 8, low & 255})
            stream.push_back(static_cast<uint8_t>(part));
        return encodeBase64(stream.data(), stream.size());
    }

    TestAssets folder;
};

TEST_F(ParticleFileTest, ReadsBothModes) {
    const RefPtr<ParticleSystemQuad> flying = ParticleSystemQuad::create(describe({
        {"speed", Value(70.0f)},
        {"gravityy", Value("-9.5")},
        {"rotationIsDir", Value(true)},
        {"finishColorVarianceBlue", Value(0.25f)},
        {"sourcePositionx", Value(12)},
        {"blendFuncSource", Value(770)},
        {"blendFuncDestination", Value(1)},
    }));
    ASSERT_TRUE(flying);
    EXPECT_EQ(flying->getSpeed(), 70);
    EXPECT_EQ(flying->getGravity(), Vec2(0, -9.5f));
    EXPECT_TRUE(flying->getRotationIsDir());
    EXPECT_EQ(flying->getEndColorVar(), (Color4F{0, 0, 0.25f, 0}));
    EXPECT_EQ(flying->getPosition(), Vec2(12, 0));
    // The list gives no rate, so it follows from ten particles that live two seconds: 10 / 2 = 5.
    EXPECT_EQ(flying->getEmissionRate(), 5);
    EXPECT_TRUE(flying->isBlendAdditive());

    ValueMap circling = describe({{"emitterType", Value(1)}, {"maxRadius", Value(12.7f)}});
    EXPECT_EQ(ParticleSystemQuad::create(circling)->getStartRadius(), 12.7f);
    // With this key in the list the radius loses its fraction, so 12.7 becomes 12.
    circling.emplace("configName", Value("ring"));
    EXPECT_EQ(ParticleSystemQuad::create(circling)->getStartRadius(), 12);
}

TEST_F(ParticleFileTest, FindsTheTextureBesideTheFile) {
    // The second name has folders that do not exist here. Its last part has to be enough to find
    // the picture next to the property list.
    for (const char* const name : {"dot.png", "designed/elsewhere/dot.png"}) {
        FileUtils::getInstance()->writeValueMapToFile(describe({{"textureFileName", Value(name)}}),
                                                      folder.path() + "effects/burst.plist");
        const RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::create("effects/burst.plist");
        ASSERT_TRUE(system && system->getTexture()) << name;
        EXPECT_EQ(system->getTexture()->getPath(), folder.path() + "effects/dot.png");
    }
}

TEST_F(ParticleFileTest, TakesTheEmbeddedTextureWhenThereIsNoFile) {
    // Two lists in memory whose textures have the same name.
    folder.paint("wide.png", 8, 4, [](int, int) { return engine::blue; });
    // Both lists name the same missing file but embed pictures of different widths. A texture
    // cached under that name alone would give the second system the first one's width.
    for (const auto& [picture, width] : {std::pair("effects/dot.png", 4), std::pair("wide.png", 8)}) {
        const RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::create(
            describe({{"textureFileName", Value("gone.png")}, {"textureImageData", Value(embed(picture))}}));
        ASSERT_TRUE(system && system->getTexture()) << picture;
        EXPECT_EQ(system->getTexture()->getPixelsWide(), width);
    }
}

TEST_F(ParticleFileTest, RefusesDamagedLists) {
    const std::string embedded = embed("effects/dot.png");
    // Each list has one bad entry, and describe() supplies the rest. AAAA is valid base64 but no
    // zlib stream, and the last entry is cut off inside the stored block.
    const ValueMap damaged[] = {
        {{"emitterType", Value(2)}},           {{"maxParticles", Value(-5)}},
        {{"maxParticles", Value(2000000000)}}, {{"textureImageData", Value("no base64!")}},
        {{"textureImageData", Value("AAAA")}}, {{"textureImageData", Value(embedded.substr(0, 40))}},
    };
    for (const ValueMap& entries : damaged)
        EXPECT_EQ(ParticleSystemQuad::create(describe(entries)), nullptr) << entries.begin()->first;
}

TEST_F(ParticleFileTest, AFileThatShowsNothingIsNamed) {
    LogCapture log;
    // Writes the list over the same file each time and returns what was logged while loading it.
    // The checks compare the whole text, so nothing may be left from the round before.
    const auto mistakeIn = [&](const ValueMap& list) {
        FileUtils::getInstance()->writeValueMapToFile(list, folder.path() + "boom.plist");
        ParticleSystemQuad::create("boom.plist");
        return log.take();
    };
    const std::string effect = "The effect \"" + folder.path() + "boom.plist\" ";
    EXPECT_EQ(mistakeIn(describe({{"textureFileName", Value("gone.png")}})),
              effect + "has no picture \"gone.png\"\n");
    // Even with a default picture set, the log has to name the one that is missing.
    EngineConfig::setDefaultEmptyPic("effects/dot.png");
    EXPECT_EQ(mistakeIn(describe({{"textureFileName", Value("lost.png")}})),
              effect + "has no picture \"lost.png\"\n");
    // This setting is static too, and the fixture does not reset it.
    EngineConfig::setDefaultEmptyPic("");
    EXPECT_TRUE(mistakeIn(describe({{"emitterType", Value(2)}})).starts_with(effect + "shows nothing: "));
    // A list that names no picture is not a mistake.
    EXPECT_EQ(mistakeIn(describe({})), "");
}

TEST_F(ParticleFileTest, AMissingFileIsAnEmptySystem) {
    const RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::create("gone.plist");
    // A missing file gives a system without particles that can be drawn, whereas a damaged list
    // gives null.
    ASSERT_TRUE(system);
    draw(system.get(), 3);
    EXPECT_EQ(system->getParticleCount(), 0);
}

TEST_F(ParticleFileTest, TellsItsOwnerWhenItLeaves) {
    FileUtils::getInstance()->writeValueMapToFile(describe({}), folder.path() + "pooled.plist");
    const RefPtr<ParticleSystem> system = ParticleSystemQuad::create("pooled.plist");
    std::vector<std::string> left;
    EXPECT_FALSE(system->setCbOnExit([&](const std::string& file, ParticleSystem* leaving) {
        EXPECT_EQ(leaving, system.get());
        // The callback has to come before the system has stopped running.
        EXPECT_TRUE(leaving->isRunning());
        left.push_back(file);
        // Clearing the callback replaces the function that is running, so this comes last, after
        // its captures have been used. The second removal below then adds no entry.
        leaving->setCbOnExit(nullptr);
    }));
    const RefPtr<Node> layer = Node::create();
    draw(layer.get());
    layer->addChild(system.get());
    layer->removeChild(system.get());
    layer->addChild(system.get());
    layer->removeChild(system.get());
    EXPECT_EQ(left, std::vector<std::string>{"pooled.plist"});
}

// ---- Rendering

class ParticlePictureTest : public PictureTest {
protected:
    ParticlePictureTest() {
        // The 20 x 20 quarters pattern is stored rotated clockwise, at (10, 0) in the sprite sheet.
        folder.paint("sheet.png", 32, 32, [](int x, int y) {
            // Sheet pixel (10, 0) takes picture pixel (0, 19), the lower left corner, and (29, 0)
            // takes (0, 0), the upper left one. That is a clockwise quarter turn.
            const int pictureX = y, pictureY = 19 - (x - 10);
            // pictureX needs no lower bound, because it is the sheet's y.
            const bool inside = pictureX < 20 && pictureY >= 0 && pictureY < 20;
            return inside ? quarters(20, 20)(pictureX, pictureY) : nothing;
        });
        folder.paint("quarters.png", 20, 20, quarters(20, 20));
        openPicture(100, 100);
    }

    static Texture* load(const char* file) {
        return Director::getInstance()->getTextureCache()->addImage(file);
    }
    static SpriteFrame* turnedFrame(Vec2 offset = {}, const Size& untrimmed = {20, 20}) {
        return SpriteFrame::createWithTexture(load("sheet.png"), {10, 0, 20, 20}, true, offset, untrimmed);
    }

    /// Creates a system with one particle of 40 points, in the centre of the picture.
    static ParticleSystemQuad* makeParticle() {
        ParticleSystemQuad* const system = makeSystem(1);
        system->setPosition(50, 50);
        // A long life keeps the particle from changing visibly or dying during the drawn frames.
        system->setLife(100);
        system->setStartSize(40);
        system->addParticles(1);
        return system;
    }

    /// Returns the colours around the centre: upper left, upper right, lower left, lower right.
    std::vector<Color3B> aroundMiddle() {
        // The particle spans 30 to 70 in both directions, so these points are the middles of its
        // quarters.
        return {color(40, 60), color(60, 60), color(40, 40), color(60, 40)};
    }

    const std::vector<Color3B> upright{red, green, blue, white};
    TestAssets folder;
};

TEST_F(ParticlePictureTest, ShowsWholeAndTurnedPicturesAlike) {
    const RefPtr<ParticleSystemQuad> whole = makeParticle();
    whole->setTexture(load("quarters.png"));
    draw(whole.get());
    EXPECT_EQ(aroundMiddle(), upright);

    const RefPtr<ParticleSystemQuad> turned = makeParticle();
    turned->setDisplayFrame(turnedFrame());
    draw(turned.get());
    EXPECT_EQ(aroundMiddle(), upright);
}

TEST_F(ParticlePictureTest, AGrowingSystemKeepsItsFrame) {
    const RefPtr<ParticleSystemQuad> system = makeParticle();
    system->setDisplayFrame(turnedFrame());
    // There is room for one particle so far, so the quads have to grow, and the new one needs the
    // texture coordinates of the frame as well.
    system->setTotalParticles(2);
    // setTotalParticles() may have set a new rate. Zero makes sure that no particle appears but
    // the one added below.
    system->setEmissionRate(0);
    system->updateWithNoTime();
    // The second particle covers the first exactly, so the sampled colours are those of the new
    // quad.
    system->addParticles(1);
    draw(system.get());
    EXPECT_EQ(aroundMiddle(), upright);
}

TEST_F(ParticlePictureTest, SpinsClockwise) {
    const RefPtr<ParticleSystemQuad> system = makeSystem(1);
    system->setPosition(50, 50);
    system->setStartSize(40);
    // Start and end are equal, so the angle stays at 90 degrees through the whole life.
    system->setStartSpin(90);
    system->setEndSpin(90);
    system->setTexture(load("quarters.png"));
    system->addParticles(1);
    draw(system.get());
    // In a clockwise quarter turn the lower left blue moves to the upper left and the upper left
    // red to the upper right.
    EXPECT_EQ(aroundMiddle(), (std::vector<Color3B>{blue, red, white, green}));
}

TEST_F(ParticlePictureTest, TrimmedPicturesKeepTheirPlace) {
    // The frame is the right half of a 40 x 20 image, so the particle's left half stays empty.
    const RefPtr<ParticleSystemQuad> system = makeParticle();
    // The untrimmed image spans x from 30 to 70 and the frame fills its right half. That half is
    // red from 50 to 60 and green from 60 to 70.
    system->setDisplayFrame(turnedFrame({10, 0}, {40, 20}));
    draw(system.get());
    EXPECT_EQ(color(45, 60), black);
    EXPECT_EQ(color(55, 60), red);
    EXPECT_EQ(color(65, 60), green);
}

TEST_F(ParticlePictureTest, BlendsAsToldAndBatchesWithItsLike) {
    const RefPtr<Node> root = Node::create();
    root->addChild(makeSquare(0, 0, 100, blue));
    for (int i = 0; i < 2; i++) {
        ParticleSystemQuad* const system = makeParticle();
        system->setStartColor({1, 0, 0, 1});
        system->setTexture(load("quarters.png"));
        system->setBlendAdditive(true);
        root->addChild(system);
    }
    draw(root.get());
    // The sampled quarter is red. Added to the blue square it gives magenta, and the second
    // system's red is capped at 255.
    EXPECT_EQ(color(40, 60), (Color3B{255, 0, 255}));
    // One batch is for the square and one for both systems, which share texture and blending.
    EXPECT_EQ(renderer()->getDrawnBatches(), 2u);
}

TEST_F(ParticlePictureTest, FollowsItsFrameIntoMergedSheets) {
    SpriteFrameCache* const frames = SpriteFrameCache::getInstance();
    // Registers a sheet with a single 10 x 10 frame under the given name. The frame called star
    // thus exists in two sheets with different textures.
    const auto addSheet = [&](const char* sheet, const char* picture, const char* name) {
        ValueMap frame;
        frame["textureRect"] = Value("{{0,0},{10,10}}");
        frame["spriteOffset"] = Value("{0,0}");
        frame["textureRotated"] = Value(false);
        frame["spriteSourceSize"] = Value("{10,10}");
        ValueMap list;
        list["frames"].makeMap()[name] = Value(frame);
        frames->addSpriteFramesWithDictionary(list, load(picture), sheet);
    };
    addSheet("old.plist", "quarters.png", "star");
    addSheet("merged.plist", "sheet.png", "star");
    addSheet("other.plist", "sheet.png", "moon");

    const RefPtr<ParticleSystemQuad> system = makeParticle();
    // With false as the first argument the system does not take its picture from a frame, so the
    // reset leaves it without a texture.
    system->setParticlyKeyInfo(false, "star", {"old.plist"});
    system->resetTextureByKeyInfo({"merged.plist"});
    EXPECT_EQ(system->getTexture(), nullptr);

    system->setParticlyKeyInfo(true, "star", {"old.plist"});
    system->resetTextureByKeyInfo({"merged.plist"});
    EXPECT_EQ(system->getTexture(), load("sheet.png"));
    // This sheet has no star, so the system falls back to the one it was given, old.plist.
    system->resetTextureByKeyInfo({"other.plist"});
    EXPECT_EQ(system->getTexture(), load("quarters.png"));
}

}  // namespace
}  // namespace engine
