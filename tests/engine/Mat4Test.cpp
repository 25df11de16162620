/*
 * Checks matrix products, rotations, inverses, projections and the splitting of a matrix into
 * scale, rotation and translation. Simple cases are compared with points worked out by hand.
 * Inverses and split matrices are multiplied back together, so the tests need not know which of
 * several valid answers was chosen.
 */
#include "engine/math/Mat4.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// Compares with an absolute tolerance, since products of rotations and inverses carry rounding
// errors.
void expectNear(const Mat4& actual, const Mat4& expected) {
    for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(actual.m[i], expected.m[i], 1e-4f) << "element " << i;
}

TEST(Mat4Test, ProductAppliesTheRightSideFirst) {
    const Mat4 moved = Mat4::translation(10, 20, 0) * Mat4::scaling(2, 3, 1);
    // Scaling gives (2, 3), then moving gives (12, 23). In the other order it would be (22, 63).
    EXPECT_EQ(moved.transformPoint(Vec2(1, 1)), Vec2(12, 23));
    // Elements are stored column by column, so the fourth column, with the translation, begins at
    // index 12.
    EXPECT_EQ(moved.m[12], 10);
}

TEST(Mat4Test, RotationsTurnCounterClockwiseAndXComesFirst) {
    // With the turn about z first, the point would go to (-1, 0, 0) and stay there.
    const Vec3 turned = Mat4::rotation({90, 0, 90}).transformPoint(Vec3(0, 1, 0));
    // Rotating about x moves the point to (0, 0, 1), which the rotation about z leaves unchanged.
    EXPECT_NEAR(turned.x, 0, 1e-6f);
    EXPECT_NEAR(turned.y, 0, 1e-6f);
    EXPECT_NEAR(turned.z, 1, 1e-6f);
}

TEST(Mat4Test, InverseUndoesFlatAndSpatialTransforms) {
    // The first matrix only moves, turns and scales, while the second has a perspective part, so
    // its last row matters as well.
    const Mat4 flat =
        Mat4::translation(100, -50, 3) * Mat4::rotation({0, 0, 30}) * Mat4::scaling(0.01f, -2, 4);
    const Mat4 spatial = Mat4::perspective(60, 0.75f, 1, 100) *
                         Mat4::lookAt({1, 2, 30}, {0, 0, 0}, {0, 1, 0}) * Mat4::rotation({10, 20, 30});
    expectNear(flat * flat.inverted(), Mat4::identity);
    expectNear(spatial * spatial.inverted(), Mat4::identity);
}

TEST(Mat4Test, WithoutInverseTheIdentityComes) {
    // A factor of 0 makes the determinant 0, so there is nothing to divide by.
    EXPECT_EQ(Mat4::scaling(0, 1, 1).inverted(), Mat4::identity);
    EXPECT_EQ(Mat4::scaling(1, 1, 0).inverted(), Mat4::identity);
}

TEST(Mat4Test, RectangleBecomesItsBoundingBox) {
    // The corner (4, 0) goes to (0, 4) and (0, 2) goes to (-2, 0), so the box reaches from (-2, 0)
    // to (0, 4).
    const Rect box = Mat4::rotation({0, 0, 90}).transformRect({0, 0, 4, 2});
    EXPECT_NEAR(box.minX(), -2, 1e-6f);
    EXPECT_NEAR(box.minY(), 0, 1e-6f);
    EXPECT_NEAR(box.size.width, 2, 1e-6f);
    EXPECT_NEAR(box.size.height, 4, 1e-6f);
}

TEST(Mat4Test, ProjectionsAndCameraShowWhatTheyShould) {
    const Mat4 screen = Mat4::orthographic(0, 640, 0, 1136, -1, 1);
    EXPECT_EQ(screen.transformPoint(Vec2(0, 0)), Vec2(-1, -1));
    EXPECT_EQ(screen.transformPoint(Vec2(640, 1136)), Vec2(1, 1));

    // From a distance of half the height, a 90-degree field of view covers the whole height.
    const Mat4 camera =
        Mat4::perspective(90, 1, 1, 1000) * Mat4::lookAt({50, 50, 50}, {50, 50, 0}, {0, 1, 0});
    // `transformPoint` does not divide by w, so it is worked out here for the point (100, 100, 0).
    // The term for z drops out because z is 0.
    const float w = camera.m[3] * 100 + camera.m[7] * 100 + camera.m[15];
    const Vec3 corner = camera.transformPoint(Vec3(100, 100, 0));
    EXPECT_NEAR(corner.x / w, 1, 1e-4f);
    EXPECT_NEAR(corner.y / w, 1, 1e-4f);
}

/// Rebuilds a matrix from its scale, rotation and translation.
Mat4 compose(Vec3 scale, Vec4 q, Vec3 translation) {
    const Mat4 rotation = {{1 - 2 * (q.y * q.y + q.z * q.z), 2 * (q.x * q.y + q.z * q.w),
                            2 * (q.x * q.z - q.y * q.w), 0, 2 * (q.x * q.y - q.z * q.w),
                            1 - 2 * (q.x * q.x + q.z * q.z), 2 * (q.y * q.z + q.x * q.w), 0,
                            2 * (q.x * q.z + q.y * q.w), 2 * (q.y * q.z - q.x * q.w),
                            1 - 2 * (q.x * q.x + q.y * q.y), 0, 0, 0, 0, 1}};
    return Mat4::translation(translation.x, translation.y, translation.z) * rotation *
           Mat4::scaling(scale.x, scale.y, scale.z);
}

TEST(Mat4Test, PartsGiveTheMatrixAgain) {
    // One case for each branch of the quaternion extraction, each also mirrored.
    const Vec3 turns[] = {{0, 0, 45}, {175, 0, 0}, {0, 175, 0}, {0, 0, 175}, {20, 130, -160}};
    for (const Vec3 turn : turns) {
        for (const float mirror : {1.0f, -1.0f}) {
            const Mat4 matrix =
                Mat4::translation(5, 6, 7) * Mat4::rotation(turn) * Mat4::scaling(2, 3 * mirror, 4);
            Vec3 scale, translation;
            Vec4 rotation;
            matrix.decompose(&scale, &rotation, &translation);
            // Only the rebuilt matrix is compared. A quaternion and its negative mean the same
            // turn, and a mirrored axis may be reported as another axis with a different turn.
            expectNear(compose(scale, rotation, translation), matrix);
        }
    }
}

TEST(Mat4Test, PartsOfAFlattenedMatrixAreFinite) {
    Vec3 scale, translation;
    // The x axis has length 0, so dividing by it would give NaN. The rotation falls back to none,
    // even though the matrix was turned by 30 degrees.
    Vec4 rotation;
    (Mat4::translation(5, 0, 0) * Mat4::rotation({0, 0, 30}) * Mat4::scaling(0, 2, 1))
        .decompose(&scale, &rotation, &translation);
    EXPECT_EQ(scale.x, 0);
    EXPECT_EQ(rotation, (Vec4{0, 0, 0, 1}));
    EXPECT_EQ(translation, Vec3(5, 0, 0));
}

}  // namespace
}  // namespace engine
