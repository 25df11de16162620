/*
 * Checks how a scene file becomes a tree of nodes, from plain trees and embedded files to sprite
 * frames, scripts and damaged input. Most tests describe a scene with SceneBuilder, read it, and
 * then look at the tree, at the log or at the reader that read() leaves in `reader`. Recorder
 * plays the game's code and writes its callbacks into the shared list `calls`, so the order across
 * several receivers can be compared as one list.
 */
#include "lumora/reader/ORVReader.h"

#include <algorithm>

#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "lumora/loaders/NodeLoader.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using engine::RefCounted;

using Calls = std::vector<std::string>;

/// Records the assignments that it is offered, and accepts them if `takes` is true.
class Recorder : public ORVMemberVariableAssigner, public NodeLoaderListener {
public:
    explicit Recorder(Calls& calls, std::string name, bool takes = false)
        : calls_(calls), name_(std::move(name)), takes_(takes) {}

    // The child count shows when the call comes: 0 for a node that later has children means that
    // members are offered before the children are attached. True ends the search for a receiver,
    // false passes the member on.
    bool onAssignORVMemberVariable(RefCounted*, const char* member, Node* node) override {
        add(std::string("member ") + member + " with " + std::to_string(node->getChildrenCount()) +
            " children");
        return takes_;
    }
    void onAssignORVMemberVariableWithClass(RefCounted*, const char* member, Node*,
                                            std::string type) override {
        add(std::string("type ") + member + " " + type);
    }
    bool onAssignORVCustomProperty(RefCounted*, const char* property, const engine::Value& value) override {
        add(std::string("custom ") + property + " " + value.asString());
        return takes_;
    }
    // Comes after the children are attached, unlike the member calls. A node without a tag is
    // recorded as -1.
    void onNodeLoaded(Node* node, NodeLoader*) override {
        add("loaded " + std::to_string(node->getTag()) + " with " + std::to_string(node->getChildrenCount()) +
            " children");
    }

private:
    void add(const std::string& call) { calls_.push_back(name_ + ": " + call); }

    Calls& calls_;
    std::string name_;
    bool takes_;
};

/// A screen of the game that receives its own members.
class Screen : public Node, public Recorder {
public:
    Screen(Calls& calls, bool takes) : Recorder(calls, "screen", takes) {}
};

class ScreenLoader : public NodeLoader {
public:
    ScreenLoader(Calls& calls, bool takes) : calls_(calls), takes_(takes) {}

protected:
    Node* createNode(Node*, ORVReader*) override {
        Screen* const screen = new Screen(calls_, takes_);
        screen->autorelease();
        return screen;
    }

private:
    Calls& calls_;
    bool takes_;
};

class ORVReaderTest : public SceneTest {
protected:
    void registerScreen(const char* type, bool takes) {
        library->registerNodeLoader(type, engine::adopt(new ScreenLoader(calls, takes)).get());
    }

    // Declared before `game`, which keeps a reference to it, so the list is built first and
    // destroyed last.
    Calls calls;
    Recorder game{calls, "game"};
};

TEST_F(ORVReaderTest, BuildsTheTreeInStoredOrder) {
    SceneBuilder scene;
    const SceneNode root = scene.root("CCNode").set("contentSize", size(200, 100));
    root.child("CCNode")
        .set("tag", integer(1))
        .set("position", position(10, 20, PositionReferenceCorner::TopLeft));
    root.child("CCLayer")
        .set("tag", integer(2))
        .set("contentSize", size(50, 10, SizeUnit::Percent))
        .child("CCNode");

    Node* const node = read(scene);

    ASSERT_TRUE(node);
    ASSERT_EQ(2, node->getChildrenCount());
    // The position counts from the top left corner of the 200 by 100 root, so y is 100 - 20 = 80.
    EXPECT_EQ(engine::Vec2(10, 80), node->getChildByTag(1)->getPosition());
    // Only the width is a percentage: 50 % of 200 is 100, while the height stays at 10.
    EXPECT_EQ(engine::Size(100, 10), node->getChildByTag(2)->getContentSize());
    EXPECT_EQ(1, node->getChildByTag(2)->getChildrenCount());
    EXPECT_TRUE(node->getChildByTag(1)->isCascadeOpacityEnabled());
    EXPECT_EQ(reader->getAnimationManager(), ORVAnimationManager::fromNode(node));
    EXPECT_FALSE(node->getChildByTag(1)->getUserObject());
}

