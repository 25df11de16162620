/*
 * Carries gyroscope readings from the Java side to C++ listeners. The JNI function converts the
 * raw values, then passes the reading to the main thread, where it is wrapped in an event and
 * dispatched. Listeners register under listenerId, and the event carries the same id, which is
 * what brings the two together.
 */
#include "engine_ext/device/EventGyroscope.h"

#include <jni.h>

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/base/RefPtr.h"
#include "engine/events/EventDispatcher.h"

const char* const EventListenerGyroscope::listenerId = "engine input: gyroscope";

EventGyroscope::EventGyroscope(const Gyroscope& reading)
    : Event(EventListenerGyroscope::listenerId), reading_(reading) {}

EventListenerGyroscope* EventListenerGyroscope::create(
    std::function<void(const Gyroscope&, engine::Event*)> callback) {
    auto* const listener = engine::create<EventListenerGyroscope>(listenerId, nullptr);
    listener->onReading_ = std::move(callback);
    return listener;
}

EventListenerGyroscope* EventListenerGyroscope::clone() const {
    return create(onReading_);
}

void EventListenerGyroscope::handle(engine::Event* event) {
    // A custom event may have the same name.
    const auto* const reading = dynamic_cast<EventGyroscope*>(event);
    // The cast gives null for an event of another type, which is then ignored.
    if (onReading_ && reading)
        onReading_(reading->getGyroscope(), event);
}

extern "C" JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineAccelerometer_onGyroScopeSensorChanged(
    JNIEnv*, jclass, jfloat x, jfloat y, jfloat z, jlong nanoseconds) {
    // Readings are scaled like accelerometer readings, with a single-precision constant. The listeners were
    // tuned to these values.
    constexpr double scale = -9.80665f;
    // The divisor is negative, so each axis changes sign as well as size: a raw x of 19.6133
    // becomes about -2. A timestamp of 1,500,000,000 becomes 1.5.
    const Gyroscope reading{x / scale, y / scale, z / scale, static_cast<double>(nanoseconds) / 1e9};
    // The reading is captured by value, so the task does not depend on this stack frame. The event
    // lives only during the dispatch, so a listener must not keep its pointer.
    engine::performOnMainThread([reading] {
        EventGyroscope event(reading);
        engine::Director::getInstance()->getEventDispatcher()->dispatchEvent(&event);
    });
}
