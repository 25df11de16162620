/*
 * Checks that LogUserFrameInfo turns a played level into a text log and reads it back frame by
 * frame. One recorder is initialised, fed with board states and clicks under rising frame numbers
 * and stopped. Its unscrambled text is then compressed into the writable folder, from which a
 * second object loads it. Further tests hand the reader damaged logs and file names it must
 * refuse. The fixture points the shared FileUtils at a temporary folder, so files must be saved
 * and read while the fixture lives.
 */
#include "Classes/UI/level/LogUserFrameInfo.h"

#include <gmock/gmock.h>
#include <zlib.h>

#include "engine/files/FileUtils.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/Payloads.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using GridState = LogUserFrameInfo::GridState;
using BaseCandy = LogUserFrameInfo::BaseCandy;

class LogUserFrameInfoTest : public BoardTest {
protected:
    LogUserFrameInfoTest() { files().setOriginWritablePath(folder.path()); }
    // FileUtils is shared by all tests, so the path must be reset before the temporary folder is
    // removed. Members are destroyed after this body has run.
    ~LogUserFrameInfoTest() override { files().setOriginWritablePath(""); }

    static engine::FileUtils& files() { return *engine::FileUtils::getInstance(); }

    // Writes the text as a gzip file, which is the form the reader expects. gzclose writes out
    // what is still buffered, so the file is complete only after it.
    void save(const std::string& text) const {
        const gzFile file = gzopen((files().getWritablePath() + "play.gz").c_str(), "wb");
        gzputs(file, text.c_str());
        gzclose(file);
    }

    TemporaryFolder folder;
    LogUserFrameInfo recorder;
};

TEST_F(LogUserFrameInfoTest, RecordsAPlayAndReadsItBack) {
    start("refill: none; goals: 9 red; b _ g / b _ g / r _ y / r _ y");
    const engine::Vec2 corner = at(0, 0)->getPosition();
    recorder.init(7);
    // The initial map has not been logged yet, so this frame records nothing and reads back empty.
    // Frame 2 holds the full state, and frame 3 is empty again because nothing has changed.
    recorder.checkAndAddGridStates(1);
    recorder.logInitMapDatas();
    recorder.checkAndAddGridStates(2);
    recorder.checkAndAddGridStates(3);
    recorder.logUserClicks(4, 2.5f, -90, 1);
    // The click of frame 5 falls into the pause and must be missing from the text, which goes from
    // "4C" straight to "6G".
    recorder.pasue();
    recorder.logUserClicks(5, 0, 0, 0);
    recorder.resume();
    // Only the difference is written, as the old value minus the new one: moving the piece down by
    // 90 gives "0|||||90|", read back as y = 90.
    at(0, 0)->setPositionY(corner.y - 90);
    recorder.checkAndAddGridStates(6);
    at(0, 0)->setPosition(corner);
    play(0, 2);
    recorder.checkAndAddGridStates(7);
    recorder.stop(8, 3);

    const std::string text = unscramble(recorder.getLevelLogStr());
    EXPECT_THAT(text, testing::StartsWith(R"({"LevleID":7,"InitGrid":[1,0,1,0,)"));
    EXPECT_THAT(text, HasSubstr(R"(|","4C":[2.5,-90,1,9],"6G":"0|||||90|","7G":"0||||||2||||||4||0||)"));
    EXPECT_THAT(text, testing::EndsWith(R"("UsedCandys":[[2,1,1,1],[3,1,2,1],[0,1,3,1],[1,1,4,1]],"8E":3})"));

    save(text);
    LogUserFrameInfo reader;
    reader.readUserLogs("play.gz");
    EXPECT_EQ(reader.getLevelId(), 7);
    EXPECT_EQ(reader.getCellMask(), recorder.getCellMask());
    // The entry [1,1,4,1] was written last but has the index 1, so it is read back at place 1. Its
    // leading number moves to the last field, which gives {1,4,1,1}.
    EXPECT_EQ(reader.getReadCandies().at(1), (BaseCandy{1, 4, 1, 1}));
    EXPECT_THAT(reader.readStateByFrame(1), IsEmpty());
    EXPECT_EQ(reader.readStateByFrame(2).at(0), (GridState{0, 0, 0, corner.x, corner.y, 0}));
    EXPECT_THAT(reader.readStateByFrame(3), IsEmpty());
    EXPECT_THAT(reader.readStateByFrame(6), ElementsAre(GridState{.y = 90}));
    EXPECT_EQ(reader.readStateByFrame(8).size(), 8u);
    EXPECT_EQ(reader.readClickByFrame(4).y, -90);
    EXPECT_THAT(reader.readClickByFrame(4).goals, ElementsAre(9));
    EXPECT_EQ(reader.getLogResult(8), 3);
}

TEST_F(LogUserFrameInfoTest, SkipsWhatIsIncomplete) {
    // Only [1,5,0,0] survives from the list. A state takes six fields, the first being the index,
    // so "0|2|1||4|5|" is read with the blank as 0 and the rest, "1|2|", is dropped. The click is
    // too short, "2G" is no text, and 1e40 does not fit an int.
    save(
        R"({"UsedCandys":[[0,1],[1,5,0,0],7,[9,1,1,1]],"1G":"0|2|1||4|5|1|2|","1C":[4,5],"2G":3,"1E":1e40})");
    recorder.readUserLogs("play.gz");
    EXPECT_THAT(recorder.getReadCandies(), ElementsAre(BaseCandy{5, 0, 0, 1}));
    EXPECT_THAT(recorder.readStateByFrame(1), ElementsAre(GridState{2, 1, 0, 4, 5, 0}));
    EXPECT_THAT(recorder.readStateByFrame(2), IsEmpty());
    EXPECT_EQ(recorder.readClickByFrame(1).x, 0);
    EXPECT_EQ(recorder.getLogResult(1), 0);

    // A file that cannot be parsed must also clear what the successful read before it left behind.
    save("no JSON");
    recorder.readUserLogs("play.gz");
    EXPECT_THAT(recorder.getReadCandies(), IsEmpty());
    EXPECT_THAT(recorder.readStateByFrame(1), IsEmpty());
}

TEST_F(LogUserFrameInfoTest, ReadsOnlyFromTheWritableFolder) {
    const LogCapture log;
    save(R"({"LevleID":7})");
    recorder.init(3);
    // The folder makes "inner/../play.gz" lead to an existing file, so the reader has to refuse it
    // for its form and not because it is missing. After each refusal the level number from init
    // stays.
    folder.makeFolder("inner");
    for (const char* name : {"/play.gz", "inner/../play.gz", "missing.gz"}) {
        recorder.readUserLogs(name);
        EXPECT_EQ(recorder.getLevelId(), 3) << name;
    }
    recorder.readUserLogs("play.gz");
    EXPECT_EQ(recorder.getLevelId(), 7);
}

}  // namespace
