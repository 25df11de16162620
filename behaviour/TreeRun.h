#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "behaviour/Status.h"
#include "behaviour/Tree.h"

namespace behaviour {

/// How far one agent has come in a tree.
class TreeRun {
public:
    explicit TreeRun(std::shared_ptr<const Tree> tree);

    /// Executes the tree until it ends or has to wait. After its end, the next execution starts over.
    Status execute(Agent& agent);
    /// Ends an execution in progress, which returns Invalid: no further node of it is executed.
    void stop() { isStopped_ = true; }

private:
    struct Progress {
        /// The child that a node with children continues with, or 0 to begin with the first.
        uint32_t child = 0;
        /// How often a loop has been repeated.
        uint32_t rounds = 0;
        /// How a child of a Parallel has ended. Running until then.
        Status outcome = Status::Running;
        /// When a wait ends, on the workspace's clock or frame counter.
        bool isWaiting = false;
        double end = 0;
    };

    Status executeNode(Agent& agent, uint32_t index);
    /// Executes the children in order for as long as each returns `expected`.
    Status executeInOrder(Agent& agent, uint32_t index, Status expected);
    Status executeTogether(Agent& agent, uint32_t index);
    Status repeat(Agent& agent, uint32_t index);
    Status wait(uint32_t index, double now);

    std::shared_ptr<const Tree> tree_;
    std::vector<Progress> progress_;  ///< of each node
    bool isStopped_ = false;
};

}  // namespace behaviour
