#include "engine/net/HttpTransfer.h"

#include <fcntl.h>
#include <httplib.h>
#include <netdb.h>
#include <openssl/err.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <csignal>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <system_error>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/StreamInflater.h"
#include "engine/net/HttpAnswer.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Url.h"

namespace engine {
namespace {

constexpr int maxRedirects = 20;

/// An exchange may take the timeout of this many parts, and as long as its largest content needs at this
/// speed. Without that limit, a server that sends a byte now and then would hold its thread for ever.
constexpr int mostSlowParts = 4;
constexpr uint64_t slowestBytesPerSecond = uint64_t{8} << 10;

/// The bytes that an answer may have for each one of its largest content, beside its head: a server may send
/// each as a chunk of its own. Nobody waits for a server that sends without a pause, so without that limit it
/// could go on for ever with what is no content, like empty compressed blocks.
constexpr uint64_t mostBytesForOne = 6;

/// The transfers that are using the HTTP and TLS libraries. Both have statics that are destroyed when the
/// process ends, so all transfers must leave the libraries before that. Never destroyed itself.
struct LibraryUsers {
    std::mutex mutex;
    std::condition_variable changed;
    std::set<HttpTransfer*> transfers;
    bool processEnds = false;
};

LibraryUsers& libraryUsers() {
    static LibraryUsers& users = *new LibraryUsers;
    return users;
}

/// Runs when the process ends, before the statics that exist at its registration are destroyed.
void endTransfers() {
    constexpr std::chrono::seconds patience{1};
    LibraryUsers& users = libraryUsers();
    std::unique_lock lock(users.mutex);
    users.processEnds = true;
    for (HttpTransfer* const transfer : users.transfers)
        transfer->cancel();
    users.changed.wait_for(lock, patience, [&] { return users.transfers.empty(); });
}

/// Registered when the program is loaded, because the process could end in the middle of the first transfer.
const int registration = std::atexit(endTransfers);

/// Marks a transfer as a user of the libraries. Blocks forever once the process ends.
class LibraryUse {
public:
    explicit LibraryUse(HttpTransfer* transfer) : transfer_(transfer) {
        std::unique_lock lock(users_.mutex);
        users_.changed.wait(lock, [this] { return !users_.processEnds; });
        users_.transfers.insert(transfer);
    }
    ~LibraryUse() {
        const std::lock_guard lock(users_.mutex);
        users_.transfers.erase(transfer_);
        users_.changed.notify_all();
    }
    LibraryUse(const LibraryUse&) = delete;
    LibraryUse& operator=(const LibraryUse&) = delete;

private:
    LibraryUsers& users_ = libraryUsers();
    HttpTransfer* const transfer_;
};

/// How long the server may take.
struct Patience {
    std::chrono::milliseconds forPart;               ///< for connecting, and for each part of the exchange
    std::chrono::steady_clock::time_point deadline;  ///< for all of it

    bool isOver() const { return std::chrono::steady_clock::now() >= deadline; }
};

/// The bytes of one connection. The HTTP library writes the request to it, and finds no answer, which is left
/// for HttpAnswer: the library's own reader has no limits, and does not know all that servers send.
class Connection : public httplib::Stream {
public:
    Connection(int socket, SSL* tls, const Patience& patience)
        : socket_(socket), tls_(tls), patience_(patience) {
        fcntl(socket_, F_SETFL, fcntl(socket_, F_GETFL) | O_NONBLOCK);
    }

    /// Returns the number of bytes that have been read, 0 at the end, or -1.
    ssize_t receive(char* bytes, size_t size) {
        return exchange(
            [&] {
                return tls_ ? SSL_read(tls_, bytes, static_cast<int>(size)) : recv(socket_, bytes, size, 0);
            },
            POLLIN);
    }

