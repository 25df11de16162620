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

/// A place in an animation.
struct AnimationPlace {
    std::string animation;
    float time = 0;
    bool loop = false;
};

/// The kinds, for the tables of node loaders.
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

/// Null when there is no such picture. A texture named after a sprite frame comes as that frame.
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

/// Null when the scene names no handler that is known.
inline constexpr PropertyKind<const BlockData*> block{Type::Block};
inline constexpr PropertyKind<const BlockControlData*> blockControl{Type::BlockControl};
inline constexpr PropertyKind<const CallbacksData*> callbacks{Type::Callbacks};
inline constexpr PropertyKind<WiseEventData> wise{Type::Wise};

/// The roots of embedded scenes, null where one cannot be read.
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
