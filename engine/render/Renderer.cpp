/*
 * Collects drawing commands into queues while the scene is visited, then draws them in global
 * order and merges neighbours with equal settings into one draw call. A command goes to the
 * innermost open group of the current top-level queue, or to that queue itself. render() sorts and
 * walks the queue and descends into groups. Quads, rectangles and meshes become transformed
 * vertices that gather until the space is full, a custom command comes or the queue ends; flush()
 * then hands them to GL. Commands are kept as pointers and read at that time, except for
 * addTexturedRect(), which stores its result immediately.
 */
#include "engine/render/Renderer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <deque>
#include <utility>
#include <vector>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/events/EventDispatcher.h"
#include "engine/math/Column.h"
#include "engine/render/ContextResource.h"
#include "engine/render/GLProgram.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Gl.h"
#include "engine/render/Material.h"
#include "engine/render/RenderCommand.h"
#include "engine/texture/LostTextures.h"
#include "engine/texture/Texture.h"

namespace engine {

namespace {

// The part of a Vertex that is sent to the GPU.
struct BatchVertex {
    float x, y, z;
    Color4B color;
    Tex2F texCoord;
};
// The position takes 12 bytes, the colour 4 and the texture coordinate 8. Padding would send
// needless bytes to the GPU.
static_assert(sizeof(BatchVertex) == 24);

// The most vertices that 16-bit indices can address.
constexpr size_t maxVertices = 65536;
// 16384 quads, which need 98304 indices.
constexpr size_t maxQuads = maxVertices / 4;
constexpr size_t indicesPerQuad = 6;

// The vertices are in the same order as in a Quad.
using QuadVertices = std::array<BatchVertex, 4>;

// A range of the index buffer that is drawn with one draw call.
struct Batch {
    GLuint texture;
    GLProgramState* programState;
    BlendFunc blend;
    // Counted in indices, not bytes, from the start of the static quad buffer or of `indices`,
    // whichever flush() uses.
    size_t firstIndex;
    size_t indexCount;
};

struct Queue {
    void add(RenderCommand* command) {
        // Comparing with the last command is enough: the orders 0, 1, 1 leave the flag clear, and
        // the last 0 of 0, 1, 0 sets it. A queue filled in order is not sorted at all.
        unsorted |= !commands.empty() && command->getGlobalOrder() < commands.back()->getGlobalOrder();
        commands.push_back(command);
    }

    void sort() {
        if (!unsorted)
            return;
        // The sort must be stable, because commands of equal global order have to be drawn in the
        // order in which they were queued.
        std::stable_sort(commands.begin(), commands.end(),
                         [](const RenderCommand* a, const RenderCommand* b) {
                             return a->getGlobalOrder() < b->getGlobalOrder();
                         });
        unsorted = false;
    }

    std::vector<RenderCommand*> commands;
    bool unsorted = false;
};

// A top-level queue and its open groups, innermost last.
struct RootQueue {
    Queue queue;
    std::vector<GroupCommand*> openGroups;
    // Set while render() walks this queue, to recognize a nested call.
    bool rendering = false;
};

// A run of consecutive sprite rectangles with the same settings. A frame has thousands of rectangles, so
// their vertices are stored contiguously in `rectVertices`.
struct PlacedRects : RenderCommand {
    PlacedRects(float globalOrder, Texture* texture, GLProgramState* programState, BlendFunc blend,
                size_t firstRect)
        : RenderCommand(Type::PlacedRects),
          texture(texture),
          programState(programState),
          blend(blend),
          firstRect(firstRect) {
        globalOrder_ = globalOrder;
    }

