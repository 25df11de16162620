/*
 * Checks the corners and texture coordinates that are computed for one particle, without a
 * renderer or a scene, and the order into which particles are sorted. The fixture holds the inputs
 * as plain fields; a test changes some of them and calls draw, which computes the quad anew from
 * their present values. Settings therefore persist from one check to the next within a test.
 */
#include "engine_ext/oparticle/render/ParticleGeometry.h"

#include <gmock/gmock.h>

#include "engine_ext/oparticle/render/ParticleSort.h"

namespace OPX {
namespace {

using engine::Vec3;

/// One particle of size 2 at the origin, and the settings that it is drawn with.
class ParticleGeometryTest : public testing::Test {
protected:
    ParticleGeometryTest() {
        particles.array_resize(1);
        particles.position[0] = particles.velocity[0] = particles.animatedVelocity[0] = {};
        particles.rotation[0] = 0;
        looks.sizes = {2};
        looks.colors = {{}};
        input.world = engine::Mat4::identity;
        input.eye = {0, 0, 1000};
        input.vertexInfo = &picture;
        input.useVertexInfo = true;
    }

    // Overwrites the fixture's quad and returns a reference to it, so a result that is needed
    // after the next call must be copied.
    const engine::Quad& draw() {
        GenerateParticleGeometry(&quad, input, renderer, particles, looks);
        return quad;
    }

