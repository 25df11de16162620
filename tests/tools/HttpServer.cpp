/*
 * Serves HTTP over raw sockets: one thread accepts connections and starts a detached thread for
 * each, which reads a single request, records it, asks the handler and then the interceptor for
 * the answer, and sends it. `mutex_` guards what these threads share with callers, while the
 * interceptor has a mutex of its own. `wake_` reports passed time, finished connections and the
 * end of the server. The destructor depends on its order: flag and shutdowns first, then the join,
 * then the wait for the serving threads.
 */
#include "tests/tools/HttpServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <system_error>
#include <utility>

using namespace std::chrono_literals;

namespace {

constexpr std::string_view lineEnd = "\r\n";
constexpr std::string_view headEnd = "\r\n\r\n";

/// Reads until `text` has `size` bytes. Returns false if the client sends less.
bool fill(int connection, size_t size, std::string* text) {
    char buffer[4096];
    // May leave more than `size` bytes in `text`, because recv() hands over whatever has arrived,
    // up to the buffer's size.
    while (text->size() < size) {
        const ssize_t count = recv(connection, buffer, sizeof buffer, 0);
        if (count <= 0)
            return false;
        text->append(buffer, static_cast<size_t>(count));
    }
    return true;
}

std::string headOf(const HttpServer::Answer& answer) {
    std::string head = "HTTP/1.1 " + std::to_string(answer.status) + " Status\r\n";
    for (const std::string& header : answer.headers)
        head.append(header).append(lineEnd);
    // The length is that of the whole body even if `cutAfter` shortens what is sent, so the client
    // can tell that bytes are missing.
    return head + "Content-Length: " + std::to_string(answer.body.size()) + "\r\nConnection: close\r\n\r\n";
}

/// Returns false if the client has gone.
bool sendAll(int connection, std::string_view bytes) {
    while (!bytes.empty()) {
        // Without MSG_NOSIGNAL, writing to a connection that the client has closed would raise
        // SIGPIPE and end the test process.
        const ssize_t count = ::send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0)
            return false;
        bytes.remove_prefix(static_cast<size_t>(count));
    }
    return true;
}

}  // namespace

std::string HttpServer::Request::header(std::string_view name) const {
    for (const std::string& line : headers) {
        const size_t colon = line.find(':');
        // Comparing the lengths first also skips lines without a colon. If only spaces follow the
        // colon, the search yields npos, which min() turns into the end of the line, so the value
        // is empty.
        if (colon == name.size() && strncasecmp(line.data(), name.data(), colon) == 0)
            return line.substr(std::min(line.size(), line.find_first_not_of(' ', colon + 1)));
    }
    return {};
}

HttpServer::HttpServer(int port) : listener_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(port));
    auto* const plainAddress = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    const int yes = 1;
    setsockopt(listener_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    // With port 0 the system picks a free port at bind(), and getsockname() writes it back into
    // `address`.
    if (bind(listener_, plainAddress, size) != 0 || listen(listener_, SOMAXCONN) != 0 ||
        getsockname(listener_, plainAddress, &size) != 0)
        throw std::system_error(errno, std::generic_category(), "cannot start the HTTP server");
    port_ = ntohs(address.sin_port);
    acceptor_ = std::thread([this] { accept(); });
    // A test may fork, and a thread that is just starting could then hold a lock of the allocator.
    std::unique_lock lock(mutex_);
    // The condition also covers a thread that has notified before this wait begins.
    started_.wait(lock, [this] { return accepting_; });
}

HttpServer::~HttpServer() {
    std::unique_lock lock(mutex_);
    // Set under the lock, so accept() either sees the flag or has already put its connection into
    // `connections_`, where the loop below reaches it.
    stopping_ = true;
    wake_.notify_all();
    // Wakes the thread that blocks in accept4(). The descriptor itself stays open until no thread
    // uses it.
    shutdown(listener_, SHUT_RDWR);
    for (const int connection : connections_)
        shutdown(connection, SHUT_RDWR);
    // accept() needs the mutex to see `stopping_`, so joining with the lock held would hang.
    lock.unlock();
    acceptor_.join();
    // Only that thread starts others.
    lock.lock();
    // Detached threads can't be joined, but they use the members until they have counted
    // themselves out.
    wake_.wait(lock, [this] { return serving_ == 0; });
    close(listener_);
}

std::string HttpServer::url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port_) + path;
}

void HttpServer::answer(Answer answer) {
    answerBy([answer = std::move(answer)](const Request&) { return answer; });
}

void HttpServer::answerBy(Handler handler) {
    const std::lock_guard lock(mutex_);
    // Requests that serve() has already recorded keep the handler it copied for them.
    handler_ = std::move(handler);
}

void HttpServer::intercept(Interceptor interceptor) {
    const std::lock_guard lock(interceptorMutex_);
    interceptor_ = std::move(interceptor);
}

void HttpServer::passTime(std::chrono::milliseconds time) {
    const std::lock_guard lock(mutex_);
    // The first call, even with 0 ms, switches later waits from real time to stepped time.
    passedTime_ = passedTime_.value_or(0ms) + time;
    wake_.notify_all();
}

