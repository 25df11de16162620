#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// A layer with the labels of a level: "lbLevel" for its number, "lbMoveLimit" for its moves, and
/// "cellGoal1_label" to "cellGoal4_label" for the counts of its goals.
class LyGameLabel : public QCoreLayer {
public:
    /// Returns the layer, owned by the release pool, or null if its scene cannot be read.
    static LyGameLabel* Layer();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
};

class LyGameLabelLoader : public SceneClassLoader<LyGameLabel> {};
