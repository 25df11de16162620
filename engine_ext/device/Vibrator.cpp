/*
 * Passes vibration requests to the Java helper class. The enabled flag is checked at the time of
 * each call, so a request made while it is off is dropped and not replayed later.
 */
#include "engine_ext/device/Vibrator.h"

#include "engine/java/JavaCall.h"

using engine::java::callVoid;
using engine::java::engineHelperClass;

Vibrator* Vibrator::getInstance() {
    // The instance is never deleted, so it stays valid during shutdown.
    static Vibrator* const instance = new Vibrator();
    return instance;
}

void Vibrator::vibrate(int32_t first, int32_t second) {
    if (enabled_)
        callVoid(engineHelperClass, "vibrate", {first, second});
}

void Vibrator::vibrate(const std::string& name) {
    if (enabled_)
        callVoid(engineHelperClass, "vibratePredfined", {name});
}

void Vibrator::playVibrationSequence(const std::string& pattern) {
    if (enabled_)
        callVoid(engineHelperClass, "playVibrationSequence", {pattern});
}
