#pragma once

#include <functional>
#include <string>

/// Gets `path` with its query from the server that "app.txt" lists under the name `server`. Calls `callback`
/// once, in a later frame: with the content, or with null if the request fails or the address is not set.
void requestFromServer(const std::string& server, const std::string& path,
                       const std::function<void(const std::string* content)>& callback);
/// Does the same with a complete URL.
void requestUrl(const std::string& url, const std::function<void(const std::string* content)>& callback);

/// Returns the address of a host with its scheme, which is `scheme` if it has none. "" stays "".
std::string withScheme(const std::string& host, const std::string& scheme = "http://");
