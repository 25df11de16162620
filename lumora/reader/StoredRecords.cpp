/*
 * Translates stored property messages into the plain structures that node loaders use. The
 * functions keep no state; those with strings stored as numbers take the reader to look them up,
 * and only frame sets also search for images. Most results are filled by position, so the order of
 * the values must follow the fields of the target type. Submessages are read without presence
 * checks, because Protocol Buffers return a default instance for an unset one.
 */
#include "lumora/reader/StoredRecords.h"

#include "engine/base/EngineConfig.h"
#include "engine/texture/SpriteFrame.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/ORVReader.h"

namespace lumora {
namespace {

// Decides between frame and file in order. A frame that is found wins and carries the plist it
// really came from, which may differ from the stored sheet. Otherwise the bare name is a file if
// sheet paths are ignored, and without a sheet the root path is put before it: "res/" and "a.png"
// give "res/a.png". With a sheet it remains a sprite frame whose sheet is left empty.
FramePath toFramePath(ORVReader* reader, const LumoraInfo::SpriteFrame& stored) {
    const std::string& name = reader->readCachedString(stored.framename());
    const std::string& sheet = reader->readCachedString(stored.spritesheet());
    // An empty name gives an empty file path, not a search.
    if (name.empty())
        return {};
    if (const engine::SpriteFrame* const frame = reader->findFrameInSheets(name, sheet))
        return {name, FramePath::ResourceType::SpriteFrame, frame->getPlist()};
    if (EngineConfig::getIgnoreCCBPath())
        return {name};
    if (sheet.empty())
        return {reader->getORVRootPath() + name};
    return {name, FramePath::ResourceType::SpriteFrame};
}

STLabelConfig toLabelConfig(const ORVReader* reader, const LumoraInfo::LabelConfigItem& stored) {
    return {reader->readCachedString(stored.fontfile()),
            parsePropTypeFontI18n(reader, stored.fonti18n()),
            parsePropTypeColor3(stored.fontcolor()),
            static_cast<uint8_t>(stored.opacity()),
            {stored.offset().x(), stored.offset().y()}};
}

// Keys are copied in stored order, each with its incoming and outgoing slope; nothing is sorted or
// evaluated here.
OPX::AnimationCurveData toCurve(const LumoraInfo::AnimationCurveData& stored) {
    OPX::AnimationCurveData curve{{}, stored.preinfinity(), stored.postinfinity()};
    for (const LumoraInfo::KeyframeData& key : stored.curve())
        curve.keyframes.push_back({key.time(), key.value(), key.inslope(), key.outslope()});
    return curve;
}

// Color and alpha keys are independent lists with their own times, so their lengths may differ.
OPX::GradientNEWData toGradient(const LumoraInfo::GradientNEWData& stored) {
    OPX::GradientNEWData gradient;
    for (const LumoraInfo::Color3BData& key : stored.colorkeys())
        gradient.colorKeys.push_back({static_cast<uint16_t>(key.time()), parsePropTypeColor3(key.color())});
    for (const LumoraInfo::AlphaData& key : stored.alphakeys())
        gradient.alphaKeys.push_back({static_cast<uint16_t>(key.time()), static_cast<uint16_t>(key.alpha())});
    return gradient;
}

}  // namespace

// Protocol Buffers have no 8-bit integers, so each channel is narrowed by an explicit cast.
// Nothing is clamped: an integer 255 stays 255, but 300 would become 44.
engine::Color3B parsePropTypeColor3(const LumoraInfo::Color3& stored) {
    return {static_cast<uint8_t>(stored.r()), static_cast<uint8_t>(stored.g()),
            static_cast<uint8_t>(stored.b())};
}

engine::Color4B parsePropTypeColor4(const LumoraInfo::Color4& stored) {
    return {static_cast<uint8_t>(stored.r()), static_cast<uint8_t>(stored.g()),
            static_cast<uint8_t>(stored.b()), static_cast<uint8_t>(stored.a())};
}

// Unlike the byte colors, these channels are passed on without narrowing or scaling, first the
// base color and then the variance.
ColorAndVariance parsePropTypeColor4FVar(const LumoraInfo::Color4FVar& stored) {
    return {{stored.r(), stored.g(), stored.b(), stored.a()},
            {stored.rvar(), stored.gvar(), stored.bvar(), stored.avar()}};
}

// Gives one entry per stored frame in the same order, even for an empty name, so positions in the
// result match those in the file.
std::vector<FramePath> parsePropTypeFrameSet(ORVReader* reader, const LumoraInfo::FrameSet& stored) {
    std::vector<FramePath> paths;
    for (const LumoraInfo::SpriteFrame& frame : stored.frames())
        paths.push_back(toFramePath(reader, frame));
    return paths;
}

std::unordered_map<std::string, engine::Value> parsePropTypeSpriteFrameI18n(
    const ORVReader* reader, const LumoraInfo::SpriteFrameI18n& stored) {
    std::unordered_map<std::string, engine::Value> frames;
    for (const auto& [language, frame] : stored.value()) {
        // The sheet comes before the frame name, the reverse of the arguments used for frame
        // lookups. Both stay text: no image is searched for or loaded here.
        frames[language] =
            engine::Value(engine::ValueVector{engine::Value(reader->readCachedString(frame.spritesheet())),
                                              engine::Value(reader->readCachedString(frame.framename()))});
    }
    return frames;
}

engine::LocalizationModel parsePropTypeLocalization(const LumoraInfo::LocalizationModel& stored) {
    return {stored.enabled(), stored.usecustomfile(), stored.customfilepath(), stored.key()};
}

engine::LocalizationModelV2 parsePropTypeLocalizationV2(const LumoraInfo::LocalizationModelV2& stored) {
    return {stored.enabled(), stored.lanfile(), stored.lankey()};
}

engine::LocalizationFonts parsePropTypeFontI18n(const ORVReader* reader, const LumoraInfo::FontI18n& stored) {
    engine::LocalizationFonts fonts{stored.enabled(), {}};
    // The fonts are filled in even if the setting is disabled, so the flag alone tells whether
    // they apply.
    for (const auto& [language, file] : stored.value())
        fonts.fontByLanguage[language] = reader->readCachedString(file);
    return fonts;
}

engine::FontOptConfig parsePropTypeFontOptConfig(const LumoraInfo::FontOptConfig& stored) {
    return {stored.fontttf(), parsePropTypeColor4(stored.fontcolor()), stored.fontsize(),
            parsePropTypeColor4(stored.outlinecolor()), stored.outlinesize()};
}

std::vector<STLabelConfig> parsePropTypeLabelConfig(const ORVReader* reader,
                                                    const LumoraInfo::LabelConfig& stored) {
    std::vector<STLabelConfig> configs;
    for (const LumoraInfo::LabelConfigItem& item : stored.items())
        configs.push_back(toLabelConfig(reader, item));
    return configs;
}

OPX::MinMaxCurveData parsePropTypeMinMaxCurveData(const LumoraInfo::MinMaxCurveData& stored) {
    // The maximum curve precedes the minimum. Both have the same type, so swapping them would
    // still compile.
    return {stored.scalar(), toCurve(stored.maxcurve()), toCurve(stored.mincurve()),
            static_cast<int16_t>(stored.minmaxstate())};
}

OPX::MinMaxGradientData parsePropTypeMinMaxGradientData(const LumoraInfo::MinMaxGradientData& stored) {
    // The gradients go maximum first but the colors minimum first, and the compiler would accept
    // either order.
    return {toGradient(stored.maxgradient()), toGradient(stored.mingradient()),
            parsePropTypeColor4(stored.mincolor()), parsePropTypeColor4(stored.maxcolor()),
            static_cast<int16_t>(stored.minmaxstate())};
}

OPX::EmissionData parsePropTypeEmissionData(const LumoraInfo::EmissionData& stored) {
    OPX::EmissionData emission;
    for (const LumoraInfo::BurstData& burst : stored.bursts())
        emission.bursts.push_back({burst.time(), static_cast<uint16_t>(burst.count())});
    return emission;
}

MaterialBall parsePropTypeMaterialBall(const LumoraInfo::MaterialBall& stored) {
    // The range constructor copies the entries into a std::map, which orders the parameters by
    // name.
    return {stored.materialballpath(), {stored.params().begin(), stored.params().end()}};
}

WiseEventData parsePropTypeWise(const LumoraInfo::Wise& stored) {
    WiseEventData event{stored.bnkfile(), stored.eventname(), {}, stored.audioflag()};
    // Without an event name the parameters are dropped, but the bank file and the flag are still
    // returned.
    if (!event.eventName.empty()) {
        for (const LumoraInfo::WiseParam& param : stored.params())
            event.params.push_back({param.key(), param.value(), 0, 100, {}});
    }
    return event;
}

// Vertices keep their stored order, which determines the outline; the list is not closed or
// checked, and no vertices give an empty list.
std::vector<engine::Vec2> parsePropTypePolygonVerts(const LumoraInfo::PolygonVerts& stored) {
    std::vector<engine::Vec2> points;
    for (const LumoraInfo::Vec2& vertex : stored.verts())
        points.emplace_back(vertex.x(), vertex.y());
    return points;
}

}  // namespace lumora
