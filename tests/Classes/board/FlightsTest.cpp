/*
 * Tests the pictures that fly from the board to a goal's cell when a piece is counted. The goal
 * itself drops at once, while the number in its cell follows when the picture lands, so the tests
 * compare remaining() with shown() and step the engine in between. ColEfx counts the flights under
 * way, and the helpers use that count to find a flight's start and end. A table of flights then
 * runs the same checks for many kinds of piece: arrival, missing files, leaving the level midway,
 * and items that no goal asks for.
 */
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CellGoal.h"
#include "Classes/effects/collect/ColEfxDoughnut.h"
#include "Classes/effects/collect/ColEfxPiggy.h"
#include "Classes/effects/collect/TurningPath.h"
#include "Classes/pieces/Figure.h"
#include "engine/files/FileUtils.h"
#include "engine/label/Label.h"
#include "tests/Classes/board/BoardTest.h"

using engine::Node;
using engine::Vec2;

namespace {

class FlightsTest : public BoardTest {
protected:
    // The helpers look at the first goal only, so a level has to list the goal under test first.
    static CellGoal& goalCell() { return *game::_lyGame->getCellGoal(0); }
    static int shown() { return goalCell().getShownCount(); }
    /// Counts a piece for its goal and leaves it on the board, so that nothing but its flight happens.
    static void send(int column, int row, bool fly = true) {
        CtlWinCondition::getInstance()->checkCandyCondition(at(column, row), fly);
    }

    /// Returns what is on the layers that flights use.
    static std::vector<Node*> inAir() {
        // The pointers do not keep their nodes alive. A caller that uses them after another step
        // has to wrap them in RefPtr or WeakPtr first.
        std::vector<Node*> nodes;
        for (const Node* layer : {game::_lyGame->getLyEfx(), game::_lyGame->getLyEfxCollectBehind()})
            nodes.insert(nodes.end(), layer->getChildren().begin(), layer->getChildren().end());
        return nodes;
    }

