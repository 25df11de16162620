/*
 * Shows screens loaded from scene files and follows them through loading, name lookup, timelines,
 * back keys, a change of parent and scaling. The fixture saves a dialog whose timeline "open" runs
 * on into "close", and noteCompleted collects the names of finished timelines in order. Time
 * passes by frames, with 30 to each half-second timeline. QCoreLayer::_count is compared before
 * and after, to tell whether a screen was really destroyed and not just hidden or detached.
 */
#include "Classes/DarvCore/QCoreLayer.h"

#include "engine/events/Event.h"
#include "engine/label/Label.h"
#include "engine/scene/Layer.h"
#include "tests/Classes/ScreenTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/RecordingBridge.h"

namespace {

using namespace lumora::values;
using engine::Node;
using engine::RefPtr;
using engine::Size;
using lumora::SceneBuilder;
using lumora::SceneNode;
using lumora::SceneSequence;
using lumora::TargetType;

/// A dialog with the half-second timelines "open" and "close", the first chained to the second. Both move its
/// node "box".
class QCoreLayerTest : public ScreenTest {
protected:
    QCoreLayerTest() {
        SceneBuilder dialog;
        const SceneSequence open = dialog.sequence("open", 0.5f);
        const SceneSequence close = dialog.sequence("close", 0.5f);
        open.then(close);
        const SceneNode box =
            dialog.root("QCoreLayer").child("CCNode").member("box", TargetType::DocumentRoot);
        addWalk(open, box, 0.5f);
        addWalk(close, box, 0.5f);
        save("dialog.lumora", dialog);
    }

