/*
 * Mirrors the state of the Java text field and forwards SDL events to it while it is open.
 * update() refreshes that state, and handle() relies on the value from the last update.
 */
#include "host/KeyboardEntry.h"

#include <SDL.h>

#include "host/JavaString.h"

namespace {

constexpr const char* textField = "com/brisvale/engine/TextField";

}  // namespace

// The methods are looked up here, so the virtual machine must be running before this object is
// created.
KeyboardEntry::KeyboardEntry()
    : isOpen_(textField, "isOpen", "()Z"),
      type_(textField, "type", "(Ljava/lang/String;)V"),
      erase_(textField, "erase", "()V"),
      confirm_(textField, "confirm", "()V") {}

void KeyboardEntry::update() {
    // SDL is told only about changes, not once per frame.
    if (open_ == isOpen_.callBool())
        return;
    open_ = !open_;
    if (open_)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

bool KeyboardEntry::handle(const SDL_Event& event) {
    if (!open_)
        return false;
    switch (event.type) {
        case SDL_TEXTINPUT:
            // If the Java call fails, the event counts as not consumed.
            return type_.call(JavaString(event.text.text).get());
        case SDL_KEYDOWN:
            return handleKey(event.key.keysym.sym);
        default:
            return false;
    }
}

bool KeyboardEntry::handleKey(int key) {
    switch (key) {
        case SDLK_BACKSPACE:
            return erase_.call();
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return confirm_.call();
        default:
            // Other keys are left to the caller, even while the field is open.
            return false;
    }
}
