#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// A layer with the labels of a level: its number, its moves and the counts of its goals. The game does not
/// show it.
class LyGameLabel : public QCoreLayer {
public:
    /// Returns the layer, owned by the release pool, or null if its scene cannot be read.
    static LyGameLabel* Layer();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
};

class LyGameLabelLoader : public SceneClassLoader<LyGameLabel> {};
