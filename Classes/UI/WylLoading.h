#pragma once

namespace engine {
class Node;
}

/// The destination of a loading screen.
enum class ResLoadType { Map = 0, Level = 1 };

/// The loading screen that is shown between two other screens. Not implemented yet.
class WylLoading {
public:
    /// Returns the screen, for the caller to add to the running scene. For now it logs a message
    /// and returns null.
    static engine::Node* Layer(ResLoadType type);
};
