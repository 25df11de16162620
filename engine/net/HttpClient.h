#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace engine {

struct HttpResponse;

/// What HttpClient sends.
struct HttpRequest {
    enum class Method { Get, Post };

    Method method = Method::Get;
    /// An http or https address. It is sent byte for byte, so the caller encodes what needs encoding.
    std::string url = {};
    /// Lines like "Content-Type: text/plain". A POST without that one is sent as form data.
    std::vector<std::string> headers = {};
    /// The content of a POST: any bytes, or none.
    std::string body = {};
    /// Names the request in the log line about a failed transfer. Without a tag, a failure is not logged.
    std::string tag = {};
    /// How long the server may take to connect, and then to send or accept each part of the exchange. All of
    /// it may take four times as long, and a second more for each 8 KB of the largest content.
    std::chrono::milliseconds timeout{30'000};
    /// The most bytes that the answer may contain. A larger one counts as a failed transfer. Real answers
    /// have a few kilobytes, and files, which are larger, are a matter for the Downloader.
    uint64_t largestContent = 1 << 20;
    /// Whether a content that the server declares as compressed is decompressed. The limit then holds for
    /// what comes out.
    bool decompress = false;
    /// Whether redirects are followed. One that is not is an answer like any other. A POST only ever follows
    /// 307 and 308: the others would have its content dropped.
    bool followRedirects = true;
    /// Receives the response, which is valid during the call. The client always passes one. May be empty.
    std::function<void(const HttpResponse* response)> callback = {};
    /// Receives the status of the response before that, as soon as it is known: on another thread, and also
    /// while the game is in the background, where no frames run. May be empty.
    std::function<void(int status)> statusCallback = {};
};

/// What came of a request.
struct HttpResponse {
    /// True if a complete answer arrived, whatever its status.
    bool succeeded = false;
    /// The HTTP status, or -1 if the transfer failed.
    int status = -1;
    /// The content exactly as received, unless the request asks for decompression. Empty if the transfer
    /// failed.
    std::string body;
    /// Why the transfer failed, for a log. Empty if it succeeded.
    std::string error;
};

/// Sends HTTP requests in the background, several at a time. Main thread only.
class HttpClient {
public:
    /// Returns the client, which is never destroyed.
    static HttpClient* getInstance();

    /// Sends `request` and calls its callback exactly once, in a later frame: with the answer, or with a
    /// failed response if there is no network, the server does not answer in time, the certificate is not
    /// trusted or the address is invalid. Requests that are still open when the process ends are dropped.
    void send(HttpRequest request);

private:
    HttpClient() = default;
};

}  // namespace engine
