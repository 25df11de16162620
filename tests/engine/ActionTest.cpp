/*
 * Runs timed actions on nodes in a scene and checks when they start, update and stop, and which
 * values the nodes pass through. Recording actions and one-letter callbacks append to one string
 * in the fixture, so the order of calls across several actions can be compared as text. Time moves
 * through step(), which takes a number of frames and optionally the seconds per frame; a test
 * starts an action, steps and then compares.
 */
#include <functional>
#include <string>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/actions/ActionTween.h"
#include "engine/sprite/ActionProgress.h"
#include "engine/sprite/ProgressTimer.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// An action that records the calls it receives.
class Recorder : public ActionInterval {
public:
    // The callbacks write through record_ unchecked and it is null until set here, so a Recorder
    // has to come from create(), and the string has to outlive it.
    static Recorder* create(float duration, std::string name, std::string* record) {
        auto* recorder = engine::create<Recorder>(duration);
        recorder->name_ = std::move(name);
        recorder->record_ = record;
        return recorder;
    }
    bool init(float duration) { return initWithDuration(duration); }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        *record_ += name_ + "(";
    }
    // Writes 1 for a progress of exactly 1; a last update that falls short of it or goes beyond it
    // shows as a dot.
    void update(float progress) override { *record_ += progress == 1 ? "1" : "."; }
    void stop() override {
        ActionInterval::stop();
        *record_ += ")";
    }

private:
    std::string name_;
    std::string* record_ = nullptr;
};

class TweenNode : public Node, public ActionTweenDelegate {
public:
    static TweenNode* create() { return engine::create<TweenNode>(); }
    void updateTweenAction(float value, const std::string& key) override { values[key] = value; }
    std::map<std::string, float> values;
};

class ActionTest : public EngineTest {
protected:
    ActionTest() { scene->addChild(node); }

    CallFunc* note(char letter) {
        return CallFunc::create([=, this] { record += letter; });
    }

    // The length of a frame when step() is given no time, so an action of n * frame lasts n steps.
    static constexpr float frame = 1.0f / 60;
    Node* const node = Node::create();
    std::string record;
};

TEST_F(ActionTest, AnActionOfSomeFramesGetsAsManyUpdates) {
    for (const int frames : {1, 3, 7, 600}) {
        record.clear();
        // The bracket must close after exactly this many frames: 3 frames give (..1). The two
        // extra frames would show a late update, and with 600 frames the rounding errors of the
        // summed frame times have room to add up.
        node->runAction(Recorder::create(static_cast<float>(frames) * frame, "", &record));
        step(frames + 2);
        EXPECT_EQ(record, "(" + std::string(frames - 1, '.') + "1)");
    }
}

TEST_F(ActionTest, WithoutDurationThereIsOneUpdate) {
    for (const float duration : {0.0f, -1.0f}) {
        record.clear();
        node->runAction(Recorder::create(duration, "", &record));
        // The action starts inside runAction(), but its single update waits for the next frame.
        EXPECT_EQ(record, "(");
        step(3);
        EXPECT_EQ(record, "(1)");
    }
}

TEST_F(ActionTest, ValuesMoveFromWhereTheNodeIsAndEndExactly) {
    struct Case {
        const char* name;
        RefPtr<Action> action;
        std::function<float(const Node*)> value;
        float halfway;
        float end;
    };
    node->setPosition(0.1f, 0.3f);
    node->setScale(2, 4);
    node->setSkewX(10);
    node->setOpacity(200);
    node->setColor({0, 200, 100});
    // Halfway values lie midway between the state set above and the target: x goes from 0.1 to 0.7
    // and passes 0.4. Opacity is cut to a whole number, so 200 to 99 gives 149.5 and reads 149.
    // The eased fade overshoots on its way and has to stay at 255 instead of wrapping round to a
    // small value.
    const Case cases[] = {
        {"move x", MoveTo::create(1, {0.7f, 5}), [](auto* n) { return n->getPositionX(); }, 0.4f, 0.7f},
        {"scale x", ScaleTo::create(1, 3), [](auto* n) { return n->getScaleX(); }, 2.5f, 3},
        {"scale y", ScaleTo::create(1, 3, 8), [](auto* n) { return n->getScaleY(); }, 6, 8},
        {"scale by", ScaleBy::create(1, 0.5f), [](auto* n) { return n->getScaleY(); }, 3, 2},
        {"skew", SkewTo::create(1, 20, 0), [](auto* n) { return n->getSkewX(); }, 15, 20},
        {"fade to", FadeTo::create(1, 99), [](auto* n) { return float(n->getOpacity()); }, 149, 99},
        {"fade in", FadeIn::create(1), [](auto* n) { return float(n->getOpacity()); }, 227, 255},
        {"fade out", FadeOut::create(1), [](auto* n) { return float(n->getOpacity()); }, 100, 0},
        {"tint", TintTo::create(1, 0, 0, 0), [](auto* n) { return float(n->getColor().g); }, 100, 0},
        {"ease beyond the end", EaseBackOut::create(FadeIn::create(1)),
         [](auto* n) { return float(n->getOpacity()); }, 255, 255},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Node* copy = Node::create();
        scene->addChild(copy);
        copy->setPosition(node->getPosition());
        copy->setScale(node->getScaleX(), node->getScaleY());
        copy->setSkewX(node->getSkewX());
        copy->setOpacity(node->getOpacity());
        copy->setColor(node->getColor());
        // A clone must behave like its original.
        copy->runAction(each.action->clone());
        step(1, 0.5f);
        EXPECT_FLOAT_EQ(each.value(copy), each.halfway);
        step(1, 0.5f);
        // Compared exactly, because a start plus a difference in floats need not give the target;
        // the last update has to land on the target itself.
        EXPECT_EQ(each.value(copy), each.end);
    }
}

