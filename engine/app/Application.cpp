/*
 * Keeps the pointer to the application object, passes life cycle changes on to the game's
 * handlers, and asks a Java helper class for the device's language and to open URLs. The
 * constructor registers the object, so it must exist before the platform reports any event.
 */
#include "engine/app/Application.h"

#include <string_view>

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/java/JavaCall.h"

namespace engine {
namespace {

Application* instance = nullptr;

// In the order of LanguageType.
constexpr std::string_view languageCodes[] = {"en", "zh", "fr", "it", "de", "es", "nl", "ru", "ko",
                                              "ja", "hu", "pt", "ar", "nb", "pl", "tr", "uk", "ro",
                                              "bg", "th", "hi", "ms", "in", "vi", "tl"};

}  // namespace

Application::Application() {
    instance = this;
}

Application::~Application() {
    // An older instance that is destroyed late must not unregister a newer one.
    if (instance == this)
        instance = nullptr;
}

Application* Application::getInstance() {
    return instance;
}

void Application::enterBackground() {
    Director::getInstance()->getEventDispatcher()->dispatchCustomEvent("appEnterBackground");
    applicationDidEnterBackground();
}

void Application::enterForeground() {
    applicationWillEnterForeground();
    // Keeps the time spent in the background out of the next frame, where it would make actions
    // and timers jump.
    Director::getInstance()->setNextDeltaTimeZero();
}

LanguageType Application::getCurrentLanguage() {
    std::string code = getCurrentLanguageCode();
    // Newer systems have other codes for Indonesian and Filipino.
    if (code == "id")
        code = "in";
    else if (code == "fil")
        code = "tl";
    // The index is the enum value, so both lists must change together: "fr" is at index 2, which
    // is French.
    for (size_t i = 0; i < std::size(languageCodes); i++) {
        if (languageCodes[i] == code)
            return static_cast<LanguageType>(i);
    }
    return LanguageType::English;
}

std::string Application::getCurrentLanguageCode() {
    return java::callString(java::engineHelperClass, "getCurrentLanguage");
}

const char* Application::getCurrentLanguageFullCode() {
    // Static, because a pointer into an ordinary local string would dangle after the return.
    static std::string code;
    code = java::callString(java::engineHelperClass, "getCurrentLanguageFullCode");
    return code.c_str();
}

bool Application::openURL(const std::string& url) {
    return java::callBool(java::engineHelperClass, "openURL", {url});
}

}  // namespace engine
