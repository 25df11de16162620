/*
 * Checks whom the client trusts over HTTPS, and how it copes with slow or abruptly closed
 * connections. An Identity makes a key and a self-signed certificate in memory, and a SecureServer
 * presents it on a free local port. The tests steer the client's trust through environment
 * variables, which must be set before ask() sends a request, and compare the returned text, where
 * "" means refusal. HesitantServer works on a bare socket instead, since it must stall in the
 * middle of the handshake.
 */
#include <httplib.h>
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <memory>
#include <thread>

#include "engine/net/HttpClient.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/TemporaryFolder.h"

namespace engine {
namespace {

/// A key with a certificate that it has signed itself.
struct Identity {
    // Owned here and released with the matching OpenSSL function.
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
    std::unique_ptr<X509, decltype(&X509_free)> certificate{X509_new(), X509_free};

    /// The alternative names are a list like "DNS:localhost,IP:127.0.0.1", or "" for none.
    Identity(const std::string& commonName, const std::string& alternativeNames) {
        // The field counts from zero, so 2 means version 3, the one that may carry extensions such
        // as alternative names.
        constexpr int version3 = 2;
        X509* const x509 = certificate.get();
        X509_set_version(x509, version3);
        // Valid from now on for 3600 seconds, which is ample for a test.
        X509_gmtime_adj(X509_getm_notBefore(x509), 0);
        X509_gmtime_adj(X509_getm_notAfter(x509), 3600);
        X509_set_pubkey(x509, key.get());
        X509_NAME* const name = X509_get_subject_name(x509);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                                   reinterpret_cast<const unsigned char*>(commonName.c_str()), -1, -1, 0);
        // Issuer and subject are the same name, which makes the certificate its own authority.
        // Trusting it therefore takes no further certificate.
        X509_set_issuer_name(x509, name);
        if (!alternativeNames.empty()) {
            const std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> extension(
                X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, alternativeNames.c_str()),
                X509_EXTENSION_free);
            // Adds a copy, so the extension above is still ours to free.
            X509_add_ext(x509, extension.get(), -1);
        }
        // Has to come last: the signature covers the name, the dates, the key and the extensions,
        // and a later change would make it invalid.
        X509_sign(x509, key.get(), EVP_sha256());
    }

    /// Returns the certificate as the text of a file.
    std::string text() const {
        const std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
        PEM_write_bio_X509(memory.get(), certificate.get());
        char* bytes = nullptr;
        // The bytes belong to the BIO and have no zero at the end, so the text is built from
        // pointer and size before the BIO is freed.
        const long size = BIO_get_mem_data(memory.get(), &bytes);
        return {bytes, static_cast<size_t>(size)};
    }
};

/// A server on this machine that proves who it is with an identity. Like many, it closes without a notice.
class SecureServer {
public:
    static constexpr size_t byteCount = 10'000;

    explicit SecureServer(const Identity& identity)
        : server_(identity.certificate.get(), identity.key.get()) {
        // Leaves out the TLS notice that normally precedes closing. The client then sees a bare
        // end of the connection and must judge by itself whether the content was complete.
        SSL_CTX_set_quiet_shutdown(server_.ssl_context(), 1);
        server_.Get("/", [](const httplib::Request&, httplib::Response& response) {
            response.set_content("secret", "text/plain");
        });
        // The provider is called again until 10,000 bytes have been written, one byte at a time.
        server_.Get("/bytes", [](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider(
                byteCount, "text/plain",
                [](size_t, size_t, httplib::DataSink& sink) { return sink.write("x", 1); });
        });
        // Gives no length, so the client learns the end of the content only from the closed
        // connection.
        server_.Get("/until-closed", [](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider("text/plain", [](size_t, httplib::DataSink& sink) {
                sink.write("hello", 5);
                sink.done();
                return true;
            });
        });
        // Announces 10,000 bytes, writes five in the first call and returns false in the second,
        // where the offset is 5. That breaks the answer off.
        server_.Get("/cut", [](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider(byteCount, "text/plain",
                                          [](size_t offset, size_t, httplib::DataSink& sink) {
                                              return offset == 0 && sink.write("hello", 5);
                                          });
        });
        server_.Get("/elsewhere", [](const httplib::Request& request, httplib::Response& response) {
            response.set_redirect(request.get_param_value("to"), 307);
        });
        // Binding comes before the thread starts, so port() is valid as soon as the constructor
        // returns.
        port_ = server_.bind_to_any_port("127.0.0.1");
        thread_ = std::thread([this] { server_.listen_after_bind(); });
    }
    ~SecureServer() {
        // Stopping ends the loop in the thread; without it join() would not return.
        server_.stop();
        thread_.join();
    }

