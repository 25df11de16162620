#include "torvex_sdk/TorvexClass/tools/LocalTime.h"

#include <fmt/chrono.h>

#include "engine/schedule/Clock.h"

std::string localTimeText() {
    const std::time_t now = engine::wallTime();
    return fmt::format("{:%Y-%m-%d %H:%M:%S}",
                       fmt::gmtime(now + engine::Clock::current().utcOffsetSeconds(now)));
}
