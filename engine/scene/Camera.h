#pragma once

#include "engine/math/Mat4.h"
#include "engine/scene/Node.h"

namespace engine {

/// Looks at the scene from in front of the plane z = 0, so that a point of that plane covers one view point.
class Camera : public Node {
public:
    static Camera* create(const Size& viewSize);
    bool init(const Size& viewSize);
    using Node::init;

    /// The eye's place; z is positive.
    Vec3 getPosition3D() const { return eye_; }
    const Mat4& getViewProjectionMatrix() const { return viewProjection_; }

private:
    Vec3 eye_;
    Mat4 viewProjection_ = Mat4::identity;
};

}  // namespace engine
