#include "torvex_sdk/TorvexClass/tools/ProtectedServer.h"

#include <fmt/format.h>

#include <optional>

#include "engine/base/LogOnce.h"
#include "engine/net/Url.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

bool isProtectedServer(const std::string& url) {
    const std::optional<engine::Url> address = engine::Url::parse(url);
    if (address && address->isProtected())
        return true;
    const std::string line = fmt::format("\"{}\" is not used, because it is not an HTTPS server.", url);
    if (engine::isNewLogLine(line))
        torvex::sdkLog().error(line);
    return false;
}
