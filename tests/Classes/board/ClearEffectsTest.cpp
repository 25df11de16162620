/*
 * Fires special pieces, pairs of them and monster blasts on boards written as text, and checks
 * what they clear, score and leave behind. The pattern tests fill a board with startWith(), let
 * fire() map the pieces that have gone, and compare that with the map that draw() makes from a
 * rule on offsets. Tests of the outcome let the board come to rest with play() or settle(); tests
 * of a moment in between use tap() and wait(), and step in while the effect still runs.
 */
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/effects/clear/EfxCandyDieFactory.h"
#include "engine/files/FileUtils.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/LogCapture.h"

namespace {

/// Plays special pieces in the middle of a full board of two alternating colours, and shows what they hit.
class ClearEffectsTest : public BoardTest {
protected:
    /// Puts the tokens into the cells (4, 4) and (5, 4). The only purple piece is at (2, 7).
    void startWith(const std::string& tapped, const std::string& beside = "b") {
        std::string text = "refill: none; goals: 99 red";
        for (int index = 0; index < board::cellCount; index++) {
            text += index % board::columns == 0 ? " / " : " ";
            // Index 40 is 4 * 9 + 4, the cell (4, 4). As a row has nine cells, the even indices
            // form a chessboard of red through that cell. The purple piece at 65 replaces a blue
            // one, so the reds stay complete.
            text += index == 40      ? tapped
                    : index == 41    ? beside
                    : index == 65    ? "p"
                    : index % 2 == 0 ? "r"
                                     : "b";
        }
        start(text);
    }

    /// Taps (4, 4), and returns a map with an x for each piece that has gone by the time the board rests.
    std::string fire() {
        // The references keep removed pieces alive so that they can be asked afterwards. Pieces
        // are compared rather than cells, since survivors may fall into cells that were hit. Each
        // cell must hold a piece, as each entry is dereferenced below.
        std::vector<engine::RefPtr<GameCandy>> before;
        for (const CtlGrid& grid : map().getGrids())
            before.emplace_back(grid.getCandy());
        play(4, 4);
        std::string gone;
        for (int index = 0; index < board::cellCount; index++)
            gone += std::string(index % board::columns == 0 ? "\n" : "") +
                    (before[index]->isOnBoard() ? "." : "x");
        return gone;
    }

    /// Leaves the level after that time, and fails if anything of it stays behind.
    void leaveAfter(float seconds) {
        wait(seconds);
        stage.clear();
        EXPECT_EQ(EfxCandyDie::_count, 0);
        EXPECT_EQ(GameCandy::_count, 0);
        EXPECT_FALSE(game::_candyNoConnectStatus);
    }

