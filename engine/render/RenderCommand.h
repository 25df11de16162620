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

/// One thing to draw. Commands belong to the node that queues them and must live until the queue was
/// executed; init() sets everything anew, so a node uses the same object every frame.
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

/// A run of quads with one texture, shader and blend function. `quads` is read when the queue is executed,
/// not copied before.
class QuadCommand : public RenderCommand {
public:
    QuadCommand() : RenderCommand(Type::Quad) {}

    /// A null program state means the standard one for textures.
    void init(float globalOrder, Texture* texture, GLProgramState* programState, BlendFunc blend,
              const Quad* quads, size_t quadCount, const Mat4& transform, uint32_t flags = 0);

    Texture* texture = nullptr;
    GLProgramState* programState = nullptr;
    BlendFunc blend;
    const Quad* quads = nullptr;
    size_t quadCount = 0;
    Mat4 transform;
};

/// The same for a mesh.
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

/// Runs a function that calls GL itself. When it runs, no vertex array object, array buffer or index buffer
/// is bound; afterwards the renderer assumes nothing about the GL state.
class CustomCommand : public RenderCommand {
public:
    CustomCommand() : RenderCommand(Type::Custom) {}

    void init(float globalOrder, const Mat4& transform = Mat4::identity, uint32_t flags = 0);

    std::function<void()> func;
    Mat4 transform;
};

/// Nests a queue of its own: what is queued between Renderer::pushGroup() and popGroup() draws at this
/// command's place.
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