    Texture* texture;
    GLProgramState* programState;
    BlendFunc blend;
    // An index rather than a pointer, because `rectVertices` may move when it grows.
    size_t firstRect;
    size_t count = 0;
};

// Treats the vertex as a point: the translation in column 3 is added in full and w is dropped. The
// shaders therefore need no model transform of their own.
BatchVertex transformed(const Mat4& transform, const Vertex& vertex) {
    const Column point = columnOf(transform, 0) * vertex.x + columnOf(transform, 1) * vertex.y +
                         columnOf(transform, 2) * vertex.z + columnOf(transform, 3);
    return {point[0], point[1], point[2], vertex.color, vertex.texCoord};
}

// Each edge is multiplied once and shared by two corners, which takes four column products instead
// of eight. The rectangle lies at z = 0, so column 2 is not needed. The translation is part of
// `bottom` and `top` only; a corner is the sum of one x part and one y part and so gets it exactly
// once.
QuadVertices transformed(const Mat4& transform, const TexturedRect& rect) {
    const Column left = columnOf(transform, 0) * rect.left;
    const Column right = columnOf(transform, 0) * rect.right;
    const Column bottom = columnOf(transform, 1) * rect.bottom + columnOf(transform, 3);
    const Column top = columnOf(transform, 1) * rect.top + columnOf(transform, 3);
    const auto corner = [&](const Column& x, const Column& y, Tex2F texCoord) {
        const Column place = x + y;
        return BatchVertex{place[0], place[1], place[2], rect.color, texCoord};
    };
    // This is the order that the corner numbers in appendQuadIndices() rely on: top left, bottom
    // left, top right, bottom right.
    return {corner(left, top, rect.topLeft), corner(left, bottom, rect.bottomLeft),
            corner(right, top, rect.topRight), corner(right, bottom, rect.bottomRight)};
}

// Splits each quad into two triangles that share the diagonal from bottom left to top right and
// have the same winding. A quad whose first vertex is 4 gives 4, 5, 6 and 6, 5, 7.
void appendQuadIndices(std::vector<uint16_t>* indices, size_t firstVertex, size_t quadCount) {
    for (size_t vertex = firstVertex; vertex < firstVertex + quadCount * 4; vertex += 4) {
        for (const size_t corner : {0, 1, 2, 2, 1, 3})
            indices->push_back(static_cast<uint16_t>(vertex + corner));
    }
}

}  // namespace

struct Renderer::State {
    // Members are initialized in the order of their declaration, so `vertices` must stay declared
    // before `firstVertex`, which reads it.
    State() : vertices(new BatchVertex[maxVertices]), firstVertex(vertices.get()) {}

    void createQuadIndices();

    RootQueue& root() { return roots.back(); }
    // Returns the queue that currently receives commands.
    Queue& openQueue() {
        RootQueue& root = roots.back();
        return root.openGroups.empty() ? root.queue : queueOf(*root.openGroups.back());
    }
    Queue& queueOf(const GroupCommand& group);
    // Adds the textures of the queue's commands, in any order and repeatedly. Only custom commands keep
    // theirs to themselves.
    void collectTextures(const Queue& queue, std::vector<Texture*>* textures);
    void execute(Queue* queue);
    void drawQuads(const QuadCommand& command);
    void drawPlacedRects(const PlacedRects& rects);
    void drawTriangles(const TrianglesCommand& command);
    void runCustom(const CustomCommand& command);

    // Returns space for `vertexCount` more vertices, flushing first if they do not fit.
    BatchVertex* reserve(size_t vertexCount);
    // Batches the next `quadCount` * 4 vertices as quads with these settings.
    void addQuadsToBatch(Texture* texture, GLProgramState* programState, BlendFunc blend, size_t quadCount);
    // Batches the next `indexCount` indices with these settings.
    void addToBatch(Texture* texture, GLProgramState* programState, BlendFunc blend, size_t indexCount);
    void flush();
    void setVertexPointers() const;

    // These are deques so that references to their elements stay valid when they grow.
    std::deque<RootQueue> roots = std::deque<RootQueue>(1);
    // Indexed by the queue id of a group. Those ids start at 1, so the first element stays empty.
    std::deque<Queue> groupQueues;

    // The rectangles of all queues. Both containers are cleared once the outermost queue has been drawn.
    std::deque<PlacedRects> placedRects;
    std::vector<QuadVertices> rectVertices;

    std::unique_ptr<BatchVertex[]> vertices;
    // The start of the batched vertices. It points into `vertices`, or directly into `rectVertices` as long
    // as only consecutive rectangles have been batched.
    const BatchVertex* firstVertex;
    size_t vertexCount = 0;
    // Empty while only quads are batched, because quads use a static index buffer.
    std::vector<uint16_t> indices;
    // Equals the size of `indices` once that is in use. Before that it counts positions in the
    // static quad index buffer.
    size_t indexCount = 0;
    std::vector<Batch> batches;

    GLuint quadIndexBuffer = 0;
    // Draws the batches that have no program state of their own.
    RefPtr<GLProgramState> standardState;

