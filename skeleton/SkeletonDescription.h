#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

namespace skeleton {

// What a skeleton file says, whichever form it has. Everything refers to other things by their index in these
// lists; nothing is checked before SkeletonData::build().

/// Stands for "none" wherever an index is expected.
inline constexpr uint16_t none = 0xFFFF;

/// A place in the parent bone's space. Degrees run clockwise, as everywhere in the engine.
struct BoneTransform {
    engine::Vec2 position;
    float rotation = 0;
    engine::Vec2 scale{1, 1};
    /// Turns the x and the y axis on their own.
    engine::Vec2 shear;
    friend bool operator==(const BoneTransform&, const BoneTransform&) = default;
};

enum class BlendMode : uint8_t { Normal, Additive, Multiply, Screen };

/// What a timeline changes; the first four belong to bones, the last one to slots.
enum class Channel : uint8_t { Rotation, Position, Scale, Shear, Color };

/// How many numbers a key of that channel has.
constexpr int widthOf(Channel channel) {
    return channel == Channel::Rotation ? 1 : channel == Channel::Color ? 4 : 2;
}

struct BoneDescription {
    std::string name;
    /// An earlier bone, or none.
    uint16_t parent = none;
    BoneTransform setup;
    friend bool operator==(const BoneDescription&, const BoneDescription&) = default;
};

struct SlotDescription {
    std::string name;
    uint16_t bone = 0;
    engine::Color4F color;
    BlendMode blend = BlendMode::Normal;
    /// The attachment name shown in the setup pose, or none.
    uint16_t attachment = none;
    friend bool operator==(const SlotDescription&, const SlotDescription&) = default;
};

/// A name under which a slot can show something; each skin may put a picture behind it.
struct AttachmentName {
    uint16_t slot = 0;
    std::string name;
    friend bool operator==(const AttachmentName&, const AttachmentName&) = default;
};

struct MeshVertex {
    /// In the space of the slot's bone, in the setup pose.
    engine::Vec2 position;
    /// Fractions of the untrimmed picture, from its upper left corner.
    engine::Vec2 texCoord;
    friend bool operator==(const MeshVertex&, const MeshVertex&) = default;
};

/// How much of a vertex follows a bone. A vertex without weights follows the slot's bone.
struct VertexWeight {
    uint16_t vertex = 0;
    uint16_t bone = 0;
    float weight = 1;
    friend bool operator==(const VertexWeight&, const VertexWeight&) = default;
};

/// A picture on a slot: as it is, or stretched over a mesh when there are vertices.
struct AttachmentDescription {
    uint16_t name = 0;
    std::string picture;
    engine::Color4F color;
    /// Where the picture's centre lies in the space of the slot's bone. Without meaning for a mesh.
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

/// The way from one key to the next.
struct Easing {
    enum class Kind : uint8_t { Linear, Stepped, Curve };
    Kind kind = Kind::Linear;
    /// Of a curve: the control points of a cubic Bezier curve from (0, 0) to (1, 1).
    engine::Vec2 from;
    engine::Vec2 to{1, 1};
    friend bool operator==(const Easing&, const Easing&) = default;
};

struct ValueKey {
    float time = 0;
    /// Relative to the setup pose: added, for scales multiplied. Colours replace it.
    float values[4] = {};
    Easing easing;
    friend bool operator==(const ValueKey&, const ValueKey&) = default;
};

struct ValueTimelineDescription {
    Channel channel = Channel::Rotation;
    /// A bone, or for colours a slot.
    uint16_t target = 0;
    std::vector<ValueKey> keys;
    friend bool operator==(const ValueTimelineDescription&, const ValueTimelineDescription&) = default;
};

struct AttachmentKey {
    float time = 0;
    /// An attachment name of the timeline's slot, or none.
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
    /// Every slot once, the rearmost first.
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
    /// Seconds; keys beyond it make it longer.
    float duration = 0;
    std::vector<ValueTimelineDescription> values;
    std::vector<AttachmentTimeline> attachments;
    std::vector<DrawOrderKey> drawOrders;
    std::vector<EventKey> events;
    friend bool operator==(const AnimationDescription&, const AnimationDescription&) = default;
};

struct SkeletonDescription {
    std::vector<BoneDescription> bones;
    /// The rearmost first.
    std::vector<SlotDescription> slots;
    std::vector<AttachmentName> attachmentNames;
    /// The first skin shows wherever the chosen one has nothing.
    std::vector<SkinDescription> skins;
    std::vector<AnimationDescription> animations;
    friend bool operator==(const SkeletonDescription&, const SkeletonDescription&) = default;
};

}  // namespace skeleton
