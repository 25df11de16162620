/*
 * Checks the scene graph node: transforms, cascading colours, child order, life cycle, timers and
 * components. Probe nodes write each enter, exit, update, draw and destruction into a diary shared
 * by the fixture, and the tests compare that diary with the expected order. Hooks on the probes
 * let a test change the tree in the middle of such a call. Stepping the director runs frames,
 * which drive timers, actions and drawing and let removed nodes be released.
 */
#include "engine/scene/Node.h"

#include <gmock/gmock.h>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionTransform.h"
#include "engine/scene/Component.h"
#include "engine/schedule/Scheduler.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

using testing::ElementsAre;

constexpr float epsilon = 1e-3f;

void expectNear(Vec2 actual, Vec2 expected) {
    EXPECT_NEAR(actual.x, expected.x, epsilon);
    EXPECT_NEAR(actual.y, expected.y, epsilon);
}

/// A node that records its life cycle calls and runs the test's hooks from them.
class ProbeNode : public Node {
public:
    static ProbeNode* create(std::string_view name, std::vector<std::string>* diary) {
        auto* const node = engine::create<ProbeNode>();
        node->setName(name);
        // write() uses this pointer unchecked, so probes have to be made here and the diary has to
        // outlive them.
        node->diary_ = diary;
        return node;
    }

    void onEnter() override {
        // This hook runs before the base class has done any of its entering work.
        if (beforeEntering)
            beforeEntering();
        // The base call enters the children, so their diary lines come before this node's own.
        Node::onEnter();
        write("enter");
        if (whenEntered)
            whenEntered();
    }
    void onExit() override {
        // The line and the hook come before the base call, which passes the exit on to the
        // children. A parent therefore writes its exit before its children do, the reverse of
        // entering.
        write("exit");
        if (whenLeaving)
            whenLeaving();
        Node::onExit();
    }
    void update(float) override {
        write("update");
        if (whenUpdated)
            whenUpdated();
    }
    void draw(Renderer*, const Mat4&, uint32_t) override {
        write("draw");
        if (whenDrawn)
            whenDrawn();
    }

    std::function<void()> beforeEntering;
    std::function<void()> whenEntered;
    std::function<void()> whenLeaving;
    std::function<void()> whenUpdated;
    std::function<void()> whenDrawn;

protected:
    // The Node base still exists while this body runs, so the name can be read. Children are
    // released after it, so a parent's last line precedes theirs.
    ~ProbeNode() override { write("gone"); }

private:
    void write(const char* what) { diary_->push_back(getName() + " " + what); }

    std::vector<std::string>* diary_ = nullptr;
};

class NodeTest : public EngineTest {
protected:
    ProbeNode* probe(std::string_view name) { return ProbeNode::create(name, &diary); }

    std::vector<std::string> diary;
};

TEST_F(NodeTest, StaysLeanEnoughForThousands) {
    // The limit is in bytes. A new member that pushes Node past it fails here.
    EXPECT_LE(sizeof(Node), 450u);
}

// ---- Transforms

