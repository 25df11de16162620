#pragma once

#include <functional>
#include <string>

#include "engine/net/HttpClient.h"

namespace ad {

/// Posts a JSON text to a path on `host`, which may have a port and a scheme, and else is asked by HTTP.
/// Calls `callback`, which may be empty, once in a later frame, as engine::HttpClient does. The reply is
/// decompressed. Main thread only.
void asyncPost(const std::string& host, const std::string& path, const std::string& body,
               const std::function<void(const engine::HttpResponse&)>& callback);

}  // namespace ad
