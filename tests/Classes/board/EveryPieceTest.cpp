/*
 * Opens one board per table entry, plays it with random taps, and then hits whatever still stands.
 * Opening and playing make the pieces ask for their content, while the fixture's log capture
 * records what is written meanwhile. At the end SampleContent::findMissing() goes through that
 * log, and the test passes only if it returns nothing. Taps and hits both stop once the window for
 * a lost game is up.
 */
#include <gmock/gmock.h>

#include "Classes/GameApplication.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/game/OrvUtil.h"
#include "engine/texture/SpriteFrameCache.h"
#include "tests/Classes/board/BoardTest.h"

namespace {

struct Gathering {
    const char* name;
    const char* level;
};

// GoogleTest finds this by argument-dependent lookup and prints the name for a failed board. It
// has to stay in the namespace of Gathering to be found.
void PrintTo(const Gathering& gathering, std::ostream* out) {
    *out << gathering.name;
}

/// Between them, these boards have every kind of piece and tile object.
constexpr Gathering gatherings[] = {
    {"Specials",
     "goals: 200 red, 9 striped, 9 bomb, 9 rainbow;"
     "= | ? * * ? @r @b / ? ? ? ? ? ? ? ? / * = ? @g * ? @b | / Tr ? ? ? Tb ? ? ? / | ? @r ? * ? = ?"},
    {"Blockers",
     "goals: 200 red, 9 crate, 9 pearl, 9 melon;"
     "C C3 Cr Cs C5 ? B B / ? ? ? ? ? ? ? ? / D M M3 ? MM2 + ? L / ? ? ? ? + + ? L2 / LL2 + ? ? ? ? ? Jr / + "
     "+ ? S "
     "BELL ? ? ?"},
    {"Animals",
     "goals: 200 red, 9 animal, 9 big-animal, 9 giant; exits: bottom;"
     "A A2 A6 AA + AAA + + / ? ? ? + + + + + / CAGE ? ? ? ? + + + / AA2 + ? ? ? ? ? ? / + + ? ? ? ? ? ? / ? "
     "? ? ? ? "
     "? ? ?"},
    {"Birds",
     "goals: 200 red, 9 bird, 9 nest-bird, 9 rabbit;"
     "NEST + ? E BIRDr ? ? ? / + + ? ? ? ? HIVEb ? / ? ? ? ? ? ? ? ? / G RABBIT G ? Wr ? > ~ / G G ? ? ? ? ? "
     "?"},
    {"Makers",
     "goals: 200 red, 9 coin, 9 mushroom, 9 paper; hat: =, *;"
     "CHEST + ? H BAG ? SHELL SHROOM2 / + + ? ? ? ? ? ? / ? ? ? ? ? SOAP ? CANDLE / ? ? ? ? ? ? ? ? / MAKER "
     "? TREE "
     "? WASHER ? ? ?"},
    {"Monsters",
     "goals: 200 red, 9 knight, 9 knight2, 9 big-knight2;"
     "? ? ? ? ? ? ? ? / K ? ? ? ? ? ? K2 / ? ? ? ? ? ? ? ? / KK + ? ? ? ? KK2 + / + + ? ? ? ? + +"},
    {"Ghosts",
     "goals: 200 red, 9 ghost, 9 flower, 9 big-flower;"
     "GHOST ? WISP ? GHOST2 ? ? ? / ? ? ? ? ? ? ? ? / ? ? ? ? ? ? ? ? / STAGE + ? ? F ? FF + / + + ? ? ? ? + "
     "+"},
    {"Tiles",
     "goals: 200 red, 9 paper, 9 lock, 9 puzzle; portal: 0,3 > 5,0;"
     "? Z ? Z ? ? / ? ? ? ? ? ? / ? ? ? ? ? ? / ? ? ? ? ? ?;"
     "tiles: / . . . . . . / p p l . c . / p lp . . c . / . . z z . ."},
};

/// Plays a board at random, and then blasts what is left of it.
class EveryPieceTest : public BoardTest, public testing::WithParamInterface<Gathering> {
protected:
    // The log member is constructed before this body runs, so messages from loading the sprite
    // frames are captured too.
    EveryPieceTest() {
        GameApplication::setEngineSwitches();
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_rainbow.plist");
    }

    static bool canPlay() { return !CtlGameLose::getInstance()->isPopGameLose(); }

    // The cell is picked at random, so a tap may well do nothing. canPlay() is asked again before
    // each tap, since the one before may have ended the game.
    void tapAround(int taps) {
        for (int i = 0; i < taps && canPlay(); i++) {
            level.tap(OrvUtil::pick(map().getGrids()).getLogicPos());
            wait(0.25f);
        }
    }

    // Hits go straight to the cells and so also reach pieces that a tap cannot clear. The wait
    // comes after the whole sweep, which lets the board fall once per round.
    void blastAll() {
        for (const CtlGrid& grid : map().getGrids()) {
            if (grid.canBeat() && canPlay())
                map().beat(grid.getLogicPos(), false, true);
        }
        wait(2);
    }

    LogCapture log;
};

TEST_P(EveryPieceTest, FindsAllOfItsContent) {
    // The 99 moves are more than the 40 taps can use up.
    start(std::string("moves: 99; rule: r b g;") + GetParam().level);
    wait(4);
    tapAround(40);
    // One sweep is not enough for pieces with several layers: the C5 crate needs five hits.
    for (int round = 0; round < 5; round++)
        blastAll();
    EXPECT_THAT(SampleContent::findMissing(log), testing::IsEmpty());
}

// The returned name becomes part of the test's name, so entries need distinct names made of
// letters and digits.
INSTANTIATE_TEST_SUITE_P(Boards, EveryPieceTest, testing::ValuesIn(gatherings),
                         [](const auto& info) { return info.param.name; });

}  // namespace
