/*
 * Keeps each registered listener in two tables, by listener id for dispatch and by owner for
 * clean-up, and calls the callbacks synchronously. A dispatch takes a sorted snapshot of the
 * listeners for one id and checks each again just before its call, so callbacks may add, remove or
 * pause listeners. Touches take a second path: the began phase goes through such a snapshot and
 * collects the listeners that claim the touch, and the later phases go straight to those without a
 * new lookup.
 */
#include "engine/events/EventDispatcher.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/events/Event.h"
#include "engine/events/EventListener.h"
#include "engine/events/Touch.h"
#include "engine/scene/Node.h"

namespace engine {
namespace {

using Listeners = std::vector<RefPtr<EventListener>>;

// A touch in progress and the listeners that claimed it, topmost first. An entry becomes null when its
// listener is removed or has been notified of the end of the touch.
struct HeldTouch : RefCounted {
    explicit HeldTouch(int id) : touch(adopt(new Touch(id))) {}

    RefPtr<Touch> touch;
    // Slots are set to null rather than erased, so the index loops over them stay valid while
    // callbacks remove listeners.
    std::vector<RefPtr<EventListenerTouchOneByOne>> takers;
    // Set by release() before its callbacks run. beginTouch() reads it to notice that a callback
    // has ended the touch it is still offering.
    bool released = false;
};

}  // namespace

struct EventDispatcher::State {
    // Returns true if the listener is registered and its node, if it has one, is running and not paused.
    static bool hears(const EventListener& listener);
    void add(EventListener* listener, Trackable* owner, Node* node, int priority);
    void remove(EventListener* listener);
    void removeAllOf(const Trackable* owner);
    void removeFrom(Listeners& listeners, const EventListener* listener);

    // Returns the listeners that are currently active for that id, in dispatch order.
    Listeners inOrder(const std::string& id) const;
    template <typename Call>
    void callEach(Event& event, Call call);

    void beginTouch(int id, Vec2 point);
    void callTakers(HeldTouch& held, TouchPhase phase);
    static void callTaker(HeldTouch& held, size_t index, TouchPhase phase, Event& event);
    void release(HeldTouch& held, TouchPhase phase);
    HeldTouch* findTouch(int id) const;

    // In both tables a key exists only while its list has entries, and a list is in order of
    // registration.
    std::unordered_map<std::string, Listeners> byId;
    std::unordered_map<const Trackable*, Listeners> byOwner;
    std::vector<RefPtr<HeldTouch>> touches;
};

namespace {

// Returns the dispatch group: negative fixed priorities, then scene graph priority, then other
// fixed priorities.
int groupOf(const Node* node, int fixedPriority) {
    if (node)
        return 1;
    // For example, -5 gives group 0, while 0 and 3 both give group 2 and so come after the scene
    // graph listeners.
    return fixedPriority < 0 ? 0 : 2;
}

}  // namespace

EventDispatcher::EventDispatcher() : state_(std::make_unique<State>()) {}

// Uses the normal removal so that the clean-up registered with each owner, which captures the
// state, is withdrawn before the state is gone. Removing an owner's last listener erases its key,
// so the loop moves on to the next owner.
EventDispatcher::~EventDispatcher() {
    while (!state_->byOwner.empty())
        state_->removeAllOf(state_->byOwner.begin()->first);
}

void EventDispatcher::State::add(EventListener* listener, Trackable* owner, Node* node, int priority) {
    // The test of `owner_` keeps a listener from entering the tables twice; remove() takes out
    // just one entry from each.
    if (!listener || !owner || listener->owner_ || !listener->checkAvailable()) {
        log("EventDispatcher: a listener needs a callback and an owner, and cannot be registered twice");
        return;
    }
    listener->owner_ = owner;
    listener->node_ = node;
    listener->fixedPriority_ = priority;
    byId[listener->getListenerId()].emplace_back(listener);
    Listeners& owned = byOwner[owner];
    // Only an owner's first listener registers the clean-up, and remove() withdraws it along with
    // the last one.
    if (owned.empty())
        owner->addCleanup(this, [this, owner] { removeAllOf(owner); });
    owned.emplace_back(listener);
}

void EventDispatcher::addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node) {
    state_->add(listener, node, node, 0);
}

