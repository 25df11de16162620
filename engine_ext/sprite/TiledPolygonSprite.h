#pragma once

#include <string>
#include <vector>

#include "engine/render/ContextResource.h"
#include "engine/sprite/Sprite.h"

namespace PrototTriangle {
class TriangleInfo;
}

/// Fills a triangle mesh by tiling one sprite frame, starting at the upper left corner of the mesh's bounding
/// box. It is always opaque, and setting a frame does not change its content size.
///
/// A material's shaders receive the position in the sprite's local space, a texture coordinate that changes
/// by 1 per tile, and the uniforms "u_modelview", "u_texRectOffset" and "u_texRectSize".
class TiledPolygonSprite : public engine::Sprite, public engine::ContextResource {
public:
    static TiledPolygonSprite* create();

    TiledPolygonSprite();
    bool init() override;

    /// Loads the mesh from a triangle file, unless the name is unchanged. A missing file or an out-of-range
    /// vertex index clears the mesh. A file that cannot be parsed leaves the current mesh in place.
    void setPbvertsFile(const std::string& name);

    /// Sets the frame to tile. An unknown name clears the frame, but the previous image is still drawn.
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
    // The frame's rectangle in normalized texture coordinates.
    engine::Rect textureArea_;
    // True if the frame is stored rotated by 90 degrees. The texture coordinates are then rotated, too.
    bool isStoredTurned_ = false;
    engine::CustomCommand command_;
    uint32_t vertexBuffer_ = 0;
    bool uploaded_ = false;
};
