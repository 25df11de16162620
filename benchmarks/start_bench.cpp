#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <limits>
#include <string>

#include "benchmarks/Bench.h"
#include "benchmarks/SdkPhone.h"
#include "tests/tools/TemporaryFolder.h"

namespace {

/// Sets the milliseconds that the SDK takes to start for a new player, as the game starts it. The real Java
/// side adds its own time.
void startSdk(double& time) {
    SdkPhone phone;
    time = bench::milliseconds([&] { phone.startSdk(); });
}

/// Measures the time from launch to the first frame, and to the end of loading, when the play button appears.
void benchStart(bench::Report& report) {
    const TemporaryFolder data;
    const std::string command = BRISVALE_HOST " --offscreen --shot 0:" + data.path("first.png") +
                                " --seconds 3 --data " + data.path() + " 2>&1";

    const auto start = std::chrono::steady_clock::now();
    std::FILE* const log = ::popen(command.c_str(), "r");
    const auto secondsUntil = [&](const char* text) {
        char line[4096];
        while (std::fgets(line, sizeof line, log)) {
            if (std::strstr(line, text))
                return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        }
        return std::numeric_limits<double>::infinity();
    };
    report.compare("start to first picture", secondsUntil("Picture: "), 1, "s");
    report.compare("start to play button", secondsUntil("WylMainLayer: all is loaded"), 3, "s");
    ::pclose(log);

    double sdk = std::numeric_limits<double>::infinity();
    for (int run = 0; run < 5; run++)
        sdk = std::min(sdk, bench::inNewProcess(startSdk));
    report.compare("the SDK's part of the start", sdk, 100, "ms");
}

const bench::Registration registration("start", benchStart);

}  // namespace
