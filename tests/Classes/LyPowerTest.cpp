/*
 * Checks the screen that turns fruits into lives, which opens over the map. The tests set the
 * player's level, lives and fruits before showMap(), then open the screen themselves or let the
 * map do so after a won level. Time moves on with the steps of the stage, so the moment of a
 * change can be tested.
 */
#include "Classes/UI/map/LyPower.h"

#include "Classes/GameApplication.h"
#include "engine/sprite/ProgressTimer.h"
#include "tests/Classes/MapTest.h"
#include "tests/tools/FindNodes.h"

namespace {

/// The power system is on.
class LyPowerTest : public MapTest {
protected:
    LyPowerTest() {
        GameApplication::setEngineSwitches();
        game::_powerSystemEnable = true;
    }
    // Runs after the test body, while the log still exists, since the members of the base class
    // are destroyed later.
    ~LyPowerTest() override { EXPECT_THAT(SampleContent::findMissing(log), testing::IsEmpty()); }

    LyPower* power() const { return findNode<LyPower>(stage.scene().get()); }
    bool shows(const char* member) const { return power()->getByName(member)->isVisible(); }
};

TEST_F(LyPowerTest, MissingLivesAreMadeFromFruitsInFourSeconds) {
    reach(11);
    player()->setLife(2);
    showMap();
    LyMap::enterToPowerSystem();
    // The second call must not open a second screen: the two children are the map and one power
    // screen.
    LyMap::enterToPowerSystem();
    EXPECT_EQ(stage.scene()->getChildrenCount(), 2u);
    EXPECT_TRUE(shows("fruit3"));
    EXPECT_FALSE(shows("fruit4") || shows("btnClose"));

    wait(2);
    EXPECT_NEAR(findNode<engine::ProgressTimer>(power())->getPercentage(), 50, 2);
    const Vec2 fruit = power()->getWorldPosition("fruit3");
    EXPECT_NEAR(fruit.x, power()->getWorldPosition("fruitTargetPos3").x, 0.1f);
    EXPECT_NEAR(fruit.y, power()->getWorldPosition("fruitTargetPos").y, 0.1f);
    wait(4);
    // Six seconds have passed by now and the lives are still 2. They become 2 + 3 = 5 within the
    // next 0.3 seconds, and the fruits are used up.
    EXPECT_EQ(player()->getLife(), 2);
    wait(0.3f);
    EXPECT_EQ(player()->getLife(), 5);
    EXPECT_EQ(player()->getPowerFruitNum(), 0);

    press(power(), "btnClose");
    EXPECT_EQ(power(), nullptr);
    EXPECT_FALSE(game::_lyPowerEnter);
    EXPECT_TRUE(map()->getLevelButton(11)->getBtnDisable());
}

TEST_F(LyPowerTest, BeforeLevelElevenTheFruitsAreOnlyShown) {
    reach(10);
    player()->setLife(1);
    player()->updatePowerFruitNum(3);
    showMap();
    LyMap::enterToPowerSystem();
    EXPECT_TRUE(shows("fruit3"));
    EXPECT_FALSE(shows("fruit4"));
    press(power(), "btnClose");
    EXPECT_EQ(power(), nullptr);
    EXPECT_EQ(player()->getLife(), 1);
    EXPECT_FALSE(map()->getLevelButton(10)->getBtnDisable());
}

TEST_F(LyPowerTest, WhatFollowsAWonLevelDependsOnTheLevelAndTheLives) {
    const struct {
        int won, lives;
        int heroLevel, livesLeft;
        bool opensPower, disabled;
    } cases[] = {{7, 3, 8, 3, false, false},  {8, 0, 9, 0, false, false},   {10, 3, 11, 3, true, false},
                 {11, 3, 11, 3, false, true}, {13, 3, 14, 2, false, false}, {15, 0, 16, 0, true, false}};
    // The rows go up by level, because reach() can raise the newest level but not lower it.
    for (const auto& [won, lives, heroLevel, livesLeft, opensPower, disabled] : cases) {
        SCOPED_TRACE(won);
        stage.clear();
        win(won);
        player()->setLife(lives);
        // The rows share one player, so the count starts again at 0 and the 1 below is the fruit
        // of this win.
        player()->updatePowerFruitNum(0);
        showMap();
        EXPECT_EQ(player()->getPowerFruitNum(), 1);
        stage.step(75, 0.1f);
        EXPECT_EQ(game::_heroLevelId, heroLevel);
        EXPECT_EQ(player()->getLife(), livesLeft);
        EXPECT_EQ(power() != nullptr, opensPower);
        EXPECT_EQ(map()->getLevelButton(won + 1)->getBtnDisable(), disabled);
    }
}

TEST_F(LyPowerTest, TheMapHasAWidgetForIt) {
    for (const bool on : {true, false}) {
        stage.clear();
        game::_powerSystemEnable = on;
        showMap();
        EXPECT_EQ(game::_wylMapLayer->getByName("IG_MapPower")->isVisible(), on);
    }
}

}  // namespace
