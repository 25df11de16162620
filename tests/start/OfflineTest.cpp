/*
 * Runs the game against a server that accepts requests but never answers, and checks that it still
 * draws its picture and ends in time.
 */
#include <gmock/gmock.h>

#include <chrono>

#include "services/Services.h"
#include "tests/start/RunProgram.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/TemporaryFolder.h"

using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

TEST(OfflineTest, ServersThatHangHoldUpNeitherTheGameNorItsEnd) {
    HttpServer server;
    server.answer({.delay = HttpServer::forever});
    const TemporaryFolder folder;
    std::string settings = "version = 3\n[gs2s]\ngoogleS2SToken = unset\ngoogleS2SLinkId = unset\n[server]\n";
    // Each of these services gets the address of the one hanging server.
    for (const std::string name : {"house_ad", "tracking", "statistics", "sdk_config", "retention"})
        settings += name + " = " + server.url() + "\n";
    const std::string assets = folder.makeFolder("assets");
    fillPackage(BRISVALE_CONTENT_FOLDER, assets, {{"app.txt", settings}});

    const auto start = std::chrono::steady_clock::now();
    // The game is told to run for 2 seconds. The limit of 25 leaves room for a slow machine but
    // stays below the client's own timeout, so waiting for a single request would fail the test.
    const std::string log = runProgram(
        BRISVALE_HOST " --offscreen --size 320x568 --seconds 2 --shot 1:" + folder.path("game.png") +
        " --assets " + assets + " --data " + folder.path("data"));
    // The client of the servers would wait for 30 seconds.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 25s);
    EXPECT_THAT(log, HasSubstr("Picture: "));
    // Proves that the game did ask, since without a request nothing could have held it up.
    EXPECT_FALSE(server.requests().empty());
}

}  // namespace
