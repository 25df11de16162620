#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <new>
#include <random>

#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "engine_ext/Hooks.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/FullDisk.h"
#include "tests/tools/PatchServer.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"

namespace TXHotUpdate {
namespace {

constexpr std::array assetNames = {"/a", "/b",     "/look/c", "/look/d", "/look/deep/e",
                                   "/f", "/zip/g", "/zip/h",  "/zip/i"};
/// Only odd versions have this asset, and the others remove it.
constexpr const char* sometimes = "/look/sometimes";

/// Returns what an asset contains in a version. Version 0 is in the package.
std::string contentOf(const std::string& asset, int version) {
    return std::to_string(version) + asset +
           std::string(20'000 + 1000 * version, static_cast<char>('a' + version));
}

/// A phone, and a server that offers a new version now and then. Both are processes of their own and can be
/// killed at any time. The test itself has no threads, so that it can start them.
class KilledUpdateTest : public testing::Test {
protected:
    struct Shared {
        std::atomic<int> version = 0;
        std::atomic<bool> isServerSound = true;
        std::array<char, 64> server = {};
        std::atomic<bool> isServing = false;
        std::atomic<bool> isPlaying = false;
    };

    KilledUpdateTest() {
        void* const memory =
            mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        shared_ = new (memory) Shared;
        for (const char* name : assetNames)
            device_.write(std::string("package") + name, contentOf(name, 0));
        server_ = startProcess([this] { serve(); });
        while (!shared_->isServing)
            usleep(1000);
        device_.write("package/app.txt",
                      "version = 3\n[hot_update]\nhost = " + std::string(shared_->server.data()) + "\n");
    }

    ~KilledUpdateTest() override {
        kill(server_, SIGKILL);
        waitpid(server_, nullptr, 0);
        munmap(shared_, sizeof(Shared));
    }

    template <typename Function>
    static pid_t startProcess(const Function& run) {
        const pid_t process = fork();
        if (process != 0)
            return process;
        alarm(60);
        run();
        _exit(0);
    }

    /// Starts the game and kills it so many microseconds after its update has begun. Returns false if it
    /// found a fault before that.
    bool playAndKill(unsigned time) {
        shared_->isPlaying = false;
        const pid_t game = startProcess([this] { play(false); });
        while (!shared_->isPlaying)
            usleep(100);
        usleep(time);
        kill(game, SIGKILL);
        int status = 0;
        waitpid(game, &status, 0);
        return WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
    }

    /// Starts the game and lets it run until it has the newest version. Returns false if it found a fault, or
    /// if the first run of the update has failed.
    bool playUntilUpdated() {
        return endsWell([this] { play(true); });
    }

    /// Starts the game on a disk that takes no larger files, and lets it run until an update has ended.
    /// Returns false if it found a fault.
    bool playOnFullDisk(size_t fileSize) {
        return endsWell([=, this] {
            const FullDisk disk(fileSize);
            playThroughUpdate();
        });
    }

    Shared* shared_;

private:
    template <typename Function>
    static bool endsWell(const Function& run) {
        int status = 0;
        waitpid(startProcess(run), &status, 0);
        return WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }

    [[noreturn]] void serve() {
        std::mt19937 random(1);
        PatchServer server;
        server.http().intercept([&](const HttpServer::Request& request, HttpServer::Answer* answer) {
            const auto chance = random() % 10;
            if (shared_->isServerSound)
                return;
            if (request.method == "POST" ? chance == 0 : chance < 3)
                answer->cutAfter = random() % 25'000;
            else if (request.method == "GET" && chance == 3)
                *answer = {.body = server.contentOf(request.path)};
            else if (request.method == "GET" && chance == 4)
                answer->body = std::string(answer->body.size(), '?');
            else if (chance == 5)
                *answer = {.status = 500, .body = "out of order"};
        });
        server.url().copy(shared_->server.data(), shared_->server.size() - 1);
        int offered = 0;
        while (true) {
            if (const int version = shared_->version; version != offered) {
                offer(version, &server);
                offered = version;
            }
            shared_->isServing = true;
            usleep(100);
        }
    }

    static void offer(int version, PatchServer* server) {
        PatchServer::Files assets;
        for (const char* name : assetNames)
            assets[name] = contentOf(name, version);
        if (version % 2 == 1)
            assets[sometimes] = contentOf(sometimes, version);
        server->clear();
        server->offerPatch(
            version, assets,
            version % 2 == 1 ? std::vector<std::string>() : std::vector<std::string>{sometimes});
        server->offerSetting("speed", version);
    }

    void play(bool untilUpdated) {
        const FakeJavaSide java;
        installEngineHooks();
        SteppedEngine engine;
        shared_->isPlaying = true;
        HotUpdateController::getInstance()->hotUpdateEndObservers.append([=](const DownloadSummary& summary) {
            if (untilUpdated && !summary.success)
                fail("The update has failed.");
        });
        while (!untilUpdated || playedVersion() != shared_->version ||
               engine::SettingsStore::getInstance()->getIntegerForKey("speed") != shared_->version)
            engine.step();
        _exit(0);
    }

    void playThroughUpdate() const {
        const FakeJavaSide java;
        installEngineHooks();
        SteppedEngine engine;
        std::atomic<bool> hasEnded = false;
        HotUpdateController* const controller = HotUpdateController::getInstance();
        controller->hotUpdateEndObservers.append([&](const DownloadSummary&) { hasEnded = true; });
        controller->forceUpdate();
        while (!hasEnded)
            engine.step();
        engine.step();
        if (playedVersion() < shared_->version - 1)
            fail("What was installed is gone.");
        _exit(0);
    }

    /// Reads all assets. Ends the process unless they are whole and of one version, which is returned.
    int playedVersion() const {
        const engine::FileUtils* const files = engine::FileUtils::getInstance();
        const int version = std::atoi(files->getStringFromFile("a").c_str());
        for (const char* name : assetNames) {
            if (files->getStringFromFile(name + 1) != contentOf(name, version))
                fail(name);
        }
        const std::string text =
            files->isFileExist(sometimes + 1) ? files->getStringFromFile(sometimes + 1) : "";
        if (!text.empty() && text != contentOf(sometimes, std::atoi(text.c_str())))
            fail(sometimes);
        return version;
    }

    [[noreturn]] static void fail(const char* what) {
        std::fprintf(stderr, "Fault: %s\n", what);
        _exit(1);
    }

    FakeDevice device_;
    pid_t server_;
};

TEST_F(KilledUpdateTest, TheGameHasAllOfAVersionOrNoneAndTheNextRunCompletesIt) {
    std::mt19937 random(1);
    for (int version = 1; version <= 6; version++) {
        shared_->version = version;
        shared_->isServerSound = false;
        for (int launch = 0; launch < 8; launch++)
            ASSERT_TRUE(playAndKill(random() % 40'000)) << version;
        shared_->isServerSound = true;
        ASSERT_TRUE(playUntilUpdated()) << version;
    }
}

TEST_F(KilledUpdateTest, AFullDiskLeavesTheGameWhatItHasAndTheUpdateFollowsOnceThereIsRoom) {
    for (int version = 1; version <= 2; version++) {
        shared_->version = version;
        for (const size_t fileSize : {0, 300, 20'000, 25'000, 70'000})
            ASSERT_TRUE(playOnFullDisk(fileSize)) << version << ", " << fileSize;
        ASSERT_TRUE(playUntilUpdated()) << version;
    }
}

}  // namespace
}  // namespace TXHotUpdate
