/*
 * Sets up a scene as large as the window, with a default camera created for that size.
 */
#include "engine/scene/Scene.h"

#include "engine/app/Director.h"
#include "engine/scene/Camera.h"

namespace engine {

Scene* Scene::create() {
    return engine::create<Scene>();
}

Scene::~Scene() = default;

bool Scene::init() {
    const Size size = Director::getInstance()->getWinSize();
    setContentSize(size);
    setAnchorPoint({0.5f, 0.5f});
    // Otherwise the centred anchor would put the scene's middle, not its lower left corner, at its
    // position.
    setIgnoreAnchorPointForPosition(true);
    camera_ = Camera::create(size);
    return true;
}

Camera* Scene::getDefaultCamera() const {
    return camera_.get();
}

}  // namespace engine
