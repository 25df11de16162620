#pragma once

#include <cstdint>

#include "engine/math/Color.h"

namespace engine {

struct Tex2F {
    float u = 0;
    float v = 0;
};

/// One vertex as every quad and triangle batch stores it.
struct Vertex {
    float x = 0;
    float y = 0;
    float z = 0;
    Color4B color;
    Tex2F texCoord;
    // Room for further attributes of custom programs. The engine neither reads nor writes it.
    uint8_t custom[64] = {};
};
static_assert(sizeof(Vertex) == 88);

/// Four corners; drawn as the triangles (top left, bottom left, top right) and (top right, bottom left,
/// bottom right).
struct Quad {
    Vertex topLeft;
    Vertex bottomLeft;
    Vertex topRight;
    Vertex bottomRight;
};
static_assert(sizeof(Quad) == 352);

/// An upright rectangle in one colour that shows a part of a texture. Smaller than a quad, since a frame may
/// draw ten thousands of them.
struct TexturedRect {
    float left = 0;
    float bottom = 0;
    float right = 0;
    float top = 0;
    Color4B color;
    // The corners in the texture.
    Tex2F topLeft;
    Tex2F bottomLeft;
    Tex2F topRight;
    Tex2F bottomRight;
};

/// A mesh that its owner keeps until the frame is drawn.
struct Triangles {
    const Vertex* vertices = nullptr;
    const uint16_t* indices = nullptr;
    int vertexCount = 0;
    int indexCount = 0;
};

}  // namespace engine
