/*
 * Checks how a scene file that another one embeds through an ORVFile placeholder becomes part of
 * the outer scene. The embedded root replaces the placeholder and takes on its properties,
 * children, timelines and script key, while each file keeps an animation manager of its own. Tests
 * save the inner scenes first and then read the outer one, because reading it looks the inner
 * files up by name. The fixture is also the assigner and listener of the reader, so it records
 * what is reported during a read.
 */
#include <map>

#include "lumora/nodes/ORVFile.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "tests/lumora/SceneTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using engine::RefCounted;

class SubSceneTest : public SceneTest, public ORVMemberVariableAssigner, public NodeLoaderListener {
protected:
    // The base class has built scenes by now, and no scene has been read yet, so the callbacks see
    // whatever a test reads.
    SubSceneTest() {
        scenes.assigner = this;
        scenes.listener = this;
    }

    // A name reported twice keeps its last node. A name that was never reported reads as null
    // through operator[], so a check on it fails instead of throwing.
    bool onAssignORVMemberVariable(RefCounted*, const char* name, Node* node) override {
        members[name] = node;
        return true;
    }
    // Kept in a list rather than a map, because the order of the reports is itself checked. Values
    // are read as integers, so tests should give their custom properties integer values.
    bool onAssignORVCustomProperty(RefCounted*, const char* name, const engine::Value& value) override {
        customProperties.emplace_back(name, value.asInt());
        return true;
    }
    // A node not seen before starts at 0, so the entry is the number of times that the node was
    // reported.
    void onNodeLoaded(Node* node, NodeLoader*) override { ++timesLoaded[node]; }

    /// Returns a scene that embeds `file` as a child of its root.
    static SceneBuilder embedding(const std::string& file, const std::string& key = "") {
        // The key is the name under which scripts reach the embedded scene; scenes without scripts
        // can leave it empty.
        SceneBuilder scene;
        scene.root("CCNode").child("ORVFile").set("orvFile", orvFile(file)).script("script", key);
        return scene;
    }

    std::map<std::string, Node*> members;
    std::vector<std::pair<std::string, int>> customProperties;
    std::map<Node*, int> timesLoaded;
};

TEST_F(SubSceneTest, RootTakesThePlaceOfThePlaceholder) {
    SceneBuilder panel;
    // The root has the tag 1 here and the placeholder the tag 7, so finding 7 later proves that
    // the outer value wins.
    panel.root("CCLayer").set("tag", integer(1)).child("CCNode").set("tag", integer(2));
    save("ui/panel.lumora", panel);
    SceneBuilder scene;
    // The placeholder also has a child, tagged 3, which has to move to the embedded root.
    scene.root("CCNode")
        .child("ORVFile")
        .member("panel", TargetType::DocumentRoot)
        .set("position", position(10, 20))
        .set("rotation", degrees(30))
        .set("scale", scaleLock(2, 3))
        .set("tag", integer(7))
        .set("visible", check(false))
        .set("orvFile", orvFile("ui/panel.any"))
        .child("CCNode")
        .set("tag", integer(3));

    Node* const root = read(scene);

    ASSERT_TRUE(root);
    // A single child means that the placeholder was not left beside the root that replaced it.
    ASSERT_EQ(1, root->getChildrenCount());
    Node* const embedded = root->getChildByTag(7);
    ASSERT_TRUE(embedded);
    EXPECT_FALSE(dynamic_cast<ORVFile*>(embedded));
    // The member variable was declared on the placeholder but must point to the node that took its
    // place.
    EXPECT_EQ(embedded, members["panel"]);
    EXPECT_EQ(engine::Vec2(10, 20), embedded->getPosition());
    EXPECT_EQ(30, embedded->getRotation());
    EXPECT_EQ(2, embedded->getScaleX());
    EXPECT_EQ(3, embedded->getScaleY());
    EXPECT_FALSE(embedded->isVisible());
    ASSERT_EQ(2, embedded->getChildrenCount());
    EXPECT_EQ(2, embedded->getChildren().at(0)->getTag()) << "its own children come first";
    EXPECT_EQ(3, embedded->getChildren().at(1)->getTag());
    // The node is the root of one file and a child in another, yet it may be reported only once.
    EXPECT_EQ(1, timesLoaded[embedded]);

    // There is one manager for each of the two files, and the one found through the embedded node
    // must be the inner file's.
    ASSERT_EQ(2, reader->getAnimationManagers()->size());
    ORVAnimationManager* const player = ORVAnimationManager::fromNode(embedded);
    ASSERT_TRUE(player);
    EXPECT_NE(reader->getAnimationManager(), player);
    EXPECT_EQ(embedded, player->getRootNode());
    // The scene asked for "ui/panel.any", so the ending was replaced to find the saved file.
    EXPECT_EQ("ui/panel.lumora", player->getORVFileName());
}

