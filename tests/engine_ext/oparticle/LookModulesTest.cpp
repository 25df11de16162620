// The modules that change how particles are drawn: their sizes, colours and pictures.

#include <gmock/gmock.h>

#include <limits>

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/oparticle/modules/ColorBySpeedModule.h"
#include "engine_ext/oparticle/modules/ColorModule.h"
#include "engine_ext/oparticle/modules/SizeBySpeedModule.h"
#include "engine_ext/oparticle/modules/SizeModule.h"
#include "engine_ext/oparticle/modules/UVModule.h"
#include "tests/engine_ext/oparticle/ParticleSet.h"
#include "tests/engine_ext/oparticle/SampleCurves.h"
#include "tests/tools/TestColors.h"

namespace OPX {
namespace {

using engine::Color4B;
using testing::Each;
using testing::ElementsAre;

constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr float nan = std::numeric_limits<float>::quiet_NaN();

/// 20 particles. Number i has lived through i / 20 of its life and moves at a speed of i.
class LookModules : public testing::Test {
protected:
    static constexpr size_t count = 20;

    LookModules() : set_(count) {
        for (size_t i = 0; i < count; i++) {
            // The lifetime is what remains of a life and counts down, so the age is the share that
            // is already missing from the start lifetime.
            set_.particles.lifetime[i] = 1 - static_cast<float>(i) / count;
            set_.particles.velocity[i] = {0, static_cast<float>(i), 0};
        }
    }
    // Copies the values that the single updates need. The seed must come along, because a random
    // curve or gradient would otherwise pick another mixture than in the batch.
    ParticleSystemParticle particle(size_t i) const {
        ParticleSystemParticle particle;
        particle.velocity = set_.particles.velocity[i];
        particle.randomSeed = set_.particles.randomSeed[i];
        particle.lifetime = set_.particles.lifetime[i];
        particle.startLifetime = set_.particles.startLifetime[i];
        return particle;
    }

