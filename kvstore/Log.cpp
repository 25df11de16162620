#include "kvstore/Log.h"

#include <atomic>
#include <cstdio>

namespace kv {

static std::atomic<LogLevel> lowestLevel = LogLevel::Info;

void setLogLevel(LogLevel level) {
    lowestLevel = level;
}

void log(LogLevel level, std::string_view message) {
    if (level >= lowestLevel)
        std::fprintf(stderr, "kvstore: %.*s\n", static_cast<int>(message.size()), message.data());
}

}  // namespace kv
