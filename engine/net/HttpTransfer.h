#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>

namespace engine {

struct HttpRequest;

/// One HTTP exchange, which blocks its thread. HttpClient and Downloader run it in the background; code that
/// has a thread of its own may use it directly. When the process ends, every running exchange is cut off, and
/// its thread may never return from run().
class HttpTransfer {
public:
    /// Takes the next part of the answer's content. `size` is the size of the whole content, or 0 if that is
    /// unknown, and `status` the HTTP status. Returning false ends the transfer.
    using Receiver = std::function<bool(std::string_view part, uint64_t size, int status)>;

    struct Result {
        int status = -1;         ///< the HTTP status, or -1 without a complete answer
        std::string error = {};  ///< why there is none
        /// Whether a further request may ask for the rest of an incomplete content. It may not if the content
        /// was decompressed or is too large.
        bool canContinue = true;
        bool isTooLarge = false;  ///< the content has exceeded the request's limit
    };

    HttpTransfer() = default;
    ~HttpTransfer();
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    /// Sends the request, and hands over the content of the answer as it arrives, whatever the status.
    /// The request's callback is not used. Returns when the answer is complete or has failed, and leaves
    /// SIGPIPE blocked on this thread. Never throws.
    Result run(const HttpRequest& request, const Receiver& receive);

    /// Makes run() fail soon, or as soon as it is called. Any thread may call this.
    void cancel();

private:
    struct Exchange;

    /// Remembers the socket that is used from now on.
    void attach(int socket);
    bool isCancelled() const;

    mutable std::mutex mutex_;
    bool cancelled_ = false;
    /// Our own handle of the socket, or -1. The HTTP library may close its handle at any time, and the number
    /// could then stand for something else.
    int socket_ = -1;
};

}  // namespace engine
