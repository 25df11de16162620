/*
 * Plays recordings back through a second object of the same class. Text goes from save() into
 * readDataFromString(), or through a file into readFile(), and is then popped value by value. The
 * global level number decides at levelStart() whether anything is recorded, so it has to be set
 * before that call.
 */
#include "Classes/board/level/CtlUserActRec.h"

#include <gmock/gmock.h>

#include "Classes/game/game.h"
#include "engine/files/FileUtils.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

using board::cellAt;

namespace {

class CtlUserActRecTest : public testing::Test {
protected:
    CtlUserActRecTest() {
        game::_lvId = 100;
        recorder.levelStart();
        player.levelStart();
    }

    std::string save() {
        recorder.saveFile();
        return recorder.getSavedStr();
    }

    static std::string zeros(int count) {
        std::string text;
        for (int i = 0; i < count; i++)
            text += "0,";
        return text;
    }

    CtlUserActRec recorder;
    CtlUserActRec player;
};

TEST_F(CtlUserActRecTest, TheTextIsTheImageInSignedWords) {
    recorder.recordOneOutBoost(2, cellAt(12, 3));
    // The words after the zeros hold bytes, lowest first. 32769 is 0x8001: a count of 1 and then
    // 0x80, so the reroll's 0x180 keeps just its low byte.
    recorder.recordOneReroll(0x180);
    // The last word, 459007, is 0x700FF: the state -1 is its low byte 0xFF, and the 7 moves stand
    // two bytes higher.
    recorder.recordLevelState(-1);
    recorder.recordLevelMoves(7);
    // The board, the drops, four streams of bytes and the times are 101 words of 0.
    EXPECT_EQ(save(), zeros(101) + "1,568,0,32769,459007,>");
}

TEST_F(CtlUserActRecTest, ARecordingReadsBackWithEachCountFirst) {
    recorder.recordCandyOkAction(cellAt(3, 2), cellAt(4, 2));
    recorder.recordLoopEndActNum();
    recorder.recordOneInBoostAction(cellAt(8, 9));
    recorder.recordOneInBoost(5);
    recorder.recordLevelState(-1);
    ASSERT_EQ(player.readDataFromString(save()), 0);

    // The count comes out through the same call as the values, so two stored cells are announced
    // by cellAt(2, 0).
    EXPECT_EQ(player.popCandyOkAction(), cellAt(2, 0));
    EXPECT_EQ(player.popCandyOkAction(), cellAt(3, 2));
    EXPECT_EQ(player.popCandyOkAction(), cellAt(4, 2));
    EXPECT_EQ(player.popCandyOkAction(), board::noCell);
    // The tap before the first loop belongs to none.
    for (const int expected : {1, 1, 0})
        EXPECT_EQ(player.popLoopEndActNum(), expected);
    for (const char expected : {1, 5, 97})
        EXPECT_EQ(player.getOneInBoost(), expected);
    std::vector<unsigned> tags;
    // The tag is in the top four bits, so a small number such as a count shows up as tag 0.
    for (unsigned word = 0; player.popMoveTime(&word);)
        tags.push_back(word >> 28);
    EXPECT_THAT(tags, testing::ElementsAre(0, 2, 3));
    EXPECT_EQ(player.getLevelState(), -1);
}

TEST_F(CtlUserActRecTest, ADamagedTextLoadsNothing) {
    const std::string sound = save();
    player.recordLevelMoves(7);
    // Cutting two characters takes away one whole word, and 4294967296 is 2^32, one more than 32
    // bits can hold. The player's 7 moves must survive each failed read.
    for (const std::string& text : {std::string(), "#" + sound, sound.substr(2), "x," + sound,
                                    "4294967296," + sound, zeros(90) + "-1," + sound, zeros(3085) + ">"}) {
        EXPECT_EQ(player.readDataFromString(text), -1) << text.substr(0, 200);
        EXPECT_EQ(player.getLevelMoves(), 7);
    }
    // 3084 words are the longest text accepted; one more was refused above.
    EXPECT_EQ(player.readDataFromString(zeros(3084) + ">"), 0);
}

TEST_F(CtlUserActRecTest, AStreamThatOutgrowsItsCountIsNotSaved) {
    const LogCapture log;
    // A count is one byte, so 256 values are one too many for it.
    for (int i = 0; i < 256; i++)
        recorder.recordGingerRandomNum(i);
    EXPECT_EQ(save(), "");
    EXPECT_THAT(log.text(), testing::HasSubstr("too long"));
}

TEST_F(CtlUserActRecTest, LaterLevelsAreNotRecorded) {
    game::_lvId = 101;
    recorder.levelStart();
    recorder.recordIceEatPos(cellAt(1, 1));
    recorder.recordLevelType(3);
    EXPECT_EQ(recorder.popIceEatPos(), board::noCell);
    EXPECT_EQ(recorder.getLevelType(), 0);
    EXPECT_EQ(save(), "");
}

TEST_F(CtlUserActRecTest, ReadsTheLevelsFileOrTheNextEntryOfItsVideo) {
    recorder.recordLevelMoves(7);
    const std::string text = save();
    const FakeDevice device;
    const TestAssets files;
    files.write("recTxt_100.txt", text);
    EXPECT_EQ(player.readFile(), 0);
    EXPECT_EQ(player.getLevelMoves(), 7);

    const engine::FileUtils* const fileUtils = engine::FileUtils::getInstance();
    fileUtils->writeStringToFile(
        "<plist><array><string/><string>#</string><string>" + text + "</string></array></plist>",
        fileUtils->getWritablePath() + "gameVideo_level_100.plist");
    player.setLevelMode(true);
    // The text is the array's third string but loads on the second call, so reading starts at the
    // second string, "#". The third call is past the end.
    for (const int expected : {-1, 0, -1})
        EXPECT_EQ(player.readFile(), expected);
}

}  // namespace