    ParticleSet set_;
};

TEST_F(LookModules, SizeFollowsAgeAndSpeed) {
    SizeModule byAge;
    byAge.curve = straight(1, 0);
    SizeBySpeedModule bySpeed;
    bySpeed.curve = straight(0, 2);
    bySpeed.range = {2, 12};
    set_.readOnlyState.globalScale = {0.5f, 0.5f, 0.5f};
    std::vector<float> sizes(count, 100);
    // Both modules multiply the sizes they find, so the second one works on the result of the
    // first.
    byAge.Update(set_.particles, sizes, 0, count);
    EXPECT_NEAR(sizes[5], 75, 1e-3f);
    bySpeed.Update(set_.readOnlyState, set_.particles, sizes, 1, count);
    EXPECT_NEAR(sizes[0], 100, 1e-3f);  // out of range of the second module
    EXPECT_NEAR(sizes[1], 0, 1e-3f);
    // At a scale of 0.5 the speed of 5 counts as 10, which is 0.8 of the way from 2 to 12. The
    // curve gives 1.6 there, on top of the 75 left by age.
    EXPECT_NEAR(sizes[5], 75 * 1.6f, 1e-3f);
    // The speed counts as 20, beyond the range, so the curve's last value of 2 applies.
    EXPECT_NEAR(sizes[10], 50 * 2, 1e-3f);
}

TEST_F(LookModules, SingleParticlesLookTheSame) {
    SizeModule sizeByAge;
    SizeBySpeedModule sizeBySpeed;
    sizeByAge.curve = sizeBySpeed.curve =
        minMaxCurve(MinMaxCurve::randomBetweenCurves, 1, {{0, 1}, {1, 5}}, {{0, 3}, {1, 0}});
    sizeBySpeed.range = {0, 20};
    ColorModule colorByAge;
    ColorBySpeedModule colorBySpeed;
    colorByAge.gradient.minMaxState = MinMaxGradient::randomBetweenGradients;
    colorByAge.gradient.minGradient.key[0] = {0, 0, 0, 255};
    colorByAge.gradient.maxGradient.key[1] = {0, 255, 0, 100};
    colorBySpeed.gradient = colorByAge.gradient;
    colorBySpeed.range = {0, 20};

    std::vector<float> sizes(count, 1);
    sizeByAge.Update(set_.particles, sizes, 0, count);
    sizeBySpeed.Update(set_.readOnlyState, set_.particles, sizes, 0, count);
    std::vector<Color4B> colors(count);
    colorByAge.Update(set_.particles, colors, 0, count);
    colorBySpeed.Update(set_.readOnlyState, set_.particles, colors, 0, count);
    for (size_t i = 0; i < count; i++) {
        // The single updates multiply as well, so they have to begin with the same size as the
        // batch.
        float size = 1;
        sizeByAge.UpdateSingle(particle(i), size);
        sizeBySpeed.UpdateSingle(set_.readOnlyState, particle(i), size);
        EXPECT_FLOAT_EQ(size, sizes[i]);
        Color4B color;
        colorByAge.UpdateSingle(particle(i), color);
        colorBySpeed.UpdateSingle(set_.readOnlyState, particle(i), color);
        // The two ways may round differently, so colours are allowed to differ by 2.
        EXPECT_NEAR(color.r, colors[i].r, 2);
        EXPECT_NEAR(color.a, colors[i].a, 2);
    }
}

TEST_F(LookModules, ColorsMultiply) {
    ColorModule module;
    module.gradient.maxColor = {255, 128, 0, 255};
    std::vector<Color4B> colors{engine::white, {100, 100, 100, 100}};
    module.Update(set_.particles, colors, 0, 2);
    // A channel of 255 leaves the other factor as it is: 100 * 128 / 255 is 50.
    EXPECT_THAT(colors, ElementsAre(Color4B{255, 128, 0, 255}, Color4B{100, 50, 0, 100}));

    module.gradient.minMaxState = MinMaxGradient::gradient;
    module.gradient.maxGradient.key[1] = {0, 0, 0, 0};
    colors.assign(count, engine::white);
    module.Update(set_.particles, colors, 0, count);
    EXPECT_EQ(colors[0], engine::white);
    // The gradient fades to nothing over the life. After a quarter of it, 255 * 0.75 = 191
    // remains.
    EXPECT_NEAR(colors[5].a, 191, 1);
    EXPECT_NEAR(colors[10].g, 127, 1);
}

TEST_F(LookModules, BadSettingsGiveTheEndsOfACurve) {
    SizeBySpeedModule module;
    module.curve = straight(2, 3);
    std::vector<float> sizes;
    const auto update = [&](engine::Vec2 range) {
        module.range = range;
        sizes.assign(3, 1);
        module.Update(set_.readOnlyState, set_.particles, sizes, 0, 3);
        return sizes;
    };
    // The range has no width. Speeds of 0 and 1 are not above it and take the start of the curve,
    // and a speed of 2 takes the end.
    EXPECT_THAT(update({1, 1}), ElementsAre(2, 2, 3));
    EXPECT_THAT(update({nan, nan}), Each(2));
    EXPECT_THAT(update({-infinity, infinity}), Each(2));

    SizeModule shrinking;
    shrinking.curve = constant(-1);
    shrinking.Update(set_.particles, sizes, 0, 3);
    // A negative factor counts as zero, so sizes do not turn negative.
    EXPECT_THAT(sizes, Each(0));

    // A burst can start particles that have no time to live.
    set_.particles.startLifetime[0] = set_.particles.lifetime[0] = 0;
    shrinking.curve = straight(5, 6);
    sizes = {1};
    shrinking.Update(set_.particles, sizes, 0, 1);
    EXPECT_THAT(sizes, Each(5));
}

TEST_F(LookModules, PicturesRunThroughTheWholeSheet) {
    UVModule module;
    module.frameOverTime = straight(0, 1);
    module.cycles = 2;
    std::vector<float> places(count);
    module.Update(set_.particles, places, 0, count);
    EXPECT_NEAR(places[5], 0.5f, 1e-5f);
    EXPECT_NEAR(places[15], 0.5f, 1e-5f);
    // Particle 17 has lived through 0.85 of its life. Two cycles make 1.7, of which the fraction
    // 0.7 is the place in the sheet.
    EXPECT_NEAR(places[17], 0.7f, 1e-5f);
}

TEST_F(LookModules, PicturesStayInTheirRow) {
    UVModule module;
    module.animationType = UVModule::singleRow;
    module.frameOverTime = straight(0, 1);
    module.randomRow = false;
    module.tilesX = 3;
    std::vector<float> places(count);
    for (module.tilesY = 1; module.tilesY < 100; module.tilesY++) {
        module.rowIndex = module.tilesY / 2;
        module.Update(set_.particles, places, 0, count);
        for (const float place : places)
            ASSERT_EQ(static_cast<int>(place * static_cast<float>(module.tilesY) + 1e-4f), module.rowIndex);
    }
    module.randomRow = true;
    module.tilesY = 4;
    module.Update(set_.particles, places, 0, count);
    const std::vector<float> before = places;
    // A random row must belong to the particle and not to its age, or its picture would jump
    // between rows during its life.
    set_.setAge(0);
    module.Update(set_.particles, places, 0, count);
    std::set<int> rows;
    for (size_t i = 0; i < count; i++) {
        rows.insert(static_cast<int>(places[i] * 4));
        EXPECT_EQ(static_cast<int>(places[i] * 4), static_cast<int>(before[i] * 4));
    }
    EXPECT_EQ(rows, (std::set<int>{0, 1, 2, 3}));
}

TEST_F(LookModules, PicturesOfASheetWithoutTilesAreOne) {
    UVModule module;
    module.animationType = UVModule::singleRow;
    module.tilesX = 0;
    module.tilesY = -5;
    module.rowIndex = 7;
    int columns = 0, rows = 0;
    module.GetNumTiles(columns, rows);
    // Zero and negative numbers of tiles count as 1, which also leaves the row index 7 without a
    // row of its own.
    EXPECT_EQ(columns, 1);
    EXPECT_EQ(rows, 1);
    for (const bool randomRow : {false, true}) {
        module.randomRow = randomRow;
        // Starting at -1 makes a place that was not written fail the check below.
        std::vector<float> places(count, -1);
        module.Update(set_.particles, places, 0, count);
        EXPECT_THAT(places, Each(testing::AllOf(testing::Ge(0), testing::Lt(1))));
    }
}

TEST(UVModule, CollectsTheFramesThatExist) {
    auto* const cache = engine::SpriteFrameCache::getInstance();
    for (const int number : {1, 2, 4}) {
        const engine::Rect rect(0, 0, static_cast<float>(number), 8);
        cache->addSpriteFrame(engine::SpriteFrame::createWithTexture(nullptr, rect, false, {}, {8, 8}),
                              "star" + std::to_string(number) + ".png");
    }
    UVModule module;
    module.mode = UVModule::frameNames;
    module.frameNamePrefix = "star";
    module.frameStartIndex = 1;
    module.frameEndIndex = 1;
    std::vector<OPX_PARTICLEQUAD_VERTEX_INFO> frames(7);
    module.RefreshFrames(frames);
    // A range of a single index leaves the list as it was. The refresh stays pending, so the next
    // call collects the frames without being marked again.
    EXPECT_EQ(frames.size(), 7);

    // The end belongs to the range, so a counter of the same type would overflow after it. The
    // missing number 3 is skipped, not taken as the end.
    module.frameEndIndex = std::numeric_limits<int32_t>::max();
    module.RefreshFrames(frames);
    ASSERT_EQ(frames.size(), 3);
    // Both edges of a centred picture are as far from its centre.
    EXPECT_FLOAT_EQ(frames[2].left, 0.5f);
    // The third frame is star4, which is 4 wide in a picture of 8, so its edges lie at half the
    // distance from the centre to the border.
    EXPECT_FLOAT_EQ(frames[2].right, 0.5f);

    frames.clear();
    // The frames have been collected and nothing has changed since, so the call does not fill the
    // list again.
    module.RefreshFrames(frames);
    EXPECT_TRUE(frames.empty());
}

TEST(UVModule, PrefersTheSheetOfTheSystemsOwnPicture) {
    auto* const cache = engine::SpriteFrameCache::getInstance();
    // Only the addresses of the textures are compared, so empty ones are enough.
    const engine::RefPtr<engine::Texture> textures[] = {engine::adopt(new engine::Texture()),
                                                        engine::adopt(new engine::Texture())};
    for (const auto& texture : textures) {
        const engine::ValueMap frame{{"textureRect", engine::Value("{{0,0},{4,4}}")},
                                     {"spriteSourceSize", engine::Value("{4,4}")}};
        engine::ValueMap frames{{"comet1.png", engine::Value(frame)}, {"comet2.png", engine::Value(frame)}};
        // Both sheets use the same names, but only the first one has the third frame. This decides
        // below which sheet can serve the whole range.
        if (texture == textures[0])
            frames["comet3.png"] = engine::Value(frame);
        cache->addSpriteFramesWithDictionary({{"frames", engine::Value(frames)}}, texture.get(),
                                             texture == textures[0] ? "first" : "second");
    }
    UVModule module;
    module.enabled = true;
    module.mode = UVModule::frameNames;
    module.frameNamePrefix = "comet";
    module.frameStartIndex = 1;
    module.frameEndIndex = 2;
    std::vector<OPX_PARTICLEQUAD_VERTEX_INFO> frames;
    module.RefreshFrames(frames, "second");
    EXPECT_EQ(module.getFramesTexture(), textures[1].get());

    module.frameEndIndex = 3;
    // The new range takes effect only if the list is marked, since the frames were already
    // collected above.
    module.framesDirty = true;
    module.RefreshFrames(frames, "second");
    EXPECT_EQ(frames.size(), 3) << "the second sheet does not have all";
    EXPECT_EQ(module.getFramesTexture(), textures[0].get());
    // The cache is shared by the whole process, so the frames would otherwise remain for later
    // tests.
    cache->removeSpriteFrames();
}

}  // namespace
}  // namespace OPX
