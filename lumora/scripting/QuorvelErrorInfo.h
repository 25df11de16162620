#pragma once

#include <string>

/// What went wrong in a script operation. Lookups and actions fill it only when they fail, so it keeps the
/// last failure of an operation, which is reported when the operation ends.
struct QuorvelErrorInfo {
    static constexpr int none = 0;
    /// A variable or parameter of the tree itself is missing or cannot be used.
    static constexpr int parameter = 1;
    /// A node, scene, texture or other target is missing, or cannot do what is asked.
    static constexpr int target = 2;

    int errorType = none;
    std::string errorDes;
};
