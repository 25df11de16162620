#include "torvex_sdk/TorvexClass/tools/LogManager.h"

#include <array>

#include <spdlog/details/null_mutex.h>
#include <spdlog/details/os.h>
#include <spdlog/sinks/base_sink.h>
#include <spdlog/sinks/rotating_file_sink.h>
#include <spdlog/spdlog.h>

#include "engine/base/Log.h"
#include "engine/base/LogOnce.h"
#include "engine/files/FileUtils.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace torvex {
namespace {

using spdlog::level::level_enum;

constexpr const char* fileName = "log.json";
constexpr const char* messageAlone = "%v";
/// The platform log's priority for the lowest level; the others follow in the same order.
constexpr int tracePriority = 2;
constexpr size_t maxFileSize = size_t{2} * 1024 * 1024;
constexpr size_t maxFiles = 2;

/// Reads "log.json" as readSettingsFile() reads the other settings, except that it may be missing. That one
/// logs a damaged file through a logger, and there is none yet.
Json readConfig() {
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    Json config;
    for (const std::string& name : {std::string(fileName), std::string(files.packagePrefix) + fileName}) {
        const std::string text = files.getStringFromFile(name);
        if (text.empty())
            continue;
        if (parseJsonText(text, &config))
            break;
        engine::logOnce("The settings file \"%s\" is not used: %s", files.fullPathForFilename(name).c_str(),
                        findJsonFault(text).c_str());
    }
    return config;
}

level_enum levelOf(const std::string& name) {
    static constexpr std::array<std::string_view, 6> names{"trace", "debug", "info",
                                                           "warn",  "error", "fatal"};
    for (size_t level = 0; level < names.size(); ++level)
        if (names[level] == name)
            return static_cast<level_enum>(level);
    return level_enum::off;
}

/// Writes to the platform log under the logger's name.
template <typename Mutex>
class PlatformSink : public spdlog::sinks::base_sink<Mutex> {
public:
    explicit PlatformSink(std::string tag) : tag_(std::move(tag)) {}

protected:
    void sink_it_(const spdlog::details::log_msg& message) override {
        spdlog::memory_buf_t line;
        this->formatter_->format(message, line);
        const size_t length = line.size() - std::string_view(spdlog::details::os::default_eol).size();
        engine::platformLog(tracePriority + message.level, tag_.c_str(), "%.*s", static_cast<int>(length),
                            line.data());
    }
    void flush_() override {}

private:
    const std::string tag_;
};

template <typename Mutex>
std::shared_ptr<spdlog::logger> createLogger(const std::string& name) {
    return std::make_shared<spdlog::logger>(name, std::make_shared<PlatformSink<Mutex>>(name));
}

}  // namespace

LogManager* LogManager::getInstance() {
    static LogManager* const instance = new LogManager();
    return instance;
}

LogManager::LogManager() {
    const Json config = readConfig();
    for (const Json& entry : jsonArray(config, "loggers"))
        addLogger(entry);
    // If it were created later, setAllLogMode() would not have reached it.
    getLogger(sdkLogger);
}

/// Creates the logger that an element of "log.json" describes. A later one replaces an earlier one of the
/// same name, except that the first without a name stays.
void LogManager::addLogger(const Json& entry) {
    const std::string name = jsonString(entry, "name");
    if (name.empty() && loggers_.contains(name))
        return;
    const std::string format = jsonString(entry, "format");
    const bool isShared = jsonBool(entry, "multi-thread") || name == sdkLogger;
    const auto logger =
        isShared ? createLogger<std::mutex>(name) : createLogger<spdlog::details::null_mutex>(name);
    logger->set_pattern(format.empty() ? messageAlone : format);
    logger->set_level(levelOf(jsonString(entry, "level")));
    loggers_[name] = logger;

    // The library refuses a second logger of the same name, and the empty name is that of its own default.
    if (!name.empty()) {
        spdlog::drop(name);
        spdlog::register_logger(logger);
    }
}

std::shared_ptr<spdlog::logger> LogManager::getLogger(const char* name) {
    const std::lock_guard lock(mutex_);
    std::shared_ptr<spdlog::logger>& logger = loggers_[name];
    if (!logger) {
        logger = createLogger<std::mutex>(name);
        logger->set_level(allLoggersOff_ ? level_enum::off : level_enum::debug);
    }
    return logger;
}

void LogManager::setAllLogMode(int level) {
    const std::lock_guard lock(mutex_);
    allLoggersOff_ = level == level_enum::off;
    for (const auto& [name, logger] : loggers_)
        logger->set_level(static_cast<level_enum>(level));
}

void LogManager::setLogMode(int level, const std::string& name) {
    const std::lock_guard lock(mutex_);
    if (const auto found = loggers_.find(name); found != loggers_.end())
        found->second->set_level(static_cast<level_enum>(level));
}

void LogManager::setAllLogPattern(const std::string& pattern) {
    const std::lock_guard lock(mutex_);
    for (const auto& [name, logger] : loggers_)
        logger->set_pattern(pattern);
}

void LogManager::setLogPattern(const std::string& name, const std::string& pattern) {
    const std::lock_guard lock(mutex_);
    if (const auto found = loggers_.find(name); found != loggers_.end())
        found->second->set_pattern(pattern);
}

std::shared_ptr<spdlog::sinks::sink> LogManager::_createSharedFileSink() {
    const std::lock_guard lock(mutex_);
    if (!sharedFileSink_) {
        const std::string path = engine::FileUtils::getInstance()->getWritablePath() + "logs/logfile.txt";
        try {
            sharedFileSink_ =
                std::make_shared<spdlog::sinks::rotating_file_sink_mt>(path, maxFileSize, maxFiles);
        } catch (const spdlog::spdlog_ex& error) {
            loggers_[sdkLogger]->error("{}", error.what());
        }
    }
    return sharedFileSink_;
}

}  // namespace torvex