HttpServer::Answer HttpServer::file(const Request& request, const std::string& content) {
    const std::string range = request.header("Range");
    constexpr std::string_view unit = "bytes=";
    if (!range.starts_with(unit))
        return {.body = content};
    const size_t start = std::strtoull(range.c_str() + unit.size(), nullptr, 10);
    const std::string size = std::to_string(content.size());
    if (start >= content.size())
        return {.status = 416, .headers = {"Content-Range: bytes */" + size}};
    return {.status = 206,
            .body = content.substr(start),
            .headers = {"Content-Range: bytes " + std::to_string(start) + "-" +
                        std::to_string(content.size() - 1) + "/" + size}};
}

std::vector<HttpServer::Request> HttpServer::requests() const {
    const std::lock_guard lock(mutex_);
    return requests_;
}

void HttpServer::forgetRequests() {
    const std::lock_guard lock(mutex_);
    requests_.clear();
}

void HttpServer::accept() {
    {
        const std::lock_guard lock(mutex_);
        accepting_ = true;
        started_.notify_all();
    }
    while (true) {
        const int connection = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
        // Taken only after accept4() has returned, so that waiting for a client blocks nobody
        // else.
        const std::lock_guard lock(mutex_);
        if (stopping_) {
            if (connection >= 0)
                close(connection);
            return;
        }
        if (connection < 0)
            continue;
        connections_.push_back(connection);
        // Counted before the thread starts; otherwise the destructor could see 0 and finish while
        // a thread is about to begin.
        serving_++;
        std::thread([this, connection] { serve(connection); }).detach();
    }
}

void HttpServer::serve(int connection) {
    Request request;
    if (receive(connection, &request)) {
        std::unique_lock lock(mutex_);
        // Recorded before the answer is sent, so a client that has its answer finds the request in
        // requests().
        requests_.push_back(request);
        // The copy lets the handler run without the mutex, so handlers can overlap and may call
        // requests() or passTime().
        const Handler handler = handler_;
        lock.unlock();
        send(connection, answerTo(request, handler));
    }
    const std::lock_guard lock(mutex_);
    // Removed under the same lock as the close, so the destructor can't shut down a descriptor
    // number that has been reused.
    std::erase(connections_, connection);
    close(connection);
    serving_--;
    wake_.notify_all();
}

HttpServer::Answer HttpServer::answerTo(const Request& request, const Handler& handler) {
    Answer answer = handler ? handler(request) : Answer();
    // Held during the call, which keeps interceptors to one at a time. An interceptor must
    // therefore not call intercept().
    const std::lock_guard lock(interceptorMutex_);
    if (interceptor_)
        interceptor_(request, &answer);
    return answer;
}

bool HttpServer::receive(int connection, Request* request) const {
    std::string text;
    while (text.find(headEnd) == std::string::npos) {
        // Asking for one byte more than there is makes fill() wait for new data and take what
        // comes.
        if (!fill(connection, text.size() + 1, &text))
            return false;
    }
    const size_t headSize = text.find(headEnd) + headEnd.size();

    const size_t lineSize = text.find(lineEnd);
    const std::string line = text.substr(0, lineSize);
    // For "GET /a?b=c HTTP/1.1" `target` is 4 and the last space is at 10, which gives the address
    // "/a?b=c", the path "/a" and the query "b=c".
    const size_t target = line.find(' ') + 1;
    const std::string address = line.substr(target, line.rfind(' ') - target);
    request->method = line.substr(0, target - 1);
    request->path = address.substr(0, address.find('?'));
    if (request->path.size() < address.size())
        request->query = address.substr(request->path.size() + 1);

    // Stops at the empty line that ends the head, whose line break takes up the last two bytes
    // before `headSize`.
    for (size_t start = lineSize + lineEnd.size(); start < headSize - lineEnd.size();) {
        const size_t end = text.find(lineEnd, start);
        request->headers.push_back(text.substr(start, end - start));
        start = end + lineEnd.size();
    }
    // Without this header the text is "", which converts to 0, so no body is awaited.
    const size_t bodySize = std::strtoull(request->header("Content-Length").c_str(), nullptr, 10);
    if (!fill(connection, headSize + bodySize, &text))
        return false;
    request->body = text.substr(headSize);
    return true;
}

/// Returns false if the server ends first.
bool HttpServer::waitFor(std::chrono::milliseconds delay) {
    std::unique_lock lock(mutex_);
    // A wait that begins here stays in real time, even if passTime() is called meanwhile.
    if (!passedTime_)
        return !wake_.wait_for(lock, delay, [this] { return stopping_; });
    // At least 1 ms, so that an answer without a delay still needs another passTime(). If 40 ms
    // have passed it is due at 41, and a step of 16 releases it.
    const std::chrono::milliseconds due = *passedTime_ + std::max(delay, 1ms);
    wake_.wait(lock, [this, due] { return stopping_ || *passedTime_ >= due; });
    return !stopping_;
}

void HttpServer::send(int connection, const Answer& answer) {
    if (!waitFor(answer.delay))
        return;
    std::string bytes = answer.raw.empty() ? headOf(answer) + answer.body : answer.raw;
    bytes.resize(std::min(bytes.size(), answer.cutAfter));
    if (answer.pause == 0ms)
        sendAll(connection, bytes);
    // The pause follows the last byte too, so the connection closes one pause after it.
    for (size_t i = 0; answer.pause > 0ms && i < bytes.size(); i++) {
        if (!sendAll(connection, {&bytes[i], 1}) || !waitFor(answer.pause))
            return;
    }
}
