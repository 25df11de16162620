/*
 * Compares what the protobuf schema writes with bytes built from the wire format itself. The
 * helpers varint, number, real and block produce encoded fields, and nested calls of block produce
 * nested messages. The tests then go through the schema part by part: single values by way of
 * bytesOf, nodes, timelines, animated properties and the document as a whole. Expected fields are
 * joined in ascending order of their numbers, as the output has them. Strings mostly appear as
 * cache indexes, so the order in which a scene introduces its texts decides the expected numbers.
 */
#include <gtest/gtest.h>

#include <cstring>

#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/tools/SceneBuilder.h"

// The field numbers must match those in existing files, so the schema's output is compared with bytes that
// are assembled by hand.

namespace lumora {
namespace {

using namespace values;

// Encodes seven bits per byte, lowest group first, with the top bit set on each byte except the
// last. For example, 770 gives 82 06: its low seven bits are 2, and 770 >> 7 is 6. Zero skips the
// loop and gives one zero byte.
std::string varint(uint64_t value) {
    std::string bytes;
    for (; value >= 0x80; value >>= 7)
        bytes += static_cast<char>(value | 0x80);
    return bytes + static_cast<char>(value);
}

// A field starts with its number shifted left by three, plus a wire type, which is 0 for varints.
// Field 1 gives the byte 08, and field 36 gives 288, which takes two bytes. A negative value turns
// into a large unsigned one, so -1 takes ten bytes.
std::string number(int field, int64_t value) {
    return varint(field << 3) + varint(value);
}

// Wire type 5 announces four raw bytes. The format wants them in little-endian order, so the
// copied memory matches on a machine that keeps floats that way.
std::string real(int field, float value) {
    char bytes[sizeof value];
    std::memcpy(bytes, &value, sizeof value);
    // The explicit length matters, because a float such as 1 contains zero bytes.
    return varint(field << 3 | 5) + std::string(bytes, sizeof value);
}

// Wire type 2 covers strings and nested messages alike: the tag, the length in bytes, then the
// content. block(1, "en") gives 0A 02 and the two letters. The name hides values::block, so the
// case for that helper below has to spell out the namespace.
std::string block(int field, const std::string& content) {
    return varint(field << 3 | 2) + varint(content.size()) + content;
}

// Returns the serialized value. Its new strings get the indexes 3, 4 and so on, in the order it stores them.
std::string bytesOf(const SceneValue& value) {
    // A fresh scene for each value keeps the indexes predictable: "CCNode" takes 1 and "property"
    // takes 2, so the value's own texts start at 3.
    SceneBuilder scene;
    const SceneNode node = scene.root("CCNode").set("property", value);
    return node.message().properties(0).value().SerializeAsString();
}

// Written out as literal bytes, this test does not rely on the helpers above, so a mistake shared
// by them and the other expectations would still show here.
TEST(SceneSchema, writesASmallSceneAsExpectedToTheByte) {
    SceneBuilder scene;
    scene.root("Node").set("tag", integer(7));

    // The lengths count the bytes that follow: the property has 8, and the root has 12, made up of
    // 2 for the class, 2 for the property's tag and length, and those 8.
    const char expected[] =
        "\x12\x00\x12\x04Node\x12\x03tag"               // stringCache
        "\x20\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01"  // autoPlaySequenceId: -1
        "\x2A\x0C"                                      // root
        "\x08\x01"                                      //   className: 1
        "\x2A\x08"                                      //   properties
        "\x08\x02\x10\x06"                              //     name: 2, type: 6
        "\x1A\x02\x08\x07";                             //     value: intValue 7
    // The size is passed because the bytes contain a zero, at which a plain C string would end.
    // The subtraction drops the terminator that the literal adds.
    EXPECT_EQ(std::string(expected, sizeof expected - 1), scene.bytes());
}

// Nearly each field within a case gets a different number, so two swapped fields change the bytes.
TEST(SceneSchema, storesEachKindOfValueUnderItsNumbers) {
    // The two ends are expected as 2 and 4 in the curve's fields 2 and 3. A curve left empty in a
    // case still stores 8 for both.
    const Curve curve = {{{1, 2, 3, 4}}, CurveEnd::Loop, CurveEnd::PingPong};
    const std::string curveKey = block(1, real(1, 1) + real(2, 2) + real(3, 3) + real(4, 4));
    // One colour key and one alpha key, which are stored as separate lists in fields 1 and 2.
    const Gradient gradient = {{{9, {1, 2, 3}}}, {{8, 7}}};
    const std::string gradientKeys =
        block(1, number(1, 9) + block(2, number(1, 1) + number(2, 2) + number(3, 3))) +
        block(2, number(1, 8) + number(2, 7));
    // The gradient case passes otherColour before colour but expects them in fields 4 and 3, so
    // the order of the arguments is not the order in the file.
    const std::string colour = number(1, 1) + number(2, 2) + number(3, 3) + number(4, 4);
    const std::string otherColour = number(1, 5) + number(2, 6) + number(3, 7) + number(4, 8);

    // Texts go two ways. Some are stored as indexes, as in spriteFrame, where "frame" becomes 3
    // and "sheet" becomes 4; others, as in localization or wise, are written in place. Flags that
    // are false leave no field behind: flip(true, false) stores field 1 alone. An empty gradient,
    // by contrast, is still written, as a block of length zero.
    const struct {
        SceneValue value;
        // Holds the value message alone; the property's name and type lie outside it.
        std::string stored;
    } cases[] = {
        {integer(-1), number(1, -1)},
        {degrees(1.5f), real(2, 1.5f)},
        {check(true), number(3, 1)},
        {position(1, 2, PositionReferenceCorner::BottomRight, PositionUnit::ScaledPoints,
                  PositionUnit::Percent),
         block(5, real(1, 1) + real(2, 2) + number(3, 3) + number(4, 1) + number(5, 2))},
        {size(1, 2, SizeUnit::ParentMinusPoints, SizeUnit::ParentMinusScaledPoints),
         block(6, real(1, 1) + real(2, 2) + number(3, 3) + number(4, 4))},
        {spriteFrame("frame", "sheet"), block(7, number(1, 3) + number(2, 4))},
        {color3(1, 2, 3), block(8, number(1, 1) + number(2, 2) + number(3, 3))},
        {color4FVar({1, 2, 3, 4}, {5, 6, 7, 8}),
         block(9, real(1, 1) + real(2, 2) + real(3, 3) + real(4, 4) + real(5, 5) + real(6, 6) + real(7, 7) +
                      real(8, 8))},
        {flip(true, false), block(10, number(1, 1))},
        {flip(false, true), block(10, number(2, 1))},
        {blendFunc(770, 771), block(11, number(1, 770) + number(2, 771))},
        {values::block("pressed", TargetType::Owner), block(12, number(1, 3) + number(2, 2))},
        {blockControl("pressed", TargetType::DocumentRoot, 32),
         block(13, number(1, 3) + number(2, 1) + number(3, 32))},
        {point(1, 2), block(14, real(1, 1) + real(2, 2))},
        {skelFrame("run", 0.5f, true), block(15, number(1, 3) + real(2, 0.5f) + number(3, 1))},
        {floatXYZ(1, 2, 3), block(16, real(1, 1) + real(2, 2) + real(3, 3))},
        {color4(1, 2, 3, 4), block(17, colour)},
        {minMaxGradientData({MinMaxGradient::BetweenGradients, {5, 6, 7, 8}, {1, 2, 3, 4}, gradient, {}}),
         block(18, block(1, gradientKeys) + block(2, "") + block(3, colour) + block(4, otherColour) +
                       number(5, 3))},
        {minMaxCurveData({MinMaxCurve::BetweenCurves, 5, curve, {}}),
         block(19, real(1, 5) + block(2, curveKey + number(2, 2) + number(3, 4)) +
                       block(3, number(2, 8) + number(3, 8)) + number(4, 2))},
        {emissionData({{1, 2}}), block(20, block(1, real(1, 1) + number(2, 2)))},
        {frameSet({{"frame", "sheet"}}), block(21, block(1, number(1, 3) + number(2, 4)))},
        {percent(50), block(22, number(1, 50))},
        {callbacks("changed", TargetType::Owner), block(23, number(1, 3) + number(2, 2))},
        {localization("key", "file"),
         block(24, number(1, 1) + number(2, 1) + block(3, "file") + block(4, "key"))},
        {materialBall("file", {{"glow", 2}}),
         block(25, block(1, "file") + block(2, block(1, "glow") + real(2, 2)))},
        {bakeAnimation("run", 1, true), block(26, block(1, "run") + real(2, 1) + number(3, 1))},
        {wise("bank", "event", true, {{"pitch", 2}}),
         block(27, block(1, "bank") + block(2, "event") + number(3, 1) +
                       block(4, block(1, "pitch") + real(2, 2)))},
        {spineSkin("red"), block(28, "red")},
        {polygonVerts({{1, 2}}), block(29, block(1, real(1, 1) + real(2, 2)))},
        {localizationV2("key", "file"), block(30, number(1, 1) + block(2, "file") + block(3, "key"))},
        {spriteFrameI18n({{"en", {"frame", "sheet"}}}),
         block(31, block(1, block(1, "en") + block(2, number(1, 3) + number(2, 4))))},
        {fontI18n({{"en", "font"}}), block(32, number(1, 1) + block(2, block(1, "en") + number(2, 3)))},
        {fontOptConfig({"font", 12, {1, 2, 3, 4}, 9, {5, 6, 7, 8}}),
         block(35, block(1, "font") + real(2, 12) + block(3, colour) + number(4, 9) + block(5, otherColour))},
        {toggleGroup(2), number(36, 2)},
        {labelConfig({{"font", {1, 2, 3, 4}, {5, 6}, {}}}),
         block(37, block(1, number(1, 3) + block(2, number(1, 1) + number(2, 2) + number(3, 3)) +
                                block(3, real(1, 5) + real(2, 6)) + block(4, number(1, 1)) + number(5, 4)))},
        {videoConfig("film", true, false), block(38, number(1, 3) + number(2, 1))},
        {videoConfig("film", false, true), block(38, number(1, 3) + number(3, 1))},
    };
    // The type number in the message tells which row failed, as a failure does not end the loop.
    for (const auto& [value, stored] : cases)
        EXPECT_EQ(stored, bytesOf(value)) << "type " << static_cast<int>(value.type);
}

// Fields 4, 33 and 34 have no row in the table above, so they are checked in the other direction,
// by parsing bytes made by hand.
TEST(SceneSchema, takesTheValuesThatNothingReads) {
    const std::string colour = number(1, 1) + number(2, 2) + number(3, 3) + number(4, 4);
    LumoraInfo::Value value;

    // FF never occurs in UTF-8, so accepting it shows that field 4 is declared as bytes and not as
    // a string.
    ASSERT_TRUE(value.ParseFromString(block(4, "\xFF")));
    EXPECT_EQ("\xFF", value.bytesvalue());
    // Parsing clears the message first, so one object can serve all three checks.
    ASSERT_TRUE(value.ParseFromString(block(33, block(1, "en"))));
    EXPECT_EQ("en", value.targetlanguages().lans(0));
    ASSERT_TRUE(value.ParseFromString(block(34, number(1, 5) + block(2, colour))));
    EXPECT_EQ(5, value.fontstroke().strokesize());
    EXPECT_EQ(4, value.fontstroke().color().a());
}

TEST(SceneSchema, storesNodesUnderTheirNumbers) {
    SceneBuilder scene;
    // Indexes follow the calls: "Own" 1, "CCNode" 2, "member" 3, "script" 4, "key" 5, "a" 6, "b" 7
    // and "Child" 8. Changing the order of the calls changes the expected bytes.
    const SceneNode node = scene
                               .root("Own")  // The strings have the indexes 1, 2 and so on.
                               .baseClass("CCNode")
                               .member("member", TargetType::Owner)
                               .script("script", "key")
                               .set("a", check(true))
                               .setExtra("b", check(true));
    node.child("Child");

    // The common part of both properties: type 9, which is a check, and the value true in field 3.
    // They differ in the field that holds them, 5 or 6 for an extra one, and in their name.
    const std::string flag = number(2, 9) + block(3, number(3, 1));
    // Field order is not call order: the key, with index 5, stands in field 8 before the script,
    // with index 4, in field 9. The 2 appears twice, once as the index of "CCNode" and once as the
    // number of Owner.
    EXPECT_EQ(number(1, 1) + number(2, 2) + number(3, 3) + block(5, number(1, 6) + flag) +
                  block(6, number(1, 7) + flag) + number(8, 5) + number(9, 4) + number(10, 2) +
                  block(101, number(1, 8)),
              node.message().SerializeAsString());
}

TEST(SceneSchema, storesTimelinesUnderTheirNumbers) {
    SceneBuilder scene;
    // Uses up id 0 and string index 1, so the sequence under test has id 1 and name 2, which
    // cannot be mistaken for defaults.
    scene.sequence("first", 1);
    // Each kind of event has its own list, in fields 5 to 9. "done", "pop.mp3" and "pattern"
    // become the indexes 3, 4 and 5, while the bank and event names are written in place and take
    // none. The 150 given to wise is expected as 50.
    const SceneSequence sequence = scene.sequence("second", 2)
                                       .callback(1, "done", CallbackTarget::Event)
                                       .sound(2, "pop.mp3")
                                       .wise(3, "bank", "event", 150, true, {{"pitch", 2}})
                                       .shake(4, 10, 20)
                                       .shake2(5, "pattern");
    // The sound call above sets a time and a file, so the three arguments are filled in directly.
    // The reference leads into the sequence's own message, which is why they show up in the
    // result.
    LumoraInfo::SoundKeyframe& sound = *sequence.message().mutable_soundkeyframes(0);
    sound.set_soundarg1(7);
    sound.set_soundarg2(8);
    sound.set_soundarg3(9);

    EXPECT_EQ(real(1, 2) + number(2, 2) + number(3, 1) + number(4, -1) +
                  block(5, real(1, 1) + number(2, 3) + number(3, 3)) +
                  block(6, real(1, 2) + number(2, 4) + real(3, 7) + real(4, 8) + real(5, 9)) +
                  block(7, real(1, 3) + block(2, "bank") + block(3, "event") + number(4, 1) +
                               block(5, block(1, "pitch") + real(2, 2)) + number(6, 50)) +
                  block(8, real(1, 4) + number(2, 10) + number(3, 20)) + block(9, real(1, 5) + number(2, 5)),
              sequence.message().SerializeAsString());
}

TEST(SceneSchema, storesAnimatedPropertiesUnderTheirNumbers) {
    SceneBuilder scene;
    scene.sequence("first", 1);
    const SceneSequence second = scene.sequence("second", 1);
    // The first keyframe has a named easing with one parameter and an extra point; the second
    // gives four numbers instead of a name, which selects the Bézier easing.
    const SceneNode node =
        scene.root("CCNode").animate(second, "position",
                                     {{1, position(3, 4), {EasingType::ElasticOut, 0.5f}, {{5, 6}}},
                                      {2, position(7, 8), {0.1f, 0.2f, 0.3f, 0.4f}}});

    // Both easings keep their parameters in field 2, but in different places within it: a single
    // one in field 1, the four Bézier numbers in field 2. The type numbers are 6 and 35.
    const std::string elastic = number(1, 6) + block(2, block(1, real(1, 0.5f)));
    const std::string bezier =
        number(1, 35) + block(2, block(2, real(1, 0.1f) + real(2, 0.2f) + real(3, 0.3f) + real(4, 0.4f)));
    // An animated position goes into field 14 with just x and y, unlike a fixed one, which uses
    // field 5 and can carry a corner and units. The extra point is left out where none was given.
    const std::string keyframes =
        block(3, real(1, 1) + block(2, elastic) + block(3, block(14, real(1, 3) + real(2, 4))) +
                     block(4, real(1, 5) + real(2, 6))) +
        block(3, real(1, 2) + block(2, bezier) + block(3, block(14, real(1, 7) + real(2, 8))));
    ASSERT_EQ(1, node.message().animatedproperties_size());
    // The leading 1 is the id of the second sequence, and 4 is the index of "position", after both
    // sequence names and "CCNode".
    EXPECT_EQ(number(1, 1) + block(2, number(2, 4) + keyframes),
              node.message().animatedproperties(0).SerializeAsString());
}

TEST(SceneSchema, storesTheDocumentUnderItsNumbers) {
    SceneBuilder scene;
    // The comma operator creates both sequences and passes on the second, so the expected id is 1
    // and not 0.
    scene.autoPlay((scene.sequence("first", 1), scene.sequence("second", 1)))
        .scriptTree("tree", "btn", "play")
        .scriptFunction("function", {"flag"}, {"text"})
        .batchFrames("sheet", {"frame"})
        .batchPicture("picture")
        .optionalLanguages({"ar"});
    // The header and the global messages are set on the message itself. The map gets a single
    // entry, because protobuf does not promise an order for several.
    LumoraInfo::OrvFile& document = scene.message();
    document.set_header(3);
    (*document.mutable_quorvel()->mutable_globalmsg())["a"] = "b";
    // The sequence calls filled these two lists, which other tests cover. Clearing them leaves the
    // remaining fields to compare, while the autoplay id stays.
    document.clear_stringcache();
    document.clear_sequences();

    // scriptTree takes "btn" before "play", but the entry is stored with "play" as the key and
    // "btn" as its value.
    const std::string scripts =
        number(1, 1) + block(2, block(1, "tree") + block(2, block(1, "play") + block(2, "btn"))) +
        block(3, block(1, "function") + block(2, block(1, "flag") + block(2, "text"))) +
        block(4, block(1, "a") + block(2, "b"));
    const std::string pictures =
        block(1, block(1, "sheet") + block(2, block(1, "frame"))) + block(2, block(1, "picture"));
    EXPECT_EQ(number(1, 3) + number(4, 1) + block(6, scripts) + block(7, pictures) + block(8, "ar"),
              scene.bytes());
}

// Tries the invalid text in a plain list, deep inside a node's value and as a map key, since each
// string field is checked on its own and one bad text must fail the whole parse.
TEST(SceneSchema, refusesTextsThatAreNotUtf8) {
    const std::string bad = "caf\xE9";
    // The path runs from the root through a property and its value to field 28, where a Spine skin
    // is stored.
    const std::string badValue = block(5, block(5, block(3, block(28, bad))));
    const std::string badMapKey = block(7, block(1, block(1, bad)));

    LumoraInfo::OrvFile document;
    // PrintToString escapes the raw bytes, so a failure message stays readable.
    for (const std::string& bytes : {block(2, bad), block(8, bad), badValue, badMapKey})
        EXPECT_FALSE(document.ParseFromString(bytes)) << testing::PrintToString(bytes);
}

}  // namespace
}  // namespace lumora
