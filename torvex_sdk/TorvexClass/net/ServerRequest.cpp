#include "torvex_sdk/TorvexClass/net/ServerRequest.h"

#include <utility>

#include <fmt/format.h>

#include "engine/net/HttpClient.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/WithoutQuery.h"

void requestFromServer(const std::string& server, const std::string& path,
                       const std::function<void(const std::string* content)>& callback) {
    engine::HttpRequest request;
    request.url = TorvexAppConfig::getInstance()->getServerUrl(server, path);
    request.callback = [url = request.url, callback](const engine::HttpResponse* response) {
        const bool isAnswered = response->status == 200;
        if (!isAnswered)
            logFailedRequest(url, *response);
        callback(isAnswered ? &response->body : nullptr);
    };
    engine::HttpClient::getInstance()->send(std::move(request));
}

void logFailedRequest(const std::string& url, const engine::HttpResponse& response) {
    if (url.empty())
        return;
    std::string reason = response.error;
    if (response.succeeded)
        reason = response.status == 200 ? "the server has not accepted it"
                                        : fmt::format("status {}", response.status);
    torvex::logErrorOnce("A request to {} has failed: {}", withoutQuery(url), reason);
}

std::string withScheme(const std::string& host, const std::string& scheme) {
    return host.empty() || host.find("://") != std::string::npos ? host : scheme + host;
}
