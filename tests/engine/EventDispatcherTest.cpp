#include "engine/events/EventDispatcher.h"

#include <gmock/gmock.h>

#include "engine/events/EventListener.h"
#include "engine/scene/Node.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

using testing::ElementsAre;

class EventDispatcherTest : public EngineTest {
protected:
    void TearDown() override {
        dispatcher->removeCustomEventListeners("event");
        EngineTest::TearDown();
    }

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
};

TEST_F(EventDispatcherTest, HandsOverDataByName) {
    int answer = 0;
    EventListenerCustom* const handle = dispatcher->addCustomEventListener(
        "event", [](EventCustom* event) { ++*static_cast<int*>(event->getUserData()); });
    dispatcher->dispatchCustomEvent("event", &answer);
    dispatcher->dispatchCustomEvent("another event", &answer);
    EXPECT_EQ(answer, 1);
    dispatcher->removeEventListener(handle);
    dispatcher->dispatchCustomEvent("event", &answer);
    EXPECT_EQ(answer, 1);
}

TEST_F(EventDispatcherTest, CustomEventsMayBeNamedLikeInput) {
    std::vector<EventListener*> listeners;
    for (const char* name : {"touch", "keyboard", "acceleration"})
        listeners.push_back(
            dispatcher->addCustomEventListener(name, [&](EventCustom*) { heard.push_back("custom"); }));
    tap({});
    dispatcher->dispatchKeyReleased(KeyCode::back);
    dispatcher->dispatchAcceleration({});
    for (EventListener* listener : listeners)
        dispatcher->removeEventListener(listener);
    EXPECT_THAT(heard, ElementsAre());
}

TEST_F(EventDispatcherTest, OrdersByPriorityAndByWhatIsDrawnOnTop) {
    dispatcher->addEventListenerWithFixedPriority(writer("after"), 1);
    dispatcher->addEventListenerWithSceneGraphPriority(writer("low node"), addNode(1));
    dispatcher->addEventListenerWithSceneGraphPriority(writer("high node"), addNode(2));
    dispatcher->addEventListenerWithFixedPriority(writer("last"), 2);
    dispatcher->addEventListenerWithFixedPriority(writer("before"), -1);
    dispatcher->addEventListenerWithFixedPriority(writer("first"), -2000000000);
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
    node->pause();
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("node"));

    node->removeFromParent();
    scene->addChild(node.get());
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("node", "node"));

    node->removeFromParent();
    node = nullptr;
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
                                        dispatcher->addEventListenerWithFixedPriority(writer("late"), 5);
                                        if (heard.size() == 1)
                                            dispatcher->dispatchEvent(event);
                                    }),
        -1);
    dispatcher->addEventListenerWithFixedPriority(victim, 1);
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
                                        node->removeFromParent();
                                        heard.push_back(text);
                                    }),
        node);
    step();
    dispatcher->dispatchCustomEvent("event");
    dispatcher->dispatchCustomEvent("event");
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(EventDispatcherTest, RegistersAListenerOnceAtATime) {
    EventListener* const listener = writer("once");
    dispatcher->addEventListenerWithFixedPriority(listener, 1);
    dispatcher->addEventListenerWithFixedPriority(listener, 1);
    dispatcher->addEventListenerWithSceneGraphPriority(writer("nowhere"), nullptr);
    dispatcher->addEventListenerWithFixedPriority(nullptr, 1);
    dispatcher->dispatchCustomEvent("event");
    EXPECT_THAT(heard, ElementsAre("once"));
}

}  // namespace
}  // namespace engine
