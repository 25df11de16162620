#include "torvex_sdk/TorvexClass/tools/ProtectedServer.h"

#include <optional>

#include "engine/net/Url.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

bool isProtectedServer(const std::string& url) {
    const std::optional<engine::Url> address = engine::Url::parse(url);
    if (address && address->isProtected())
        return true;
    torvex::logErrorOnce("\"{}\" is not used, because it is not an HTTPS server.", withoutQuery(url));
    return false;
}
