/*
 * Checks how property values in a scene file reach the handlers of a node loader, and how loaders
 * are registered and released. A recording loader turns each handler call into a line of text,
 * which lets one table cover the property types. `callFor()` registers such a loader, reads a
 * scene with a single property and returns that text. Further tests cover the binding of game
 * functions by name, the properties of plain nodes and layers, the conversion of positions and
 * sizes, and the reference counts that the registry leaves behind.
 */
#include "lumora/loaders/NodeLoader.h"

#include "engine/base/EngineConfig.h"
#include "engine/scene/Layer.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/Texture.h"
#include "lumora/reader/AbsoluteLayout.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using engine::RefCounted;

// Ends the recursion of the template below. The choice there is made at run time, so
// `join(rest...)` has to compile even when nothing is left.
std::string join() {
    return "";
}

/// Returns the arguments as one string, separated by spaces.
template <typename First, typename... Rest>
std::string join(const First& first, const Rest&... rest) {
    std::string text;
    // `bool` is an arithmetic type too, so it has to be tested first, or it would be printed as 1
    // or 0.
    if constexpr (std::is_same_v<First, bool>) {
        text = first ? "yes" : "no";
    } else if constexpr (std::is_arithmetic_v<First>) {
        char number[32];
        // `%g` leaves out trailing zeros, so 1.0f becomes "1" and 1.5f stays "1.5". The cast also
        // makes a `uint8_t` print as a number: 44 would otherwise be taken for a comma.
        std::snprintf(number, sizeof number, "%g", static_cast<double>(first));
        text = number;
    } else {
        // Everything else has to be assignable to a string, such as a literal or the result of
        // `describe()`.
        text = first;
    }
    // A separator is added for each further argument, even if its text is empty. An empty last
    // argument therefore leaves a space at the end.
    return sizeof...(rest) == 0 ? text : text + " " + join(rest...);
}

// The overloads of `describe()` turn a structure into one text, which `join()` then accepts as a
// single argument.
std::string describe(engine::Vec2 v) {
    return join(v.x, v.y);
}
std::string describe(engine::Color4F c) {
    return join(c.r, c.g, c.b, c.a);
}
std::string describe(engine::Color4B c) {
    return join(c.r, c.g, c.b, c.a);
}
std::string describe(engine::Color3B c) {
    return join(c.r, c.g, c.b);
}

// Starts with the two modes for the time before and after the keys, then adds each key in
// parentheses. A curve with one key gives "2 4 (1 2 3 4)" and one without keys only its modes, as
// in "8 8".
std::string describe(const OPX::AnimationCurveData& curve) {
    std::string text = join(curve.preInfinity, curve.postInfinity);
    for (const OPX::KeyframeData& key : curve.keyframes)
        text += " (" + join(key.time, key.value, key.inSlope, key.outSlope) + ")";
    return text;
}

// Lists the colour keys before the alpha keys, with nothing between them, as in "(4464 1 2 3)(8
// 300)". A gradient without keys gives no text at all, which is why one expected line in the table
// ends with a space.
std::string describe(const OPX::GradientNEWData& gradient) {
    std::string text;
    for (const OPX::ColorKeyData& key : gradient.colorKeys)
        text += "(" + join(key.time, describe(key.color)) + ")";
    for (const OPX::AlphaKeyData& key : gradient.alphaKeys)
        text += "(" + join(key.time, key.alpha) + ")";
    return text;
}

// The languages follow the container's order. The cases use one language each, so their text does
// not depend on it.
std::string describe(const engine::LocalizationFonts& fonts) {
    std::string text = join(fonts.enabled);
    for (const auto& [language, file] : fonts.fontByLanguage)
        text += " " + language + "=" + file;
    return text;
}

