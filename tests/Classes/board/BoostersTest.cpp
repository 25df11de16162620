/*
 * Uses the boosters as a player does, by touching the bar and the board, and checks what they hit,
 * what they cost and what is left behind. A booster goes from idle to selected with a press on its
 * button, and the glove also has a holding state between its two touches. Refused touches must
 * leave the selection and the count as they are, which is why many tests touch wrong cells first
 * and finish with one that works. One parameterized suite runs the same checks for each booster,
 * and the later tests cover single boosters and the bar with its gift.
 */
#include "Classes/UI/GameTools/IG_BoostCandyEfx.h"
#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/GameTools/LyBoostColorShow.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/game/CtlAudioMgr.h"
#include "engine/label/Label.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/FindNodes.h"

namespace {

using Phase = SteppedEngine::TouchPhase;

// The order matters: the values are passed to CtlToolsEfx as the number of the booster and
// compared with the number it reports, so forkBooster has to stay 0.
enum Booster { forkBooster, rowBee, columnBee, glove, straw, bomb, cross, reshuffle };

/// Uses the boosters by touch.
class BoostersTest : public BoardTest {
protected:
    /// Starts a level with a pre-level booster, and waits until that has landed on the bar.
    void startWith(Booster booster, const std::string& text, int count = 1) {
        // The booster has to be set before the level starts, because it is brought in at the
        // start.
        tools().setGameOutToolData({booster, 1, 1, count});
        start("refill: none; " + text);
        wait(0.5f);
    }

    void press(const char* button = "outToolBtn") { stage.tap(bar().getWorldPosition(button)); }
    void touch(Phase phase, int column, int row, int finger = 0) {
        stage.touch(phase, level.getWorldPoint(board::cellAt(column, row)), finger);
    }
    /// Waits until input is open again and the board rests.
    void finish() {
        // Input may open before the pieces have stopped, so the board's rest is awaited
        // separately. The limit of 300 frames turns a block that is not lifted into a failure and
        // not an endless loop.
        for (int frame = 0; frame < 300 && !canInput(); frame++)
            stage.step();
        EXPECT_TRUE(canInput());
        settle();
    }
    void use(int column, int row) {
        press();
        tap(column, row);
        finish();
    }
    /// Selects a booster and taps (1, 0), and then (0, 1) for the glove's sake, all in one frame.
    void fire() {
        press();
        stage.tap(level.getWorldPoint({1, 0}));
        // Boosters that have already fired with the first tap must ignore this one.
        stage.tap(level.getWorldPoint({0, 1}));
    }

