#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

#include "torvex_sdk/TorvexClass/tools/LogManager.h"

namespace torvex {

spdlog::logger& sdkLog() {
    return *LogManager::getInstance()->getLogger(LogManager::sdkLogger);
}

}  // namespace torvex
