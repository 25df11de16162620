/*
 * Turns the protobuf values of a scene into the engine values that timelines work with. The
 * property type alone decides which field of the message is read, so it must be the type the value
 * was stored with. The toValue() overloads build the lists and maps for compound values, and texts
 * stored as indexes are looked up through the reader. The order of the elements in each list is a
 * contract with the code that later picks them out by position.
 */
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/ORVNodePropertyHelper.h"

namespace lumora {
namespace {

using engine::Value;
using engine::ValueMap;
using engine::ValueVector;

Value toValue(const LumoraInfo::Vec2& point) {
    return Value(ValueVector{Value(point.x()), Value(point.y())});
}

// The coordinates come first, as in the two-element list of a keyframe position, so elements 0 and
// 1 mean the same in both forms.
Value toValue(const LumoraInfo::Position& position) {
    return Value(ValueVector{Value(position.x()), Value(position.y()), Value(position.referencecorner()),
                             Value(position.xunit()), Value(position.yunit())});
}

Value toValue(const LumoraInfo::Color3& color) {
    // The cast keeps only the low eight bits: 255 stays 255, but 256 becomes 0 and -1 becomes 255.
    const auto channel = [](int32_t stored) { return Value(static_cast<uint8_t>(stored)); };
    return Value(ValueMap{{"r", channel(color.r())}, {"g", channel(color.g())}, {"b", channel(color.b())}});
}

// Gives one nested [x, y] list per vertex, in stored order. A polygon without vertices gives an
// empty list.
Value toValue(const LumoraInfo::PolygonVerts& polygon) {
    ValueVector vertices;
    for (const LumoraInfo::Vec2& vertex : polygon.verts())
        vertices.push_back(toValue(vertex));
    return Value(std::move(vertices));
}

}  // namespace

void ORVNodePropertyHelper::assignProtobufToCCValue(const ORVReader* reader,
                                                    ORVNodeProperty::PropertyType type,
                                                    const LumoraInfo::Value& stored, Value* value,
                                                    bool isBaseValue) {
    using enum ORVNodeProperty::PropertyType;
    // Uses the reader only when called, so types without cached strings do not touch it.
    const auto text = [&](int index) { return Value(reader->readCachedString(index)); };
    switch (type) {
        case Position:
            *value = isBaseValue ? toValue(stored.position()) : toValue(stored.vec2());
            break;
        case Point:
        case ScaleLock:
        case FloatVar:
        case FloatXY:
            *value = toValue(stored.vec2());
            break;
        case Degrees:
            *value = Value(stored.floatvalue());
            break;
        case Check:
            *value = Value(stored.boolvalue());
            break;
        // The sheet is element 0 and the frame name element 1.
        case SpriteFrame:
            *value = Value(ValueVector{text(stored.spriteframe().spritesheet()),
                                       text(stored.spriteframe().framename())});
            break;
        case Byte:
        case AnimatedInteger:
        case TimelineInteger:
            *value = Value(stored.intvalue());
            break;
        case Color3:
            *value = toValue(stored.color3());
            break;
        // The integer is an index into the string table here, not a number as in the integer types
        // above.
        case Text:
            *value = text(stored.intvalue());
            break;
        case SkelFrame:
            *value = Value(ValueMap{{"animation", text(stored.skelframe().animationname())},
                                    {"progress", Value(stored.skelframe().progress())},
                                    {"loop", Value(stored.skelframe().loop())}});
            break;
        // The animation name is held as text in the message itself, whereas SkelFrame holds an
        // index.
        case BakeAnimation:
            *value = Value(ValueVector{Value(stored.bakeanimation().animationname()),
                                       Value(stored.bakeanimation().starttime()),
                                       Value(stored.bakeanimation().loop())});
            break;
        case SpineSkin:
            *value = Value(stored.stringvalue());
            break;
        case PolygonVerts:
            *value = toValue(stored.polygonverts());
            break;
        case VideoConfig:
            *value = Value(ValueVector{text(stored.videoconfig().videopath()),
                                       Value(stored.videoconfig().firstswitch()),
                                       Value(stored.videoconfig().secondswitch())});
            break;
        default:
            break;
    }
}

}  // namespace lumora
