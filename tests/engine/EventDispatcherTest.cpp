/*
 * Checks who hears an event, in what order, and what happens when listeners, owners or nodes go
 * away, even in the middle of a dispatch. A listener is registered either with a fixed priority
 * and an owner, or bound to a node, and ends with that owner or node. Most listeners here add a
 * name to heard. Dispatching calls them before it returns, so a test can compare heard right
 * afterwards without running a frame.
 */
#include "engine/events/EventDispatcher.h"

#include <gmock/gmock.h>

#include "engine/base/WeakPtr.h"
#include "engine/events/EventListener.h"
#include "engine/scene/Node.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

using testing::ElementsAre;

class EventDispatcherTest : public EngineTest {
protected:
    // The listener hears nothing until a test registers it. It keeps its own copy of the name, as
    // the argument may be gone by the time an event comes.
    EventListener* writer(const std::string& name) {
        return EventListenerCustom::create("event", [this, name](EventCustom*) { heard.push_back(name); });
    }

    Node* addNode(int z = 0) {
        Node* const node = Node::create();
        scene->addChild(node, z);
        return node;
    }

    EventDispatcher* const dispatcher = director->getEventDispatcher();
    std::vector<std::string> heard;
    // As the last member it is destroyed first, which ends its listeners while heard, into which
    // they write, still exists.
    Trackable owner;
};

TEST_F(EventDispatcherTest, HandsOverDataByName) {
    int answer = 0;
    // The event carries the address of answer and the listener raises it in place, so answer
    // counts the deliveries.
    EventListenerCustom* const handle = dispatcher->addCustomEventListener(
        "event", &owner, [](EventCustom* event) { ++*event->getUserData<int>(); });
    dispatcher->dispatchCustomEvent("event", &answer);
    dispatcher->dispatchCustomEvent("another event", &answer);
    EXPECT_EQ(answer, 1);
    dispatcher->removeEventListener(handle);
    dispatcher->dispatchCustomEvent("event", &answer);
    EXPECT_EQ(answer, 1);
}

TEST_F(EventDispatcherTest, DataOfAnotherTypeReadsAsNone) {
    std::string text = "sent by the app under the name of an event of ours";
    dispatcher->addCustomEventListener("event", &owner, [&](EventCustom* event) {
        // Asking for the wrong type has to give null instead of reading the string's bytes as a
        // number. An event sent without data gives null for either type.
        heard.emplace_back(event->getUserData<int>() ? "number" : "no number");
        heard.emplace_back(event->getUserData<std::string>() == &text ? "text" : "no text");
    });
    dispatcher->dispatchCustomEvent("event", &text);
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("no number", "text", "no number", "no text"));
}

TEST_F(EventDispatcherTest, ListenersEndWithTheirOwner) {
    RefPtr<Node> node = adopt(new Node());
    auto plain = std::make_unique<Trackable>();
    dispatcher->addEventListenerWithFixedPriority(writer("node"), 1, node.get());
    dispatcher->addEventListenerWithFixedPriority(writer("plain"), 2, plain.get());
    dispatcher->addEventListenerWithFixedPriority(writer("plain again"), 3, plain.get());
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("node", "plain", "plain again"));

    heard.clear();
    // One owner is reference counted and the other is a plain object with two listeners. Both have
    // to take all their listeners with them, or the next dispatch would call on behalf of
    // something destroyed.
    node = nullptr;
    plain = nullptr;
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre());
}

TEST_F(EventDispatcherTest, CountedOwnerLivesUntilItsCallbackReturns) {
    RefPtr<Node> node = adopt(new Node());
    const WeakPtr<Node> weak = node.get();
    dispatcher->addCustomEventListener("event", node.get(), [&](EventCustom*) {
        // Drops the test's reference to the owner while its callback runs. The dispatcher must
        // hold the node until the callback returns, so weak is still set on the next line and
        // empty after the dispatch.
        node = nullptr;
        heard.push_back(weak ? "alive" : "gone");
    });
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("alive"));
    EXPECT_FALSE(weak);
}

TEST_F(EventDispatcherTest, OwnerDoesNotHearWhatItsDestructorSends) {
    struct Leaving : Node {
        ~Leaving() override { Director::getInstance()->getEventDispatcher()->dispatchCustomEvent("event"); }
    };
    dispatcher->addEventListenerWithFixedPriority(writer("other"), 1, &owner);
    // The temporary reference is the only one, so the node dies at the end of this statement and
    // its destructor sends the event. By then its own listener must be cut off, since the object
    // is already partly destroyed.
    dispatcher->addEventListenerWithFixedPriority(writer("itself"), 1, adopt(new Leaving()).get());
    EXPECT_THAT(heard, ElementsAre("other"));
}

TEST_F(EventDispatcherTest, CustomEventsMayBeNamedLikeInput) {
    // Input and custom events have to be told apart by kind and not by name alone: the tap, the
    // key and the acceleration below must not reach these listeners.
    for (const char* name : {"touch", "keyboard", "acceleration"})
        dispatcher->addCustomEventListener(name, &owner, [&](EventCustom*) { heard.push_back("custom"); });
    tap({});
    dispatcher->dispatchKeyReleased(KeyCode::back);
    dispatcher->dispatchAcceleration({});
    EXPECT_THAT(heard, ElementsAre());
}