TEST_F(ORVReaderTest, NamesWithoutDotAreSceneFiles) {
    SceneBuilder scene;
    scene.root("CCNode").set("tag", integer(1));
    save("a.lumora", scene);
    save("b.batchlumora", scene);
    // The dot is in the folder's name, yet it counts: the file is found under exactly this name,
    // without an added extension.
    save("folder.x/c", scene);

    for (const char* name : {"a", "a.lumora", "b.batchlumora", "folder.x/c"})
        EXPECT_TRUE(read(name)) << name;
    // This name has no dot, so b.lumora is looked for, and only b.batchlumora exists.
    EXPECT_FALSE(read("b"));
    EXPECT_FALSE(read(""));
}

TEST_F(ORVReaderTest, ANullNameGivesNothing) {
    const char* const name = nullptr;
    reader = ORVReader::create(library.get());
    EXPECT_FALSE(reader->readNodeGraphFromFile(name));
    EXPECT_EQ(0, reader->createSceneWithNodeGraphFromFile(name)->getChildrenCount());
    EXPECT_FALSE(reader->readFrameNamesFromFile(name));
}

TEST_F(ORVReaderTest, MeasuresAgainstTheGivenContainer) {
    SceneBuilder scene;
    scene.root("CCNode").set("contentSize", size(50, 50, SizeUnit::Percent, SizeUnit::Percent));
    save("a.lumora", scene);

    reader = engine::adopt(new ORVReader(library.get(), nullptr, nullptr, nullptr));
    // The root is measured against the size passed in: half of 300 by 400 is 150 by 200. Without
    // one, the next check gives 320 by 568, which is half of 640 by 1136.
    EXPECT_EQ(engine::Size(150, 200),
              reader->readNodeGraphFromFile("a", nullptr, {300, 400})->getContentSize());
    EXPECT_EQ(engine::Size(320, 568), read("a")->getContentSize());
    const engine::Scene* const whole =
        ORVReader::create(library.get())->createSceneWithNodeGraphFromFile("a", nullptr, {30, 40});
    ASSERT_EQ(1, whole->getChildrenCount());
    EXPECT_EQ(engine::Size(15, 20), whole->getChildren().front()->getContentSize());
}

TEST_F(ORVReaderTest, WithoutNodeTypesReadsTimelinesButNoNodes) {
    SceneBuilder scene;
    scene.sequence("intro", 2);
    scene.root("CCNode");
    save("a.lumora", scene);

    // Without a library of loaders the reader can still fill the animation manager, but building
    // nodes gives null.
    reader = engine::adopt(new ORVReader());
    EXPECT_TRUE(reader->readFrameNamesFromFile("a.lumora"));
    EXPECT_EQ(2, reader->getAnimationManager()->getSequenceDuration("intro"));
    EXPECT_FALSE(ORVReader::create(nullptr)->readNodeGraphFromFile("a"));
}

TEST_F(ORVReaderTest, KeepsTheBytesOfReadableFilesUntilTheyAreReleased) {
    using Bytes = std::vector<uint8_t>;
    // A file that cannot be read gives an empty buffer, not a null pointer, and the miss is not
    // remembered: the file written next is found.
    EXPECT_TRUE(ORVReader::getBytesFromORVFileByName("a.lumora")->empty());
    folder.write("a.lumora", "1");
    const auto held = ORVReader::getBytesFromORVFileByName("a.lumora");
    folder.write("a.lumora", "2");
    // Compares the pointers: the same buffer comes back although the file has changed on disk.
    EXPECT_EQ(held, ORVReader::getBytesFromORVFileByName("a.lumora"));

    ORVReader::releaseAllORVFileCache();

    EXPECT_EQ(Bytes{'1'}, *held);
    EXPECT_EQ(Bytes{'2'}, *ORVReader::getBytesFromORVFileByName("a.lumora"));

    folder.write("patch/a.lumora", "3");
    // The patch folder goes in front of the other search paths. Its file must win although the
    // cache was not released in between.
    engine::FileUtils::getInstance()->addSearchPath(folder.path("patch"), true);
    EXPECT_EQ(Bytes{'3'}, *ORVReader::getBytesFromORVFileByName("a.lumora")) << "after a hot update";
    // The cache is static and would otherwise carry this test's bytes into later tests.
    ORVReader::releaseAllORVFileCache();
}