    // Builds its rows just as fire() does, each led by a line break, so that a failure shows two
    // pictures to compare.
    static std::string draw(const std::function<bool(int, int)>& isHit) {
        std::string hit;
        for (int index = 0; index < board::cellCount; index++) {
            const int column = index % board::columns;
            hit += std::string(column == 0 ? "\n" : "") +
                   (isHit(column - 4, index / board::columns - 4) ? "x" : ".");
        }
        return hit;
    }
};

struct Pattern {
    const char* name;
    const char* tapped;
    const char* beside;
    /// Takes a cell's offset from the tapped one.
    bool (*isHit)(int x, int y);
};

// The sum in ColourBomb can be negative, but an even one still leaves 0 with %. BigBomb covers 7
// by 7 cells.
const Pattern patterns[] = {
    {"Row", "=", "b", [](int, int y) { return y == 0; }},
    {"Column", "|", "b", [](int x, int) { return x == 0; }},
    {"Bomb", "*", "b", [](int x, int y) { return std::abs(x) <= 1 && std::abs(y) <= 1; }},
    {"ColourBomb", "@r", "b", [](int x, int y) { return (x + y) % 2 == 0; }},
    {"SmallCross", "=", "=", [](int x, int y) { return x == 0 || y == 0; }},
    {"BigCross", "|", "*", [](int x, int y) { return std::abs(x) <= 1 || std::abs(y) <= 1; }},
    {"BigBomb", "*", "*", [](int x, int y) { return std::abs(x) <= 3 && std::abs(y) <= 3; }},
    {"ColourBombAndBomb", "@p", "*",
     [](int x, int y) {
         // The two combined pieces go, and so do the 3 by 3 cells around the only purple piece:
         // (2, 7) lies at the offset (-2, 3) from (4, 4).
         return (y == 0 && (x == 0 || x == 1)) || (std::abs(x + 2) <= 1 && std::abs(y - 3) <= 1);
     }},
    {"TwoColourBombs", "@r", "@g", [](int, int) { return true; }},
};

class ClearPatternTest : public ClearEffectsTest, public testing::WithParamInterface<Pattern> {};

TEST_P(ClearPatternTest, HitsItsCells) {
    startWith(GetParam().tapped, GetParam().beside);
    const LogCapture log;
    EXPECT_EQ(fire(), draw(GetParam().isHit));
    EXPECT_EQ(moves(), 19);
    EXPECT_THAT(log.text(),
                testing::Not(testing::ContainsRegex("lumora|json|png|skel|atlas|timeline|member")))
        << "some content is missing";
    wait(1);
    EXPECT_EQ(game::_IG_TileMap->getLyCandyConnect()->getChildrenCount(), 0u) << "a glow stays";
}

TEST_P(ClearPatternTest, HitsItsCellsWithoutItsFiles) {
    startWith(GetParam().tapped, GetParam().beside);
    engine::FileUtils::getInstance()->setSearchPaths({assets.path()});
    EXPECT_EQ(fire(), draw(GetParam().isHit));
}

TEST_P(ClearPatternTest, LeavesNothingBehindWhenTheLevelIsLeftMeanwhile) {
    // Each time needs a fresh level, and tap() instead of play(), which would wait until the board
    // rests.
    for (const float seconds : {0.1f, 0.4f, 1.3f, 2.5f}) {
        startWith(GetParam().tapped, GetParam().beside);
        tap(4, 4);
        leaveAfter(seconds);
    }
}

INSTANTIATE_TEST_SUITE_P(All, ClearPatternTest, testing::ValuesIn(patterns),
                         [](const auto& info) { return info.param.name; });

TEST_F(ClearEffectsTest, StripesAndMonstersBlastsLeaveNothingBehindEither) {
    for (const float seconds : {0.5f, 1.3f, 2.5f, 4.0f}) {
        startWith("@r", "=");
        tap(4, 4);
        leaveAfter(seconds);
    }
    for (const EFX_TYPE kind : {EFX_TYPE_MONSTER_BOMB, EFX_TYPE_MONSTER_V}) {
        for (const float seconds : {0.05f, 0.2f, 0.5f}) {
            startWith("r");
            EfxCandyDieFactory::create(kind)->start(board::cellAt(4, 4), CANDY_COLOR_NONE, {});
            leaveAfter(seconds);
        }
    }
}

TEST_F(ClearEffectsTest, AnInterruptedEffectReturnsItsScenesWithoutParticles) {
    startWith("=");
    tap(4, 4);
    wait(0.4f);
    // The reference keeps the smoke layer alive past stage.clear(), and head is a bare pointer
    // into it. Only because one child is there beforehand does the empty list afterwards prove
    // anything.
    const engine::RefPtr<engine::Node> smoke = game::_lyGame->getLyEfxParticleFront()->getChildren().back();
    const engine::Node* const head = static_cast<QCoreLayer*>(smoke.get())->getByName("fx_root_l");
    ASSERT_EQ(head->getChildren().size(), 1u);
    stage.clear();
    EXPECT_TRUE(head->getChildren().empty());
}

TEST_F(ClearEffectsTest, AMonstersBlastHitsItsCellsWithOrWithoutItsFiles) {
    const std::pair<EFX_TYPE, const char*> blasts[] = {
        {EFX_TYPE_MONSTER_BOMB, ". . . / . . . / . . . / r b y"},
        {EFX_TYPE_MONSTER_V, "r . y / b . r / y . b / r . y"}};
    for (const bool hasFiles : {false, true}) {
        for (const auto& [kind, left] : blasts) {
            // The fourth row tells the two blasts apart: the bomb takes the 3 by 3 cells around
            // (1, 1) and spares that row, while the other takes column 1 through all four rows.
            start("refill: none; r b y / b g r / y r b / r b y / _ / _ _ _ g g");
            const std::vector<std::string> paths = engine::FileUtils::getInstance()->getSearchPaths();
            if (!hasFiles)
                engine::FileUtils::getInstance()->setSearchPaths({assets.path()});
            EfxCandyDieFactory::create(kind)->start(board::cellAt(1, 1), CANDY_COLOR_NONE, {});
            settle();
            EXPECT_EQ(pieces(), left + std::string(" / _ / _ _ _ g g"));
            engine::FileUtils::getInstance()->setSearchPaths(paths);
        }
    }
}

TEST_F(ClearEffectsTest, EveryPieceOfALargeClearBursts) {
    const std::string row = " / r r r r r r r r r";
    start("refill: none; @r r r r r r r r r" + row + row + row + " / _ / g g");
    tap(0, 0);
    // The bursts have to be counted while they still play. The second condition ends the loop if
    // the piece at (8, 1) never goes. Of the 4 * 9 cells one holds the colour bomb, which leaves
    // 35 reds.
    while (at(8, 1) && EfxCandyDie::_count > 0)
        stage.step();
    const auto& effects = game::_lyGame->getLyEfx()->getChildren();
    const auto isBurst = [](engine::Node* node) { return dynamic_cast<QCoreLayer*>(node) != nullptr; };
    EXPECT_EQ(std::count_if(effects.begin(), effects.end(), isBurst), 35);
}

TEST_F(ClearEffectsTest, AColourBombBreaksTheLocksOfItsPiecesButCannotSeeBehindACurtain) {
    for (const std::string partner : {".", "*", "="}) {
        start("refill: none; @r " + partner +
              " _ r / _ / _ _ _ _ _ r / g g; tiles:; . . . l / . / . . . . . c");
        play(0, 0);
        // The red piece at (3, 0) goes together with its lock, while the one at (5, 2) keeps its
        // curtain and its place.
        EXPECT_EQ(pieces(), ". . _ . / _ / _ _ _ _ _ r / g g") << partner;
        EXPECT_EQ(tiles(), ". . _ . / _ / _ _ _ _ _ c / . .") << partner;
    }
}

TEST_F(ClearEffectsTest, TheMergeEffectEndsEvenIfItsPieceGoesFirst) {
    start("refill: none; r r r r r / _ / g g");
    tap(2, 0);
    ASSERT_EQ(at(2, 0)->getType(), CANDY_TYPE_HOR);
    at(2, 0)->removeSelf();
    settle();
    EXPECT_EQ(pieces(), ". . . . . / _ / g g");
    EXPECT_TRUE(game::_lyGame->getLyEfx()->getChildren().empty());
}

TEST_F(ClearEffectsTest, EachNewSpecialPieceHasItsOwnSound) {
    start("refill: none; r r r r r / _ / b b b b b b b / _ / g g");
    // Sounds are recognised by the messages about their missing files. Five reds make a striped
    // piece, seven blues a bomb.
    const LogCapture missingSounds;
    tap(0, 0);
    tap(0, 2);
    settle();
    EXPECT_THAT(missingSounds.text(), testing::HasSubstr("sound_candy_merge_hor"));
    EXPECT_THAT(missingSounds.text(), testing::HasSubstr("sound_candy_merge_bomb"));
}

TEST_F(ClearEffectsTest, EachCombinationHasItsOwnSound) {
    start("refill: none; = = / _ / _ _ _ * * / _ / g g");
    const LogCapture missingSounds;
    tap(0, 0);
    tap(3, 2);
    settle();
    EXPECT_THAT(missingSounds.lines(),
                testing::Contains(testing::HasSubstr("sound_candy_merge_efx")).Times(2));
}

TEST_F(ClearEffectsTest, NothingFallsIntoTheLineUntilTheRocketHasPassed) {
    start("refill: none; g g b y b y b y b / = r b r y r y r y");
    tap(0, 1);
    // By now the rocket has cleared eight cells but not (8, 1), and the upper row must still hang
    // above the gaps.
    wait(0.6f);
    EXPECT_EQ(pieces(), "g g b y b y b y b / . . . . . . . . y");
    settle();
    EXPECT_EQ(pieces(), ". . . . . . . . . / g g b y b y b y b");
}

TEST_F(ClearEffectsTest, TwoColourBombsBuildUpOnlyIfThereIsSomethingToHit) {
    const struct {
        const char* level;
        const char* tilesAfter;
        bool buildUp;
    } cases[] = {
        {"@r @g", ". .", false}, {"@r @g b", ". . .", true}, {"@r @g .; tiles:; . . p", ". . .", true}};
    for (const auto& [text, tilesAfter, buildUp] : cases) {
        start(std::string("refill: none; ") + text);
        tap(0, 0);
        // With a build-up the front layer is still empty right after the tap; without one it
        // already holds an effect. In the third case a tile on a cell without a piece is enough to
        // hit.
        EXPECT_EQ(game::_lyGame->getLyEfxFront()->getChildren().empty(), buildUp) << text;
        settle();
        EXPECT_EQ(tiles(), tilesAfter);
        EXPECT_EQ(pieces(), tilesAfter);
    }
}

TEST_F(ClearEffectsTest, AnEffectFiresTheSpecialPiecesThatItHits) {
    start("refill: none; = b | / _ _ y / g g b");
    play(0, 0);
    EXPECT_EQ(pieces(), ". . . / _ _ . / g g .");
}

TEST_F(ClearEffectsTest, AColourBombTurnsItsColourIntoThePieceThatItIsCombinedWith) {
    start("refill: none; @r * b y b r b y / _ / g g");
    tap(1, 0);
    wait(1.5f);
    // The red piece at (5, 0) has become a bomb, whose blast then takes (4, 0) to (6, 0). The tap
    // was on the partner, yet the colour comes from @r.
    EXPECT_EQ(pieces(), ". . b y b * b y / _ / g g");
    settle();
    EXPECT_EQ(pieces(), ". . b y . . . y / _ / g g");
}

TEST_F(ClearEffectsTest, EachCandyCountsForItsGoalHoweverAColourBombClearsIt) {
    for (const std::string partner : {"b", "*", "="}) {
        start("refill: none; goals: 9 red; @r " + partner + " _ r b r b r / _ / g g");
        play(0, 0);
        EXPECT_EQ(remaining(WIN_CANDY_RED), 6) << partner;
    }
}

TEST_F(ClearEffectsTest, TheTwoStrongestPiecesChooseTheCombinationAndItScoresDouble) {
    start("refill: none; = * @r b r / _ / g g");
    tap(0, 0);
    // The tap was on the striped piece, but * and @r decide, so the red at (4, 0) turns into a
    // bomb. All three pieces score: 2 * 1700 = 3400.
    EXPECT_EQ(score(), 2 * (350 + 350 + 1000));
    wait(1.5f);
    EXPECT_EQ(at(4, 0)->getType(), CANDY_TYPE_BOMB);
}

TEST_F(ClearEffectsTest, AColourBombReleasesACellWhosePieceHasGone) {
    start("refill: none; @r b r y r / _ / g g");
    tap(0, 0);
    wait(1.1f);
    // The effect holds (2, 0) at this moment, and must let go of the cell even though the piece is
    // then removed by something else.
    ASSERT_EQ(stateAt(2, 0), GRID_STATE_BUSY);
    at(2, 0)->removeSelf();
    settle();
    EXPECT_EQ(pieces(), ". b . y . / _ / g g");
}

}  // namespace
