#pragma once

#include <cstddef>
#include <memory>

#include "engine/math/Color.h"
#include "engine/math/Mat4.h"

namespace engine {

class GroupCommand;
class GLProgramState;
class RenderCommand;
class Texture;
struct TexturedRect;

/// Collects the commands that nodes queue during a visit, and draws them by global order, with ties in
/// queueing order. Consecutive quads and triangles that share a texture, shader and blend function are
/// batched into one draw call.
class Renderer {
public:
    Renderer();
    ~Renderer();

    /// Queues `command` without taking ownership. It must stay alive until the next render().
    void addCommand(RenderCommand* command);
    /// Queues a copy of one rectangle. The texture and the program state must stay alive until the next
    /// render(); a null program state selects the default one.
    void addTexturedRect(float globalOrder, Texture* texture, GLProgramState* programState, BlendFunc blend,
                         const TexturedRect& rect, const Mat4& transform);
    /// Directs all commands to the group's own queue until popGroup(). Groups can be nested.
    void pushGroup(GroupCommand* group);
    void popGroup();

    /// Draws everything queued so far and empties the queue. May be called in the middle of a visit. Does
    /// nothing when called from a custom command.
    void render();
    /// Starts a separate queue, for drawing into another framebuffer. popQueue() draws that queue and returns
    /// to the previous one. Calls can be nested.
    void pushQueue();
    void popQueue();

    /// Clears the current frame buffer: colour, depth and stencil.
    void clear(const Color4F& color, float depth = 1);

    /// Returns true if a content rectangle of this size, transformed by `transform`, may overlap the screen.
    bool checkVisibility(const Mat4& transform, const Size& size) const;
    /// Turns culling on or off. While it is off, every node counts as visible. Callers must restore the
    /// previous setting afterwards.
    void setVisibilityTestEnabled(bool enabled) { visibilityTest_ = enabled; }
    bool isVisibilityTestEnabled() const { return visibilityTest_; }

    /// Returns the number of draw calls since beginFrame(); between frames, that is the last frame's total.
    /// Custom commands add their own counts. The same applies to the vertex count.
    size_t getDrawnBatches() const;
    size_t getDrawnVertices() const;
    void addDrawnBatches(size_t count);
    void addDrawnVertices(size_t count);
    /// Resets the draw statistics for a new frame. Called by the director.
    void beginFrame();

    /// Recreates programs, textures and buffers after the GL context was lost,
    /// then dispatches "event_renderer_recreated".
    void handleContextLost();

private:
    struct State;
    std::unique_ptr<State> state_;
    bool visibilityTest_ = true;
};

}  // namespace engine
