#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

/// A real HTTP server on the loopback address, for as long as it lives. It records every request byte for
/// byte and answers as the test says; until the test says anything, with 200 and no content. Any thread may
/// use it.
class HttpServer {
public:
    struct Request {
        std::string method;
        std::string path;   ///< what comes before the first "?"
        std::string query;  ///< what comes after it
        std::vector<std::string> headers;
        std::string body;

        /// Returns the value of the header `name`, or "" if there is none.
        std::string header(std::string_view name) const;
    };

    struct Answer {
        int status = 200;
        std::string body = {};
        /// Lines like "Location: /other". The length of the body is added.
        std::vector<std::string> headers = {};
        /// How long the client has to wait; see passTime(). With `forever` the server hangs.
        std::chrono::milliseconds delay{0};
        /// How long the client waits for each byte after the first one. Without a pause they come together.
        std::chrono::milliseconds pause{0};
        /// Cuts the connection after so many bytes of the answer, its head included.
        size_t cutAfter = std::string::npos;
        /// Replaces the whole answer, head included, with these bytes.
        std::string raw = {};
    };
    static constexpr std::chrono::hours forever{1};

    /// Decides about one request. It runs on a thread of the server, for several requests at once.
    using Handler = std::function<Answer(const Request&)>;

    /// Listens at `port`, or at any free one. Throws if that fails.
    explicit HttpServer(int port = 0);
    /// Cuts all open connections.
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    /// Returns the address of `path` on this server: "http://127.0.0.1:8080/path".
    std::string url(const std::string& path = {}) const;

    /// Sets the answer to all further requests.
    void answer(Answer answer);
    void answerBy(Handler handler);

    /// Sees each request with the answer that is about to be sent, which it may change. There is one call at
    /// a time, on a thread of the server.
    using Interceptor = std::function<void(const Request&, Answer*)>;
    void intercept(Interceptor interceptor);

    /// Makes answers wait for the time of a game that is stepped: from the first call on, delays pass only in
    /// these calls, and an answer without a delay is sent during the next one.
    void passTime(std::chrono::milliseconds time);

    /// Returns `content` as the answer to a request that may ask for a part of it ("Range: bytes=100-").
    static Answer file(const Request& request, const std::string& content);

    /// Returns the requests that have arrived completely, oldest first.
    std::vector<Request> requests() const;
    /// Makes requests() begin anew, which a server that runs for long needs.
    void forgetRequests();

private:
    void accept();
    void serve(int connection);
    bool receive(int connection, Request* request) const;
    Answer answerTo(const Request& request, const Handler& handler);
    bool waitFor(std::chrono::milliseconds delay);
    void send(int connection, const Answer& answer);

    int listener_;
    int port_;

    mutable std::mutex mutex_;
    std::condition_variable started_;
    bool accepting_ = false;
    std::condition_variable wake_;  ///< notified when one of the next three changes
    bool stopping_ = false;
    int serving_ = 0;                                      ///< the threads that serve a connection each
    std::optional<std::chrono::milliseconds> passedTime_;  ///< the sum of passTime(), once that is used
    Handler handler_;
    std::mutex interceptorMutex_;
    Interceptor interceptor_;
    std::vector<Request> requests_;
    std::vector<int> connections_;
    std::thread acceptor_;
};
