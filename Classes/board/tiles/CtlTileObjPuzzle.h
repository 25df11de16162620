#pragma once

#include "Classes/game/Singleton.h"
#include "engine/scene/Node.h"

// TODO: not written yet.
class CtlTileObjPuzzle : public Singleton<CtlTileObjPuzzle> {
public:
    void init() {}
    void exit() {}
    void build(engine::Node*) {}
    void playInAnim() {}
};