/// Records which handler is called, and with which value.
class RecordingLoader : public NodeLoader {
public:
    // Keeps this text if the loader calls no handler, which some cases expect.
    std::string call = "no call";

protected:
// Defines one handler, given the type of its value and the expressions that describe that value.
#define RECORD(Type, Argument, ...)                                                                  \
    void onHandlePropType##Type(Node*, Node*, const std::string&, Argument v, ORVReader*) override { \
        call = join(#Type, __VA_ARGS__);                                                             \
    }
    // `v` is the name that the macro gives to the value. Because of `override`, a type name
    // without a matching handler in `NodeLoader` does not compile. Where a value may be null, the
    // expression gives a word for it. `BlockControl` reads its pointer unchecked, since that
    // handler is not called for an unknown function. Lists are read at fixed places, so a case has
    // to supply enough entries, and a material ball needs a parameter "glow".
    RECORD(Position, engine::Vec2, describe(v))
    RECORD(Point, engine::Vec2, describe(v))
    RECORD(PointLock, engine::Vec2, describe(v))
    RECORD(Size, const engine::Size&, v.width, v.height)
    RECORD(ScaleLock, engine::Vec2, describe(v))
    RECORD(Float, float, v)
    RECORD(Degrees, float, v)
    RECORD(FloatScale, float, v)
    RECORD(Integer, int, v)
    RECORD(IntegerLabeled, int, v)
    RECORD(FloatVar, ValueAndVariance, v.value, v.variance)
    RECORD(FloatXY, engine::Vec2, describe(v))
    RECORD(Check, bool, v)
    RECORD(SpriteFrame, engine::SpriteFrame*, v ? v->getName() : "none")
    RECORD(Texture, engine::Texture*, v ? v->getPath() : "none")
    RECORD(Byte, uint8_t, v)
    RECORD(Color3, engine::Color3B, describe(v))
    RECORD(Color4FVar, const ColorAndVariance&, describe(v.color), describe(v.variance))
    RECORD(Flip, lumora::Flip, v.x, v.y)
    RECORD(BlendFunc, engine::BlendFunc, v.src, v.dst)
    RECORD(FntFile, const std::string&, v)
    RECORD(String, const std::string&, v)
    RECORD(Text, const std::string&, v)
    RECORD(FontTTF, const std::string&, v)
    RECORD(Block, const BlockData*, v ? "bound" : "unbound")
    RECORD(BlockControl, const BlockControlData*, v->controlEvents)
    RECORD(ORVFile, Node*, v ? v->getTag() : 0)
    RECORD(SpineSkel, const std::string&, v)
    RECORD(SpineAtlas, const std::string&, v)
    RECORD(SpineSkin, const std::string&, v)
    RECORD(FrameSet, const std::vector<FramePath>&, v.size(), v.back().path,
           static_cast<int>(v.back().resourceType))
    RECORD(Percent, int, v)
    RECORD(Color4, engine::Color4B, describe(v))
    RECORD(Callbacks, const CallbacksData*, v ? v->name : "unbound")
    RECORD(Localization, const engine::LocalizationModel&, v.enabled, v.useCustomFile, v.customFilePath,
           v.key)
    RECORD(LocalizationV2, const engine::LocalizationModelV2&, v.enabled, v.lanFile, v.lanKey)
    RECORD(TableviewOrvFile, const std::vector<Node*>&, v.size(), v[0] != v[1] && v[1] != v[2])
    RECORD(PbVertsFile, const std::string&, v)
    RECORD(SeparatorCheck, bool, v)
    RECORD(MinMaxGradientData, const OPX::MinMaxGradientData&, v.minMaxState, describe(v.maxColor),
           describe(v.minColor), describe(v.maxGradient), describe(v.minGradient))
    RECORD(MinMaxCurveData, const OPX::MinMaxCurveData&, v.minMaxState, v.scalar, describe(v.maxCurve),
           describe(v.minCurve))
    RECORD(EmissionData, const OPX::EmissionData&, v.bursts[0].time, v.bursts[0].count)
    RECORD(FloatXYZ, engine::Vec3, v.x, v.y, v.z)
    RECORD(MaterialFile, const std::string&, v)
    RECORD(MaterialBall, const lumora::MaterialBall&, v.path, v.params.at("glow"))
    RECORD(BakeDataFile, const std::string&, v)
    RECORD(PolygonFile, const std::string&, v)
    RECORD(PolygonVerts, const std::vector<engine::Vec2>&, v.size(), describe(v.back()))
    RECORD(Wise, const WiseEventData&, v.bankFile, v.eventName, v.flag, v.params.size(),
           v.params.empty() ? 0 : v.params[0].third)
    RECORD(FontI18n, const engine::LocalizationFonts&, describe(v))
    RECORD(FontOptConfig, const engine::FontOptConfig&, v.fontTTF, v.fontSize, describe(v.fontColor),
           v.outlineSize, describe(v.outlineColor))
    RECORD(ToggleGroup, int, v)
    RECORD(VideoConfig, const VideoConfigData&, v.file, v.keepAspectRatio, v.loop)
    RECORD(LabelConfig, const std::vector<STLabelConfig>&, v[0].fontFile, describe(v[0].color), v[0].opacity,
           describe(v[0].offset), describe(v[0].fonts))
#undef RECORD
    void onHandlePropTypeSpriteFrameI18n(Node*, Node*, const std::string&,
                                         const std::unordered_map<std::string, engine::Value>& frames,
                                         ORVReader*) override {
        // The list holds the sheet first and the frame second, the reverse of the order in which
        // the test case names them.
        const engine::ValueVector& frame = frames.at("en").asValueVector();
        call = join("SpriteFrameI18n", frame[0].asString(), frame[1].asString());
    }
    // This handler and the next get several values at once and do not fit the macro, which passes
    // on exactly one.
    void onHandlePropTypeSkelFrame(Node*, Node*, const std::string&, const std::string& animation,
                                   float progress, bool loop, ORVReader*) override {
        call = join("SkelFrame", animation, progress, loop);
    }
    void onHandlePropTypeBakeAnimation(Node*, Node*, const std::string&, const std::string& animation,
                                       float start, bool loop, ORVReader*) override {
        call = join("BakeAnimation", animation, start, loop);
    }
};

