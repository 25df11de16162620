#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using namespace values;

/// A scene and one embedded in it. In each, sequence 0 moves the root by 100 points and sequence 1 by 200
/// points in a second.
class TimelineOperationsTest : public ScriptTest {
protected:
    TimelineOperationsTest() {
        SceneBuilder builder;
        const SceneSequence near = builder.sequence("near", 1);
        const SceneSequence far = builder.sequence("far", 1);
        builder.root("CCNode")
            .animate(near, "position", {{0, position(0, 0)}, {1, position(100, 0)}})
            .animate(far, "position", {{0, position(0, 0)}, {1, position(200, 0)}});
        outer = show(manager.get(), builder);
        inner = show(panel, builder);
    }
    /// Adds the scene, and gives the manager its timelines.
    engine::Node* show(QuorvelOrvManager* owner, const SceneBuilder& builder) {
        engine::Node* const root = read(builder);
        scene->addChild(root);
        owner->setORVAnimationManager(reader->getAnimationManager());
        return root;
    }

    QuorvelOrvManager* const panel = addSubScene("panel");
    engine::Node* outer;
    engine::Node* inner;
};

TEST_F(TimelineOperationsTest, PlaysAndStopsTimelines) {
    call("playTimeLine('b', ' 1 far')");
    call("playSuborvTimeLine('b', 'panel', '0')");
    step(1, 0.5f);
    EXPECT_EQ(outer->getPositionX(), 100);
    EXPECT_EQ(inner->getPositionX(), 50);

    call("stopTimeLine('b')");
    step(1, 0.25f);
    EXPECT_EQ(outer->getPositionX(), 100);
    EXPECT_EQ(inner->getPositionX(), 75);
    call("stopSuborvTimeLine('b', 'panel')");
    step(1, 0.25f);
    EXPECT_EQ(inner->getPositionX(), 75);
    call("playTimeLine('b', 'far')");
    step(1, 0.5f);
    EXPECT_EQ(outer->getPositionX(), 100) << "the text is no number";
    EXPECT_EQ(takeErrors(), "");
}

TEST_F(TimelineOperationsTest, ReportsAMissingSceneUnlessItIsToStop) {
    call("playSuborvTimeLine('b', 'cellar', '0')");
    EXPECT_EQ(takeErrors(), "b 2 找不到这个路径[cellar]对应的orv文件\n");
    call("stopSuborvTimeLine('b', 'cellar')");
    EXPECT_EQ(takeErrors(), "");
}

}  // namespace
}  // namespace lumora
