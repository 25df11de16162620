#include "engine/ui/TextEntry.h"

#include <atomic>
#include <functional>
#include <utility>

#include "engine/app/MainThread.h"
#include "engine/java/JavaCall.h"

namespace engine {
namespace {

class JavaTextEntry : public TextEntry {
public:
    void open(const TextEntryRequest& request) override {
        java::callVoid(java::engineHelperClass, "openTextEntry",
                       {request.text, request.maxLength, request.inputMode, request.inputFlag});
    }
    void close() override { java::callVoid(java::engineHelperClass, "closeTextEntry"); }
};

JavaTextEntry javaEntry;
TextEntry* installed = &javaEntry;
TextEntryClient* typing = nullptr;
// Identifies the current input session, so that text typed for one field never reaches the next.
std::atomic<int> session = 0;

void post(std::function<void()> deliver) {
    performOnMainThread([deliver = std::move(deliver), posted = session.load()] {
        if (typing && posted == session)
            deliver();
    });
}

}  // namespace

void TextEntry::install(TextEntry* entry) {
    installed = entry ? entry : &javaEntry;
}

bool TextEntry::start(TextEntryClient* client, const TextEntryRequest& request) {
    if (TextEntryClient* const previous = std::exchange(typing, nullptr))
        previous->onTextEntryEnded(false);
    if (typing)
        return false;
    typing = client;
    ++session;
    installed->open(request);
    return true;
}

void TextEntry::stop(const TextEntryClient* client) {
    if (!client || typing != client)
        return;
    typing = nullptr;
    installed->close();
}

void TextEntry::postText(const std::string& text) {
    post([text] { typing->onTextEntered(text); });
}

void TextEntry::postEnd(bool byReturn) {
    post([byReturn] {
        TextEntryClient* const client = typing;
        stop(client);
        client->onTextEntryEnded(byReturn);
    });
}

}  // namespace engine
