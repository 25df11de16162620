#include <sys/prctl.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>

#include "benchmarks/Bench.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/PatchServer.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"

namespace {

constexpr size_t patchSize = 100'000'000;
constexpr char fileName[] = "big";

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

/// The address of the server that offers the patch.
std::string serverUrl;

/// Starts the server in a process of its own, and returns once the patch is there to be asked for.
pid_t startServer() {
    int ends[2];
    bench::require(pipe(ends) == 0, "pipe");
    const pid_t process = fork();
    if (process == 0) {
        // A bench that fails leaves no server behind.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        std::string content(patchSize, 0);
        for (size_t i = 0; i < content.size(); i++)
            content[i] = static_cast<char>(i * i >> 7);
        PatchServer server;
        server.offerPatch(1, {{std::string("/") + fileName, content}});
        dprintf(ends[1], "%s", server.url().c_str());
        while (true)
            pause();
    }
    close(ends[1]);
    char url[100];
    const ssize_t length = read(ends[0], url, sizeof url);
    close(ends[0]);
    bench::require(length > 0, "the server");
    serverUrl.assign(url, length);
    return process;
}

struct Update {
    double milliseconds;
    double megabytes;
};

void runUpdate(Update& result) {
    const LogCapture log;
    const FakeDevice device;
    device.write("package/app.txt", "version = 3\n[hot_update]\nhost = " + serverUrl);
    const FakeJavaSide java;
    resetPeak();
    const double before = peakMegabytes();
    std::atomic<bool> isDone = false;
    result.milliseconds = bench::milliseconds([&] {
        auto* const controller = TXHotUpdate::HotUpdateController::getInstance();
        controller->hotUpdateEndObservers.append([&](const TXHotUpdate::DownloadSummary& summary) {
            bench::require(summary.hasUpdated(fileName), "the update");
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
    const std::string file = folder.path(fileName);
    const pid_t server = startServer();
    const std::string fetch =
        "curl -sf -o " + file + " " + serverUrl + "/v1_0 && md5sum " + file + " >/dev/null";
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
