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

/// Collects the commands of a visit and draws them: by global order, equal ones in order of queueing.
/// Neighbouring quads and triangles that share texture, shader and blend function go out in one draw call.
class Renderer {
public:
    Renderer();
    ~Renderer();

    /// `command` is not owned and must live until the next render().
    void addCommand(RenderCommand* command);
    /// Queues one rectangle as it is now. Texture and program state must live until the next render(); a null
    /// program state means the standard one.
    void addTexturedRect(float globalOrder, const Texture* texture, GLProgramState* programState,
                         BlendFunc blend, const TexturedRect& rect, const Mat4& transform);
    /// Commands added until popGroup() go into the group's own queue. Groups nest.
    void pushGroup(GroupCommand* group);
    void popGroup();

    /// Draws all that is queued so far and empties the queue. May be called in the middle of a visit; inside
    /// a custom command it does nothing.
    void render();
    /// For drawing into another frame buffer: what is queued between the two stands in a queue apart, which
    /// popQueue() draws. Nests.
    void pushQueue();
    void popQueue();
    /// Draws what was batched, so that GL calls of the caller's own come after it.
    void flush();

    /// Clears the current frame buffer: colour, depth and stencil.
    void clear(const Color4F& color, float depth = 1);
    void setClearColor(const Color4F& color) { clearColor_ = color; }
    const Color4F& getClearColor() const { return clearColor_; }

    /// Whether a content rectangle of that size, put through `transform`, meets the screen.
    bool checkVisibility(const Mat4& transform, const Size& size) const;
    /// With the test off every node counts as visible. Callers save the old state and restore it.
    void setVisibilityTestEnabled(bool enabled) { visibilityTest_ = enabled; }
    bool isVisibilityTestEnabled() const { return visibilityTest_; }

    /// Of the last finished frame; custom commands add their own.
    size_t getDrawnBatches() const;
    size_t getDrawnVertices() const;
    void addDrawnBatches(size_t count);
    void addDrawnVertices(size_t count);
    /// Starts the count of a new frame. Called by the director.
    void beginFrame();

    /// Makes programs, textures and buffers anew after the GL context was lost, then sends
    /// "event_renderer_recreated".
    void handleContextLost();

private:
    struct State;
    std::unique_ptr<State> state_;
    Color4F clearColor_{0, 0, 0, 1};
    bool visibilityTest_ = true;
};

}  // namespace engine
