#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "tests/start/RunProgram.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/TemporaryFolder.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

TEST(OfflineTest, ServersThatHangHoldUpNeitherTheGameNorItsEnd) {
    HttpServer server;
    server.answer({.delay = HttpServer::forever});
    const TemporaryFolder folder;
    const fs::path assets = folder.makeFolder("assets");
    for (const fs::directory_entry& entry : fs::directory_iterator(BRISVALE_CONTENT_FOLDER))
        if (entry.path().filename() != "app.txt")
            fs::create_symlink(entry.path(), assets / entry.path().filename());
    std::ofstream config(assets / "app.txt");
    config << "version = 3\n[gs2s]\ngoogleS2SToken = unset\ngoogleS2SLinkId = unset\n[server]\n";
    for (const char* name : {"house_ad", "tracking", "statistics", "sdk_config", "retention"})
        config << name << " = " << server.url() << "\n";
    config.close();

    const auto start = std::chrono::steady_clock::now();
    const std::string log = runProgram(
        BRISVALE_HOST " --offscreen --size 320x568 --seconds 2 --shot 1:" + folder.path("game.png") +
        " --assets " + assets.string() + " --data " + folder.path("data"));
    // The client of the servers would wait for 30 seconds.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 25s);
    EXPECT_THAT(log, HasSubstr("Picture: "));
    EXPECT_FALSE(server.requests().empty());
}

}  // namespace
