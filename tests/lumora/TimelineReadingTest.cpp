/*
 * Builds scenes, reads them and inspects what the reader has put into the ORVAnimationManager:
 * sequences with their channels, keyframes of animated properties, base values and sprite frames.
 * Many values are compared as text made by describe(), so that a whole nested value fits in one
 * string. Two tests fill a manager by hand instead and check what becomes of its records when
 * nodes are replaced or destroyed. Where player() is used, read() has to come first, as player()
 * takes the manager from the reader.
 */
#include "engine/base/EngineConfig.h"
#include "engine/texture/SpriteFrame.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Value;
using engine::ValueVector;

/// Formats a value, with lists in brackets, maps in braces and strings in quotes.
std::string describe(const Value& value) {
    std::string text;
    switch (value.getType()) {
        // The space is left out while the text is empty, so 1 and 2 become [1 2]; entries that are
        // lists themselves are nested by the recursion.
        case Value::Type::Vector:
            for (const Value& entry : value.asValueVector())
                text += (text.empty() ? "" : " ") + describe(entry);
            return "[" + text + "]";
        case Value::Type::Map:
            for (const auto& [key, entry] : value.asValueMap())
                text += (text.empty() ? "" : " ") + key + "=" + describe(entry);
            return "{" + text + "}";
        case Value::Type::String:
            return "'" + value.asString() + "'";
        // Cuts the six decimals of std::to_string without rounding: 0.25 becomes 0.2. Three
        // characters suffice for one digit on each side of the point, so test values should stay
        // from 0 up to below 10.
        case Value::Type::Float:
            return std::to_string(value.asFloat()).substr(0, 3);
        case Value::Type::None:
            return "nothing";
        // Whole numbers and booleans end up here and carry no mark of their type, so a byte 7 and
        // an integer 7 look alike.
        default:
            return value.asString();
    }
}

class TimelineReadingTest : public SceneTest {
protected:
    ORVAnimationManager& player() { return *reader->getAnimationManager(); }

    /// Returns the formatted value of the channel's only keyframe.
    static std::string valueOf(const ORVSequenceProperty* channel) {
        // A missing channel becomes text too, so the comparison fails with a readable message
        // instead of reaching through a null pointer.
        return channel ? describe(channel->getKeyframes().front()->getValue()) : "no channel";
    }
};

TEST_F(TimelineReadingTest, SequencesCarryTheirChannels) {
    SceneBuilder scene;
    scene.root("CCNode");
    const SceneSequence last = scene.sequence("last", 0.5f);
    const SceneSequence first = scene.sequence("first", 2)
                                    .then(last)
                                    .callback(0.25f, "done", CallbackTarget::Event)
                                    .sound(1, "pop.mp3")
                                    .wise(1, "bank", "event", 80, true, {{"pitch", 2}})
                                    .shake(1, 10, 20)
                                    .shake2(1, "pattern");
    scene.autoPlay(first);
    read(scene);

    const ORVSequence* const sequence = player().getSequence(first.id());
    ASSERT_TRUE(sequence);
    EXPECT_EQ("first", sequence->getName());
    EXPECT_EQ(2, sequence->getDuration());
    EXPECT_EQ(last.id(), sequence->getChainedSequenceId());
    EXPECT_EQ(first.id(), player().getAutoPlaySequenceId());
    EXPECT_EQ(0.25f, sequence->getCallbackChannel()->getKeyframes().front()->getTime());
    // The target Event is kept behind the name, as the number 3.
    EXPECT_EQ("['done' 3]", valueOf(sequence->getCallbackChannel()));
    EXPECT_EQ("['pop.mp3' 0.0 0.0 0.0]", valueOf(sequence->getSoundChannel()));
    // The builder takes 80 before the flag, but the keyframe holds it last, behind the list of
    // parameters.
    EXPECT_EQ("['bank' 'event' true [['pitch' 2.0]] 80]", valueOf(sequence->getWiseChannel()));
    EXPECT_EQ("[10 20]", valueOf(sequence->getShakeChannel()));
    EXPECT_EQ("'pattern'", valueOf(sequence->getShake2Channel()));

    // A sequence without a successor has -1 there, and one without callbacks has no callback
    // channel at all, not an empty one.
    EXPECT_EQ(-1, player().getSequence(last.id())->getChainedSequenceId());
    EXPECT_FALSE(player().getSequence(last.id())->getCallbackChannel());
}

