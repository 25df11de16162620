/*
 * Checks the JSON and binary readers against one description that uses the whole format, and
 * SkeletonData::build() against damaged copies of it. parse() stops at the description, while
 * read() goes on to build the skeleton, so tests choose how far they go. Damaged, cut, oversized
 * and deeply nested input must end in a refusal with a reason and not in a crash.
 */
#include <cmath>
#include <functional>

#include "skeleton/BinaryReader.h"
#include "skeleton/tools/BinaryWriter.h"
#include "tests/skeleton/SkeletonFixture.h"

namespace skeleton {

namespace {

class ReaderTest : public ::testing::Test {
protected:
    // The readers are built from the loader, so it is declared before them.
    AtlasAttachmentLoader pictures_{testAtlas().get()};
    JsonReader json_{pictures_};
    BinaryReader binary_{pictures_};

    SkeletonDescription describe(const std::string& fields) {
        SkeletonDescription description;
        EXPECT_TRUE(json_.parse("{\"version\": 1, " + fields + "}", &description)) << json_.getError();
        return description;
    }
};

// Uses every field.
const std::string everything = R"(
    "bones": [{"name": "a", "position": [1, 2], "rotation": 3, "scale": [4, 5], "shear": [6, 7]},
              {"name": "b", "parent": "a"}],
    "slots": [{"name": "s", "bone": "b", "color": "#ff000080", "blend": "screen", "attachment": "m"},
              {"name": "t", "bone": "a"}],
    "skins": [{"name": "k", "attachments": [
        {"slot": "s", "name": "m", "picture": "square", "color": "#00ff00",
         "vertices": [[0, 0, 0, 0], [1, 0, 1, 0], [0, 1, 0, 1]], "triangles": [[0, 1, 2]],
         "weights": [[0, "a", 0.5], [0, "b", 0.5]]}]}],
    "animations": [{"name": "x", "duration": 9,
        "bones": [{"bone": "b", "rotation": [[0, 1, "stepped"], [1, 2]], "position": [[0, 1, 2]],
                   "scale": [[0, 1, 1, [0.1, 0.2, 0.3, 0.4]], [2, 3, 3]], "shear": [[0, 1, 2]]}],
        "slots": [{"slot": "s", "color": [[0, "#000000"]], "attachment": [[0, "m"], [1, null]]}],
        "drawOrder": [[0, ["t", "s"]]], "events": [[1, "bang"]]}])";

}  // namespace

TEST_F(ReaderTest, BothFormsSayTheSame) {
    const SkeletonDescription written = describe(everything);
    // The five are rotation, position, scale and shear of the bone and the colour of the slot.
    // Attachment changes are kept in a list of their own.
    ASSERT_EQ(written.animations[0].values.size(), 5u);

    SkeletonDescription read;
    // Comparing descriptions shows that writing and parsing lose nothing. The read() below shows
    // that the result can also be built into a skeleton.
    ASSERT_TRUE(binary_.parse(toBinary(written), &read)) << binary_.getError();
    EXPECT_EQ(read, written);
    EXPECT_TRUE(binary_.read(toBinary(written))) << binary_.getError();
}

TEST_F(ReaderTest, TellsAnotherVersionFromDamage) {
    std::string bytes = toBinary(describe(everything));
    EXPECT_FALSE(binary_.read("no skeleton at all"));
    EXPECT_TRUE(binary_.isVersionAccepted());
    // The byte at index 4 belongs to the version. A changed version is reported as not accepted,
    // whereas bytes that are no skeleton, or a JSON text that breaks off, fail with the version
    // still counted as accepted.
    bytes[4] = 9;
    EXPECT_FALSE(binary_.read(bytes));
    EXPECT_FALSE(binary_.isVersionAccepted());

    EXPECT_FALSE(json_.read(R"({"version": 1)"));
    EXPECT_TRUE(json_.isVersionAccepted());
    EXPECT_FALSE(json_.read(R"({"version": 2})"));
    EXPECT_FALSE(json_.isVersionAccepted());
}

TEST_F(ReaderTest, RefusesCutFilesAndSurvivesChangedOnes) {
    const std::string bytes = toBinary(describe(everything));
    // Each shorter beginning must fail, the empty one included. The full size is left out because
    // it is valid.
    for (size_t size = 0; size < bytes.size(); ++size)
        EXPECT_FALSE(binary_.read(bytes.substr(0, size))) << size;
    // Starts behind the version byte at index 4, which would end the reading early. The result is
    // ignored because a changed byte may still give a valid file, for instance within a number.
    // What counts is that reading returns.
    for (size_t i = 6; i < bytes.size(); ++i) {
        std::string changed = bytes;
        changed[i] = '\xFF';
        binary_.read(changed);
    }
}