void EventDispatcher::addEventListenerWithFixedPriority(EventListener* listener, int priority,
                                                        Trackable* owner) {
    state_->add(listener, owner, nullptr, priority);
}

EventListenerCustom* EventDispatcher::addCustomEventListener(const std::string& eventName, Trackable* owner,
                                                             std::function<void(EventCustom*)> callback) {
    EventListenerCustom* const listener = EventListenerCustom::create(eventName, std::move(callback));
    // If the registration is refused, as it is for an empty callback, the listener is still
    // returned but the dispatcher holds no reference to it.
    addEventListenerWithFixedPriority(listener, 1, owner);
    return listener;
}

void EventDispatcher::State::removeFrom(Listeners& listeners, const EventListener* listener) {
    // Searches from the back because removeAllOf() removes the last entry each time. A reverse
    // iterator's base() lies one past its element, hence the std::next: for the last of three
    // entries, base() is index 3 and the next one's base() is index 2, the entry to erase.
    const auto found = std::find_if(listeners.rbegin(), listeners.rend(),
                                    [=](const auto& each) { return each.get() == listener; });
    if (found != listeners.rend())
        listeners.erase(std::next(found).base());
}

void EventDispatcher::State::remove(EventListener* listener) {
    // Keep the listener alive until the end: destroying what its callbacks captured may re-enter
    // the dispatcher.
    const RefPtr<EventListener> holder(listener);
    // A null owner marks the listener as unregistered, so a dispatch further up the stack that
    // still has it in its snapshot skips it.
    const Trackable* const owner = std::exchange(listener->owner_, nullptr);
    listener->node_ = nullptr;

    // The listener must be registered here, under the id it still has: neither lookup is checked
    // for a miss.
    const auto sameId = byId.find(listener->getListenerId());
    removeFrom(sameId->second, listener);
    if (sameId->second.empty())
        byId.erase(sameId);

    const auto sameOwner = byOwner.find(owner);
    removeFrom(sameOwner->second, listener);
    if (sameOwner->second.empty()) {
        byOwner.erase(sameOwner);
        owner->removeCleanup(this);
    }
    for (const RefPtr<HeldTouch>& held : touches)
        std::replace_if(
            held->takers.begin(), held->takers.end(),
            [=](const auto& each) { return each.get() == listener; }, nullptr);
}

void EventDispatcher::State::removeAllOf(const Trackable* owner) {
    // Looks the owner up again after each removal, because remove() may erase the map entry or
    // re-enter the dispatcher, and either can invalidate the iterator.
    for (auto found = byOwner.find(owner); found != byOwner.end(); found = byOwner.find(owner))
        remove(found->second.back().get());
}

void EventDispatcher::removeEventListener(EventListener* listener) {
    if (listener && listener->owner_)
        state_->remove(listener);
}

void EventDispatcher::removeEventListenersForTarget(const Trackable* owner) {
    state_->removeAllOf(owner);
}

int EventDispatcher::countListeners() const {
    size_t count = 0;
    for (const auto& [id, listeners] : state_->byId)
        count += listeners.size();
    return static_cast<int>(count);
}

void EventDispatcher::removeCustomEventListeners(const std::string& eventName) {
    // The lookup is repeated for the same reason as in removeAllOf().
    for (auto found = state_->byId.find(eventName); found != state_->byId.end();
         found = state_->byId.find(eventName))
        removeEventListener(found->second.back().get());
}

bool EventDispatcher::State::hears(const EventListener& listener) {
    return listener.owner_ && (!listener.node_ || listener.node_->isAwake());
}

