#pragma once

#include <functional>
#include <string>

namespace engine {
struct HttpResponse;
}

/// Gets `path` with its query from the server that "app.txt" lists under the name `server`. Calls `callback`
/// once, in a later frame: with the content, or with null if the request fails or the address is not set.
void requestFromServer(const std::string& server, const std::string& path,
                       const std::function<void(const std::string* content)>& callback);

/// Logs once that a request has failed, with the server's address and the reason. The query is left out,
/// since it may tell secrets. Does nothing if `url` is "", which "app.txt" may leave so on purpose.
void logFailedRequest(const std::string& url, const engine::HttpResponse& response);

/// Returns the address of a host with its scheme, which is `scheme` if it has none. "" stays "".
std::string withScheme(const std::string& host, const std::string& scheme = "http://");
