/*
 * Reduces the triangles that a slot draws in each captured frame to lists of successive values and
 * one change byte per frame. bakeFrameInfo() passes each attribute through a setter to record(),
 * which appends a value only if it differs from the last entry and then marks the current frame.
 * finishBake() turns the change bytes into the tables for playing and must come last.
 */
#include "engine/math/WholeNumber.h"
#include "lumora/bake/OrvSlotBakeModel.h"

namespace {

/// Compares the sizes and three entries. That is enough for meshes, whose data differs all over, and keeps
/// the capture fast.
template <typename List, typename Equal>
bool looksEqual(const List& a, const List& b, Equal isEqual) {
    if (a.size() != b.size())
        return false;
    // The test for empty lists must come first, since front() and back() need an entry. Of 6
    // entries, numbers 0, 3 and 5 are compared.
    return a.empty() || (isEqual(a.front(), b.front()) && isEqual(a.back(), b.back()) &&
                         isEqual(a[a.size() / 2], b[b.size() / 2]));
}

bool _uvVectIsEqual(const OrvSlotBakeModel::TexCoords& a, const OrvSlotBakeModel::TexCoords& b) {
    return looksEqual(a, b, [](engine::Tex2F x, engine::Tex2F y) { return x.u == y.u && x.v == y.v; });
}

bool _indicesVectIsEqual(const OrvSlotBakeModel::Indices& a, const OrvSlotBakeModel::Indices& b) {
    return looksEqual(a, b, std::equal_to<>());
}

}  // namespace

// The first value sets no bit, because playing starts at index 0 of each list. Colours A, A, B in
// three frames give the list A, B and a bit in frame 3 only. The bit goes to the last change byte,
// so startBakeOneFrame() must have been called for this frame.
template <typename T, typename Equal>
void OrvSlotBakeModel::record(T value, std::vector<T>* list, Change change, Equal isEqual) {
    if (!list->empty()) {
        if (isEqual(list->back(), value))
            return;
        frameChangeArr_.back() |= change;
    }
    list->push_back(std::move(value));
}

void OrvSlotBakeModel::bakeFrameInfo(const std::string& attachmentName, const std::string& texName,
                                     engine::Texture* texture, engine::BlendFunc blend,
                                     const engine::Triangles& triangles) {
    slotTexName_ = texName;
    // Set before _setTriangles(), which reads it. Skipped frames leave the last name alone, so a
    // slot that returns with the same attachment does not record its texture coordinates again.
    attachmentChanged_ = attachmentName != lastAttachmentName_;
    lastAttachmentName_ = attachmentName;
    if (attachmentChanged_)
        _setTexture(texture);
    _setBlendFunc(blend);
    _setTriangles(triangles);
}

void OrvSlotBakeModel::_setTexture(engine::Texture* texture) {
    record(engine::RefPtr<engine::Texture>(texture), &textureArray_, changesTexture);
}

void OrvSlotBakeModel::_setBlendFunc(engine::BlendFunc blend) {
    record(blend, &blendFuncArray_, changesBlendFunc);
}

void OrvSlotBakeModel::_setTriangles(const engine::Triangles& triangles) {
    const std::span vertices(triangles.vertices, size_t(triangles.vertexCount));
    Positions positions;
    for (const engine::Vertex& vertex : vertices) {
        const int x = engine::toInt(vertex.x);
        const int y = engine::toInt(vertex.y);
        extendTo(x, y);
        // Stored in 16 bits, so coordinates must lie between -32768 and 32767.
        positions.push_back({static_cast<int16_t>(x), static_cast<int16_t>(y)});
    }
    record(std::move(positions), &posArray_, changesPositions);
    // The first vertex stands for the colour of all. A frame without vertices records an empty
    // position list but no colour.
    if (!vertices.empty()) {
        const engine::Color4B color = vertices.front().color;
        record(engine::Color3B{color.r, color.g, color.b}, &colorArray_, changesColor);
        record(color.a, &alphaArray_, changesAlpha);
    }
    if (attachmentChanged_) {
        TexCoords texCoords;
        for (const engine::Vertex& vertex : vertices)
            texCoords.push_back(vertex.texCoord);
        record(std::move(texCoords), &uvArray_, changesUvs, _uvVectIsEqual);
        record(Indices(triangles.indices, triangles.indices + triangles.indexCount), &indicesArray_,
               changesIndices, _indicesVectIsEqual);
    }
}

void OrvSlotBakeModel::finishBake() {
    initBakeFrameInfos();
    // Must follow initBakeFrameInfos(), which sets drawSlot_ from the vertex counts alone. The
    // texture is required only here, because models read from a file have none.
    drawSlot_ = drawSlot_ && !textureArray_.empty();
    bakeFinish_ = true;
}