Listeners EventDispatcher::State::inOrder(const std::string& id) const {
    Listeners listeners;
    const auto found = byId.find(id);
    if (found == byId.end())
        return listeners;
    std::copy_if(found->second.begin(), found->second.end(), std::back_inserter(listeners),
                 [](const RefPtr<EventListener>& listener) { return hears(*listener); });
    // The sort is stable, so listeners that compare equal, such as two on one node or two with
    // priority 1, are called in the order of their registration.
    std::stable_sort(listeners.begin(), listeners.end(), [](const auto& a, const auto& b) {
        const int groupA = groupOf(a->node_, a->fixedPriority_);
        const int groupB = groupOf(b->node_, b->fixedPriority_);
        if (groupA != groupB)
            return groupA < groupB;
        // Both are in the same group here, so `b` has a node too. Listeners of the same node count
        // as equal, which keeps the ordering strict.
        if (a->node_)
            return a->node_ != b->node_ && a->node_->isDrawnAfter(*b->node_);
        return a->fixedPriority_ < b->fixedPriority_;
    });
    return listeners;
}

// The loop runs over its own copy of the list, which also keeps the listeners alive. A listener
// that a callback adds is therefore first called in the next dispatch.
template <typename Call>
void EventDispatcher::State::callEach(Event& event, Call call) {
    for (const RefPtr<EventListener>& listener : inOrder(event.getListenerId())) {
        if (event.isStopped())
            break;
        // An earlier listener may have removed this one or paused its node.
        if (!hears(*listener))
            continue;
        // The callback may drop the last other reference to its owner. The cast yields null for an
        // owner that is not reference-counted, and then nothing is retained.
        const RefPtr<RefCounted> owner(dynamic_cast<RefCounted*>(listener->owner_));
        event.currentTarget_ = listener->node_;
        call(*listener);
        event.currentTarget_ = nullptr;
    }
}

void EventDispatcher::dispatchEvent(Event* event) {
    if (event)
        state_->callEach(*event, [=](EventListener& listener) { listener.handle(event); });
}

void EventDispatcher::dispatchCustomEvent(const std::string& eventName, std::any userData) {
    // Avoids building an event that nobody is registered for. Testing the key is enough because no
    // empty lists are kept.
    if (!state_->byId.contains(eventName))
        return;
    EventCustom event(eventName, std::move(userData));
    dispatchEvent(&event);
}

void EventDispatcher::dispatchKeyReleased(int keyCode) {
    // The key code is not part of the event, so this calls the listener's own callback instead of
    // handle(). The cast below is unchecked: only keyboard listeners may be registered under this
    // id.
    Event event(EventListenerKeyboard::listenerId);
    state_->callEach(event, [&](EventListener& listener) {
        static_cast<EventListenerKeyboard&>(listener).onKeyReleased(keyCode, &event);
    });
}

void EventDispatcher::dispatchAcceleration(const Acceleration& acceleration) {
    Event event(EventListenerAcceleration::listenerId);
    state_->callEach(event, [&](EventListener& listener) {
        static_cast<EventListenerAcceleration&>(listener).onAcceleration(acceleration, &event);
    });
}

// ---- Touches

void EventDispatcher::dispatchTouch(int touchId, TouchPhase phase, Vec2 worldPoint) {
    // Retained because release() drops the list's reference before it runs the callbacks.
    const RefPtr<HeldTouch> held(state_->findTouch(touchId));
    if (phase == TouchPhase::Began) {
        // The previous touch with this id never reported its end.
        if (held)
            state_->release(*held, TouchPhase::Cancelled);
        state_->beginTouch(touchId, worldPoint);
        return;
    }
    // Moves and ends of an unknown touch are ignored, for example those that still arrive after
    // cancelAllTouches().
    if (!held)
        return;
    held->touch->setLocation(worldPoint);
    if (phase == TouchPhase::Moved)
        state_->callTakers(*held, phase);
    else
        state_->release(*held, phase);
}

void EventDispatcher::cancelAllTouches() {
    // Works on the live list rather than a copy, so a touch that a callback begins meanwhile is
    // cancelled as well.
    while (!state_->touches.empty()) {
        const RefPtr<HeldTouch> held = state_->touches.back();
        state_->release(*held, TouchPhase::Cancelled);
    }
}

