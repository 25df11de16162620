#pragma once

#include <string>
#include <vector>

#include "engine/sprite/ClippingNode.h"

namespace engine {
class DrawNode;
}

/// Shows its children only inside a polygon, or when inverted only outside. Its corners stand in the node's
/// own space. At first it has none, and shows nothing.
class PolygonClippingNode : public engine::ClippingNode {
public:
    static PolygonClippingNode* create();
    static PolygonClippingNode* createWithData(const std::vector<engine::Vec2>& verts, bool closed,
                                               bool reversed);
    static PolygonClippingNode* createWithFile(const std::string& file);

    bool init() override;

    /// Closed: the last corner repeats the first. Reversed: they run clockwise. Forgets the polygon file.
    void setPolygonVerts(const std::vector<engine::Vec2>& verts, bool closed, bool reversed);
    /// Finds both out by itself.
    void setPolygonVerts(const std::vector<engine::Vec2>& verts);
    /// A file that is missing or malformed gives an empty polygon.
    void setPolygonFile(const std::string& file);
    const std::string& getPolygonFile() const { return polygonFile_; }

    /// Outlines the corners last given to setPolygonVerts() in red.
    void setDebugVertsEnabled(bool enabled) { debugVerts_ = enabled; }
    bool getDebugVertsEnabled() const { return debugVerts_; }

    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, uint32_t flags) override;

protected:
    ~PolygonClippingNode() override;

private:
    void clipTo(std::vector<engine::Vec2> polygon, bool closed, bool reversed);
    void _drawDebugVerts();

    std::string polygonFile_;
    std::vector<engine::Vec2> verts_;
    engine::RefPtr<engine::DrawNode> shape_;
    engine::RefPtr<engine::DrawNode> outline_;
    bool hasShape_ = false;
    bool debugVerts_ = false;
};
