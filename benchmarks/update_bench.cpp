#include <sys/resource.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>

#include "benchmarks/Bench.h"
#include "engine/files/FileUtils.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/PatchServer.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"

namespace {

constexpr size_t patchSize = 100'000'000;
constexpr int port = 47'311;

/// Returns the most memory that this process has used since resetPeak(), in megabytes.
double peakMegabytes() {
    std::ifstream status("/proc/self/status");
    std::string line;
    while (std::getline(status, line)) {
        if (line.starts_with("VmHWM:"))
            return std::strtod(line.c_str() + 6, nullptr) / 1024;
    }
    return 0;
}

void resetPeak() {
    std::ofstream("/proc/self/clear_refs") << 5;
}

pid_t startServer() {
    const pid_t process = fork();
    if (process != 0)
        return process;
    std::string content(patchSize, 0);
    for (size_t i = 0; i < content.size(); i++)
        content[i] = static_cast<char>(i * i >> 7);
    PatchServer server(port);
    server.offerPatch(1, {{"/big", content}});
    while (true)
        pause();
}

struct Update {
    double milliseconds;
    double megabytes;
};

void runUpdate(Update& result) {
    const LogCapture log;
    const FakeDevice device;
    device.write("package/app.txt",
                 "version = 3\n[hot_update]\nhost = http://127.0.0.1:" + std::to_string(port));
    const FakeJavaSide java;
    resetPeak();
    const double before = peakMegabytes();
    std::atomic<bool> isDone = false;
    result.milliseconds = bench::milliseconds([&] {
        auto* const controller = TXHotUpdate::HotUpdateController::getInstance();
        controller->hotUpdateEndObservers.append([&](const TXHotUpdate::DownloadSummary& summary) {
            bench::require(summary.success, "the update");
            isDone = true;
        });
        while (!isDone)
            usleep(500);
    });
    result.megabytes = peakMegabytes() - before;
}

/// Measures how long a large patch takes from the question to the server until it can be used.
void benchUpdate(bench::Report& report) {
    const TemporaryFolder folder;
    const std::string file = folder.path("big");
    const std::string address = "http://127.0.0.1:" + std::to_string(port) + "/v1_0";
    const std::string fetch = "curl -s --retry-connrefused --retry 20 -o " + file + " " + address +
                              " && md5sum " + file + " >/dev/null";
    const pid_t server = startServer();
    bench::require(std::system(fetch.c_str()) == 0, "curl");

    std::vector<double> ours;
    std::vector<double> peers;
    double megabytes = 0;
    for (int run = 0; run < 5; run++) {
        peers.push_back(
            bench::milliseconds([&] { bench::require(std::system(fetch.c_str()) == 0, "curl"); }));
        const Update update = bench::inNewProcess(runUpdate);
        ours.push_back(update.milliseconds);
        megabytes = std::max(megabytes, update.megabytes);
    }
    kill(server, SIGKILL);
    waitpid(server, nullptr, 0);
    report.compare("a patch of 100 MB, with curl and md5sum", bench::median(ours), bench::median(peers), "ms",
                   1.5);
    report.compare("its memory", megabytes, 20, "MB");
}

const bench::Registration registration("update", benchUpdate);

}  // namespace