TEST_F(NodeTest, PlacesItsContentInTheParent) {
    struct Case {
        const char* name;
        std::function<void(Node&)> change;
        Vec2 lowerLeft;
        Vec2 upperRight;
    };
    // A node of 20 x 10 points at (100, 50).
    const Case cases[] = {
        {"plain", [](Node&) {}, {100, 50}, {120, 60}},
        {"centred",
         [](Node& n) {
             // Half of the size, 10 x 5, now lies on each side of (100, 50).
             n.setAnchorPoint({0.5f, 0.5f});
         },
         {90, 45},
         {110, 55}},
        {"turned clockwise", [](Node& n) { n.setRotation(90); }, {100, 50}, {110, 30}},
        {"scaled about the centre",
         [](Node& n) {
             // The half sizes 10 and 5 grow to 20 and 20 around (100, 50).
             n.setAnchorPoint({0.5f, 0.5f});
             n.setScale(2, 4);
         },
         {80, 30},
         {120, 70}},
        {"ignored anchor still is the centre of scaling",
         [](Node& n) {
             // The lower left corner would be at (100, 50), so the centre is (110, 55). Doubling
             // the half sizes to 20 x 10 gives (90, 45) and (130, 65).
             n.setAnchorPoint({0.5f, 0.5f});
             n.setIgnoreAnchorPointForPosition(true);
             n.setScale(2);
         },
         {90, 45},
         {130, 65}},
        {"leaning right", [](Node& n) { n.setSkewX(45); }, {100, 50}, {130, 60}},
        {"y axis turned alone", [](Node& n) { n.setRotationSkewX(90); }, {100, 50}, {130, 50}},
        {"turned about the x axis",
         [](Node& n) {
             // Half a turn about the x axis flips y, so the upper edge at +10 goes to -10.
             n.setRotation3D({180, 0, 0});
         },
         {100, 50},
         {120, 40}},
    };
    // A clockwise quarter turn maps (x, y) to (y, -x), so the corner (20, 10) lands at (100 + 10,
    // 50 - 20). A skew of 45 degrees moves it right by its height of 10. Turning just the y axis
    // by 90 degrees lays that height along x, giving 100 + 20 + 10.
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Node* const node = Node::create();
        node->setContentSize({20, 10});
        node->setPosition(100, 50);
        each.change(*node);
        expectNear(node->getNodeToParentTransform().transformPoint(Vec2(0, 0)), each.lowerLeft);
        expectNear(node->getNodeToParentTransform().transformPoint(Vec2(20, 10)), each.upperRight);
    }
}

TEST_F(NodeTest, ConvertsBetweenSpacesWithoutAVisit) {
    Node* const parent = Node::create();
    Node* const child = Node::create();
    scene->addChild(parent);
    parent->addChild(child);
    parent->setScale(2);
    child->setContentSize({10, 10});
    child->setAnchorPoint({0.5f, 0.5f});
    child->setPosition(30, 40);

    expectNear(child->convertToWorldSpaceAR({}), {60, 80});
    // No frame runs between the move and the next check, so the child's world transform has to
    // follow the parent on demand.
    parent->setPosition(100, 0);
    expectNear(child->convertToWorldSpaceAR({}), {160, 80});
    // The point is the child's anchor, which is (5, 5) from its corner. Two units further in the
    // world are one in the child, because the parent doubles its size.
    expectNear(child->convertToNodeSpace({160, 80}), {5, 5});
    expectNear(child->convertToNodeSpaceAR({162, 80}), {1, 0});
}

TEST_F(NodeTest, FindsPointsAgainOnceItGrewFromNothing) {
    Node* const node = Node::create();
    scene->addChild(node);
    // A scale of zero has no inverse transform. Nothing computed in that state may be kept once
    // the action has set the scale to 2.
    node->setScale(0);
    node->runAction(ScaleTo::create(0, 2));
    step();
    expectNear(node->convertToNodeSpace({10, 20}), {5, 10});
}

// ---- Colour

TEST_F(NodeTest, CascadesOpacityAndColourWhereSwitchedOn) {
    Node* const parent = Node::create();
    Node* const child = Node::create();
    parent->addChild(child);
    parent->setOpacity(128);
    parent->setColor({255, 0, 100});
    // Cascading is off so far, so the parent's 128 does not reach the child.
    EXPECT_EQ(child->getDisplayedOpacity(), 255);

    parent->setCascadeOpacityEnabled(true);
    parent->setCascadeColorEnabled(true);
    child->setOpacity(128);
    // 128 * 128 / 255 is 64.25, which is cut to 64. The child's own opacity stays at 128.
    EXPECT_EQ(child->getDisplayedOpacity(), 64);
    EXPECT_EQ(child->getDisplayedColor(), (Color3B{255, 0, 100}));
    EXPECT_EQ(child->getOpacity(), 128);

    // The node inherits the colours of its new parent.
    const RefPtr<Node> holder(child);
    // Removal gives up the parent's reference, so the holder keeps the child alive until the scene
    // takes it.
    child->removeFromParent();
    scene->addChild(child);
    EXPECT_EQ(child->getDisplayedOpacity(), 128);
    EXPECT_EQ(child->getDisplayedColor(), Color3B::white);

    // The first child has moved away, so the new one is at the front. It takes on the cascaded
    // opacity when it is added, without a later change to the parent.
    parent->addChild(Node::create());
    EXPECT_EQ(parent->getChildren().front()->getDisplayedOpacity(), 128);
    parent->setCascadeOpacityEnabled(false);
    EXPECT_EQ(parent->getChildren().front()->getDisplayedOpacity(), 255);
}

