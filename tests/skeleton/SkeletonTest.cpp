/*
 * Poses small skeletons parsed from text and compares bone origins, attachment vertices and
 * texture coordinates with fixed numbers. A test writes to the pose that getPose() returns, and a
 * changed bone reaches the matrices, and through them the vertices, once updateMatrices() has run.
 * Changes of slot or skin show in getAttachment() without that step. The y axis points up.
 */
#include "skeleton/Skeleton.h"

#include "tests/skeleton/SkeletonFixture.h"

namespace skeleton {

namespace {

using engine::Vec2;

// Each message prints the other coordinate, so that a failure on one axis still reveals the whole
// point.
void expectNear(Vec2 actual, Vec2 expected) {
    EXPECT_NEAR(actual.x, expected.x, 1e-3) << actual.y;
    EXPECT_NEAR(actual.y, expected.y, 1e-3) << actual.x;
}

std::vector<Vec2> verticesOf(const Skeleton& skeleton, uint16_t slot) {
    std::vector<Vec2> vertices;
    skeleton.computeVertices(*skeleton.getAttachment(slot), &vertices);
    return vertices;
}

}  // namespace

TEST(SkeletonTest, BonesCarryTheirChildrenAndTurnClockwise) {
    Skeleton skeleton(readSkeleton(armSkeleton).get());
    expectNear(skeleton.getBoneMatrix(1).origin, {20, 0});

    // A clockwise quarter turn sends +x to -y. The child's offset along x, doubled by the scale,
    // therefore points 20 down, and the child's own (0, 5) ends up 5 to the right of its origin.
    skeleton.getPose().bones[0].rotation = 90;
    skeleton.getPose().bones[0].scale = {2, 1};
    skeleton.updateMatrices();
    expectNear(skeleton.getBoneMatrix(1).origin, {10, -20});
    expectNear(skeleton.getBoneMatrix(1).apply({0, 5}), {15, -20});

    // No updateMatrices() follows, so the reset has to refresh the matrices as well.
    skeleton.setToSetupPose();
    expectNear(skeleton.getBoneMatrix(1).origin, {20, 0});
}

TEST(SkeletonTest, ScaleMultipliesLengths) {
    const Skeleton skeleton(readSkeleton(armSkeleton, 3).get());
    expectNear(skeleton.getBoneMatrix(1).origin, {60, 0});
    expectNear(verticesOf(skeleton, 1)[0], {45, 15});

    // Keys of an animation need the factor too: the key at time 0 holds (1, 2), which becomes (3,
    // 6).
    const engine::RefPtr<SkeletonData> moved = readSkeleton(R"(
        "bones": [{"name": "a"}],
        "animations": [{"name": "x", "bones": [{"bone": "a", "position": [[0, 1, 2]]}]}])",
                                                            3);
    Pose pose = moved->setupPose;
    moved->animations[0].apply(0, &pose);
    EXPECT_EQ(pose.bones[0].position, engine::Vec2(3, 6));
}

TEST(SkeletonTest, ShowsTrimmedAndRotatedPicturesWhereTheyBelong) {
    Skeleton skeleton(readSkeleton(armSkeleton).get());
    const uint16_t quarter = 2;
    skeleton.getPose().slots[1].attachment = quarter;
    // The image is 20 x 20 points, centred on (20, 0), and trimmed to its lower right quarter.
    expectNear(verticesOf(skeleton, 1)[0], {20, 0});
    // Corner 0 is the upper left and corner 2 the lower right. The whole image spans x from 10 to
    // 30 and y from -10 to 10, which leaves (20, 0) to (30, -10) for the quarter.
    expectNear(verticesOf(skeleton, 1)[2], {30, -10});
    EXPECT_FLOAT_EQ(skeleton.getAttachment(1)->texCoords[0].u, 0.2f);

    skeleton.setSlotsToSetupPose();
    skeleton.setSkin("glove");
    const Attachment& lying = *skeleton.getAttachment(1);
    // Unrotated, the region is 20 x 10. Its upper left corner is at the upper right on the atlas page.
    expectNear(verticesOf(skeleton, 1)[0], {10, 5});
    EXPECT_FLOAT_EQ(lying.texCoords[0].u, 0.5f);
    EXPECT_FLOAT_EQ(lying.texCoords[0].v, 0);
    // From corner 0 to corner 1 only v grows, so the picture's upper edge runs down the page.
    EXPECT_FLOAT_EQ(lying.texCoords[1].u, 0.5f);
    EXPECT_FLOAT_EQ(lying.texCoords[1].v, 0.2f);
}

TEST(SkeletonTest, SkinsFallBackToTheFirstOne) {
    Skeleton skeleton(readSkeleton(armSkeleton).get());
    EXPECT_TRUE(skeleton.setSkin("glove"));
    EXPECT_EQ(skeleton.getAttachment(0)->picture, "square");
    EXPECT_EQ(skeleton.getAttachment(1)->picture, "lying");
    // An unknown name is reported and leaves the current skin in place.
    EXPECT_FALSE(skeleton.setSkin("mitten"));
    EXPECT_EQ(skeleton.getAttachment(1)->picture, "lying");
    EXPECT_TRUE(skeleton.setSkin(""));
    EXPECT_EQ(skeleton.getAttachment(1)->picture, "square");
}

TEST(SkeletonTest, MeshesFollowTheirBones) {
    Skeleton skeleton(readSkeleton(R"(
        "bones": [{"name": "a"}, {"name": "b", "parent": "a", "position": [10, 0], "rotation": 90}],
        "slots": [{"name": "s", "bone": "a", "attachment": "square"}],
        "skins": [{"name": "k", "attachments": [{"slot": "s", "picture": "square",
            "vertices": [[0, 0, 0, 0], [10, 0, 1, 0], [10, 10, 1, 1]], "triangles": [[0, 1, 2]],
            "weights": [[1, "a", 3], [1, "b", 1], [2, "b", 1]]}]}])")
                          .get());
    // In the setup pose the weights change nothing, although bone b is turned by 90 degrees.
    expectNear(verticesOf(skeleton, 0)[2], {10, 10});

    skeleton.getPose().bones[1].position = {10, 8};
    skeleton.updateMatrices();
    expectNear(verticesOf(skeleton, 0)[0], {0, 0});
    // Weights count by their share of the vertex's sum: b has 1 of 3 + 1, so its move by 8 lifts
    // this vertex by 2. Vertex 0 has no weights and stays with the slot's bone, and vertex 2
    // follows b alone.
    expectNear(verticesOf(skeleton, 0)[1], {10, 2});
    expectNear(verticesOf(skeleton, 0)[2], {10, 18});
}

TEST(SkeletonTest, DrawsNothingForAMissingPicture) {
    const Skeleton skeleton(readSkeleton(R"(
        "bones": [{"name": "a"}], "slots": [{"name": "s", "bone": "a", "attachment": "lost"}],
        "skins": [{"name": "k", "attachments": [{"slot": "s", "picture": "lost"}]}])")
                                .get());
    EXPECT_FALSE(skeleton.getAttachment(0)->texture);
}

}  // namespace skeleton
