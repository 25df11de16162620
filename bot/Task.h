#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "bot/FrameTimes.h"
#include "content/levels/Measurements.h"

namespace bot {

/// One try at one level, and what came of it. It lies in memory that the process that plays shares with the
/// one that started it, so it holds no pointers, and whatever has been entered survives a crash.
struct Task {
    enum class State { Waiting, Done, Failed };

    int set = 1;
    int level = 1;
    unsigned seed = 1;
    /// If it is above 0, the play ends with a picture just before this step.
    int lastStep = 0;

    State state = State::Waiting;
    /// The moves and other steps that have been begun.
    int steps = 0;
    /// A monkey may play several levels in one task, and a measurement plays its level many times.
    int played = 0;
    int won = 0;
    int lost = 0;
    /// The boosters that a monkey has fired, and the levels that it has left while the board was busy.
    int boosters = 0;
    int leftBusy = 0;
    int64_t frames = 0;
    double processorSeconds = 0;
    FrameTimes frameTimes{};
    content::Measurement measurement{};
    /// What has gone wrong.
    char fault[400] = "";

    bool hasFailed() const { return state == State::Failed; }
    void fail(const std::string& what) {
        fault[what.copy(fault, sizeof fault - 1)] = '\0';
        state = State::Failed;
    }
};

/// The tasks that one process does in turn: levels with consecutive numbers, in one set and with one seed.
using Batch = std::vector<Task>;

}  // namespace bot