TEST_F(SubSceneTest, MembersOfTheDocumentRootStayInTheirFile) {
    // An owner with no members of its own, so the assignment can be observed through the fixture.
    class Owner : public RefCounted {};
    SceneBuilder panel;
    panel.root("CCNode").child("CCNode").member("button", TargetType::Owner);
    save("panel.lumora", panel);

    // The temporary pointer lives until the end of this statement and so keeps the owner alive
    // during the read.
    read(embedding("panel"), engine::adopt(new Owner()).get());
    EXPECT_TRUE(members["button"]) << "the owner is that of the outer file";
}

// The panel's size is in percent of its surroundings: 50 percent of 80 by 60 is 40 by 30. This
// works only if the outer node already has its size when the panel is measured.
TEST_F(SubSceneTest, MeasuresAgainstTheNodeAroundIt) {
    SceneBuilder panel;
    panel.root("CCNode").set("contentSize", size(50, 50, SizeUnit::Percent, SizeUnit::Percent));
    save("panel.lumora", panel);
    SceneBuilder scene;
    scene.root("CCNode").set("contentSize", size(80, 60)).child("ORVFile").set("orvFile", orvFile("panel"));

    EXPECT_EQ(engine::Size(40, 30), read(scene)->getChildren().front()->getContentSize());
}

TEST_F(SubSceneTest, OuterFileSetsExposedPropertiesOnly) {
    SceneBuilder panel;
    // The colour is written with setExtra, which exposes it to outer files; the opacity is written
    // with set and stays private.
    panel.root("CCNode").set("opacity", byte(10)).setExtra("color", color3(1, 2, 3));
    save("panel.lumora", panel);
    SceneBuilder scene;
    scene.root("CCNode")
        .child("ORVFile")
        .set("orvFile", orvFile("panel"))
        .setExtra("opacity", byte(99))
        .setExtra("color", color3(4, 5, 6));

    const Node* const embedded = read(scene)->getChildren().front();

    // The outer file asks for 99, but the panel does not expose its opacity, so its own 10 stays.
    EXPECT_EQ(10, embedded->getOpacity());
    EXPECT_EQ((engine::Color3B{4, 5, 6}), embedded->getColor());
    // Read by itself, the panel has its own colour, so the override belongs to one embedding and
    // not to the file.
    EXPECT_EQ((engine::Color3B{1, 2, 3}), read("panel")->getColor());
}

// Nests three files, with a custom property on the placeholder of each outer level. The property
// "outside" is set before the file whose reading brings up another placeholder, and must still be
// there afterwards. The expected order shows that the inner placeholder's properties are reported
// first.
TEST_F(SubSceneTest, PlaceholderKeepsItsCustomPropertiesWhileOthersAreRead) {
    SceneBuilder inner;
    inner.root("CCNode");
    save("inner.lumora", inner);
    SceneBuilder outer;
    outer.root("CCNode").child("ORVFile").set("inside", integer(1)).set("orvFile", orvFile("inner"));
    save("outer.lumora", outer);
    SceneBuilder scene;
    scene.root("CCNode").child("ORVFile").set("outside", integer(2)).set("orvFile", orvFile("outer"));

    read(scene);

    EXPECT_EQ((std::vector<std::pair<std::string, int>>{{"inside", 1}, {"outside", 2}}), customProperties);
}

// The timeline belongs to the outer file but must be attached to the embedded root.
TEST_F(SubSceneTest, OuterTimelinesAnimateTheEmbeddedRoot) {
    SceneBuilder panel;
    panel.root("CCNode");
    save("panel.lumora", panel);
    SceneBuilder scene;
    const SceneSequence slide = scene.sequence("slide", 1);
    scene.root("CCNode")
        .child("ORVFile")
        .set("position", position(1, 2))
        .set("orvFile", orvFile("panel"))
        .animate(slide, "position", {{0, position(3, 4)}});

    Node* const embedded = read(scene)->getChildren().front();

    // The base value is the position outside the animation. Index 1 is y, which is 2 from the
    // placeholder's (1, 2) and not 4 from the key frame.
    EXPECT_EQ(2,
              reader->getAnimationManager()->getBaseValue(embedded, "position").asValueVector()[1].asInt());
}

// Values that "fade" changes must return to their base when "slide", which does not animate them,
// is run. For the opacity the base is the outer file's 99, neither the panel's 10 nor the key
// frame's 0.
TEST_F(SubSceneTest, OuterTimelinesGiveExposedPropertiesBack) {
    SceneBuilder panel;
    panel.root("CCNode").setExtra("opacity", byte(10)).setExtra("visible", check(false));
    save("panel.lumora", panel);
    SceneBuilder file;
    const SceneSequence fade = file.sequence("fade", 1);
    const SceneSequence slide = file.sequence("slide", 1);
    file.root("CCNode")
        .child("ORVFile")
        .set("position", position(1, 2))
        .set("visible", check(true))
        .set("orvFile", orvFile("panel"))
        .setExtra("opacity", byte(99))
        .setExtra("visible", check(false))
        .animate(fade, "opacity", {{0, byte(0)}})
        .animate(fade, "visible", {{0, check(false)}})
        .animate(slide, "position", {{0, position(3, 4)}});
    const Node* const embedded = read(file)->getChildren().front();

    reader->getAnimationManager()->runAnimations("fade");
    EXPECT_EQ(0, embedded->getOpacity());
    reader->getAnimationManager()->runAnimations("slide");
    EXPECT_EQ(99, embedded->getOpacity());
    EXPECT_TRUE(embedded->isVisible()) << "the placeholder's own value counts";
}