    static CtlToolsEfx& tools() { return *CtlToolsEfx::getInstance(); }
    static IG_GameTools& bar() { return *game::ig_GameTools.get(); }
    static int usesLeft(SelectToolType which = SelectToolType::PreLevel) {
        // A missing record counts as 0 uses, which is also what a used-up booster gives.
        return tools().getRecord(which) ? tools().getRecord(which)->count : 0;
    }
    static size_t marks() { return game::_lyGame->getLyEfxTools()->getChildren().size(); }
    // A selected button is moved out of the bar to another parent, so the parent tells whether it
    // is lifted.
    static bool isLifted(const char* holder) { return bar().getByName(holder)->getParent() != &bar(); }
    static LyBoostColorShow* giftDialog() { return findNode<LyBoostColorShow>(game::_lyGame.get()); }
    void confirmGift() {
        // The dialog needs this time before its button can be used, and the wait after the tap
        // lets it close.
        wait(1);
        ASSERT_TRUE(giftDialog());
        stage.tap(giftDialog()->getWorldPosition("btnOk"));
        wait(0.5f);
    }
};

// ---- Every booster

struct Use {
    const char* name;
    Booster booster;
    // The name of the scene for the booster's effect, without its ending. WorksWithoutItsScenes
    // damages that file.
    const char* scene;
    /// What fire() leaves of the board below, or null if that is random.
    const char* result;
};

constexpr char smallBoard[] = "y r b _ o o / b g r _ p p";
// All start from r at (1, 0). The straw takes that r and the one at (2, 1), so the b above the
// second falls into its place. The bomb reaches three columns to the right, to column 4 across the
// gap, and leaves column 5. The glove exchanges r with the b at (0, 1), and the cross clears row 0
// and column 1.
const Use uses[] = {
    {"Fork", forkBooster, "efxBoostFork", "y . b _ o o / b g r _ p p"},
    {"Row", rowBee, "efxBoostBeeHor", ". . . _ . . / b g r _ p p"},
    {"Column", columnBee, "efxBoostBeeVer", "y . b _ o o / b . r _ p p"},
    {"Glove", glove, "efxBoostGlove", "y b b _ o o / r g r _ p p"},
    {"Straw", straw, "efxBoostStraw", "y . . _ o o / b g b _ p p"},
    {"Bomb", bomb, "efxBoostPower", ". . . _ . o / . . . _ . p"},
    {"Cross", cross, "efxBoostCrossX", ". . . _ . . / b . r _ p p"},
    {"Reshuffle", reshuffle, "efxChange", nullptr},
};

class EveryBoosterTest : public BoostersTest, public testing::WithParamInterface<Use> {
protected:
    void expectOneUse() {
        // The pair in the last row keeps the board from being reshuffled.
        const std::string spare = " / _ _ _ _ _ _ _ y y";
        // Of two uses one must be left, which shows that the booster is charged once and not
        // twice.
        startWith(GetParam().booster, smallBoard + spare, 2);
        const std::string before = pieces();
        fire();
        EXPECT_FALSE(canInput());
        finish();
        // The expected text goes through the parser and the formatter as well, so that rows of
        // different length are written as in pieces().
        if (GetParam().result)
            EXPECT_EQ(pieces(), content::formatPieces(content::parseLevel(GetParam().result + spare)));
        else
            EXPECT_NE(pieces(), before);
        EXPECT_EQ(usesLeft(), 1);
        EXPECT_EQ(moves(), 20);
        EXPECT_EQ(game::_IG_TileMap->getState(), IG_TileMap::State::Playing);
        wait(1);
        EXPECT_EQ(marks(), 0u);
    }
};

TEST_P(EveryBoosterTest, ActsOnItsCellsForOneUseAndNoMove) {
    expectOneUse();
}

TEST_P(EveryBoosterTest, WorksWithoutItsScenes) {
    // The last two scenes are damaged for every booster, in addition to its own.
    for (const std::string scene : {GetParam().scene, "IG_BoostOutShow", "Boost_Single"})
        assets.write(scene + ".lumora", "damaged");
    expectOneUse();
}

TEST_P(EveryBoosterTest, LeavesNothingBehindWhenTheLevelIsLeft) {
    // The level is left at once, during the effect and late in it. The long wait afterwards gives
    // delayed actions time to run without their level; no piece may remain, the use stays spent
    // and input must be open again.
    for (const float seconds : {0.0f, 0.6f, 1.2f}) {
        startWith(GetParam().booster, smallBoard);
        fire();
        wait(seconds);
        stage.scene()->removeAllChildren();
        wait(3);
        EXPECT_EQ(GameCandy::_count, 0);
        EXPECT_EQ(tools().getUsingToolName(), -1);
        EXPECT_EQ(usesLeft(), 0);
        EXPECT_TRUE(canInput());
    }
}

// GoogleTest builds the test names from these, so each name in the table has to be unique and made
// of letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(, EveryBoosterTest, testing::ValuesIn(uses),
                         [](const auto& use) { return use.param.name; });

// ---- What is hit

TEST_F(BoostersTest, TheForkRefusesAnimalsAndCagesWhoseAnimalWaits) {
    startWith(forkBooster, "A CAGE / _ _ g g");
    // The hit brings the cage to the point where its animal waits, and from then on the fork must
    // refuse it like the animal itself.
    blast(1, 0);
    use(0, 0);
    tap(1, 0);
    finish();
    EXPECT_EQ(tools().getToolState(), ToolState::Selected);
    EXPECT_EQ(usesLeft(), 1);
}

