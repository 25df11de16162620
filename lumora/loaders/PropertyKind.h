#pragma once

#include <bitset>
#include <string>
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

/// The property kinds used in the tables of node loaders.
namespace kind {

using Type = ORVNodeProperty::PropertyType;

inline constexpr PropertyKind<engine::Vec2> position{Type::Position};
inline constexpr PropertyKind<engine::Vec2> point{Type::Point};
inline constexpr PropertyKind<engine::Size> size{Type::Size};
inline constexpr PropertyKind<float> floatValue{Type::Float};
inline constexpr PropertyKind<float> floatScale{Type::FloatScale};
inline constexpr PropertyKind<ValueAndVariance> floatVar{Type::FloatVar};
inline constexpr PropertyKind<int> integer{Type::Integer};
inline constexpr PropertyKind<int> integerLabeled{Type::IntegerLabeled};
inline constexpr PropertyKind<int> percent{Type::Percent};
inline constexpr PropertyKind<int> toggleGroup{Type::ToggleGroup};
inline constexpr PropertyKind<uint8_t> byte{Type::Byte};
inline constexpr PropertyKind<bool> check{Type::Check};
inline constexpr PropertyKind<bool> separatorCheck{Type::SeparatorCheck};

inline constexpr PropertyKind<engine::Color3B> color3{Type::Color3};
inline constexpr PropertyKind<engine::Color4B> color4{Type::Color4};
inline constexpr PropertyKind<ColorAndVariance> color4FVar{Type::Color4FVar};
inline constexpr PropertyKind<engine::BlendFunc> blendFunc{Type::BlendFunc};
inline constexpr PropertyKind<Flip> flip{Type::Flip};
inline constexpr PropertyKind<MaterialBall> materialBall{Type::MaterialBall};

/// A frame or texture is null if its image is missing. A Texture property whose name resolves to a sprite
/// frame is delivered as `spriteFrame`.
inline constexpr PropertyKind<engine::SpriteFrame*> spriteFrame{Type::SpriteFrame};
inline constexpr PropertyKind<engine::Texture*> texture{Type::Texture};
inline constexpr PropertyKind<std::vector<FramePath>> frameSet{Type::FrameSet};
inline constexpr PropertyKind<std::unordered_map<std::string, engine::Value>> spriteFrameI18n{
    Type::SpriteFrameI18n};

inline constexpr PropertyKind<std::string> string{Type::String};
inline constexpr PropertyKind<std::string> text{Type::Text};
inline constexpr PropertyKind<std::string> fntFile{Type::FntFile};
inline constexpr PropertyKind<std::string> fontTTF{Type::FontTTF};
inline constexpr PropertyKind<engine::LocalizationFonts> fontI18n{Type::FontI18n};
inline constexpr PropertyKind<engine::FontOptConfig> fontOptConfig{Type::FontOptConfig};
inline constexpr PropertyKind<engine::LocalizationModel> localization{Type::Localization};
inline constexpr PropertyKind<engine::LocalizationModelV2> localizationV2{Type::LocalizationV2};
inline constexpr PropertyKind<std::vector<STLabelConfig>> labelConfig{Type::LabelConfig};

/// A `block` is null if its handler cannot be resolved, and `callbacks` is null if it has no name or target.
/// An unresolved `blockControl` is not delivered at all.
inline constexpr PropertyKind<const BlockData*> block{Type::Block};
inline constexpr PropertyKind<const BlockControlData*> blockControl{Type::BlockControl};
inline constexpr PropertyKind<const CallbacksData*> callbacks{Type::Callbacks};
inline constexpr PropertyKind<WiseEventData> wise{Type::Wise};

/// The roots of embedded scenes. A root is null if its file cannot be read.
inline constexpr PropertyKind<engine::Node*> orvFile{Type::ORVFile};
inline constexpr PropertyKind<std::vector<engine::Node*>> tableviewOrvFile{Type::TableviewOrvFile};

inline constexpr PropertyKind<std::string> spineSkel{Type::SpineSkel};
inline constexpr PropertyKind<std::string> spineAtlas{Type::SpineAtlas};
inline constexpr PropertyKind<std::string> spineSkin{Type::SpineSkin};
inline constexpr PropertyKind<AnimationPlace> skelFrame{Type::SkelFrame};
inline constexpr PropertyKind<std::string> bakeDataFile{Type::BakeDataFile};
inline constexpr PropertyKind<AnimationPlace> bakeAnimation{Type::BakeAnimation};
inline constexpr PropertyKind<VideoConfigData> videoConfig{Type::VideoConfig};

inline constexpr PropertyKind<std::string> pbVertsFile{Type::PbVertsFile};
inline constexpr PropertyKind<std::string> polygonFile{Type::PolygonFile};
inline constexpr PropertyKind<std::vector<engine::Vec2>> polygonVerts{Type::PolygonVerts};

}  // namespace kind
}  // namespace lumora