/// A scene owner with one handler of each kind.
class Screen : public RefCounted, public ORVSelectorResolver {
public:
    // Comparing with a `std::string` compares the characters, while two `const char*` would
    // compare addresses. Null stands for a name that the owner does not know. The cast to a
    // pointer to a base class member is valid, but the result may be called only on an object that
    // really is a `Screen`.
    MenuItemSelector onResolveORVCCMenuItemSelector(RefCounted*, const char* name) override {
        return name == std::string("pressed") ? static_cast<MenuItemSelector>(&Screen::pressed) : nullptr;
    }
    ControlSelector onResolveORVCCControlSelector(RefCounted*, const char* name) override {
        return name == std::string("pressed") ? static_cast<ControlSelector>(&Screen::controlPressed)
                                              : nullptr;
    }
    // The bodies are empty because the tests check only whether a function is found, not what it
    // does.
    void pressed(RefCounted*) {}
    void controlPressed(RefCounted*, int) {}
};

// Adds a way to send one property value through a recording loader to the scene fixture.
class NodeLoaderTest : public SceneTest {
protected:
    /// Loads a custom node type with this property value. Returns the handler that was called
    /// and its arguments.
    std::string callFor(const SceneValue& value, RefCounted* owner = nullptr) {
        // `adopt()` takes over the reference from `new`. The loader thus outlives the reading and
        // can still be asked for its text in the last line.
        const auto loader = engine::adopt(new RecordingLoader());
        // The library keeps the first loader registered for a type. Without this, the second call
        // in a test would reach the loader of the first one, and the new one would report "no
        // call".
        library->unregisterNodeLoader("Recording");
        library->registerNodeLoader("Recording", loader.get());
        SceneBuilder scene;
        scene.root("Recording").set("property", value);
        // The scene has to load in any case, also when the property reaches no handler.
        EXPECT_TRUE(read(scene, owner));
        return loader->call;
    }
};

