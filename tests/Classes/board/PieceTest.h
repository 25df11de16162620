#pragma once

#include <gmock/gmock.h>

#include <string>

#include "tests/Classes/board/FigureBoardTest.h"
#include "tests/tools/LogCapture.h"

/// A board test that also fails if a piece asks for a file, frame, timeline or animation that is missing.
class PieceTest : public FigureBoardTest {
protected:
    void TearDown() override {
        EXPECT_THAT(log.lines(), testing::Each(testing::ContainsRegex("^Game: |^Ads: |sound_")));
    }

    /// Opens a level without refills. Its rows must not reach the last two, which get a spare pair.
    void startStill(const std::string& text) { start("refill: none; " + text + spareRows); }
    /// Returns the pieces of a level that startStill() has opened, without the spare pair.
    std::string still() const {
        const std::string all = pieces();
        return all.substr(0, all.rfind(" / _ / "));
    }

    static constexpr char spareRows[] = " / _ / p p";
    LogCapture log;
};
