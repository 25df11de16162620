#include "torvex_sdk/TorvexClass/java/TXASSERT.h"

#include <cstdlib>

#include "engine/base/Log.h"
#include "engine/base/LogPriority.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

void TXASSERT(bool condition, const std::string& message, AssertLevel level) {
    if (condition || level != AssertLevel::Fatal)
        return;
    TorvexPlatform::getInstance()->showDialog("Assertion failed!", message, {"退出"}, [message](int button) {
        if (button != 0)
            return;
        engine::platformLog(engine::LogPriority::error, "main", "%s", message.c_str());
        // This is a Java thread, and the game still runs on its own: no destructors.
        std::_Exit(EXIT_FAILURE);
    });
}