// Sends one value of each kind through the loader and compares the handler and its arguments. The
// sub-scene and the picture are created first because some of the values refer to them.
TEST_F(NodeLoaderTest, EachTypeReachesItsHandler) {
    SceneBuilder panel;
    // The tag identifies the node that the `ORVFile` handler receives.
    panel.root("CCNode").set("tag", integer(7));
    save("panel.lumora", panel);
    folder.paint("a.png", 1, 1, [](int, int) { return engine::red; });
    // The curve has one key and different modes at its two ends, so mixing them up would show.
    const Curve curve = {{{1, 2, 3, 4}}, CurveEnd::Loop, CurveEnd::PingPong};
    // The time 70000 does not fit into 16 bits and comes back as 70000 - 65536 = 4464.
    const Gradient gradient = {{{70000, {1, 2, 3}}}, {{8, 300}}};

    // Several values are too large on purpose, to pin down that they wrap around and are not
    // clamped: a byte of 300 arrives as 300 - 256 = 44, and a burst count of 70000 as 4464. Some
    // types reach the handler of another one. A texture whose picture exists arrives as a sprite
    // frame, and only a missing one goes to the `Texture` handler, with null. An animated integer
    // arrives as a plain one. The table view gets three separate nodes from one file.
    const std::pair<SceneValue, std::string> cases[] = {
        {position(50, 10, PositionReferenceCorner::TopRight, PositionUnit::Percent), "Position 320 1126"},
        {size(1, 2), "Size 1 2"},
        {point(1, 2), "Point 1 2"},
        {pointLock(1, 2), "PointLock 1 2"},
        {scaleLock(1, 2), "ScaleLock 1 2"},
        {degrees(1.5f), "Degrees 1.5"},
        {integer(-3), "Integer -3"},
        {floatValue(1.5f), "Float 1.5"},
        {floatVar(1, 2), "FloatVar 1 2"},
        {check(true), "Check yes"},
        {spriteFrame("a.png"), "SpriteFrame a.png"},
        {spriteFrame("missing.png"), "SpriteFrame none"},
        {texture("a.png"), "SpriteFrame a.png"},
        {texture("missing.png"), "Texture none"},
        {byte(300), "Byte 44"},
        {color3(1, 2, 300), "Color3 1 2 44"},
        {color4FVar({1, 2, 3, 4}, {5, 6, 7, 8}), "Color4FVar 1 2 3 4 5 6 7 8"},
        {flip(true, false), "Flip yes no"},
        {blendFunc(770, 1), "BlendFunc 770 1"},
        {fntFile("a.fnt"), "FntFile a.fnt"},
        {values::text("hello"), "Text hello"},
        {fontTTF("a.ttf"), "FontTTF a.ttf"},
        {integerLabeled(3), "IntegerLabeled 3"},
        {animatedInteger(3), "Integer 3"},
        {orvFile("panel"), "ORVFile 7"},
        {string("hello"), "String hello"},
        {floatScale(1.5f), "FloatScale 1.5"},
        {floatXY(1, 2), "FloatXY 1 2"},
        {skelFrame("run", 0.5f, true), "SkelFrame run 0.5 yes"},
        {spineSkel("a.skel"), "SpineSkel a.skel"},
        {spineAtlas("a.atlas"), "SpineAtlas a.atlas"},
        {frameSet({{"a.png", ""}, {"b.png", ""}}), "FrameSet 2 b.png 0"},
        {frameSet({{"b.png", "sheet.plist"}}), "FrameSet 1 b.png 1"},
        {percent(50), "Percent 50"},
        {color4(1, 2, 3, 4), "Color4 1 2 3 4"},
        {localization("key", "file"), "Localization yes yes file key"},
        {tableviewOrvFile("panel"), "TableviewOrvFile 3 yes"},
        {pbVertsFile("a.pbverts"), "PbVertsFile a.pbverts"},
        {separatorCheck(true), "SeparatorCheck yes"},
        {minMaxGradientData({MinMaxGradient::OneGradient, {1, 2, 3, 4}, {5, 6, 7, 8}, gradient, {}}),
         "MinMaxGradientData 1 1 2 3 4 5 6 7 8 (4464 1 2 3)(8 300) "},
        {minMaxCurveData({MinMaxCurve::OneCurve, 5, curve, {}}), "MinMaxCurveData 1 5 2 4 (1 2 3 4) 8 8"},
        {emissionData({{1, 70000}}), "EmissionData 1 4464"},
        {floatXYZ(1, 2, 3), "FloatXYZ 1 2 3"},
        {materialFile("a.material"), "MaterialFile a.material"},
        {materialBall("a.ball", {{"glow", 2}}), "MaterialBall a.ball 2"},
        {bakeDataFile("a.bake"), "BakeDataFile a.bake"},
        {bakeAnimation("run", 1, true), "BakeAnimation run 1 yes"},
        {polygonFile("a.polygon"), "PolygonFile a.polygon"},
        {wise("bank", "event", true, {{"pitch", 2}}), "Wise bank event yes 1 100"},
        {wise("bank", "", true, {{"pitch", 2}}), "Wise bank  yes 0 0"},
        {spineSkin("red"), "SpineSkin red"},
        {polygonVerts({{1, 2}, {3, 4}}), "PolygonVerts 2 3 4"},
        {localizationV2("key", "file"), "LocalizationV2 yes file key"},
        {spriteFrameI18n({{"en", {"frame", "sheet"}}}), "SpriteFrameI18n sheet frame"},
        {fontI18n({{"en", "a.fnt"}}), "FontI18n yes en=a.fnt"},
        {nothing(ORVNodeProperty::PropertyType::Ignored55), "no call"},
        {fontOptConfig({"a.ttf", 12, {1, 2, 3, 4}, 9, {5, 6, 7, 8}}),
         "FontOptConfig a.ttf 12 1 2 3 4 9 5 6 7 8"},
        {toggleGroup(2), "ToggleGroup 2"},
        {labelConfig({{"a.fnt", {1, 2, 3, 4}, {5, 6}, {{"en", "b.fnt"}}}}),
         "LabelConfig a.fnt 1 2 3 4 5 6 yes en=b.fnt"},
        {videoConfig("film", true, false), "VideoConfig film yes no"},
    };
    // The type's number in the message tells which row has failed, since all of them share this
    // line.
    for (const auto& [value, call] : cases)
        EXPECT_EQ(call, callFor(value)) << "type " << static_cast<int>(value.type);
}

