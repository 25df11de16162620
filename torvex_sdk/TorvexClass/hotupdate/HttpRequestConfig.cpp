#include "torvex_sdk/TorvexClass/hotupdate/HttpRequestConfig.h"

#include <cstdint>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/net/HttpClient.h"
#include "engine/net/HttpTransfer.h"

namespace TXUtils {
namespace {

/// An answer may list thousands of files, each with a long address that expires.
constexpr uint64_t largestAnswer = 16 << 20;

HttpReply post(const HttpRequestConfig& config) {
    engine::HttpRequest request;
    request.method = engine::HttpRequest::Method::Post;
    request.url = config.url;
    request.headers = config.headers;
    request.body = config.body;
    request.timeout = config.timeout;
    request.largestContent = largestAnswer;
    request.decompress = true;
    request.followRedirects = false;

    std::string body;
    const engine::HttpTransfer::Result result =
        engine::HttpTransfer().run(request, [&](std::string_view part, uint64_t /*size*/, int /*status*/) {
            body += part;
            return true;
        });
    return {.status = result.status, .body = std::move(body), .error = result.error};
}

}  // namespace

HttpReply requestWithRetry(const HttpRequestConfig& config) {
    constexpr int accepted = 200;
    HttpReply reply{.error = "unknown"};
    auto delay = config.retryDelay;
    for (int attempt = 0; attempt < config.maxRetries; attempt++) {
        reply = post(config);
        if (reply.status == accepted)
            break;
        std::this_thread::sleep_for(delay);
        delay *= 2;
    }
    return reply;
}

}  // namespace TXUtils