    ssize_t write(const char* bytes, size_t size) override {
        const ssize_t count = exchange(
            [&] {
                return tls_ ? SSL_write(tls_, bytes, static_cast<int>(size)) : send(socket_, bytes, size, 0);
            },
            POLLOUT);
        return count > 0 ? count : -1;
    }
    ssize_t read(char* /*bytes*/, size_t /*size*/) override { return -1; }
    bool is_readable() const override { return true; }
    bool is_writable() const override { return true; }
    void get_remote_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
    void get_local_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
    socket_t socket() const override { return socket_; }

private:
    /// Calls `attempt` until it has moved some bytes. It waits for `event` in between, or for what TLS needs
    /// first.
    template <typename Attempt>
    ssize_t exchange(const Attempt& attempt, short event) {
        while (true) {
            // SSL_get_error() takes an older error for the one of this attempt.
            ERR_clear_error();
            const ssize_t count = attempt();
            if (count > 0)
                return count;
            if (tls_) {
                const int error = SSL_get_error(tls_, static_cast<int>(count));
                if (error == SSL_ERROR_ZERO_RETURN)
                    return 0;
                if (error != SSL_ERROR_WANT_READ && error != SSL_ERROR_WANT_WRITE)
                    return -1;
                event = error == SSL_ERROR_WANT_READ ? POLLIN : POLLOUT;
            } else if (count == 0 || (errno != EAGAIN && errno != EINTR)) {
                return count;
            }
            if (!waitFor(event))
                return -1;
        }
    }

    /// Returns false if nothing happens in time. What has arrived already is read also after the deadline,
    /// which may have passed while the app lay frozen in the background.
    bool waitFor(short event) const {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(patience_.deadline -
                                                                       std::chrono::steady_clock::now());
        pollfd entry{socket_, event, 0};
        return !patience_.isOver() &&
               poll(&entry, 1, static_cast<int>(std::min(patience_.forPart, left).count())) != 0;
    }

    const int socket_;
    SSL* const tls_;
    const Patience& patience_;
};

/// The library's client for plain or for secure connections.
template <typename Base>
class Client : public Base {
public:
    using Base::Base;

    /// Called once the request has been sent.
    std::function<void(Connection& connection)> readAnswer;
    const Patience* patience = nullptr;

private:
    bool process_socket(const typename Base::Socket& socket,
                        std::function<bool(httplib::Stream&)> talk) override {
        Connection connection(socket.sock, socket.ssl, *patience);
        talk(connection);
        readAnswer(connection);
        return true;
    }
};

/// The ways in which a content can be packed.
enum class Encoding { None, Gzip, Deflate, Unknown };

Encoding encodingOf(const HttpAnswer& answer) {
    std::vector<std::string> packings = answer.getWords("Content-Encoding");
    std::erase_if(packings, [](const std::string& word) { return !isPacking(word); });
    if (packings.empty())
        return Encoding::None;
    if (packings.size() > 1)
        return Encoding::Unknown;
    if (packings.front() == "deflate")
        return Encoding::Deflate;
    return packings.front() == "gzip" || packings.front() == "x-gzip" ? Encoding::Gzip : Encoding::Unknown;
}

/// Returns whether the request may be sent again to the address that an answer with this status names.
bool mayFollow(const HttpRequest& request, int status) {
    if (!request.followRedirects)
        return false;
    if (status == 307 || status == 308)
        return true;
    // Browsers turn a POST into a GET here. The answer to that would be taken for one to the content, which
    // nobody has received.
    return request.method == HttpRequest::Method::Get && (status == 301 || status == 302 || status == 303);
}

/// Writing to a connection that the server has closed sends this signal, which would end the process.
void blockPipeSignal() {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

/// Returns the numeric addresses of a host. This can take long and cannot be interrupted.
std::vector<std::string> resolve(const std::string& host) {
    addrinfo hints{};
    hints.ai_socktype = SOCK_STREAM;
    addrinfo* first = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &hints, &first) != 0)
        return {};
    std::vector<std::string> addresses;
    for (const addrinfo* info = first; info; info = info->ai_next) {
        char text[NI_MAXHOST];
        if (getnameinfo(info->ai_addr, info->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
            addresses.emplace_back(text);
    }
    freeaddrinfo(first);
    return addresses;
}

/// Returns the authorities that an Android phone trusts, read once. Each has a file there, under a name by
/// which OpenSSL does not look for it. Returns null elsewhere, where OpenSSL finds them by itself.
X509_STORE* authoritiesOfPhone() {
    const char* const system = std::getenv("ANDROID_ROOT");
    if (!system)
        return nullptr;
    static X509_STORE* const store = [system]() -> X509_STORE* {
        // From Android 14 on, only the first folder is kept up to date. It lies beside the system's.
        for (const char* const folder : {"/../apex/com.android.conscrypt/cacerts", "/etc/security/cacerts"}) {
            std::error_code error;
            const std::filesystem::directory_iterator files(std::string(system) + folder, error);
            if (error || begin(files) == end(files))
                continue;
            X509_STORE* const authorities = X509_STORE_new();
            for (const auto& file : files)
                X509_STORE_load_locations(authorities, file.path().c_str(), nullptr);
            ERR_clear_error();
            return authorities;
        }
        return nullptr;
    }();
    return store;
}

/// Makes OpenSSL accept only certificates that list this host among their alternative names. The HTTP library
/// would be content with the common name.
void requireAlternativeName(SSL_CTX* context, const std::string& host) {
    X509_VERIFY_PARAM* const rules = SSL_CTX_get0_param(context);
    X509_VERIFY_PARAM_set_hostflags(rules, X509_CHECK_FLAG_NEVER_CHECK_SUBJECT);
    if (X509_VERIFY_PARAM_set1_ip_asc(rules, host.c_str()) == 0)
        X509_VERIFY_PARAM_set1_host(rules, host.c_str(), host.size());
}

/// Returns why there is no answer, for the log.
std::string describe(httplib::Error error) {
    switch (error) {
        case httplib::Error::Connection:
            return "the server cannot be reached";
        case httplib::Error::ConnectionTimeout:
            return "the server does not react";
        case httplib::Error::SSLConnection:
            return "there is no secure connection";
        case httplib::Error::SSLServerVerification:
            return "the server's certificate is not valid";
        default:
            return "the connection has failed (" + httplib::to_string(error) + ")";
    }
}

/// Returns the request in the library's form, or nullopt if a header line is none.
std::optional<httplib::Request> messageOf(const HttpRequest& request) {
    httplib::Request message;
    for (const std::string& line : request.headers) {
        const auto [name, value] = splitHeader(line);
        if (name.empty() || line.find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos)
            return {};
        message.headers.emplace(name, value);
    }
    message.method = "GET";
    if (request.method == HttpRequest::Method::Post) {
        message.method = "POST";
        message.body = request.body;
        if (!message.has_header("Content-Type"))
            message.headers.emplace("Content-Type", "application/x-www-form-urlencoded");
    }
    return message;
}

}  // namespace

/// Sends a message to one server.
struct HttpTransfer::Exchange {
    HttpTransfer& transfer;
    const HttpRequest& request;
    const Receiver& receive;
    const Patience patience;
    Result result = {};
    std::string location = {};  ///< where the request goes on to, or empty

