#pragma once

#include "host/JavaMethod.h"

union SDL_Event;

/// Forwards keyboard input to the Java class TextField, which stands in for a phone's text field.
class KeyboardEntry {
public:
    KeyboardEntry();

    /// Keeps the system's text input enabled while the game has a text field open. Call this once per frame.
    void update();
    /// Passes a keyboard event to the open text field. Returns whether the event was consumed.
    bool handle(const SDL_Event& event);

private:
    bool handleKey(int key);

    const JavaMethod isOpen_;
    const JavaMethod type_;
    const JavaMethod erase_;
    const JavaMethod confirm_;
    bool open_ = false;
};
