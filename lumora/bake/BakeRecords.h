#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/render/Vertex.h"

/// The position of a baked vertex, in the node's space. Whole numbers need half the memory of floats.
struct BAKE_POS_INT {
    int16_t x = 0;
    int16_t y = 0;
    friend constexpr bool operator==(BAKE_POS_INT, BAKE_POS_INT) = default;
};

/// Which entry of each of a slot's lists applies in one frame.
struct BakeFrameInfo {
    uint8_t blendIndex = 0;
    uint16_t colorIndex = 0;
    uint16_t alphaIndex = 0;
    uint8_t uvIndex = 0;
    uint8_t indicesIndex = 0;
    int16_t posIndex = 0;
};

/// A change of the draw order, which applies from the frame after `frame`.
struct DrawOrderMD {
    int frame = 0;
    int drawOrderIndex = 0;
    friend bool operator==(const DrawOrderMD&, const DrawOrderMD&) = default;
};

/// The names of the events that fire in one frame, in their order.
struct EventMD {
    int frame = 0;
    std::vector<std::string> eventName;
    friend bool operator==(const EventMD&, const EventMD&) = default;
};

/// A picture that replaces the one a slot was baked with.
struct OrvSkinInfo {
    // The corners of the picture in its texture, in texture coordinates.
    engine::Vec2 uvMin{1, 1};
    engine::Vec2 uvMax;
    // In pixels.
    engine::Vec2 regionSize{1, 1};
    engine::Vec2 textureSize{1, 1};
    std::string frameName;  ///< the sprite frame whose texture is used; if empty, nothing is replaced
};

/// What one node knows about one slot of the animation that it plays. OrvSlotBakeModel fills it.
struct BKAE_FRAME_PLAY {
    int bufferIndex = -1;            ///< the slot's buffer among the node's vertex buffers; set by the node
    bool drawAttachedFirst = false;  ///< a node is attached in front of this slot; set by the node
    /// The vertices hold the slot's colours and texture coordinates, so that these are only written again if
    /// they change during the animation. Clear it after writing to the vertices.
    bool uvDone = false;
    std::string slotName;
    engine::Color4B color;  ///< the colour of every vertex
    BakeFrameInfo written;  ///< what the vertices hold
    /// What getTriangles() filled last. The vertices belong to `ownVertices` or to the node, and the indices
    /// to the slot model.
    engine::Triangles triangles;
    std::vector<engine::Vertex> ownVertices;
    int skipCount = 0;  ///< how many frames without the slot setFrameSkip() has counted
};