TEST_F(ActionTest, RotatesTheShortWayRound) {
    struct Case {
        float from, to, halfway;
    };
    // From 350 to 10 the turn is +20 and passes 360; from 10 to 350 it is -20 and passes 0. From
    // 720 to 90 it is +90, hence 765 halfway. The end is the angle asked for, so 10 and not 370.
    for (const Case& each : {Case{350, 10, 360}, Case{10, 350, 0}, Case{0, 90, 45}, Case{720, 90, 765}}) {
        node->setRotation(each.from);
        node->runAction(RotateTo::create(1, each.to));
        step(1, 0.5f);
        EXPECT_FLOAT_EQ(node->getRotation(), each.halfway);
        step(1, 0.5f);
        EXPECT_EQ(node->getRotation(), each.to);
    }
}

TEST_F(ActionTest, JumpsAndCurvesLeaveTheStraightLine) {
    // Two jumps in one second take half a second each: 0.25 is the peak of the first, where y
    // equals the height of -40, and 0.5 is the landing between them.
    node->runAction(JumpTo::create(1, {100, 0}, -40, 2));
    step(1, 0.25f);
    EXPECT_EQ(node->getPosition(), Vec2(25, -40));
    step(1, 0.25f);
    EXPECT_EQ(node->getPosition(), Vec2(50, 0));
    step(1, 0.5f);
    EXPECT_EQ(node->getPosition(), Vec2(100, 0));

    node->setPosition(0, 0);
    node->runAction(
        BezierTo::create(1, {.endPosition = {80, 0}, .controlPoint1 = {0, 80}, .controlPoint2 = {80, 80}}));
    // In the middle of a cubic curve the control points weigh 3/8 each and the end 1/8, so x is 30
    // + 10 = 40 and y is 30 + 30 = 60.
    step(1, 0.5f);
    EXPECT_EQ(node->getPosition(), Vec2(40, 60));
    step(1, 0.5f);
    EXPECT_EQ(node->getPosition(), Vec2(80, 0));
}

TEST_F(ActionTest, ASequenceEndsEachStepBeforeTheNext) {
    // The delay fills frames 1 and 2, a fills 3 to 5 and d fills 6 and 7. A step starts in the
    // frame in which the one before it ends, but gets its first update a frame later; b and c take
    // no time and fit in between.
    node->runAction(Sequence::create({DelayTime::create(2 * frame), Recorder::create(3 * frame, "a", &record),
                                      Recorder::create(0, "b", &record), note('c'),
                                      Recorder::create(2 * frame, "d", &record)}));
    step(2);
    EXPECT_EQ(record, "a(");
    step(3);
    EXPECT_EQ(record, "a(..1)b(1)cd(");
    step(2);
    EXPECT_EQ(record, "a(..1)b(1)cd(.1)");
    EXPECT_EQ(node->getNumberOfRunningActions(), 0u);
}

TEST_F(ActionTest, NestingDoesNotPutOffWhatTakesNoTime) {
    // The spawn starts the recorder before it updates its members, so the bracket precedes a. In
    // frame 3 the inner sequence comes first, which puts b ahead of the recorder's dot.
    FiniteTimeAction* const shown =
        Spawn::create({Sequence::create({note('a'), DelayTime::create(frame), note('b')}),
                       Recorder::create(2 * frame, "", &record), note('c')});
    node->runAction(Sequence::create({DelayTime::create(2 * frame), shown, note('d')}));
    step(2);
    EXPECT_EQ(record, "(ac");
    step(1);
    EXPECT_EQ(record, "(acb.");
    step(1);
    EXPECT_EQ(record, "(acb.1)d");
}

TEST_F(ActionTest, OneLongFrameRunsAWholeSequence) {
    node->runAction(
        Sequence::create({note('a'), DelayTime::create(1), note('b'), DelayTime::create(1), note('c')}));
    step(1, 5);
    EXPECT_EQ(record, "abc");
}

TEST_F(ActionTest, AStoppedSequenceStopsTheStepThatRuns) {
    Action* sequence = node->runAction(
        Sequence::create({Recorder::create(1, "a", &record), Recorder::create(1, "b", &record)}));
    step(1, 0.5f);
    node->stopAction(sequence);
    EXPECT_EQ(record, "a(.)");
}

