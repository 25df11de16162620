#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

class LyMap;
class QCoreBtn;

/// The root of the map screen. It holds the map of levels, the lives widget and the buttons around them.
class WylMapLayer : public QCoreLayer {
public:
    /// Creates the screen, owned by the release pool. Returns null if the scene file cannot be read.
    static WylMapLayer* Layer();

    /// Returns false while a dialog is open over the map, or a loading screen is about to remove the map.
    static bool canOpenDialog();

    /// Sets whether the screen opens the loaded level by itself, 0.8 s after it enters the scene.
    void setGotoWylGameLayer(bool go) { goToLevel_ = go; }
    /// Returns the map, which this screen owns, or null if the scene file has none.
    LyMap* getLyMap() const;

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;

    // ---- Clicks

    void onSetting(QCoreBtn* button, int tag);
    void onUpdateVersion(QCoreBtn* button, int tag);

private:
    bool goToLevel_ = false;
};

/// The loader for the node type "WylMapLayer".
class WylMapLayerLoader : public SceneClassLoader<WylMapLayer> {};