    void run(const Url& url, const httplib::Request& message) {
        result = {.error = "unknown host"};
        location.clear();
        const std::vector<std::string> addresses = resolve(url.host);
        const LibraryUse use(&transfer);
        for (const std::string& address : addresses) {
            const bool isConnected = url.secure ? send<httplib::SSLClient>(url, address, message)
                                                : send<httplib::ClientImpl>(url, address, message);
            if (isConnected || patience.isOver())
                return;
        }
    }

    /// Returns false if another address of the server may be tried.
    template <typename Base>
    bool send(const Url& url, const std::string& address, httplib::Request message) {
        Client<Base> client(url.host, url.port);
        client.set_hostname_addr_map({{url.host, address}});
        client.set_url_encode(false);
        client.set_connection_timeout(request.timeout);
        client.set_read_timeout(request.timeout);
        client.set_write_timeout(request.timeout);
        client.set_socket_options([this](int socket) { transfer.attach(socket); });
        if constexpr (std::is_same_v<Base, httplib::SSLClient>) {
            if (X509_STORE* const authorities = authoritiesOfPhone())
                SSL_CTX_set1_verify_cert_store(client.ssl_context(), authorities);
            requireAlternativeName(client.ssl_context(), url.host);
            // Many servers close without a notice. What has a size, chunks or a checksum is still found
            // incomplete.
            SSL_CTX_set_options(client.ssl_context(), SSL_OP_IGNORE_UNEXPECTED_EOF);
            limitHandshake(client.ssl_context());
        }
        bool isAnswered = false;
        client.patience = &patience;
        client.readAnswer = [&](Connection& connection) {
            isAnswered = true;
            readAnswer(connection);
        };

        message.path = url.target;
        httplib::Response unused;
        auto error = httplib::Error::Canceled;
        if (!transfer.isCancelled())
            client.send(message, unused, error);
        if (!isAnswered)
            result = {.error = describe(error)};
        return isAnswered ||
               (error != httplib::Error::Connection && error != httplib::Error::ConnectionTimeout);
    }

