/*
 * Checks how log.json sets up named spdlog loggers, and how levels and patterns are changed while
 * the app runs. The fixture writes the file into a fake device before it asks for the manager.
 * Messages then go through the loggers and are compared with the captured text.
 */
#include "torvex_sdk/TorvexClass/tools/LogManager.h"

#include <gmock/gmock.h>
#include <spdlog/sinks/sink.h>
#include <spdlog/spdlog.h>

#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

/// An app whose "log.json" each test writes.
class LogManagerTest : public testing::Test {
protected:
    torvex::LogManager& read(const std::string& text) {
        device_.write("package/log.json", text);
        return *torvex::LogManager::getInstance();
    }
    std::shared_ptr<spdlog::logger> logger(const char* name) {
        return torvex::LogManager::getInstance()->getLogger(name);
    }

    FakeDevice device_;
    LogCapture log_;
};

TEST_F(LogManagerTest, LoggersAreSetUpByTheFile) {
    // Without a format the bare message is written. A missing level and an unknown one both switch
    // the logger off, even for critical messages.
    read(R"({"loggers": [
        {"name": "net", "format": "<%n> %v", "level": "warn", "multi-thread": true},
        {"name": "ads", "level": "debug"},
        {"name": "silent"},
        {"name": "odd", "level": "loud"}
    ]})");
    logger("net")->info("not this");
    logger("net")->warn("retry {}", 3);
    logger("ads")->debug("shown");
    logger("silent")->critical("not this");
    logger("odd")->critical("not this");
    EXPECT_EQ(log_.text(), "<net> retry 3\nshown\n");
    // The loggers are registered with spdlog, so code that knows just spdlog finds the same
    // object.
    EXPECT_EQ(spdlog::get("net"), logger("net"));
}

TEST_F(LogManagerTest, NameThatStandsTwiceBelongsToTheLaterEntry) {
    // The entry without a name does not replace the one named "".
    read(R"({"loggers": [
        {"name": "net", "format": "old %v", "level": "info"},
        {"name": "net", "format": "new %v", "level": "info"},
        {"name": "", "format": "first %v", "level": "info"},
        {"format": "second %v", "level": "info"}
    ]})");
    logger("net")->info("net");
    logger("")->info("nameless");
    EXPECT_EQ(log_.text(), "new net\nfirst nameless\n");
    // spdlog's default logger is also nameless, but must not be handed out here.
    EXPECT_NE(spdlog::default_logger(), logger(""));
}

TEST_F(LogManagerTest, ADamagedUpdateIsNamedAndLeavesThePackagedFile) {
    const TestAssets update;
    update.write("log.json", "{\n  \"loggers\": [],\n}");
    read(R"({"loggers": [{"name": "net", "format": "<%n> %v", "level": "warn"}]})");
    EXPECT_THAT(log_.take(),
                testing::AllOf(testing::HasSubstr(update.path("log.json")), testing::HasSubstr("line 3")));
    logger("net")->warn("retry");
    EXPECT_EQ(log_.text(), "<net> retry\n");
}

TEST_F(LogManagerTest, OnlySwitchingEverythingOffAlsoCoversLaterLoggers) {
    torvex::LogManager& manager = read("{}");
    const std::shared_ptr<spdlog::logger> first = logger("first");
    EXPECT_EQ(first->level(), spdlog::level::debug);

    // Other levels reach the loggers that exist: "second" is made afterwards and starts at debug.
    manager.setAllLogMode(spdlog::level::err);
    EXPECT_EQ(first->level(), spdlog::level::err);
    EXPECT_EQ(logger("second")->level(), spdlog::level::debug);

    manager.setAllLogMode(spdlog::level::off);
    EXPECT_EQ(logger("second")->level(), spdlog::level::off);
    EXPECT_EQ(logger("third")->level(), spdlog::level::off);

    manager.setLogMode(spdlog::level::info, "third");
    // An unknown name is passed over, and the single pattern set last wins over the common one.
    manager.setLogMode(spdlog::level::info, "unknown");
    manager.setAllLogPattern("all %v");
    manager.setLogPattern("third", "%l %v");
    logger("third")->info("on again");
    EXPECT_EQ(log_.text(), "info on again\n");
}

TEST_F(LogManagerTest, TheSdkLogsAsTheFileSays) {
    read(R"({"loggers": [{"name": "torvex", "format": "<%l> %v", "level": "info"}]})");
    torvex::sdkLog().debug("not this");
    torvex::sdkLog().info("level {}", 3);
    EXPECT_EQ(log_.text(), "<info> level 3\n");
}

TEST_F(LogManagerTest, SharedFileServesLoggersThatAreGivenIt) {
    torvex::LogManager& manager = read("{}");
    const std::shared_ptr<spdlog::sinks::sink> file = manager._createSharedFileSink();
    ASSERT_TRUE(file);
    EXPECT_EQ(manager._createSharedFileSink(), file);
    spdlog::logger("audit", file).info("kept");
    // spdlog's file sinks buffer, so the text must be flushed before the file is read.
    file->flush();
    EXPECT_NE(device_.read("device/logs/logfile.txt").find("kept"), std::string::npos);
}

}  // namespace
