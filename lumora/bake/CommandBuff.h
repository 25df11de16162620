#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>

#include "engine/base/Trackable.h"
#include "engine/render/RenderCommand.h"

namespace engine {
class Renderer;
}

/// The draw commands of all baked animations. They are reused after each drawn frame, so that drawing
/// allocates nothing once the pool has reached the size that the scene needs.
class CommandBuff : public engine::Trackable {
public:
    /// Returns the instance, which is created on first use.
    static CommandBuff* getInstance();
    /// Destroys the instance, if there is one. No frame may be in progress.
    static void destroyInstance();

    CommandBuff();

    /// Queues a command with these triangles, whose data must stay unchanged until the frame is drawn.
    /// Returns the command, which the pool owns.
    engine::TrianglesCommand* addCommand(engine::Renderer* renderer, float globalZOrder,
                                         engine::Texture* texture, engine::GLProgramState* programState,
                                         engine::BlendFunc blend, const engine::Triangles& triangles,
                                         const engine::Mat4& transform, uint32_t flags);
    /// Returns the next command that this frame has not used yet. The pool grows if there is none.
    engine::TrianglesCommand* nextFreeCommand();
    /// Makes all commands available again. This happens by itself after each drawn frame.
    void reset() { nextIndex_ = 0; }

private:
    // A deque, because the commands that are queued must not move when the pool grows.
    std::deque<engine::TrianglesCommand> commands_;
    size_t nextIndex_ = 0;
};
