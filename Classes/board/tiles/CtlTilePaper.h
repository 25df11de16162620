#pragma once

#include "Classes/game/Singleton.h"
#include "engine/scene/Node.h"

// TODO: not written yet.
class CtlTilePaper : public Singleton<CtlTilePaper> {
public:
    void init() {}
    void exit() {}
    int getCurPaperNum() const { return 0; }
};
