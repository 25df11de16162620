#include "torvex_sdk/TorvexClass/net/Endpoint.h"

#include <algorithm>
#include <optional>

#include "torvex_sdk/TorvexClass/config/SdkLog.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"

namespace {

/// Returns null if the table does not have the action.
const Endpoint* findEndpoint(Endpoints endpoints, NET_ACT act) {
    const auto found = std::find_if(endpoints.begin(), endpoints.end(),
                                    [&](const Endpoint& endpoint) { return endpoint.act == act; });
    return found == endpoints.end() ? nullptr : &*found;
}

/// Returns "" if there is no address for the action.
std::string getEndpointUrl(Endpoints endpoints, NET_ACT act) {
    const Endpoint* const endpoint = findEndpoint(endpoints, act);
    return endpoint ? TorvexAppConfig::getInstance()->getServerUrl(endpoint->server, endpoint->path) : "";
}

/// Returns the text up to its first NUL, or "" if the content is not compressed.
std::string decompressText(const std::string& content) {
    return inflateText(content).value_or("").c_str();
}

}  // namespace

bool isReplyAccepted(Endpoints endpoints, NET_ACT act, const std::string& reply) {
    const Endpoint* const endpoint = findEndpoint(endpoints, act);
    return !endpoint || !endpoint->hasStatus || isRequestAccepted(reply);
}

RepeatedRequest makeEndpointRequest(Endpoints endpoints, engine::HttpRequest::Method method, NET_ACT act,
                                    const std::string& data) {
    RepeatedRequest request;
    request.method = method;
    // Without an address the client reports a failure. The data alone must not be taken for one.
    request.url = getEndpointUrl(endpoints, act);
    if (method == engine::HttpRequest::Method::Post) {
        request.body = data.c_str();
    } else if (!request.url.empty()) {
        if (data.size() > longestUrlData)
            torvex::sdkLog().error("{}: The server may refuse {} characters in an address.", request.url,
                                   data.size());
        request.url += data;
    }
    request.readReply = [endpoints, act](const std::string& content) {
        const Endpoint* const endpoint = findEndpoint(endpoints, act);
        const std::string reply = endpoint && endpoint->isCompressed ? decompressText(content) : content;
        return isReplyAccepted(endpoints, act, reply) ? std::optional(reply) : std::nullopt;
    };
    return request;
}
