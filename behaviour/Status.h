#pragma once

namespace behaviour {

/// The result of executing a tree or one of its nodes. Operations that report a state return these numbers.
enum class Status {
    /// The tree could not be executed: the agent has none, or was reset meanwhile.
    Invalid = 0,
    Success = 1,
    Failure = 2,
    /// The tree continues with the next execution.
    Running = 3,
};

}  // namespace behaviour
