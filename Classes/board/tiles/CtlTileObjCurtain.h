#pragma once

#include "Classes/game/Singleton.h"
#include "engine/scene/Node.h"

// TODO: not written yet.
class CtlTileObjCurtain : public Singleton<CtlTileObjCurtain> {
public:
    void init() {}
    void exit() {}
};