// The touches stay in the list, so their other takers keep receiving them.
void EventDispatcher::cancelTouchesOf(const Node* node) {
    // The callbacks may begin and end touches.
    for (const auto touches = state_->touches; const RefPtr<HeldTouch>& held : touches) {
        for (size_t i = 0; i < held->takers.size(); i++) {
            if (held->takers[i] && held->takers[i]->node_ == node) {
                Event event(EventListenerTouchOneByOne::listenerId);
                State::callTaker(*held, i, TouchPhase::Cancelled, event);
            }
        }
    }
}

// The pointer is borrowed from the list. A caller that goes on to run callbacks must retain it.
HeldTouch* EventDispatcher::State::findTouch(int id) const {
    const auto found = std::find_if(touches.begin(), touches.end(),
                                    [=](const auto& held) { return held->touch->getID() == id; });
    return found == touches.end() ? nullptr : found->get();
}

void EventDispatcher::State::beginTouch(int id, Vec2 point) {
    const RefPtr<HeldTouch> held = adopt(new HeldTouch(id));
    held->touch->setLocation(point);
    // Listed before any callback runs, so that a nested dispatchTouch() or cancelAllTouches()
    // finds this touch and can release it.
    touches.push_back(held);

    Event event(EventListenerTouchOneByOne::listenerId);
    callEach(event, [&](EventListener& each) {
        auto& listener = static_cast<EventListenerTouchOneByOne&>(each);
        const bool taken = listener.onTouchBegan(held->touch.get(), &event);
        // If the callback ended or cancelled the touch, don't offer it to further listeners.
        if (held->released || (taken && listener.isSwallowTouches()))
            event.stopPropagation();
        // The callback may have removed its own listener. remove() has then already gone through
        // the takers and would not clear a slot added now.
        if (!taken || !listener.owner_)
            return;
        held->takers.emplace_back(&listener);
        // A release or pause during onTouchBegan came before the listener had its slot, so nothing
        // has notified it yet. For example, a listener that claims the touch and pauses its own
        // node in the same callback gets its onTouchCancelled here.
        if (held->released || !hears(listener))
            callTaker(*held, held->takers.size() - 1, TouchPhase::Cancelled, event);
    });
}

// The caller must hold a reference to `held`. The touch leaves the list before the callbacks run,
// so a callback may begin a new touch with the same id without meeting the old one.
void EventDispatcher::State::release(HeldTouch& held, TouchPhase phase) {
    held.released = true;
    std::erase(touches, RefPtr<HeldTouch>(&held));
    callTakers(held, phase);
}

void EventDispatcher::State::callTakers(HeldTouch& held, TouchPhase phase) {
    Event event(EventListenerTouchOneByOne::listenerId);
    // Only a move can be stopped. A listener that missed the end of its touch would stay pressed.
    const bool canBeStopped = phase == TouchPhase::Moved;
    for (size_t i = 0; i < held.takers.size() && !(canBeStopped && event.isStopped()); i++)
        callTaker(held, i, phase, event);
}

void EventDispatcher::State::callTaker(HeldTouch& held, size_t index, TouchPhase phase, Event& event) {
    // This copy keeps the listener, and the callback that `call` refers to, alive after the slot
    // is cleared or the listener removed.
    const RefPtr<EventListenerTouchOneByOne> listener = held.takers[index];
    if (!listener || !listener->owner_)
        return;
    // An earlier listener of this event may have paused the node.
    if (!hears(*listener))
        phase = TouchPhase::Cancelled;
    // Cleared before the call, so that a nested cancel cannot notify the listener a second time. A
    // move to a paused node has become a cancel by now and gives up its slot too.
    if (phase != TouchPhase::Moved)
        held.takers[index] = nullptr;
    const auto& call = phase == TouchPhase::Moved   ? listener->onTouchMoved
                       : phase == TouchPhase::Ended ? listener->onTouchEnded
                                                    : listener->onTouchCancelled;
    // These callbacks are optional, since registration demands only onTouchBegan. The slot is
    // given up even without one.
    if (!call)
        return;
    const RefPtr<RefCounted> owner(dynamic_cast<RefCounted*>(listener->owner_));
    event.currentTarget_ = listener->node_;
    call(held.touch.get(), &event);
    event.currentTarget_ = nullptr;
}

}  // namespace engine
