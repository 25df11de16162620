#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// The map's widget of the power system. All that it shows comes from its scene file.
class IG_MapPower : public QCoreLayer {
public:
    /// Creates the widget, owned by the release pool. Returns null if the scene file cannot be read.
    static IG_MapPower* Layer();
};

/// The loader for the node type "IG_MapPower".
class IG_MapPowerLoader : public SceneClassLoader<IG_MapPower> {};
