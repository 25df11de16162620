#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// A developer's overlay that shows how many screens, pieces, clear effects and level buttons are alive. To
/// look for a leak, add it to any screen.
class LyMemCheck : public QCoreLayer {
public:
    /// Creates the overlay, owned by the release pool. Returns null if the scene file cannot be read.
    static LyMemCheck* Layer();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void update(float dt) override;
};

/// The loader for the node type "LyMemCheck".
class LyMemCheckLoader : public SceneClassLoader<LyMemCheck> {};
