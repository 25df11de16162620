#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "lumora/reader/LayoutUnits.h"
#include "lumora/reader/PropertyType.h"
#include "lumora/reader/TargetType.h"
#include "lumora/timeline/EasingType.h"

namespace LumoraInfo {
class Node;
class OrvFile;
class Quorvel;
class Sequences;
class Value;
}  // namespace LumoraInfo

namespace lumora {

class SceneStrings;

// A typed value of a property or keyframe. The functions of lumora::values make them.
struct SceneValue {
    ORVNodeProperty::PropertyType type;
    std::function<void(LumoraInfo::Value&, SceneStrings&)> store;
};

// One function for each property type, with the name of the type. Nothing is checked or cut to size.
namespace values {

struct Point {
    float x = 0;
    float y = 0;
};

struct Colour {
    int r = 0;
    int g = 0;
    int b = 0;
    int a = 255;
};

struct FloatColour {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;
};

// A frame of a sprite sheet; without a sheet a known frame or a picture file.
struct Frame {
    std::string name;
    std::string sheet;
};

struct CurveKey {
    float time = 0;
    float value = 0;
    float inSlope = 0;
    float outSlope = 0;
};

enum class CurveEnd { Clamp = 8, Loop = 2, PingPong = 4 };

struct Curve {
    std::vector<CurveKey> keys;
    CurveEnd before = CurveEnd::Clamp;
    CurveEnd after = CurveEnd::Clamp;
};

struct MinMaxCurve {
    enum Mode { Constant, OneCurve, BetweenCurves, BetweenConstants };
    Mode mode = Constant;
    float scalar = 1;  // The constant, or the factor of the curves.
    Curve max = {};    // Also the one curve.
    Curve min = {};
};

// The times of a gradient's keys run from 0 to 65535.
struct ColourKey {
    uint32_t time = 0;
    Colour colour;
};

struct AlphaKey {
    uint32_t time = 0;
    uint32_t alpha = 255;
};

struct Gradient {
    std::vector<ColourKey> colours;
    std::vector<AlphaKey> alphas;
};

struct MinMaxGradient {
    enum Mode { Constant, OneGradient, BetweenColours, BetweenGradients };
    Mode mode = Constant;
    Colour maxColour = {};  // Also the constant.
    Colour minColour = {};
    Gradient max = {};  // Also the one gradient.
    Gradient min = {};
};

struct Burst {
    float time = 0;
    uint32_t count = 0;
};

struct FontOptions {
    std::string font;
    float size = 12;
    Colour colour = {255, 255, 255};
    int outlineSize = 0;
    Colour outlineColour = {};
};

struct StackedLabel {
    std::string fontFile;
    Colour colour = {255, 255, 255};  // Its opacity is that of the label.
    Point offset = {};
    std::map<std::string, std::string> fonts = {};  // Font file by language code.
};

SceneValue position(float x, float y, PositionReferenceCorner corner = PositionReferenceCorner::BottomLeft,
                    PositionUnit xUnit = PositionUnit::Points, PositionUnit yUnit = PositionUnit::Points);
SceneValue size(float width, float height, SizeUnit widthUnit = SizeUnit::Points,
                SizeUnit heightUnit = SizeUnit::Points);
SceneValue point(float x, float y);
SceneValue pointLock(float x, float y);
SceneValue scaleLock(float x, float y);
SceneValue degrees(float angle);
SceneValue integer(int number);
SceneValue floatValue(float number);
SceneValue floatVar(float number, float variance);
SceneValue check(bool flag);
SceneValue spriteFrame(std::string name, std::string sheet = "");
SceneValue texture(std::string name);
SceneValue byte(int number);
SceneValue color3(int r, int g, int b);
SceneValue color4FVar(FloatColour colour, FloatColour variance = {});
SceneValue flip(bool x, bool y);
SceneValue blendFunc(int source, int destination);
SceneValue fntFile(std::string file);
SceneValue text(std::string text);
SceneValue fontTTF(std::string font);
SceneValue integerLabeled(int number);
SceneValue block(std::string selector, TargetType target = TargetType::Owner);
SceneValue animatedInteger(int number);
SceneValue orvFile(std::string scene);
SceneValue string(std::string text);
SceneValue blockControl(std::string selector, TargetType target, int controlEvents);
SceneValue floatScale(float scale);
SceneValue floatXY(float x, float y);
SceneValue skelFrame(std::string animation, float progress = 0, bool loop = false);
SceneValue spineSkel(std::string file);
SceneValue spineAtlas(std::string file);
SceneValue frameSet(std::vector<Frame> frames);
SceneValue percent(int number);
SceneValue color4(int r, int g, int b, int a);
SceneValue callbacks(std::string name, TargetType target = TargetType::Owner);
SceneValue localization(std::string key, std::string customFile = "");
SceneValue tableviewOrvFile(std::string scene);
SceneValue pbVertsFile(std::string file);
SceneValue separatorCheck(bool flag);
SceneValue minMaxGradientData(MinMaxGradient gradient);
SceneValue minMaxCurveData(MinMaxCurve curve);
SceneValue emissionData(std::vector<Burst> bursts);
SceneValue floatXYZ(float x, float y, float z);
SceneValue materialFile(std::string file);
SceneValue materialBall(std::string file, std::map<std::string, float> parameters = {});
SceneValue bakeDataFile(std::string file);
SceneValue bakeAnimation(std::string animation, float startTime = 0, bool loop = false);
SceneValue polygonFile(std::string file);
SceneValue wise(std::string bank, std::string event, bool flag = false,
                std::vector<std::pair<std::string, float>> parameters = {});
SceneValue timelineInteger(int number);
SceneValue spineSkin(std::string skin);
SceneValue polygonVerts(std::vector<Point> vertices);
SceneValue localizationV2(std::string key, std::string file);
SceneValue spriteFrameI18n(std::map<std::string, Frame> frameByLanguage);
SceneValue fontI18n(std::map<std::string, std::string> fileByLanguage);
SceneValue fontOptConfig(FontOptions options);
SceneValue toggleGroup(int group);
SceneValue labelConfig(std::vector<StackedLabel> labels);
SceneValue videoConfig(std::string file, bool firstSwitch = false, bool secondSwitch = false);

// A property of the type (any number, also one that does not exist) without a value.
SceneValue nothing(ORVNodeProperty::PropertyType type);

}  // namespace values

// The way from one keyframe to the next.
struct SceneEasing {
    // The parameter is the rate or period of the kinds that have one.
    SceneEasing(EasingType kind, float parameter = 0) : type(kind), options{parameter} {}
    // The two inner control points of a bezier curve.
    SceneEasing(float x1, float y1, float x2, float y2)
        : type(EasingType::BezierByTime), options{x1, y1, x2, y2} {}

