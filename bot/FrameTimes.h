#pragma once

#include <array>
#include <string>

namespace bot {

/// How long the frames of an open level have taken, in milliseconds of the main thread's processor time. Like
/// the Task that has it, it holds no pointers.
struct FrameTimes {
    static constexpr std::array<double, 4> marks{1, 2, 4, 16};

    /// How many frames have taken longer than each of the marks.
    std::array<int, marks.size()> over{};
    double slowest = 0;
    /// What the slowest frame has read, each name after a space. A long list is cut off.
    char filesOfSlowest[300] = "";

    void add(double milliseconds, const std::string& files) {
        for (size_t i = 0; i < marks.size(); i++)
            over[i] += milliseconds > marks[i] ? 1 : 0;
        if (milliseconds > slowest) {
            slowest = milliseconds;
            filesOfSlowest[files.copy(filesOfSlowest, sizeof filesOfSlowest - 1)] = '\0';
        }
    }
};

}  // namespace bot
