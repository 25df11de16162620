#include "host/KeyboardEntry.h"

#include <SDL.h>

#include <algorithm>

namespace {

bool continuesCharacter(char byte) {
    return (byte & 0xC0) == 0x80;
}

int countCharacters(const std::string& utf8) {
    return static_cast<int>(utf8.size()) -
           static_cast<int>(std::count_if(utf8.begin(), utf8.end(), continuesCharacter));
}

void removeLastCharacter(std::string* utf8) {
    while (!utf8->empty() && continuesCharacter(utf8->back()))
        utf8->pop_back();
    if (!utf8->empty())
        utf8->pop_back();
}

}  // namespace

void KeyboardEntry::open(const engine::TextEntryRequest& request) {
    text_ = request.text;
    maxLength_ = request.maxLength;
    open_ = true;
    SDL_StartTextInput();
}

void KeyboardEntry::close() {
    open_ = false;
    SDL_StopTextInput();
}

bool KeyboardEntry::handle(const SDL_Event& event) {
    if (!open_)
        return false;
    switch (event.type) {
        case SDL_TEXTINPUT:
            if (maxLength_ == 0 || countCharacters(text_) < maxLength_) {
                text_ += event.text.text;
                postText(text_);
            }
            return true;
        case SDL_KEYDOWN:
            return handleKey(event.key.keysym.sym);
        default:
            return false;
    }
}

bool KeyboardEntry::handleKey(int key) {
    switch (key) {
        case SDLK_BACKSPACE:
            removeLastCharacter(&text_);
            postText(text_);
            return true;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            postEnd(true);
            return true;
        default:
            return false;
    }
}