    Names completed;
    QCoreLayer::CompletionCallback noteCompleted = [this](const std::string& name) {
        completed.push_back(name);
    };
};

TEST_F(QCoreLayerTest, IsMadeOnlyFromScenesOfItsOwn) {
    SceneBuilder plain;
    plain.root("CCLayer");
    save("plain.lumora", plain);
    const RecordingBridge java;

    EXPECT_TRUE(QCoreLayer::Layer("dialog.lumora"));
    EXPECT_FALSE(QCoreLayer::Layer("plain.lumora"));
    EXPECT_FALSE(QCoreLayer::Layer("missing.lumora"));
    // Each attempt to load is reported, including the two that fail.
    ASSERT_EQ(3, java.callsOf("Java_reportLog").size());
    EXPECT_EQ("dialog.lumora", std::get<std::string>(java.calls()[0].arguments[0]));
}

TEST_F(QCoreLayerTest, ScenesThatEmbedEachOtherAreRefused) {
    // Each file names the other, so loading either would go on for ever unless the loop is
    // noticed. The outcome is no layer at all, not one that lacks its inner scene.
    for (const auto& [file, inner] : {std::pair{"a.lumora", "b.lumora"}, {"b.lumora", "a.lumora"}}) {
        SceneBuilder builder;
        builder.root("QCoreLayer").child("ORVFile").set("orvFile", orvFile(inner));
        save(file, builder);
    }
    EXPECT_FALSE(QCoreLayer::Layer("a.lumora"));
}

TEST_F(QCoreLayerTest, FindsTheNodesThatItsSceneNames) {
    SceneBuilder builder;
    const SceneNode root = builder.root("QCoreLayer").member("root", TargetType::DocumentRoot);
    root.child("CCLayer").member("twin", TargetType::DocumentRoot).set("tag", integer(1));
    root.child("CCNode").member("twin", TargetType::DocumentRoot).set("tag", integer(2));
    save("screen.lumora", builder);
    QCoreLayer* const layer = show("screen.lumora");

    ASSERT_TRUE(layer->getByName("twin"));
    // The first node of a name wins.
    EXPECT_EQ(1, layer->getByName("twin")->getTag());
    // The name exists but belongs to a node that is no label, which gives null.
    EXPECT_FALSE(layer->getLabel("twin"));
    // The root does not list itself among its named nodes, and an empty name finds nothing.
    EXPECT_FALSE(layer->hasChileByName("root"));
    EXPECT_FALSE(layer->hasChileByName(""));

    layer->removeChildByTag(1);
    // The name goes with its node, and the second twin does not take its place.
    EXPECT_FALSE(layer->hasChileByName("twin"));
}

TEST_F(QCoreLayerTest, ReportsTheRequiredNodesThatItsSceneLacks) {
    const QCoreLayer* const layer = show("dialog.lumora");
    LogCapture log;
    layer->requireMembers<Node>({"box", "lid"});
    EXPECT_NE(std::string::npos, log.text().find("assertion failed: lid")) << log.text();
    // The report names the file that called requireMembers, so that a missing node can be traced
    // to its screen.
    EXPECT_NE(std::string::npos, log.text().find("QCoreLayerTest.cpp")) << "the caller's place";
    EXPECT_EQ(1, log.lines().size());
    // Emptying the log lets the next count start from zero.
    log.take();
    layer->requireMembers<engine::Label>({"box"});
    EXPECT_EQ(1, log.lines().size()) << "it is no label";
}

TEST_F(QCoreLayerTest, EmbeddedScreensPlayTheirOwnTimelines) {
    SceneBuilder builder;
    const SceneNode root = builder.root("QCoreLayer");
    root.child("ORVFile").member("dialog", TargetType::DocumentRoot).set("orvFile", orvFile("dialog.lumora"));
    save("screen.lumora", builder);
    const int before = QCoreLayer::_count;
    QCoreLayer* const layer = show("screen.lumora");
    // The embedded dialog is a layer of its own, so showing one screen adds two.
    EXPECT_EQ(before + 2, QCoreLayer::_count);
    QCoreLayer* const dialog = layer->getCoreLayer("dialog");
    ASSERT_TRUE(dialog);
    dialog->registerCompletedAniCallBack(noteCompleted);

    // A timeline that the scene does not have is 0 seconds long. The outer screen does not look
    // into the embedded one.
    EXPECT_EQ(0, layer->iAnimTime("open"));
    EXPECT_EQ(0.5f, dialog->iAnimTime("open"));
    dialog->iPlayAnim("open");
    step(15);
    // The box has walked for 15 of the 30 frames. The tolerance allows for a frame more or less.
    EXPECT_NEAR(15, dialog->getByName("box")->getPositionX(), 1.5f);
    step(60);
    // Only "open" was started; "close" follows because the two are chained, and each reports its
    // own end.
    EXPECT_EQ((Names{"open", "close"}), completed);

    layer->removeFromParent();
    step();
    EXPECT_EQ(before, QCoreLayer::_count);
}

TEST_F(QCoreLayerTest, OnlyTheLastCompletionCallbackHears) {
    QCoreLayer* const layer = show("dialog.lumora");
    // The second registration replaces this callback, so calling it is a failure.
    layer->registerCompletedAniCallBack([&](const std::string&) { ADD_FAILURE(); });
    layer->registerCompletedAniCallBack(noteCompleted);
    layer->iPlayAnim("close");
    step(40);
    EXPECT_EQ(Names{"close"}, completed);
}

TEST_F(QCoreLayerTest, LeavesAfterTheTimelineThatPlaysOnce) {
    const int others = QCoreLayer::_count;
    QCoreLayer* const layer = show("dialog.lumora");
    // The screen is to leave when "close" ends, whatever plays first. Since "open" is started
    // right after, "close" comes by way of the chain, in frames 31 to 60.
    layer->iPlayAnimOnce("close");
    layer->iPlayAnim("open");
    // After 40 frames "open" has ended and the screen must still be there. After 70 "close" has
    // ended too, and the screen is gone.
    step(40);
    EXPECT_EQ(others + 1, QCoreLayer::_count);
    step(30);
    EXPECT_EQ(others, QCoreLayer::_count);
}

TEST_F(QCoreLayerTest, CallsBackAfterTheTimelinesLengthEvenIfItWasStopped) {
    int calls = 0;
    QCoreLayer* const layer = show("dialog.lumora");
    layer->iPlayAnim(
        "open", [&](float) { ++calls; }, "key");
    step(15);
    // Another timeline takes over halfway. The callback waits for the length of "open" all the
    // same, and comes exactly once.
    layer->iPlayAnim("close");
    EXPECT_EQ(0, calls);
    step(60);
    EXPECT_EQ(1, calls);
}

TEST_F(QCoreLayerTest, CallbacksMayDestroyTheScreen) {
    const int others = QCoreLayer::_count;
    QCoreLayer* const first = show("dialog.lumora");
    // One screen removes itself from the completion callback and the other from the timed one, so
    // both ways have to survive the loss of their screen.
    first->registerCompletedAniCallBack([&](const std::string&) { first->removeFromParent(); });
    first->iPlayAnim("open");
    QCoreLayer* const second = show("dialog.lumora");
    second->iPlayAnim(
        "open", [&](float) { second->removeFromParent(); }, "key");
    step(40);
    EXPECT_EQ(others, QCoreLayer::_count);
}

/// Counts the back keys that reach it.
class KeyScreen : public QCoreLayer {
public:
    void onKeyBack() override { ++backKeys; }
    int backKeys = 0;
};

TEST_F(QCoreLayerTest, TopScreenKeepsTheBackKeyToItself) {
    RefPtr<KeyScreen> screens[2];
    // The screens are added in order, so the second lies on top of the first.
    for (RefPtr<KeyScreen>& screen : screens) {
        screen = engine::create<KeyScreen>();
        screen->setKeyboardEnabled(true);
        scene->addChild(screen.get());
    }
    step();
    director->getEventDispatcher()->dispatchKeyReleased(engine::KeyCode::menu);
    // The menu key is no back key.
    EXPECT_EQ(0, screens[1]->backKeys);
    director->getEventDispatcher()->dispatchKeyReleased(engine::KeyCode::back);
    EXPECT_EQ(1, screens[1]->backKeys);
    director->getEventDispatcher()->dispatchKeyReleased(engine::KeyCode::back);
    EXPECT_EQ(2, screens[1]->backKeys);
    // The lower screen hears neither of the two keys: the upper one goes on keeping them as long
    // as it is there.
    EXPECT_EQ(0, screens[0]->backKeys);
}

TEST_F(QCoreLayerTest, MovingIsNoLeaving) {
    Names left;
    QCoreLayer* const layer = show("dialog.lumora");
    layer->setCbOnExit([&](const std::string& file, QCoreLayer*) { left.push_back(file); });
    layer->registerCompletedAniCallBack(noteCompleted);
    layer->iPlayAnim("close");
    Node* const other = Node::create();
    scene->addChild(other);

    // Values other than the defaults are set, so that the reset by changeToOtherParent can be
    // seen.
    layer->setLocalZOrder(3);
    layer->setTag(7);
    layer->changeToOtherParent(other);
    EXPECT_EQ(0, layer->getLocalZOrder());
    EXPECT_EQ(Node::invalidTag, layer->getTag());
    step(40);
    EXPECT_EQ(other, layer->getParent());
    // The timeline was started before the move and still runs to its end under the new parent,
    // while the exit callback stays silent.
    EXPECT_EQ(Names{"close"}, completed);
    EXPECT_EQ(Names{}, left);

    layer->removeFromParent();
    EXPECT_EQ(Names{"dialog.lumora"}, left);
}

TEST_F(QCoreLayerTest, FitsTheDesignToTheScreen) {
    struct Fitted {
        float scaleX;
        float scaleY;
        Size size;
        // Exact comparison works because the ratios 720 / 640 = 1.125 and 1420 / 1136 = 1.25 have
        // exact float values.
        bool operator==(const Fitted&) const = default;
    };
    const Size design(640, 1136);
    // Each call takes a new view and a new layer. The odd scale of 3 and the size of 100 by 200
    // show which values an operation has written and which it left alone.
    const auto fit = [&](const Size& screen, auto operation) {
        director->setView(engine::View::create(screen));
        const RefPtr<engine::Layer> layer = engine::Layer::create();
        layer->setScale(3);
        layer->setContentSize({100, 200});
        operation(layer.get(), design);
        return Fitted{layer->getScaleX(), layer->getScaleY(), layer->getContentSize()};
    };
    const Size wide(720, 1136);
    const Size high(640, 1420);
    const Fitted unchanged{3, 3, {100, 200}};

    // A wider screen scales by the width and sets only the width of the content; a higher one does
    // the same with the height. A screen of the design's own shape counts as wide, with a scale of
    // 1.
    EXPECT_EQ((Fitted{1.125f, 1.125f, {720, 200}}), fit(wide, QCoreLayer::SmartScaleHeight));
    EXPECT_EQ((Fitted{1.25f, 1.25f, {100, 1420}}), fit(high, QCoreLayer::SmartScaleHeight));
    EXPECT_EQ((Fitted{1, 1, {640, 200}}), fit(design, QCoreLayer::SmartScaleHeight));
    EXPECT_EQ((Fitted{1.125f, 1.125f, {720, 200}}), fit(wide, QCoreLayer::SmartScaleWidth));
    // This one knows only the width, so a higher screen changes nothing.
    EXPECT_EQ(unchanged, fit(high, QCoreLayer::SmartScaleWidth));
    // Here the scale is applied along one axis, and the other is set to 1.
    EXPECT_EQ((Fitted{1.125f, 1, {720, 200}}), fit(wide, QCoreLayer::SmartScaleHeightMap));
    EXPECT_EQ(unchanged, fit(high, QCoreLayer::SmartScaleHeightMap));
    EXPECT_EQ((Fitted{1.125f, 1, {720, 200}}), fit(wide, QCoreLayer::SmartScaleHeightNodeAds));
    EXPECT_EQ((Fitted{1, 1.25f, {100, 1420}}), fit(high, QCoreLayer::SmartScaleHeightNodeAds));

    // The start of -1 tells an answer of 0 from no answer.
    int applied = -1;
    float ratio = 0;
    const auto askRatio = [&](engine::Layer* layer, const Size& size) {
        ratio = QCoreLayer::SmartScaleHeightMapRatio(layer, size, &applied);
    };
    // The ratio is only reported: the layer itself keeps its scale and size.
    EXPECT_EQ(unchanged, fit(wide, askRatio));
    EXPECT_EQ(1.125f, ratio);
    EXPECT_EQ(1, applied);
    fit(high, askRatio);
    EXPECT_EQ(1, ratio);
    EXPECT_EQ(0, applied);
}

}  // namespace