    int port() const { return port_; }

private:
    httplib::SSLServer server_;
    int port_;
    std::thread thread_;
};

class HttpsTest : public EngineTest {
protected:
    // The environment belongs to the whole process, so a variable left behind would change what
    // later tests trust.
    ~HttpsTest() override {
        unsetenv("SSL_CERT_FILE");
        unsetenv("ANDROID_ROOT");
    }

    // Makes this certificate the whole content of the list. A second call overwrites the file and
    // so withdraws the trust in the former one.
    void trust(const Identity& trusted) {
        setenv("SSL_CERT_FILE", folder.write("trusted.pem", trusted.text()).c_str(), 1);
    }

    /// Returns the server's answer, or "" if the client refuses to talk to it.
    std::string ask(const SecureServer& asked, const std::string& host, const std::string& path = "/") {
        std::string body;
        bool isDone = false;
        HttpRequest request;
        request.url = "https://" + host + ":" + std::to_string(asked.port()) + path;
        request.callback = [&](const HttpResponse* response) {
            body = response->body;
            // Keeps the reason for the test, as "" alone does not tell a refused certificate from
            // a damaged answer.
            fault = response->error;
            isDone = true;
        };
        HttpClient::getInstance()->send(std::move(request));
        EXPECT_TRUE(stage.stepUntil([&] { return isDone; }));
        return body;
    }

    // Stands before the server, which is built from it; members are initialised in the order of
    // their declaration.
    const Identity identity{"localhost", "DNS:localhost"};
    const SecureServer server{identity};
    TemporaryFolder folder;
    std::string fault;  ///< why there was no answer to the last request
};

TEST_F(HttpsTest, TalksOnlyToServersWithATrustedCertificateOfTheirOwn) {
    // Asking before and after trust() in one process also checks that the client does not hold on
    // to its first list of authorities.
    EXPECT_EQ(ask(server, "localhost"), "") << "nobody trusts this certificate yet";
    EXPECT_EQ(fault, "the server's certificate is not valid");
    trust(identity);
    EXPECT_EQ(ask(server, "localhost"), "secret");
    // Host names are compared without regard to upper and lower case.
    EXPECT_EQ(ask(server, "LocalHost"), "secret");
    EXPECT_EQ(ask(server, "127.0.0.1"), "") << "the certificate is for another name";
    EXPECT_EQ(fault, "the server's certificate is not valid");
}

TEST_F(HttpsTest, OnlyTheAlternativeNamesOfACertificateCount) {
    const struct {
        const char* commonName;
        const char* alternativeNames;
        const char* host;
        const char* answer;
    } cases[] = {
        {"localhost", "", "localhost", ""},
        {"localhost", "DNS:other.example", "localhost", ""},
        {"other.example", "DNS:a.example,DNS:localhost", "localhost", "secret"},
        {"127.0.0.1", "DNS:127.0.0.1", "127.0.0.1", ""},
        {"other.example", "IP:127.0.0.1", "127.0.0.1", "secret"},
    };
    for (const auto& [commonName, alternativeNames, host, answer] : cases) {
        const Identity other(commonName, alternativeNames);
        trust(other);
        // The temporary server lives until the end of this statement, long enough for ask() to get
        // its answer.
        EXPECT_EQ(ask(SecureServer(other), host), answer) << commonName << " " << alternativeNames;
    }
}

TEST_F(HttpsTest, ARedirectNeverLeadsToAPlainServer) {
    trust(identity);
    HttpServer plain;
    plain.answer({.body = "forged"});
    EXPECT_EQ(ask(server, "localhost", "/elsewhere?to=" + plain.url()), "");
    // An empty answer is not enough: the request must not even have been sent to the plain server.
    EXPECT_TRUE(plain.requests().empty());
    // The counterpart shows that redirects within HTTPS do work, so the refusal above has to do
    // with the plain target.
    EXPECT_EQ(ask(server, "localhost", "/elsewhere?to=/"), "secret");
}