TEST_F(ReaderTest, NamesWhatIsWrongInAText) {
    // The first case shows that a parent must be listed before its child: "b" exists, but too
    // late.
    const struct {
        const char* fields;
        const char* reason;
    } cases[] = {
        {R"("bones": [{"name": "a", "parent": "b"}, {"name": "b"}])", "no bone \"b\""},
        {R"("slots": [{"name": "s", "bone": "a"}])", "no bone \"a\""},
        {R"("bones": [{"name": "a"}], "slots": [{"name": "s", "bone": "a", "attachment": "x"}])",
         "slot \"s\" has no attachment \"x\""},
        {R"("bones": [{"name": "a"}], "slots": [{"name": "s", "bone": "a", "color": "red"}])",
         "\"red\" is no colour"},
        {R"("bones": {"name": "a"})", "\"bones\" is no list"},
    };
    for (const auto& [fields, reason] : cases) {
        EXPECT_FALSE(json_.read(std::string("{\"version\": 1, ") + fields + "}"));
        EXPECT_EQ(json_.getError(), reason);
    }
}

TEST_F(ReaderTest, SurvivesListsNestedWithoutEnd) {
    // A parser that calls itself for each level could run out of stack here. The expected error is
    // about the kind of value, so the nesting was got through and the version was refused for
    // being a list.
    constexpr size_t depth = 300000;
    EXPECT_FALSE(json_.read("{\"version\": " + std::string(depth, '[') + std::string(depth, ']') + "}"));
    EXPECT_EQ(json_.getError(), "array is no index");
}

TEST_F(ReaderTest, RefusesATextThatWouldFillTheMemory) {
    const std::string text = R"({"version": 1, "bones": [{"name": "a"}]})";
    EXPECT_TRUE(json_.read(text));
    // Adds 5 * 2^20 = 5242880 blanks. JSON allows blanks at the end, so the length is the sole
    // reason to refuse.
    EXPECT_FALSE(json_.read(text + std::string(5 << 20, ' ')));
    EXPECT_EQ(json_.getError(), "too long");
}

TEST_F(ReaderTest, RefusesContradictions) {
    // Each function breaks one rule of a valid description. It has two bones, two slots and three
    // vertices, so the indices 2, 2 and 3 are the first ones out of range. A bone's parent must
    // come before it, which also rules out a bone being its own parent.
    const std::function<void(SkeletonDescription&)> damages[] = {
        [](auto& s) { s.bones[0].parent = 0; },
        [](auto& s) { s.bones[1].parent = 2; },
        [](auto& s) { s.bones[0].setup.rotation = NAN; },
        [](auto& s) {
            // With a scale of 0 the bone's transform cannot be inverted, and binding a mesh to the
            // bone needs that inverse.
            s.bones[0].setup.scale = {0, 1};
        },  // A weighted mesh is bound to this bone.
        [](auto& s) { s.slots[0].bone = 2; },
        [](auto& s) { s.slots[1].attachment = 0; },
        [](auto& s) { s.attachmentNames[0].slot = 2; },
        [](auto& s) { s.skins[0].attachments[0].name = 1; },
        [](auto& s) { s.skins[0].attachments[0].triangles[0] = 3; },
        [](auto& s) { s.skins[0].attachments[0].triangles.pop_back(); },
        [](auto& s) { s.skins[0].attachments[0].weights[0].vertex = 3; },
        [](auto& s) { s.skins[0].attachments[0].weights[0].bone = 2; },
        [](auto& s) { s.skins[0].attachments[0].weights[0].weight = 0; },
        [](auto& s) { s.animations[0].duration = INFINITY; },
        [](auto& s) { s.animations[0].values[0].target = 2; },
        [](auto& s) { s.animations[0].values[0].keys.clear(); },
        [](auto& s) { s.animations[0].values[0].keys[0].time = 2; },
        [](auto& s) { s.animations[0].attachments[0].slot = 1; },
        [](auto& s) {
            // A draw order must name each slot once. Here slot 0 comes twice and slot 1 is
            // missing.
            s.animations[0].drawOrders[0].slots = {0, 0};
        },
        [](auto& s) { s.animations[0].events[0].time = -1; },
    };
    for (size_t i = 0; i < std::size(damages); ++i) {
        // Starts from an intact description each time, so the failure comes from this one damage.
        // The index in the message tells which.
        SkeletonDescription description = describe(everything);
        damages[i](description);
        std::string error;
        EXPECT_FALSE(SkeletonData::build(description, pictures_, 1, &error)) << i;
        EXPECT_FALSE(error.empty()) << i;
    }
}

}  // namespace skeleton
