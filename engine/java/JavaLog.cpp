#include "engine/java/JavaLog.h"

#include <cstdlib>

#include "engine/base/Log.h"
#include "engine/base/LogPriority.h"
#include "engine/java/JavaCall.h"
#include "kvstore/Log.h"

namespace engine::java {
namespace {

// The default sink, for lines that cannot be delivered to Java.
LogSink fallback = nullptr;

bool tryWriteToJava(int priority, const char* tag, const char* line) {
    // The bridge logs failed calls, so guard against recursion.
    static thread_local bool calling = false;
    Bridge* const java = bridge();
    if (calling || !java)
        return false;
    calling = true;
    Value nothing;
    const bool written =
        java->callStatic(engineHelperClass, "log", "(ILjava/lang/String;Ljava/lang/String;)V",
                         {priority, std::string(tag), std::string(line)}, &nothing);
    calling = false;
    return written;
}

void writeLine(int priority, const char* tag, const char* line) {
    if (!tryWriteToJava(priority, tag, line))
        fallback(priority, tag, line);
}

void writeStoreLine(kv::LogLevel level, std::string_view message) {
    const int priority = level == kv::LogLevel::Info      ? LogPriority::info
                         : level == kv::LogLevel::Warning ? LogPriority::warning
                                                          : LogPriority::error;
    platformLog(priority, "kvstore", "%.*s", static_cast<int>(message.size()), message.data());
}

}  // namespace

void sendLogToJava() {
    fallback = setLogSink(nullptr);
    setLogSink(writeLine);
    kv::setLogSink(writeStoreLine);
    // The virtual machine may shut down before the last line is logged.
    std::atexit([] { setLogSink(nullptr); });
}

}  // namespace engine::java
