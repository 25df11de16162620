#include "torvex_sdk/TorvexClass/net/TorvexNet.h"

#include <atomic>
#include <cstring>

#include <gmock/gmock.h>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

/// One server that stands for all of the maker's servers, except the one for retention, which is not set.
class TorvexNetTest : public testing::Test {
protected:
    TorvexNetTest() {
        std::string config = "version = 3\n[server]\n";
        for (const char* name : {"house_ad", "tracking", "statistics", "sdk_config", "level_statistics"})
            config += std::string(name) + " = " + server_.url() + "\n";
        assets_.write("app.txt", config);
    }

    /// Returns a callback that adds to replies_.
    TorvexNet::ReplyCallback reply() {
        return [this](const std::string& text) { replies_.push_back(text); };
    }
    /// Waits for the answers to all requests of the test.
    void waitForReplies(size_t count) {
        ASSERT_TRUE(engine_.stepUntil([&] { return replies_.size() >= count; }));
    }

    TorvexNet* net() { return TorvexNet::getInstance(); }

    HttpServer server_;
    TestAssets assets_;
    FakeJavaSide java_;
    SteppedEngine engine_;
    std::vector<std::string> replies_;
};

TEST_F(TorvexNetTest, SendsTheDataAsItIs) {
    server_.answer({.body = R"({"status":0})"});
    net()->sendHttp(NET_ACT_AD_POSITION, "packname=a&pos=\"b\"", reply(), 0, 5);
    waitForReplies(1);
    net()->post(NET_ACT_LEVEL_RESULT, std::string("act=203&data=[1]&test=1\0more", 28), reply(), 0, 5);
    waitForReplies(2);

    // The status in a reply counts only for some actions.
    EXPECT_THAT(replies_, ElementsAre(R"({"status":0})", R"({"status":0})"));
    const std::vector<HttpServer::Request> requests = server_.requests();
    ASSERT_EQ(requests.size(), 2);
    EXPECT_EQ(requests[0].method, "GET");
    EXPECT_EQ(requests[0].path, "/other/www/wwwroot/testAdPos.php");
    EXPECT_EQ(requests[0].query, "packname=a&pos=\"b\"");
    EXPECT_EQ(requests[1].method, "POST");
    EXPECT_EQ(requests[1].path, "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php");
    EXPECT_EQ(requests[1].body, "act=203&data=[1]&test=1");
}

TEST_F(TorvexNetTest, RepeatsAFailedRequestAfterAPause) {
    const std::array<HttpServer::Answer, 5> answers = {{
        {.status = 500, .body = R"({"status":1})"},
        {.cutAfter = 10},
        {.body = "<html>"},
        {.body = R"({"status":"1"})"},
        {.body = R"({"status":1})"},
    }};
    std::atomic<int> frame = 0;
    std::array<std::atomic<int>, answers.size()> frames = {};
    std::atomic<size_t> count = 0;
    server_.answerBy([&](const HttpServer::Request&) {
        const size_t i = count++;
        frames.at(i) = frame.load();
        return answers.at(i);
    });

    net()->sendHttp(NET_ACT_HOUSE_AD_LIST, "x", reply(), 4, 2);
    ASSERT_TRUE(engine_.stepUntil([&] {
        ++frame;
        return !replies_.empty();
    }));
    EXPECT_THAT(replies_, ElementsAre(R"({"status":1})"));
    for (size_t i = 1; i < frames.size(); i++)
        EXPECT_GE(frames.at(i) - frames.at(i - 1), 2 * 60)
            << "between the requests " << i - 1 << " and " << i;
}

TEST_F(TorvexNetTest, TheFirstRequestCanWaitToo) {
    std::atomic<int> frame = 0;
    std::atomic<int> early = 0;
    server_.answerBy([&](const HttpServer::Request&) {
        early += frame < 2 * 60;
        return HttpServer::Answer{};
    });
    net()->sendHttpDyTime(NET_ACT_AD_POSITION, "a", reply(), 0, 2);
    net()->postDelayTime(NET_ACT_LEVEL_RESULT, "b", reply(), 0, 2);
    ASSERT_TRUE(engine_.stepUntil([&] {
        ++frame;
        return replies_.size() == 2;
    }));
    EXPECT_EQ(early, 0);
    std::vector<std::string> sent;
    for (const HttpServer::Request& request : server_.requests())
        sent.push_back(request.method + request.query + request.body);
    EXPECT_THAT(sent, testing::UnorderedElementsAre("GETa", "POSTb"));
}