    OPX_PARTICLEQUAD_VERTEX_INFO picture;
    ParticleSystemGeomConstInputData input;
    ParticleSystemRendererData renderer;
    ParticleSystemParticles particles;
    ParticleSystemParticlesTempData looks;
    engine::Quad quad;
};

void expectCorner(const engine::Vertex& corner, Vec3 place) {
    EXPECT_NEAR(corner.x, place.x, 1e-4f);
    EXPECT_NEAR(corner.y, place.y, 1e-4f);
    EXPECT_NEAR(corner.z, place.z, 1e-4f);
}

TEST_F(ParticleGeometryTest, BillboardsHaveThePicturesShapeAndTurnClockwise) {
    picture.left = 0.5f;
    picture.right = 1.5f;
    picture.top = 0.25f;
    // The edges are factors of half the size, which is 1 here: the left edge lies at -0.5 and the
    // top at 0.25, while the bottom keeps its full -1.
    expectCorner(draw().topLeft, {-0.5f, 0.25f, 0});
    expectCorner(draw().bottomRight, {1.5f, -1, 0});
    particles.rotation[0] = 90;
    // A clockwise quarter turn takes (x, y) to (y, -x), so (-0.5, 0.25) comes to (0.25, 0.5).
    expectCorner(draw().topLeft, {0.25f, 0.5f, 0});
    expectCorner(draw().bottomRight, {-1, -1.5f, 0});
    input.useVertexInfo = false;
    expectCorner(draw().topLeft, {1, 1, 0});
}

TEST_F(ParticleGeometryTest, BillboardsFollowTheNodeButKeepTheirAngle) {
    particles.position[0] = {10, 0, 0};
    input.world = engine::Mat4::translation(100, 0, 0) * engine::Mat4::rotation({0, 0, 90});
    input.scale = {3, 1, 1};
    // The node's turn takes (10, 0) to (0, 10), and its translation takes that to (100, 10). The
    // quad itself stays upright and is only widened by the scale: half of its width is 3, half of
    // its height 1.
    expectCorner(draw().topLeft, {97, 11, 0});
    expectCorner(draw().bottomRight, {103, 9, 0});
}

TEST_F(ParticleGeometryTest, StretchedParticlesTrailBehindTheirMotion) {
    renderer.m_RenderMode = RenderStretch;
    renderer.m_VelocityScale = 0.5f;
    renderer.m_LengthScale = 3;
    particles.velocity[0] = {6, 0, 0};
    particles.animatedVelocity[0] = {4, 0, 0};
    // 0.5 for each of 10 units of speed, and 3 for each of 2 units of size.
    expectCorner(draw().topLeft, {0, -1, 0});
    // The left edge of the picture lies at the particle, and the right edge trails 5 + 6 = 11
    // units behind it. Half the size, 1, goes to either side of the path.
    expectCorner(draw().bottomLeft, {0, 1, 0});
    expectCorner(draw().topRight, {-11, -1, 0});
    expectCorner(draw().bottomRight, {-11, 1, 0});

    // Trimming takes its part of the length.
    picture.left = 0;
    expectCorner(draw().topLeft, {-5.5f, -1, 0});

    particles.velocity[0] = particles.animatedVelocity[0] = {};
    // Without motion there is no direction to stretch in, so the quad shrinks to a point, although
    // the size alone would give it a length of 6.
    expectCorner(draw().topLeft, {0, 0, 0});
    expectCorner(draw().bottomRight, {0, 0, 0});
}

TEST_F(ParticleGeometryTest, StretchedParticlesMayBeFlipped) {
    renderer.m_RenderMode = RenderStretch;
    renderer.m_LengthScale = 3;
    particles.velocity[0] = {3, 4, 0};
    // This has to be a copy, as the next draw writes to the same quad. The check below makes sure
    // that there is a real extent to mirror.
    const engine::Quad plain = draw();
    EXPECT_GT(std::abs(plain.topRight.x), 1);
    particles.velocity[0] = {-3, 4, 0};
    input.scale = {-1, 1, 1};
    draw();
    // Turning the motion round alone would also exchange the two long sides. The negative scale
    // must undo that, so that top and bottom stay where a mirror shows them.
    expectCorner(quad.topLeft, {-plain.topLeft.x, plain.topLeft.y, 0});
    expectCorner(quad.bottomLeft, {-plain.bottomLeft.x, plain.bottomLeft.y, 0});
    expectCorner(quad.topRight, {-plain.topRight.x, plain.topRight.y, 0});
}

TEST_F(ParticleGeometryTest, FlatParticlesStandOnACorner) {
    renderer.m_RenderMode = RenderVerticalBillboard;
    // The corners are 1 away from the middle, so it is the diagonal that measures 2, not the side.
    // The tilt of 0.01371 is far above the tolerance and thus part of the expected shape.
    expectCorner(draw().topLeft, {0.99991f, 0.01371f, 0});
    expectCorner(draw().topRight, {-0.01371f, 0.99991f, 0});
    renderer.m_RenderMode = RenderHorizontalBillboard;
    expectCorner(draw().topLeft, {-0.99991f, 0, 0.01371f});
    expectCorner(draw().bottomLeft, {-0.01371f, 0, -0.99991f});
}

TEST_F(ParticleGeometryTest, AnimatedParticlesShowTheirTile) {
    input.useVertexInfo = false;
    input.tilesX = 3;
    input.tilesY = 2;
    // The place is multiplied by the 6 tiles, cut to a whole number and kept within 0 to 5. So 0.4
    // gives 2.4, tile 2, the last of the first row; 0.6 gives 3.6, tile 3, the first of the second
    // row. Huge places end at the last tile, negative ones and NaN at the first.
    const struct {
        float place;
        int column;
        int row;
    } cases[] = {{0, 0, 0}, {0.4f, 2, 0}, {0.6f, 0, 1}, {1, 2, 1}, {1e30f, 2, 1}, {-1, 0, 0}, {NAN, 0, 0}};
    for (const auto& item : cases) {
        looks.sheetIndex = {item.place};
        EXPECT_FLOAT_EQ(draw().topLeft.texCoord.u, item.column / 3.0f) << item.place;
        EXPECT_FLOAT_EQ(draw().topLeft.texCoord.v, item.row / 2.0f) << item.place;
        EXPECT_FLOAT_EQ(draw().bottomRight.texCoord.u, (item.column + 1) / 3.0f) << item.place;
        EXPECT_FLOAT_EQ(draw().bottomRight.texCoord.v, (item.row + 1) / 2.0f) << item.place;
    }

    // The first tile of a row, where 7 / 12 * 108 is a little less than 63.
    input.tilesX = 9;
    input.tilesY = 12;
    looks.sheetIndex = {7 / 12.0f};
    // Tile 63 is the first of its row, as 63 = 7 * 9. Cutting a slightly smaller product to 62
    // would show column 8 instead.
    EXPECT_EQ(draw().topLeft.texCoord.u, 0);
}

TEST_F(ParticleGeometryTest, AnimatedParticlesShowTheirFrame) {
    input.isFrameAnimation = true;
    looks.sheetIndex = {0.5f};
    picture.uvTopLeft = {0.75f, 0};
    EXPECT_EQ(draw().topLeft.texCoord.u, 0.75f) << "no frame has been found";

    renderer.m_Frames.resize(3);
    for (int i = 0; i < 3; i++)
        renderer.m_Frames[i].uvTopLeft.u = static_cast<float>(i);
    // Each frame's u is its index. Of three frames, 0.5 gives 1.5, thus 1, and 0.99 gives 2.97,
    // thus 2; a place of 1 must not run past the last frame.
    for (const auto& [place, frame] : {std::pair(0.5f, 1), {0.99f, 2}, {1.0f, 2}, {NAN, 0}}) {
        looks.sheetIndex = {place};
        EXPECT_EQ(draw().topLeft.texCoord.u, frame) << place;
    }
}

TEST(ParticleSortTest, ReordersTheParticles) {
    const dynamic_array<Vec3> places{{9, 0, 0}, {9, 0, 7}, {9, 0, -1}, {9, 0, 0}, {9, 0, 2}};
    // Depth sorts by ascending z, and the particles 0 and 3, which have the same z, keep their
    // order. The age follows from the lifetime that is left: the youngest has 5 of 5 seconds, the
    // oldest 1. An unknown mode changes nothing.
    const struct {
        int mode;
        std::array<uint32_t, 5> order;
    } cases[] = {{SortNone, {0, 1, 2, 3, 4}},
                 {SortByDepth, {2, 0, 3, 4, 1}},
                 {SortYoungestFirst, {1, 4, 2, 0, 3}},
                 {SortOldestFirst, {3, 0, 2, 4, 1}},
                 {SortOldestFirst + 1, {0, 1, 2, 3, 4}}};
    for (const auto& item : cases) {
        ParticleSystemParticles particles;
        particles.array_resize(5);
        particles.position = places;
        particles.startLifetime = {5, 5, 5, 5, 5};
        particles.lifetime = {2, 5, 3, 1, 4};
        // The seeds are the original indices, so that they spell out the new order after sorting.
        particles.randomSeed = {0, 1, 2, 3, 4};
        std::vector<ParticleSort> order;
        Sort(engine::Mat4::translation(0, 0, 50), particles, item.mode, order);
        EXPECT_THAT(particles.randomSeed, testing::ElementsAreArray(item.order)) << item.mode;
        EXPECT_EQ(particles.position[1], places[item.order[1]]) << "every attribute moves along";
    }
}

}  // namespace
}  // namespace OPX
