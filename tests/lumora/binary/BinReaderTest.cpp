/*
 * Checks how binary scenes are parsed, which files are refused and how the remaining ones become
 * nodes. Scenes are put together with a `SceneBuilder`; `parse` turns their bytes into a message
 * without creating nodes, while `readBinary` goes through a file and yields the root node, or null
 * if the file is refused. Many results depend on state that outlives a single read: the switches
 * in `EngineConfig`, the safe area, the sprite frame cache and the reader's cache of file bytes.
 * Tests therefore set this state right before the reads that need it, and the order of their steps
 * matters.
 */
#include "lumora/binary/BinReader.h"

#include "content/SheetPacker.h"
#include "engine/app/Platform.h"
#include "engine/particle/ParticleSystemQuad.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"
#include "engine_ext/ui/EXControlButton.h"
#include "lumora/binary/BinFile.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "tests/lumora/binary/BinSceneTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using engine::ParticleEmitter;
using engine::Sprite;
using engine::Vec2;
using testing::HasSubstr;

// Returns null if the bytes are refused. Each call starts with a fresh allowance of 1,048,576 in
// `room`, so one parse cannot use up what the next one needs.
std::unique_ptr<LumoraInfo::OrvFile> parse(const std::string& bytes) {
    size_t room = 1 << 20;
    return parseBinaryScene({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, &room);
}

/// Returns a scene with a value of every type that binary scenes can hold.
SceneBuilder makeRichScene() {
    SceneBuilder builder;
    // `open` is defined first because `idle` needs its handle to name it as the sequence that
    // follows.
    const SceneSequence open = builder.sequence("open", 1.5f);
    open.callback(0.5f, "onOpen").sound(1, "tap.mp3");
    builder.sequence("idle", 2).then(open);
    builder.autoPlay(open);
    const SceneNode root = builder.root("CCLayer");
    root.set("position", position(50, 25, PositionReferenceCorner::TopRight))
        .set("contentSize", size(100, 50, SizeUnit::Percent, SizeUnit::Points))
        .set("anchorPoint", point(0.5f, 1))
        .set("locked", pointLock(3, 4))
        .set("scale", scaleLock(2, 3))
        .set("rotation", degrees(30))
        .set("tag", integer(-7))
        .set("price", floatValue(0.5f))
        .set("life", floatVar(1, 2))
        .set("visible", check(true))
        .set("displayFrame", spriteFrame("coin.png", "coins.plist"))
        .set("texture", texture("spark.png"))
        .set("opacity", byte(200))
        .set("color", color3(1, 2, 3))
        .set("startColor", color4FVar({0.1f, 0.2f, 0.3f, 0.4f}, {0.5f, 0.6f, 0.7f, 0.8f}));
    // The tracks cover an easing without a number, one with a single number and one made of four
    // numbers. `displayFrame` has a lone keyframe, which does not lie at the start.
    root.child("EXControlButton")
        .member("btnClose", TargetType::DocumentRoot)
        .set("flip", flip(true, false))
        .set("blendFunc", blendFunc(770, 771))
        .set("fntFile", fntFile("big.fnt"))
        .set("string", text("Grüße, 你好"))
        .set("fontName", fontTTF("Sans"))
        .set("type", integerLabeled(1))
        .set("block", block("onClose", TargetType::DocumentRoot))
        .set("count", animatedInteger(9))
        .set("orvFile", orvFile("icon.ccbi"))
        .set("name", string("close"))
        .set("ccControl", blockControl("onClose", TargetType::Owner, 32))
        .set("fontSize", floatScale(12))
        .set("skew", floatXY(5, 6))
        .animate(open, "position", {{0, position(1, 2), EasingType::Instant}, {1, position(3, 4)}})
        .animate(open, "scale",
                 {{0, scaleLock(1, 2), {EasingType::RateIn, 3}}, {1, scaleLock(2, 1), {0.1f, 0.2f, 0.3f, 1}}})
        .animate(open, "displayFrame", {{0.5f, spriteFrame("coin.png")}})
        .animate(open, "opacity", {{0, byte(0)}, {1, byte(255)}});

    // Keyframes of this type take room in a file but have no value, so the builder does not offer them.
    LumoraInfo::SequenceProperty& track =
        *root.message().mutable_children(0)->mutable_animatedproperties(0)->add_properties();
    // Entry 0 of the animated properties exists only because the `animate` calls above have
    // created it for `open`, so this track has to be added after them.
    track.set_type(static_cast<int>(ORVNodeProperty::PropertyType::Color4FVar));
    LumoraInfo::Keyframe& keyframe = *track.add_keyframes();
    // Nothing is set in the easing, but the call marks it as present. The round trip compares
    // serialized messages, in which an absent easing and an empty one differ.
    keyframe.mutable_easing();
    keyframe.mutable_value()->mutable_color4fvar()->set_avar(0.5f);
    return builder;
}

class BinReaderTest : public BinSceneTest {
protected:
    // These settings are global and would leak into later tests. The destructor also runs when an
    // ASSERT has ended a test early.
    ~BinReaderTest() override {
        EngineConfig::setIgnoreCCBPath(false);
        EngineConfig::setOpacityCCBEnable(false);
        EngineConfig::setDefaultEmptyPic("");
        engine::Platform::setSafeAreaInsets({});
    }

    // The images are one pixel high and differ in width, so a sprite's content width tells which
    // image it shows.
    void paint(const std::string& name, int width) {
        folder.paint(name, width, 1, [](int, int) { return engine::red; });
    }
};

TEST_F(BinReaderTest, AFileHoldsTheSameAsAnyOtherScene) {
    const SceneBuilder builder = makeRichScene();
    // `parse` is used instead of `readBinary` because the scene holds made-up properties and
    // values that only have to survive in the message.
    const auto document = parse(builder.ccbiBytes());
    ASSERT_TRUE(document);
    // Comparing the serialized form covers every field at once, with its presence and the order of
    // repeated entries.
    EXPECT_EQ(builder.message().SerializeAsString(), document->SerializeAsString());
}

TEST_F(BinReaderTest, ADamagedFileIsRefused) {
    const std::string bytes = makeRichScene().ccbiBytes();
    // Every proper prefix has to fail, from the empty one up to the file without its last byte, so
    // no read may run past the end or accept a partial scene.
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_FALSE(parse(bytes.substr(0, length))) << length;
    // A single byte left over after the scene is also an error: the parser has to use up the input
    // exactly.
    EXPECT_FALSE(parse(bytes + '\0'));

    folder.write("cut.ccbi", bytes.substr(0, bytes.size() / 2));
    // Through the reader, the damage shows as a null node and a log entry that names the file.
    EXPECT_FALSE(readBinary("cut.ccbi"));
    EXPECT_THAT(log.take(), HasSubstr("cut.ccbi"));
}

TEST_F(BinReaderTest, IndexesAndNumbersAreChecked) {
    SceneBuilder beyondTable;
    // The message holds an index in place of the class name, and this small scene has no entry 2
    // for it to point to.
    beyondTable.root("CCNode").message().set_classname(2);
    EXPECT_FALSE(parse(beyondTable.ccbiBytes()));

    SceneBuilder notANumber;
    // A NaN would spread into each position and size computed from it, so it is refused while
    // parsing.
    notANumber.root("CCNode").set("rotation", degrees(std::numeric_limits<float>::quiet_NaN()));
    EXPECT_FALSE(parse(notANumber.ccbiBytes()));

    SceneBuilder notUtf8;
    // The byte 0xff occurs nowhere in valid UTF-8.
    notUtf8.root("CCNode").set("text", string("\xff"));
    EXPECT_FALSE(parse(notUtf8.ccbiBytes()));
}

TEST_F(BinReaderTest, AScreenIsLaidOutInTheSafeArea) {
    // Insets that are not named stay 0. The full screen is 640 by 1136, so 600 by 1000 remain; the
    // root takes 100% of that width and 50% of that height, which is 600 by 500.
    engine::Platform::setSafeAreaInsets({.left = 40, .bottom = 136});
    SceneBuilder builder;
    builder.root("CCLayer").set("contentSize", size(100, 50, SizeUnit::Percent, SizeUnit::Percent));
    save("OrvInterstitialAd.ccbi", builder);
    save("Other.ccbi", builder);

    const Node* const screen = readBinary("OrvInterstitialAd.ccbi");
    ASSERT_TRUE(screen);
    EXPECT_EQ(engine::Size(600, 500), screen->getContentSize());
    // Both files hold the same scene and get the same size, but only this file name also moves the
    // root to the corner of the safe area.
    EXPECT_EQ(Vec2(40, 136), screen->getPosition());

    // The extension may be left out. The name that the player reports below has it nevertheless.
    const Node* const other = readBinary("Other");
    ASSERT_TRUE(other);
    EXPECT_EQ(engine::Size(600, 500), other->getContentSize());
    EXPECT_EQ(Vec2(), other->getPosition());
    EXPECT_EQ("Other.ccbi", player().getCCBFileName());
}

TEST_F(BinReaderTest, OnlyGoodFilesThatStayTheSameAreKept) {
    // Reads the file once, changes it behind the reader's back and returns what a second read
    // gives: "old" if the bytes were kept, "new" if the file was opened again.
    const auto readAfterChange = [&](const std::string& name) {
        const std::string path = folder.write(name, "old");
        BinReader::getBytesFromCCBFileByName(path);
        folder.write(name, "new");
        const auto bytes = BinReader::getBytesFromCCBFileByName(path);
        return std::string(bytes->begin(), bytes->end());
    };
    EXPECT_EQ("old", readAfterChange("icon.ccbi"));
    // Files with these three names are read anew each time, whatever folder they are in.
    EXPECT_EQ("new", readAfterChange("ad/OrvInterstitialAd.ccbi"));
    EXPECT_EQ("new", readAfterChange("ad/TorvexTableViewLayer.ccbi"));
    EXPECT_EQ("new", readAfterChange("ad/TorvexTableViewCell.ccbi"));

    const std::string late = folder.path("late.ccbi");
    // A missing file yields an empty buffer, not null. That result is not kept, so the file is
    // found as soon as it exists.
    EXPECT_TRUE(BinReader::getBytesFromCCBFileByName(late)->empty());
    folder.write("late.ccbi", "here");
    EXPECT_EQ(4, BinReader::getBytesFromCCBFileByName(late)->size());

    BinReader::releaseAllORVFileCache();
    // The file has held "new" since the first check, but the cache hid it until it was released.
    EXPECT_EQ('n', BinReader::getBytesFromCCBFileByName(folder.path("icon.ccbi"))->front());
}

TEST_F(BinReaderTest, AMissingFrameEndsTheReadUnlessItIsAKeyframe) {
    paint("coin.png", 3);
    paint("empty.png", 5);
    // The same scene serves all cases: one frame is the sprite's own and the other is the keyframe
    // at time 0 of a sequence that plays by itself.
    const auto makeSprite = [](const std::string& frame, const std::string& keyframe) {
        SceneBuilder builder;
        const SceneSequence open = builder.sequence("open", 1);
        builder.autoPlay(open);
        builder.root("CCSprite")
            .set("displayFrame", spriteFrame(frame, "none.plist"))
            .animate(open, "displayFrame", {{0, spriteFrame(keyframe, "none.plist")}});
        return builder;
    };
    // With the sheet's path ignored, frames are looked up by their own name, so "none.plist" does
    // not have to exist.
    EngineConfig::setIgnoreCCBPath(true);
    // The existing keyframe does not make up for the sprite's own missing frame: no node is
    // returned.
    EXPECT_FALSE(readBinary(makeSprite("missing.png", "coin.png")));
    EXPECT_THAT(log.take(), HasSubstr("解析ccbi时发现spriteFrame不存在"));

    const Node* sprite = readBinary(makeSprite("coin.png", "coin.png"));
    ASSERT_TRUE(sprite);
    EXPECT_EQ(3, sprite->getContentSize().width);

    EngineConfig::setDefaultEmptyPic("empty.png");
    sprite = readBinary(makeSprite("coin.png", "missing.png"));
    ASSERT_TRUE(sprite);
    // The substitute for the missing keyframe has replaced the sprite's own frame of width 3. No
    // time has passed, so the keyframe at 0 is applied during the read.
    EXPECT_EQ(5, sprite->getContentSize().width);
}

TEST_F(BinReaderTest, FramesComeFromTheirSheetOrAnImage) {
    paint("single.png", 2);
    paint("sheet.png", 4);
    // The sheet image is 4 wide, its only frame `star.png` 3 and the separate image 2, so each
    // width stands for one source.
    folder.write("sheet.plist", R"(<plist version="1.0"><dict>
          <key>frames</key><dict><key>star.png</key><dict>
            <key>textureRect</key><string>{{0,0},{3,1}}</string>
            <key>spriteSourceSize</key><string>{3,1}</string></dict></dict>
          <key>metadata</key><dict><key>format</key><integer>3</integer>
            <key>textureFileName</key><string>sheet.png</string></dict></dict></plist>)");
    const auto widthOf = [&](const std::string& frame, const std::string& sheet) {
        SceneBuilder builder;
        builder.root("CCSprite").set("displayFrame", spriteFrame(frame, sheet));
        const Node* const sprite = readBinary(builder);
        // A refused scene counts as width 0, which none of the images has.
        return sprite ? sprite->getContentSize().width : 0;
    };
    EngineConfig::setIgnoreCCBPath(true);
    // This has to come before the reads that load the sheet, because a loaded sheet leaves its
    // frames in the shared cache, where the bare name would find them.
    EXPECT_EQ(0, widthOf("star.png", "sheet.plist")) << "no sheet is loaded";
    EXPECT_EQ(2, widthOf("single.png", "sheet.plist"));
    EngineConfig::setIgnoreCCBPath(false);
    EXPECT_EQ(3, widthOf("star.png", "sheet.plist"));
    // Once the path counts, a named sheet has to contain the frame; a separate image of that name
    // is used only if no sheet is given.
    EXPECT_EQ(0, widthOf("single.png", "sheet.plist"));
    EXPECT_EQ(2, widthOf("single.png", ""));
}

// Each house ad has a folder of its own, and those of one template use the same names in it.
TEST_F(BinReaderTest, ImagesBesideTheFileComeBeforeOthersOfTheSameName) {
    EngineConfig::setIgnoreCCBPath(true);
    paint("close.png", 9);
    engine::SpriteFrameCache& frames = *engine::SpriteFrameCache::getInstance();
    // This decoy of width 9 is registered under the plain name, so a lookup by name alone would
    // return it for both ads.
    frames.addSpriteFrame(engine::SpriteFrame::create("close.png"), "close.png");
    SceneBuilder builder;
    const SceneNode root = builder.root("CCNode");
    root.child("CCSprite").set("displayFrame", spriteFrame("icon.png"));
    // There is no folder `template`, so only the sheet's file name can lead to the `large` sheet
    // beside the scene.
    root.child("CCSprite").set("displayFrame", spriteFrame("icon.png", "template/large.plist"));
    root.child("CCSprite").set("displayFrame", spriteFrame("close.png"));
    const std::string ads[] = {"first/", "second/"};
    for (int i = 0; i < 2; ++i) {
        paint(ads[i] + "close.png", 6 + i);
        for (const auto& [sheet, width] : {std::pair("small", 2), std::pair("large", 4)}) {
            // `icon.png` is painted over before each packing, which puts a different width under
            // the same frame name: 2 and 4 for the first ad, 3 and 5 for the second.
            paint("icon.png", width + i);
            content::packSheet({folder.path("icon.png")}, folder.path(ads[i] + sheet + ".png"));
            frames.addSpriteFramesWithFile(folder.path(ads[i] + sheet + ".plist"));
        }
        save(ads[i] + "icon.ccbi", builder);
    }
    // Reading starts only after the sheets of both ads are loaded. Neither ad can thus pass merely
    // because its frames were the only ones in the cache.
    for (int i = 0; i < 2; ++i) {
        const Node* const icon = readBinary(folder.path(ads[i] + "icon.ccbi"));
        ASSERT_TRUE(icon);
        std::vector<float> widths;
        for (const Node* const sprite : icon->getChildren())
            widths.push_back(sprite->getContentSize().width);
        // The first ad gives 2, 4, 6 and the second 3, 5, 7, in the order in which the sprites
        // were added.
        EXPECT_THAT(widths, testing::ElementsAre(2 + i, 4 + i, 6 + i));
    }
}

TEST_F(BinReaderTest, ScenesEmbedOthers) {
    SceneBuilder icon;
    icon.root("CCNode").set("contentSize", size(50, 50, SizeUnit::Percent, SizeUnit::Percent));
    save("icon.ccbi", icon);
    SceneBuilder builder;
    builder.root("CCNode")
        .set("contentSize", size(80, 60))
        .child("CCBFile")
        .set("orvFile", orvFile("icon.old"))
        .set("position", position(50, 50, PositionReferenceCorner::BottomLeft, PositionUnit::Percent,
                                  PositionUnit::Percent));
    const Node* const root = readBinary(builder);
    ASSERT_TRUE(root);
    // The root of the embedded scene stands where the `CCBFile` node was: it has its own size, 50%
    // of 80 by 60, and the position that was set on that node.
    Node* const embedded = root->getChildren().front();
    EXPECT_EQ(engine::Size(40, 30), embedded->getContentSize());
    EXPECT_EQ(Vec2(40, 30), embedded->getPosition());
    // An embedded scene keeps a player of its own, apart from that of the scene around it.
    const auto* const ownPlayer = dynamic_cast<BinAnimationManager*>(ORVAnimationManager::fromNode(embedded));
    ASSERT_TRUE(ownPlayer);
    EXPECT_EQ("icon.ccbi", ownPlayer->getCCBFileName());
}

TEST_F(BinReaderTest, ScenesWithoutEndAreRefused) {
    SceneBuilder itself;
    // Following this reference would never end, so the read has to fail instead of recursing.
    itself.root("CCNode").child("CCBFile").set("orvFile", orvFile("itself.ccbi"));
    save("itself.ccbi", itself);
    EXPECT_FALSE(readBinary("itself.ccbi"));

    // A node without content takes 11 bytes, the last two of which count its children.
    SceneBuilder single;
    single.root("CCNode");
    const std::string file = single.ccbiBytes();
    const std::string leaf = file.substr(file.size() - 11);
    // Nests `depth` nodes without building them: each outer node is a leaf whose child count is
    // changed from 0 to 1. For depth 3, two such nodes of 11 bytes and one leaf follow the header.
    // The length given to the string keeps its zero byte, which would otherwise end it.
    const auto parseNested = [&](int depth) {
        std::string bytes = file.substr(0, file.size() - leaf.size());
        for (int i = 1; i < depth; ++i)
            bytes += leaf.substr(0, 9) + std::string("\1\0", 2);
        return parse(bytes + leaf);
    };
    EXPECT_TRUE(parseNested(100));
    EXPECT_FALSE(parseNested(101));
    // This file has about 11 million bytes. The depth has to be checked on the way down, before
    // the recursion exhausts the stack.
    EXPECT_FALSE(parseNested(1'000'000));

    SceneBuilder wide;
    const SceneNode node = wide.root("CCNode");
    // The tree is only two levels deep, so it is the number of nodes, 2001 with the root, that
    // gets it refused.
    for (int i = 0; i < 2000; ++i)
        node.child("CCNode");
    EXPECT_FALSE(readBinary(wide));
}

TEST_F(BinReaderTest, AShortFileCannotFillTheMemory) {
    const std::string letters(50'000, 'a');
    SceneBuilder texts;
    SceneBuilder particles;
    const SceneNode labels = texts.root("CCNode");
    const SceneNode systems = particles.root("CCNode");
    // Three children stay within the limits, with 150,000 letters in one scene and 15,000
    // particles in the other.
    for (int i = 0; i < 3; ++i) {
        labels.child("CCLabelTTF").set("string", text(letters));
        systems.child("CCParticleSystemQuad").set("totalParticles", integer(5000));
    }
    EXPECT_TRUE(readBinary(texts));
    EXPECT_TRUE(readBinary(particles));
    // The handles still point into the same scenes, so these children add to the first three: 23
    // make 1,150,000 letters and 115,000 particles. No single node is larger than before, so the
    // sums must be what is limited.
    for (int i = 0; i < 20; ++i) {
        labels.child("CCLabelTTF").set("string", text(letters));
        systems.child("CCParticleSystemQuad").set("totalParticles", integer(5000));
    }
    EXPECT_FALSE(readBinary(texts));
    EXPECT_FALSE(readBinary(particles));

    SceneBuilder fireworks;
    // Counted both in its own file and in the scene around it, this system would come to 30,000
    // particles.
    fireworks.root("CCParticleSystemQuad").set("totalParticles", integer(15'000));
    save("fireworks.ccbi", fireworks);
    SceneBuilder sky;
    sky.root("CCNode").child("CCBFile").set("orvFile", orvFile("fireworks.ccbi"));
    EXPECT_TRUE(readBinary(sky)) << "embedded particles count once";
}

TEST_F(BinReaderTest, NodesOfUnknownTypesAreLeftOut) {
    SceneBuilder builder;
    const SceneNode root = builder.root("CCNode");
    // The inner node has a known type but goes with its unknown parent. It adds no message either,
    // as the log holds exactly one line.
    root.child("CCHologram").child("CCNode");
    root.child("CCSprite");
    const Node* const node = readBinary(builder);
    ASSERT_TRUE(node);
    EXPECT_EQ(1, node->getChildrenCount());
    EXPECT_EQ("no corresponding node loader for CCHologram\n", log.take());
}

TEST_F(BinReaderTest, NodesCascadeIfASettingOrTheirParentDoes) {
    SceneBuilder builder;
    builder.root("CCNode")
        .set("CascadeOpacityEnabled", integer(0))
        .child("CCNode")
        .set("CascadeOpacityEnabled", integer(1))
        .child("CCNode");
    // Follows the first child from node to node and writes one digit for each, the root first. A
    // null node gives an empty string, so a refused scene fails the comparison.
    const auto cascades = [](const Node* node) {
        std::string flags;
        for (; node; node = node->getChildren().empty() ? nullptr : node->getChildren().front())
            flags += node->isCascadeOpacityEnabled() ? '1' : '0';
        return flags;
    };
    // The first two nodes follow their own settings, while the third has none and takes over its
    // parent's.
    EXPECT_EQ("011", cascades(readBinary(builder)));
    EngineConfig::setOpacityCCBEnable(true);
    const Node* const root = readBinary(builder);
    // The switch outweighs even the explicit 0 of the root, but it concerns opacity alone and
    // leaves colour as it was.
    EXPECT_EQ("111", cascades(root));
    EXPECT_FALSE(root->isCascadeColorEnabled());
}

TEST_F(BinReaderTest, AnImageGroupsTheParticlesOfTheEnginesSystems) {
    paint("spark.png", 4);
    // Returns the position type and whether there is a texture, or -1 if no particle system came
    // out. The free type is set before the image, so a grouped result means that the image has
    // overridden it.
    const auto positionTypeOf = [&](const std::string& type, const std::string& name,
                                    const SceneValue& image) {
        SceneBuilder builder;
        builder.root(type)
            .set("positionType", integerLabeled(ParticleEmitter::positionFree))
            .set(name, image);
        const auto* const system = dynamic_cast<const ParticleEmitter*>(readBinary(builder));
        return system ? std::pair(system->getPositionType(), system->getTexture() != nullptr)
                      : std::pair(-1, false);
    };
    const std::pair grouped(ParticleEmitter::positionGrouped, true);
    EXPECT_EQ(grouped, positionTypeOf("CCParticleSystemQuad", "texture", texture("spark.png")));
    EXPECT_EQ(grouped, positionTypeOf("CCParticleSystemQuad", "texture", spriteFrame("spark.png")));
    // For the engine's system, `displayFrame` groups the particles although it sets no texture;
    // the other system takes the texture and stays free.
    EXPECT_EQ(std::pair(ParticleEmitter::positionGrouped, false),
              positionTypeOf("CCParticleSystemQuad", "displayFrame", spriteFrame("spark.png")));
    EXPECT_EQ(std::pair(ParticleEmitter::positionFree, true),
              positionTypeOf("PyrelParticleSystem", "displayFrame", spriteFrame("spark.png")));

    // With these three switches turned round, `displayFrame` does give the engine's system a
    // texture, and neither property groups its particles.
    EngineConfig::setCCBParticleUseTexturePlist(true);
    EngineConfig::setParticlePositionTypeGroupWhenSetTexture(false);
    EngineConfig::setCCBParticlePositionTypeSettable(false);
    EXPECT_EQ(std::pair(ParticleEmitter::positionFree, true),
              positionTypeOf("CCParticleSystemQuad", "displayFrame", spriteFrame("spark.png")));
    EXPECT_EQ(std::pair(ParticleEmitter::positionFree, true),
              positionTypeOf("CCParticleSystemQuad", "texture", texture("spark.png")));
    // The fixture's destructor does not cover these switches, so they are set back here. A failed
    // EXPECT does not leave the test, so these lines are still reached.
    EngineConfig::setCCBParticleUseTexturePlist(false);
    EngineConfig::setParticlePositionTypeGroupWhenSetTexture(true);
    EngineConfig::setCCBParticlePositionTypeSettable(true);
}

TEST_F(BinReaderTest, ButtonsTakeTheirSettings) {
    SceneBuilder builder;
    builder.root("EXControlButton")
        .set("zoomOnTouchDown", check(false))
        .set("preferedSize", size(30, 20))
        .set("scaleRatio", floatValue(1.5f))
        .set("enabled", check(false));
    // The cast gives null both for a refused scene and for a node of another class, so one check
    // covers both.
    const auto* const button = dynamic_cast<const EXControlButton*>(readBinary(builder));
    ASSERT_TRUE(button);
    EXPECT_FALSE(button->getZoomOnTouchDown());
    // The scene sets no content size; the button takes it from `preferedSize`.
    EXPECT_EQ(engine::Size(30, 20), button->getContentSize());
    EXPECT_EQ(1.5f, button->getScaleRatio());
    EXPECT_FALSE(button->isEnabled());
}

}  // namespace
}  // namespace lumora