// Goes through the ways in which a name can or cannot be bound: by the owner, without a fitting
// owner, without a target, and at last by the reader's own resolver.
TEST_F(NodeLoaderTest, HandlersOfTheGameAreBoundByName) {
    const auto screen = engine::adopt(new Screen());
    // This owner is a valid object but not an `ORVSelectorResolver`, so it cannot be asked for
    // functions.
    const auto stranger = engine::adopt(new RefCounted());

    EXPECT_EQ("Block bound", callFor(block("pressed"), screen.get()));
    // A block with an unknown name still reaches its handler, but with null, and the log names
    // what is missing.
    EXPECT_EQ("Block unbound", callFor(block("unknown"), screen.get()));
    // `take()` is used here so that the message is consumed once it has been checked.
    EXPECT_TRUE(log.take().ends_with(" calls \"unknown\", which the game does not have\n"));
    EXPECT_EQ("Block unbound", callFor(block("pressed"), stranger.get()));
    EXPECT_EQ("Block unbound", callFor(block("pressed")));
    // The owner knows the function, but a target of `None` means that it is not asked.
    EXPECT_EQ("Block unbound", callFor(block("pressed", TargetType::None), screen.get()));
    EXPECT_EQ("BlockControl 32", callFor(blockControl("pressed", TargetType::Owner, 32), screen.get()));
    // Unlike a block, a control handler is left out altogether when its function is not found.
    // Handlers may therefore use their pointer without a check.
    EXPECT_EQ("no call", callFor(blockControl("unknown", TargetType::Owner, 32), screen.get()));
    // Callbacks are passed on by name. They need some owner, but not one that can resolve
    // functions.
    EXPECT_EQ("Callbacks changed", callFor(callbacks("changed"), stranger.get()));
    EXPECT_EQ("Callbacks unbound", callFor(callbacks("changed")));

    // Comes last because the resolver stays set for later reads in this test, and would bind what
    // the cases above expect to be unbound.
    scenes.resolver = screen.get();
    EXPECT_EQ("Block bound", callFor(block("pressed"), stranger.get())) << "the reader's resolver knows it";
}

