#pragma once

#include <string>
#include <vector>

#include "engine/sprite/ClippingNode.h"

namespace engine {
class DrawNode;
}

/// Clips its children to the inside of a polygon, or to the outside when inverted. The vertices are in the
/// node's local space. A new node has no polygon and shows nothing.
class PolygonClippingNode : public engine::ClippingNode {
public:
    static PolygonClippingNode* create();
    static PolygonClippingNode* createWithData(const std::vector<engine::Vec2>& verts, bool closed,
                                               bool reversed);
    static PolygonClippingNode* createWithFile(const std::string& file);

    bool init() override;

    /// Sets the polygon and clears the polygon file's name. `closed` means that the last vertex repeats the
    /// first, and `reversed` that the vertices are in clockwise order.
    void setPolygonVerts(const std::vector<engine::Vec2>& verts, bool closed, bool reversed);
    /// Sets the polygon, detecting whether it is closed and which way it winds.
    void setPolygonVerts(const std::vector<engine::Vec2>& verts);
    /// Loads the polygon from a JSON file. A missing or malformed file results in an empty polygon.
    void setPolygonFile(const std::string& file);
    const std::string& getPolygonFile() const { return polygonFile_; }

    /// Enables a red outline through the vertices that were last passed to setPolygonVerts().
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