TEST_F(ORVReaderTest, TellsTheGameOfEachNodeInItsTurn) {
    scenes.assigner = &game;
    scenes.listener = &game;
    SceneBuilder scene;
    const SceneNode root =
        scene.root("CCNode").member("root", TargetType::DocumentRoot).set("tag", integer(1));
    root.set("level", integer(3))
        .child("CCNode")
        .member("child", TargetType::DocumentRoot)
        .set("tag", integer(2));

    read(scene);

    // For each node come member, class and custom properties, then its children, then the loaded
    // call. So node 2 is reported as loaded before its parent, node 1.
    EXPECT_EQ((Calls{"game: member root with 0 children", "game: type root CCNode", "game: custom level 3",
                     "game: member child with 0 children", "game: type child CCNode",
                     "game: loaded 2 with 0 children", "game: loaded 1 with 1 children"}),
              calls);
}

TEST_F(ORVReaderTest, OffersMembersToTheirTargetFirst) {
    scenes.assigner = &game;
    SceneBuilder scene;
    scene.root("Screen").member("root", TargetType::DocumentRoot);
    SceneBuilder ofOwner;
    ofOwner.root("CCNode").member("root", TargetType::Owner);

    // A screen that takes the member ends the matter, and the game hears neither the member nor
    // its class.
    registerScreen("Screen", true);
    read(scene);
    EXPECT_EQ((Calls{"screen: member root with 0 children", "screen: type root Screen",
                     "screen: loaded -1 with 0 children"}),
              calls);

    calls.clear();
    library->unregisterNodeLoader("Screen");
    registerScreen("Screen", false);
    read(scene);
    EXPECT_EQ((Calls{"screen: member root with 0 children", "screen: type root Screen",
                     "game: member root with 0 children", "game: type root Screen",
                     "screen: loaded -1 with 0 children"}),
              calls);

    calls.clear();
    // A member meant for the owner is offered to nobody if there is none, not even to the game. A
    // plain RefCounted as owner cannot receive members, so there the game is asked.
    read(ofOwner);
    EXPECT_TRUE(calls.empty()) << "there is no owner";
    read(ofOwner, engine::adopt(new RefCounted()).get());
    EXPECT_EQ((Calls{"game: member root with 0 children", "game: type root CCNode"}), calls);
}

TEST_F(ORVReaderTest, OffersEachCustomPropertyByItself) {
    scenes.assigner = &game;
    SceneBuilder scene;
    scene.root("Screen").set("title", string("candy")).set("fast", check(true));

    registerScreen("Screen", false);
    read(scene);

    // The test does not depend on the order in which the two properties arrive, so sorting removes
    // it before the comparison.
    std::ranges::sort(calls);
    EXPECT_EQ((Calls{"game: custom fast true", "game: custom title candy", "screen: custom fast true",
                     "screen: custom title candy", "screen: loaded -1 with 0 children"}),
              calls);
}

TEST_F(ORVReaderTest, UnknownTypesFallBackOnTheirBaseOrAreLeftOut) {
    scenes.assigner = &game;
    SceneBuilder scene;
    const SceneNode root = scene.root("CCNode");
    // Built by the loader of its base class, but still reported to the game as Own.
    root.child("Own").baseClass("CCLayer").set("tag", integer(1)).member("own", TargetType::DocumentRoot);
    // Has no base to fall back on, so it is dropped with its child while the sibling after it is
    // still read. That leaves 2 children of 3.
    root.child("Unknown").child("CCNode");
    root.child("CCNode").set("tag", integer(2));

    Node* const node = read(scene);

    EXPECT_EQ(2, node->getChildrenCount());
    EXPECT_TRUE(node->getChildByTag(2));
    EXPECT_EQ((Calls{"game: member own with 0 children", "game: type own Own"}), calls);
    EXPECT_NE(std::string::npos, log.text().find("没有找到Node解析器【Unknown】")) << log.text();
}

