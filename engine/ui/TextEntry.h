#pragma once

#include <string>

namespace engine {

/// The settings that a text field passes to the platform when typing starts.
struct TextEntryRequest {
    std::string text;
    /// The maximum length in characters; 0 means no limit.
    int maxLength = 0;
    /// The keyboard type: 0 accepts any text, and other values are defined by the platform.
    int inputMode = 0;
    /// 0 marks a password field.
    int inputFlag = -1;
};

/// Receives what the player types, on the main thread.
class TextEntryClient {
public:
    virtual void onTextEntered(const std::string& text) = 0;
    /// Called when typing ends, by the return key or otherwise. No further calls follow.
    virtual void onTextEntryEnded(bool byReturn) = 0;

protected:
    ~TextEntryClient() = default;
};

/// The platform's text input: the on-screen keyboard of a phone, or the keys of a desktop. Only one field can
/// use it at a time.
class TextEntry {
public:
    virtual ~TextEntry() = default;
    virtual void open(const TextEntryRequest& request) = 0;
    virtual void close() = 0;

    /// Installs `entry` without taking ownership. Null restores the default, which calls the Java side.
    static void install(TextEntry* entry);

    /// Starts text input for `client`. Any previous client is first notified that its input has ended. If
    /// it then starts the input of another client, that one keeps it, and this returns false.
    static bool start(TextEntryClient* client, const TextEntryRequest& request);
    /// Stops text input for `client`, which receives no further calls. Does nothing if it is not
    /// the active client.
    static void stop(const TextEntryClient* client);

    // The platform calls these from any thread: postText() with the whole text after each
    // change, then postEnd().

    static void postText(const std::string& text);
    static void postEnd(bool byReturn);
};

}  // namespace engine