TEST_F(EventDispatcherTest, OrdersByPriorityAndByWhatIsDrawnOnTop) {
    // Negative priorities come first, then the listeners bound to nodes, then positive priorities.
    // Among the nodes the one with z = 2 is drawn on top of z = 1 and therefore hears first.
    // Registration is out of order so that it cannot produce the result.
    dispatcher->addEventListenerWithFixedPriority(writer("after"), 1, &owner);
    dispatcher->addEventListenerWithSceneGraphPriority(writer("low node"), addNode(1));
    dispatcher->addEventListenerWithSceneGraphPriority(writer("high node"), addNode(2));
    dispatcher->addEventListenerWithFixedPriority(writer("last"), 2, &owner);
    dispatcher->addEventListenerWithFixedPriority(writer("before"), -1, &owner);
    dispatcher->addEventListenerWithFixedPriority(writer("first"), -2000000000, &owner);
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("first", "before", "high node", "low node", "after", "last"));
}

TEST_F(EventDispatcherTest, BoundListenersSleepOutsideTheSceneAndEndWithTheirNode) {
    RefPtr<Node> node(Node::create());
    const RefPtr<EventListener> listener(writer("node"));
    dispatcher->addEventListenerWithSceneGraphPriority(listener.get(), node.get());
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre());

    scene->addChild(node.get());
    dispatcher->dispatchCustomEvent("event");
    // The dispatch before this is heard and the one after it is not, so heard grows by a single
    // entry.
    node->pause();
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("node"));

    node->removeFromParent();
    // Entering the scene again wakes the listener, although the node was paused when it left.
    scene->addChild(node.get());
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("node", "node"));

    node->removeFromParent();
    node = nullptr;
    // Lets the pool give up its reference from create, after which the node is gone. Removing the
    // listener that ended with it must then do no harm, which is why the test holds the listener
    // itself.
    step();
    dispatcher->removeEventListener(listener.get());
    dispatcher->dispatchCustomEvent("event");
    EXPECT_EQ(heard.size(), 2u);
}

TEST_F(EventDispatcherTest, ListenersComeAndGoDuringADispatch) {
    EventListener* const victim = writer("victim");
    RefPtr<Node> node(addNode());
    dispatcher->addEventListenerWithFixedPriority(
        EventListenerCustom::create("event",
                                    [&](EventCustom* event) {
                                        heard.push_back("killer");
                                        dispatcher->removeEventListener(victim);
                                        // A listener added during a dispatch is left out of that
                                        // dispatch but heard by one that begins later. The "late"
                                        // added in the outer call is heard by the nested one, the
                                        // "late" added in the nested call by neither.
                                        dispatcher->addEventListenerWithFixedPriority(writer("late"), 5,
                                                                                      &owner);
                                        // Only the first call dispatches again. The nested
                                        // dispatch runs "killer", "node" and one "late"; back in
                                        // the outer one the node has left the scene, so nothing
                                        // more is heard.
                                        if (heard.size() == 1)
                                            dispatcher->dispatchEvent(event);
                                    }),
        -1, &owner);
    dispatcher->addEventListenerWithFixedPriority(victim, 1, &owner);
    dispatcher->addEventListenerWithSceneGraphPriority(
        EventListenerCustom::create("event",
                                    [&](EventCustom* event) {
                                        EXPECT_EQ(event->getCurrentTarget(), node.get());
                                        heard.push_back("node");
                                        node->removeFromParent();
                                    }),
        node.get());
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("killer", "killer", "node", "late"));
}

TEST_F(EventDispatcherTest, ListenerMayReleaseTheLastReferenceToItsNode) {
    Node* const node = addNode();
    dispatcher->addEventListenerWithSceneGraphPriority(
        EventListenerCustom::create("event",
                                    [this, node, text = std::string(100, 'x')](EventCustom*) {
                                        // Removing the node may destroy it and end this listener
                                        // while it is still running. The captured text is read
                                        // afterwards and is too long for a string's inline
                                        // storage, so a closure destroyed too early would be
                                        // noticed.
                                        node->removeFromParent();
                                        heard.push_back(text);
                                    }),
        node);
    // Empties the pool, so that the scene holds the last reference to the node.
    step();
    dispatcher->dispatchCustomEvent("event");
    dispatcher->dispatchCustomEvent("event");
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(EventDispatcherTest, RegistersAListenerOnceAtATime) {
    EventListener* const listener = writer("once");
    dispatcher->addEventListenerWithFixedPriority(listener, 1, &owner);
    // Registering the same listener again changes nothing, and a missing node or a missing
    // listener is ignored, so one entry is heard in the end.
    dispatcher->addEventListenerWithFixedPriority(listener, 1, &owner);
    dispatcher->addEventListenerWithSceneGraphPriority(writer("nowhere"), nullptr);
    dispatcher->addEventListenerWithFixedPriority(nullptr, 1, &owner);
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("once"));
}

}  // namespace
}  // namespace engine
