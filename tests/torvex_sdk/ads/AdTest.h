#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <string>
#include <vector>

#include "tests/tools/FakeAdLayer.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/RecordingAdListener.h"
#include "tests/tools/SteppedEngine.h"

/// A running engine with a Java side that has ads. Add members to it in any order.
class AdTest : public testing::Test {
protected:
    /// Lets time pass, in steps of a tenth of a second.
    void pass(std::chrono::seconds time) {
        for (int i = 0; i < 10 * time.count(); i++) {
            engine.clock().advance(std::chrono::milliseconds(100));
            engine.step(1, 0.1F);
        }
    }

    /// Returns the first argument of each call that has been made since the last time, which is the key of an
    /// ad unit. This forgets all other calls.
    std::vector<std::string> takeCalls(const std::string& method) {
        std::vector<std::string> keys;
        for (const auto& call : ads.callsOf(method))
            keys.push_back(std::get<std::string>(call.arguments[0]));
        ads.forgetCalls();
        return keys;
    }

    /// Returns the text of each dialog that ends the app.
    std::vector<std::string> dialogs() const {
        std::vector<std::string> texts;
        for (const auto& call : ads.callsOf("showDialog"))
            texts.push_back(std::get<std::string>(call.arguments[1]));
        return texts;
    }

    MemorySettings settings;
    RecordingAdListener listener;
    FakeAdLayer ads;
    SteppedEngine engine;
};
