/*
 * Holds the state flags of a control and a list of handlers with event masks. The setters store a
 * flag and ask for a new layout. sendEvent() calls the handlers whose mask shares a bit with the
 * event, in the order in which they were added.
 */
#include "engine/ui/Control.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/ui/ScrollArea.h"

namespace engine {

Control* Control::create() {
    return engine::create<Control>();
}

Control::~Control() = default;

bool Control::init() {
    if (!Layer::init())
        return false;
    setTouchEnabled(true);
    return true;
}

void Control::setEnabled(bool enabled) {
    enabled_ = enabled;
    // Disabled takes precedence over highlighted.
    state_ = !enabled ? State::Disabled : highlighted_ ? State::Highlighted : State::Normal;
    needsLayout();
}

void Control::setSelected(bool selected) {
    selected_ = selected;
    needsLayout();
}

void Control::setHighlighted(bool highlighted) {
    highlighted_ = highlighted;
    needsLayout();
}

void Control::addTarget(RefCounted* target, Handler handler, int events) {
    if (handler)
        entries_.push_back({target, target != nullptr, std::move(handler), events, ++lastId_});
    else
        log("Control: a target needs a handler");
}

void Control::removeTarget(const RefCounted* target, int events) {
    for (Entry& entry : entries_) {
        if (entry.target == target)
            entry.events &= ~events;
    }
    std::erase_if(entries_, [](const Entry& entry) { return entry.events == 0; });
}

void Control::sendEvent(int event) {
    // Work on a copy, because a handler may remove entries or release their targets or this control.
    struct Call {
        RefPtr<RefCounted> target;
        Handler handler;
        uint32_t id;
    };
    std::erase_if(entries_, [](const Entry& entry) { return entry.hasTarget && !entry.target; });
    std::vector<Call> calls;
    for (const Entry& entry : entries_) {
        if (entry.events & event)
            calls.push_back({entry.target.get(), entry.handler, entry.id});
    }
    const RefPtr<Control> holder(this);
    for (const Call& call : calls) {
        // The list is checked again before each call. If the first handler removes the second, the
        // second is skipped, while one added meanwhile waits for the next event.
        const bool wanted = std::any_of(entries_.begin(), entries_.end(), [&](const Entry& entry) {
            return entry.id == call.id && (entry.events & event);
        });
        if (wanted)
            call.handler(this, event);
    }
}

bool Control::isTouchInside(const Touch* touch) const {
    return ScrollArea::isTouchOn(*this, touch);
}

}  // namespace engine
