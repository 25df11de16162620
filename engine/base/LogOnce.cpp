#include "engine/base/LogOnce.h"

#include <cstdarg>
#include <functional>
#include <mutex>
#include <set>

#include "engine/base/Log.h"
#include "engine/base/Strings.h"

namespace engine {
namespace {

// Beyond that many lines, all are forgotten.
constexpr size_t mostKnownLines = 1000;

}  // namespace

bool isNewLogLine(const std::string& line) {
    static std::mutex& mutex = *new std::mutex();
    // The hashes of the lines. These may be long.
    static std::set<size_t>& known = *new std::set<size_t>();
    const std::lock_guard lock(mutex);
    if (known.size() == mostKnownLines)
        known.clear();
    return known.insert(std::hash<std::string>()(line)).second;
}

void logOnce(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const std::string line = formatList(format, arguments);
    va_end(arguments);
    if (isNewLogLine(line))
        log("%s", line.c_str());
}

}  // namespace engine
