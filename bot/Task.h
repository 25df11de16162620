#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "content/levels/Measurements.h"

namespace bot {

/// One try at one level, and what came of it. It lies in memory that the process that plays shares with the
/// one that started it, so it holds no pointers, and whatever has been entered survives a crash.
struct Task {
    enum class State { Waiting, Done, Failed, Crashed };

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
    int64_t frames = 0;
    double processorSeconds = 0;
    content::Measurement measurement{};
    /// What has gone wrong.
    char fault[400] = "";

    bool hasFailed() const { return state == State::Failed || state == State::Crashed; }
    void fail(State how, const std::string& what) {
        fault[what.copy(fault, sizeof fault - 1)] = '\0';
        state = how;
    }
};

/// The tasks that one process does in turn: levels with consecutive numbers, in one set and with one seed.
using Batch = std::vector<Task>;

}  // namespace bot
