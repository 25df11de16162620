/*
 * Logs a notice when the first of these nodes is initialized; a static flag keeps later ones from
 * repeating it.
 */
#include "skeleton/SkeletonNode4.h"

#include "engine/base/Log.h"

namespace skeleton {

SkeletonNode4* SkeletonNode4::create() {
    return engine::create<SkeletonNode4>();
}

bool SkeletonNode4::init() {
    static bool isTold = false;
    if (!isTold) {
        isTold = true;
        engine::log("Skeletons of the format 4.2 are not shown yet");
    }
    return Node::init();
}

}  // namespace skeleton
