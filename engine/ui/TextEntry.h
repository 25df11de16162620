#pragma once

#include <string>

namespace engine {

/// What a text field wants of the platform.
struct TextEntryRequest {
    std::string text;
    /// The longest text in characters; 0 for any length.
    int maxLength = 0;
    /// 0 for any text; further numbers are keyboards that the platform knows.
    int inputMode = 0;
    /// 0 for a password.
    int inputFlag = -1;
};

/// Receives what the player types, on the main thread.
class TextEntryClient {
public:
    virtual void onTextEntered(const std::string& text) = 0;
    /// Typing is over, by the return key or otherwise. Nothing follows.
    virtual void onTextEntryEnded(bool byReturn) = 0;

protected:
    ~TextEntryClient() = default;
};

/// The platform's way of typing: a keyboard on a phone's screen, the keys of a desktop. One field at a time
/// uses it.
class TextEntry {
public:
    virtual ~TextEntry() = default;
    virtual void open(const TextEntryRequest& request) = 0;
    virtual void close() = 0;

    /// Not owned; null restores the one of the Java side.
    static void install(TextEntry* entry);

    /// Whoever typed before is ended.
    static void start(TextEntryClient* client, const TextEntryRequest& request);
    /// Quiet when `client` does not type. It is told nothing more.
    static void stop(const TextEntryClient* client);

    // What the platform delivers, from any thread: the whole text after each change, then the end.

    static void postText(const std::string& text);
    static void postEnd(bool byReturn);
};

}  // namespace engine