    void readAnswer(Connection& connection) {
        uint64_t room = 2 * HttpAnswer::largestHead + mostBytesForOne * request.largestContent;
        bool isTooLarge = false;
        HttpAnswer answer([&](char* bytes, size_t size) {
            const ssize_t count = connection.receive(bytes, size);
            room -= std::min(room, static_cast<uint64_t>(std::max<ssize_t>(count, 0)));
            isTooLarge = room == 0;
            // A connection that cancel() has cut off looks as if the server had closed it.
            return isTooLarge || transfer.isCancelled() ? -1 : count;
        });
        if (!answer.readHead()) {
            result = {.error = "no answer"};
            return;
        }
        const int status = answer.getStatus();
        const std::vector<std::string> locations = answer.getHeaders("Location");
        location = mayFollow(request, status) && !locations.empty() ? locations.front() : "";
        if (!location.empty())
            return;

        const Encoding encoding = request.decompress ? encodingOf(answer) : Encoding::None;
        const uint64_t size = encoding == Encoding::None ? answer.getContentSize() : 0;
        uint64_t received = 0;
        isTooLarge = size > request.largestContent;
        const auto take = [&](std::string_view part) {
            received += part.size();
            isTooLarge = received > request.largestContent;
            return !isTooLarge && receive(part, size, status);
        };
        // Servers call the stream "deflate" with and without the header of zlib.
        StreamInflater inflater(encoding == Encoding::Deflate);
        const auto inflate = [&](std::string_view part) { return inflater.add(part, take); };
        const auto readPacked = [&] {
            // Some servers tell the size that the content had before they packed it.
            return (answer.readContent(inflate) || (answer.isClosed() && received > 0)) &&
                   inflater.isComplete();
        };

        const bool isComplete = !isTooLarge && encoding != Encoding::Unknown &&
                                (encoding == Encoding::None ? answer.readContent(take) : readPacked());
        if (isComplete)
            result = {.status = status};
        else
            result = {.error = isTooLarge ? "the answer is too large" : "the answer is incomplete or damaged",
                      .canContinue = encoding == Encoding::None && !isTooLarge,
                      .isTooLarge = isTooLarge};
    }

    /// Cuts the connection off if the server takes too long to prove who it is. The library waits for each
    /// byte of that anew.
    void limitHandshake(SSL_CTX* context) {
        SSL_CTX_set_app_data(context, this);
        SSL_CTX_set_info_callback(context, [](const SSL* tls, int /*where*/, int /*value*/) {
            const auto* const exchange = static_cast<Exchange*>(SSL_CTX_get_app_data(SSL_get_SSL_CTX(tls)));
            if (exchange->patience.isOver())
                shutdown(SSL_get_fd(tls), SHUT_RDWR);
        });
    }
};

HttpTransfer::~HttpTransfer() {
    attach(-1);
}

HttpTransfer::Result HttpTransfer::run(const HttpRequest& request, const Receiver& receive) try {
    std::optional<Url> url = Url::parse(request.url);
    std::optional<httplib::Request> message = messageOf(request);
    if (!url || !message)
        return {.error = "invalid request"};
    blockPipeSignal();
    const Patience patience{.forPart = request.timeout,
                            .deadline = std::chrono::steady_clock::now() + mostSlowParts * request.timeout +
                                        std::chrono::seconds(request.largestContent / slowestBytesPerSecond)};
    Exchange exchange{*this, request, receive, patience};
    for (int redirects = 0; redirects <= maxRedirects; redirects++) {
        exchange.run(*url, *message);
        if (exchange.location.empty())
            return exchange.result;
        const std::optional<Url> next = url->follow(exchange.location);
        if (!next)
            return {.error = "invalid redirect"};
        if (!next->hasOriginOf(*url))
            message->headers.erase("Authorization");
        url = next;
    }
    return {.error = "too many redirects"};
} catch (const std::exception& error) {
    return {.error = error.what()};
}

void HttpTransfer::cancel() {
    const std::lock_guard lock(mutex_);
    cancelled_ = true;
    if (socket_ >= 0)
        shutdown(socket_, SHUT_RDWR);
}

void HttpTransfer::attach(int socket) {
    const std::lock_guard lock(mutex_);
    if (socket_ >= 0)
        close(socket_);
    socket_ = socket >= 0 ? fcntl(socket, F_DUPFD_CLOEXEC, 0) : -1;
    // cancel() may have come after the last look at the mark and before there was a socket to cut off.
    if (cancelled_ && socket_ >= 0)
        shutdown(socket_, SHUT_RDWR);
}

bool HttpTransfer::isCancelled() const {
    const std::lock_guard lock(mutex_);
    return cancelled_;
}

}  // namespace engine
