/*
 * Runs the HTTP client against a small server in the same process and compares what is sent,
 * received, refused and logged. A request goes out through the fixture's send(), whose callback
 * copies the answer into `replies`. Callbacks run while the stage is stepped, so a test sends
 * first and then steps until the expected answers are there; exchange() does both for a single
 * request. Several tests are tables in which a row pairs a server's answer with the expected
 * result, so a new case is usually a new row.
 */
#include "engine/net/HttpClient.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "tests/engine/EngineTest.h"
#include "tests/tools/Gzip.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/RefusedThreads.h"

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace engine {
namespace {

/// What a test keeps of a response.
struct Reply {
    // Tells whether the transfer worked, not whether the server was pleased: a complete 404 counts
    // as a success, while a failed transfer has the status -1 and an empty body.
    bool succeeded;
    int status;
    std::string body;
};

// Takes a view with its own length, so a piece that contains zero bytes is repeated whole. Zero
// times gives "".
std::string repeat(std::string_view text, size_t times) {
    std::string result;
    for (size_t i = 0; i < times; i++)
        result += text;
    return result;
}

class HttpClientTest : public EngineTest {
protected:
    HttpServer server;

    /// Sends a request, whose answer is appended to `replies`.
    void send(HttpRequest request) {
        // Replaces a callback that the caller may have set. It copies the three fields, so that a
        // test can look at them after the callback has returned.
        request.callback = [this](const HttpResponse* response) {
            replies.push_back({response->succeeded, response->status, response->body});
        };
        HttpClient::getInstance()->send(std::move(request));
    }

    /// Sends a request and returns its answer.
    Reply exchange(HttpRequest request) {
        // Forgets older answers, so that the first entry belongs to this request. That holds as
        // long as no earlier request from send() is still open.
        replies.clear();
        send(std::move(request));
        EXPECT_TRUE(stage.stepUntil([this] { return !replies.empty(); }));
        // at() throws if the wait ended without an answer, which fails the test instead of reading
        // from an empty vector.
        return replies.at(0);
    }

    std::vector<Reply> replies;
};

TEST_F(HttpClientTest, EveryByteArrivesAsItWasSent) {
    // Quotes, brackets, an empty parameter, a broken escape (%zz), a raw umlaut and a '#' must
    // reach the server unchanged, and so must a query of more than 100,000 bytes.
    const std::string query = "data=[\"a\"]&&b={%41%zz+ä}#c" + std::string(100'000, 'x');
    // The length is given because the content starts with a zero byte, at which a plain C string
    // would end.
    const std::string body("\0\r\n\xff", 4);
    // The header promises gzip, but these four bytes are none. As the request leaves `decompress`
    // alone, they must come through untouched.
    server.answer({.status = 404, .body = body, .headers = {"Content-Encoding: gzip"}});

    HttpRequest request;
    request.method = HttpRequest::Method::Post;
    request.url = server.url("/a//b/../c.php?" + query);
    request.headers = {"Authorization: Bearer A b", "X-Empty:"};
    request.body = body;
    const Reply reply = exchange(request);

    EXPECT_TRUE(reply.succeeded);
    EXPECT_EQ(reply.status, 404);
    EXPECT_EQ(reply.body, body);
    const HttpServer::Request received = server.requests().at(0);
    EXPECT_EQ(received.method, "POST");
    EXPECT_EQ(received.path, "/a//b/../c.php");
    EXPECT_EQ(received.query, query);
    EXPECT_EQ(received.body, body);
    EXPECT_THAT(received.headers, Contains("Authorization: Bearer A b"));
    EXPECT_THAT(received.headers, Contains("X-Empty: "));
    // The request names no content type, so this is what the client adds to a POST by itself.
    EXPECT_EQ(received.header("Content-Type"), "application/x-www-form-urlencoded");
    // Without `decompress` the client must not offer to take packed content.
    EXPECT_EQ(received.header("Accept-Encoding"), "");
}

TEST_F(HttpClientTest, FailedTransfersAreReportedOnce) {
    // The temporary server is gone at the end of this statement, so the address is well formed but
    // nobody answers there.
    const std::string gone = HttpServer().url();
    // The sizes of (1 << 20) + 1 bytes lie one byte above 1 MiB. They are sent once with an
    // announced length and once without, so the client has to count what arrives as well as read
    // the header.
    const struct {
        const char* fault;
        HttpServer::Answer answer;
        // Left empty, it stands for the address of the fixture's server, except in the row that
        // tests an empty address.
        std::string url = {};
        std::vector<std::string> headers = {};
    } cases[] = {
        {"nobody listens", {}, gone},
        {"no address", {}, ""},
        {"a line break in the address", {}, server.url("/a\r\nHost: b")},
        {"a line break in a header", {}, {}, {"A: b\r\nC: d"}},
        {"late", {.delay = HttpServer::forever}},
        {"cut off in the content", {.body = std::string(1000, 'a'), .cutAfter = 500}},
        {"cut off at once", {.cutAfter = 0}},
        {"rubbish", {.raw = "Welcome to the mail server\r\n"}},
        {"too large", {.body = std::string((1 << 20) + 1, 'a')}},
        {"too large, and the server does not tell",
         {.raw = "HTTP/1.1 200 OK\r\n\r\n" + std::string((1 << 20) + 1, 'a')}},
        {"a chunk that is cut off",
         {.raw = "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n6\r\nhello"}},
        {"no last chunk", {.raw = "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nhello\r\n"}},
        {"two sizes", {.raw = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\nContent-Length: 5\r\n\r\nhello"}},
        {"two sizes in one line", {.raw = "HTTP/1.1 200 OK\r\nContent-Length: 5, 2\r\n\r\nhello"}},
        {"a packed transfer",
         {.raw = "HTTP/1.1 200 OK\r\nTransfer-Encoding: gzip, chunked\r\n\r\n5\r\nhello\r\n0\r\n\r\n"}},
        {"half a status", {.raw = "HTTP/1.1 20\r\n\r\nHTTP/1.1 200 OK\r\n\r\nhello"}},
        {"interim answers without end",
         {.raw = repeat("HTTP/1.1 100 Continue\r\n\r\n", 10'000) + "HTTP/1.1 200 OK\r\n\r\n"}},
        {"an endless status line", {.raw = "HTTP/1.1 200 " + std::string(2'000'000, 'a') + "\r\n\r\n"}},
        {"an endless second status line",
         {.raw = "HTTP/1.1 100 Continue\r\n\r\nHTTP/1.1 200 " + std::string(2'000'000, 'a') + "\r\n\r\n"}},
    };
    for (const auto& [fault, answer, url, headers] : cases) {
        SCOPED_TRACE(fault);
        server.answer(answer);
        HttpRequest request;
        // The condition covers both parts before the question mark. The row without an address is
        // recognised by its place in the table, so it must stay the second one.
        request.url = fault == cases[1].fault || !url.empty() ? url : server.url();
        request.headers = headers;
        // Bounds the row whose answer is delayed forever; with a longer limit that row alone would
        // hold up the test.
        request.timeout = 200ms;
        const Reply reply = exchange(request);
        EXPECT_FALSE(reply.succeeded);
        EXPECT_EQ(reply.status, -1);
        EXPECT_EQ(reply.body, "");
    }
    // A second report of the last request would turn up during these steps. exchange() has emptied
    // the list before that request, so exactly one entry may be left.
    stage.step(10);
    EXPECT_EQ(replies.size(), 1u);
}

TEST_F(HttpClientTest, RareButCorrectAnswersAreUnderstood) {
    // Announces five bytes. Rows that send "hello and more" after such a length check that the
    // client stops there and drops the rest.
    const std::string end = "Content-Length: 5\r\n\r\nhello";
    const std::string chunked = "HTTP/1.1 200 OK\r\nTransfer-Encoding: Chunked\r\n\r\n";
    // These rows mark the border to the failures above: the same size given twice is fine ("5,
    // 5"), two different ones are not; a missing blank line after the last chunk is fine, a
    // missing last chunk is not. A length of -1 counts as no length, so the content runs until the
    // connection closes.
    const struct {
        std::string raw;
        // Empty for the 204 answer, which has no content by definition even if it announces five
        // bytes. The transfer still succeeds.
        std::string body;
    } cases[] = {
        {chunked + "5\r\nhello\r\n0\r\nExpires: never\r\nX: y\r\n\r\n", "hello"},
        {chunked + "1;a=b\r\nh\r\n00004 \r\nello\r\n0;c\r\n\r\n", "hello"},
        {chunked + "5\r\nhello\r\n0\r\n", "hello"},
        {"HTTP/1.1 103 Early Hints\r\nContent-Length: 9\r\n\r\nHTTP/1.1 100 \r\n\r\nHTTP/1.1 200 OK\r\n" +
             end,
         "hello"},
        {"HTTP/1.0 200\ncontent-length:5\n\nhello and more", "hello"},
        {"HTTP/1.1 204 No Content\r\n" + end, ""},
        {"HTTP/1.1 200 OK\r\nContent-Length:\r\n\t5\r\ncontent-length: 5\r\n\r\nhello and more", "hello"},
        {"HTTP/1.1 200 OK\r\nContent-Length: 5, 5\r\n\r\nhello and more", "hello"},
        {"HTTP/1.1 200 OK\r\nContent-Length : 5\r\n\r\nhello and more", "hello"},
        {"HTTP/1.1 200 OK\r\nContent-Length: -1\r\n\r\nhello", "hello"},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: Identity\r\n" + end + " and more", "hello"},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\ntransfer-encoding: identity,CHUNKED\r\n\r\n"
         "5\r\nhello\r\n0\r\n\r\n",
         "hello"},
    };
    for (const auto& [raw, body] : cases) {
        SCOPED_TRACE(raw);
        server.answer({.raw = raw});
        const Reply reply = exchange({.url = server.url()});
        EXPECT_TRUE(reply.succeeded);
        EXPECT_EQ(reply.body, body);
    }
}

TEST_F(HttpClientTest, ContentIsDecompressedOrTheTransferHasFailed) {
    const std::string packed = gzip("hello");
    // A gzip file without a name has 10 bytes in front of the packed data and 8 behind it, a
    // checksum and the size. Cutting off both leaves the bare deflate data.
    constexpr size_t headSize = 10;
    constexpr size_t tailSize = 8;
    const std::string plainDeflate = packed.substr(headSize, packed.size() - headSize - tailSize);
    const std::string nothing = gzip("");
    // Names that stand for no packing, such as "identity" or "aws-chunked", are passed over,
    // whereas "br" or a second "gzip" makes the transfer fail, since the content could not be
    // fully unpacked. Two gzip files in a row give the contents of both, and a stray line break
    // behind the data does no harm.
    const struct {
        const char* encoding;
        std::string content;
        std::string body;  ///< empty for a failure
    } cases[] = {
        {"gzip", packed, "hello"},
        {"GZIP", packed, "hello"},
        {"x-gzip", packed + gzip(std::string(100'000, 'a')), "hello" + std::string(100'000, 'a')},
        {"identity", "hello", "hello"},
        {"aws-chunked", "hello", "hello"},
        {"UTF-8\r\nContent-Encoding: binary", "hello", "hello"},
        {"aws-chunked, Gzip, identity", packed, "hello"},
        {"deflate", plainDeflate, "hello"},
        {"gzip", packed + "\n", "hello"},
        {"gzip", packed.substr(0, packed.size() - 1), ""},
        {"gzip", "hello", ""},
        {"gzip", plainDeflate, ""},
        {"gzip\r\nContent-Encoding: gzip", packed, ""},
        {"gzip, br", packed, ""},
        {"gzip",
         nothing.substr(0, headSize) + repeat({"\0\0\0\xff\xff", 5}, 300'000) + nothing.substr(headSize), ""},
        {"br", "hello", ""},
    };
    for (const auto& [encoding, content, body] : cases) {
        SCOPED_TRACE(encoding);
        // An encoding that contains a line break becomes two header lines, which is how rows test
        // a repeated header.
        server.answer({.body = content, .headers = {"Content-Encoding: " + std::string(encoding)}});
        // The limit leaves room for the longest good body, 100,005 bytes. The row with 300,000
        // repeated pieces puts 1,500,000 bytes into the packed data, far beyond the limit,
        // although its two ends come from an empty file.
        const Reply reply = exchange({.url = server.url(), .largestContent = 200'000, .decompress = true});
        EXPECT_EQ(reply.succeeded, !body.empty());
        EXPECT_EQ(reply.body, body);
    }
}

// The header announces 100 bytes, the size before packing, yet fewer follow. The client can't rely
// on the length here, so the end of the gzip data has to show whether the content is complete:
// each shorter piece, even one that lacks just the last byte, must give "".
TEST_F(HttpClientTest, APackedContentMayBeSmallerThanAnnounced) {
    const std::string head = "HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: 100\r\n\r\n";
    const std::string packed = gzip(std::string(100, 'a'));
    for (size_t size = 0; size <= packed.size(); size++) {
        server.answer({.raw = head + packed.substr(0, size)});
        const Reply reply = exchange({.url = server.url(), .decompress = true});
        EXPECT_EQ(reply.body, size == packed.size() ? std::string(100, 'a') : "") << size;
    }
}

TEST_F(HttpClientTest, AnswersThatNeverEndMakeWayForOthers) {
    constexpr size_t threads = 16;
    server.answerBy([](const HttpServer::Request& request) {
        // The body is exactly as long as the largest content that the slow requests allow, so they
        // can't fail because of its size, only because of their 200 ms.
        return HttpServer::Answer{.body = std::string(1000, 'a'),
                                  .pause = request.path == "/drip" ? 50ms : 0ms};
    });
    const auto start = std::chrono::steady_clock::now();
    for (size_t i = 0; i < threads; i++)
        send({.url = server.url("/drip"), .timeout = 200ms, .largestContent = 1000});
    send({.url = server.url("/quick")});
    // Sixteen slow requests and the quick one make 17 answers, failures included.
    EXPECT_TRUE(stage.stepUntil([&] { return replies.size() == threads + 1; }));
    EXPECT_LT(std::chrono::steady_clock::now() - start, 10s);
    // The single success has to be the quick request, as the slow ones must run out of time.
    EXPECT_EQ(
        std::count_if(replies.begin(), replies.end(), [](const Reply& reply) { return reply.succeeded; }), 1);
}

TEST_F(HttpClientTest, OnlyFailuresOfTaggedRequestsAreLogged) {
    LogCapture log;
    HttpRequest request;
    // Without an address the request fails by itself, so no server is involved. exchange() takes a
    // copy, and the same request can be sent again with a tag.
    exchange(request);
    EXPECT_EQ(log.take(), "");
    request.tag = "token";
    exchange(request);
    EXPECT_THAT(log.take(), HasSubstr("http: token: "));
}

TEST_F(HttpClientTest, RedirectsAreFollowedUnlessTheContentWouldBeLost) {
    // Listens on another port and so counts as a foreign server, which must not be given the
    // Authorization header.
    HttpServer other;
    using Method = HttpRequest::Method;
    const struct {
        Method method;
        int status;
        std::string location;
        // Method, path, query and content in one text. The question mark is added in any case, so
        // "/top" without a query reads "/top?".
        std::string arrivesAs;
        const HttpServer& arrivesAt;
        std::string authorization;
    } cases[] = {
        {Method::Get, 302, "file%20name?b#c", "GET /folder/file%20name?b ", server, "secret"},
        {Method::Get, 303, "/top", "GET /top? ", server, "secret"},
        {Method::Get, 301, "a b\xc3\xa4%20", "GET /folder/a%20b%C3%A4%20? ", server, "secret"},
        {Method::Post, 307, "?c", "POST /folder/start?c content", server, "secret"},
        {Method::Post, 308, other.url("/x?y"), "POST /x?y content", other, ""},
    };
    // Relative addresses are resolved against /folder/start: "file%20name?b#c" becomes
    // /folder/file%20name?b, without the fragment, and "?c" keeps the path. In the third row the
    // space and the umlaut are escaped, but the existing %20 does not turn into %2520.
    for (const auto& [method, status, location, arrivesAs, arrivesAt, authorization] : cases) {
        SCOPED_TRACE(location);
        // Status and location are copied into the handler, because it stays with the server after
        // this turn of the loop has ended.
        server.answerBy([&, status = status, location = location](const HttpServer::Request& request) {
            // Tells the first request from the redirected one. A location with the query "first"
            // would lead round in circles.
            if (request.query == "first")
                return HttpServer::Answer{.status = status, .headers = {"Location: " + location}};
            return HttpServer::Answer{.status = 200};
        });
        HttpRequest request;
        request.method = method;
        request.url = server.url("/folder/start?first");
        request.headers = {"Authorization: secret"};
        // Set for the GET rows too, whose expected text ends without content: the client sends
        // none with a GET.
        request.body = "content";
        EXPECT_EQ(exchange(request).status, 200);
        const HttpServer::Request last = arrivesAt.requests().back();
        EXPECT_EQ(last.method + " " + last.path + "?" + last.query + " " + last.body, arrivesAs);
        EXPECT_EQ(last.header("Authorization"), authorization);
    }

    // From here on each answer points to /again, so following them can't succeed.
    server.answer({.status = 302, .body = "moved", .headers = {"Location: /again"}});
    HttpRequest request;
    request.url = server.url();
    EXPECT_FALSE(exchange(request).succeeded) << "there is no end";

    // Following a 302 would turn the POST into a GET. The client hands over the redirect itself
    // instead, with its status and content.
    request.method = Method::Post;
    const Reply reply = exchange(request);
    EXPECT_EQ(reply.status, 302);
    EXPECT_EQ(reply.body, "moved");
}

TEST_F(HttpClientTest, HangingRequestsHoldUpNoOther) {
    server.answerBy([](const HttpServer::Request& request) {
        return HttpServer::Answer{.delay = request.path == "/hang" ? HttpServer::forever : 0h};
    });
    HttpRequest request;
    request.url = server.url("/hang");
    // These go straight to the client without a callback, so that `replies` can only receive the
    // quick answer.
    for (int i = 0; i < 10; i++)
        HttpClient::getInstance()->send(request);
    request.url = server.url("/quick");
    send(request);
    EXPECT_TRUE(replies.empty()) << "the callback never runs inside send()";
    EXPECT_TRUE(stage.stepUntil([this] { return replies.size() == 1; }));
    EXPECT_EQ(replies[0].status, 200);
}

TEST_F(HttpClientTest, RequestsWaitWhileTheSystemRefusesThreads) {
    {
        // Threads are refused while this object lives. Both requests are sent and the stage is
        // stepped within that time, and they must be kept rather than lost, as the wait below
        // expects two answers.
        const RefusedThreads refused;
        send({.url = server.url()});
        send({.url = server.url()});
        stage.step(10);
    }
    EXPECT_TRUE(stage.stepUntil([this] { return replies.size() == 2; }));
}

/// Leaves a request open for a moment, and ends the process.
[[noreturn]] void endWithOpenRequest(const std::string& url) {
    HttpRequest request;
    request.url = url;
    HttpClient::getInstance()->send(request);
    // Gives the request time to reach the server, so that it is under way when the process ends.
    std::this_thread::sleep_for(100ms);
    // exit() runs the destructors of static objects, unlike _Exit(), so the client's own cleaning
    // up is part of what is timed.
    std::exit(0);
}

TEST(HttpClientDeathTest, TheProcessEndsPromptlyWithARequestOpen) {
    const auto start = std::chrono::steady_clock::now();
    // The server waits for the end of a plain request, and the client for the server's part of the handshake.
    for (const char* const scheme : {"http", "https"}) {
        // Each child is a copy of this process without its threads, so what a thread owns would count as a
        // leak there. A new server has not served anybody yet.
        HttpServer server;
        server.answer({.delay = HttpServer::forever});
        // Replaces the leading "http" of the address by the scheme. With "https" the client starts
        // a handshake with a server that speaks plain HTTP.
        const std::string url = scheme + server.url().substr(4);
        EXPECT_EXIT(endWithOpenRequest(url), testing::ExitedWithCode(0), "");
    }
    // The limit is for both children together. A client that waited for its open request would go
    // far beyond it.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 10s);
}

}  // namespace
}  // namespace engine
