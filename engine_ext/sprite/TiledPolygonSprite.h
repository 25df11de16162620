#pragma once

#include <string>
#include <vector>

#include "engine/render/ContextResource.h"
#include "engine/sprite/Sprite.h"

namespace PrototTriangle {
class TriangleInfo;
}

/// Fills a mesh of triangles with copies of one sprite frame, laid edge to edge from the upper left corner of
/// the mesh's bounding box. It is always opaque, and the frame does not change its content size.
///
/// A material's shaders get the position in the sprite's own space, a texture coordinate that grows by 1 a
/// copy, and "u_modelview", "u_texRectOffset" and "u_texRectSize".
class TiledPolygonSprite : public engine::Sprite, public engine::ContextResource {
public:
    static TiledPolygonSprite* create();

    TiledPolygonSprite();
    bool init() override;

    /// Reads the mesh when the name is another than before. A missing file leaves nothing to draw; a
    /// malformed one keeps the mesh that is on the screen.
    void setPbvertsFile(const std::string& name);

    /// An unknown name forgets the frame but goes on showing its picture.
    void setSpriteFrame(const std::string& name) override;
    void setSpriteFrame(engine::SpriteFrame* frame) override;

    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;
    void recreate() override;

protected:
    ~TiledPolygonSprite() override;

private:
    struct MeshVertex {
        engine::Vec2 position;
        engine::Vec2 texCoord;
    };

    bool readMesh(const PrototTriangle::TriangleInfo& triangles);
    void layTiles();
    void uploadMesh();
    void onDraw();

    std::string pbvertsFile_;
    std::vector<MeshVertex> mesh_;
    engine::Vec2 meshTopLeft_;
    engine::Size tileSize_;
    // The frame's part of the texture, as fractions.
    engine::Vec2 atlasOffset_;
    engine::Vec2 atlasSize_;
    engine::CustomCommand command_;
    uint32_t vertexBuffer_ = 0;
    bool uploaded_ = false;
};
