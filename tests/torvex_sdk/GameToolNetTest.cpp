/*
 * Runs the network tool against a local HTTP server and compares what the server receives with
 * what the callback gets. The fixture writes the server's address into the app's settings, and
 * send() steps the engine until the reply arrives. Other cases cover payload scrambling, the gzip
 * helpers and downloads on the same tool instance.
 */
#include "torvex_sdk/TorvexClass/net/GameToolNet.h"

#include <gmock/gmock.h>

#include <array>
#include <cstdlib>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/Payloads.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// One server that stands for the tracking and the user statistics. The address for retention is not set.
class GameToolNetTest : public testing::Test {
protected:
    // The body runs once all members exist, so server_.url() is known here, and net_ has been
    // fetched before its addresses are written.
    GameToolNetTest() {
        assets_.write("app.txt", "version = 3\n[server]\ntracking = " + server_.url() +
                                     "\nuser_statistics = " + server_.url() + "\n");
    }

    /// Sends a request and returns the text that its callback receives.
    std::string send(NET_ACT act, const std::string& data, int retries = 0, int delaySeconds = 0) {
        std::vector<std::string> replies;
        // The callback keeps a reference to replies, so it must not run after send() has returned.
        net_->sendHttp(
            act, data, [&](const std::string& reply) { replies.push_back(reply); }, retries, delaySeconds);
        EXPECT_TRUE(engine_.stepUntil([&] { return !replies.empty(); }));
        // Further steps give a wrongly repeated callback the chance to show up in the count below.
        engine_.step(10);
        EXPECT_EQ(replies.size(), 1);
        return replies.at(0);
    }

    HttpServer server_;
    TestAssets assets_;
    FakeJavaSide java_;
    SteppedEngine engine_;
    GameToolNet* const net_ = GameToolNet::getInstance();
};

TEST_F(GameToolNetTest, TheServerCanReadAScrambledPayloadFromAUrl) {
    std::string squares;
    for (int i = 0; i < 500; i++)
        squares += std::to_string(i * i);
    for (const std::string& text : {std::string(), squares}) {
        const std::string payload = net_->encrypt(text);
        EXPECT_THAT(payload, testing::MatchesRegex("[-_=a-zA-Z0-9]+"));
        EXPECT_EQ(unscramble(payload), text);
        EXPECT_EQ(TorvexTool::getInstance()->decrypt(payload), text);
        EXPECT_EQ(net_->decrypt(payload), text);
    }
}

TEST_F(GameToolNetTest, PacksAndUnpacksTexts) {
    // Packing stops at the zero byte: the 9 characters give the same bytes as gzip("text").
    const std::vector<uint8_t> bytes = net_->zip(std::string("text\0more", 9));
    EXPECT_EQ(net_->UnGzip(bytes), "text");
    EXPECT_EQ(net_->gzip("text"), std::string(bytes.begin(), bytes.end()));
    EXPECT_EQ(net_->UnGzip({1, 2, 3}), "");

    constexpr int allOfIt = 1;
    std::array<uint8_t, 4> text = {};
    EXPECT_EQ(gzDecompress(bytes.data(), bytes.size(), text.data(), text.size()), allOfIt);
    EXPECT_THAT(text, ElementsAre('t', 'e', 'x', 't'));
    EXPECT_NE(gzDecompress(bytes.data(), bytes.size(), text.data(), text.size() - 1), allOfIt);
}

