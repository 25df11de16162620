#include "torvex_sdk/TorvexClass/net/ServerRequest.h"

#include <utility>

#include "engine/net/HttpClient.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"

void requestFromServer(const std::string& server, const std::string& path,
                       const std::function<void(const std::string* content)>& callback) {
    requestUrl(TorvexAppConfig::getInstance()->getServerUrl(server, path), callback);
}

void requestUrl(const std::string& url, const std::function<void(const std::string* content)>& callback) {
    engine::HttpRequest request;
    request.url = url;
    request.callback = [callback](const engine::HttpResponse* response) {
        callback(response->status == 200 ? &response->body : nullptr);
    };
    engine::HttpClient::getInstance()->send(std::move(request));
}

std::string withScheme(const std::string& host, const std::string& scheme) {
    return host.empty() || host.find("://") != std::string::npos ? host : scheme + host;
}
