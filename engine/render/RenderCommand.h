#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

#include "engine/math/Color.h"
#include "engine/math/Mat4.h"
#include "engine/render/Vertex.h"

namespace engine {

class GLProgramState;
class Texture;

/// One drawing operation. A command is owned by the node that queues it and must stay alive until the queue
/// has been executed. init() resets the command, so a node can reuse the same object every frame.
class RenderCommand {
public:
    enum class Type : uint8_t { Quad, PlacedRects, Triangles, Custom, Group };

    Type getType() const { return type_; }
    float getGlobalOrder() const { return globalOrder_; }

protected:
    explicit RenderCommand(Type type) : type_(type) {}
    ~RenderCommand() = default;

    float globalOrder_ = 0;

private:
    Type type_;
};

/// A run of quads with one texture, shader and blend function. `quads` is not copied; it is read when the
/// queue is executed.
class QuadCommand : public RenderCommand {
public:
    QuadCommand() : RenderCommand(Type::Quad) {}

    /// Sets up the command. A null program state selects the default texture program.
    void init(float globalOrder, Texture* texture, GLProgramState* programState, BlendFunc blend,
              const Quad* quads, size_t quadCount, const Mat4& transform, uint32_t flags = 0);

    Texture* texture = nullptr;
    GLProgramState* programState = nullptr;
    BlendFunc blend;
    const Quad* quads = nullptr;
    size_t quadCount = 0;
    Mat4 transform;
};

/// A triangle mesh with one texture, shader and blend function. As with QuadCommand, the data is not copied.
class TrianglesCommand : public RenderCommand {
public:
    TrianglesCommand() : RenderCommand(Type::Triangles) {}

    void init(float globalOrder, Texture* texture, GLProgramState* programState, BlendFunc blend,
              const Triangles& triangles, const Mat4& transform, uint32_t flags = 0);

    Texture* texture = nullptr;
    GLProgramState* programState = nullptr;
    BlendFunc blend;
    Triangles triangles;
    Mat4 transform;
};

/// Runs a function that makes its own GL calls. No vertex array object, array buffer or index buffer is bound
/// when it runs; afterwards the renderer assumes nothing about the GL state.
class CustomCommand : public RenderCommand {
public:
    CustomCommand() : RenderCommand(Type::Custom) {}

    void init(float globalOrder, const Mat4& transform = Mat4::identity, uint32_t flags = 0);

    std::function<void()> func;
    Mat4 transform;
};

/// A nested queue. Commands added between Renderer::pushGroup() and popGroup() are drawn at this command's
/// position in the outer queue.
class GroupCommand : public RenderCommand {
public:
    GroupCommand();
    ~GroupCommand();
    GroupCommand(const GroupCommand&) = delete;
    GroupCommand& operator=(const GroupCommand&) = delete;

    void init(float globalOrder);
    int getQueueId() const { return queueId_; }

private:
    int queueId_;
};

}  // namespace engine
