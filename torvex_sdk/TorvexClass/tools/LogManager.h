#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

#include <nlohmann/json_fwd.hpp>

namespace spdlog {
class logger;
namespace sinks {
class sink;
}
}  // namespace spdlog

namespace torvex {

/// The SDK's named loggers, which write to the platform log. "log.json" says how each of them is set up.
/// Levels are spdlog's numbers: 0 trace, 1 debug, 2 info, 3 warn, 4 error, 5 critical, 6 off. Any thread may
/// use the manager; a logger that "log.json" does not call "multi-thread" belongs to one thread.
class LogManager {
public:
    /// The logger of the SDK itself, which always exists and serves any thread. sdkLog() returns it.
    static constexpr const char* sdkLogger = "torvex";

    /// Returns the manager that everybody shares, which the first call creates.
    static LogManager* getInstance();

    /// Creates the loggers of "log.json", and the SDK's own if it is not among them. Each element of its
    /// array "loggers" has a "name", a "format" (a pattern of spdlog; "%v", the message alone, if it is
    /// missing), a "level" from "trace" to "fatal" (any other text is "off"), and "multi-thread".
    LogManager();

    /// Returns the logger of that name, which is never null. A name that "log.json" does not have gets a new
    /// logger at level 1, or one that is off if setAllLogMode() has switched all of them off.
    std::shared_ptr<spdlog::logger> getLogger(const char* name);

    /// Set the level of every logger, or of one. An unknown name is ignored.
    void setAllLogMode(int level);
    void setLogMode(int level, const std::string& name);
    /// Set how every logger, or one, formats its lines. Times are local.
    void setAllLogPattern(const std::string& pattern);
    void setLogPattern(const std::string& name, const std::string& pattern);

    /// Returns the sink that writes "logs/logfile.txt" in the writable folder, for loggers that shall write
    /// there too; none does by itself. At 2 MiB a new file begins, and two older ones are kept. Returns null
    /// if the file cannot be created.
    std::shared_ptr<spdlog::sinks::sink> _createSharedFileSink();

private:
    void addLogger(const nlohmann::json& entry);

    std::mutex mutex_;  ///< guards everything below
    bool allLoggersOff_ = false;
    std::unordered_map<std::string, std::shared_ptr<spdlog::logger>> loggers_;
    std::shared_ptr<spdlog::sinks::sink> sharedFileSink_;
};

}  // namespace torvex