// Sets the properties that the basic loader knows, and one that it does not. The unknown one must
// neither stop the loading nor keep the others from being applied.
TEST_F(NodeLoaderTest, AppliesWhatEveryNodeHas) {
    SceneBuilder scene;
    scene.root("CCNode")
        .set("anchorPoint", point(0.5f, 1))
        .set("rotationX", degrees(10))
        .set("rotationY", degrees(20))
        .set("skew", floatXY(1, 2))
        .set("ignoreAnchorPointForPosition", check(true))
        .set("cascadeColorEnabled", check(true))
        .set("opacity", byte(9))
        .set("color", color3(1, 2, 3))
        .set("glow", point(1, 2));
    const Node* const node = read(scene);

    EXPECT_EQ(engine::Vec2(0.5f, 1), node->getAnchorPoint());
    // The two rotation properties are separate angles for the axes, so each has its own getter.
    // Using 10 and 20 shows that they are not swapped.
    EXPECT_EQ(10, node->getRotationSkewX());
    EXPECT_EQ(20, node->getRotationSkewY());
    EXPECT_EQ(1, node->getSkewX());
    EXPECT_EQ(2, node->getSkewY());
    EXPECT_TRUE(node->isIgnoreAnchorPointForPosition());
    EXPECT_TRUE(node->isCascadeColorEnabled());
    EXPECT_EQ(9, node->getOpacity());
    EXPECT_EQ((engine::Color3B{1, 2, 3}), node->getColor());
    // Compares the whole log, so none of the known properties may leave a message.
    EXPECT_EQ("Unexpected property: 'glow'!\n", log.text());
}

TEST_F(NodeLoaderTest, LayersTakeTheirSwitches) {
    SceneBuilder scene;
    // The mouse switch has to be accepted alongside the touch switch.
    scene.root("CCLayer").set("isTouchEnabled", check(true)).set("isMouseEnabled", check(true));

    const auto* const layer = dynamic_cast<engine::Layer*>(read(scene));

    ASSERT_TRUE(layer);
    EXPECT_TRUE(layer->isTouchEnabled());
    // It was not set in the scene, so it has to stay off.
    EXPECT_FALSE(layer->isAccelerometerEnabled());
}

// Needs no fixture, as both functions compute their results from their arguments alone.
TEST(AbsoluteLayout, MeasuresFromCornersAndInUnits) {
    using Corner = PositionReferenceCorner;
    // Width and height differ, so a mix-up of the axes changes the results.
    const engine::Size container(200, 100);
    const auto place = [&](float x, float y, Corner corner, PositionUnit unit) {
        // The first argument, 2, is the factor that only the scaled units apply.
        return getAbsolutePosition(2, {x, y}, corner, unit, unit, container);
    };
    // From the top, y is measured downwards: 100 - 20 = 80.
    EXPECT_EQ(engine::Vec2(10, 80), place(10, 20, Corner::TopLeft, PositionUnit::Points));
    // 25 percent of 200 is 50, taken from the right: 200 - 50 = 150. Half of 100, taken from the
    // top, leaves 50.
    EXPECT_EQ(engine::Vec2(150, 50), place(25, 50, Corner::TopRight, PositionUnit::Percent));
    // Scaling comes before the corner: 10 * 2 = 20 from the right gives 180, and 20 * 2 = 40
    // counts from the bottom.
    EXPECT_EQ(engine::Vec2(180, 40), place(10, 20, Corner::BottomRight, PositionUnit::ScaledPoints));
    // An unknown corner is treated like the lower left one.
    EXPECT_EQ(engine::Vec2(10, 20), place(10, 20, Corner(9), PositionUnit::Points));
    // An unknown unit gives 0 on both axes, not the raw numbers.
    EXPECT_EQ(engine::Vec2(0, 0), place(10, 20, Corner::BottomLeft, PositionUnit(9)));

    const auto measure = [&](SizeUnit unit) { return getAbsoluteSize(2, {10, 20}, unit, unit, container); };
    EXPECT_EQ(engine::Size(10, 20), measure(SizeUnit::Points));
    EXPECT_EQ(engine::Size(20, 40), measure(SizeUnit::ScaledPoints));
    // 10 percent of 200 and 20 percent of 100 are both 20.
    EXPECT_EQ(engine::Size(20, 20), measure(SizeUnit::Percent));
    // The given size is what remains free: 200 - 10 = 190 and 100 - 20 = 80.
    EXPECT_EQ(engine::Size(190, 80), measure(SizeUnit::ParentMinusPoints));
    // The margin is doubled before it is subtracted: 200 - 20 = 180 and 100 - 40 = 60.
    EXPECT_EQ(engine::Size(180, 60), measure(SizeUnit::ParentMinusScaledPoints));
    EXPECT_EQ(engine::Size(0, 0), measure(SizeUnit(9)));
}