TEST_F(BoostersTest, TheForkIsNotSpentOnWhatNoHitCanClear) {
    startWith(forkBooster,
              "goals: 99 red; HIVEr MAKER TREE WASHER SHELL2 B B K2 y / CHESTr + SHELL2 g g / + +;"
              "tiles:; . . . . . . . . z / . . l");
    // This empties one of the two boxes, and lets the knight rest.
    blast(5, 0);
    for (int hit = 0; hit < 4; hit++)
        blast(7, 0);
    press();
    // With only one use, each refusal must also keep the booster selected for the next tap. The
    // SHELL2 at (4, 0) has no lock and is refused, while the one at (2, 1) lies under a lock and
    // takes the use.
    for (const Cell& cell : {Cell{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {7, 0}, {8, 0}, {0, 1}}) {
        stage.tap(level.getWorldPoint(cell));
        EXPECT_EQ(usesLeft(), 1) << cell.x << ", " << cell.y;
    }
    // A lock can be opened, whatever it holds.
    tap(2, 1);
    finish();
    EXPECT_EQ(usesLeft(), 0);
}

TEST_F(BoostersTest, TheBeeRefusesALineWithoutAnythingToHit) {
    startWith(rowBee, "A . SHELL2 / r b g g");
    press();
    // The touched row holds an animal, an empty cell and a shell. The row below could be hit but
    // does not belong to the line.
    tap(0, 0);
    EXPECT_EQ(tools().getToolState(), ToolState::Selected);
    EXPECT_EQ(usesLeft(), 1);
}

TEST_F(BoostersTest, TheForkHitsPaperInAnEmptyCell) {
    startWith(forkBooster, "goals: 9 paper; . . g g; tiles:; p .");
    // An empty cell without paper is refused, and its neighbour with paper is accepted although it
    // has no piece either.
    use(1, 0);
    EXPECT_EQ(usesLeft(), 1);
    tap(0, 0);
    finish();
    EXPECT_EQ(tiles(), ". . . .");
    press();
    EXPECT_EQ(tools().getToolState(), ToolState::Idle) << "that was the last one";
}

TEST_F(BoostersTest, TheStrawRefusesALockedCandyButOpensItsLock) {
    startWith(straw, "r b r @r g g; tiles:; l");
    // The locked red piece and the @r are both refused as the starting point. Starting from the
    // free red piece removes that one and opens the lock, but the piece under the lock and the @r
    // stay.
    use(0, 0);
    tap(3, 0);
    EXPECT_EQ(usesLeft(), 1);
    tap(2, 0);
    finish();
    EXPECT_EQ(pieces(), "r b . @r g g");
    EXPECT_EQ(tiles(), ". . . . . .");
}

// ---- Aiming

TEST_F(BoostersTest, TheMarksFollowTheFingerAndATouchThatEndsElsewhereCostsNothing) {
    startWith(rowBee, "r b y / g g _");
    press();
    touch(Phase::Began, 0, 0, 1);
    // The marks cover the touched row: three in row 0 and two in row 1, where the last cell is a
    // gap.
    EXPECT_EQ(marks(), 3u);
    touch(Phase::Moved, 0, 1, 1);
    EXPECT_EQ(marks(), 2u);
    // While a finger aims, a press on the button does not unselect the booster, as the state after
    // the touch shows.
    press();
    touch(Phase::Ended, 2, 1, 1);
    EXPECT_EQ(marks(), 0u);
    EXPECT_EQ(tools().getToolState(), ToolState::Selected);

    touch(Phase::Began, 0, 0);
    touch(Phase::Cancelled, 0, 0);
    // This press finds the booster still selected and so puts it away. A cancelled touch has
    // neither fired nor unselected it.
    press();
    EXPECT_EQ(tools().getToolState(), ToolState::Idle);
    EXPECT_EQ(usesLeft(), 1);
}

TEST_F(BoostersTest, ATouchThatEndsWhileInputIsBlockedIsCancelled) {
    startWith(forkBooster, "r b y g g");
    press();
    touch(Phase::Began, 0, 0);
    CtlGameInput::getInstance()->enableInput(false, INPUT_CONTROL_MONSTER_BIG2);
    // Input closed while the finger was down, so its end removes the marks but does not fire,
    // although it is on a valid cell.
    touch(Phase::Ended, 0, 0);
    EXPECT_EQ(marks(), 0u);
    CtlGameInput::getInstance()->enableInput(true, INPUT_CONTROL_MONSTER_BIG2);
    press();
    EXPECT_EQ(tools().getToolState(), ToolState::Idle);
    EXPECT_EQ(usesLeft(), 1);
}

TEST_F(BoostersTest, AFingerThatWasDownBeforeTheSelectionDoesNotFireTheLastTool) {
    startWith(forkBooster, "r b y g g", 2);
    use(0, 0);
    touch(Phase::Began, 1, 0, 1);
    press();
    // This finger went down while nothing was selected. Its end must fire neither the new
    // selection nor the tool that was used just before.
    touch(Phase::Ended, 1, 0, 1);
    EXPECT_EQ(tools().getToolState(), ToolState::Selected);
    EXPECT_EQ(usesLeft(), 1);
}

// ---- The glove

TEST_F(BoostersTest, TheGloveKeepsItsPieceThroughRefusedTouchesAndPutsItBackWhenUnselected) {
    startWith(glove, "r C b g g");
    press();
    tap(0, 0);
    // The held piece cannot be its own partner, and the crate in the next cell is refused for both
    // fingers.
    tap(0, 0);
    touch(Phase::Began, 1, 0, 0);
    touch(Phase::Began, 1, 0, 1);
    touch(Phase::Ended, 1, 0, 0);
    touch(Phase::Ended, 1, 0, 1);
    EXPECT_EQ(tools().getToolState(), ToolState::Holding);
    EXPECT_FALSE(at(0, 0)->isVisible());

    press();
    settle();
    // Putting the piece back is not a clear, so no score may appear.
    EXPECT_TRUE(game::_lyGame->getLyScore()->getChildren().empty());
    EXPECT_EQ(usesLeft(), 1);
}

TEST_F(BoostersTest, TheGloveDoesNotSwapAlikePieces) {
    startWith(glove, "r r b g g");
    press();
    tap(0, 0);
    // Two red pieces would look the same after a swap, so the touch is refused and the glove keeps
    // holding. The next touch, on b, still swaps with the first piece.
    tap(1, 0);
    EXPECT_EQ(tools().getToolState(), ToolState::Holding);
    EXPECT_EQ(usesLeft(), 1);
    tap(2, 0);
    finish();
    EXPECT_EQ(pieces(), "b r r g g");
}

TEST_F(BoostersTest, TheGloveShowsThePieceThatIsLeftWhenTheOtherHasGone) {
    startWith(glove, "r b g g");
    press();
    tap(0, 0);
    tap(1, 0);
    // The hit takes r away while the swap is being shown. The b must appear again in its own cell
    // and not vanish with its partner.
    map().beat({0, 0}, false, true);
    finish();
    EXPECT_EQ(pieces(), ". b g g");
}

TEST_F(BoostersTest, TheGloveStartsAnewIfItsPieceHasGoneBeforeTheSecondTouch) {
    startWith(glove, "r b y g g");
    press();
    tap(0, 0);
    map().beat({0, 0}, false, true);
    wait(0.5f);
    // The first piece is gone, so this touch counts as a first one: b is held now and the next
    // touch swaps it with y.
    tap(1, 0);
    EXPECT_EQ(tools().getToolState(), ToolState::Holding);
    tap(2, 0);
    finish();
    EXPECT_EQ(pieces(), ". y b g g");
}

TEST_F(BoostersTest, TheGloveTakesThePieceThatHasFallenIntoThePlaceOfTheFirst) {
    startWith(glove, "y / r b p g g");
    press();
    tap(0, 1);
    map().beat({0, 1}, false, true);
    wait(1);
    // Once r is cleared, y has fallen into the cell that was picked. Touching it takes y as a new
    // first piece, and the last touch swaps it with b.
    tap(0, 1);
    tap(1, 1);
    finish();
    EXPECT_EQ(pieces(), ". / b y p g g");
}

TEST_F(BoostersTest, TheBoardIsNotReshuffledWhileTheGloveHoldsAPiece) {
    startWith(glove, "r r b y b");
    press();
    tap(2, 0);
    // Without the two r the board has no move, which would normally bring a reshuffle. It has to
    // wait, as it could move the held piece away, and the swap then makes a pair of b.
    for (const Cell& cell : {board::cellAt(0, 0), board::cellAt(1, 0)})
        map().beat(cell, false, true);
    wait(3);
    EXPECT_EQ(pieces(), ". . b y b");
    tap(3, 0);
    finish();
    EXPECT_EQ(pieces(), ". . y b b");
}

TEST_F(BoostersTest, AReshuffleThatFindsNoMoveLeavesTheOneThatThereWas) {
    constexpr int uses = 5;
    // The first two cells of row 0 are the only neighbours on this board and r is the only colour
    // that occurs twice. A shuffle offers a move only with both r in those cells, so they must be
    // there after each use, whether one was found or not.
    startWith(reshuffle, "goals: 9 red; r r _ b _ y _ g / _ / o _ p", uses);
    for (int i = 0; i < uses; i++) {
        use(0, 0);
        EXPECT_EQ(pieces().substr(0, 4), "r r ");
    }
    EXPECT_EQ(usesLeft(), 0);
}

TEST_F(BoostersTest, AReshuffleDoesNotLoseALevelWhosePiecesAreFalling) {
    // The refill given here replaces the "none" that startWith() puts in front.
    startWith(reshuffle, "goals: 99 red; refill: ?; rule: r; r r / b g");
    press();
    tap(0, 0);
    // This is in the middle of the reshuffle. With the upper row hit, b and g alone offer no move
    // until the new r have fallen, and the level must not be judged lost in that time.
    wait(0.95f);
    for (const Cell& cell : {board::cellAt(0, 0), board::cellAt(1, 0)})
        map().beat(cell, false, true);
    finish();
    EXPECT_EQ(pieces(), "r r / b g");
}

TEST_F(BoostersTest, ASwapThatBreaksUpTheLastGroupLeadsToAReshuffle) {
    startWith(glove, "r r b");
    press();
    tap(1, 0);
    tap(2, 0);
    // The swap leaves "r b r", which has no move. The board first rests in that state, and the
    // reshuffle follows within the next two seconds.
    wait(1.5f);
    EXPECT_EQ(pieces(), "r b r");
    wait(2);
    EXPECT_NE(pieces(), "r b r");
}

// ---- The bar

TEST_F(BoostersTest, TheGiftIsOpenedOnceAndThenSelected) {
    start("level: 14; refill: none; goals: 99 red; r b g g");
    press("inToolBtn");
    // The second press must not open another dialog or take the gift twice.
    press("inToolBtn");
    confirmGift();
    EXPECT_FALSE(giftDialog());
    // Taking the gift only fills the slot; selecting it needs another press.
    EXPECT_EQ(tools().getToolState(), ToolState::Idle);
    const int count = usesLeft(SelectToolType::InLevel);
    EXPECT_EQ(bar().getLabel("lbInToolNum")->getString(), std::to_string(count));

    // The gift may be of any kind, so it is replaced with a single fork whose effect and count are
    // known.
    tools().setGameInToolData({forkBooster, 1, 1, 1});
    press("inToolBtn");
    EXPECT_TRUE(isLifted("inToolNode"));
    tap(0, 0);
    finish();
    EXPECT_FALSE(isLifted("inToolNode"));
    EXPECT_EQ(bar().getLabel("lbInToolNum")->getString(), "0");
    // The level's gift has been taken, so an empty slot does not offer another one.
    press("inToolBtn");
    EXPECT_FALSE(giftDialog());
    EXPECT_EQ(usesLeft(SelectToolType::InLevel), 0);
}

TEST_F(BoostersTest, TheGiftOpensWithASoundUnlessSoundsAreOff) {
    for (const bool enabled : {true, false}) {
        start("level: 14; r b g g");
        CtlAudioMgr::getInstance()->setSoundEnabled(enabled);
        // The sound file does not exist here, so an attempt to play it shows up in the log under
        // its name. With sounds off there must be no attempt.
        const LogCapture missingSounds;
        press("inToolBtn");
        wait(1);
        EXPECT_EQ(missingSounds.text().find("sound_candy_giftbox_open") != std::string::npos, enabled);
    }
}

TEST_F(BoostersTest, TheEndOfTheLevelClosesTheGift) {
    start("level: 14; refill: none; goals: 1 red; r b g g");
    press("inToolBtn");
    ASSERT_TRUE(giftDialog());
    // Clearing the one red piece wins the level behind the open dialog. The second half runs out
    // of moves in place of that, and there the gift must still be credited.
    map().beat({0, 0}, false, true);
    wait(1);
    EXPECT_TRUE(isWon());
    EXPECT_FALSE(giftDialog());

    start("level: 14; refill: none; moves: 1; goals: 9 red; r b g g");
    press("inToolBtn");
    ASSERT_TRUE(giftDialog());
    CtlMoveLimit::getInstance()->reduceMoveNum();
    wait(0.2f);
    EXPECT_FALSE(giftDialog());
    EXPECT_EQ(bar().getLabel("lbInToolNum")->getString(), std::to_string(usesLeft(SelectToolType::InLevel)))
        << "It can be used after a revive.";
}

TEST_F(BoostersTest, TheGiftAndTheSettingsDoNotOpenTogether) {
    // One finger is held on the gift while another opens the settings. It is released at once or
    // after 30 frames, when the settings have had time to appear, and just one dialog may be open
    // in both cases.
    for (const int framesHeld : {0, 30}) {
        start("level: 14; r b g g");
        const engine::Vec2 gift = bar().getWorldPosition("inToolBtn");
        stage.touch(Phase::Began, gift, 1);
        stage.tap(game::_lyGame->getWorldPosition("btnSetting"));
        stage.step(framesHeld);
        stage.touch(Phase::Ended, gift, 1);
        wait(0.5f);
        EXPECT_EQ(findNodes<Dialog>(stage.scene().get()).size(), 1u) << framesHeld;
    }
}

TEST_F(BoostersTest, ThereIsNoGiftBeforeLevel14) {
    startWith(forkBooster, "level: 13; r b g g");
    press("inToolBtn");
    EXPECT_EQ(usesLeft(SelectToolType::InLevel), 0);
    EXPECT_FALSE(bar().getByName("inToolAnimNode")->isVisible());
}

TEST_F(BoostersTest, TheOtherButtonDoesNothingWhileABoosterIsSelected) {
    startWith(forkBooster, "r b g g");
    const engine::Vec2 gift = bar().getWorldPosition("inToolBtn");
    // The touch begins before the booster is selected and ends after it, so the button has to
    // check the selection at the end of the touch too.
    stage.touch(Phase::Began, gift, 1);
    press();
    stage.touch(Phase::Ended, gift, 1);
    // The pending end of the shade must not enable it either.
    press();
    press();
    // The press before the last put the booster away and started the shade's fading, and the last
    // one selected it again. This wait lets the end of that fading pass.
    wait(0.5f);
    press("inToolBtn");
    EXPECT_FALSE(giftDialog());
    EXPECT_EQ(tools().getUsingToolName(), forkBooster);

    // Putting the booster away makes the gift available again, which shows that it was the
    // selection that blocked it.
    press();
    wait(0.5f);
    press("inToolBtn");
    EXPECT_TRUE(giftDialog());
}

TEST_F(BoostersTest, NothingIsSelectedFromATapUntilTheBoardRests) {
    startWith(forkBooster, "b y / r r / g g");
    stage.tap(level.getWorldPoint({0, 1}));
    // The press comes right after the tap, before the pair is gone, and the next one two frames
    // later while pieces are still moving. Both are ignored and not kept for later.
    press();
    stage.step(2);
    EXPECT_EQ(tools().getToolState(), ToolState::Idle);
    press();
    EXPECT_EQ(tools().getToolState(), ToolState::Idle);
}

TEST_F(BoostersTest, ABoosterCanWinTheLevel) {
    // With two uses one is left after the win, so the last press fails because the level is over
    // and not because the booster is used up.
    startWith(forkBooster, "goals: 1 red; r b g g", 2);
    press();
    tap(0, 0);
    wait(3);
    EXPECT_TRUE(isWon());
    press();
    EXPECT_EQ(tools().getToolState(), ToolState::Idle);
    EXPECT_EQ(bar().getOpacity(), 0);
}

}  // namespace