TEST_F(ORVReaderTest, StartsTheAutoPlaySequenceOfEachFile) {
    SceneBuilder panel;
    panel.autoPlay(panel.sequence("idle", 1)).root("CCNode").set("tag", integer(1));
    save("panel.lumora", panel);
    SceneBuilder scene;
    // The comma operator adds both sequences in order and hands only the id of the second to
    // autoPlay.
    scene.autoPlay((scene.sequence("intro", 1), scene.sequence("loop", 1)));
    scene.root("CCNode").child("ORVFile").set("orvFile", orvFile("panel"));

    Node* const root = read(scene);

    EXPECT_STREQ("loop", ORVAnimationManager::fromNode(root)->getRunningSequenceName());
    Node* const embedded = root->getChildren().front();
    EXPECT_STREQ("idle", ORVAnimationManager::fromNode(embedded)->getRunningSequenceName());

    // A cleared protobuf number reads as 0, which is a valid id: that of the first sequence,
    // intro. Turning auto play off takes -1.
    scene.message().clear_autoplaysequenceid();
    EXPECT_STREQ("intro", ORVAnimationManager::fromNode(read(scene))->getRunningSequenceName()) << "id 0";
    scene.message().set_autoplaysequenceid(-1);
    EXPECT_FALSE(ORVAnimationManager::fromNode(read(scene))->getRunningSequenceName());
}

// ---- Sprite frames

class SceneFramesTest : public ORVReaderTest {
protected:
    // Each picture or frame has its own width, so widthOf tells which one was found: 3 for the
    // star in the sheet, 2 for the single picture, 1 for the picture shown in place of an absent
    // one.
    SceneFramesTest() {
        folder.paint("ui/sheet.png", 4, 4, [](int, int) { return engine::red; });
        folder.paint("ui/single.png", 2, 2, [](int, int) { return engine::red; });
        folder.paint("empty.png", 1, 1, [](int, int) { return engine::red; });
        folder.write("ui/sheet.plist", R"(<plist version="1.0"><dict>
          <key>frames</key><dict><key>star.png</key><dict>
            <key>textureRect</key><string>{{0,0},{3,3}}</string>
            <key>spriteSourceSize</key><string>{3,3}</string></dict></dict>
          <key>metadata</key><dict><key>format</key><integer>3</integer>
            <key>textureFileName</key><string>sheet.png</string></dict></dict></plist>)");
        reader = engine::adopt(new ORVReader(library.get(), nullptr, nullptr, nullptr));
        reader->setORVRootPath("ui/");
    }
    // The settings are static and outlive the fixture, so they are reset for the tests that
    // follow.
    ~SceneFramesTest() override {
        EngineConfig::setIgnoreCCBPath(false);
        EngineConfig::setDefaultEmptyPic("");
    }

    /// Returns the width of the frame, or 0 if it is not found.
    float widthOf(const std::string& frame, const std::string& sheet, bool useDefault = false) {
        const engine::SpriteFrame* found = reader->getSpriteFrameByName(frame, sheet, useDefault);
        return found ? found->getOriginalSize().width : 0;
    }
};

TEST_F(SceneFramesTest, ComeFromTheirSheetOrTheirOwnPicture) {
    EXPECT_EQ(3, widthOf("star.png", "sheet.plist"));
    EXPECT_EQ(2, widthOf("single.png", ""));
    // A named sheet is binding in this mode: the file single.png exists but is not used instead.
    EXPECT_EQ(0, widthOf("single.png", "sheet.plist"));
    EXPECT_TRUE(reader->getLoadedSpriteSheet().contains("ui/sheet.plist"));
}

TEST_F(SceneFramesTest, IgnoreTheSheetWhenSceneFilesNameFramesPlainly) {
    EngineConfig::setIgnoreCCBPath(true);

    EXPECT_EQ(0, widthOf("star.png", "sheet.plist")) << "no sheet is loaded on demand";
    EXPECT_EQ(2, widthOf("single.png", "sheet.plist"));
    // Once something else has loaded the sheet, the frame is found by its name alone, though this
    // test has no other.plist.
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("ui/sheet.plist");
    EXPECT_EQ(3, widthOf("star.png", "other.plist"));
}

