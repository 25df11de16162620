#pragma once

#include "host/JavaMethod.h"

union SDL_Event;

/// Passes the desktop's keyboard to the Java class TextField, which stands for the text field of a phone.
class KeyboardEntry {
public:
    KeyboardEntry();

    /// Turns the system's text input on while the game has a text field open. It is called once per frame.
    void update();
    /// Types the event into the open text field. Returns whether the event was used.
    bool handle(const SDL_Event& event);

private:
    bool handleKey(int key);

    const JavaMethod isOpen_;
    const JavaMethod type_;
    const JavaMethod erase_;
    const JavaMethod confirm_;
    bool open_ = false;
};
