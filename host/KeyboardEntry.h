#pragma once

#include "engine/ui/TextEntry.h"

union SDL_Event;

/// Text fields are typed into with the desktop's keyboard. Return ends typing.
class KeyboardEntry : public engine::TextEntry {
public:
    void open(const engine::TextEntryRequest& request) override;
    void close() override;

    /// Whether the event belongs to the open text field.
    bool handle(const SDL_Event& event);

private:
    bool handleKey(int key);

    std::string text_;
    int maxLength_ = 0;
    bool open_ = false;
};
