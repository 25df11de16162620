#pragma once

namespace engine {

/// The priorities of platformLog(), with the values that Android's log gives them.
struct LogPriority {
    static constexpr int debug = 3;
    static constexpr int info = 4;
    static constexpr int warning = 5;
    static constexpr int error = 6;
};

}  // namespace engine
