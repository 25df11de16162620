/*
 * The tests play the game's own tutorials on the real levels, tap by tap, show their texts in each
 * language, and try special cases with steps of their own on boards written as text. A tutorial
 * runs through static state: TutorialNode holds the steps, the current step and the lit cells, and
 * game::_tutorial is null once it has ended. The level set and the newest level must be right
 * before a level opens, since they decide whether it has a tutorial. Mask, hand and note are found
 * on the game layer by their z-order.
 */
#include <gmock/gmock.h>

#include "Classes/UI/level/LyGame.h"
#include "Classes/UI/tutorial/TutorialMask.h"
#include "Classes/UI/tutorial/TutorialNode.h"
#include "Classes/game/PlayerData.h"
#include "content/texts/Languages.h"
#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/label/Label.h"
#include "tests/Classes/BrokenWords.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/Picture.h"
#include "tests/tools/RecordingBridge.h"

namespace {

using board::cellAt;
using engine::Vec2;
using testing::ElementsAre;

class TutorialTest : public BoardTest {
protected:
    // Both values outlive a test, so they are put back for the next one.
    ~TutorialTest() override {
        game::_levelType = 1;
        engine::Platform::setSafeAreaInsets({});
    }

    // Raises the newest level one by one and can never lower it, so a test must ask for its levels
    // in rising order.
    static void reach(int number) {
        while (PlayerData::getInstance()->getMaxLevel() < number)
            PlayerData::getInstance()->updateMaxLevel();
    }

    /// Opens a sample level as the player's newest one.
    void open(int set, int number) {
        game::_levelType = set;
        reach(number);
        level.open(number);
    }
    void enter(int set, int number) {
        open(set, number);
        level.skipIntro();
    }

    /// Plays the steps on a board that is written as text.
    void teach(const std::string& text, const std::vector<s_tutorial_step>& steps) {
        start(text);
        // The node is put in by hand here. Its steps are stored before create(), and the second of
        // waiting covers the fade-in.
        TutorialNode::_info = {.steps = steps};
        game::_lyGame->addChild(TutorialNode::create(game::_lvId), 99999);
        game::_tutorial->fadeIn();
        wait(1);
    }
    static s_tutorial_step tapStep(const std::vector<Cell>& lit) {
        s_tutorial_step step;
        step.kind = 3;
        // The first two numbers are the cell to tap. The last two are the cell where a special
        // piece should appear, and a negative third number means that none is expected. The list
        // of lit cells must not be empty, since its first cell is the one to tap.
        step.targets = {{lit[0].x, lit[0].y, -1, 0}};
        step.cells = lit;
        return step;
    }

    // The parts are told apart only by the z-order that the game gives them, so the numbers in the
    // helpers below must change with it.
    static std::vector<engine::Node*> childrenAt(int zOrder) {
        std::vector<engine::Node*> found;
        for (const auto& child : game::_lyGame->getChildren()) {
            if (child->getLocalZOrder() == zOrder)
                found.push_back(&*child);
        }
        return found;
    }
    static std::vector<engine::Node*> masks() { return childrenAt(100); }
    static std::vector<engine::Node*> hands() { return childrenAt(200); }
    static std::vector<engine::Node*> notes() { return childrenAt(201); }
    static engine::Node* memberOfNote(const char* name) {
        return static_cast<QCoreLayer*>(notes().at(0))->getByName(name);
    }
    // Only the corner is converted to screen space; the size holds as long as the layers above are
    // drawn at scale 1.
    static engine::Rect boxOnScreen(const engine::Node& node) {
        engine::Rect box = node.getBoundingBox();
        box.origin = node.getParent()->convertToWorldSpace(box.origin);
        return box;
    }
    static size_t countShown() { return masks().size() + hands().size() + notes().size(); }

