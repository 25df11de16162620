#pragma once

#include "engine/scene/Node.h"

namespace engine {

class Camera;

/// The root of the node tree that the director shows. It has the size of the window and its anchor point is
/// in the centre, which does not affect its children's positions.
class Scene : public Node {
public:
    static Scene* create();
    bool init() override;

    /// Returns the camera that maps the plane z = 0 to view points. The scene owns it.
    Camera* getDefaultCamera() const;

protected:
    ~Scene() override;

private:
    RefPtr<Camera> camera_;
};

}  // namespace engine
