#include "engine/scene/Camera.h"

#include <cmath>

namespace engine {
namespace {

// The vertical field of view in degrees. It does not affect how content in the plane z = 0 looks.
constexpr float fieldOfView = 60;

}  // namespace

Camera* Camera::create(const Size& viewSize) {
    return engine::create<Camera>(viewSize);
}

bool Camera::init(const Size& viewSize) {
    if (!Node::init())
        return false;
    setContentSize(viewSize);
    // Avoid dividing by zero when there is no view and the size is empty.
    const float width = std::fmax(viewSize.width, 1);
    const float height = std::fmax(viewSize.height, 1);

    eye_ = {width / 2, height / 2, height / 2 / std::tan(degreesToRadians(fieldOfView / 2))};
    viewProjection_ = Mat4::perspective(fieldOfView, width / height, eye_.z / 100, eye_.z * 10) *
                      Mat4::lookAt(eye_, {eye_.x, eye_.y, 0}, {0, 1, 0});
    return true;
}

}  // namespace engine
