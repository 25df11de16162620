#include <httplib.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

#include <cstdlib>
#include <memory>
#include <thread>

#include "engine/net/HttpClient.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/TemporaryFolder.h"

namespace engine {
namespace {

/// A key with a certificate for "localhost" that it has signed itself.
struct Identity {
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{EVP_RSA_gen(2048), EVP_PKEY_free};
    std::unique_ptr<X509, decltype(&X509_free)> certificate{X509_new(), X509_free};

    Identity() {
        X509* const x509 = certificate.get();
        X509_gmtime_adj(X509_getm_notBefore(x509), 0);
        X509_gmtime_adj(X509_getm_notAfter(x509), 3600);
        X509_set_pubkey(x509, key.get());
        X509_NAME* const name = X509_get_subject_name(x509);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                                   reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
        X509_set_issuer_name(x509, name);
        X509_sign(x509, key.get(), EVP_sha256());
    }

    /// Returns the certificate as the text of a file.
    std::string text() const {
        const std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
        PEM_write_bio_X509(memory.get(), certificate.get());
        char* bytes = nullptr;
        const long size = BIO_get_mem_data(memory.get(), &bytes);
        return {bytes, static_cast<size_t>(size)};
    }
};

class HttpsTest : public EngineTest {
protected:
    HttpsTest() {
        server.Get("/", [](const httplib::Request&, httplib::Response& response) {
            response.set_content("secret", "text/plain");
        });
        server.Get("/bytes", [](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider(
                byteCount, "text/plain",
                [](size_t, size_t, httplib::DataSink& sink) { return sink.write("x", 1); });
        });
    }
    ~HttpsTest() override {
        server.stop();
        thread.join();
        unsetenv("SSL_CERT_FILE");
        unsetenv("ANDROID_ROOT");
    }

    /// Returns the server's answer, or "" if the client refuses to talk to it.
    std::string ask(const std::string& host, const std::string& path = "/") {
        std::string body;
        bool isDone = false;
        HttpRequest request;
        request.url = "https://" + host + ":" + std::to_string(port) + path;
        request.callback = [&](const HttpResponse* response) {
            body = response->body;
            isDone = true;
        };
        HttpClient::getInstance()->send(std::move(request));
        EXPECT_TRUE(stage.stepUntil([&] { return isDone; }));
        return body;
    }

    static constexpr size_t byteCount = 10'000;

    Identity identity;
    TemporaryFolder folder;
    httplib::SSLServer server{identity.certificate.get(), identity.key.get()};
    const int port = server.bind_to_any_port("127.0.0.1");
    std::thread thread{[this] { server.listen_after_bind(); }};
};

TEST_F(HttpsTest, TalksOnlyToServersWithATrustedCertificateOfTheirOwn) {
    EXPECT_EQ(ask("localhost"), "") << "nobody trusts this certificate yet";
    setenv("SSL_CERT_FILE", folder.write("trusted.pem", identity.text()).c_str(), 1);
    EXPECT_EQ(ask("localhost"), "secret");
    EXPECT_EQ(ask("127.0.0.1"), "") << "the certificate is for another name";
}

TEST_F(HttpsTest, TrustsTheAuthoritiesOfAnAndroidPhone) {
    folder.write("etc/security/cacerts/5ed36f99.0", identity.text());
    setenv("ANDROID_ROOT", folder.path().c_str(), 1);
    EXPECT_EQ(ask("localhost"), "secret");
}

TEST_F(HttpsTest, ContentMayArriveByteByByte) {
    setenv("SSL_CERT_FILE", folder.write("trusted.pem", identity.text()).c_str(), 1);
    EXPECT_EQ(ask("localhost", "/bytes"), std::string(byteCount, 'x'));
}

}  // namespace
}  // namespace engine
