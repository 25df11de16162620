#pragma once

#include <unordered_map>
#include <vector>

#include "engine/base/Value.h"
#include "engine/math/Geometry.h"
#include "lumora/PropertyRecords.h"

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

engine::Color3B toColor3(const LumoraInfo::Color3& stored);
engine::Color4B toColor4(const LumoraInfo::Color4& stored);
ColorAndVariance toColorAndVariance(const LumoraInfo::Color4FVar& stored);

/// Loads the sheets that the frames come from.
std::vector<FramePath> toFramePaths(ORVReader* reader, const LumoraInfo::FrameSet& stored);
/// By language code the sheet and the name of a frame.
std::unordered_map<std::string, engine::Value> toFramesByLanguage(const ORVReader* reader,
                                                                  const LumoraInfo::SpriteFrameI18n& stored);

engine::LocalizationModel toLocalizationModel(const LumoraInfo::LocalizationModel& stored);
engine::LocalizationModelV2 toLocalizationModelV2(const LumoraInfo::LocalizationModelV2& stored);
/// With the reduced fonts of the scene's merged textures where there are such.
engine::LocalizationFonts toLocalizationFonts(const ORVReader* reader, const LumoraInfo::FontI18n& stored);
engine::FontOptConfig toFontOptConfig(const LumoraInfo::FontOptConfig& stored);
std::vector<STLabelConfig> toLabelConfigs(const ORVReader* reader, const LumoraInfo::LabelConfig& stored);

OPX::MinMaxCurveData toMinMaxCurve(const LumoraInfo::MinMaxCurveData& stored);
OPX::MinMaxGradientData toMinMaxGradient(const LumoraInfo::MinMaxGradientData& stored);
OPX::EmissionData toEmission(const LumoraInfo::EmissionData& stored);

MaterialBall toMaterialBall(const LumoraInfo::MaterialBall& stored);
WiseEventData toWiseEvent(const LumoraInfo::Wise& stored);
std::vector<engine::Vec2> toPoints(const LumoraInfo::PolygonVerts& stored);

}  // namespace lumora
