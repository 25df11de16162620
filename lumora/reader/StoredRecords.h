#pragma once

#include <unordered_map>
#include <vector>

#include "engine/base/Value.h"
#include "engine/math/Geometry.h"
#include "lumora/reader/PropertyRecords.h"

namespace LumoraInfo {
class Color3;
class Color4;
class Color4FVar;
class EmissionData;
class FontI18n;
class FontOptConfig;
class FrameSet;
class LabelConfig;
class LocalizationModel;
class LocalizationModelV2;
class MaterialBall;
class MinMaxCurveData;
class MinMaxGradientData;
class PolygonVerts;
class SpriteFrameI18n;
class Wise;
}  // namespace LumoraInfo

/// Functions that convert stored property values to the records that node loaders take. Those with a `reader`
/// use its string table, root path and merged textures.
namespace lumora {

class ORVReader;

engine::Color3B parsePropTypeColor3(const LumoraInfo::Color3& stored);
engine::Color4B parsePropTypeColor4(const LumoraInfo::Color4& stored);
ColorAndVariance parsePropTypeColor4FVar(const LumoraInfo::Color4FVar& stored);

/// Returns the paths of the frames, and loads the sprite sheets that they come from.
std::vector<FramePath> parsePropTypeFrameSet(ORVReader* reader, const LumoraInfo::FrameSet& stored);
/// Returns a map from language code to a list of two strings: the sprite sheet and the frame name.
std::unordered_map<std::string, engine::Value> parsePropTypeSpriteFrameI18n(
    const ORVReader* reader, const LumoraInfo::SpriteFrameI18n& stored);

engine::LocalizationModel parsePropTypeLocalization(const LumoraInfo::LocalizationModel& stored);
engine::LocalizationModelV2 parsePropTypeLocalizationV2(const LumoraInfo::LocalizationModelV2& stored);
/// Returns the font for each language, using its replacement in the scene's merged textures if there is one.
engine::LocalizationFonts parsePropTypeFontI18n(const ORVReader* reader, const LumoraInfo::FontI18n& stored);
engine::FontOptConfig parsePropTypeFontOptConfig(const LumoraInfo::FontOptConfig& stored);
std::vector<STLabelConfig> parsePropTypeLabelConfig(const ORVReader* reader,
                                                    const LumoraInfo::LabelConfig& stored);

OPX::MinMaxCurveData parsePropTypeMinMaxCurveData(const LumoraInfo::MinMaxCurveData& stored);
OPX::MinMaxGradientData parsePropTypeMinMaxGradientData(const LumoraInfo::MinMaxGradientData& stored);
OPX::EmissionData parsePropTypeEmissionData(const LumoraInfo::EmissionData& stored);

MaterialBall parsePropTypeMaterialBall(const LumoraInfo::MaterialBall& stored);
WiseEventData parsePropTypeWise(const LumoraInfo::Wise& stored);
std::vector<engine::Vec2> parsePropTypePolygonVerts(const LumoraInfo::PolygonVerts& stored);

}  // namespace lumora
