#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// The icon of a house ad on the map. House ads are not implemented yet, so it never has an icon and hides
/// itself.
class TorvexMapIconAdLayer : public QCoreLayer {
public:
    void onEnter() override {
        QCoreLayer::onEnter();
        setVisible(false);
    }
};

class TorvexMapIconAdLayerLoader : public SceneClassLoader<TorvexMapIconAdLayer> {};