    /// Returns whether the mask leaves the picture's pixel at `point` as it is.
    bool isLit(Picture& picture, const Vec2& point) {
        // Takes the same pixel without and with the mask and adds up its red, green and blue. A
        // pixel with a sum of 600 counts as lit if the mask changes it by less than 60.
        const auto brightness = [&](bool masked) {
            masks().at(0)->setVisible(masked);
            picture.take();
            const engine::Color3B color = picture.color(static_cast<int>(point.x), static_cast<int>(point.y));
            return color.r + color.g + color.b;
        };
        const int bare = brightness(false);
        return std::abs(brightness(true) - bare) < bare / 10;
    }
};

struct Lesson {
    int set;
    const s_tutorial_info* tutorial;
};

std::vector<Lesson> listLessons() {
    std::vector<Lesson> lessons;
    for (const auto& [set, tutorials] :
         {std::pair(1, &GAME_TUTORIAL_INFO), {3, &GAME_TUTORIAL_INFO_C}, {5, &GAME_TUTORIAL_INFO_E}}) {
        for (const s_tutorial_info& tutorial : *tutorials)
            lessons.push_back({set, &tutorial});
    }
    return lessons;
}

class EveryTutorialTest : public TutorialTest, public testing::WithParamInterface<int> {
protected:
    /// Plays the tutorial, always with the allowed cell of this number, counting round.
    void playThrough(int set, const s_tutorial_info& tutorial, size_t choice) {
        enter(set, tutorial.level);
        std::vector<engine::Vec4> allowed;
        for (const s_tutorial_step& step : tutorial.steps) {
            SCOPED_TRACE(step.textKey + " on " + pieces());
            ASSERT_TRUE(game::_tutorial);
            ASSERT_EQ(&step - tutorial.steps.data(), TutorialNode::_curStep);
            ASSERT_EQ(notes().size(), 1u);
            if (step.kind == 0) {
                stage.tap({20, 20});
                continue;
            }
            // The list may already hold the special piece that an earlier step has made, since a
            // step without a move does not clear it. The choice wraps round: with three cells,
            // choice 4 takes index 1.
            allowed.insert(allowed.end(), step.targets.begin(), step.targets.end());
            const engine::Vec4 target = allowed[choice % allowed.size()];
            expectNoteClearOfLitCells();

            const int movesBefore = moves();
            level.tap({target.x, target.y});
            settle();
            ASSERT_EQ(moves(), movesBefore - 1);
            allowed.clear();
            if (target.z >= 0) {
                EXPECT_NE(map().getCandy({target.z, target.w})->getType(), CANDY_TYPE_NORMAL) << pieces();
                allowed.push_back({target.z, target.w, -1, 0});
            }
        }
        wait(0.4f);
        EXPECT_FALSE(game::_tutorial);
        EXPECT_EQ(countShown(), 0u);
    }