    size_t drawnBatches = 0;
    size_t drawnVertices = 0;
};

// Fills a static buffer with the indices for a full load of quads. The highest index is 65535, the
// last one that fits into 16 bits. flush() calls this when it first needs the buffer, and again
// after the context was lost.
void Renderer::State::createQuadIndices() {
    std::vector<uint16_t> quadIndices;
    quadIndices.reserve(maxQuads * indicesPerQuad);
    appendQuadIndices(&quadIndices, 0, maxQuads);
    gl::GenBuffers(1, &quadIndexBuffer);
    gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, quadIndexBuffer);
    gl::BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(quadIndices.size() * sizeof(uint16_t)),
                   quadIndices.data(), GL_STATIC_DRAW);
    gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

// Adds queues up to the group's id on demand. As destroyed groups give their ids back, the
// container grows with the number of groups alive at the same time, not with the number ever made.
Queue& Renderer::State::queueOf(const GroupCommand& group) {
    const auto id = static_cast<size_t>(group.getQueueId());
    if (id >= groupQueues.size())
        groupQueues.resize(id + 1);
    return groupQueues[id];
}

// Follows groups down to their content, so a texture is found however deeply its command is
// nested. An entry is null if a command has no texture.
void Renderer::State::collectTextures(const Queue& queue, std::vector<Texture*>* textures) {
    for (const RenderCommand* const command : queue.commands) {
        switch (command->getType()) {
            case RenderCommand::Type::Quad:
                textures->push_back(static_cast<const QuadCommand*>(command)->texture);
                break;
            case RenderCommand::Type::PlacedRects:
                textures->push_back(static_cast<const PlacedRects*>(command)->texture);
                break;
            case RenderCommand::Type::Triangles:
                textures->push_back(static_cast<const TrianglesCommand*>(command)->texture);
                break;
            case RenderCommand::Type::Custom:
                break;
            case RenderCommand::Type::Group:
                collectTextures(queueOf(*static_cast<const GroupCommand*>(command)), textures);
                break;
        }
    }
}

void Renderer::State::execute(Queue* queue) {
    // The queue is sorted once, before the walk. What a custom command adds to it meanwhile is
    // drawn after the rest, whatever its global order.
    queue->sort();
    // Iterate by index, because a custom command may queue more commands.
    for (size_t i = 0; i < queue->commands.size(); ++i) {
        RenderCommand* const command = queue->commands[i];
        switch (command->getType()) {
            case RenderCommand::Type::Quad:
                drawQuads(*static_cast<QuadCommand*>(command));
                break;
            case RenderCommand::Type::PlacedRects:
                drawPlacedRects(*static_cast<PlacedRects*>(command));
                break;
            case RenderCommand::Type::Triangles:
                drawTriangles(*static_cast<TrianglesCommand*>(command));
                break;
            case RenderCommand::Type::Custom:
                runCustom(*static_cast<CustomCommand*>(command));
                break;
            case RenderCommand::Type::Group:
                execute(&queueOf(*static_cast<GroupCommand*>(command)));
                break;
        }
    }
    // The vector keeps its memory for the next frame. A group's queue is emptied here too, so the
    // same group queued a second time draws nothing more.
    queue->commands.clear();
}

void Renderer::State::drawQuads(const QuadCommand& command) {
    const Quad* quad = command.quads;
    for (size_t left = command.quadCount; left > 0;) {
        // A command may hold more quads than fit at once: 20000 are drawn as 16384 and then 3616.
        const size_t count = std::min(left, maxQuads);
        BatchVertex* out = reserve(count * 4);
        for (const Quad* const end = quad + count; quad != end; ++quad) {
            *out++ = transformed(command.transform, quad->topLeft);
            *out++ = transformed(command.transform, quad->bottomLeft);
            *out++ = transformed(command.transform, quad->topRight);
            *out++ = transformed(command.transform, quad->bottomRight);
        }
        addQuadsToBatch(command.texture, command.programState, command.blend, count);
        left -= count;
    }
}

// Avoids copying where it can. If nothing is batched yet, the batch starts directly in
// `rectVertices`, and a run that follows in memory only extends it. The vertices are copied only
// if something else has been batched before them.
void Renderer::State::drawPlacedRects(const PlacedRects& rects) {
    // The arrays of four lie back to back, so they are read as one long row of vertices; rectangle
    // 10 starts at vertex 40.
    const BatchVertex* next = rectVertices.data()->data() + rects.firstRect * 4;
    for (size_t left = rects.count; left > 0;) {
        const size_t count = std::min(left, maxQuads);
        // Room is made before the next steps look at vertexCount, so after a flush the batch can
        // start anew at `next`. It also means that reserve() below never has to flush.
        if (vertexCount + count * 4 > maxVertices)
            flush();
        if (vertexCount == 0)
            firstVertex = next;
        // After 10 batched rectangles, number 11 is expected 40 vertices behind `firstVertex`. If
        // `next` is elsewhere, reserve() moves the earlier vertices into `vertices` and the new
        // ones are copied behind them.
        if (next != firstVertex + vertexCount)
            std::copy_n(next, count * 4, reserve(count * 4));
        addQuadsToBatch(rects.texture, rects.programState, rects.blend, count);
        next += count * 4;
        left -= count;
    }
}

