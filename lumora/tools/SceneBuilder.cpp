/*
 * Builds a scene document in memory as a protobuf message and serializes it to bytes. Values are
 * made first, without a document: each pairs a property type with a function that writes it later,
 * when a node or keyframe takes it. That function gets the string table of the document, where
 * most texts are replaced by indexes. Nodes and sequences are light handles that write straight
 * into the message owned by the builder, so they must not be used after its document is gone.
 * Chained calls return another handle to the same message, except child(), which moves on to the
 * new node.
 */
#include "lumora/tools/SceneBuilder.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

#include <cassert>
#include <stdexcept>
#include <unordered_map>

#include "lumora/proto/LumoraInfo.pb.h"

namespace lumora {

using PropertyType = ORVNodeProperty::PropertyType;

// The string table of a document. Each string is stored once.
class SceneStrings {
public:
    // The empty string must be entry 0, because an absent index reads as 0.
    explicit SceneStrings(LumoraInfo::OrvFile& document) : document_(document) { index(""); }

    // Returns the position of the text in the table, adding it if it is new. The size is read
    // before the text is appended, so it equals the position the text will take: with 3 strings
    // stored, a new text gets index 3 and a second request for it returns 3 without adding
    // anything.
    int32_t index(const std::string& text) {
        const auto [entry, isNew] = indexes_.try_emplace(text, document_.stringcache_size());
        if (isNew) {
            document_.add_stringcache(text);
        }
        return entry->second;
    }

private:
    // Must be the message whose values hold the indexes, since an index has a meaning only in the
    // table of its own document.
    LumoraInfo::OrvFile& document_;
    std::unordered_map<std::string, int32_t> indexes_;
};

// The message must be declared before the strings, because members are initialized in this order
// and the constructor of SceneStrings already writes to the message. The strings keep a reference
// to their neighbour, so a Document must stay at one address. Holding it by pointer in the builder
// ensures that, even when the builder is moved.
struct SceneBuilder::Document {
    LumoraInfo::OrvFile message;
    SceneStrings strings{message};
};

namespace values {
namespace {

// Like the other functions here, returns a type and a function that runs when the value is stored.
// The function captures its data by copy, so one value can outlive its arguments and be stored
// several times, even in different documents.
SceneValue storedInt(PropertyType type, int number) {
    return {type, [=](LumoraInfo::Value& value, SceneStrings&) { value.set_intvalue(number); }};
}

SceneValue storedFloat(PropertyType type, float number) {
    return {type, [=](LumoraInfo::Value& value, SceneStrings&) { value.set_floatvalue(number); }};
}

SceneValue storedBool(PropertyType type, bool flag) {
    return {type, [=](LumoraInfo::Value& value, SceneStrings&) { value.set_boolvalue(flag); }};
}

// Stores the index in the same field that storedInt() uses for a number, so only the property type
// tells a reader which of the two it is. The index is looked up at storing time because the table
// is unknown until then.
SceneValue storedIndex(PropertyType type, std::string text) {
    return {type, [text = std::move(text)](LumoraInfo::Value& value, SceneStrings& strings) {
                value.set_intvalue(strings.index(text));
            }};
}

void store(const Point& point, LumoraInfo::Vec2& message) {
    message.set_x(point.x);
    message.set_y(point.y);
}

// The braces make a Point, and the type of the second argument selects the overload of store().
SceneValue storedVec2(PropertyType type, float x, float y) {
    return {type, [=](LumoraInfo::Value& value, SceneStrings&) { store({x, y}, *value.mutable_vec2()); }};
}

// The alpha of the colour is dropped, as this message has no field for it here. The overload below
// keeps it.
void store(const Colour& colour, LumoraInfo::Color3& message) {
    message.set_r(colour.r);
    message.set_g(colour.g);
    message.set_b(colour.b);
}

void store(const Colour& colour, LumoraInfo::Color4& message) {
    message.set_r(colour.r);
    message.set_g(colour.g);
    message.set_b(colour.b);
    message.set_a(colour.a);
}

// The sheet is indexed before the name, so if both texts are new the sheet gets the lower index.
void store(const Frame& frame, LumoraInfo::SpriteFrame& message, SceneStrings& strings) {
    message.set_spritesheet(strings.index(frame.sheet));
    message.set_framename(strings.index(frame.name));
}

// Appends the keys in the given order without sorting them by time. The message must have no keys
// yet, or the curve would contain both sets.
void store(const Curve& curve, LumoraInfo::AnimationCurveData& message) {
    for (const CurveKey& key : curve.keys) {
        LumoraInfo::KeyframeData& stored = *message.add_curve();
        stored.set_time(key.time);
        stored.set_value(key.value);
        stored.set_inslope(key.inSlope);
        stored.set_outslope(key.outSlope);
    }
    message.set_preinfinity(static_cast<int>(curve.before));
    message.set_postinfinity(static_cast<int>(curve.after));
}

// Colour keys and alpha keys are separate lists with their own times, so they can differ in number
// and need not line up.
void store(const Gradient& gradient, LumoraInfo::GradientNEWData& message) {
    for (const ColourKey& key : gradient.colours) {
        LumoraInfo::Color3BData& stored = *message.add_colorkeys();
        stored.set_time(key.time);
        store(key.colour, *stored.mutable_color());
    }
    for (const AlphaKey& key : gradient.alphas) {
        LumoraInfo::AlphaData& stored = *message.add_alphakeys();
        stored.set_time(key.time);
        stored.set_alpha(key.alpha);
    }
}

// Marks the fonts as enabled even if the map is empty. The language codes are stored as text and
// only the files become indexes.
void store(const std::map<std::string, std::string>& fileByLanguage, LumoraInfo::FontI18n& message,
           SceneStrings& strings) {
    message.set_enabled(true);
    for (const auto& [language, file] : fileByLanguage)
        (*message.mutable_value())[language] = strings.index(file);
}

}  // namespace

// Stores the enums as their numbers, so renumbering one would change the meaning of documents
// already written. The corner and units remain only in a base value: storeKeyframe() reduces the
// position to its coordinates.
SceneValue position(float x, float y, PositionReferenceCorner corner, PositionUnit xUnit,
                    PositionUnit yUnit) {
    return {PropertyType::Position, [=](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::Position& position = *value.mutable_position();
                position.set_x(x);
                position.set_y(y);
                position.set_referencecorner(static_cast<int>(corner));
                position.set_xunit(static_cast<int>(xUnit));
                position.set_yunit(static_cast<int>(yUnit));
            }};
}

// Each dimension has its own unit, so a width and a height can be measured differently.
SceneValue size(float width, float height, SizeUnit widthUnit, SizeUnit heightUnit) {
    return {PropertyType::Size, [=](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::Size& size = *value.mutable_size();
                size.set_width(width);
                size.set_height(height);
                size.set_widthunit(static_cast<int>(widthUnit));
                size.set_heightunit(static_cast<int>(heightUnit));
            }};
}

SceneValue point(float x, float y) {
    return storedVec2(PropertyType::Point, x, y);
}
SceneValue pointLock(float x, float y) {
    return storedVec2(PropertyType::PointLock, x, y);
}
SceneValue scaleLock(float x, float y) {
    return storedVec2(PropertyType::ScaleLock, x, y);
}
SceneValue degrees(float angle) {
    return storedFloat(PropertyType::Degrees, angle);
}
SceneValue integer(int number) {
    return storedInt(PropertyType::Integer, number);
}
SceneValue floatValue(float number) {
    return storedFloat(PropertyType::Float, number);
}
// The number goes to x and the variance to y, since this type shares the two-coordinate message
// with points and scales.
SceneValue floatVar(float number, float variance) {
    return storedVec2(PropertyType::FloatVar, number, variance);
}
SceneValue check(bool flag) {
    return storedBool(PropertyType::Check, flag);
}

SceneValue spriteFrame(std::string name, std::string sheet) {
    return {PropertyType::SpriteFrame, [frame = Frame{std::move(name), std::move(sheet)}](
                                           LumoraInfo::Value& value, SceneStrings& strings) {
                store(frame, *value.mutable_spriteframe(), strings);
            }};
}

SceneValue texture(std::string name) {
    return storedIndex(PropertyType::Texture, std::move(name));
}
SceneValue byte(int number) {
    return storedInt(PropertyType::Byte, number);
}

// The braces leave out the alpha of the colour, which the Color3 overload of store() does not
// read.
SceneValue color3(int r, int g, int b) {
    return {PropertyType::Color3, [=](LumoraInfo::Value& value, SceneStrings&) {
                store({r, g, b}, *value.mutable_color3());
            }};
}

// Both colours share one flat message, with the variance in the fields that end in "var".
SceneValue color4FVar(FloatColour colour, FloatColour variance) {
    return {PropertyType::Color4FVar, [=](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::Color4FVar& stored = *value.mutable_color4fvar();
                stored.set_r(colour.r);
                stored.set_g(colour.g);
                stored.set_b(colour.b);
                stored.set_a(colour.a);
                stored.set_rvar(variance.r);
                stored.set_gvar(variance.g);
                stored.set_bvar(variance.b);
                stored.set_avar(variance.a);
            }};
}

SceneValue flip(bool x, bool y) {
    return {PropertyType::Flip, [=](LumoraInfo::Value& value, SceneStrings&) {
                value.mutable_flip()->set_flipx(x);
                value.mutable_flip()->set_flipy(y);
            }};
}

SceneValue blendFunc(int source, int destination) {
    return {PropertyType::BlendFunc, [=](LumoraInfo::Value& value, SceneStrings&) {
                value.mutable_mode()->set_src(source);
                value.mutable_mode()->set_dst(destination);
            }};
}

SceneValue fntFile(std::string file) {
    return storedIndex(PropertyType::FntFile, std::move(file));
}
// Goes through the string table, which is where assignProtobufToCCValue() looks up a Text value.
SceneValue text(std::string text) {
    return storedIndex(PropertyType::Text, std::move(text));
}
SceneValue fontTTF(std::string font) {
    return storedIndex(PropertyType::FontTTF, std::move(font));
}
SceneValue integerLabeled(int number) {
    return storedInt(PropertyType::IntegerLabeled, number);
}

// The selector is indexed only when the value is stored, so a value that no node takes leaves
// nothing in the string table.
SceneValue block(std::string selector, TargetType target) {
    return {PropertyType::Block,
            [selector = std::move(selector), target](LumoraInfo::Value& value, SceneStrings& strings) {
                value.mutable_block()->set_selectorname(strings.index(selector));
                value.mutable_block()->set_targettype(static_cast<int>(target));
            }};
}

SceneValue animatedInteger(int number) {
    return storedInt(PropertyType::AnimatedInteger, number);
}
SceneValue orvFile(std::string scene) {
    return storedIndex(PropertyType::ORVFile, std::move(scene));
}
SceneValue string(std::string text) {
    return storedIndex(PropertyType::String, std::move(text));
}

// The event number is written unchanged, without checking which events it selects.
SceneValue blockControl(std::string selector, TargetType target, int controlEvents) {
    return {PropertyType::BlockControl, [selector = std::move(selector), target, controlEvents](
                                            LumoraInfo::Value& value, SceneStrings& strings) {
                LumoraInfo::BlockControl& block = *value.mutable_block_control();
                block.set_selectorname(strings.index(selector));
                block.set_targettype(static_cast<int>(target));
                block.set_controlevents(controlEvents);
            }};
}

SceneValue floatScale(float scale) {
    return storedFloat(PropertyType::FloatScale, scale);
}
SceneValue floatXY(float x, float y) {
    return storedVec2(PropertyType::FloatXY, x, y);
}

// The animation name becomes an index, unlike in bakeAnimation(), which stores the text.
// assignProtobufToCCValue() relies on this difference.
SceneValue skelFrame(std::string animation, float progress, bool loop) {
    return {PropertyType::SkelFrame, [animation = std::move(animation), progress, loop](
                                         LumoraInfo::Value& value, SceneStrings& strings) {
                LumoraInfo::SkelFrame& frame = *value.mutable_skelframe();
                frame.set_animationname(strings.index(animation));
                frame.set_progress(progress);
                frame.set_loop(loop);
            }};
}

SceneValue spineSkel(std::string file) {
    return storedIndex(PropertyType::SpineSkel, std::move(file));
}
SceneValue spineAtlas(std::string file) {
    return storedIndex(PropertyType::SpineAtlas, std::move(file));
}

// Keeps the order of the frames. Sheets shared by several frames are stored once, because each
// name goes through the string table. An empty list still creates the set, without frames.
SceneValue frameSet(std::vector<Frame> frames) {
    return {PropertyType::FrameSet,
            [frames = std::move(frames)](LumoraInfo::Value& value, SceneStrings& strings) {
                LumoraInfo::FrameSet& set = *value.mutable_frameset();
                for (const Frame& frame : frames)
                    store(frame, *set.add_frames(), strings);
            }};
}

// Uses a message of its own rather than the integer field, so a reader must not look for it in
// intvalue.
SceneValue percent(int number) {
    return {PropertyType::Percent,
            [=](LumoraInfo::Value& value, SceneStrings&) { value.mutable_percent()->set_value(number); }};
}

SceneValue color4(int r, int g, int b, int a) {
    return {PropertyType::Color4, [=](LumoraInfo::Value& value, SceneStrings&) {
                store({r, g, b, a}, *value.mutable_color4());
            }};
}

SceneValue callbacks(std::string name, TargetType target) {
    return {PropertyType::Callbacks,
            [name = std::move(name), target](LumoraInfo::Value& value, SceneStrings& strings) {
                value.mutable_callbacks()->set_callbackname(strings.index(name));
                value.mutable_callbacks()->set_targettype(static_cast<int>(target));
            }};
}

// Both texts are stored directly, without the string table. The custom file is switched on by
// giving a path: "a.json" sets the flag, while an empty path clears it.
SceneValue localization(std::string key, std::string customFile) {
    return {PropertyType::Localization, [key = std::move(key), customFile = std::move(customFile)](
                                            LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::LocalizationModel& model = *value.mutable_localization();
                model.set_enabled(true);
                model.set_usecustomfile(!customFile.empty());
                model.set_customfilepath(customFile);
                model.set_key(key);
            }};
}

SceneValue tableviewOrvFile(std::string scene) {
    return storedIndex(PropertyType::TableviewOrvFile, std::move(scene));
}
SceneValue pbVertsFile(std::string file) {
    return storedIndex(PropertyType::PbVertsFile, std::move(file));
}
SceneValue separatorCheck(bool flag) {
    return storedBool(PropertyType::SeparatorCheck, flag);
}

// Writes both gradients and both colours whatever the mode is, so the parts that the mode does not
// use are stored too. The mode is passed on as a plain number.
SceneValue minMaxGradientData(MinMaxGradient gradient) {
    return {PropertyType::MinMaxGradientData,
            [gradient = std::move(gradient)](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::MinMaxGradientData& data = *value.mutable_minmaxgradientdata();
                store(gradient.max, *data.mutable_maxgradient());
                store(gradient.min, *data.mutable_mingradient());
                store(gradient.minColour, *data.mutable_mincolor());
                store(gradient.maxColour, *data.mutable_maxcolor());
                data.set_minmaxstate(gradient.mode);
            }};
}

// As with the gradients, the scalar and both curves are written for every mode.
SceneValue minMaxCurveData(MinMaxCurve curve) {
    return {PropertyType::MinMaxCurveData,
            [curve = std::move(curve)](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::MinMaxCurveData& data = *value.mutable_minmaxcurvedata();
                data.set_scalar(curve.scalar);
                store(curve.max, *data.mutable_maxcurve());
                store(curve.min, *data.mutable_mincurve());
                data.set_minmaxstate(curve.mode);
            }};
}

// Bursts keep the given order and are not sorted by time.
SceneValue emissionData(std::vector<Burst> bursts) {
    return {PropertyType::EmissionData,
            [bursts = std::move(bursts)](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::EmissionData& data = *value.mutable_emissiondata();
                for (const Burst& burst : bursts) {
                    LumoraInfo::BurstData& stored = *data.add_bursts();
                    stored.set_time(burst.time);
                    stored.set_count(burst.count);
                }
            }};
}

SceneValue floatXYZ(float x, float y, float z) {
    return {PropertyType::FloatXYZ, [=](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::Vec3& vector = *value.mutable_vec3();
                vector.set_x(x);
                vector.set_y(y);
                vector.set_z(z);
            }};
}

SceneValue materialFile(std::string file) {
    return storedIndex(PropertyType::MaterialFile, std::move(file));
}

// The path and the parameter names are stored as text, whereas materialFile() stores an index.
SceneValue materialBall(std::string file, std::map<std::string, float> parameters) {
    return {PropertyType::MaterialBall, [file = std::move(file), parameters = std::move(parameters)](
                                            LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::MaterialBall& ball = *value.mutable_materialball();
                ball.set_materialballpath(file);
                ball.mutable_params()->insert(parameters.begin(), parameters.end());
            }};
}

SceneValue bakeDataFile(std::string file) {
    return storedIndex(PropertyType::BakeDataFile, std::move(file));
}

// Stores the name as text because assignProtobufToCCValue() reads it directly, not through the
// string table.
SceneValue bakeAnimation(std::string animation, float startTime, bool loop) {
    return {PropertyType::BakeAnimation,
            [animation = std::move(animation), startTime, loop](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::BakeAnimation& bake = *value.mutable_bakeanimation();
                bake.set_animationname(animation);
                bake.set_starttime(startTime);
                bake.set_loop(loop);
            }};
}

SceneValue polygonFile(std::string file) {
    return storedIndex(PropertyType::PolygonFile, std::move(file));
}

// The parameters are a list rather than a map, so their order and any repeated keys are kept. All
// texts are stored directly and add nothing to the string table.
SceneValue wise(std::string bank, std::string event, bool flag,
                std::vector<std::pair<std::string, float>> parameters) {
    return {PropertyType::Wise,
            [bank = std::move(bank), event = std::move(event), flag, parameters = std::move(parameters)](
                LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::Wise& wise = *value.mutable_wise();
                wise.set_bnkfile(bank);
                wise.set_eventname(event);
                wise.set_audioflag(flag);
                for (const auto& [key, number] : parameters) {
                    LumoraInfo::WiseParam& parameter = *wise.add_params();
                    parameter.set_key(key);
                    parameter.set_value(number);
                }
            }};
}

SceneValue timelineInteger(int number) {
    return storedInt(PropertyType::TimelineInteger, number);
}

// Uses the text field of the value, so this is neither an index nor interchangeable with string(),
// which stores one.
SceneValue spineSkin(std::string skin) {
    return {PropertyType::SpineSkin, [skin = std::move(skin)](LumoraInfo::Value& value, SceneStrings&) {
                value.set_stringvalue(skin);
            }};
}

// The order of the vertices is kept, since it defines the outline. No closing vertex is added.
SceneValue polygonVerts(std::vector<Point> vertices) {
    return {PropertyType::PolygonVerts,
            [vertices = std::move(vertices)](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::PolygonVerts& polygon = *value.mutable_polygonverts();
                for (const Point& vertex : vertices)
                    store(vertex, *polygon.add_verts());
            }};
}

// Unlike localization(), always writes the file and has no flag that tells whether it is used.
SceneValue localizationV2(std::string key, std::string file) {
    return {PropertyType::LocalizationV2,
            [key = std::move(key), file = std::move(file)](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::LocalizationModelV2& model = *value.mutable_localizationv2();
                model.set_enabled(true);
                model.set_lanfile(file);
                model.set_lankey(key);
            }};
}

// Looking up a language in the stored map adds its entry, which is then filled in place. The
// languages are text, the sheets and frame names indexes.
SceneValue spriteFrameI18n(std::map<std::string, Frame> frameByLanguage) {
    return {PropertyType::SpriteFrameI18n,
            [frames = std::move(frameByLanguage)](LumoraInfo::Value& value, SceneStrings& strings) {
                auto& stored = *value.mutable_spriteframei18n()->mutable_value();
                for (const auto& [language, frame] : frames)
                    store(frame, stored[language], strings);
            }};
}

SceneValue fontI18n(std::map<std::string, std::string> fileByLanguage) {
    return {PropertyType::FontI18n,
            [files = std::move(fileByLanguage)](LumoraInfo::Value& value, SceneStrings& strings) {
                store(files, *value.mutable_fonti18n(), strings);
            }};
}

// The font is stored as text here, whereas fontTTF() stores an index.
SceneValue fontOptConfig(FontOptions options) {
    return {PropertyType::FontOptConfig,
            [options = std::move(options)](LumoraInfo::Value& value, SceneStrings&) {
                LumoraInfo::FontOptConfig& config = *value.mutable_fontoptconfig();
                config.set_fontttf(options.font);
                config.set_fontsize(options.size);
                store(options.colour, *config.mutable_fontcolor());
                config.set_outlinesize(options.outlineSize);
                store(options.outlineColour, *config.mutable_outlinecolor());
            }};
}

// Has a field of its own in the value, so it is not read from intvalue like the other whole
// numbers.
SceneValue toggleGroup(int group) {
    return {PropertyType::ToggleGroup,
            [=](LumoraInfo::Value& value, SceneStrings&) { value.set_togglegroup(group); }};
}

// Each label carries both a font file and a map of fonts by language. That map is marked as
// enabled even when it is empty, because store() sets the flag for every map.
SceneValue labelConfig(std::vector<StackedLabel> labels) {
    return {PropertyType::LabelConfig,
            [labels = std::move(labels)](LumoraInfo::Value& value, SceneStrings& strings) {
                LumoraInfo::LabelConfig& config = *value.mutable_labelconfig();
                for (const StackedLabel& label : labels) {
                    LumoraInfo::LabelConfigItem& item = *config.add_items();
                    item.set_fontfile(strings.index(label.fontFile));
                    store(label.colour, *item.mutable_fontcolor());
                    store(label.offset, *item.mutable_offset());
                    store(label.fonts, *item.mutable_fonti18n(), strings);
                    // The opacity has no argument of its own and is taken from the alpha of the
                    // label colour.
                    item.set_opacity(label.colour.a);
                }
            }};
}

// The path is an index and the switches are plain flags, the form that assignProtobufToCCValue()
// expects for this type.
SceneValue videoConfig(std::string file, bool firstSwitch, bool secondSwitch) {
    return {PropertyType::VideoConfig, [file = std::move(file), firstSwitch, secondSwitch](
                                           LumoraInfo::Value& value, SceneStrings& strings) {
                LumoraInfo::VideoConfig& config = *value.mutable_videoconfig();
                config.set_videopath(strings.index(file));
                config.set_firstswitch(firstSwitch);
                config.set_secondswitch(secondSwitch);
            }};
}

// Gives a property that has a type but no content. storeProperty() still creates its value
// message, so a reader finds one with no field set.
SceneValue nothing(PropertyType type) {
    return {type, [](LumoraInfo::Value&, SceneStrings&) {}};
}

}  // namespace values

namespace {

// The name is indexed before the value writes its own texts, so new strings enter the table in
// this order. Changing the order would change the indexes and with them the bytes of the document.
void storeProperty(const std::string& name, const SceneValue& value, LumoraInfo::Property& property,
                   SceneStrings& strings) {
    property.set_name(strings.index(name));
    property.set_type(static_cast<int>(value.type));
    value.store(*property.mutable_value(), strings);
}

// Writes only the options that the type uses: one number for types with a rate or period, four for
// the Bezier curve, and no options message at all for the others.
void storeEasing(const SceneEasing& easing, LumoraInfo::Easing& message) {
    message.set_type(static_cast<int>(easing.type));
    if (takesRateOrPeriod(easing.type)) {
        message.mutable_opt()->mutable_easing1fopt()->set_param(easing.options[0]);
    } else if (easing.type == EasingType::BezierByTime) {
        LumoraInfo::Easing4fOpt& points = *message.mutable_opt()->mutable_easing4fopt();
        points.set_x1(easing.options[0]);
        points.set_y1(easing.options[1]);
        points.set_x2(easing.options[2]);
        points.set_y2(easing.options[3]);
    }
}

// Reduces a position to its coordinates, since keyframes store no reference corner or units.
void keepCoordinatesOnly(LumoraInfo::Value& value) {
    // The coordinates are copied out before the vec2 field is created, so they do not depend on
    // the position still being there after that call.
    const values::Point point = {value.position().x(), value.position().y()};
    values::store(point, *value.mutable_vec2());
}

// The value is written in the same way as for a property and then adjusted, so a position passes
// through its full form first. The points of the path are added in order, and an empty path adds
// none.
void storeKeyframe(const SceneKeyframe& keyframe, LumoraInfo::Keyframe& message, SceneStrings& strings) {
    // A type without a keyframe value would be left unconverted by assignProtobufToCCValue(). The
    // check disappears in builds that define NDEBUG, so callers must keep to the rule themselves.
    assert(hasKeyframeValue(keyframe.value.type));
    message.set_time(keyframe.time);
    storeEasing(keyframe.easing, *message.mutable_easing());
    keyframe.value.store(*message.mutable_value(), strings);
    // For a keyframe, assignProtobufToCCValue() reads a position from vec2, so the coordinates
    // must be moved there.
    if (keyframe.value.type == PropertyType::Position)
        keepCoordinatesOnly(*message.mutable_value());
    for (const values::Point& point : keyframe.path)
        values::store(point, *message.add_equalpoints());
}

// Returns the node's property map for the sequence, adding it if needed. There must be only one per sequence,
// because the reader would replace the first with the second.
LumoraInfo::SequencePropertyMap& propertiesInSequence(LumoraInfo::Node& node, int sequenceId) {
    for (LumoraInfo::SequencePropertyMap& map : *node.mutable_animatedproperties()) {
        if (map.sequenceid() == sequenceId)
            return map;
    }
    // The id is set at once, so that the next call for the same sequence finds this map instead of
    // adding another.
    LumoraInfo::SequencePropertyMap& map = *node.add_animatedproperties();
    map.set_sequenceid(sequenceId);
    return map;
}

}  // namespace

// Read from the message rather than kept in the handle, so all copies of the handle agree.
int SceneSequence::id() const {
    return message_->sequenceid();
}

// Links by id, so `next` must come from the same builder: ids start at 0 in each document, and one
// from elsewhere would name a different sequence. A second call replaces the link.
SceneSequence SceneSequence::then(const SceneSequence& next) const {
    message_->set_chainedsequenceid(next.id());
    return *this;
}

// Appends to the document in the order of the calls, without sorting by time. The method is const
// because only the message behind the handle changes. The result is a copy of the handle, which
// allows chaining.
SceneSequence SceneSequence::callback(float time, const std::string& name, CallbackTarget target) const {
    LumoraInfo::CallbackKeyframe& keyframe = *message_->add_callbackkeyframes();
    keyframe.set_time(time);
    keyframe.set_name(strings_->index(name));
    keyframe.set_target(static_cast<int>(target));
    return *this;
}

// The file becomes an index, so a sound that is played several times has its path stored once.
SceneSequence SceneSequence::sound(float time, const std::string& file) const {
    LumoraInfo::SoundKeyframe& keyframe = *message_->add_soundkeyframes();
    keyframe.set_time(time);
    keyframe.set_soundfile(strings_->index(file));
    return *this;
}

// The bank, event and parameter names are stored as text, unlike the names in callback() and
// sound().
SceneSequence SceneSequence::wise(float time, const std::string& bank, const std::string& event, int volume,
                                  bool flag,
                                  const std::vector<std::pair<std::string, float>>& parameters) const {
    LumoraInfo::WiseKeyframe& keyframe = *message_->add_wisekeyframes();
    keyframe.set_time(time);
    keyframe.set_bnk_file_name(bank);
    keyframe.set_event_name(event);
    keyframe.set_audio_flag(flag);
    // The volume is stored as its distance from 100, so 100 becomes 0, 80 becomes -20 and 120
    // becomes 20. The result is not limited to a range.
    keyframe.set_volume_offset(volume - 100);
    for (const auto& [key, number] : parameters) {
        LumoraInfo::WiseKeyframeParam& parameter = *keyframe.add_params();
        parameter.set_key(key);
        parameter.set_value(number);
    }
    return *this;
}

// Both arguments are passed on unchanged. This is a separate list from the patterns of shake2().
SceneSequence SceneSequence::shake(float time, int first, int second) const {
    LumoraInfo::ShakeKeyframe& keyframe = *message_->add_shakekeyframes();
    keyframe.set_time(time);
    keyframe.set_vibratearg1(first);
    keyframe.set_vibratearg2(second);
    return *this;
}

// The whole pattern is one string in the table and is not parsed or checked here.
SceneSequence SceneSequence::shake2(float time, const std::string& pattern) const {
    LumoraInfo::Shake2Keyframe& keyframe = *message_->add_shake2keyframes();
    keyframe.set_time(time);
    keyframe.set_vibrationsequence(strings_->index(pattern));
    return *this;
}

// Returns the new node, not this one, so the calls chained after it apply to the child. Keep a
// handle to the parent to add siblings. Adding them does not invalidate earlier handles, because a
// repeated message field keeps its elements in place when it grows.
SceneNode SceneNode::child(const std::string& className) const {
    LumoraInfo::Node& child = *message_->add_children();
    child.set_classname(strings_->index(className));
    return {child, *strings_};
}

// Sets a single field, so a second call replaces the class name, whereas set() adds a property
// each time.
SceneNode SceneNode::baseClass(const std::string& className) const {
    message_->set_baseclassname(strings_->index(className));
    return *this;
}

// The target and the name belong together and are both replaced by a second call.
SceneNode SceneNode::member(const std::string& name, TargetType target) const {
    message_->set_membervarassignmenttype(static_cast<int>(target));
    message_->set_membervarassignmentname(strings_->index(name));
    return *this;
}

// Both names are stored as indexes. The script tables of the document are not touched, so they
// need their own calls on the builder.
SceneNode SceneNode::script(const std::string& scriptName, const std::string& nodeKey) const {
    message_->set_quorvelname(strings_->index(scriptName));
    message_->set_nodekey(strings_->index(nodeKey));
    return *this;
}

// Appends without looking for an earlier property of the same name, so setting a name twice stores
// both, in the order of the calls.
SceneNode SceneNode::set(const std::string& name, const SceneValue& value) const {
    storeProperty(name, value, *message_->add_properties(), *strings_);
    return *this;
}

// Works like set(), but fills a separate list, which lets a reader tell the extra properties from
// the regular ones.
SceneNode SceneNode::setExtra(const std::string& name, const SceneValue& value) const {
    storeProperty(name, value, *message_->add_extraproperties(), *strings_);
    return *this;
}

// Adds one animated property to the map that the node has for this sequence. Calls for the same
// sequence share the map, and a second call with the same name adds a second property rather than
// more keyframes. The sequence must come from the same builder as the node, as only its id is
// stored.
SceneNode SceneNode::animate(const SceneSequence& sequence, const std::string& name,
                             const std::vector<SceneKeyframe>& keyframes) const {
    // The type is taken from the first keyframe below, so an empty list would make front()
    // undefined.
    assert(!keyframes.empty());
    LumoraInfo::SequenceProperty& property = *propertiesInSequence(*message_, sequence.id()).add_properties();
    // Stays Position for an animated position, even though its keyframes hold only coordinates.
    property.set_type(static_cast<int>(keyframes.front().value.type));
    property.set_name(strings_->index(name));
    for (const SceneKeyframe& keyframe : keyframes) {
        // The document records one type for the whole property, and a reader decodes each keyframe
        // by it, so a keyframe of another type would be read from the wrong field.
        assert(keyframe.value.type == keyframes.front().value.type);
        storeKeyframe(keyframe, *property.add_keyframes(), *strings_);
    }
    return *this;
}

// Ids start at 0, so 0 names the first sequence and cannot mean "none". The value -1 makes a
// document without a call to autoPlay() start no sequence.
SceneBuilder::SceneBuilder() : document_(std::make_unique<Document>()) {
    document_->message.set_autoplaysequenceid(-1);
}

// The destructor and the moves are defined here because Document is complete only in this file,
// and destroying it through the pointer needs the full type. A builder that was moved from has no
// document and must not be used, but existing handles stay valid, since the document itself does
// not move.
SceneBuilder::~SceneBuilder() = default;
SceneBuilder::SceneBuilder(SceneBuilder&&) noexcept = default;
SceneBuilder& SceneBuilder::operator=(SceneBuilder&&) noexcept = default;

// A document has one root, so a second call returns the same node with a new class name and keeps
// its children and properties.
SceneNode SceneBuilder::root(const std::string& className) {
    LumoraInfo::Node& root = *document_->message.mutable_root();
    root.set_classname(index(className));
    return {root, document_->strings};
}

// Adds a sequence that chains to none until then() is called. Names are not checked for
// duplicates, because sequences refer to each other by id.
SceneSequence SceneBuilder::sequence(const std::string& name, float duration) {
    // Must be read before the sequence is added, so that ids count from 0: the first sequence gets
    // 0, the second 1.
    const int id = document_->message.sequences_size();
    LumoraInfo::Sequences& sequence = *document_->message.add_sequences();
    sequence.set_duration(duration);
    sequence.set_name(index(name));
    sequence.set_sequenceid(id);
    sequence.set_chainedsequenceid(-1);
    return {sequence, document_->strings};
}

// Only one sequence can start by itself, so the last call wins. The sequence must belong to this
// builder.
SceneBuilder& SceneBuilder::autoPlay(const SceneSequence& sequence) {
    document_->message.set_autoplaysequenceid(sequence.id());
    return *this;
}

// Replaces the whole list, so a second call does not add to the first. The codes are stored as
// text.
SceneBuilder& SceneBuilder::optionalLanguages(const std::vector<std::string>& codes) {
    document_->message.mutable_optlans()->Assign(codes.begin(), codes.end());
    return *this;
}

// Going through scripts() also switches scripts on for the document. The map holds one start per
// tree, so a second call with the same tree replaces its type and name.
SceneBuilder& SceneBuilder::scriptTree(const std::string& tree, const std::string& startType,
                                       const std::string& startName) {
    LumoraInfo::Quorvel::QuorvelTree& start = (*scripts().mutable_quorveltrees())[tree];
    start.set_treetype(startType);
    start.set_treename(startName);
    return *this;
}

// Replaces both parameter lists of the function. Their order must be kept, as the two lists are
// stored separately and the position in a list is all that the document records besides the name.
// Like scriptTree(), this switches scripts on.
SceneBuilder& SceneBuilder::scriptFunction(const std::string& function,
                                           const std::vector<std::string>& boolParameters,
                                           const std::vector<std::string>& stringParameters) {
    LumoraInfo::Quorvel::FuncParamInfo& parameters = (*scripts().mutable_funcparamindexs())[function];
    parameters.mutable_boolkeys()->Assign(boolParameters.begin(), boolParameters.end());
    parameters.mutable_stringkeys()->Assign(stringParameters.begin(), stringParameters.end());
    return *this;
}

// Replaces the frames already listed for this sheet and leaves other sheets alone, so pass all
// frames of a sheet in one call.
SceneBuilder& SceneBuilder::batchFrames(const std::string& sheet, const std::vector<std::string>& frames) {
    auto& sheets = *document_->message.mutable_batchorv()->mutable_frames();
    sheets[sheet].mutable_texturename()->Assign(frames.begin(), frames.end());
    return *this;
}

// Appends one picture per call, unlike batchFrames(), and does not filter out repeats.
SceneBuilder& SceneBuilder::batchPicture(const std::string& picture) {
    document_->message.mutable_batchorv()->mutable_textures()->add_texturename(picture);
    return *this;
}

// Gives direct access for content that the builder has no method for. Strings already in the table
// must not be removed or reordered, since stored indexes point at them. Strings added directly are
// counted by later calls to index() but not recognized, so the same text may be stored again.
LumoraInfo::OrvFile& SceneBuilder::message() {
    return document_->message;
}

const LumoraInfo::OrvFile& SceneBuilder::message() const {
    return document_->message;
}

// Adds the text if it is new, so even a lookup can change the document. Useful for filling index
// fields through message().
int32_t SceneBuilder::index(const std::string& text) {
    return document_->strings.index(text);
}

// Serializes the current state and leaves the document unchanged, so building can go on
// afterwards. Each call also parses the result once as a check, which costs time on a large scene.
std::string SceneBuilder::bytes() const {
    std::string bytes;
    {
        // The streams live in their own block because the string may be longer than the data until
        // they are destroyed. Reading it earlier could give unwritten or surplus bytes.
        google::protobuf::io::StringOutputStream output(&bytes);
        google::protobuf::io::CodedOutputStream coded(&output);
        // Protobuf maps have no fixed order. This option sorts their keys, so that the same scene
        // gives the same bytes in repeated runs of one build.
        coded.SetSerializationDeterministic(true);
        document_->message.SerializeToCodedStream(&coded);
    }
    // Writing does not reject a text with invalid UTF-8, but parsing does, so the bytes are read
    // back to report the problem here rather than when the scene is loaded.
    if (!LumoraInfo::OrvFile().ParseFromString(bytes))
        throw std::invalid_argument("a text of the scene is not UTF-8");
    return bytes;
}

// Creates the script part on first use and enables it each time. A document for which neither
// scriptTree() nor scriptFunction() is called therefore gets no script part from the builder.
LumoraInfo::Quorvel& SceneBuilder::scripts() {
    LumoraInfo::Quorvel& scripts = *document_->message.mutable_quorvel();
    scripts.set_quorvelenabled(true);
    return scripts;
}

}  // namespace lumora
