/*
 * Collects shapes as triangles in the node's space and queues them again on every draw. Lines and
 * rectangles are turned into polygons, and drawSolidPoly() appends each polygon to the last mesh,
 * opening another when the 16-bit indices would run out. draw() queues one command per mesh in the
 * order of adding. The renderer gets pointers to those commands, and a deque does not move its
 * existing elements when one is added at the back.
 */
#include "engine/sprite/DrawNode.h"

#include <array>

#include "engine/base/Log.h"
#include "engine/render/GLProgram.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Renderer.h"

namespace engine {

namespace {

// The most vertices that 16-bit indices can address.
constexpr size_t maxVertices = 65536;

// Multiplies the colour by its opacity before converting to bytes. Red 1 at opacity 0.5 passes
// 127.5 + 0.5 = 128 to toByte().
Color4B premultiplied(const Color4F& color) {
    const auto byte = [](float value) { return toByte(value * 255 + 0.5f); };
    return {byte(color.r * color.a), byte(color.g * color.a), byte(color.b * color.a), byte(color.a)};
}

}  // namespace

DrawNode* DrawNode::create(float lineWidth) {
    DrawNode* node = engine::create<DrawNode>();
    if (node)
        node->setLineWidth(lineWidth);
    return node;
}

DrawNode::DrawNode() = default;
DrawNode::~DrawNode() = default;

// Turns the line into a rectangle. At width 2, a line from (0, 0) to (10, 0) gets the corners (-1,
// -1), (11, -1), (11, 1) and (-1, 1). Equal end points have no direction, so (1, 0) stands in and
// the result is a square.
void DrawNode::drawLine(Vec2 from, Vec2 to, const Color4F& color) {
    // Extend both ends by half the width, so that an outline has no gaps at its corners.
    const Vec2 direction = from == to ? Vec2(1, 0) : (to - from).normalized();
    const Vec2 along = direction * (lineWidth_ / 2);
    const Vec2 across(-along.y, along.x);
    from -= along;
    to += along;
    drawSolidPoly(std::array{from - across, to - across, to + across, from + across}, color);
}

void DrawNode::drawPoly(std::span<const Vec2> points, bool closed, const Color4F& color) {
    for (size_t i = 1; i < points.size(); ++i)
        drawLine(points[i - 1], points[i], color);
    // With two points the closing line would cover the first line again, which would show in a
    // translucent colour.
    if (closed && points.size() > 2)
        drawLine(points.back(), points.front(), color);
}

void DrawNode::drawSolidRect(Vec2 corner, Vec2 opposite, const Color4F& color) {
    drawSolidPoly(std::array{corner, Vec2(opposite.x, corner.y), opposite, Vec2(corner.x, opposite.y)},
                  color);
}

void DrawNode::drawSolidPoly(std::span<const Vec2> points, const Color4F& color) {
    if (points.size() < 3)
        return;
    // A shape cannot be split between meshes, because its triangles all share its first vertex.
    if (points.size() > maxVertices) {
        log("DrawNode: a shape of %zu points is too large", points.size());
        return;
    }
    if (meshes_.empty() || meshes_.back().vertices.size() + points.size() > maxVertices)
        meshes_.emplace_back();

    Mesh& mesh = meshes_.back();
    const size_t first = mesh.vertices.size();
    const Color4B vertexColor = premultiplied(color);
    for (const Vec2 point : points) {
        Vertex& vertex = mesh.vertices.emplace_back();
        vertex.x = point.x;
        vertex.y = point.y;
        vertex.color = vertexColor;
    }
    // Builds a fan around the shape's first point. Four points added after four existing vertices
    // have first = 4 and give the triangles 4, 5, 6 and 4, 6, 7.
    for (size_t i = first + 2; i < mesh.vertices.size(); ++i) {
        for (const size_t corner : {first, i - 1, i})
            mesh.indices.push_back(static_cast<uint16_t>(corner));
    }
}

void DrawNode::clear() {
    meshes_.clear();
}

void DrawNode::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    GLProgramState* state = getGLProgramState();
    if (!state)
        state = GLProgramState::getOrCreateWithGLProgramName(GLProgram::positionColor);
    for (Mesh& mesh : meshes_) {
        const Triangles triangles{mesh.vertices.data(), mesh.indices.data(), int(mesh.vertices.size()),
                                  int(mesh.indices.size())};
        // The blend function matches the colours, which were premultiplied when the shape was
        // added.
        mesh.command.init(getGlobalZOrder(), nullptr, state, BlendFunc::premultiplied, triangles, transform,
                          flags);
        renderer->addCommand(&mesh.command);
    }
}

}  // namespace engine