void Renderer::State::drawTriangles(const TrianglesCommand& command) {
    const Triangles& mesh = command.triangles;
    if (mesh.vertexCount <= 0 || mesh.indexCount <= 0)
        return;
    const auto count = static_cast<size_t>(mesh.vertexCount);
    // A mesh is not split like a run of quads, because its triangles may refer to any of its
    // vertices.
    ENGINE_ASSERT(count <= maxVertices);
    if (count > maxVertices)
        return;

    // This has to come first: it may flush, which empties `indices` and resets vertexCount, and
    // both are read below.
    BatchVertex* const out = reserve(count);
    // No indices mean that only quads have been batched so far, drawn from the static buffer. A
    // mesh needs indices of its own, so those of the earlier quads are written out first and the
    // batches' positions stay valid. For 8 vertices that makes 12 indices.
    if (indices.empty())
        appendQuadIndices(&indices, 0, vertexCount / 4);
    // A copy, which the compiler can keep in registers while it writes vertices.
    const Mat4 transform = command.transform;
    for (size_t i = 0; i < count; ++i)
        out[i] = transformed(transform, mesh.vertices[i]);
    const size_t oldSize = indices.size();
    indices.resize(oldSize + static_cast<size_t>(mesh.indexCount));
    // The mesh counts from its own first vertex, so its indices are shifted by the vertices before
    // it: behind 8 batched vertices, index 2 becomes 10. vertexCount may therefore be raised only
    // after this loop.
    for (int i = 0; i < mesh.indexCount; ++i)
        indices[oldSize + static_cast<size_t>(i)] = static_cast<uint16_t>(vertexCount + mesh.indices[i]);
    vertexCount += count;
    addToBatch(command.texture, command.programState, command.blend, static_cast<size_t>(mesh.indexCount));
}

void Renderer::State::runCustom(const CustomCommand& command) {
    // Keeps the draw order, since the function draws at once. It also leaves no batched vertices
    // in `rectVertices`, which may move if the function adds rectangles.
    flush();
    if (command.func)
        command.func();
}

// Takes at most maxVertices. The caller fills the space and vertexCount is raised afterwards, not
// here.
BatchVertex* Renderer::State::reserve(size_t count) {
    if (vertexCount + count > maxVertices)
        flush();
    // The batch still lies in `rectVertices`. One draw call reads from one array, so its vertices
    // move to `vertices` before others can follow them.
    if (firstVertex != vertices.get()) {
        std::copy_n(firstVertex, vertexCount, vertices.get());
        firstVertex = vertices.get();
    }
    return vertices.get() + vertexCount;
}

// The vertices must already lie behind the batched ones, because this only counts them and adds
// indices.
void Renderer::State::addQuadsToBatch(Texture* texture, GLProgramState* programState, BlendFunc blend,
                                      size_t quadCount) {
    // Once a mesh is in the batch, the static buffer no longer fits and quads need written indices
    // as well. They start at the old vertexCount.
    if (!indices.empty())
        appendQuadIndices(&indices, vertexCount, quadCount);
    vertexCount += quadCount * 4;
    addToBatch(texture, programState, blend, quadCount * indicesPerQuad);
}

void Renderer::State::addToBatch(Texture* texture, GLProgramState* programState, BlendFunc blend,
                                 size_t count) {
    const GLuint textureName = texture ? texture->getName() : 0;
    const auto continues = [&](const Batch& batch) {
        // Two different program states can share a draw call if both are plain and use the same
        // program. A null state matches only another null, even though flush() replaces it with
        // the standard state.
        const bool sameShading =
            batch.programState == programState ||
            (batch.programState && programState && batch.programState->isPlain() && programState->isPlain() &&
             batch.programState->getGLProgram() == programState->getGLProgram());
        return sameShading && batch.texture == textureName && batch.blend == blend;
    };
    // Only the last batch is a candidate, since joining an earlier one would change the draw
    // order. The textures A, A, B, A make three batches.
    if (batches.empty() || !continues(batches.back()))
        batches.push_back({textureName, programState, blend, indexCount, 0});
    batches.back().indexCount += count;
    indexCount += count;
}

