#pragma once

#include <chrono>
#include <string>
#include <vector>

namespace TXUtils {

/// A request that is repeated until the server accepts it.
struct HttpRequestConfig {
    explicit HttpRequestConfig(std::string url) : url(std::move(url)) {}

    std::string url;
    std::string body = {};
    std::vector<std::string> headers = {
        "Accept-Encoding: gzip, deflate", "Connection: keep-alive",         "Accept: */*",
        "User-Agent: TorvexSDK/1.0",      "Content-Type: application/json",
    };
    /// The number of attempts.
    int maxRetries = 3;
    /// The pause after the first attempt. It doubles each time.
    std::chrono::milliseconds retryDelay{2000};
    /// For connecting, and for each part of the answer.
    std::chrono::seconds timeout{15};
};

struct HttpReply {
    int status = -1;         ///< the HTTP status, or -1 without an answer
    std::string body = {};   ///< decompressed
    std::string error = {};  ///< why there is no answer
};

/// Posts the request, and returns the first answer with status 200 or else the last one. A redirect is not
/// followed and counts as a failed attempt. Blocks its thread during all attempts, and for a pause after each
/// failed one.
HttpReply requestWithRetry(const HttpRequestConfig& config);

}  // namespace TXUtils