// ---- The registry

TEST_F(NodeLoaderTest, TheFirstLoaderOfATypeStays) {
    const auto first = engine::adopt(new NodeLoader());
    const auto second = engine::adopt(new NodeLoader());
    library->registerNodeLoader("Own", first.get());
    library->registerNodeLoader("Own", second.get());
    EXPECT_EQ(first, library->getNodeLoader("Own"));
    // The only reference left is the one held here, so the library has not retained the loader it
    // turned down.
    EXPECT_EQ(1, second->getReferenceCount());

    library->unregisterNodeLoader("Own");
    // Removing a type that is no longer there does nothing. In particular, it must not release the
    // loader a second time.
    library->unregisterNodeLoader("Own");
    EXPECT_FALSE(library->getNodeLoader("Own"));
    EXPECT_EQ(1, first->getReferenceCount());
}

// Shows both ways to empty the library. With `true` it gives up its references to the loaders,
// with `false` it only forgets them and the caller has to release them.
TEST_F(NodeLoaderTest, APurgedLibraryMayLeaveItsLoadersToTheCaller) {
    const auto loader = engine::adopt(new NodeLoader());
    library->registerNodeLoader("Own", loader.get());
    library->purge(true);
    // Purging also removes the types that the library had from the start.
    EXPECT_FALSE(library->getNodeLoader("CCNode"));
    EXPECT_EQ(1, loader->getReferenceCount());

    // A purged library can still take new loaders.
    library->registerNodeLoader("Own", loader.get());
    library->purge(false);
    EXPECT_FALSE(library->getNodeLoader("Own"));
    // One reference belongs to this test, the other is the one that the library has left behind.
    EXPECT_EQ(2, loader->getReferenceCount());
    // Gives back the library's reference. Without this the loader would never be deleted.
    loader->release();
}

TEST_F(NodeLoaderTest, TheSharedLibraryKeepsItsTypesUntilItIsDestroyed) {
    // The temporary pointer gives up its reference at the end of this statement, so from then on
    // the loader lives only through the library.
    NodeLoaderLibrary::getInstance()->registerNodeLoader("Own", engine::adopt(new NodeLoader()).get());
    EXPECT_TRUE(NodeLoaderLibrary::getInstance()->getNodeLoader("Own"));
    NodeLoaderLibrary::destroyInstance();
    // `getInstance()` creates a new library after the old one was destroyed. It has the standard
    // types again but none of the added ones.
    EXPECT_FALSE(NodeLoaderLibrary::getInstance()->getNodeLoader("Own"));
    EXPECT_TRUE(NodeLoaderLibrary::getInstance()->getNodeLoader("CCVideoPlayer"));
    // Removes the instance that the checks above have created, so that later tests start with a
    // new one.
    NodeLoaderLibrary::destroyInstance();
}

}  // namespace
}  // namespace lumora
