/*
 * Writes the input to a fake device as a configuration file, announces it as hot-updated, then
 * triggers the events by timer and at three named moments. The device, Java side and engine are
 * static, so they are shared by all runs in the process.
 */
#include "engine/base/Log.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"

using ad::event::AdWorthEventUtils;
using ad::event::AWESendingTime;

// Reads the input as "ad_worth_event.json", and sends the events whose conditions hold.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::setLogSink([](int, const char*, const char*) {});
    static const FakeDevice device;
    static FakeJavaSide java;
    static SteppedEngine engine;

    const std::string name = "ad_worth_event.json";
    device.write("package/" + name, std::string(reinterpret_cast<const char*>(data), size));
    // Fetched before the notification so that the singleton already exists when the observers are
    // told.
    AdWorthEventUtils* const events = AdWorthEventUtils::getInstance();
    TXHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.notify(
        {.success = true, .updatedPaths = {name}});
    // The events' timer sends those of AWESendingTime::update.
    engine.step(1, 3);
    for (const auto time : {AWESendingTime::gameStart, AWESendingTime::interShow, AWESendingTime::adShow})
        events->sendEventsInTimePoint(time);
    // The Java side outlives this run, so its recorded calls would otherwise pile up.
    java.forgetCalls();
    return 0;
}
