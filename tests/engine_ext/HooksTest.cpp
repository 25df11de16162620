/*
 * Installs the engine hooks in child processes and checks that settings and files land in the game
 * data folders and outlast the process. Each EXPECT_EXIT body runs in a fork, so its changes in
 * memory are lost while those on the disk remain. A child reports its result through its exit code
 * or the signal that ended it.
 */
#include "engine_ext/Hooks.h"

#include <signal.h>
#include <unistd.h>

#include <atomic>
#include <thread>
#include <vector>

#include "engine/settings/SettingsStore.h"
#include "tests/engine_ext/DeviceFolderTest.h"

namespace {

/// These tests fork, which is safe only before other tests have started threads. The name makes GoogleTest
/// run them first; with --gtest_repeat they may fail from the second round on.
using EngineHooksDeathTest = DeviceFolderTest;

/// Each death test statement is one run of the program, which is killed in the middle of its work.
TEST_F(EngineHooksDeathTest, ProgressSurvivesAKilledProcess) {
    auto& settings = *engine::SettingsStore::getInstance();
    write(package + "data_sync_config.json", R"({"enableOldDataConvert": true})");
    write(device + "save.dat", "level 1");
    // SIGKILL leaves no time for destructors or exit handlers, so whatever the next run finds was
    // stored by the calls themselves.
    EXPECT_EXIT(
        {
            installEngineHooks();
            settings.setIntegerForKey("level", 12);
            files.writeStringToFile("level 12", files.getWritablePath() + "save.dat");
            ::kill(::getpid(), SIGKILL);
        },
        testing::KilledBySignal(SIGKILL), "");
    // This child starts from the parent's memory, where no hooks were installed and no level was
    // set; 12 can only come from the disk.
    EXPECT_EXIT(
        {
            installEngineHooks();
            const bool isThere =
                settings.getIntegerForKey("level") == 12 &&
                files.getStringFromFile("save.dat") == "level 12" &&
                files.getWritablePath() == device + "_game_data/sync/document/rodad_data_default/" &&
                files.getInsyncPath() == device + "_game_data/local/document/rodad_data_default/";
            std::exit(isThere ? 0 : 1);
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(EngineHooksDeathTest, AnyThreadsMayBeTheFirstToAsk) {
    write(package + "data_sync_config.json", R"({"enableOldDataConvert": true})");
    // The alarm ends a child whose threads block each other after 30 seconds, which turns a
    // deadlock into a failed test instead of a hanging one.
    EXPECT_EXIT(
        {
            ::alarm(30);
            installEngineHooks();
            auto& settings = *engine::SettingsStore::getInstance();
            std::atomic<int> right = 0;
            const auto expectIn = [&](const char* kind, const std::string& path) {
                // The comparison adds 1 or 0. Four rounds of four threads give 16 when each of
                // them gets the right answer.
                right += path == device + "_game_data/" + kind + "/document/rodad_data_default/";
            };
            std::vector<std::thread> threads;
            for (int i = 0; i < 4; i++) {
                threads.emplace_back([&] { expectIn("sync", files.getWritablePath()); });
                threads.emplace_back([&] { expectIn("local", files.getInsyncPath()); });
                threads.emplace_back([&] { right += settings.getIntegerForKey("level", 3) == 3; });
                threads.emplace_back([&] { right += files.fullPathForFilename("missing").empty(); });
            }
            for (std::thread& thread : threads)
                thread.join();
            std::exit(right == 16 ? 0 : 1);
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(EngineHooksDeathTest, WithoutAFolderSettingsLiveInMemory) {
    // A file with this name keeps the game data folder from being created. Settings must still be
    // readable in the running process, the writable path stays the device's own, and the message
    // is expected on the error output.
    write(device + "_game_data", "a file in the way");
    EXPECT_EXIT(
        {
            installEngineHooks();
            engine::SettingsStore& settings = *engine::SettingsStore::getInstance();
            settings.setIntegerForKey("level", 12);
            const bool goesOn = settings.getIntegerForKey("level") == 12 && files.getWritablePath() == device;
            std::exit(goesOn ? 0 : 1);
        },
        testing::ExitedWithCode(0), "nothing will be saved");
}

}  // namespace