    /// Steps until the goal's cell changes, and returns the seconds that have passed.
    float waitForLanding() {
        // Gives up after 600 frames, so a landing that never comes shows as a long time instead of
        // a hang.
        int frames = 0;
        for (const int before = shown(); shown() == before && frames < 600; frames++)
            stage.step();
        return static_cast<float>(frames) * SteppedEngine::frameSeconds;
    }
};

TEST_F(FlightsTest, PicturesThatLeaveTogetherLandOneAfterAnother) {
    start("refill: none; goals: 3 red, 9 blue; g g b / r r r");
    for (const int column : {0, 1, 2})
        send(column, 1);
    // The goal is already met here, though the cell still shows 3 because no picture has landed.
    EXPECT_EQ(remaining(WIN_CANDY_RED), 0);
    EXPECT_EQ(shown(), 3);

    // The first picture takes 0.95 seconds and the others follow 0.1 seconds apart, although all
    // three were sent in the same frame.
    EXPECT_NEAR(waitForLanding(), 0.95f, 0.04f);
    EXPECT_EQ(shown(), 2);
    EXPECT_NEAR(waitForLanding(), 0.1f, 0.02f);
    EXPECT_TRUE(goalCell().getLbGoal()->isVisible());
    EXPECT_NEAR(waitForLanding(), 0.1f, 0.02f);
    // The number disappears only with the last landing, when the cell goes from 1 to 0.
    EXPECT_FALSE(goalCell().getLbGoal()->isVisible());
    EXPECT_EQ(CtlWinCondition::getInstance()->getAnimTimeArray()[0], 0);
}

TEST_F(FlightsTest, ALandingNeverTakesTheCellBelowItsGoal) {
    // Two reds count, so the goal is 5 - 2 = 3. Only the first one flies, and its landing must not
    // take off another and show 2.
    start("refill: none; goals: 5 red; g g / r r");
    send(0, 1);
    send(1, 1, false);
    settle();
    EXPECT_EQ(shown(), 3);
}

TEST_F(FlightsTest, AGoalThatGrowsDuringItsLastFlightStaysOpen) {
    start("refill: none; goals: 1 doughnut, 9 blue; g g D");
    send(2, 0);
    // The flight has already used up the goal of 1. Raising it by one in mid-air means that the
    // landing must leave 1 in the cell and keep the number visible.
    CtlWinCondition::getInstance()->updateGoalNum(WIN_CANDY_DOUGHNUT, 1);
    settle();
    EXPECT_EQ(shown(), 1);
    EXPECT_TRUE(goalCell().getLbGoal()->isVisible());
}

TEST_F(FlightsTest, AForcedFlightLeavesTheCellAlone) {
    start("refill: none; goals: 1 doughnut, 9 blue; g g D / b y r / y r b / b y D");
    // This doughnut meets the goal of one. The next is surplus and flies only because doughnuts
    // fly whether they are needed or not.
    send(2, 3);
    send(2, 0);
    // The doughnut from the top row is not needed, and arrives first.
    wait(1);
    EXPECT_EQ(ColEfx::getEfxCount(), 1);
    EXPECT_EQ(shown(), 1);
    settle();
}

TEST_F(FlightsTest, TheCountOfFlightsDoesNotFallBelowZeroAfterAReset) {
    start("refill: none; goals: 5 red; g g / r r");
    send(0, 1);
    // The first picture is still in the air when the count is reset. If its landing took the count
    // to -1, the next send would bring it to 0 instead of 1.
    ColEfx::resetEfxCount();
    wait(1.5f);
    send(1, 1);
    EXPECT_EQ(ColEfx::getEfxCount(), 1);
}

TEST_F(FlightsTest, PaperCountsAtOnceButIsNotTickedWhileSoapMayLayMore) {
    // Both runs end with 0 in the cell. With SOAP on the board the number stays visible, because
    // more paper may still come.
    for (const bool soap : {false, true}) {
        start(std::string("refill: none; goals: 1 paper, 9 blue; r g g ") + (soap ? "SOAP" : "b") +
              "; tiles: p");
        map().beat({0, 0}, false, false);
        EXPECT_LT(waitForLanding(), 0.2f);
        EXPECT_EQ(shown(), 0);
        EXPECT_EQ(goalCell().getLbGoal()->isVisible(), soap);
    }
}

TEST_F(FlightsTest, CoinsCountOneByOne) {
    start("refill: none; goals: 6 coin; CHEST + g / + + g");
    blast(0, 1);
    blast(0, 1);
    // The third hit opens the chest and is not waited for, unlike the two blasts before it, so
    // that the landings can be timed.
    map().beat({0, 1}, false, true);
    waitForLanding();
    EXPECT_EQ(shown(), 5);
    EXPECT_NEAR(waitForLanding(), 0.6f, 0.02f);
    // Two of the three coins have landed, and the flight still counts as under way until the last
    // one is in.
    EXPECT_EQ(ColEfx::getEfxCount(), 1);
    EXPECT_NEAR(waitForLanding(), 0.6f, 0.02f);
    EXPECT_EQ(shown(), 3);
}

TEST_F(FlightsTest, CoinsThatTheLevelHasNoGoalForCountNothing) {
    // The only goal is red, so the coins set off but the cell has to stay at 6 and the layers must
    // end up empty.
    start("refill: none; goals: 6 red; CHEST + g / + + g");
    send(0, 1);
    EXPECT_EQ(ColEfx::getEfxCount(), 1);
    settle();
    EXPECT_EQ(shown(), 6);
    EXPECT_EQ(inAir().size(), 0u);
}

TEST_F(FlightsTest, AnAnimalSlidesDownToTheSpringsWhichThrowItAcrossTheBoard) {
    start("refill: none; goals: 9 big-animal; exits: 0..2,2; g g AA + / b y + + / y r b r / r");
    send(2, 1);
    // Holding a reference allows the position to be read at the end, even if the layer has let go
    // of the animal by then.
    const engine::RefPtr animal(inAir().at(0));
    EXPECT_EQ(animal->getPosition(), at(2, 1)->getBlockPosition());
    wait(0.25f);
    // Row 3 is just below the exits in row 2, which is where the springs are.
    EXPECT_EQ(animal->getPositionY(), map().getGridPosition({0, 3}).y);
    // The animal's other column has no spring.
    EXPECT_EQ(game::_IG_TileMap->getDropRoadArray()[2]->getState().getCurrent(0)->name, "goal_left");
    // Column 1 has a spring as well, but the animal covers columns 2 and 3, so this one must not
    // go off.
    EXPECT_NE(game::_IG_TileMap->getDropRoadArray()[1]->getState().getCurrent(0)->name, "goal_left");
    waitForLanding();
    // Positions are relative to the layer. Only in world space does a negative x mean beyond the
    // left edge of the screen.
    EXPECT_LT(game::_lyGame->getLyEfx()->convertToWorldSpace(animal->getPosition()).x, 0);
}

TEST_F(FlightsTest, TheOtherWaysOfADoughnutAndAGhostLeadToTheirGoalsToo) {
    start("refill: none; goals: 1 doughnut, 1 ghost; g g b / D b GHOST");
    // Runs a flight's action on an empty node that starts at the given cell of row 1, without the
    // effect around it, and returns the end in world space. The extra 0.1 seconds make sure that
    // the action has finished.
    const auto endOf = [this](engine::FiniteTimeAction* way, int column) {
        Node* const picture = Node::create();
        picture->setPosition(map().getGridPosition(board::cellAt(column, 1)));
        game::_lyGame->getLyEfx()->addChild(picture);
        picture->runAction(way);
        wait(way->getDuration() + 0.1f);
        return game::_lyGame->getLyEfx()->convertToWorldSpace(picture->getPosition());
    };
    const auto goal = [](int index) { return CtlWinCondition::getInstance()->getGoalPosition(index); };
    const Vec2 doughnut = endOf(engine::create<ColEfxDoughnut>()->createFlyAnim(at(0, 1)), 0);
    EXPECT_LT(doughnut.distance(goal(0)), 1);
    const Vec2 ghost = endOf(engine::create<ColEfxPiggy>()->createFlyAnim(at(2, 1)), 2);
    EXPECT_LT(ghost.distance(goal(1)), 1);
}

TEST(TurningPathTest, FacesTheWayThatItGoesAndKeepsItsAngleAtRest) {
    SteppedEngine stage;
    Node* const node = Node::create();
    // The clone is used on purpose in place of the original, so the test also covers that a copy
    // still turns.
    ColJumpTo* const jump = ColJumpTo::create(1, {100, 0}, 50, 1)->clone();
    jump->startWithTarget(node);
    // Nothing has moved yet, so there is no direction to face and the angle stays at 0.
    jump->update(0);
    EXPECT_EQ(node->getRotation(), 0);
    // The node goes from (0, 0) to the top of the jump at (50, 50). Rotation runs clockwise from
    // straight up, so up and to the right is 45 degrees.
    jump->update(0.5f);
    EXPECT_NEAR(node->getRotation(), 45, 0.01f);
    // From (50, 50) down to (100, 0) the way leads down and to the right, which is 135 degrees.
    jump->update(1);
    EXPECT_NEAR(node->getRotation(), 135, 0.01f);
}

// ---- Every kind of flight

struct Flight {
    const char* name;
    // The word for the piece's goal in a level's text.
    const char* goal;
    /// The left columns of a board of three rows. The piece covers the bottom left cell.
    const char* rows;
    /// Whether the item flies even in a level that does not ask for it.
    bool alwaysFlies = false;
    /// Whether it leaves at the right of the screen, instead of flying to the goal's cell.
    bool runsOff = false;
    // Hits on the bottom left cell until the item sets off. Zero means that the piece leaves by
    // itself, and launch() then does not skip the intro.
    int hits = 1;
};

// The rows are appended to the goals unchanged, so an entry can add further level settings after a
// semicolon, as the animals do with their exits.
const Flight flights[] = {
    {"Candy", "red", "g g b / b y g / r b y"},
    {"Doughnut", "doughnut", "g g b / b y g / D b y", true},
    {"PearlBox", "shell", "g g b / b y g / SHELL1 b y", true},
    {"Ghost", "ghost", "g g b / b y g / GHOST b y", true},
    {"StageGhost", "ghost", "g g b / STAGE + g / + + y", true},
    {"Bee", "bee", "g g b / b y g / HIVEr b y"},
    {"Candle", "candle", "g g b / b y g / CANDLE1 b y"},
    {"Windmill", "windmill", "g g b / b y g / Wr b y"},
    {"Coins", "coin", "g g b / CHEST + g / + + y", false, false, 3},
    {"Bell", "bell", "g g b / b y g / BELL b y", false, false, 2},
    {"Mushroom", "mushroom", "g g b / b y g / SHROOM b y", true},
    {"Bag", "bag", "g g b / b y g / BAG1 b y", true},
    {"NestBird", "nest-bird", "g g b / NEST + g / + + y", true},
    {"Pearl", "pearl", "g g b / b y g / B b y", true},
    {"Rabbit", "rabbit", "g g b y / b y g b / RABBIT G y g", false, true, 2},
    // An animal leaves by itself, once it is out of its shells. Only the first column has a spring.
    {"Animal", "animal", "g g b / b y g / A b y; exits: 0,2", true, true, 0},
    {"LargeAnimal", "big-animal", "g g b / AA + g / + + y; exits: 0,2", true, true, 0},
    {"Giant", "giant", "AAA + + g / + + + g / + + + y; exits: 0,2", true, true, 5},
};

class EachFlightTest : public FlightsTest, public testing::WithParamInterface<Flight> {
protected:
    /// Opens the flight's level, and steps until its item has set off.
    void launch(const std::string& goal, bool withFiles = true) {
        level.open(content::parseLevel("refill: none; goals: 9 " + goal + "; " + GetParam().rows));
        // A piece that needs no hit may leave as soon as it can. The intro is then stepped through
        // by the loop below, which catches the moment when the flight starts.
        if (GetParam().hits > 0)
            level.skipIntro();
        // The paths change only after the level has opened, so the board loads as usual and only
        // what is requested from here on is missing.
        if (!withFiles)
            engine::FileUtils::getInstance()->setSearchPaths({assets.path()});
        for (int hit = 0; hit < GetParam().hits; hit++) {
            // Earlier hits are waited out, but not the last, because settling after it would let
            // the flight end before the test sees it.
            if (hit > 0)
                settle();
            map().beat({0, 2}, false, true);
        }
        for (int frame = 0; frame < 300 && ColEfx::getEfxCount() == 0; frame++)
            stage.step();
        // A failed ASSERT only returns from this function. Callers therefore wrap the call in
        // ASSERT_NO_FATAL_FAILURE to stop as well.
        ASSERT_EQ(ColEfx::getEfxCount(), 1);
    }

