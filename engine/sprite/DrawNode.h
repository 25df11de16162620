#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

/// Lines and filled shapes, given once and drawn every frame until clear(). Shapes cover those added before.
/// Their colours are drawn as given, whatever the node's own colour and opacity.
class DrawNode : public Node {
public:
    static constexpr float defaultLineWidth = 2;

    static DrawNode* create(float lineWidth = defaultLineWidth);

    DrawNode();

    /// For lines drawn from now on, in points.
    void setLineWidth(float width) { lineWidth_ = width; }

    void drawLine(Vec2 from, Vec2 to, const Color4F& color);
    /// The lines between the points; closed, also from the last to the first.
    void drawPoly(std::span<const Vec2> points, bool closed, const Color4F& color);
    /// Any two opposite corners.
    void drawSolidRect(Vec2 corner, Vec2 opposite, const Color4F& color);
    /// The points go around a convex shape.
    void drawSolidPoly(std::span<const Vec2> points, const Color4F& color);
    void clear();

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~DrawNode() override;

private:
    // As much as one command takes.
    struct Mesh {
        std::vector<Vertex> vertices;
        std::vector<uint16_t> indices;
        TrianglesCommand command;
    };

    std::deque<Mesh> meshes_;
    float lineWidth_ = defaultLineWidth;
};

}  // namespace engine