TEST_F(GameToolNetTest, TellsOnlyHowADownloadHasEnded) {
    server_.answer({.body = std::string(100'000, 'x')});
    std::vector<std::string> states;
    const auto record = [&](const std::string& state) { states.push_back(state); };
    net_->downloadFile(server_.url("/file"), assets_.path("file"), record);
    // A second request for the same target is made before the engine has stepped; the step that
    // brings the first state must bring exactly one.
    net_->downloadFile(server_.url("/file"), assets_.path("file"), record);
    ASSERT_TRUE(engine_.stepUntil([&] { return !states.empty(); }));
    EXPECT_THAT(states, ElementsAre("DOWNLOAD_SCUESS"));
}

TEST_F(GameToolNetTest, AnUploadDuringALevelDoesNotChangeWhichPiecesFall) {
    const auto drawPiece = [&](const std::string& upload) {
        std::srand(1);
        // If encrypt() took numbers from std::rand, and more of them for 2000 characters than for
        // 5, the draws after the same seed would differ.
        net_->encrypt(upload);
        return std::rand();
    };
    net_->encrypt("the first use of the generators");
    EXPECT_EQ(drawPiece(std::string(2000, 'x')), drawPiece("short"));
}

TEST_F(GameToolNetTest, EachActionHasItsAddress) {
    struct Case {
        NET_ACT act;
        const char* path;
        const char* query;
    };
    // The data is appended as it stands, so its leading "&" follows directly on "data=" or the
    // action number. Number 114 occurs twice and is told apart by the path.
    const Case cases[] = {
        {NET_ACT_STATISTICS_109, "/statistics/www/wwwroot/gateway.php", "act=109&data=&a=\"b\""},
        {NET_ACT_SOURCE_S2S, "/adtrack/www/wwwroot/gateway.php", "act=114&a=\"b\""},
        {NET_ACT_SOURCE_IGNORE_USER, "/adtrack/www/wwwroot/gateway.php", "act=112&a=\"b\""},
        {NET_ACT_USER_RECORD, "/statistics/www/wwwroot/gateway.php", "act=113&data=&a=\"b\""},
        {NET_ACT_PROP_RECORD, "/statistics/www/wwwroot/gateway.php", "act=111&data=&a=\"b\""},
        {NET_ACT_PURCHASE_RECORD, "/statistics/www/wwwroot/gateway.php", "act=114&data=&a=\"b\""},
        {NET_ACT_NETWORK_CHECK, "/statistics/www/wwwroot/gateway.php", "act=115&data=&a=\"b\""},
    };
    for (const Case& expected : cases) {
        send(expected.act, "&a=\"b\"");
        const HttpServer::Request request = server_.requests().back();
        EXPECT_EQ(request.method, "GET");
        EXPECT_EQ(request.path, expected.path);
        EXPECT_EQ(request.query, expected.query);
    }
}

TEST_F(GameToolNetTest, ReadsCompressedAndPlainReplies) {
    // A text that is packed far better than 2 : 1.
    const std::string zeros = R"({"status":0,"zeros":")" + std::string(100'000, '0') + "\"}";
    // The same reply is treated in three ways: unpacked, passed on as raw bytes, and rejected
    // because this action wants status 1, not 0.
    server_.answer({.body = gzip(zeros)});
    EXPECT_EQ(send(NET_ACT_PROP_RECORD, "x"), zeros);
    EXPECT_EQ(send(NET_ACT_SOURCE_S2S, "x"), gzip(zeros));
    EXPECT_EQ(send(NET_ACT_USER_RECORD, "x"), "NETWORK_FAIL");

    server_.answer({.body = "<html>"});
    EXPECT_EQ(send(NET_ACT_PURCHASE_RECORD, "x"), "");
    // The status must be the number 1; the text "1" does not count.
    server_.answer({.body = gzip(R"({"status":"1"})")});
    EXPECT_EQ(send(NET_ACT_USER_RECORD, "x"), "NETWORK_FAIL");
    server_.answer({.body = gzip(R"({"status":1})")});
    EXPECT_EQ(send(NET_ACT_USER_RECORD, "x"), R"({"status":1})");
}

TEST_F(GameToolNetTest, TellsWhatAServerMayRefuse) {
    LogCapture log;
    send(NET_ACT_SOURCE_S2S, std::string(7800, 'x'));
    EXPECT_EQ(log.take(), "");
    // The limit is 7800 characters of data: the host, path and action number are not counted.
    send(NET_ACT_SOURCE_S2S, std::string(7801, 'x'));
    EXPECT_THAT(log.take(), HasSubstr(server_.url("/adtrack/www/wwwroot/gateway.php?act=114") +
                                      ": The server may refuse 7801 characters in an address."));
}

TEST_F(GameToolNetTest, RepeatsAFailedRequest) {
    // The body alone would pass as a success, so the failure comes from the status 503. Three
    // retries after the first attempt make 1 + 3 = 4 requests.
    server_.answer({.status = 503, .body = gzip(R"({"status":1})")});
    EXPECT_EQ(send(NET_ACT_USER_RECORD, "x", 3, 5), "NETWORK_FAIL");
    EXPECT_EQ(server_.requests().size(), 4);
}

TEST_F(GameToolNetTest, NothingIsSentWithoutAnAddress) {
    // The data holds a working address to show that it is not taken as the target.
    for (const NET_ACT act : {NET_ACT_SOURCE_LOG, NET_ACT_HOUSE_AD_LIST, NET_ACT_UNUSED, NET_ACT(-1)})
        EXPECT_EQ(send(act, server_.url("/from-data")), "NETWORK_FAIL");
    EXPECT_TRUE(server_.requests().empty());
}

}  // namespace