TEST_F(HttpsTest, TrustsTheAuthoritiesOfAnAndroidPhone) {
    folder.write("etc/security/cacerts/5ed36f99.0", identity.text());
    // SSL_CERT_FILE stays unset in this test, so trust can only come from the folder below
    // ANDROID_ROOT.
    setenv("ANDROID_ROOT", folder.path().c_str(), 1);
    EXPECT_EQ(ask(server, "localhost"), "secret");
}

// Both certificates carry the same name and lie in files of the same name, but have different
// keys. Only the order of the folders decides which is found: the one under "apex", a neighbour of
// the system folder, must win, and the server with the former key is refused.
TEST_F(HttpsTest, TheListOfAuthoritiesThatIsKeptUpToDateGoesFirst) {
    const Identity former("localhost", "DNS:localhost");
    folder.write("system/etc/security/cacerts/5ed36f99.0", former.text());
    folder.write("apex/com.android.conscrypt/cacerts/5ed36f99.0", identity.text());
    setenv("ANDROID_ROOT", folder.path("system").c_str(), 1);
    EXPECT_EQ(ask(server, "localhost"), "secret");
    EXPECT_EQ(ask(SecureServer(former), "localhost"), "");
}

/// A server that sends a byte of its part of the handshake now and then.
class HesitantServer {
public:
    HesitantServer() : listener_(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        // The port is still zero here, which lets the system choose a free one; getsockname() then
        // tells which it was.
        bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener_, 1);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        port_ = ntohs(address.sin_port);
        // Starts last, when the listening socket is ready for serve() to use.
        thread_ = std::thread([this] { serve(); });
    }
    /// Returns once the client has gone.
    ~HesitantServer() {
        // serve() waits in accept() for a client and then sends until that client is gone, so a
        // test must connect once before this object is destroyed.
        thread_.join();
        close(listener_);
    }

    std::string url() const { return "https://127.0.0.1:" + std::to_string(port_); }

private:
    void serve() const {
        const int connection = accept(listener_, nullptr, nullptr);
        // The head of a message of 16 KB.
        const std::string start("\x16\x03\x03\x40\x00\x02\x00\x3f\xfc", 9);
        // After the nine prepared bytes it sends the zero that ends the empty string, again and
        // again. At 50 ms per byte, the promised 16 KB would take more than 13 minutes.
        // MSG_NOSIGNAL turns writing to a closed connection into an error, which ends the loop,
        // instead of a signal that would end the process.
        for (size_t i = 0; send(connection, i < start.size() ? &start[i] : "", 1, MSG_NOSIGNAL) == 1; i++)
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        close(connection);
    }

    int listener_;
    int port_ = 0;
    std::thread thread_;
};

// A byte arrives every 50 ms, well within the limit of 200 ms, so a limit on silence alone would
// not help. The time has to be counted for the handshake as a whole.
TEST_F(HttpsTest, AHandshakeThatNeverEndsIsCutOff) {
    const HesitantServer hesitant;
    bool isDone = false;
    const auto start = std::chrono::steady_clock::now();
    HttpClient::getInstance()->send({.url = hesitant.url(),
                                     .timeout = std::chrono::milliseconds(200),
                                     .largestContent = 1000,
                                     .callback = [&](const HttpResponse* response) {
                                         EXPECT_FALSE(response->succeeded);
                                         isDone = true;
                                     }});
    // The server's destructor at the end of the test waits for its connection to close, so the
    // client must drop it and not merely report the failure.
    EXPECT_TRUE(stage.stepUntil([&] { return isDone; }));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

TEST_F(HttpsTest, ContentMayArriveByteByByte) {
    trust(identity);
    EXPECT_EQ(ask(server, "localhost", "/bytes"), std::string(SecureServer::byteCount, 'x'));
}

TEST_F(HttpsTest, ContentMayEndWithTheConnectionUnlessItsSizeIsKnown) {
    trust(identity);
    // Neither a length nor a closing notice is sent, and the client takes the closed connection as
    // the end of the content.
    EXPECT_EQ(ask(server, "localhost", "/until-closed"), "hello");
    // Here five of 10,000 announced bytes arrive. The client must report a failure and not pass on
    // the piece it has.
    EXPECT_EQ(ask(server, "localhost", "/cut"), "");
    EXPECT_EQ(fault, "the answer is incomplete or damaged");
}

}  // namespace
}  // namespace engine
