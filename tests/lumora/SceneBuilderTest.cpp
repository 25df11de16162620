/*
 * Describes small scenes with SceneBuilder and checks the file that comes out. Most tests pass the
 * builder's bytes through parsed, which reads them back with the generated protobuf classes, and
 * then inspect the document. Nodes and tracks hold indexes into the document's string cache
 * instead of texts, so the tests look names up there. The remaining tests check the type numbers
 * of the value helpers and the refusal of a text that cannot be stored.
 */
#include "lumora/tools/SceneBuilder.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "lumora/proto/LumoraInfo.pb.h"

namespace lumora {
namespace {

using namespace values;
using PropertyType = ORVNodeProperty::PropertyType;

// Uses EXPECT_TRUE because the ASSERT macros return without a value and so do not compile in a
// function that returns one. After a failed parse the test is marked as failed but goes on with
// whatever was read.
LumoraInfo::OrvFile parsed(const SceneBuilder& scene) {
    LumoraInfo::OrvFile document;
    EXPECT_TRUE(document.ParseFromString(scene.bytes()));
    return document;
}

// Follows one scene with two children, an animation and a text from the description to the parsed
// file.
TEST(SceneBuilder, givesAFileThatReadsBackAsDescribed) {
    SceneBuilder scene;
    // The sequence comes first because animate and autoPlay below take its handle.
    const SceneSequence slide = scene.sequence("slide", 1);
    const SceneNode root = scene.root("CCNode").set("contentSize", size(640, 960));
    root.child("CCSprite")
        .member("candy")
        .set("position", position(100, 200))
        .set("displayFrame", spriteFrame("candy.png"))
        .animate(slide, "position", {{0, position(100, 200)}, {1, position(300, 200)}});
    root.child("CCLabelTTF").set("string", text("Play"));
    scene.autoPlay(slide);

    const LumoraInfo::OrvFile document = parsed(scene);
    const auto& strings = document.stringcache();
    // Stops the test on a wrong count, since both children are accessed by index below.
    ASSERT_EQ(2, document.root().children_size());
    const LumoraInfo::Node& sprite = document.root().children(0);
    EXPECT_EQ("CCSprite", strings[sprite.classname()]);
    EXPECT_EQ("candy", strings[sprite.membervarassignmentname()]);
    // Properties keep the order of the set calls, so index 1 is displayFrame and index 0 is
    // position.
    EXPECT_EQ("candy.png", strings[sprite.properties(1).value().spriteframe().framename()]);
    EXPECT_EQ("", strings[sprite.properties(1).value().spriteframe().spritesheet()]);
    // The outer index picks the group of tracks that belongs to one sequence, the inner one the
    // animated property within it.
    const LumoraInfo::SequenceProperty& track = sprite.animatedproperties(0).properties(0);
    EXPECT_EQ("position", strings[track.name()]);
    EXPECT_EQ(300, track.keyframes(1).value().vec2().x());
    // The keyframes above name no easing, so this checks the default.
    EXPECT_EQ(static_cast<int>(EasingType::Linear), track.keyframes(0).easing().type());
    // A text value is stored as a string index in the integer field, not as a string of its own.
    EXPECT_EQ("Play", strings[document.root().children(1).properties(0).value().intvalue()]);
    // Compares with the id of the stored sequence, so the test does not depend on how ids are
    // handed out.
    EXPECT_EQ(document.sequences(0).sequenceid(), document.autoplaysequenceid());
}

// "CCNode" is used three times, as the class of both nodes and as a title, and "title" names two
// properties. Each still gets one entry, in the order of first use: 1 for "CCNode" and 2 for
// "title".
TEST(SceneBuilder, storesEachTextOnceAfterTheEmptyOne) {
    SceneBuilder scene;
    scene.root("CCNode").set("title", text("CCNode")).child("CCNode").set("title", text(""));

    const LumoraInfo::OrvFile document = parsed(scene);
    EXPECT_EQ((std::vector<std::string>{"", "CCNode", "title"}),
              std::vector<std::string>(document.stringcache().begin(), document.stringcache().end()));
    // An index that was never set reads as 0, so place 0 must not go to a text that a scene uses
    // as a name.
    EXPECT_EQ(0, document.root().quorvelname());
}

// Sequence ids start at 0, so 0 cannot mean "none" and -1 has to be written instead. The last
// check shows the difference: the second sequence is chained to the first, whose id is 0.
TEST(SceneBuilder, playsAndChainsNothingUnlessTold) {
    SceneBuilder scene;
    const SceneSequence first = scene.sequence("first", 1);
    scene.sequence("second", 1).then(first);

    const LumoraInfo::OrvFile document = parsed(scene);
    EXPECT_EQ(-1, document.autoplaysequenceid());
    EXPECT_EQ(-1, document.sequences(0).chainedsequenceid());
    EXPECT_EQ(0, document.sequences(1).chainedsequenceid());
}

// The calls alternate between the sequences: in, out, in. The third must join the group that the
// first one opened rather than start another.
TEST(SceneBuilder, keepsTheTracksOfANodeTogetherBySequence) {
    SceneBuilder scene;
    const SceneSequence in = scene.sequence("in", 1);
    const SceneSequence out = scene.sequence("out", 1);
    scene.root("CCNode")
        .animate(in, "opacity", {{0, byte(0)}, {1, byte(255)}})
        .animate(out, "opacity", {{0, byte(255)}, {1, byte(0)}})
        .animate(in, "rotation", {{0, degrees(0)}, {1, degrees(90)}});

    const LumoraInfo::OrvFile document = parsed(scene);
    // Two groups for three calls; both are accessed by index below, so a wrong count ends the test
    // here.
    ASSERT_EQ(2, document.root().animatedproperties_size());
    // The group of "in" holds opacity and rotation, that of "out" just opacity.
    EXPECT_EQ(2, document.root().animatedproperties(0).properties_size());
    EXPECT_EQ(1, document.root().animatedproperties(1).properties_size());
}

// Files store the type of a property as a number, so the number that each helper gives must stay
// as it is.
TEST(SceneBuilder, givesEachValueTheNumberOfItsType) {
    // The position in this list is the expected number: integer stands seventh and must have type
    // 6. Entries must not be reordered, and a new type belongs at the end. The calls of nothing
    // hold the places of types without a helper of their own, so that later entries keep their
    // positions.
    const SceneValue inOrder[] = {position(0, 0),
                                  size(0, 0),
                                  point(0, 0),
                                  pointLock(0, 0),
                                  scaleLock(0, 0),
                                  degrees(0),
                                  integer(0),
                                  floatValue(0),
                                  floatVar(0, 0),
                                  check(true),
                                  spriteFrame(""),
                                  texture(""),
                                  byte(0),
                                  color3(0, 0, 0),
                                  color4FVar({}),
                                  flip(true, true),
                                  blendFunc(0, 0),
                                  fntFile(""),
                                  text(""),
                                  fontTTF(""),
                                  integerLabeled(0),
                                  block(""),
                                  animatedInteger(0),
                                  orvFile(""),
                                  string(""),
                                  blockControl("", TargetType::Owner, 0),
                                  floatScale(0),
                                  floatXY(0, 0),
                                  skelFrame(""),
                                  spineSkel(""),
                                  spineAtlas(""),
                                  frameSet({}),
                                  percent(0),
                                  color4(0, 0, 0, 0),
                                  callbacks(""),
                                  localization(""),
                                  tableviewOrvFile(""),
                                  pbVertsFile(""),
                                  separatorCheck(true),
                                  minMaxGradientData({}),
                                  minMaxCurveData({}),
                                  emissionData({}),
                                  floatXYZ(0, 0, 0),
                                  materialFile(""),
                                  materialBall(""),
                                  bakeDataFile(""),
                                  bakeAnimation(""),
                                  polygonFile(""),
                                  wise("", ""),
                                  timelineInteger(0),
                                  spineSkin(""),
                                  polygonVerts({}),
                                  localizationV2("", ""),
                                  spriteFrameI18n({}),
                                  fontI18n({}),
                                  nothing(PropertyType::Ignored55),
                                  nothing(PropertyType::Ignored56),
                                  fontOptConfig({}),
                                  toggleGroup(0),
                                  nothing(PropertyType::Ignored59),
                                  labelConfig({}),
                                  videoConfig("")};
    int type = 0;
    for (const SceneValue& value : inOrder)
        EXPECT_EQ(type++, static_cast<int>(value.type));
    // An entry dropped from the end would shift no other and pass the loop, so the count is
    // checked as well.
    EXPECT_EQ(62, type);
}

// In UTF-8 the byte E9 opens a sequence of three bytes, but here the text ends after it, which
// makes it invalid.
TEST(SceneBuilder, refusesTextsThatNoReaderTakes) {
    SceneBuilder scene;
    scene.root("CCNode").set("title", text("caf\xE9"));

    // The error is due when the file is written. Were set to throw already, the exception would
    // escape this check and fail the test.
    EXPECT_THROW(scene.bytes(), std::invalid_argument);
}

}  // namespace
}  // namespace lumora