// ---- Children

TEST_F(NodeTest, DrawsChildrenByZThenArrivalAndItselfBeforeZ0) {
    ProbeNode* const parent = probe("parent");
    ProbeNode* const moved = probe("moved");
    scene->addChild(parent);
    parent->addChild(moved, 5);
    parent->addChild(probe("a"), 1);
    parent->addChild(probe("b"), 1);
    parent->addChild(probe("below"), -1);
    parent->addChild(probe("zero"));
    // Changing the order counts as a new arrival. The node was added first but is now drawn after
    // a and b, which have the same z.
    moved->setLocalZOrder(1);

    // Drops the entries written on entering, so that the diary holds a single frame.
    diary.clear();
    step();
    EXPECT_THAT(diary,
                ElementsAre("below draw", "parent draw", "zero draw", "a draw", "b draw", "moved draw"));
}

TEST_F(NodeTest, KeepsZAndTagWhenAddedPlainly) {
    Node* const node = Node::create();
    node->setLocalZOrder(7);
    node->setTag(3);
    // Adding without a z or tag must not reset the values set before.
    scene->addChild(node);
    EXPECT_EQ(node->getLocalZOrder(), 7);
    EXPECT_EQ(scene->getChildByTag(3), node);
}

TEST_F(NodeTest, RefusesChildrenThatWouldBreakTheTree) {
    Node* const parent = Node::create();
    Node* const child = Node::create();
    parent->addChild(child);
    scene->addChild(parent);

    scene->addChild(nullptr);
    // The child already has a parent, so the call must change nothing, not even the name.
    scene->addChild(child, 2, "stolen");
    parent->removeFromParentAndCleanup(false);
    // This would make the parent a child of its own child. It is refused even though the parent is
    // detached, so the scene can take the parent back next.
    child->addChild(parent);
    scene->addChild(parent);
    EXPECT_EQ(child->getParent(), parent);
    EXPECT_EQ(child->getName(), "");
    EXPECT_EQ(scene->getChildrenCount(), 1u);
    EXPECT_EQ(child->getChildrenCount(), 0u);
}

TEST_F(NodeTest, ChildrenThatOutliveTheParentForgetIt) {
    const RefPtr<Node> child(Node::create());
    {
        // The parent is destroyed at the end of this block while the child lives on through its
        // holder.
        const RefPtr<Node> parent = adopt(new Node());
        parent->addChild(child.get());
    }
    EXPECT_EQ(child->getParent(), nullptr);
    scene->addChild(child.get());
    EXPECT_EQ(child->getParent(), scene.get());
}

TEST_F(NodeTest, KnowsWhichOfTwoCoversTheOther) {
    Node* const low = Node::create();
    Node* const high = Node::create();
    Node* const behindHigh = Node::create();
    Node* const inLow = Node::create();
    scene->addChild(high, 2);
    scene->addChild(low, 1);
    high->addChild(behindHigh, -1);
    // Local z orders siblings only, so even 100 does not lift this node above high.
    low->addChild(inLow, 100);

    // In drawing order, back to front.
    const Node* const drawn[] = {scene.get(), low, inLow, behindHigh, high};
    // Each pair is compared in both directions and each node with itself. The relation has to be
    // strict, because i > j is false for equal indices.
    for (size_t i = 0; i < std::size(drawn); i++) {
        for (size_t j = 0; j < std::size(drawn); j++)
            EXPECT_EQ(drawn[i]->isDrawnAfter(*drawn[j]), i > j) << i << " and " << j;
    }
    // The global z outranks the tree order, in which low came before high.
    low->setGlobalZOrder(1);
    EXPECT_TRUE(low->isDrawnAfter(*high));
}

// ---- Life cycle

TEST_F(NodeTest, EntersAndLeavesWithTheWholeSubtree) {
    ProbeNode* const parent = probe("parent");
    ProbeNode* const child = probe("child");
    parent->addChild(child);
    // A leaving node must still be able to reach its parent.
    child->whenLeaving = [=] { EXPECT_EQ(child->getParent(), parent); };
    EXPECT_FALSE(child->isRunning());

    scene->addChild(parent);
    EXPECT_TRUE(child->isRunning());
    scene->removeChild(parent);
    EXPECT_FALSE(child->isRunning());
    step();
    EXPECT_THAT(diary, ElementsAre("child enter", "parent enter", "parent exit", "child exit", "parent gone",
                                   "child gone"));
}

