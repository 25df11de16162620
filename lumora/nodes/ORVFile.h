#pragma once

#include "engine/scene/Node.h"

namespace lumora {

/// A placeholder for an embedded scene. The reader replaces it with that scene's root.
class ORVFile final : public engine::Node {
public:
    static ORVFile* create();

    /// Returns the root of the embedded scene, which the placeholder retains, or null if none is set.
    engine::Node* getORVFileNode() const { return sceneRoot_.get(); }
    void setORVFileNode(engine::Node* root) { sceneRoot_ = root; }

private:
    engine::RefPtr<engine::Node> sceneRoot_;
};

}  // namespace lumora
