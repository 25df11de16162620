#pragma once

#include <functional>
#include <string>

namespace ad {

/// Gets `path` with its query from the server that "app.txt" lists under the name `server`. Calls `callback`
/// once, in a later frame: with the content, or with null if the request fails or the address is not set.
void requestWorth(const std::string& server, const std::string& path,
                  const std::function<void(const std::string* content)>& callback);

}  // namespace ad
