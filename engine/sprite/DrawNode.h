#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

/// Lines and filled shapes that are added once and drawn every frame until clear(). Later shapes cover
/// earlier ones. The node's own colour and opacity do not affect them.
class DrawNode : public Node {
public:
    static constexpr float defaultLineWidth = 2;

    static DrawNode* create(float lineWidth = defaultLineWidth);

    DrawNode();

    /// Sets the width, in points, of lines that are added from now on.
    void setLineWidth(float width) { lineWidth_ = width; }

    void drawLine(Vec2 from, Vec2 to, const Color4F& color);
    /// Adds lines between consecutive points and, if `closed` is true, from the last point to the first.
    void drawPoly(std::span<const Vec2> points, bool closed, const Color4F& color);
    /// Adds a filled rectangle, given any two opposite corners.
    void drawSolidRect(Vec2 corner, Vec2 opposite, const Color4F& color);
    /// Adds a filled polygon. The points must outline a convex shape, in order.
    void drawSolidPoly(std::span<const Vec2> points, const Color4F& color);
    void clear();

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~DrawNode() override;

private:
    // The geometry of one draw command.
    struct Mesh {
        std::vector<Vertex> vertices;
        std::vector<uint16_t> indices;
        TrianglesCommand command;
    };

    std::deque<Mesh> meshes_;
    float lineWidth_ = defaultLineWidth;
};

}  // namespace engine
