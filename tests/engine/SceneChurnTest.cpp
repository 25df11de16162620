/*
 * Puts a pool of ten nodes through random changes and checks after each frame that nodes run
 * exactly when they hang in the scene. `change` makes one random change; the callbacks it sets off
 * call maybeChange, which may start another inside it. `depth` counts this nesting and stops it at
 * three. The choices come from one generator that the test seeds, so a failing seed can be
 * replayed.
 */
#include <random>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/events/EventListener.h"
#include "engine/scene/Node.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// Changes the tree, timers, actions and listeners at random, both from outside and from within every
/// callback that those changes trigger.
class SceneChurnTest : public EngineTest {
protected:
    class Churner : public Node {
    public:
        explicit Churner(SceneChurnTest* test) : test_(test) {}

        void onEnter() override {
            test_->maybeChange(this);
            Node::onEnter();
            test_->maybeChange(this);
        }
        void onExit() override {
            test_->maybeChange(this);
            Node::onExit();
            test_->maybeChange(this);
        }
        void update(float) override { called(); }

        void called() {
            // Timers, actions and listeners may reach a node only while it is in the scene.
            EXPECT_TRUE(isRunning());
            test_->calls++;
            test_->maybeChange(this);
        }

    protected:
        // Passes null because a dying node must not be picked and retained again.
        ~Churner() override { test_->maybeChange(nullptr); }

    private:
        SceneChurnTest* test_;
    };

    int below(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    const RefPtr<Churner>& anyNode() { return nodes[static_cast<size_t>(below(10))]; }

    void maybeChange(Churner* node) {
        // A quarter of the calls lead to a change, and half of those aim at `node` if there is
        // one.
        if (depth < 3 && below(4) == 0)
            change(below(2) ? node : nullptr);
    }

    void change(Churner* wanted) {
        depth++;
        // Holds both nodes for the whole call, since a nested change may replace their entries in
        // `nodes` or remove them from their parents.
        const RefPtr<Churner> node = wanted ? RefPtr<Churner>(wanted) : anyNode();
        const RefPtr<Churner> other = anyNode();
        // Captures a bare pointer, so that pending timers, actions and listeners do not keep the
        // node alive: they have to end with it.
        const auto call = [raw = node.get()] { raw->called(); };
        // There are only three keys, so that calls often meet a timer of the same name.
        const std::string key(1, static_cast<char>('a' + below(3)));
        const float seconds = 0.01f * static_cast<float>(below(3));
        switch (below(14)) {
            case 0:
            case 1:
            case 2:
                node->removeFromParentAndCleanup(below(2));
                // A change made during onExit may already have put the node under another parent.
                if (!node->getParent())
                    other->addChild(node.get(), below(3) - 1);
                break;
            case 3:
                node->removeFromParent();
                break;
            case 4:
                node->removeAllChildren();
                break;
            case 5:
                node->schedule([=](float) { call(); }, seconds, 2, seconds, key);
                break;
            case 6:
                node->unschedule(key);
                break;
            case 7:
                node->scheduleUpdateWithPriority(below(3));
                break;
            case 8:
                node->unscheduleAllCallbacks();
                break;
            case 9:
                node->runAction(Sequence::create({DelayTime::create(seconds),
                                                  Spawn::create({CallFunc::create(call), Show::create()}),
                                                  CallFunc::create([this] { maybeChange(nullptr); })}));
                break;
            case 10:
                node->stopAllActions();
                break;
            case 11:
                director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(
                    EventListenerCustom::create("churn", [=](EventCustom*) { call(); }), node.get());
                break;
            case 12:
                director->getEventDispatcher()->dispatchCustomEvent("churn");
                break;
            case 13:
                // The replaced node lives on if a parent still holds it.
                nodes[static_cast<size_t>(below(10))] = adopt(new Churner(this));
                break;
        }
        depth--;
    }

    static void expectRunning(const Node& node, bool running) {
        EXPECT_EQ(node.isRunning(), running);
        for (const Node* child : node.getChildren()) {
            EXPECT_EQ(child->getParent(), &node);
            expectRunning(*child, running);
        }
    }

    std::mt19937 random;
    std::vector<RefPtr<Churner>> nodes;
    int depth = 0;
    int calls = 0;
};

TEST_F(SceneChurnTest, NodesRunExactlyWhileTheyHangInTheScene) {
    for (unsigned seed = 0; seed < 300 && !HasFailure(); seed++) {
        SCOPED_TRACE(seed);
        random.seed(seed);
        // At 3 maybeChange does nothing, so no callback picks from `nodes` before it has its ten
        // entries.
        depth = 3;
        for (int i = 0; i < 10; i++)
            nodes.push_back(adopt(new Churner(this)));
        depth = 0;
        for (int frame = 0; frame < 50; frame++) {
            if (!nodes[0]->getParent())
                scene->addChild(nodes[0].get());
            for (int i = 0; i < 5; i++)
                change(nullptr);
            step();
            expectRunning(*scene, true);
            for (const RefPtr<Churner>& node : nodes) {
                if (!node->getParent())
                    expectRunning(*node, false);
            }
        }
        depth = 3;
        scene->removeAllChildren();
        // Empties `nodes` before its entries die, so that destructors do not meet a half-cleared
        // vector.
        std::exchange(nodes, {}).clear();
        // One more frame gives any callback left behind by a dead node the chance to show itself.
        step();
    }
    // Guards against a test that passes because hardly a callback ran.
    EXPECT_GT(calls, 1000);
}

}  // namespace
}  // namespace engine
