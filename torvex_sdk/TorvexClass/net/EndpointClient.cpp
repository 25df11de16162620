#include "torvex_sdk/TorvexClass/net/EndpointClient.h"

#include <algorithm>
#include <optional>

#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

using engine::HttpRequest;

namespace {

/// Returns the text up to its first NUL, or "" if the content is not compressed.
std::string decompressText(const std::string& content) {
    return inflateText(content).c_str();
}

}  // namespace

void EndpointClient::sendHttp(NET_ACT act, const std::string& data, const ReplyCallback& callback,
                              int retries, int delaySeconds) const {
    sendRepeatedly(makeRequest(HttpRequest::Method::Get, act, data, callback, retries, delaySeconds));
}

void EndpointClient::sendHttpDyTime(NET_ACT act, const std::string& data, const ReplyCallback& callback,
                                    int retries, int delaySeconds) const {
    sendRepeatedlyLater(makeRequest(HttpRequest::Method::Get, act, data, callback, retries, delaySeconds));
}

bool EndpointClient::checkResponeDataStatus(NET_ACT act, const std::string& reply) const {
    const Endpoint* const endpoint = findEndpoint(act);
    return !endpoint || !endpoint->hasStatus || isRequestAccepted(reply);
}

std::string EndpointClient::getUrl(NET_ACT act) const {
    const Endpoint* const endpoint = findEndpoint(act);
    return endpoint ? TorvexAppConfig::getInstance()->getServerUrl(endpoint->server, endpoint->path) : "";
}

/// Returns null if the table does not have the action.
const Endpoint* EndpointClient::findEndpoint(NET_ACT act) const {
    const auto found = std::find_if(endpoints_.begin(), endpoints_.end(),
                                    [&](const Endpoint& endpoint) { return endpoint.act == act; });
    return found == endpoints_.end() ? nullptr : &*found;
}

RepeatedRequest EndpointClient::makeRequest(HttpRequest::Method method, NET_ACT act, const std::string& data,
                                            const ReplyCallback& callback, int retries,
                                            int delaySeconds) const {
    RepeatedRequest request;
    request.method = method;
    // Without an address the client reports a failure. The data alone must not be taken for one.
    request.url = getUrl(act);
    if (method == HttpRequest::Method::Post) {
        request.body = data.c_str();
    } else if (!request.url.empty()) {
        if (data.size() > longestUrlData)
            torvex::sdkLog().error("{}: The server may refuse {} characters in an address.", request.url,
                                   data.size());
        request.url += data;
    }
    request.readReply = [this, act](const std::string& content) {
        const Endpoint* const endpoint = findEndpoint(act);
        const std::string reply = endpoint && endpoint->isCompressed ? decompressText(content) : content;
        return checkResponeDataStatus(act, reply) ? std::optional(reply) : std::nullopt;
    };
    request.callback = callback;
    request.retries = retries;
    request.delaySeconds = delaySeconds;
    return request;
}
