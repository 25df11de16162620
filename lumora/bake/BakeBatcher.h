#pragma once

#include <cstdint>

#include "engine/math/Color.h"
#include "engine/math/Mat4.h"
#include "engine/render/Vertex.h"

namespace engine {
class GLProgramState;
class Renderer;
class Texture;
}  // namespace engine

/// Queues the slots of one figure with as few draw commands as possible: one for each run of slots that share
/// a texture and a blend function, and whose vertices follow each other in memory.
class BakeBatcher {
public:
    /// What all commands have in common.
    struct Settings {
        engine::Renderer* renderer;
        float globalZOrder;
        engine::GLProgramState* programState;
        const engine::Mat4& transform;
        uint32_t flags;
    };

    /// `indices` has room for those of all slots. It must stay unchanged until the frame is drawn, and so
    /// must the vertices of the slots.
    BakeBatcher(const Settings& settings, uint16_t* indices)
        : settings_(settings), runIndices_(indices), nextIndex_(indices) {}

    /// Adds the next slot, which covers the ones before it.
    void add(engine::Texture* texture, engine::BlendFunc blend, const engine::Triangles& slot);
    /// Queues what was added since the last call. Call it at the end, and before anything else is drawn.
    void flush();

private:
    bool continuesRun(engine::Texture* texture, engine::BlendFunc blend, const engine::Triangles& slot) const;

    const Settings settings_;
    engine::Texture* texture_ = nullptr;
    engine::BlendFunc blend_;
    // The run that is not queued yet. It is empty while both pointers to its indices are equal.
    const engine::Vertex* firstVertex_ = nullptr;
    const engine::Vertex* verticesEnd_ = nullptr;
    uint16_t* runIndices_;
    uint16_t* nextIndex_;
};
