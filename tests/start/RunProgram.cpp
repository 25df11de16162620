#include "tests/start/RunProgram.h"

#include <gtest/gtest.h>

#include <cstdio>

std::string runProgram(const std::string& command) {
    // The options are for sanitizer builds: the program's JVM handles signals itself and never
    // frees its memory.
    const std::string line = "ASAN_OPTIONS=handle_segv=0:detect_leaks=0 " + command + " 2>&1";
    std::FILE* const pipe = ::popen(line.c_str(), "r");
    std::string output;
    char buffer[4096];
    while (const size_t count = std::fread(buffer, 1, sizeof buffer, pipe))
        output.append(buffer, count);
    EXPECT_EQ(0, ::pclose(pipe)) << output;
    return output;
}

void prepareReturningPlayer(const std::string& dataFolder) {
    runProgram(BRISVALE_PREPARE_PROGRESS " " + dataFolder + " 2 1");
}