TEST_F(TorvexNetTest, GivesUpAfterTheLastRetry) {
    server_.answer({.status = 404});
    net()->post(NET_ACT_LEVEL_REPLAY, "a", reply(), 1, 10);
    net()->post(NET_ACT_LEVEL_RESULT, "b", reply(), 1, 10);
    net()->sendHttp(NET_ACT_SDK_CONFIG, "x", nullptr, 0, 0);
    waitForReplies(2);
    engine_.step(10);
    EXPECT_THAT(replies_, ElementsAre("NETWORK_FAIL", "NETWORK_FAIL"));
    std::vector<std::string> bodies;
    for (const HttpServer::Request& request : server_.requests())
        bodies.push_back(request.body);
    EXPECT_THAT(bodies, testing::UnorderedElementsAre("a", "b", "", "a", "b"));
}

TEST_F(TorvexNetTest, NothingIsSentWithoutAnAddress) {
    for (const NET_ACT act :
         {NET_ACT_RETAINED_TIME, NET_ACT_USER_RECORD, NET_ACT_UNUSED, NET_ACT(-1), NET_ACT(27)}) {
        EXPECT_EQ(net()->getUrl(act), "");
        net()->sendHttp(act, server_.url("/from-data"), reply(), 0, 5);
    }
    waitForReplies(5);
    EXPECT_THAT(replies_, testing::Each("NETWORK_FAIL"));
    EXPECT_THAT(server_.requests(), IsEmpty());
}

TEST_F(TorvexNetTest, DownloadsAFileOnceAtATime) {
    const std::string content(3'000'000, 'x');
    server_.answer({.body = content});
    const std::string target = assets_.path("ad.zip");
    std::vector<std::string> states;
    const auto record = [&](const std::string& state) { states.push_back(state); };
    const auto isDone = [&] { return !states.empty() && !states.back().starts_with("DOWNLOAD_PROGRESS"); };

    EXPECT_TRUE(net()->downloadFile(server_.url("/ad.zip"), target, record));
    EXPECT_FALSE(net()->downloadFile(server_.url("/ad.zip"), target, [](const auto&) { FAIL(); }));
    ASSERT_TRUE(engine_.stepUntil(isDone));
    EXPECT_EQ(states.back(), "DOWNLOAD_SCUESS");
    states.pop_back();
    EXPECT_THAT(states, testing::Each(testing::MatchesRegex(R"(DOWNLOAD_PROGRESS[0-9]+\.[0-9][0-9])")));
    EXPECT_EQ(assets_.read("ad.zip"), content);

    server_.answer({.status = 404});
    for (int attempt = 0; attempt < 2; attempt++) {
        states.clear();
        EXPECT_TRUE(net()->downloadFile(server_.url("/ad.zip"), target, record));
        ASSERT_TRUE(engine_.stepUntil(isDone));
        EXPECT_THAT(states, ElementsAre("DOWNLOAD_FAIL"));
    }
}

// An ad brings scenes and scripts, which anybody on the way could write.
TEST_F(TorvexNetTest, DownloadsNothingFromAPlainServer) {
    // Leads to this machine, but is not one of its own addresses by which a program is known to be local.
    const std::string url = "http://0.0.0.0" + server_.url("/ad.zip").substr(std::strlen("http://127.0.0.1"));
    LogCapture log;
    for (const char* signature : {"?sign=1", "?sign=2"}) {
        EXPECT_TRUE(net()->downloadFile(url + signature, assets_.path("ad.zip"), reply()));
        EXPECT_THAT(replies_, IsEmpty()) << "the callback never runs inside the call";
        waitForReplies(1);
        EXPECT_THAT(replies_, ElementsAre("DOWNLOAD_FAIL"));
        replies_.clear();
    }
    EXPECT_THAT(server_.requests(), IsEmpty());
    EXPECT_THAT(log.text(), Not(HasSubstr("sign=")));
}

}  // namespace