TEST_F(NodeTest, TimersAndActionsWaitUntilItEnters) {
    const RefPtr<Node> node(Node::create());
    float waited = 0;
    int calls = 0;
    node->schedule([&](float dt) { waited += dt; }, "time");
    node->scheduleOnce([&](float) { calls++; }, 0.5f, "once");
    node->runAction(CallFunc::create([&] { calls += 10; }));
    // Three seconds would be more than enough for the timer of half a second, yet none of this
    // time may count.
    step(3, 1);
    EXPECT_EQ(waited, 0);

    scene->addChild(node.get());
    step(1, 0.4f);
    EXPECT_FLOAT_EQ(waited, 0.4f);
    EXPECT_EQ(calls, 10);
    // The timer fires at 0.4 + 0.1 = 0.5 seconds after entering. The 10 came from the action.
    step(1, 0.1f);
    EXPECT_EQ(calls, 11);
}

TEST_F(NodeTest, TimersArmedAtTheSchedulerFollowTheNodeToo) {
    struct Delegate {
        virtual ~Delegate() = default;
    };
    // The Node base is at a different address than the complete object.
    struct Mixed : Delegate, Node {};
    auto* const node = engine::create<Mixed>();
    int calls = 0;
    Scheduler* const scheduler = director->getScheduler();
    // The scheduler gets a pointer to the complete object, while the node asks with its own base
    // address. Both must lead to the same timer, or it would not be paused and removed with the
    // node.
    scheduler->schedule([&](float) { calls++; }, node, 0, false, "tick");
    EXPECT_TRUE(static_cast<Node*>(node)->isScheduled("tick"));
    const RefPtr<Node> holder(node);
    step();
    EXPECT_EQ(calls, 0);
    scene->addChild(node);
    step();
    EXPECT_EQ(calls, 1);
    node->removeFromParent();
    EXPECT_FALSE(scheduler->isScheduled("tick", node));
}

TEST_F(NodeTest, RemovalWithoutCleanupKeepsTimersForTheNextTime) {
    const RefPtr<Node> layer(Node::create());
    Node* const child = Node::create();
    int kept = 0;
    layer->addChild(child);
    child->schedule([&](float) { kept++; }, "tick");
    scene->addChild(layer.get());
    step(2);
    layer->removeFromParentAndCleanup(false);
    step(5);
    // The five frames outside the scene add nothing to the two before.
    EXPECT_EQ(kept, 2);
    scene->addChild(layer.get());
    step();
    EXPECT_EQ(kept, 3);

    // Plain removal cleans up the whole subtree, so the child's timer is gone although just its
    // layer was removed.
    layer->removeFromParent();
    scene->addChild(layer.get());
    step();
    EXPECT_EQ(kept, 3);
    EXPECT_FALSE(child->isScheduled("tick"));
}

TEST_F(NodeTest, RunsOnceEnteredByHand) {
    const RefPtr<Node> node(Node::create());
    int calls = 0;
    node->schedule([&](float) { calls++; }, "tick");
    // The node has no parent, so calling onEnter() is enough to start its timers, and onExit()
    // stops them.
    node->onEnter();
    step();
    EXPECT_EQ(calls, 1);
    node->onExit();
    step();
    EXPECT_EQ(calls, 1);
}

TEST_F(NodeTest, UserObjectMayStillAskForTheEndOfActions) {
    struct Guard : RefCounted {
        explicit Guard(Node* node) : node(node) {}
        // This runs while the node itself is being destroyed, so stopAllActions() has to work at
        // that point.
        ~Guard() override { node->stopAllActions(); }
        Node* node;
    };
    Node* const node = new Node();
    node->runAction(CallFunc::create([] { FAIL(); }));
    node->setUserObject(adopt(new Guard(node)).get());
    node->release();
    step();
}

