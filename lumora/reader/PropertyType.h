#pragma once

#include <cstdint>

namespace lumora {

// The types of the properties that scene files store.
class ORVNodeProperty {
public:
    // The values match the numbers stored in scene files. A file may also contain numbers not listed here.
    enum class PropertyType : int32_t {
        Position = 0,
        Size = 1,
        Point = 2,
        PointLock = 3,
        ScaleLock = 4,
        Degrees = 5,
        Integer = 6,
        Float = 7,
        FloatVar = 8,
        Check = 9,
        SpriteFrame = 10,
        Texture = 11,
        Byte = 12,
        Color3 = 13,
        Color4FVar = 14,
        Flip = 15,
        BlendFunc = 16,
        FntFile = 17,
        Text = 18,
        FontTTF = 19,
        IntegerLabeled = 20,
        Block = 21,
        AnimatedInteger = 22,  // An Integer that timelines can change.
        ORVFile = 23,
        String = 24,
        BlockControl = 25,
        FloatScale = 26,
        FloatXY = 27,
        SkelFrame = 28,
        SpineSkel = 29,
        SpineAtlas = 30,
        FrameSet = 31,
        Percent = 32,
        Color4 = 33,
        Callbacks = 34,
        Localization = 35,
        TableviewOrvFile = 36,
        PbVertsFile = 37,
        SeparatorCheck = 38,
        MinMaxGradientData = 39,
        MinMaxCurveData = 40,
        EmissionData = 41,
        FloatXYZ = 42,
        MaterialFile = 43,
        MaterialBall = 44,
        BakeDataFile = 45,
        BakeAnimation = 46,
        PolygonFile = 47,
        Wise = 48,
        TimelineInteger = 49,  // Only in timelines: no node has such a property.
        SpineSkin = 50,
        PolygonVerts = 51,
        LocalizationV2 = 52,
        SpriteFrameI18n = 53,
        FontI18n = 54,
        Ignored55 = 55,  // The Ignored types are valid in files but have no effect.
        Ignored56 = 56,
        FontOptConfig = 57,
        ToggleGroup = 58,
        Ignored59 = 59,
        LabelConfig = 60,
        VideoConfig = 61,
    };
};

// Returns true if the animation manager records a base value (the value that the node has outside any
// timeline) for animated properties of this type.
constexpr bool hasBaseValue(ORVNodeProperty::PropertyType type) {
    using enum ORVNodeProperty::PropertyType;
    switch (type) {
        case Position:
        case ScaleLock:
        case Degrees:
        case Check:
        case SpriteFrame:
        case Byte:
        case Color3:
        case Text:
        case SkelFrame:
        case Color4:
        case SeparatorCheck:
        case PolygonVerts:
            return true;
        default:
            return false;
    }
}

// Returns true if keyframes of this type carry a value. Color4 and SeparatorCheck pass hasBaseValue() but are
// not listed here, so the base value recorded for them is empty.
constexpr bool hasKeyframeValue(ORVNodeProperty::PropertyType type) {
    using enum ORVNodeProperty::PropertyType;
    switch (type) {
        case Position:
        case Point:
        case ScaleLock:
        case Degrees:
        case FloatVar:
        case Check:
        case SpriteFrame:
        case Byte:
        case Color3:
        case Text:
        case AnimatedInteger:
        case FloatXY:
        case SkelFrame:
        case BakeAnimation:
        case TimelineInteger:
        case SpineSkin:
        case PolygonVerts:
        case VideoConfig:
            return true;
        default:
            return false;
    }
}

}  // namespace lumora
