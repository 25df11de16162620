#pragma once

#include "engine/events/EventListener.h"

/// A gyroscope reading: the rotation around each axis of the device, and the sensor's timestamp in seconds.
struct Gyroscope {
    double x = 0;
    double y = 0;
    double z = 0;
    double timestamp = 0;
};

class EventGyroscope : public engine::Event {
public:
    explicit EventGyroscope(const Gyroscope& reading);

    const Gyroscope& getGyroscope() const { return reading_; }

private:
    const Gyroscope reading_;
};

/// A listener that receives every gyroscope reading, on the main thread.
class EventListenerGyroscope : public engine::EventListener {
public:
    static const char* const listenerId;

    static EventListenerGyroscope* create(std::function<void(const Gyroscope&, engine::Event*)> callback);

    bool checkAvailable() const override { return true; }
    EventListenerGyroscope* clone() const override;
    void handle(engine::Event* event) override;

private:
    std::function<void(const Gyroscope&, engine::Event*)> onReading_;
};
