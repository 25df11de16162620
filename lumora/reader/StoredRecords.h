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

/// The values of scene files as the records that node loaders take. The reader gives strings, and the paths
/// and merged textures of its scene.
namespace lumora {

class ORVReader;

engine::Color3B parsePropTypeColor3(const LumoraInfo::Color3& stored);
engine::Color4B parsePropTypeColor4(const LumoraInfo::Color4& stored);
ColorAndVariance parsePropTypeColor4FVar(const LumoraInfo::Color4FVar& stored);

/// Loads the sheets that the frames come from.
std::vector<FramePath> parsePropTypeFrameSet(ORVReader* reader, const LumoraInfo::FrameSet& stored);
/// By language code the sheet and the name of a frame.
std::unordered_map<std::string, engine::Value> parsePropTypeSpriteFrameI18n(
    const ORVReader* reader, const LumoraInfo::SpriteFrameI18n& stored);

engine::LocalizationModel parsePropTypeLocalization(const LumoraInfo::LocalizationModel& stored);
engine::LocalizationModelV2 parsePropTypeLocalizationV2(const LumoraInfo::LocalizationModelV2& stored);
/// With the reduced fonts of the scene's merged textures where there are such.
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
