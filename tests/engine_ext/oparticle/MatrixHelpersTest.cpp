/*
 * Checks the matrix helpers against values worked out by hand. Matrix results pass through output
 * pointers, and the tests cover what is written there on failure as well as on success. Composed
 * transforms are judged by where a point ends up, which also pins down the order of
 * multiplication.
 */
#include <gmock/gmock.h>

#include "engine/scene/Node.h"
#include "engine_ext/oparticle/render/Matrix3x3f.h"
#include "engine_ext/oparticle/render/Transform.h"

namespace OPX {
namespace {

using engine::Mat4;
using engine::Vec3;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

TEST(MatrixHelpersTest, LooksAlongTheViewWithTheYAxisUp) {
    Matrix3x3f rotation;
    EXPECT_TRUE(LookRotationToMatrix({0, 0, 3}, {0, 1, 0}, &rotation));
    EXPECT_THAT(rotation.m, ElementsAre(1, 0, 0, 0, 1, 0, 0, 0, 1));
    EXPECT_TRUE(LookRotationToMatrix({1, 0, 0}, {0, 1, 0}, &rotation));
    // The nine numbers are the right, up and view axes in a row. For a view along x, right is up ×
    // view = (0, 0, -1), so the last three are the view itself.
    EXPECT_THAT(rotation.m, ElementsAre(0, 0, -1, 0, 1, 0, 1, 0, 0));
}

TEST(MatrixHelpersTest, ThereIsNoRotationAlongUpOrNothing) {
    for (const Vec3 view : {Vec3(0, 1, 0), Vec3(0, 0, 0), Vec3(NAN, 0, 0), Vec3(INFINITY, 0, 0)}) {
        // The matrix starts out as zeros, so the identity below must have been written by the
        // failing call.
        Matrix3x3f rotation{};
        EXPECT_FALSE(LookRotationToMatrix(view, {0, 1, 0}, &rotation));
        EXPECT_THAT(rotation.m, ElementsAre(1, 0, 0, 0, 1, 0, 0, 0, 1));
    }
}

TEST(MatrixHelpersTest, TheInverseUndoesATransformUnlessItIsFlat) {
    const Mat4 transform = Mat4::translation(1, 2, 3) * Mat4::rotation({30, 40, 50}) * Mat4::scaling(2, 3, 4);
    Mat4 inverse;
    EXPECT_TRUE(InvertMatrix4x4_General3D(transform, &inverse));
    EXPECT_THAT((inverse * transform).m, Pointwise(FloatNear(1e-5f), Mat4::identity.m));

    // A scale of 1e-5 on three axes gives a determinant of 1e-15, which counts as flat. The zeros
    // must replace the inverse left by the call above.
    EXPECT_FALSE(InvertMatrix4x4_General3D(Mat4::scaling(1e-5f, 1e-5f, 1e-5f), &inverse));
    EXPECT_THAT(inverse.m, testing::Each(0));
}

TEST(MatrixHelpersTest, TheSecondFactorAppliesFirst) {
    const Mat4 turn = SetTR({}, {0, 0, std::sqrt(0.5f), std::sqrt(0.5f)});
    const Mat4 move = Mat4::translation(1, 0, 0);
    Mat4 product;
    MultiplyMatrices3x4(turn, move, &product);
    // The move takes the origin to (1, 0, 0), then the quarter turn about z carries that to (0, 1,
    // 0). In the other order the turn leaves the origin alone.
    EXPECT_LT((positionOf(product) - Vec3(0, 1, 0)).length(), 1e-5f);
    MultiplyMatrices3x4(move, turn, &product);
    EXPECT_EQ(positionOf(product), Vec3(1, 0, 0));
}

TEST(MatrixHelpersTest, ANodesScaleCanBeLeftOut) {
    auto* const parent = engine::Node::create();
    auto* const node = engine::Node::create();
    parent->addChild(node);
    parent->setRotation(90);
    parent->setScale(3);
    node->setPosition({5, 0});
    node->setScale(2);
    // The parent's scale still stretches the offset: 5 × 3 = 15, turned clockwise onto -y. Neither
    // scale shows in the axes.
    const Mat4 expected = Mat4::translation(0, -15, 0) * Mat4::rotation({0, 0, -90});
    EXPECT_THAT(Transform::GetLocalToWorldMatrixNoScale(node).m, Pointwise(FloatNear(1e-5f), expected.m));
}

}  // namespace
}  // namespace OPX