    void expectNoteClearOfLitCells() const {
        const engine::Rect box = boxOnScreen(*memberOfNote("scaleSprite"));
        for (const Cell& cell : TutorialNode::_posList) {
            // Heights grow upwards, so either the lower edge of a cell is over the note or its
            // upper edge is under it. A cell level with the note fails even if it lies beside it.
            const bool isAbove = TutorialMask::getScreenPoint(cell, {0, -board::halfCell}).y > box.maxY();
            const bool isBelow = TutorialMask::getScreenPoint(cell, {0, board::halfCell}).y < box.minY();
            EXPECT_TRUE(isAbove || isBelow) << cell.x << "," << cell.y;
        }
    }
};

TEST_P(EveryTutorialTest, CanBePlayedToItsEndWhicheverAllowedCellIsTapped) {
    const auto [set, tutorial] = listLessons().at(GetParam());
    // The step with the most targets sets the number of rounds; steps with fewer cells start again
    // from their first.
    size_t choices = 0;
    for (const s_tutorial_step& step : tutorial->steps)
        choices = std::max(choices, step.targets.size());
    for (size_t choice = 0; choice < choices; choice++) {
        SCOPED_TRACE(testing::Message()
                     << "set " << set << ", level " << tutorial->level << ", tap " << choice);
        playThrough(set, *tutorial, choice);
    }
}

TEST_P(EveryTutorialTest, KeepsItsNoteClearOfTheLitCellsBelowANotch) {
    const auto [set, tutorial] = listLessons().at(GetParam());
    // The board of a short screen lies lower below a notch.
    engine::Platform::setSafeAreaInsets({.top = 51});
    playThrough(set, *tutorial, 0);
}

// OnlyTheNewestLevelHasTheTutorialOfItsSet compares this with the list, so it must be raised with
// each new tutorial.
constexpr int lessonCount = 20;
INSTANTIATE_TEST_SUITE_P(, EveryTutorialTest, testing::Range(0, lessonCount));

/// Shows the lessons in one of the game's languages.
class TutorialLanguageTest : public TutorialTest, public testing::WithParamInterface<size_t> {
protected:
    RecordingBridge device;
};

TEST_P(TutorialLanguageTest, EveryTextFitsItsBubble) {
    device.answer("getCurrentLanguage", content::languages().at(GetParam()).codes[0]);
    // The texts of all lessons become the steps of one tutorial. The loop below then sets the step
    // number itself and starts each step, so no moves are needed to see them.
    std::vector<s_tutorial_step> steps;
    for (const Lesson& lesson : listLessons()) {
        for (const s_tutorial_step& step : lesson.tutorial->steps) {
            steps.emplace_back().textKey = step.textKey;
            steps.back().showContinue = true;
        }
    }
    teach("r r b / g g y", steps);
    for (; TutorialNode::_curStep < std::ssize(steps); TutorialNode::_curStep++) {
        game::_tutorial->start();
        auto* const text = dynamic_cast<engine::Label*>(memberOfNote("label_node")->getChildren().front());
        ASSERT_TRUE(text);
        SCOPED_TRACE(text->getString());
        const engine::Rect bubble = boxOnScreen(*memberOfNote("scaleSprite")), room = boxOnScreen(*text);
        EXPECT_EQ(bubble.unionWith(room), bubble);
        // With a height of 0 the label grows to what its text needs at this width, which may not
        // exceed the height it had before.
        text->setDimensions(room.size.width, 0);
        EXPECT_LE(text->getContentSize().height, room.size.height);
        EXPECT_EQ(findBrokenWord(text), "");
    }
    const engine::Node* const line = memberOfNote("label_node2")->getChildren().front();
    const engine::Node* const strip = memberOfNote("continue_node")->getChildren().front();
    // The line must keep clear of the rounded ends: a strip 300 wide has room for at most 260.
    constexpr float roundEnds = 40;
    EXPECT_LE(line->getContentSize().width, strip->getContentSize().width - roundEnds);
}

INSTANTIATE_TEST_SUITE_P(, TutorialLanguageTest, testing::Range<size_t>(0, content::languages().size()));

TEST_F(TutorialTest, OnlyTheNewestLevelHasTheTutorialOfItsSet) {
    EXPECT_EQ(std::ssize(listLessons()), lessonCount);
    // The newest level never falls from one row to the next, because reach() cannot lower it. The
    // last row replays level 3, which has a tutorial in set 1, long after it was new.
    const struct {
        int set, newest, level;
        bool expected;
    } cases[] = {{6, 1, 1, true}, {6, 2, 2, false}, {2, 2, 2, true}, {3, 2, 2, false}, {1, 3, 3, true},
                 {3, 7, 7, true}, {1, 7, 7, false}, {5, 8, 8, true}, {1, 10, 3, false}};
    for (const auto& each : cases) {
        game::_levelType = each.set;
        reach(each.newest);
        EXPECT_EQ(TutorialNode::containGuide(each.level), each.expected) << each.set << " " << each.level;
    }
}

TEST_F(TutorialTest, TapsOnAnyOtherCellDoNothing) {
    enter(1, 4);
    const std::string before = pieces();
    const int movesBefore = moves();
    // The two doughnuts under the pair are lit too.
    for (const CtlGrid& grid : map().getGrids()) {
        if (grid.getLogicPos() != cellAt(2, 2) && grid.getLogicPos() != cellAt(3, 2))
            level.tap(grid.getLogicPos());
    }
    settle();
    EXPECT_EQ(pieces(), before);
    EXPECT_EQ(moves(), movesBefore);
    EXPECT_EQ(TutorialNode::_curStep, 0);
}

TEST_F(TutorialTest, TheNextStepPointsAtTheNewSpecialPiece) {
    enter(1, 2);
    // The second tap comes before the board has begun to move, and must not skip a step.
    stage.tap(level.getWorldPoint(cellAt(4, 2)));
    play(3, 2);
    wait(0.4f);
    EXPECT_EQ(TutorialNode::_curStep, 1);
    EXPECT_THAT(TutorialNode::_posList, ElementsAre(cellAt(4, 3)));
    ASSERT_EQ(hands().size(), 1u);
    EXPECT_TRUE(hands()[0]->isVisible());
    EXPECT_LT(hands()[0]->getPosition().distance(level.getWorldPoint(cellAt(4, 3))), 11);
}

TEST_F(TutorialTest, TheFirstMaskWaitsForTheBoard) {
    // Without skipIntro() the board still makes its entrance. After 0.3 s the mask and the hand
    // must be hidden, and 1.5 s later both must show.
    open(1, 1);
    ASSERT_TRUE(stage.stepUntil([] { return bool(game::_tutorial); }));
    wait(0.3f);
    EXPECT_EQ(masks().at(0)->getOpacity(), 0);
    EXPECT_FALSE(hands().at(0)->isVisible());
    wait(1.5f);
    EXPECT_EQ(masks().at(0)->getOpacity(), 255);
    EXPECT_TRUE(hands().at(0)->isVisible());
}

TEST_F(TutorialTest, FurtherTapsWhileTheLastStepFadesAreIgnored) {
    teach("r r b / g g y", {s_tutorial_step()});
    // The first tap ends the only step. The others must neither count the step up to 2 nor reach
    // the board, or the first real move would not leave 19.
    for (int i = 0; i < 3; i++)
        tap(0, 0);
    EXPECT_EQ(TutorialNode::_curStep, 1);
    wait(0.3f);
    EXPECT_FALSE(game::_tutorial);
    EXPECT_EQ(pieces(), "r r b / g g y");

    play(0, 0);
    EXPECT_EQ(moves(), 19);
}

TEST_F(TutorialTest, AMaskThatFadesOutLeavesTheNextOneAlone) {
    // A single candy makes no move, so the board stays at rest and the second step comes at once.
    teach("r r b / g g y", {tapStep({cellAt(2, 0)}), tapStep({cellAt(0, 0), cellAt(1, 0)})});
    tap(2, 0);
    // The old mask still fades while the new one is already there. The end of the fade may remove
    // only its own mask.
    EXPECT_EQ(masks().size(), 2u);
    wait(1);
    ASSERT_EQ(masks().size(), 1u);
    EXPECT_EQ(masks()[0]->getOpacity(), 255);
}

TEST_F(TutorialTest, TheFinishEventLeavesNothingOnTheScreen) {
    enter(1, 2);
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_TOTORIAL_FINISH);
    wait(0.4f);
    EXPECT_FALSE(game::_tutorial);
    EXPECT_EQ(countShown(), 0u);
}

TEST_F(TutorialTest, TheMaskLightsItsCellsAndTheCornersAtWhichTheyMeet) {
    // The three cells touch only at their corners, (0.5, 1.5) and (1.5, 1.5). Those must be lit
    // too, while the cell between the two lower ones stays dark.
    teach("r r b / g g y / b y b", {tapStep({cellAt(0, 2), cellAt(1, 1), cellAt(2, 2)})});
    hands().at(0)->setVisible(false);
    // The mask was painted before there was a GL context, as if the context had been lost.
    Picture picture(stage);
    EXPECT_TRUE(isLit(picture, level.getWorldPoint(cellAt(1, 1))));
    EXPECT_TRUE(isLit(picture, level.getWorldPoint({0.5f, 1.5f})));
    EXPECT_TRUE(isLit(picture, level.getWorldPoint({1.5f, 1.5f})));
    EXPECT_FALSE(isLit(picture, level.getWorldPoint(cellAt(1, 2))));
    EXPECT_FALSE(isLit(picture, {639, 1135}));
}

}  // namespace