TEST_F(SceneFramesTest, ComeFromTheSheetThatTheFileNamesIfAnotherHasTheSameName) {
    folder.write("ui/other.plist", R"(<plist version="1.0"><dict>
          <key>frames</key><dict><key>star.png</key><dict>
            <key>textureRect</key><string>{{0,0},{4,4}}</string>
            <key>spriteSourceSize</key><string>{4,4}</string></dict></dict>
          <key>metadata</key><dict><key>format</key><integer>3</integer>
            <key>textureFileName</key><string>sheet.png</string></dict></dict></plist>)");
    // The first sheet loaded owns the bare name star.png, which is why a lookup without a sheet
    // gives 3 below.
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("ui/sheet.plist");
    // Loads other.plist while sheets are still loaded on demand, which stops once plain names are
    // switched on.
    EXPECT_EQ(4, widthOf("star.png", "other.plist"));
    for (const bool isPlain : {false, true}) {
        EngineConfig::setIgnoreCCBPath(isPlain);
        EXPECT_EQ(3, widthOf("star.png", "sheet.plist")) << isPlain;
        EXPECT_EQ(4, widthOf("star.png", "other.plist")) << isPlain;
        EXPECT_EQ(3, widthOf("star.png", "")) << isPlain;
    }
    // Runs with plain names still on from the last round of the loop. The sheets set here take
    // precedence over the one that was loaded first.
    reader->setPlist({"ui/other.plist"}, {});
    EXPECT_EQ(4, widthOf("star.png", "")) << "the scene's own sheets come before any other";
    EXPECT_EQ(3, widthOf("star.png", "sheet.plist"));
}

TEST_F(SceneFramesTest, HaveAPictureForMissingOnes) {
    EXPECT_EQ(0, widthOf("missing.png", "sheet.plist", true));
    EngineConfig::setDefaultEmptyPic("empty.png");
    EXPECT_EQ(1, widthOf("missing.png", "sheet.plist", true));
    EXPECT_EQ(0, widthOf("missing.png", "sheet.plist", false));
    // Compares the whole log, so the three lookups may leave only one message between them.
    EXPECT_EQ(log.text(),
              "A scene shows \"missing.png\", which the sheet \"ui/sheet.plist\" does not have\n");
}

// ---- Unreadable files

int livingNodes = 0;

// Counts the nodes that are alive, so a test can tell whether a failed read let go of the nodes it
// had already made.
class CountedNode : public Node {
public:
    CountedNode() { ++livingNodes; }

protected:
    ~CountedNode() override { --livingNodes; }
};

class CountedLoader : public NodeLoader {
protected:
    Node* createNode(Node*, ORVReader*) override { return engine::create<CountedNode>(); }
};