TEST_F(NodeTest, ComponentsEnterAndLeaveWithTheirOwner) {
    struct Counter : Component {
        void onEnter() override { entered++; }
        void onExit() override { left++; }
        int entered = 0;
        int left = 0;
    };
    const RefPtr<Counter> component = adopt(new Counter());
    component->setName("counter");
    Node* const node = Node::create();
    EXPECT_TRUE(node->addComponent(component.get()));
    // A component that already has an owner is refused by a second one.
    EXPECT_FALSE(scene->addComponent(component.get()));
    EXPECT_EQ(node->getComponent("counter"), component.get());

    scene->addChild(node);
    EXPECT_EQ(component->entered, 1);
    EXPECT_TRUE(node->removeComponent("counter"));
    EXPECT_EQ(component->left, 1);
    EXPECT_EQ(component->getOwner(), nullptr);
}

// ---- Callbacks that change the tree while the engine traverses it

TEST_F(NodeTest, MayRemoveItselfItsParentAndSiblingsFromAnyCallback) {
    using Hook = std::function<void()> ProbeNode::*;
    // Each hook is a pointer to a member of ProbeNode, so one loop body covers every pairing of
    // callback and victim.
    const Hook hooks[] = {&ProbeNode::beforeEntering, &ProbeNode::whenEntered, &ProbeNode::whenLeaving,
                          &ProbeNode::whenUpdated, &ProbeNode::whenDrawn};
    for (const Hook hook : hooks) {
        for (const char* victim : {"self", "parent", "sibling", "everything"}) {
            SCOPED_TRACE(victim);
            ProbeNode* const parent = probe("parent");
            ProbeNode* const first = probe("first");
            ProbeNode* const self = probe("self");
            // self has a sibling on either side, so a removal can hit entries that the traversal
            // has passed as well as those to come.
            for (ProbeNode* node : {first, self, probe("last")}) {
                parent->addChild(node);
                node->scheduleUpdate();
            }
            // The flag lets the hook act just once, since updates and draws repeat and a removal
            // may call it again. It captures variables of this round by reference, so the probes
            // have to be gone before the round ends.
            self->*hook = [&, once = false]() mutable {
                if (std::exchange(once, true))
                    return;
                if (victim == std::string_view("self"))
                    self->removeFromParent();
                else if (victim == std::string_view("parent"))
                    parent->removeFromParent();
                else if (victim == std::string_view("sibling"))
                    first->removeFromParent();
                else
                    scene->removeAllChildren();
                // An insertion during the same traversal also changes the scene's list of
                // children.
                scene->addChild(Node::create());
            };
            scene->addChild(parent);
            step(2);
            // For the leaving hook this is the call that sets it off.
            scene->removeAllChildren();
            step();
            EXPECT_EQ(std::count(diary.begin(), diary.end(), "self exit"), 1);
            EXPECT_EQ(std::count(diary.begin(), diary.end(), "self gone"), 1);
            EXPECT_EQ(std::count(diary.begin(), diary.end(), "last gone"), 1);
            diary.clear();
        }
    }
}

TEST_F(NodeTest, MayMoveToAnotherParentWhileItLeaves) {
    ProbeNode* const mover = probe("mover");
    Node* const home = Node::create();
    scene->addChild(mover);
    scene->addChild(home);
    mover->scheduleUpdate();
    // The node finds a new parent from inside the exit that its removal caused.
    mover->whenLeaving = [&] {
        mover->removeFromParentAndCleanup(false);
        home->addChild(mover);
    };
    // When the hook returns, this outer removal must not detach the node from its new home or
    // clean up its update timer. The later update and draw entries show both.
    mover->removeFromParent();
    step();
    EXPECT_THAT(diary, ElementsAre("mover enter", "mover exit", "mover enter", "mover update", "mover draw"));
    // The hook refers to local variables and would move the node again, so it must not run when
    // the scene is taken down.
    mover->whenLeaving = nullptr;
}

TEST_F(NodeTest, ChildAddedWhileEnteringIsEnteredOnce) {
    ProbeNode* const parent = probe("parent");
    ProbeNode* const first = probe("first");
    parent->addChild(first);
    // The parent is going through its children at this moment. The newcomer has to be entered by
    // that pass or by addChild(), not by both.
    first->whenEntered = [&] { parent->addChild(probe("late")); };
    scene->addChild(parent);
    EXPECT_THAT(diary, ElementsAre("first enter", "late enter", "parent enter"));
}

}  // namespace
}  // namespace engine
