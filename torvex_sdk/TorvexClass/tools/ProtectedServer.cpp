#include "torvex_sdk/TorvexClass/tools/ProtectedServer.h"

#include <optional>

#include "engine/net/Url.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

bool isProtectedServer(const std::string& url) {
    const std::optional<engine::Url> address = engine::Url::parse(url);
    if (address && address->isProtected())
        return true;
    // The query may tell secrets, and is often a signature that changes each time.
    torvex::logErrorOnce("\"{}\" is not used, because it is not an HTTPS server.",
                         url.substr(0, url.find('?')));
    return false;
}
