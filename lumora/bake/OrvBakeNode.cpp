#include "lumora/bake/OrvBakeNode.h"

#include "engine/base/Log.h"

OrvBakeNode* OrvBakeNode::create() {
    return engine::create<OrvBakeNode>();
}

bool OrvBakeNode::init() {
    static bool isTold = false;
    if (!isTold) {
        isTold = true;
        engine::log("Baked animations do not play yet");
    }
    return Node::init();
}
