#pragma once

namespace engine {
class Layer;
}

/// The first screen.
class WylMainLayer {
public:
    /// The screen is not there yet: an empty layer, owned by the release pool, and a line in the log.
    static engine::Layer* Layer();
};