TEST_F(TimelineReadingTest, KeyframesCarryValueEasingAndPath) {
    SceneBuilder scene;
    const SceneSequence sequence = scene.sequence("slide", 1);
    const SceneNode root =
        scene.root("CCNode").animate(sequence, "position",
                                     {{0, position(1, 2), {EasingType::ElasticOut, 0.5f}, {{5, 6}}},
                                      {0.5f, position(3, 4), {0.1f, 0.2f, 0.3f, 0.4f}},
                                      {1, position(7, 8), {EasingType::BounceIn, 9}}});
    // One keyframe has the wrong kind of easing parameters, and the other has no easing at all.
    const SceneNode odd =
        root.child("CCNode").animate(sequence, "rotation", {{0, degrees(1)}, {1, degrees(2)}});
    // Edits the child's message after the builder has filled it, so this has to happen before
    // read().
    auto* const keyframes =
        odd.message().mutable_animatedproperties(0)->mutable_properties(0)->mutable_keyframes();
    keyframes->at(0).mutable_easing()->set_type(35);
    keyframes->at(0).mutable_easing()->mutable_opt()->mutable_easing1fopt()->set_param(3);
    keyframes->at(1).clear_easing();
    engine::Node* const node = read(scene);

    const auto keyframesOf = [&](engine::Node* animated, const char* name) {
        return player().getTracks(animated).at(sequence.id()).at(name)->getKeyframes();
    };
    const engine::RefVector<ORVKeyframe> positions = keyframesOf(node, "position");
    ASSERT_EQ(3, positions.size());
    EXPECT_EQ("[1.0 2.0]", describe(positions.at(0)->getValue()));
    EXPECT_EQ(EasingType::ElasticOut, positions.at(0)->getEasingType());
    // A single parameter takes the first of the four places and leaves the others at zero.
    EXPECT_EQ((ORVKeyframe::EasingOptions{0.5f, 0, 0, 0}), positions.at(0)->getEasingOpt());
    EXPECT_EQ((std::vector<engine::Vec2>{{5, 6}}), positions.at(0)->getEqualPoints());
    EXPECT_EQ((ORVKeyframe::EasingOptions{0.1f, 0.2f, 0.3f, 0.4f}), positions.at(1)->getEasingOpt());
    // BounceIn has no use for a parameter, so its 9 is dropped.
    EXPECT_EQ((ORVKeyframe::EasingOptions{}), positions.at(2)->getEasingOpt());

    const engine::RefVector<ORVKeyframe> rotations = keyframesOf(node->getChildren().front(), "rotation");
    // The parameter 3 is of the wrong kind for type 35 and leaves no trace; the keyframe without
    // easing counts as Instant.
    EXPECT_EQ((ORVKeyframe::EasingOptions{}), rotations.at(0)->getEasingOpt());
    EXPECT_EQ(EasingType::Instant, rotations.at(1)->getEasingType());
}

TEST_F(TimelineReadingTest, ValuesOfEachTypeBecomeWhatTimelinesPlay) {
    // Pairs a value with the text expected from its keyframe and from its base value, the one set
    // as a plain property. "nothing" means that no base value is kept, "no property" that the
    // value is not even set as one. The first case shows how the two can differ: the keyframe has
    // only the coordinates, while the base value has three more numbers. In color3, 300 does not
    // fit into a byte and wraps to 300 - 256 = 44.
    const struct {
        SceneValue value;
        std::string keyframe;
        std::string base;
    } cases[] = {
        {position(1, 2, PositionReferenceCorner::TopRight, PositionUnit::Percent), "[1.0 2.0]",
         "[1.0 2.0 2 2 0]"},
        {point(1, 2), "[1.0 2.0]", "nothing"},
        {scaleLock(1, 2), "[1.0 2.0]", "[1.0 2.0]"},
        {degrees(1.5f), "1.5", "1.5"},
        {floatVar(1, 2), "[1.0 2.0]", "nothing"},
        {check(true), "true", "true"},
        {spriteFrame("frame", "sheet"), "['sheet' 'frame']", "['sheet' 'frame']"},
        {byte(7), "7", "7"},
        {color3(255, 0, 300), "{b=44 g=0 r=255}", "{b=44 g=0 r=255}"},
        {values::text("hello"), "'hello'", "'hello'"},
        {animatedInteger(-3), "-3", "nothing"},
        {floatXY(1, 2), "[1.0 2.0]", "nothing"},
        {skelFrame("run", 0.5f, true), "{animation='run' loop=true progress=0.5}",
         "{animation='run' loop=true progress=0.5}"},
        {bakeAnimation("run", 1, true), "['run' 1.0 true]", "nothing"},
        {timelineInteger(4), "4", "no property"},
        {spineSkin("red"), "'red'", "nothing"},
        {polygonVerts({{1, 2}, {3, 4}}), "[[1.0 2.0] [3.0 4.0]]", "[[1.0 2.0] [3.0 4.0]]"},
        {videoConfig("film", true, false), "['film' true false]", "nothing"},
    };
    for (const auto& [value, keyframe, base] : cases) {
        SceneBuilder scene;
        const SceneSequence sequence = scene.sequence("slide", 1);
        const SceneNode root = scene.root("CCNode").animate(sequence, "property", {{0, value}});
        // "still" gets the same value but no track, which shows below that base values are kept
        // for animated properties alone.
        if (base != "no property")
            root.set("property", value).set("still", value);
        engine::Node* const node = read(scene);

        const int type = static_cast<int>(value.type);
        ASSERT_TRUE(node) << type;
        const auto track = player().getTracks(node).at(sequence.id()).at("property");
        EXPECT_EQ(keyframe, describe(track->getKeyframes().front()->getValue())) << type;
        EXPECT_EQ(base == "no property" ? "nothing" : base, describe(player().getBaseValue(node, "property")))
            << type;
        EXPECT_TRUE(player().getBaseValue(node, "still").isNull()) << "nothing animates it: type " << type;
    }
}