TEST_F(ActionTest, ASpawnLastsAsLongAsItsLongest) {
    node->runAction(Sequence::create({Spawn::create({Recorder::create(frame, "a", &record),
                                                     Recorder::create(3 * frame, "b", &record), note('c')}),
                                      note('d')}));
    step(2);
    EXPECT_EQ(record, "a(b(1).c.");
    step(1);
    EXPECT_EQ(record, "a(b(1).c.1)d");
}

TEST_F(ActionTest, NothingMoreRunsAfterAStepStoppedAll) {
    for (const bool together : {false, true}) {
        record.clear();
        // Holds a reference, so the node outlives its removal from the scene in the middle of its
        // own action.
        const RefPtr<Node> other = Node::create();
        scene->addChild(other.get());
        CallFuncN* leave = CallFuncN::create([](Node* leaving) { leaving->removeFromParent(); });
        if (together)
            other->runAction(Spawn::create({note('a'), leave, note('b')}));
        else
            other->runAction(Sequence::create({note('a'), leave, note('b')}));
        other->runAction(note('c'));
        step(3);
        EXPECT_EQ(record, "a");
    }
}

TEST_F(ActionTest, ASequenceMayStartItselfAnew) {
    RefPtr<Sequence> sequence;
    int rounds = 0;
    // The variable is captured by reference because it is still empty when the callback is made.
    // Rounds 1 and 2 start the sequence again and so abandon the run they are in; x is reached
    // once, in round 3.
    sequence = Sequence::create({CallFuncN::create([&](Node* target) {
                                     if (++rounds < 3)
                                         target->runAction(sequence.get());
                                 }),
                                 note('x')});
    node->runAction(sequence.get());
    step(5);
    EXPECT_EQ(rounds, 3);
    EXPECT_EQ(record, "x");
}

TEST_F(ActionTest, ASequenceTakesAsLongTheSecondTime) {
    const RefPtr<Sequence> sequence =
        Sequence::create({DelayTime::create(1), note('a'), DelayTime::create(1), note('b')});
    // Each pass steps 2.5 seconds through a sequence of 2: after 1.5 seconds a has come and b has
    // not. Progress left over from the first pass would bring the second b too early.
    for (const char* const expected : {"a", "aba"}) {
        node->runAction(sequence.get());
        step(15, 0.1f);
        EXPECT_EQ(record, expected);
        step(10, 0.1f);
    }
    EXPECT_EQ(record, "abab");
}

TEST_F(ActionTest, ACopiedSequenceRunsOnAnotherNode) {
    Sequence* original =
        Sequence::create({MoveTo::create(1, {10, 0}), Spawn::create({FadeOut::create(1), Hide::create()})});
    Node* second = Node::create();
    scene->addChild(second);
    second->runAction(original->clone());
    node->runAction(original);
    step(4, 0.5f);
    for (const Node* each : {node, second}) {
        EXPECT_EQ(each->getPositionX(), 10);
        EXPECT_EQ(each->getOpacity(), 0);
        EXPECT_FALSE(each->isVisible());
    }
    // Recorder defines no clone(), and a sequence with a step that cannot be copied yields null
    // instead of a copy that lacks the step.
    EXPECT_EQ(Sequence::create({Recorder::create(1, "", &record)})->clone(), nullptr);
}

TEST_F(ActionTest, NullStepsAreLeftOut) {
    EXPECT_EQ(Sequence::create({}), nullptr);
    EXPECT_EQ(Spawn::create({nullptr}), nullptr);
    node->runAction(Sequence::create({nullptr, note('a')}));
    step();
    EXPECT_EQ(record, "a");
}

TEST_F(ActionTest, SpeedMayChangeOnTheWay) {
    Speed* speed = Speed::create(MoveTo::create(1, {100, 0}), 2);
    node->runAction(speed);
    // The move receives the frame time multiplied by the speed: 0.25 * 2 covers half of its
    // second, 5 seconds at speed 0 add nothing, and 1 * 0.5 covers the other half.
    step(1, 0.25f);
    EXPECT_EQ(node->getPositionX(), 50);
    speed->setSpeed(0);
    step(5, 1);
    EXPECT_EQ(node->getPositionX(), 50);
    speed->setSpeed(0.5f);
    step(1, 1);
    EXPECT_EQ(node->getPositionX(), 100);
    EXPECT_EQ(node->getNumberOfRunningActions(), 0u);
}

TEST_F(ActionTest, TweensReachOnlyNodesThatKnowThem) {
    TweenNode* tweened = TweenNode::create();
    ProgressTimer* bar = ProgressTimer::create(nullptr);
    scene->addChild(tweened);
    scene->addChild(bar);
    for (Node* each : {static_cast<Node*>(tweened), static_cast<Node*>(bar), node}) {
        each->runAction(ActionTween::create(1, "zoom", 1, 3));
        each->runAction(ProgressFromTo::create(1, 20, 60));
    }
    step(1, 0.5f);
    EXPECT_EQ(tweened->values["zoom"], 2);
    EXPECT_EQ(bar->getPercentage(), 40);
    step(1, 0.5f);
    EXPECT_EQ(tweened->values["zoom"], 3);
    EXPECT_EQ(bar->getPercentage(), 60);
}

}  // namespace
}  // namespace engine
