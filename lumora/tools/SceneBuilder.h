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

// A typed value of a property or keyframe. Create one with the functions in lumora::values.
struct SceneValue {
    ORVNodeProperty::PropertyType type;
    std::function<void(LumoraInfo::Value&, SceneStrings&)> store;
};

// One factory function per property type, named after the type. Values are not validated or clamped.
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

// A frame of a sprite sheet. Without a sheet, the name refers to a cached frame or to an image file.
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
    float scalar = 1;  // The constant, or the multiplier applied to the curves.
    Curve max = {};    // Also the curve used by OneCurve.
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
    Colour maxColour = {};  // Also the colour used by Constant.
    Colour minColour = {};
    Gradient max = {};  // Also the gradient used by OneGradient.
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
    Colour colour = {255, 255, 255};  // The alpha channel is the label's opacity.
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

// Returns a property with a type but no value. `type` may be any number, even an invalid one.
SceneValue nothing(ORVNodeProperty::PropertyType type);

}  // namespace values

// The easing between one keyframe and the next.
struct SceneEasing {
    // `parameter` is the rate or period, for the easing types that take one.
    SceneEasing(EasingType kind, float parameter = 0) : type(kind), options{parameter} {}
    // Creates a Bezier easing from its two inner control points.
    SceneEasing(float x1, float y1, float x2, float y2)
        : type(EasingType::BezierByTime), options{x1, y1, x2, y2} {}

    EasingType type;
    float options[4];
};

struct SceneKeyframe {
    float time;
    SceneValue value;
    SceneEasing easing = EasingType::Linear;
    std::vector<values::Point> path = {};  // Positions only: the points of the path to the next keyframe.
};

// A handle to a timeline of a scene. It is valid as long as the SceneBuilder exists.
class SceneSequence {
public:
    int id() const;

    // Chains `next` to play when this sequence ends. By default no sequence follows.
    SceneSequence then(const SceneSequence& next) const;

    SceneSequence callback(float time, const std::string& name,
                           CallbackTarget target = CallbackTarget::Owner) const;
    SceneSequence sound(float time, const std::string& file) const;
    SceneSequence wise(float time, const std::string& bank, const std::string& event, int volume = 100,
                       bool flag = false,
                       const std::vector<std::pair<std::string, float>>& parameters = {}) const;
    SceneSequence shake(float time, int first, int second) const;
    SceneSequence shake2(float time, const std::string& pattern) const;

    // Returns the underlying protobuf message, for anything that the other methods cannot express.
    LumoraInfo::Sequences& message() const { return *message_; }

private:
    friend class SceneBuilder;
    SceneSequence(LumoraInfo::Sequences& message, SceneStrings& strings)
        : message_(&message), strings_(&strings) {}

    LumoraInfo::Sequences* message_;
    SceneStrings* strings_;
};

// A handle to a node of a scene. It is valid as long as the SceneBuilder exists. The setters return the same
// node, so calls can be chained.
class SceneNode {
public:
    // Appends a child of the given type and returns the child.
    SceneNode child(const std::string& className) const;

    // Sets the type to fall back on if no loader is registered for the node's own type.
    SceneNode baseClass(const std::string& className) const;

    // Assigns the node to the target's member `name` when the scene is read.
    SceneNode member(const std::string& name, TargetType target = TargetType::Owner) const;

    // Exposes the node to the scene's scripts under `nodeKey`.
    SceneNode script(const std::string& scriptName, const std::string& nodeKey) const;

    // Adds a property. A Float, Integer, Check or String whose name the node's loader does not recognize
    // becomes a custom property.
    SceneNode set(const std::string& name, const SceneValue& value) const;

    // Adds an extra property. On a scene's root, it declares a property that embedding scenes may override.
    // On an embedded scene's placeholder, it overrides such a property.
    SceneNode setExtra(const std::string& name, const SceneValue& value) const;

    // Animates a property in the sequence. The keyframes must be in ascending time and all of the same
    // animatable type. Positions use the reference corner and units of the node's own "position" property.
    SceneNode animate(const SceneSequence& sequence, const std::string& name,
                      const std::vector<SceneKeyframe>& keyframes) const;

    // Returns the underlying protobuf message, for anything that the other methods cannot express.
    LumoraInfo::Node& message() const { return *message_; }

private:
    friend class SceneBuilder;
    SceneNode(LumoraInfo::Node& message, SceneStrings& strings) : message_(&message), strings_(&strings) {}

    LumoraInfo::Node* message_;
    SceneStrings* strings_;
};

// Builds the content of a scene file. The format is the same for ".lumora" and ".batchlumora" files.
class SceneBuilder {
public:
    SceneBuilder();
    ~SceneBuilder();
    SceneBuilder(SceneBuilder&&) noexcept;
    SceneBuilder& operator=(SceneBuilder&&) noexcept;

    // Sets the type of the root node and returns the root.
    SceneNode root(const std::string& className);

    // Adds a timeline and returns it. Ids are assigned in order, starting at 0.
    SceneSequence sequence(const std::string& name, float duration);

    // Makes the sequence play as soon as the scene is read. By default none does.
    SceneBuilder& autoPlay(const SceneSequence& sequence);

    // Sets the languages in which labels use their FontOptConfig instead of a bitmap font.
    SceneBuilder& optionalLanguages(const std::vector<std::string>& codes);

    // Adds a script: the tree to load, and the type ("btn", "msg" or "func") and name of its trigger.
    SceneBuilder& scriptTree(const std::string& tree, const std::string& startType,
                             const std::string& startName);

    // Names the parameters of a script function.
    SceneBuilder& scriptFunction(const std::string& function, const std::vector<std::string>& boolParameters,
                                 const std::vector<std::string>& stringParameters);

    // Declares the images that a batched scene uses: frames of a sprite sheet, or a standalone image.
    SceneBuilder& batchFrames(const std::string& sheet, const std::vector<std::string>& frames);
    SceneBuilder& batchPicture(const std::string& picture);

    // Returns the underlying protobuf message, for anything that the other methods cannot express.
    LumoraInfo::OrvFile& message();
    const LumoraInfo::OrvFile& message() const;

    // Returns the index of `text` in the string table, adding it if needed. The empty string has index 0.
    int32_t index(const std::string& text);

    // Returns the serialized file; the same scene always gives the same bytes. Throws std::invalid_argument
    // if a string is not valid UTF-8, because the reader would reject such a file.
    std::string bytes() const;
    // Returns the same scene as a binary scene file (".ccbi"). Leaves out what such files do not have:
    // scripts, batches, languages, base classes, extra properties, paths, and all channels but callbacks and
    // sounds. Throws std::invalid_argument for a value that they cannot hold.
    std::string ccbiBytes() const;

private:
    struct Document;

    LumoraInfo::Quorvel& scripts();

    std::unique_ptr<Document> document_;
};

}  // namespace lumora
