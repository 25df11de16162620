/*
 * Offers the calls of a tutorial without any effect: no level has a guide, and create() returns
 * null, which callers must expect.
 */
#pragma once

#include "Classes/board/BoardGeometry.h"
#include "engine/scene/Node.h"

constexpr char EVENT_TOTORIAL_NEXTSTEP[] = "EVENT_TOTORIAL_NEXTSTEP";

// TODO: not written yet.
class TutorialNode : public engine::Node {
public:
    static bool containGuide(int /*level*/) { return false; }
    static TutorialNode* create(int /*level*/) { return nullptr; }
    bool isTouchGuideCandy(const Cell&) { return false; }
    void step() {}
    void fadeIn() {}
};
