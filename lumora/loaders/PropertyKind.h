#pragma once

#include <bitset>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/base/Value.h"
#include "engine/math/Geometry.h"
#include "lumora/reader/PropertyRecords.h"
#include "lumora/reader/PropertyType.h"

namespace engine {
class Node;
class SpriteFrame;
class Texture;
}  // namespace engine

namespace lumora {

/// A set of property types.
using PropertyTypes = std::bitset<64>;

/// The type of a stored property together with the C++ type that its value has.
template <typename T>
struct PropertyKind {
    using Value = T;

    ORVNodeProperty::PropertyType type;
};

/// A point in time in an animation.
struct AnimationPlace {
    std::string animation;
    float time = 0;
    bool loop = false;
};

using FramesByLanguage = std::unordered_map<std::string, engine::Value>;

// The property types that nodes have. Each entry is the type, the name of its kind in the tables of node
// loaders, and the parameter type of its handler in NodeLoader. To add a type, give it a number in
// PropertyType.h, a line in the second list, and a case in NodeLoaderDispatch.cpp that decodes its values.

// The types that some property of every node has, and those of custom properties.
#define LUMORA_COMMON_KINDS(X)            \
    X(Position, position, engine::Vec2)   \
    X(Size, size, const engine::Size&)    \
    X(Point, point, engine::Vec2)         \
    X(ScaleLock, scaleLock, engine::Vec2) \
    X(Degrees, degrees, float)            \
    X(Integer, integer, int)              \
    X(Byte, byte, uint8_t)                \
    X(Check, check, bool)                 \
    X(Float, floatValue, float)           \
    X(FloatXY, floatXY, engine::Vec2)     \
    X(Color3, color3, engine::Color3B)    \
    X(String, string, const std::string&)

// The types that only some nodes support. A frame, texture or scene is null if its file is missing. A Texture
// property whose name resolves to a sprite frame is delivered as `spriteFrame`. A `block` is null if its
// handler cannot be resolved, and `callbacks` is null if it has no name or target. An unresolved
// `blockControl` is not delivered at all.
#define LUMORA_SPECIAL_KINDS(X)                                               \
    X(PointLock, pointLock, engine::Vec2)                                     \
    X(IntegerLabeled, integerLabeled, int)                                    \
    X(Percent, percent, int)                                                  \
    X(ToggleGroup, toggleGroup, int)                                          \
    X(SeparatorCheck, separatorCheck, bool)                                   \
    X(FloatScale, floatScale, float)                                          \
    X(FloatVar, floatVar, ValueAndVariance)                                   \
    X(FloatXYZ, floatXYZ, engine::Vec3)                                       \
    X(Color4, color4, engine::Color4B)                                        \
    X(Color4FVar, color4FVar, const ColorAndVariance&)                        \
    X(Flip, flip, lumora::Flip)                                               \
    X(BlendFunc, blendFunc, engine::BlendFunc)                                \
    X(MaterialFile, materialFile, const std::string&)                         \
    X(MaterialBall, materialBall, const lumora::MaterialBall&)                \
    X(SpriteFrame, spriteFrame, engine::SpriteFrame*)                         \
    X(SpriteFrameI18n, spriteFrameI18n, const FramesByLanguage&)              \
    X(FrameSet, frameSet, const std::vector<FramePath>&)                      \
    X(Texture, texture, engine::Texture*)                                     \
    X(Text, text, const std::string&)                                         \
    X(Localization, localization, const engine::LocalizationModel&)           \
    X(LocalizationV2, localizationV2, const engine::LocalizationModelV2&)     \
    X(FntFile, fntFile, const std::string&)                                   \
    X(FontTTF, fontTTF, const std::string&)                                   \
    X(FontI18n, fontI18n, const engine::LocalizationFonts&)                   \
    X(FontOptConfig, fontOptConfig, const engine::FontOptConfig&)             \
    X(LabelConfig, labelConfig, const std::vector<STLabelConfig>&)            \
    X(Block, block, const BlockData*)                                         \
    X(BlockControl, blockControl, const BlockControlData*)                    \
    X(Callbacks, callbacks, const CallbacksData*)                             \
    X(Wise, wise, const WiseEventData&)                                       \
    X(ORVFile, orvFile, engine::Node*)                                        \
    X(TableviewOrvFile, tableviewOrvFile, const std::vector<engine::Node*>&)  \
    X(SpineSkel, spineSkel, const std::string&)                               \
    X(SpineAtlas, spineAtlas, const std::string&)                             \
    X(SpineSkin, spineSkin, const std::string&)                               \
    X(BakeDataFile, bakeDataFile, const std::string&)                         \
    X(VideoConfig, videoConfig, const VideoConfigData&)                       \
    X(PbVertsFile, pbVertsFile, const std::string&)                           \
    X(PolygonFile, polygonFile, const std::string&)                           \
    X(PolygonVerts, polygonVerts, const std::vector<engine::Vec2>&)           \
    X(MinMaxGradientData, minMaxGradientData, const OPX::MinMaxGradientData&) \
    X(MinMaxCurveData, minMaxCurveData, const OPX::MinMaxCurveData&)          \
    X(EmissionData, emissionData, const OPX::EmissionData&)

/// The property kinds used in the tables of node loaders.
namespace kind {

using Type = ORVNodeProperty::PropertyType;

#define LUMORA_DEFINE_KIND(TYPE, KIND, PARAMETER) \
    inline constexpr PropertyKind<std::remove_cvref_t<PARAMETER>> KIND{Type::TYPE};
LUMORA_COMMON_KINDS(LUMORA_DEFINE_KIND)
LUMORA_SPECIAL_KINDS(LUMORA_DEFINE_KIND)
#undef LUMORA_DEFINE_KIND

// The handlers of these two take the parts of the value one by one.
inline constexpr PropertyKind<AnimationPlace> skelFrame{Type::SkelFrame};
inline constexpr PropertyKind<AnimationPlace> bakeAnimation{Type::BakeAnimation};

}  // namespace kind
}  // namespace lumora