// Draws what has been batched, in order, and starts over. Without batches it leaves the GL state
// alone.
void Renderer::State::flush() {
    if (batches.empty())
        return;
    StateBlock::restore();
    setVertexPointers();
    const bool onlyQuads = indices.empty();
    if (onlyQuads && !quadIndexBuffer)
        createQuadIndices();
    gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, onlyQuads ? quadIndexBuffer : 0);
    // An offset into the bound index buffer, or a memory address if none is bound.
    const uintptr_t firstIndex = onlyQuads ? 0 : reinterpret_cast<uintptr_t>(indices.data());

    // The program states are applied with the identity matrix, because the vertices were
    // transformed when they were batched.
    for (const Batch& batch : batches) {
        // Bind the batch's texture first, because a uniform may replace it.
        gl::ActiveTexture(GL_TEXTURE0);
        gl::BindTexture(GL_TEXTURE_2D, batch.texture);
        gl::BlendFunc(batch.blend.src, batch.blend.dst);
        (batch.programState ? batch.programState : standardState.get())->apply(Mat4::identity);
        // The position becomes a distance in bytes: a batch that starts at index 12 begins 24
        // bytes in.
        gl::DrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_SHORT,
                         reinterpret_cast<const void*>(firstIndex + batch.firstIndex * sizeof(uint16_t)));
    }
    // Custom commands count on having no index buffer bound.
    gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);

    drawnBatches += batches.size();
    drawnVertices += vertexCount;
    // GL has read the client-side arrays by the time a draw call returns, so their memory can be
    // used again. `firstVertex` may keep its old value, since it is set anew before the next
    // vertices are batched.
    batches.clear();
    indices.clear();
    vertexCount = 0;
    indexCount = 0;
}

void Renderer::State::setVertexPointers() const {
    // Use client-side arrays: the vertices change every frame, so a buffer would only add a copy.
    gl::BindBuffer(GL_ARRAY_BUFFER, 0);
    constexpr GLsizei stride = sizeof(BatchVertex);
    gl::EnableVertexAttribArray(GLProgram::attributePosition);
    gl::EnableVertexAttribArray(GLProgram::attributeColor);
    gl::EnableVertexAttribArray(GLProgram::attributeTexCoord);
    // The pointers start at the first batched vertex, wherever that lies, so index 0 refers to it
    // in either array.
    gl::VertexAttribPointer(GLProgram::attributePosition, 3, GL_FLOAT, GL_FALSE, stride, &firstVertex->x);
    // Normalized, so the colour bytes 0 to 255 reach the shader as 0 to 1.
    gl::VertexAttribPointer(GLProgram::attributeColor, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride,
                            &firstVertex->color);
    gl::VertexAttribPointer(GLProgram::attributeTexCoord, 2, GL_FLOAT, GL_FALSE, stride,
                            &firstVertex->texCoord);
}

Renderer::Renderer() : state_(std::make_unique<State>()) {}

Renderer::~Renderer() = default;

void Renderer::addCommand(RenderCommand* command) {
    state_->openQueue().add(command);
}

// Transforms the rectangle immediately, so neither it nor the matrix has to outlive the call. Only
// the texture and the program state are kept as pointers.
void Renderer::addTexturedRect(float globalOrder, Texture* texture, GLProgramState* programState,
                               BlendFunc blend, const TexturedRect& rect, const Mat4& transform) {
    std::deque<PlacedRects>& runs = state_->placedRects;
    Queue& queue = state_->openQueue();
    // The run must be both the newest of all queues and the last command of the open queue. If a
    // command or a rectangle of another queue has come in between, extending it would break the
    // draw order or the unbroken row of its vertices.
    const bool continues = !runs.empty() && !queue.commands.empty() &&
                           queue.commands.back() == &runs.back() && runs.back().texture == texture &&
                           runs.back().programState == programState && runs.back().blend == blend &&
                           runs.back().getGlobalOrder() == globalOrder;
    if (!continues)
        queue.add(&runs.emplace_back(globalOrder, texture, programState, blend, state_->rectVertices.size()));
    runs.back().count++;
    state_->rectVertices.push_back(transformed(transform, rect));
}

// Only redirects the commands that follow. The group is drawn where it was itself added with
// addCommand().
void Renderer::pushGroup(GroupCommand* group) {
    state_->root().openGroups.push_back(group);
}

