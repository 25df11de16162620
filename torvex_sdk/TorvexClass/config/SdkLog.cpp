#include "torvex_sdk/TorvexClass/config/SdkLog.h"

#include "torvex_sdk/TorvexClass/config/LogManager.h"

namespace torvex {

spdlog::logger& sdkLog() {
    return *LogManager::getInstance()->getLogger(LogManager::sdkLogger);
}

}  // namespace torvex