TEST_F(ORVReaderTest, DamagedScenesGiveNothingAndSayWhichFile) {
    library->registerNodeLoader("Counted", engine::adopt(new CountedLoader()).get());
    // The change goes to the second child, so a damaged scene still has a sound root and a sound
    // sibling before the damage.
    const auto sceneWith = [](auto change) {
        SceneBuilder scene;
        const SceneNode root = scene.root("Counted");
        root.child("Counted").set("position", position(1, 2));
        change(root.child("Counted"));
        return scene.bytes();
    };
    const std::string sound = sceneWith([](const SceneNode&) {});
    const auto embedding = [&](const char* file) {
        return sceneWith([&](const SceneNode& node) { node.child("ORVFile").set("orvFile", orvFile(file)); });
    };
    const std::pair<const char*, std::string> files[] = {
        {"empty", ""},
        {"cut", sound.substr(0, sound.size() - 3)},
        {"text", "not a scene"},
        {"noRoot", SceneBuilder().bytes()},
        {"badType", sceneWith([](const SceneNode& node) {
             // A kind that belongs to timelines is refused as a node property, and the whole scene
             // with it.
             node.set("a", nothing(ORVNodeProperty::PropertyType::TimelineInteger));
         })},
        {"embedsMissing", embedding("missing")},
        {"embedsCut", embedding("cut")},
        {"embedsItself", embedding("embedsItself")},
        {"ring1", embedding("ring2.lumora")},
        {"ring2", embedding("ring1")},
        {"noFile", sceneWith([](const SceneNode& node) { node.child("ORVFile"); })},
    };
    // All files are written before the first read, because some embed others: ring1 needs ring2,
    // which needs ring1 again.
    for (const auto& [name, bytes] : files)
        folder.write(std::string(name) + ".lumora", bytes);
    folder.write("sound.lumora", sound);
    ASSERT_TRUE(read("sound"));

    for (const auto& [name, bytes] : files) {
        // Marks where the log ends now, so a name left by an earlier file cannot satisfy the
        // search.
        const size_t logged = log.text().size();
        EXPECT_FALSE(read(name)) << name;
        EXPECT_NE(std::string::npos, log.text().find(name, logged)) << name << ":\n"
                                                                    << log.text().substr(logged);
        EXPECT_TRUE(reader->getAnimationManagers()->empty()) << name;
    }
    EXPECT_FALSE(read("missing"));
    // Autoreleased nodes live until the pool is emptied; only then does the count show whether
    // half-built trees leaked.
    step();
    EXPECT_EQ(0, livingNodes);
}

TEST_F(ORVReaderTest, SmallFilesThatAddUpToAHugeSceneAreRefused) {
    SceneBuilder leaf;
    leaf.root("CCNode");
    save("wide0.lumora", leaf);
    save("deep0.lumora", leaf);
    for (int i = 1; i <= 5; ++i) {
        const std::string number = std::to_string(i - 1);
        SceneBuilder wide;
        const SceneNode root = wide.root("CCNode");
        // Each file embeds the one before it 10 times, so the leaves multiply: 1000 for wide3 and
        // 100000 for wide5.
        for (int copy = 0; copy < 10; ++copy)
            root.child("ORVFile").set("orvFile", orvFile("wide" + number));
        save("wide" + std::to_string(i) + ".lumora", wide);

        SceneBuilder deep;
        SceneNode lowest = deep.root("CCNode");
        // The root and 49 levels below it make a chain of 50 nodes per file, so deep3 nests about
        // 150 levels and deep5 about 250. The files stay small; only the sum grows.
        for (int level = 1; level < 50; ++level)
            lowest = lowest.child("CCNode");
        lowest.child("ORVFile").set("orvFile", orvFile("deep" + number));
        save("deep" + std::to_string(i) + ".lumora", deep);
    }

    // The limits lie between the sizes of each pair. Both pairs are needed, since the wide scenes
    // are shallow and the deep ones have few nodes.
    EXPECT_TRUE(read("wide3"));
    EXPECT_FALSE(read("wide5"));
    EXPECT_TRUE(read("deep3"));
    EXPECT_FALSE(read("deep5"));
}

TEST_F(ORVReaderTest, IndexesOutsideTheTextsReadAsEmpty) {
    SceneBuilder scene;
    const SceneNode root = scene.root("CCNode").member("root", TargetType::DocumentRoot);
    // Replaces the index of the name that member() stored with one that is beyond the scene's few
    // texts.
    root.message().set_membervarassignmentname(99);
    root.child("CCNode").message().set_quorvelname(-7);

    scenes.assigner = &game;
    EXPECT_TRUE(read(scene));
    EXPECT_EQ("game: member  with 0 children", calls.front());
}

// ---- Scripts

TEST_F(ORVReaderTest, HandsTheScriptsToTheirManager) {
    SceneBuilder scene;
    scene.scriptTree("tree", "btn", "play").scriptFunction("jump", {"high"}, {});
    Node* const node = read((scene.root("CCNode").script("script", "key"), scene));

    const QuorvelOrvManager* manager = reader->getQuorvelOrvManager();
    ASSERT_TRUE(manager);
    QuorvelErrorInfo error;
    EXPECT_EQ(node, manager->getRootNode());
    EXPECT_EQ(node, manager->getNodeByKey("key", error));
    EXPECT_EQ((QuorvelOrvManager::Triggers{{"btn", {{"play", "tree"}}}}), manager->getTriggers());
    EXPECT_EQ((QuorvelOrvManager::FunctionParameters{{"jump", {{"boolKeys", {"high"}}, {"stringKeys", {}}}}}),
              manager->getFunctionParameters());

    // A script key on a node is not enough to get a manager: the scene must bring scripts itself.
    SceneBuilder without;
    without.root("CCNode").script("script", "key");
    EXPECT_TRUE(read(without));
    EXPECT_FALSE(reader->getQuorvelOrvManager());
}

