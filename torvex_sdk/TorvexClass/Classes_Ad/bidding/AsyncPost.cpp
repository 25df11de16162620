/*
 * Sends one JSON body by HTTP POST through the engine's client, logs a reply whose status is not
 * 200, and hands the reply on in either case.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AsyncPost.h"

#include <utility>

#include "torvex_sdk/TorvexClass/net/ServerRequest.h"

namespace ad {

void asyncPost(const std::string& host, const std::string& path, const std::string& body,
               const std::function<void(const engine::HttpResponse&)>& callback) {
    engine::HttpRequest request;
    request.method = engine::HttpRequest::Method::Post;
    request.url = withScheme(host) + (path.starts_with('/') ? "" : "/") + path;
    request.headers = {"Accept-Encoding: deflate, gzip", "Content-Type: application/json"};
    request.decompress = true;
    request.body = body;
    request.timeout = std::chrono::seconds(10);
    // The URL and the callback are copied into the closure, because the reply comes after this
    // function has returned and `request` has been moved away.
    request.callback = [url = request.url, callback](const engine::HttpResponse* response) {
        if (response->status != 200)
            logFailedRequest(url, *response);
        if (callback)
            callback(*response);
    };
    engine::HttpClient::getInstance()->send(std::move(request));
}

}  // namespace ad