void Renderer::popGroup() {
    std::vector<GroupCommand*>& groups = state_->root().openGroups;
    ENGINE_ASSERT(!groups.empty());
    if (!groups.empty())
        groups.pop_back();
}

// Starts a separate top-level queue, which popQueue() draws at once while the commands of the
// outer one keep waiting.
void Renderer::pushQueue() {
    state_->roots.emplace_back();
}

void Renderer::popQueue() {
    render();
    // The last queue has to stay, because root() takes the back of the container without checking.
    ENGINE_ASSERT(state_->roots.size() > 1);
    if (state_->roots.size() > 1)
        state_->roots.pop_back();
}

void Renderer::render() {
    RootQueue& root = state_->root();
    // Ignore a call from a custom command: the draw order is already fixed.
    if (root.rendering)
        return;
    if (!state_->standardState)
        state_->standardState =
            GLProgramState::getOrCreateWithGLProgramName(GLProgram::positionTextureColorNoMVP);

    // Must come before execute(), which puts the GL names of the textures into the batches.
    if (!LostTextures::isEmpty()) {
        std::vector<Texture*> textures;
        state_->collectTextures(root.queue, &textures);
        LostTextures::restore(textures);
    }
    root.rendering = true;
    state_->execute(&root.queue);
    // Draws what the last commands have left in the batch.
    state_->flush();
    root.rendering = false;
    // An inner queue must leave the rectangles alone, because the outer queues may still hold runs
    // that refer to them.
    if (state_->roots.size() == 1) {
        state_->placedRects.clear();
        state_->rectVertices.clear();
        LostTextures::restoreNext();
    }

    // If this was called during a visit, queue the open groups again for the commands still to come.
    const std::vector<GroupCommand*> openGroups = std::exchange(root.openGroups, {});
    // The list was emptied first, so the nesting is rebuilt from the outside in: with A and B
    // open, A is added to the top-level queue and B to A.
    for (GroupCommand* group : openGroups) {
        addCommand(group);
        pushGroup(group);
    }
}

// GL's write masks also limit a clear, so they are opened first, and they stay open afterwards. An
// enabled scissor test still confines the clear to its box.
void Renderer::clear(const Color4F& color, float depth) {
    gl::ColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    gl::DepthMask(GL_TRUE);
    gl::StencilMask(~0u);
    gl::ClearColor(color.r, color.g, color.b, color.a);
    gl::ClearDepthf(depth);
    gl::ClearStencil(0);
    gl::Clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

// Compares bounding boxes, so a rotated rectangle just off a corner of the screen may still count
// as visible. Touching the edge counts as well.
bool Renderer::checkVisibility(const Mat4& transform, const Size& size) const {
    if (!visibilityTest_)
        return true;
    const Size screen = Director::getInstance()->getVisibleSize();
    // The half extents of the transformed rectangle's bounding box.
    const float* const m = transform.m;
    // A rectangle of 100 x 50 turned by 90 degrees has m[0] = m[5] = 0 and m[1] and m[4] of size
    // 1, so it reaches 25 to each side and 50 up and down.
    const float reachX = (std::fabs(m[0]) * size.width + std::fabs(m[4]) * size.height) / 2;
    const float reachY = (std::fabs(m[1]) * size.width + std::fabs(m[5]) * size.height) / 2;
    const Vec2 middle = transform.transformPoint(Vec2(size.width / 2, size.height / 2));
    return middle.x + reachX >= 0 && middle.x - reachX <= screen.width &&  //
           middle.y + reachY >= 0 && middle.y - reachY <= screen.height;
}

size_t Renderer::getDrawnBatches() const {
    return state_->drawnBatches;
}
size_t Renderer::getDrawnVertices() const {
    return state_->drawnVertices;
}
// For code that makes its own draw calls; flush() counts only the batches.
void Renderer::addDrawnBatches(size_t count) {
    state_->drawnBatches += count;
}
void Renderer::addDrawnVertices(size_t count) {
    state_->drawnVertices += count;
}

// The counters add up over all flushes, those of inner queues included, until they are reset here.
void Renderer::beginFrame() {
    state_->drawnBatches = 0;
    state_->drawnVertices = 0;
}

void Renderer::handleContextLost() {
    ContextResource::recreateAll();
    // The buffer is gone with the old context. The 0 makes the next flush with nothing but quads
    // build a new one.
    state_->quadIndexBuffer = 0;
    // Sent last, when the context resources have already been told to recreate themselves.
    Director::getInstance()->getEventDispatcher()->dispatchCustomEvent("event_renderer_recreated");
}

}  // namespace engine
