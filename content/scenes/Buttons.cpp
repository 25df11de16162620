/*
 * Adds a node that holds a control button of the given size, and returns the node, not the button.
 */
#include "content/scenes/Scenes.h"
#include "engine/ui/Control.h"

namespace content {

using namespace lumora;
using namespace lumora::values;
using engine::ControlEvent;

SceneNode addButton(const SceneNode& root, float width, float height) {
    // One handler receives the press and each way in which it can end or leave the button, so it
    // can undo a pressed look.
    const int events = ControlEvent::touchDown | ControlEvent::dragExit | ControlEvent::touchUpInside |
                       ControlEvent::touchUpOutside | ControlEvent::touchCancel;
    const SceneNode pressed = root.child("CCNode");
    pressed.child("CCControlButton")
        .member("btn", TargetType::DocumentRoot)
        .set("preferedSize", size(width, height))
        .set("zoomOnTouchDown", check(false))
        .set("ccControl", blockControl("OnClickCCBButton", TargetType::DocumentRoot, events));
    return pressed;
}

}  // namespace content