// The placeholder is the root here, so there is no parent in which it could be exchanged; the read
// itself has to return the replacement.
TEST_F(SubSceneTest, MayBeAllThatAFileHas) {
    SceneBuilder panel;
    panel.root("CCLayer").child("CCNode").set("tag", integer(5));
    save("panel.lumora", panel);
    SceneBuilder scene;
    scene.root("ORVFile").set("orvFile", orvFile("panel")).set("tag", integer(7));

    // Held by a counted pointer, since no scene owns the root while step() runs.
    const engine::RefPtr<Node> root = read(scene);
    step();

    ASSERT_TRUE(root);
    EXPECT_EQ(7, root->getTag());
    // The outer file's manager must have followed the exchange and not keep the placeholder as its
    // root.
    EXPECT_EQ(root, reader->getAnimationManager()->getRootNode());
}

// Both files have a script tree and end up with the same node as their root.
TEST_F(SubSceneTest, FileThatIsOnlyAScriptedSceneKeepsPlayingWithoutItsReader) {
    SceneBuilder panel;
    panel.scriptTree("tree", "msg", "hello").root("CCNode");
    save("panel.lumora", panel);
    // Called file because a local named scene would hide the fixture's scene, to which the root is
    // added below.
    SceneBuilder file;
    const SceneSequence slide = file.sequence("slide", 1);
    file.autoPlay(slide).scriptTree("tree", "msg", "hello");
    file.root("ORVFile")
        .set("orvFile", orvFile("panel"))
        .animate(slide, "position", {{0, position(0, 0)}, {1, position(10, 0)}});

    Node* const root = read(file);
    // Two script managers compete for one node in the map, and the outer file's must be the one
    // found.
    EXPECT_EQ(reader->getQuorvelOrvManager(), reader->getQuorvelOrvManagerMapPtr()->at(root));
    // The scene owns the root from here on, so it outlives the reader that is dropped next.
    scene->addChild(root);
    reader = nullptr;
    // Enough steps to pass the last key at 1, where x is 10; the sequence was started by autoPlay.
    step(90);

    EXPECT_EQ(10, root->getPosition().x);
    EXPECT_EQ("slide", ORVAnimationManager::fromNode(root)->getLastCompletedSequenceName());
}

// Only "panel.batchlumora" is saved while "panel.lumora" is asked for, so the reader has to try
// the other ending, and the result must have a batch node.
TEST_F(SubSceneTest, FallsBackOnTheBatchedFile) {
    SceneBuilder panel;
    panel.root("CCNode").set("tag", integer(1));
    save("panel.batchlumora", panel);

    Node* const embedded = read(embedding("panel.lumora"))->getChildren().front();

    EXPECT_EQ("panel.batchlumora", ORVAnimationManager::fromNode(embedded)->getORVFileName());
    EXPECT_TRUE(embedded->getBatchNode());
}

// The outermost scene embeds "middle" under "k1", which embeds "inner" under "k2". A path joins
// the keys with "::", so "k1::k2" from the outside must lead to the same manager as the two single
// steps.
TEST_F(SubSceneTest, ScriptsReachTheScenesInsideByPath) {
    SceneBuilder inner;
    inner.scriptTree("tree", "msg", "hello").root("CCNode");
    save("inner.lumora", inner);
    save("middle.lumora", embedding("inner", "k2").scriptTree("tree", "msg", "hello"));

    read(embedding("middle", "k1").scriptTree("tree", "msg", "hello"));

    QuorvelOrvManager* const outermost = reader->getQuorvelOrvManager();
    QuorvelErrorInfo error;
    QuorvelOrvManager* const middle = outermost->getQuorvelOrvManagerByPath("k1", error);
    ASSERT_TRUE(middle);
    QuorvelOrvManager* const innermost = middle->getQuorvelOrvManagerByPath("k2", error);
    ASSERT_TRUE(innermost);
    EXPECT_EQ(innermost, outermost->getQuorvelOrvManagerByPath("k1::k2", error));
    // Copied into plain pointers to be compared in one go. The innermost manager lists the
    // managers that reach it with the path from each: "k1::k2" from the outermost, "k2" from the
    // middle one and an empty path from itself.
    std::map<std::string, QuorvelOrvManager*> reachedBy;
    for (const auto& [path, manager] : innermost->getRootManagers())
        reachedBy[path] = manager.get();
    EXPECT_EQ(
        (std::map<std::string, QuorvelOrvManager*>{{"k1::k2", outermost}, {"k2", middle}, {"", innermost}}),
        reachedBy);
}

}  // namespace
}  // namespace lumora
