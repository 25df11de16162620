#pragma once

namespace engine {
class Node;
}

/// Where a loading screen leads.
enum class ResLoadType { Map = 0, Level = 1 };

/// The screen between two others. It is not there yet.
class WylLoading {
public:
    /// The screen, for the running scene. For now null, and a line in the log.
    static engine::Node* Layer(ResLoadType type);
};
