#pragma once

#include "engine/scene/Node.h"

namespace engine {

class Camera;

/// The root of what the director shows: as large as the window, anchored in its middle, without effect on its
/// children's positions.
class Scene : public Node {
public:
    static Scene* create();
    bool init() override;

    /// The camera that shows the plane z = 0 in view points.
    Camera* getDefaultCamera() const;

protected:
    ~Scene() override;

private:
    RefPtr<Camera> camera_;
};

}  // namespace engine
