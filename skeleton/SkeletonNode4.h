#pragma once

#include "skeleton/SkeletonNode.h"

namespace skeleton {

/// The node that is created when a scene or script asks for a skeleton of runtime 4.2. It reads the same
/// files and behaves the same as SkeletonNode.
class SkeletonNode4 : public SkeletonNode {
public:
    static SkeletonNode4* create() { return engine::create<SkeletonNode4>(); }
};

}  // namespace skeleton
