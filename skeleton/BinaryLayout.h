/*
 * Spells out, value by value, how a SkeletonDescription is laid out as a sequence of bytes. The
 * overload for the whole skeleton hands its lists to the stream, and a stream such as InputStream
 * in BinaryReader.cpp calls the matching transfer() again for each item, so the calls descend from
 * skeleton to skin to attachment to vertex. Nothing in the data marks the fields, so the order of
 * the statements is the format: moving, adding or removing one changes how existing files are
 * read.
 */
#pragma once

#include <string_view>

#include "skeleton/SkeletonDescription.h"

namespace skeleton {

// The field order of the binary format, defined once for both the reader and the writer. A Stream provides
// operator() for strings, numbers, lists and enumerations. An enumeration is passed together with its
// highest valid value.

inline constexpr std::string_view binaryMark = "BONE";

template <typename Stream>
void transfer(Stream& stream, engine::Vec2& v) {
    stream(v.x);
    stream(v.y);
}

template <typename Stream>
void transfer(Stream& stream, engine::Color4F& c) {
    stream(c.r);
    stream(c.g);
    stream(c.b);
    stream(c.a);
}

template <typename Stream>
void transfer(Stream& stream, BoneTransform& t) {
    stream(t.position);
    stream(t.rotation);
    stream(t.scale);
    stream(t.shear);
}

template <typename Stream>
void transfer(Stream& stream, BoneDescription& bone) {
    stream(bone.name);
    stream(bone.parent);
    stream(bone.setup);
}

template <typename Stream>
void transfer(Stream& stream, SlotDescription& slot) {
    stream(slot.name);
    stream(slot.bone);
    stream(slot.color);
    // Screen has to remain the last blend mode. A mode added behind it would be rejected until
    // this bound is raised.
    stream(slot.blend, BlendMode::Screen);
    stream(slot.attachment);
}

template <typename Stream>
void transfer(Stream& stream, AttachmentName& name) {
    stream(name.slot);
    stream(name.name);
}

template <typename Stream>
void transfer(Stream& stream, MeshVertex& vertex) {
    stream(vertex.position);
    stream(vertex.texCoord);
}

template <typename Stream>
void transfer(Stream& stream, VertexWeight& weight) {
    stream(weight.vertex);
    stream(weight.bone);
    stream(weight.weight);
}

template <typename Stream>
void transfer(Stream& stream, AttachmentDescription& attachment) {
    stream(attachment.name);
    stream(attachment.picture);
    stream(attachment.color);
    stream(attachment.place);
    stream(attachment.vertices);
    stream(attachment.triangles);
    stream(attachment.weights);
}

template <typename Stream>
void transfer(Stream& stream, SkinDescription& skin) {
    stream(skin.name);
    stream(skin.attachments);
}

template <typename Stream>
void transfer(Stream& stream, Easing& easing) {
    stream(easing.kind, Easing::Kind::Curve);
    // The control points are stored for curves alone. The kind has to come first, because a reader
    // needs it to know whether they follow. For other kinds, `from` and `to` keep the values they
    // had.
    if (easing.kind == Easing::Kind::Curve) {
        stream(easing.from);
        stream(easing.to);
    }
}

template <typename Stream>
void transfer(Stream& stream, ValueTimelineDescription& timeline) {
    stream(timeline.channel, Channel::Color);
    stream(timeline.target);
    // Keys are transferred by a lambda, not by an overload for ValueKey, because a key alone does
    // not tell how many values it has. The channel transferred above does: with a width of 2, a
    // key is its time, values[0], values[1] and its easing, and the other values are left
    // untouched.
    stream(timeline.keys, [&](ValueKey& key) {
        stream(key.time);
        for (int i = 0; i < widthOf(timeline.channel); ++i)
            stream(key.values[i]);
        stream(key.easing);
    });
}

template <typename Stream>
void transfer(Stream& stream, AttachmentKey& key) {
    stream(key.time);
    stream(key.attachment);
}

template <typename Stream>
void transfer(Stream& stream, AttachmentTimeline& timeline) {
    stream(timeline.slot);
    stream(timeline.keys);
}

template <typename Stream>
void transfer(Stream& stream, DrawOrderKey& key) {
    stream(key.time);
    stream(key.slots);
}

template <typename Stream>
void transfer(Stream& stream, EventKey& key) {
    stream(key.time);
    stream(key.name);
}

template <typename Stream>
void transfer(Stream& stream, AnimationDescription& animation) {
    stream(animation.name);
    stream(animation.duration);
    stream(animation.values);
    stream(animation.attachments);
    stream(animation.drawOrders);
    stream(animation.events);
}

template <typename Stream>
void transfer(Stream& stream, SkeletonDescription& skeleton) {
    stream(skeleton.bones);
    stream(skeleton.slots);
    stream(skeleton.attachmentNames);
    stream(skeleton.skins);
    stream(skeleton.animations);
}

}  // namespace skeleton