TEST_F(ORVReaderTest, OfSeveralScriptsForOneButtonTheFirstByNameRuns) {
    SceneBuilder builder;
    builder.root("CCNode");
    // Stored from 29 down to 10, so tree10 comes last in the file and can win only by its name.
    // With two digits in each number, order by text equals order by number.
    for (int tree = 29; tree >= 10; --tree)
        builder.scriptTree("tree" + std::to_string(tree), "btn", "play");
    save("shop.lumora", builder);
    ASSERT_TRUE(read("shop"));
    EXPECT_EQ((QuorvelOrvManager::Triggers{{"btn", {{"play", "tree10"}}}}),
              reader->getQuorvelOrvManager()->getTriggers());
    EXPECT_EQ("The scene \"shop.lumora\" has several scripts for \"play\": only the first by name runs\n",
              log.text());
}

TEST_F(ORVReaderTest, ACallersManagerGetsTheNodesOfASceneWithoutScripts) {
    SceneBuilder scene;
    scene.root("CCNode").script("script", "key");
    save("a.lumora", scene);
    // Made by hand, because the manager must be set before the file is read.
    reader = ORVReader::create(library.get());
    const engine::RefPtr<QuorvelOrvManager> manager = engine::adopt(new QuorvelOrvManager());
    reader->setQuorvelOrvManager(manager.get());
    const Node* const node = reader->readNodeGraphFromFile("a");
    ASSERT_TRUE(node);
    QuorvelErrorInfo error;
    EXPECT_EQ(node, manager->getNodeByKey("key", error));
}

TEST_F(ORVReaderTest, TheScriptManagerForgetsDestroyedNodes) {
    SceneBuilder scene;
    scene.scriptTree("tree", "btn", "play");
    scene.root("CCNode").child("CCNode").script("script", "key");
    read(scene);
    const engine::RefPtr<QuorvelOrvManager> manager = reader->getQuorvelOrvManager();
    QuorvelErrorInfo error;
    ASSERT_TRUE(manager->getNodeByKey("key", error));

    // The manager must not keep the tree alive by itself: with the reader gone, the step frees the
    // nodes, and lookups give null instead of a dangling pointer.
    reader = nullptr;
    step();
    EXPECT_FALSE(manager->getNodeByKey("key", error));
    EXPECT_FALSE(manager->getRootNode());
}

// ---- Strings and points

TEST(ORVReader, CutsTheExtensionOfPaths) {
    EXPECT_EQ("a.b", ORVReader::deletePathExtension("a.b.c"));
    // The last dot decides even when it is in a folder name, so the file name after it is cut off
    // too.
    EXPECT_EQ("a", ORVReader::deletePathExtension("a.b/c"));
    EXPECT_EQ("a", ORVReader::deletePathExtension("a"));
}

TEST(ORVReader, PlacesTimelinePoints) {
    // Indexed by the number of the position type. Types 1 to 3 mirror the point (15, 5) within 100
    // by 50, as in 50 - 5 = 45 and 100 - 15 = 85. Type 4 takes it as percentages: 5 % of 50 is
    // 2.5, expected without its fraction. Type 5 leaves it alone and type 6 gives the origin.
    const engine::Vec2 expected[] = {{15, 5}, {15, 45}, {85, 45}, {85, 5}, {15, 2}, {15, 5}, {0, 0}};
    for (int type = 0; type < 7; ++type) {
        EXPECT_EQ(expected[type],
                  getAbsolutePosition({15, 5}, static_cast<ORVReader::PositionType>(type), {100, 50}, ""))
            << type;
    }
}

}  // namespace
}  // namespace lumora
