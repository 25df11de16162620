#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

namespace skeleton {

// The contents of a skeleton file, independent of the file format. Items refer to each other by their indices
// in these lists. Nothing is validated until SkeletonData::build().

/// The index that refers to no item.
inline constexpr uint16_t none = 0xFFFF;

/// A transform in the parent bone's space. Angles are in degrees clockwise, as everywhere in the engine.
struct BoneTransform {
    engine::Vec2 position;
    float rotation = 0;
    engine::Vec2 scale{1, 1};
    /// Rotates the x and y axes independently, in degrees.
    engine::Vec2 shear;
    friend bool operator==(const BoneTransform&, const BoneTransform&) = default;
};

enum class BlendMode : uint8_t { Normal, Additive, Multiply, Screen };

/// The property that a timeline animates. Color applies to slots, and the others to bones.
enum class Channel : uint8_t { Rotation, Position, Scale, Shear, Color };

/// Returns the number of values in one keyframe of the channel.
constexpr int widthOf(Channel channel) {
    return channel == Channel::Rotation ? 1 : channel == Channel::Color ? 4 : 2;
}

struct BoneDescription {
    std::string name;
    /// The index of an earlier bone, or `none` for a root bone.
    uint16_t parent = none;
    BoneTransform setup;
    friend bool operator==(const BoneDescription&, const BoneDescription&) = default;
};

struct SlotDescription {
    std::string name;
    uint16_t bone = 0;
    engine::Color4F color;
    BlendMode blend = BlendMode::Normal;
    /// The index of the attachment name shown in the setup pose, or `none`.
    uint16_t attachment = none;
    friend bool operator==(const SlotDescription&, const SlotDescription&) = default;
};

/// A named placeholder for an attachment of a slot. Each skin may supply its own image for it.
struct AttachmentName {
    uint16_t slot = 0;
    std::string name;
    friend bool operator==(const AttachmentName&, const AttachmentName&) = default;
};

struct MeshVertex {
    /// The position in the space of the slot's bone, in the setup pose.
    engine::Vec2 position;
    /// Normalized coordinates in the untrimmed image, from its upper left corner.
    engine::Vec2 texCoord;
    friend bool operator==(const MeshVertex&, const MeshVertex&) = default;
};

/// The influence of a bone on a vertex. A vertex without weights follows the slot's bone.
struct VertexWeight {
    uint16_t vertex = 0;
    uint16_t bone = 0;
    float weight = 1;
    friend bool operator==(const VertexWeight&, const VertexWeight&) = default;
};

/// An image attached to a slot. It is drawn as a quad, or mapped onto a mesh if `vertices` is not empty.
struct AttachmentDescription {
    uint16_t name = 0;
    std::string picture;
    engine::Color4F color;
    /// The transform of the image's centre in the space of the slot's bone. Meshes ignore it.
    BoneTransform place;
    std::vector<MeshVertex> vertices;
    std::vector<uint16_t> triangles;
    std::vector<VertexWeight> weights;
    friend bool operator==(const AttachmentDescription&, const AttachmentDescription&) = default;
};

struct SkinDescription {
    std::string name;
    std::vector<AttachmentDescription> attachments;
    friend bool operator==(const SkinDescription&, const SkinDescription&) = default;
};

/// The interpolation from one keyframe to the next.
struct Easing {
    enum class Kind : uint8_t { Linear, Stepped, Curve };
    Kind kind = Kind::Linear;
    /// For Kind::Curve, the two control points of a cubic Bezier curve from (0, 0) to (1, 1).
    engine::Vec2 from;
    engine::Vec2 to{1, 1};
    friend bool operator==(const Easing&, const Easing&) = default;
};

struct ValueKey {
    float time = 0;
    /// Scale values multiply the setup pose's, colours replace it, and all other values are added to it.
    float values[4] = {};
    Easing easing;
    friend bool operator==(const ValueKey&, const ValueKey&) = default;
};

struct ValueTimelineDescription {
    Channel channel = Channel::Rotation;
    /// The index of a bone, or of a slot for the Color channel.
    uint16_t target = 0;
    std::vector<ValueKey> keys;
    friend bool operator==(const ValueTimelineDescription&, const ValueTimelineDescription&) = default;
};

struct AttachmentKey {
    float time = 0;
    /// The index of one of the slot's attachment names, or `none` to show nothing.
    uint16_t attachment = none;
    friend bool operator==(const AttachmentKey&, const AttachmentKey&) = default;
};

struct AttachmentTimeline {
    uint16_t slot = 0;
    std::vector<AttachmentKey> keys;
    friend bool operator==(const AttachmentTimeline&, const AttachmentTimeline&) = default;
};

struct DrawOrderKey {
    float time = 0;
    /// Every slot index exactly once, from back to front.
    std::vector<uint16_t> slots;
    friend bool operator==(const DrawOrderKey&, const DrawOrderKey&) = default;
};

struct EventKey {
    float time = 0;
    std::string name;
    friend bool operator==(const EventKey&, const EventKey&) = default;
};

struct AnimationDescription {
    std::string name;
    /// In seconds. It is extended if there are later keyframes.
    float duration = 0;
    std::vector<ValueTimelineDescription> values;
    std::vector<AttachmentTimeline> attachments;
    std::vector<DrawOrderKey> drawOrders;
    std::vector<EventKey> events;
    friend bool operator==(const AnimationDescription&, const AnimationDescription&) = default;
};

struct SkeletonDescription {
    std::vector<BoneDescription> bones;
    /// In draw order, from back to front.
    std::vector<SlotDescription> slots;
    std::vector<AttachmentName> attachmentNames;
    /// The first skin supplies any attachment that the selected skin lacks.
    std::vector<SkinDescription> skins;
    std::vector<AnimationDescription> animations;
    friend bool operator==(const SkeletonDescription&, const SkeletonDescription&) = default;
};

}  // namespace skeleton