TEST_F(TimelineReadingTest, SpriteFramesComeWithTheirPicture) {
    folder.paint("a.png", 2, 2, [](int, int) { return engine::red; });
    // Widths tell the pictures apart: 2 for the frame asked for, 1 for the default.
    folder.paint("empty.png", 1, 1, [](int, int) { return engine::red; });
    EngineConfig::setDefaultEmptyPic("empty.png");
    SceneBuilder scene;
    const SceneSequence sequence = scene.sequence("slide", 1);
    scene.root("CCNode")
        .set("displayFrame", spriteFrame("a.png"))
        .animate(sequence, "displayFrame", {{0, spriteFrame("a.png")}, {1, spriteFrame("missing.png")}});
    engine::Node* const node = read(scene);
    // The setting is global, so it is cleared once the scene has been read; keyframes and player
    // have their frames by then.
    EngineConfig::setDefaultEmptyPic("");

    const auto widthOf = [](engine::RefCounted* frame) {
        return dynamic_cast<engine::SpriteFrame&>(*frame).getRect().size.width;
    };
    const auto track = player().getTracks(node).at(sequence.id()).at("displayFrame");
    EXPECT_EQ(2, widthOf(track->getKeyframes().at(0)->getObject()));
    EXPECT_EQ(1, widthOf(track->getKeyframes().at(1)->getObject()));
    EXPECT_EQ(2, widthOf(player().getObject(node, "displayFrame")));
}

// ---- The timeline player's records

TEST_F(TimelineReadingTest, RecordsMoveFromNodeToNode) {
    const auto timelines = engine::adopt(new ORVAnimationManager());
    engine::Node* const from = engine::Node::create();
    engine::Node* const to = engine::Node::create();
    timelines->setBaseValue(Value(1), from, "opacity");
    timelines->setBaseValue(Value(2), to, "visible");
    timelines->setObject(from, to, "displayFrame");
    timelines->addNode(from, {{3, {}}});

    timelines->moveAnimationsFromNode(from, to);

    EXPECT_EQ(1, timelines->getBaseValue(to, "opacity").asInt());
    // The base values of the target are replaced as a whole, not merged: "visible" goes although
    // the source had nothing by that name.
    EXPECT_TRUE(timelines->getBaseValue(to, "visible").isNull());
    EXPECT_TRUE(timelines->getBaseValue(from, "opacity").isNull());
    EXPECT_EQ(from, timelines->getObject(to, "displayFrame")) << "there was none to take its place";
    EXPECT_TRUE(timelines->getTracks(from).empty());
    EXPECT_TRUE(timelines->getTracks(to).contains(3));
}

TEST_F(TimelineReadingTest, DestroyedNodesAreForgotten) {
    const auto timelines = engine::adopt(new ORVAnimationManager());
    const auto staying = engine::adopt(new engine::Node());
    auto leaving = engine::adopt(new engine::Node());
    timelines->setRootNode(leaving.get());
    timelines->addNode(leaving.get(), {{0, {}}});
    timelines->addNode(staying.get(), {{0, {}}});
    ASSERT_EQ(2, timelines->getAnimatedNodes().size());

    // Drops the only reference the test holds. The checks below need the manager to record nodes
    // without keeping them alive.
    leaving = nullptr;

    EXPECT_FALSE(timelines->getRootNode());
    ASSERT_EQ(1, timelines->getAnimatedNodes().size());
    EXPECT_EQ(staying, timelines->getAnimatedNodes().front());
}

TEST_F(TimelineReadingTest, TheFirstSequenceOfANameOrIdCounts) {
    SceneBuilder scene;
    scene.root("CCNode");
    // Both sequences get id 5 as well as the same name, so the durations 1 and 2 tell which one
    // was found.
    scene.sequence("same", 1).message().set_sequenceid(5);
    scene.sequence("same", 2).message().set_sequenceid(5);
    read(scene);

    EXPECT_EQ(5, player().getSequenceId("same"));
    EXPECT_EQ(1, player().getSequence(5)->getDuration());
    EXPECT_EQ(1, player().getSequenceDuration("same"));
    // Failed lookups answer with -1 for an id, 0 for a duration and null for a sequence.
    EXPECT_EQ(-1, player().getSequenceId("other"));
    EXPECT_EQ(0, player().getSequenceDuration("other"));
    EXPECT_FALSE(player().getSequence(6));
}

}  // namespace
}  // namespace lumora
