#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

// TODO: not written yet.
class IG_GameTools : public QCoreLayer {
public:
    void showOutTools() {}
    void doQuitAction() {}
};

class IG_GameToolsLoader : public SceneClassLoader<IG_GameTools> {};
