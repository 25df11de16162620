#pragma once

#include <cstdint>

#include "engine/math/Color.h"

namespace engine {

struct Tex2F {
    float u = 0;
    float v = 0;
};

/// The vertex format of all quads and triangle meshes.
struct Vertex {
    float x = 0;
    float y = 0;
    float z = 0;
    Color4B color;
    Tex2F texCoord;
    // Space for extra attributes of custom programs. The engine neither reads nor writes it.
    uint8_t custom[64] = {};
};
static_assert(sizeof(Vertex) == 88);

/// Four vertices, drawn as the triangles (top left, bottom left, top right) and (top right, bottom
/// left, bottom right).
struct Quad {
    Vertex topLeft;
    Vertex bottomLeft;
    Vertex topRight;
    Vertex bottomRight;
};
static_assert(sizeof(Quad) == 352);

/// An axis-aligned rectangle in one colour that shows part of a texture. It is smaller than a Quad because a
/// frame may draw tens of thousands of them.
struct TexturedRect {
    float left = 0;
    float bottom = 0;
    float right = 0;
    float top = 0;
    Color4B color;
    // The texture coordinates of the corners.
    Tex2F topLeft;
    Tex2F bottomLeft;
    Tex2F topRight;
    Tex2F bottomRight;
};

/// A view of a triangle mesh. The owner must keep the data alive until the frame is drawn.
struct Triangles {
    const Vertex* vertices = nullptr;
    const uint16_t* indices = nullptr;
    int vertexCount = 0;
    int indexCount = 0;
};

}  // namespace engine
