#pragma once

#include "engine/scene/Node.h"

namespace lumora {

/// Stands for an embedded scene until the reader puts that scene's root in its place.
class ORVFile final : public engine::Node {
public:
    static ORVFile* create();

    /// The root of the embedded scene, or null; retained.
    engine::Node* getORVFileNode() const { return sceneRoot_.get(); }
    void setORVFileNode(engine::Node* root) { sceneRoot_ = root; }

private:
    engine::RefPtr<engine::Node> sceneRoot_;
};

}  // namespace lumora
