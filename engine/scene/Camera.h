#pragma once

#include "engine/math/Mat4.h"
#include "engine/scene/Node.h"

namespace engine {

/// A perspective camera in front of the plane z = 0, positioned so that one unit in that plane covers one
/// point of the view.
class Camera : public Node {
public:
    static Camera* create(const Size& viewSize);
    bool init(const Size& viewSize);
    using Node::init;

    /// Returns the eye position. Its z is positive.
    Vec3 getPosition3D() const { return eye_; }
    const Mat4& getViewProjectionMatrix() const { return viewProjection_; }

private:
    Vec3 eye_;
    Mat4 viewProjection_ = Mat4::identity;
};

}  // namespace engine
