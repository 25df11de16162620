#include "engine/net/HttpTransfer.h"

#include <fcntl.h>
#include <httplib.h>
#include <netdb.h>
#include <openssl/err.h>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <csignal>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <optional>
#include <set>
#include <system_error>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Strings.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Url.h"

namespace engine {
namespace {

constexpr int maxRedirects = 20;

/// Limits for the head of an answer. The HTTP library overflows the stack on a very long status line.
constexpr size_t longestLine = size_t{8} << 10;
constexpr size_t largestHead = size_t{64} << 10;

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

/// Makes the HTTP library create its last static, the pattern for the first line of an answer, and registers
/// endTransfers() after that.
struct LibraryStatics : httplib::ClientImpl {
    LibraryStatics() : ClientImpl("localhost") {
        // The client gets its own request back, which is no answer, but is compared with the pattern.
        httplib::detail::BufferStream echo;
        httplib::Request request;
        httplib::Response response;
        httplib::Error error;
        process_request(echo, request, response, false, error);
        std::atexit(endTransfers);
    }
};

/// Created when the program is loaded, because the process could end in the middle of the first transfer.
const LibraryStatics libraryStatics;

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

/// The bytes of one connection. It stands in for the HTTP library's own class, which sets no limits and
/// decodes the headers.
class Connection : public httplib::Stream {
public:
    /// Collects in `head` the lines that have arrived since the last content.
    Connection(int socket, SSL* tls, std::string* head) : socket_(socket), tls_(tls), head_(head) {
        if (tls_)
            SSL_set_mode(tls_, SSL_MODE_AUTO_RETRY);
    }

    ssize_t read(char* bytes, size_t size) override {
        const ssize_t count =
            tls_ ? SSL_read(tls_, bytes, static_cast<int>(size)) : recv(socket_, bytes, size, 0);
        if (count <= 0)
            return count;
        // The library asks for lines byte by byte, and for content in larger parts.
        if (size > 1)
            startHead();
        else if (!addToHead(*bytes))
            return -1;
        return count;
    }
    ssize_t write(const char* bytes, size_t size) override {
        const ssize_t count =
            tls_ ? SSL_write(tls_, bytes, static_cast<int>(size)) : send(socket_, bytes, size, 0);
        return count > 0 ? count : -1;
    }
    bool is_readable() const override { return true; }
    bool is_writable() const override { return true; }
    void get_remote_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
    void get_local_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
    socket_t socket() const override { return socket_; }

private:
    void startHead() {
        head_->clear();
        lineStart_ = 0;
    }

    /// Returns false if the head grows too large.
    bool addToHead(char byte) {
        *head_ += byte;
        if (byte == '\n')
            lineStart_ = head_->size();
        return head_->size() <= largestHead && head_->size() - lineStart_ <= longestLine;
    }

    const int socket_;
    SSL* const tls_;
    std::string* const head_;
    size_t lineStart_ = 0;
};

/// The library's client for plain or for secure connections.
template <typename Base>
class Client : public Base {
public:
    using Base::Base;

    /// The head of the answer as it was received.
    std::string head;

private:
    bool process_socket(const typename Base::Socket& socket,
                        std::function<bool(httplib::Stream&)> talk) override {
        Connection connection(socket.sock, socket.ssl, &head);
        return talk(connection);
    }
};

/// Splits a header line into its name and its value, without the blanks around the value.
std::pair<std::string, std::string> splitHeader(std::string_view line) {
    const size_t colon = std::min(line.find(':'), line.size());
    const std::string_view value = trim(line.substr(std::min(colon + 1, line.size())));
    return {std::string(line.substr(0, colon)), std::string(value)};
}

/// Returns whether the library can decompress the content.
bool isCompressed(const httplib::Response& head) {
    const std::string encoding = head.get_header_value("Content-Encoding");
    return encoding == "gzip" || encoding == "deflate" || encoding == "br";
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

/// Returns the address that the head of an answer redirects to, or "" if it names none.
std::string findLocation(std::string_view head) {
    for (const std::string& line : split(head, '\n')) {
        const auto [name, value] = splitHeader(line);
        if (strcasecmp(name.c_str(), "Location") == 0)
            return value;
    }
    return {};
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
        std::error_code error;
        const std::filesystem::directory_iterator files(std::string(system) + "/etc/security/cacerts", error);
        if (error)
            return nullptr;
        X509_STORE* const authorities = X509_STORE_new();
        for (const auto& file : files)
            X509_STORE_load_locations(authorities, file.path().c_str(), nullptr);
        ERR_clear_error();
        return authorities;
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
    Result result = {};
    std::string location = {};  ///< where the request goes on to, or empty

    void run(const Url& url, const httplib::Request& message) {
        result = {.error = "unknown host"};
        location.clear();
        const std::vector<std::string> addresses = resolve(url.host);
        const LibraryUse use(&transfer);
        for (const std::string& address : addresses) {
            const httplib::Error error = url.secure ? send<httplib::SSLClient>(url, address, message)
                                                    : send<httplib::ClientImpl>(url, address, message);
            if (error != httplib::Error::Connection && error != httplib::Error::ConnectionTimeout)
                return;
        }
    }

    template <typename Base>
    httplib::Error send(const Url& url, const std::string& address, httplib::Request message) {
        Client<Base> client(url.host, url.port);
        client.set_hostname_addr_map({{url.host, address}});
        client.set_url_encode(false);
        client.set_decompress(request.decompress);
        client.set_connection_timeout(request.timeout);
        client.set_read_timeout(request.timeout);
        client.set_write_timeout(request.timeout);
        client.set_socket_options([this](int socket) { transfer.attach(socket); });
        if constexpr (std::is_same_v<Base, httplib::SSLClient>) {
            if (X509_STORE* const authorities = authoritiesOfPhone())
                SSL_CTX_set1_verify_cert_store(client.ssl_context(), authorities);
            requireAlternativeName(client.ssl_context(), url.host);
        }

        uint64_t size = 0;
        uint64_t received = 0;
        int status = 0;
        bool isDecompressed = false;
        bool isTooLarge = false;
        message.path = url.target;
        message.response_handler = [&](const httplib::Response& head) {
            status = head.status;
            location = mayFollow(request, status) ? findLocation(client.head) : "";
            isDecompressed = request.decompress && isCompressed(head);
            // With chunks, the library would tell the size of each chunk.
            if (!isDecompressed && !head.has_header("Transfer-Encoding"))
                size = head.get_header_value<uint64_t>("Content-Length");
            isTooLarge = size > request.largestContent;
            return location.empty() && !isTooLarge;
        };
        message.content_receiver = [&](const char* bytes, size_t count, uint64_t, uint64_t) {
            received += count;
            isTooLarge = received > request.largestContent;
            return !isTooLarge && receive({bytes, count}, size, status);
        };

        httplib::Response response;
        auto error = httplib::Error::Canceled;
        if (!transfer.isCancelled())
            client.send(message, response, error);
        if (error == httplib::Error::Success || !location.empty())
            result = {.status = response.status};
        else
            result = {.error = isTooLarge ? "the answer is too large" : httplib::to_string(error),
                      .canContinue = !isDecompressed && !isTooLarge};
        return error;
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
    Exchange exchange{*this, request, receive};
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
