#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// The root of the level's scene, which holds the level screen with its board and its booster bar.
class WylGameLayer : public QCoreLayer {
public:
    /// Loads the screen for the level that CtlLevelData holds, and spends a life. The release pool owns it.
    /// Returns null if the scene cannot be read, or has no level screen or no board.
    static WylGameLayer* Layer();

    void onEnter() override;
};

class WylGameLayerLoader : public SceneClassLoader<WylGameLayer> {};
