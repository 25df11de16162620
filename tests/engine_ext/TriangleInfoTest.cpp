/*
 * Parses a hand-written protobuf message and checks that both of its lists come back complete and
 * in order.
 */
#include <gtest/gtest.h>

#include "engine_ext/proto/PrototTriangle.pb.h"

// The explicit length of 15 keeps the zero bytes, at which a plain C string would end.
TEST(TriangleInfo, readsTheIndexesAndCoordinatesOfAFile) {
    // Both lists are packed: the indexes (2, 1, 0) as zigzag varints, then two floats.
    const std::string file("\x0A\x03\x04\x02\x00\x12\x08\x00\x00\x80\x3F\x00\x00\x00\xC0", 15);

    PrototTriangle::TriangleInfo triangles;
    ASSERT_TRUE(triangles.ParseFromString(file));
    EXPECT_EQ((std::vector<int>{2, 1, 0}),
              std::vector<int>(triangles.vertexindex().begin(), triangles.vertexindex().end()));
    EXPECT_EQ((std::vector<float>{1, -2}),
              std::vector<float>(triangles.vertexcoords().begin(), triangles.vertexcoords().end()));
}
