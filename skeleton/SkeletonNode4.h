#pragma once

#include "skeleton/SkeletonNode.h"

namespace skeleton {

/// The skeletons that scenes and scripts ask for as those of runtime 4.2. They read the same files and do the
/// same as the others.
class SkeletonNode4 : public SkeletonNode {
public:
    static SkeletonNode4* create() { return engine::create<SkeletonNode4>(); }
};

}  // namespace skeleton
