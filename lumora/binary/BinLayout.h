/*
 * Walks a scene document field by field and passes each value through a stream, which either fills
 * it in or writes it out. The walk starts at the overload for OrvFile: string table, sequences,
 * the sequence to play first, then the root node, which recurses into its children. Values have no
 * length or tag of their own, so a type that was transferred earlier decides how the bytes after
 * it are laid out. Changing the order or width of a field therefore shifts everything behind it.
 * Problems are reported through the stream, and the caller has to ask it at the end whether the
 * document is usable.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <string>
#include <string_view>

#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/LayoutUnits.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/reader/PropertyType.h"
#include "lumora/timeline/EasingType.h"

namespace lumora {

// The field order of binary scene files, defined once for the reader and the writer; FORMAT.md explains it.
// Both work on the document type of other scene files, so that everything after the reading is shared.
//
// A Stream provides operator() for numbers, texts, string indexes and lists, and fail(), which gives up.

inline constexpr std::string_view binarySceneMark = "ccbi";
// parseBinaryScene() returns null for any other number. A change to the layout below needs a new
// number, or files of the old layout would be read with the wrong fields.
inline constexpr uint16_t binarySceneVersion = 1;
// How deep nodes may lie inside each other, to protect the stack.
inline constexpr int maxNodeDepth = 100;

// An index into the file's string table.
enum class StringIndex : uint16_t {};

// Transfers a field of a message, which is a `Stored` in the file.
template <typename Stored, typename Stream, typename Message, typename Value, typename Parameter>
void field(Stream& stream, Message& message, Value (Message::*get)() const, void (Message::*set)(Parameter)) {
    // `Stored` sets the width in the file: an int field stored as uint8_t takes one byte and comes
    // back as 0 to 255. When reading, this first value is just the message's default and gets
    // overwritten.
    Stored value = static_cast<Stored>((message.*get)());
    // The stream takes the value by reference, so one call serves both directions. The setter runs
    // even if the stream has failed, which is why a failed document is still filled with zeros. A
    // writer needs a message that it may modify, too.
    stream(value);
    (message.*set)(static_cast<Value>(value));
}

// An overload has to stand above the templates that call it. Ordinary lookup sees only what is
// declared before the template, and lookup by argument searches the namespaces of the stream and
// the message instead.
template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Vec2& point) {
    using LumoraInfo::Vec2;
    field<float>(stream, point, &Vec2::x, &Vec2::set_x);
    field<float>(stream, point, &Vec2::y, &Vec2::set_y);
}

// The unit that goes with each ORVReader::PositionType. The first four types are corners.
inline constexpr PositionUnit positionUnits[] = {PositionUnit::Points,  PositionUnit::Points,
                                                 PositionUnit::Points,  PositionUnit::Points,
                                                 PositionUnit::Percent, PositionUnit::ScaledPoints};

// A file says with one type how a position is measured, a message with a corner and two units. The type also
// becomes the message's corner, because getNodeAniByName() expects it there; one that is no corner counts as
// the lower left.
template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Position& position) {
    using LumoraInfo::Position;
    field<float>(stream, position, &Position::x, &Position::set_x);
    field<float>(stream, position, &Position::y, &Position::set_y);

    // These two lines matter for writing, where the message already has its unit and corner. A
    // reader replaces `type` below.
    const auto unit = static_cast<PositionUnit>(position.xunit());
    auto type = static_cast<uint8_t>(position.referencecorner());
    if (unit != PositionUnit::Points) {
        // One type cannot express both a corner and a unit other than points, so such a position
        // is refused.
        if (type != 0)
            stream.fail();
        // The place in the table is the type: Percent gives 4 and ScaledPoints gives 5. A unit
        // that is not in the table gives 6, which the range check below rejects.
        type = static_cast<uint8_t>(std::find(std::begin(positionUnits), std::end(positionUnits), unit) -
                                    std::begin(positionUnits));
    }
    stream(type);
    // This must come before `type` is used as an index. Both axes share the single type, so
    // differing units cannot be stored.
    if (type >= std::size(positionUnits) || position.yunit() != position.xunit())
        return stream.fail();
    position.set_referencecorner(type);
    position.set_xunit(static_cast<int>(positionUnits[type]));
    position.set_yunit(position.xunit());
}

// Unlike a position, a size keeps a separate unit for each axis, so a width and a height may be
// measured differently. It takes 10 bytes: two floats and two unit bytes.
template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Size& size) {
    using LumoraInfo::Size;
    field<float>(stream, size, &Size::width, &Size::set_width);
    field<float>(stream, size, &Size::height, &Size::set_height);
    field<uint8_t>(stream, size, &Size::widthunit, &Size::set_widthunit);
    field<uint8_t>(stream, size, &Size::heightunit, &Size::set_heightunit);
}

// The message holds indexes into the string table and not the texts. A reader checks each against
// the table, which it must have read by then.
template <typename Stream>
void transfer(Stream& stream, LumoraInfo::SpriteFrame& frame) {
    using LumoraInfo::SpriteFrame;
    field<StringIndex>(stream, frame, &SpriteFrame::spritesheet, &SpriteFrame::set_spritesheet);
    field<StringIndex>(stream, frame, &SpriteFrame::framename, &SpriteFrame::set_framename);
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Color3& color) {
    using LumoraInfo::Color3;
    field<uint8_t>(stream, color, &Color3::r, &Color3::set_r);
    field<uint8_t>(stream, color, &Color3::g, &Color3::set_g);
    field<uint8_t>(stream, color, &Color3::b, &Color3::set_b);
}

// The four plain components come first and the four `var` ones after them, not in pairs. That
// makes 8 floats, or 32 bytes.
template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Color4FVar& color) {
    using Color = LumoraInfo::Color4FVar;
    field<float>(stream, color, &Color::r, &Color::set_r);
    field<float>(stream, color, &Color::g, &Color::set_g);
    field<float>(stream, color, &Color::b, &Color::set_b);
    field<float>(stream, color, &Color::a, &Color::set_a);
    field<float>(stream, color, &Color::rvar, &Color::set_rvar);
    field<float>(stream, color, &Color::gvar, &Color::set_gvar);
    field<float>(stream, color, &Color::bvar, &Color::set_bvar);
    field<float>(stream, color, &Color::avar, &Color::set_avar);
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Flip& flip) {
    using LumoraInfo::Flip;
    field<uint8_t>(stream, flip, &Flip::flipx, &Flip::set_flipx);
    field<uint8_t>(stream, flip, &Flip::flipy, &Flip::set_flipy);
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Blendmode& blend) {
    using LumoraInfo::Blendmode;
    field<int32_t>(stream, blend, &Blendmode::src, &Blendmode::set_src);
    field<int32_t>(stream, blend, &Blendmode::dst, &Blendmode::set_dst);
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Block& block) {
    using LumoraInfo::Block;
    field<StringIndex>(stream, block, &Block::selectorname, &Block::set_selectorname);
    field<uint8_t>(stream, block, &Block::targettype, &Block::set_targettype);
}

// Has the fields of a Block, 3 bytes, followed by the 4 bytes of its events. The property type
// tells the two apart.
template <typename Stream>
void transfer(Stream& stream, LumoraInfo::BlockControl& block) {
    using LumoraInfo::BlockControl;
    field<StringIndex>(stream, block, &BlockControl::selectorname, &BlockControl::set_selectorname);
    field<uint8_t>(stream, block, &BlockControl::targettype, &BlockControl::set_targettype);
    field<int32_t>(stream, block, &BlockControl::controlevents, &BlockControl::set_controlevents);
}

// Transfers a value that properties and keyframes store alike. Returns false if keyframes have no such type.
template <typename Stream>
bool transferCommonValue(Stream& stream, LumoraInfo::Value& value, ORVNodeProperty::PropertyType type) {
    using enum ORVNodeProperty::PropertyType;
    using LumoraInfo::Value;
    // Several types share one layout, such as the two floats of a Point and a ScaleLock. The value
    // does not record which type it was, so whoever uses it needs the type of the property or
    // track.
    switch (type) {
        case Point:
        case ScaleLock:
        case FloatVar:
        case FloatXY:
            transfer(stream, *value.mutable_vec2());
            return true;
        case Degrees:
            field<float>(stream, value, &Value::floatvalue, &Value::set_floatvalue);
            return true;
        case Check:
            field<uint8_t>(stream, value, &Value::boolvalue, &Value::set_boolvalue);
            return true;
        case SpriteFrame:
            transfer(stream, *value.mutable_spriteframe());
            return true;
        case Byte:
            // Shares `intvalue` with the integer types of properties, but takes one byte in the
            // file where they take four.
            field<uint8_t>(stream, value, &Value::intvalue, &Value::set_intvalue);
            return true;
        case Color3:
            transfer(stream, *value.mutable_color3());
            return true;
        case Color4FVar:
            transfer(stream, *value.mutable_color4fvar());
            return true;
        default:
            // Nothing has been transferred at this point, so the caller can still try types of its
            // own.
            return false;
    }
}

template <typename Stream>
void transferPropertyValue(Stream& stream, LumoraInfo::Value& value, ORVNodeProperty::PropertyType type) {
    using enum ORVNodeProperty::PropertyType;
    using LumoraInfo::Value;
    // The common types must be tried first, as the switch below does not list them and would fail.
    if (transferCommonValue(stream, value, type))
        return;
    switch (type) {
        case Position:
            return transfer(stream, *value.mutable_position());
        case Size:
            return transfer(stream, *value.mutable_size());
        case PointLock:
            return transfer(stream, *value.mutable_vec2());
        case Integer:
        case IntegerLabeled:
        case AnimatedInteger:
            return field<int32_t>(stream, value, &Value::intvalue, &Value::set_intvalue);
        case Float:
        case FloatScale:
            return field<float>(stream, value, &Value::floatvalue, &Value::set_floatvalue);
        case Texture:
        case FntFile:
        case Text:
        case FontTTF:
        case ORVFile:
        case String:
            // `intvalue` holds a string index for these types, but the number itself for the
            // integer types above.
            return field<StringIndex>(stream, value, &Value::intvalue, &Value::set_intvalue);
        case Flip:
            return transfer(stream, *value.mutable_flip());
        case BlendFunc:
            return transfer(stream, *value.mutable_mode());
        case Block:
            return transfer(stream, *value.mutable_block());
        case BlockControl:
            return transfer(stream, *value.mutable_block_control());
        default:
            // The length of an unknown value cannot be known, so there is no way to skip it and go
            // on with the next property.
            return stream.fail();
    }
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Property& property) {
    using LumoraInfo::Property;
    field<StringIndex>(stream, property, &Property::name, &Property::set_name);
    field<uint8_t>(stream, property, &Property::type, &Property::set_type);
    // The type has to be transferred before the value, because it selects the layout. A Degrees
    // property takes 7 bytes, 2 for the name, 1 for the type and 4 for the float, while a Flip
    // takes 5.
    transferPropertyValue(stream, *property.mutable_value(),
                          static_cast<ORVNodeProperty::PropertyType>(property.type()));
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Easing& easing) {
    using LumoraInfo::Easing1fOpt;
    using LumoraInfo::Easing4fOpt;
    field<uint8_t>(stream, easing, &LumoraInfo::Easing::type, &LumoraInfo::Easing::set_type);
    const auto type = static_cast<EasingType>(easing.type());
    // What follows the type byte depends on it: one float here, four for BezierByTime, and nothing
    // for the others. An easing thus takes 5, 17 or 1 bytes.
    if (takesRateOrPeriod(type)) {
        field<float>(stream, *easing.mutable_opt()->mutable_easing1fopt(), &Easing1fOpt::param,
                     &Easing1fOpt::set_param);
    } else if (type == EasingType::BezierByTime) {
        Easing4fOpt& points = *easing.mutable_opt()->mutable_easing4fopt();
        field<float>(stream, points, &Easing4fOpt::x1, &Easing4fOpt::set_x1);
        field<float>(stream, points, &Easing4fOpt::y1, &Easing4fOpt::set_y1);
        field<float>(stream, points, &Easing4fOpt::x2, &Easing4fOpt::set_x2);
        field<float>(stream, points, &Easing4fOpt::y2, &Easing4fOpt::set_y2);
    }
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::SequenceProperty& track) {
    using LumoraInfo::Keyframe;
    using Track = LumoraInfo::SequenceProperty;
    field<StringIndex>(stream, track, &Track::name, &Track::set_name);
    field<uint8_t>(stream, track, &Track::type, &Track::set_type);
    // The type is stored once for the track and holds for all its keyframes.
    const auto type = static_cast<ORVNodeProperty::PropertyType>(track.type());
    stream(*track.mutable_keyframes(), [&](Keyframe& keyframe) {
        field<float>(stream, keyframe, &Keyframe::time, &Keyframe::set_time);
        transfer(stream, *keyframe.mutable_easing());
        // A position keyframe has only x and y, without the type byte that a position property
        // has. This case must come first, because transferCommonValue() does not accept Position.
        if (type == ORVNodeProperty::PropertyType::Position) {
            transfer(stream, *keyframe.mutable_value()->mutable_vec2());
        } else if (!transferCommonValue(stream, *keyframe.mutable_value(), type)) {
            // InputStream checks for failure before each item, so this also ends the list.
            stream.fail();
        }
    });
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Node& node, int depth = 1) {
    using LumoraInfo::Node;
    using Tracks = LumoraInfo::SequencePropertyMap;
    // The root has depth 1, so depth 100 is still accepted and 101 fails. The check comes before
    // any field, which keeps a chain of children from recursing further.
    if (depth > maxNodeDepth)
        return stream.fail();
    field<StringIndex>(stream, node, &Node::classname, &Node::set_classname);
    field<uint8_t>(stream, node, &Node::membervarassignmenttype, &Node::set_membervarassignmenttype);
    field<StringIndex>(stream, node, &Node::membervarassignmentname, &Node::set_membervarassignmentname);
    // Tracks are grouped by sequence: each group has the id of its sequence and then the tracks
    // that the node has in it. With InputStream's 2-byte counts, a node whose three lists are
    // empty takes 11 bytes.
    stream(*node.mutable_animatedproperties(), [&](Tracks& ofSequence) {
        field<int32_t>(stream, ofSequence, &Tracks::sequenceid, &Tracks::set_sequenceid);
        stream(*ofSequence.mutable_properties(), [&](auto& track) { transfer(stream, track); });
    });
    stream(*node.mutable_properties(), [&](auto& property) { transfer(stream, property); });
    stream(*node.mutable_children(), [&](Node& child) { transfer(stream, child, depth + 1); });
}

template <typename Stream>
void transfer(Stream& stream, LumoraInfo::Sequences& sequence) {
    using LumoraInfo::CallbackKeyframe;
    using LumoraInfo::Sequences;
    using LumoraInfo::SoundKeyframe;
    field<int32_t>(stream, sequence, &Sequences::sequenceid, &Sequences::set_sequenceid);
    field<StringIndex>(stream, sequence, &Sequences::name, &Sequences::set_name);
    field<float>(stream, sequence, &Sequences::duration, &Sequences::set_duration);
    // Ids are signed 32-bit numbers, here as well as in the track groups of nodes, so negative
    // ones are kept.
    field<int32_t>(stream, sequence, &Sequences::chainedsequenceid, &Sequences::set_chainedsequenceid);
    stream(*sequence.mutable_callbackkeyframes(), [&](CallbackKeyframe& keyframe) {
        field<float>(stream, keyframe, &CallbackKeyframe::time, &CallbackKeyframe::set_time);
        field<StringIndex>(stream, keyframe, &CallbackKeyframe::name, &CallbackKeyframe::set_name);
        field<uint8_t>(stream, keyframe, &CallbackKeyframe::target, &CallbackKeyframe::set_target);
    });
    // A sound keyframe takes 18 bytes, 4 for the time, 2 for the file name's index and 12 for its
    // arguments. A callback keyframe takes 7.
    stream(*sequence.mutable_soundkeyframes(), [&](SoundKeyframe& keyframe) {
        field<float>(stream, keyframe, &SoundKeyframe::time, &SoundKeyframe::set_time);
        field<StringIndex>(stream, keyframe, &SoundKeyframe::soundfile, &SoundKeyframe::set_soundfile);
        field<float>(stream, keyframe, &SoundKeyframe::soundarg1, &SoundKeyframe::set_soundarg1);
        field<float>(stream, keyframe, &SoundKeyframe::soundarg2, &SoundKeyframe::set_soundarg2);
        field<float>(stream, keyframe, &SoundKeyframe::soundarg3, &SoundKeyframe::set_soundarg3);
    });
}

// Transfers everything after the mark and the version.
template <typename Stream>
void transfer(Stream& stream, LumoraInfo::OrvFile& file) {
    using LumoraInfo::OrvFile;
    // The string table must come first. InputStream checks each index against the texts read so
    // far, so any index in front of the table would make the file fail.
    stream(*file.mutable_stringcache(), [&](std::string& text) { stream(text); });
    stream(*file.mutable_sequences(), [&](auto& sequence) { transfer(stream, sequence); });
    field<int32_t>(stream, file, &OrvFile::autoplaysequenceid, &OrvFile::set_autoplaysequenceid);
    // The root is the last field, and parseBinaryScene() rejects a file with bytes left over after
    // it.
    transfer(stream, *file.mutable_root());
}

}  // namespace lumora