    EasingType type;
    float options[4];
};

struct SceneKeyframe {
    float time;
    SceneValue value;
    SceneEasing easing = EasingType::Linear;
    std::vector<values::Point> path = {};  // Positions only: the points on the way to the next keyframe.
};

// A timeline of a scene: a view, valid as long as the scene's builder.
class SceneSequence {
public:
    int id() const;

    // Starts the next sequence when this one ends. Without it none follows.
    SceneSequence then(const SceneSequence& next) const;

    SceneSequence callback(float time, const std::string& name,
                           CallbackTarget target = CallbackTarget::Owner) const;
    SceneSequence sound(float time, const std::string& file) const;
    SceneSequence wise(float time, const std::string& bank, const std::string& event, int volume = 100,
                       bool flag = false,
                       const std::vector<std::pair<std::string, float>>& parameters = {}) const;
    SceneSequence shake(float time, int first, int second) const;
    SceneSequence shake2(float time, const std::string& pattern) const;

    // The stored form, for what the other operations cannot say.
    LumoraInfo::Sequences& message() const { return *message_; }

private:
    friend class SceneBuilder;
    SceneSequence(LumoraInfo::Sequences& message, SceneStrings& strings)
        : message_(&message), strings_(&strings) {}

    LumoraInfo::Sequences* message_;
    SceneStrings* strings_;
};

// A node of a scene: a view, valid as long as the scene's builder. All but child() return the node itself.
class SceneNode {
public:
    // Adds a node of the type behind the other children and returns it.
    SceneNode child(const std::string& className) const;

    // The type to fall back on when nobody knows the node's own.
    SceneNode baseClass(const std::string& className) const;

    // Hands the node to the target under the name.
    SceneNode member(const std::string& name, TargetType target = TargetType::Owner) const;

    // Shows the node to the scene's scripts under the key.
    SceneNode script(const std::string& scriptName, const std::string& nodeKey) const;

    // Adds a property. One whose name the node's type does not know is a custom property.
    SceneNode set(const std::string& name, const SceneValue& value) const;

    // Adds an extra property: on a scene's root one that embedding scenes may set, on a sub-scene what it
    // sets.
    SceneNode setExtra(const std::string& name, const SceneValue& value) const;

    // Animates a property in the sequence. The keyframes are of one type that timelines can change, in
    // ascending time. Positions are measured as the node's own "position" property is.
    SceneNode animate(const SceneSequence& sequence, const std::string& name,
                      const std::vector<SceneKeyframe>& keyframes) const;

    // The stored form, for what the other operations cannot say.
    LumoraInfo::Node& message() const { return *message_; }

private:
    friend class SceneBuilder;
    SceneNode(LumoraInfo::Node& message, SceneStrings& strings) : message_(&message), strings_(&strings) {}

    LumoraInfo::Node* message_;
    SceneStrings* strings_;
};

// Describes a scene and gives the content of its file, ".lumora" and ".batchlumora" alike.
class SceneBuilder {
public:
    SceneBuilder();
    ~SceneBuilder();
    SceneBuilder(SceneBuilder&&) noexcept;
    SceneBuilder& operator=(SceneBuilder&&) noexcept;

    // The root node, which gets the type.
    SceneNode root(const std::string& className);

    // Adds a timeline. The ids count from 0.
    SceneSequence sequence(const std::string& name, float duration);

    // Starts the sequence as soon as the scene is read. Without it none starts.
    SceneBuilder& autoPlay(const SceneSequence& sequence);

    // The languages in which labels take their reduced fonts.
    SceneBuilder& optionalLanguages(const std::vector<std::string>& codes);

    // Adds a script: the tree to load and what starts it, "btn", "msg" or "func" and a name.
    SceneBuilder& scriptTree(const std::string& tree, const std::string& startType,
                             const std::string& startName);

    // Names the parameters of a script function.
    SceneBuilder& scriptFunction(const std::string& function, const std::vector<std::string>& boolParameters,
                                 const std::vector<std::string>& stringParameters);

    // The pictures of a batched scene: frames of a sheet, or a single picture.
    SceneBuilder& batchFrames(const std::string& sheet, const std::vector<std::string>& frames);
    SceneBuilder& batchPicture(const std::string& picture);

    // The stored form, for what the other operations cannot say.
    LumoraInfo::OrvFile& message();

    // The number of the text in the string table, where it is added if it is new. The empty text has number
    // 0.
    int32_t index(const std::string& text);

    // The file's content, the same for the same scene. Throws std::invalid_argument when a text is not UTF-8,
    // since no reader takes such a file.
    std::string bytes() const;

private:
    struct Document;

    LumoraInfo::Quorvel& scripts();

    std::unique_ptr<Document> document_;
};

}  // namespace lumora
