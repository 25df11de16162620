/*
 * Clips children with a stencil made of filled triangles. Vertices come from the caller or from a
 * JSON file, and both ways end in clipTo(), which brings them into counter-clockwise order,
 * triangulates them and redraws the stencil shape. visit() refreshes the optional debug outline
 * before the base class draws. The outline uses the vertices as they were passed in, not the
 * reordered ones.
 */
#include "engine_ext/clipping/PolygonClippingNode.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/sprite/DrawNode.h"
#include "engine_ext/clipping/Triangulation.h"

using engine::DrawNode;
using engine::Vec2;
using nlohmann::json;

namespace {

// Keeps the outline above children with lower z-orders.
constexpr int outlineZOrder = 9999;

// Triangulation takes time quadratic in the number of vertices.
constexpr size_t maxFileVerts = 10000;

struct PolygonFile {
    std::vector<Vec2> verts;
    bool closed = false;
    bool clockwise = false;
};

bool readVert(const json& vert, Vec2* out) {
    if (!vert.is_array() || vert.size() < 2 || !vert[0].is_number() || !vert[1].is_number())
        return false;
    *out = {vert[0].get<float>(), vert[1].get<float>()};
    // A number such as 1e39 is valid JSON but does not fit a float, so the range is checked after
    // the conversion.
    return std::isfinite(out->x) && std::isfinite(out->y);
}

/// Parses a polygon file. Returns false if it is malformed.
bool parse(const std::string& text, PolygonFile* file) {
    json content = json::parse(text, nullptr, false);
    // Text that is not JSON yields a discarded value, which is no object and is refused here as
    // well.
    if (!content.is_object())
        return false;
    // Use references: copying a JSON value recurses as deeply as the file is nested.
    const json& verts = content["verts"];
    // Looking up a missing key inserts a null, which the type checks below refuse. Such an
    // insertion leaves the references to other members valid.
    const json& closed = content["close"];
    const json& clockwise = content["clockwise"];
    if (!verts.is_array() || verts.size() > maxFileVerts || !closed.is_boolean() || !clockwise.is_boolean())
        return false;
    file->closed = closed.get<bool>();
    file->clockwise = clockwise.get<bool>();
    file->verts.resize(verts.size());
    for (size_t i = 0; i < verts.size(); ++i) {
        if (!readVert(verts[i], &file->verts[i]))
            return false;
    }
    return true;
}

/// Returns twice the polygon's area, negative if the vertices are in clockwise order.
float signedArea(const std::vector<Vec2>& verts, size_t count) {
    float sum = 0;
    // For the square (0,0), (1,0), (1,1), (0,1), the two upper vertices add 1 each and the lower
    // ones 0, giving 2 for an area of 1. With a count of zero the loop is skipped, so there is no
    // division by zero.
    for (size_t i = 0; i < count; ++i)
        sum += verts[i].y * (verts[(i + count - 1) % count].x - verts[(i + 1) % count].x);
    return sum;
}

}  // namespace

PolygonClippingNode* PolygonClippingNode::create() {
    return engine::create<PolygonClippingNode>();
}

PolygonClippingNode* PolygonClippingNode::createWithData(const std::vector<Vec2>& verts, bool closed,
                                                         bool reversed) {
    PolygonClippingNode* const node = create();
    if (node)
        node->setPolygonVerts(verts, closed, reversed);
    return node;
}

PolygonClippingNode* PolygonClippingNode::createWithFile(const std::string& file) {
    PolygonClippingNode* const node = create();
    if (node)
        node->setPolygonFile(file);
    return node;
}

PolygonClippingNode::~PolygonClippingNode() = default;

bool PolygonClippingNode::init() {
    // The shape is created once and stays the stencil; clipTo() only changes its contents and
    // needs it to exist.
    shape_ = DrawNode::create();
    setStencil(shape_.get());
    return ClippingNode::init();
}

void PolygonClippingNode::setPolygonVerts(const std::vector<Vec2>& verts, bool closed, bool reversed) {
    polygonFile_.clear();
    verts_ = verts;
    clipTo(verts, closed, reversed);
}

void PolygonClippingNode::setPolygonVerts(const std::vector<Vec2>& verts) {
    // The repeated last vertex is left out of the area. An area of zero or NaN is not greater than
    // 0 and therefore counts as reversed.
    const bool closed = verts.size() > 2 && verts.front() == verts.back();
    const size_t count = verts.size() - (closed ? 1 : 0);
    setPolygonVerts(verts, closed, !(signedArea(verts, count) > 0));
}

void PolygonClippingNode::setPolygonFile(const std::string& file) {
    polygonFile_ = file;
    PolygonFile polygon;
    if (!file.empty() && !parse(engine::FileUtils::getInstance()->getStringFromFile(file), &polygon)) {
        engine::log("%s is no polygon file", file.c_str());
        // Parsing may have stored flags and some vertices before it met a bad one, so they are
        // discarded. The file name is kept even then.
        polygon = {};
    }
    clipTo(std::move(polygon.verts), polygon.closed, polygon.clockwise);
}

void PolygonClippingNode::clipTo(std::vector<Vec2> polygon, bool closed, bool reversed) {
    // The repeated vertex has to go before the reversal, which would move it to the front.
    if (closed && !polygon.empty())
        polygon.pop_back();
    if (reversed)
        std::reverse(polygon.begin(), polygon.end());

    const std::vector<Vec2> triangles = triangulate(polygon);
    // Fewer than three remaining vertices give no triangles, and the shape is left empty.
    hasShape_ = !triangles.empty();
    shape_->clear();
    for (size_t i = 0; i < triangles.size(); i += 3)
        shape_->drawSolidPoly(std::span(triangles).subspan(i, 3), {1, 1, 1, 1});
}

void PolygonClippingNode::visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
                                uint32_t flags) {
    // This may add or remove a child, so it runs before the base class visits the children.
    if (visible_ && hasShape_)
        _drawDebugVerts();
    ClippingNode::visit(renderer, parentTransform, flags);
}

void PolygonClippingNode::_drawDebugVerts() {
    if (!debugVerts_ || verts_.empty()) {
        // The outline is detached before the reference is dropped; otherwise it would remain among
        // the children.
        if (outline_)
            outline_->removeFromParent();
        outline_ = nullptr;
        return;
    }
    if (!outline_) {
        outline_ = DrawNode::create();
        addChild(outline_.get());
    }
    // The outline is rebuilt on each visit, so new vertices show up without further notice.
    outline_->clear();
    outline_->drawPoly(verts_, true, {1, 0, 0, 1});
    outline_->setLocalZOrder(outlineZOrder);
}
