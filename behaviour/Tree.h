#pragma once

#include <cstdint>
#include <vector>

#include "behaviour/Call.h"

namespace behaviour {

/// A node of a behaviour tree. FORMAT.md tells what each kind does.
struct TreeNode {
    enum class Kind { Sequence, Selector, Parallel, Loop, Action, Condition, WaitSeconds, WaitFrames };

    Kind kind = Kind::Sequence;
    /// The index after the node's last descendant. Its first child, if any, has the index after its own.
    uint32_t end = 0;
    /// What an Action or a Condition calls.
    Call call;
    /// How many seconds or frames to wait, or how often to repeat a Loop. A Loop with 0 never ends.
    double amount = 0;
};

/// A behaviour tree. It does not change once it is read, so agents share it; each has its own TreeRun.
struct Tree {
    /// At least one node, each before its children.
    std::vector<TreeNode> nodes;
};

}  // namespace behaviour