    /// Steps until the flight has ended, and returns where on the screen the last thing that went with it
    /// was.
    Vec2 follow() {
        // Each round notes the nodes in the air and steps once. A node that has no parent
        // afterwards was removed in that step, so its position is where it ended. Later removals
        // overwrite earlier ones.
        Vec2 end;
        for (int frame = 0; frame < 600 && ColEfx::getEfxCount() > 0; frame++) {
            const std::vector<Node*> nodes = inAir();
            // The references keep removed nodes alive long enough to read their positions.
            const std::vector<engine::RefPtr<Node>> before(nodes.begin(), nodes.end());
            stage.step();
            for (const auto& node : before) {
                // QCoreLayer scenes are pooled and do not mark the end of the picture's way, so
                // they are skipped.
                if (!node->getParent() && !dynamic_cast<QCoreLayer*>(node.get()))
                    end = game::_lyGame->getLyEfx()->convertToWorldSpace(node->getPosition());
            }
        }
        return end;
    }
};

TEST_P(EachFlightTest, ReachesItsEndAndCountsThere) {
    ASSERT_NO_FATAL_FAILURE(launch(GetParam().goal));
    // The item is in the air, but the cell must not change before it arrives.
    EXPECT_EQ(shown(), 9);
    const Vec2 end = follow();
    if (GetParam().runsOff)
        EXPECT_NEAR(end.x, game::_lyGame->getRightRemovePos().x, 1);
    else
        EXPECT_LT(end.distance(CtlWinCondition::getInstance()->getGoalPosition(0)), 1);
    // The cell has to be below 9 by the end of the flight, but not exactly 8, since the coins
    // count more than once.
    EXPECT_LT(shown(), 9);
    settle();
    wait(2);
    EXPECT_EQ(inAir().size(), 0u);
}

TEST_P(EachFlightTest, CountsWithoutItsFiles) {
    ASSERT_NO_FATAL_FAILURE(launch(GetParam().goal, false));
    settle();
    EXPECT_LT(shown(), 9);
}

TEST_P(EachFlightTest, LeavesNothingBehindWhenTheLevelIsLeftMeanwhile) {
    // Leaves the level once right at the start of the flight and once while it is under way.
    for (const float seconds : {0.0f, 0.6f}) {
        ASSERT_NO_FATAL_FAILURE(launch(GetParam().goal));
        wait(seconds);
        const std::vector<Node*> nodes = inAir();
        // Weak pointers do not prolong a node's life, so they turn null if clearing the stage
        // really frees it.
        const std::vector<engine::WeakPtr<Node>> watched(nodes.begin(), nodes.end());
        stage.clear();
        EXPECT_EQ(ColEfx::getEfxCount(), 0);
        for (const auto& node : watched)
            EXPECT_TRUE(!node || dynamic_cast<QCoreLayer*>(node.get())) << "Only pooled scenes may live on.";
    }
}

// A type of its own lets these tests be instantiated with fewer flights than EachFlightTest.
class UnneededFlightTest : public EachFlightTest {};

TEST_P(UnneededFlightTest, LeavesTheScreenAndCountsNothing) {
    // No flight in the table belongs to a purple goal, so the item is surplus whichever entry
    // runs.
    ASSERT_NO_FATAL_FAILURE(launch("purple"));
    const Vec2 end = follow();
    // Either side will do: items with no cell to go to may leave at the left or at the right.
    EXPECT_TRUE(end.x < 0 || end.x > SteppedEngine::viewSize.width) << end.x;
    settle();
    EXPECT_EQ(shown(), 9);
}

// Keeps the entries that fly without a goal. For the others launch() would wait in vain for a
// flight and fail.
std::vector<Flight> alwaysFlying() {
    std::vector<Flight> chosen;
    std::copy_if(std::begin(flights), std::end(flights), std::back_inserter(chosen),
                 [](const Flight& flight) { return flight.alwaysFlies; });
    return chosen;
}

std::string nameOf(const testing::TestParamInfo<Flight>& info) {
    return info.param.name;
}

INSTANTIATE_TEST_SUITE_P(All, EachFlightTest, testing::ValuesIn(flights), nameOf);
INSTANTIATE_TEST_SUITE_P(All, UnneededFlightTest, testing::ValuesIn(alwaysFlying()), nameOf);

}  // namespace
