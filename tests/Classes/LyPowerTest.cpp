#include "Classes/UI/map/LyPower.h"

#include "engine/sprite/ProgressTimer.h"
#include "tests/Classes/MapTest.h"
#include "tests/tools/FindNodes.h"

namespace {

using lumora::SceneBuilder;
using lumora::TargetType;
using namespace lumora::values;

/// The power system is on. The sample content has no power screen, so the test brings its own.
class LyPowerTest : public MapTest {
protected:
    LyPowerTest() {
        game::_powerSystemEnable = true;
        SceneBuilder screen;
        const lumora::SceneNode root = screen.root("LyPower");
        const auto add = [&](const char* type, const std::string& name) {
            return root.child(type).member(name, TargetType::DocumentRoot);
        };
        for (const std::string number : {"1", "2", "3", "4", "5"}) {
            add("CCSprite", "fruit" + number);
            add("CCNode", "fruitTargetPos" + number).set("position", position(100, 500));
        }
        for (const char* name : {"spTimeProgress", "powerBornPos", "powerTargetPos"})
            add("CCSprite", name);
        for (const char* name :
             {"powerBornNode", "guideNodeSpeed", "guideNodeClose", "adsNode", "imgBg", "boxNode"})
            add("CCNode", name);
        add("CCNode", "fruitTargetPos").set("position", position(300, 200));
        add("CCLabelBMFont", "lbPowerNum").set("fntFile", fntFile("fnt_text.fnt"));
        add("ORVFile", "btnClose")
            .set("orvFile", orvFile("dialog_btn_close"))
            .set("position", position(500, 900));
        scenes.save("lyPower.lumora", screen);
    }

    LyPower* power() const { return findNode<LyPower>(stage.scene().get()); }
    bool shows(const char* member) const { return power()->getByName(member)->isVisible(); }
};

TEST_F(LyPowerTest, MissingLivesAreMadeFromFruitsInFourSeconds) {
    reach(11);
    player()->setLife(2);
    showMap();
    LyMap::enterToPowerSystem();
    LyMap::enterToPowerSystem();
    EXPECT_EQ(stage.scene()->getChildrenCount(), 2u);
    EXPECT_TRUE(shows("fruit3"));
    EXPECT_FALSE(shows("fruit4") || shows("btnClose"));

    wait(2);
    EXPECT_NEAR(findNode<engine::ProgressTimer>(power())->getPercentage(), 50, 2);
    EXPECT_EQ(power()->getByName("fruit3")->getPosition(), Vec2(100, 200));
    wait(4);
    EXPECT_EQ(player()->getLife(), 2);
    wait(0.3f);
    EXPECT_EQ(player()->getLife(), 5);
    EXPECT_EQ(player()->getPowerFruitNum(), 0);

    press(power(), "btnClose");
    EXPECT_EQ(power(), nullptr);
    EXPECT_FALSE(game::_lyPowerEnter);
    EXPECT_TRUE(map()->getLevelButton(11)->getBtnDisable());
    EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("assertion")));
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
    for (const auto& [won, lives, heroLevel, livesLeft, opensPower, disabled] : cases) {
        SCOPED_TRACE(won);
        stage.clear();
        win(won);
        player()->setLife(lives);
        player()->updatePowerFruitNum(0);
        showMap();
        EXPECT_EQ(player()->getPowerFruitNum(), 1);
        stage.step(40, 0.1f);
        EXPECT_EQ(game::_heroLevelId, heroLevel);
        EXPECT_EQ(player()->getLife(), livesLeft);
        EXPECT_EQ(power() != nullptr, opensPower);
        EXPECT_EQ(map()->getLevelButton(won + 1)->getBtnDisable(), disabled);
    }
}

}  // namespace
