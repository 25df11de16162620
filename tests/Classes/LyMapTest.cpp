/*
 * Plays through the level map: its layout, scrolling, level buttons, the hero's walk after a win
 * and its behavior with damaged content. A test usually sets the progress with reach or win, opens
 * the map with showMap and then waits in simulated seconds. The map takes its starting state from
 * globals such as game::_lvId and game::_heroLevelId, so these must be set before it opens. Pages
 * and buttons are reused while scrolling, so a button is looked up by its level again after each
 * move.
 */
#include "Classes/UI/dialogs/LyMark.h"
#include "Classes/UI/dialogs/LyPopupLevel.h"
#include "Classes/UI/dialogs/LySettingsOut.h"
#include "Classes/UI/map/CustomTableView.h"
#include "Classes/UI/map/MapLayout.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/MapTables.h"
#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/files/FileUtils.h"
#include "engine/sprite/Sprite.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "tests/Classes/MapTest.h"

namespace {

using testing::HasSubstr;
using testing::Not;

/// Returns the name of the timeline that the layer is playing, or an empty one. The function in FindNodes.h
/// does not find the timelines of the level buttons, which the map loads while its own scene is still being
/// read.
std::string timelineOf(const QCoreLayer* layer) {
    // The using declaration makes the protected member accessible. The pointer to it still has the
    // type of a member of QCoreLayer, so it can be applied to the layer without a cast.
    struct Access : QCoreLayer {
        using QCoreLayer::_animManager;
    };
    const char* const name = (layer->*&Access::_animManager)->getRunningSequenceName();
    // A null name must not reach the string's constructor.
    return name ? name : "";
}

class LyMapTest : public MapTest {
protected:
    static QCoreLayer* hero() { return map()->getCoreLayer("eleHero"); }
    static float heroDistanceTo(int level) {
        // Measured in world coordinates, because the hero and the button have different parents.
        return worldPosition(hero()).distance(worldPosition(map()->getLevelButton(level)));
    }
    static bool shows(int level, const char* member) {
        return map()->getLevelButton(level)->getByName(member)->isVisible();
    }
    static int lockOpacity() { return map()->getCoreLayer("maplock")->getSprite("sp_maplock")->getOpacity(); }

    /// Returns the reached level whose number is nearest to the middle of the screen.
    static int levelInTheMiddle() {
        int nearest = 1;
        const auto distance = [](int level) {
            // A level scrolled out of view has no button and counts as 1000 away, farther than
            // anything on the 1136 high screen with its middle at 568.
            return map()->getLevelButton(level) ? std::abs(numberOf(level).y - 568) : 1000.0f;
        };
        for (int level = 2; level <= player()->getMaxLevel(); level++) {
            if (distance(level) < distance(nearest))
                nearest = level;
        }
        return nearest;
    }

    /// Returns the level whose pop-up is open, or 0.
    int popupLevel() const {
        // Yields null for no dialog and for one of another kind, so both count as 0.
        const auto* const popup = dynamic_cast<LyPopupLevel*>(dialog());
        return popup ? std::stoi(popup->getLabel("lbLevel")->getString()) : 0;
    }
};

// ---- Layout

TEST_F(LyMapTest, PagesRepeatAboveTheFoot) {
    const struct {
        int page, kind, firstLevel;
    } pages[] = {{0, 0, 1},   {1, 1, 1},    {12, 12, 43}, {13, 13, 47},
                 {14, 1, 47}, {26, 13, 93}, {27, 1, 93},  {460, 5, 1628}};
    // Page 0 is the foot, and above it 13 kinds repeat with 46 levels a round. For page 460, 459
    // pages are 35 full rounds and 4 pages, so its kind is 5 and its first level 35 * 46 + 18 =
    // 1628. Pages 13 and 14 both name level 47, so kind 13 holds no levels.
    for (const auto& [page, kind, firstLevel] : pages) {
        EXPECT_EQ(map_layout::kindOfPage(page), kind) << page;
        EXPECT_EQ(map_layout::firstLevelOfPage(page), firstLevel) << page;
    }
    EXPECT_EQ(LyMap::getPositionByLevel(1), readLevelPlaces(1)[0] + Vec2(0, 350));
    // Page 12 begins with level 43, so level 46 has its fourth place, above the foot of 350 and
    // eleven pages of 768.
    EXPECT_EQ(LyMap::getPositionByLevel(46), readLevelPlaces(12)[3] + Vec2(0, 350 + 11 * 768));
    EXPECT_EQ(LyMap::getPositionByLevel(47), LyMap::getPositionByLevel(1) + Vec2(0, 9280));
}

TEST_F(LyMapTest, TheMapReachesToTheNextFiftyLevels) {
    showMap();
    // Reaching level 50 opens the stretch to 100, and so the count jumps from 15 to 29 pages. The
    // last page, number 460, holds level 1630 and ends the map there instead of at a multiple of
    // fifty.
    for (const auto& [level, pages] : {std::pair{1, 15}, {49, 15}, {50, 29}, {1630, 461}}) {
        reach(level);
        EXPECT_EQ(map()->numberOfCellsInTableView(nullptr), pages) << level;
    }
}

TEST_F(LyMapTest, NumbersAndTheHeroStayOnTheirButtonsOnEveryScreen) {
    reach(48);
    for (const engine::Size screen : {engine::Size(640, 1136), {640, 1387}, {852, 1136}}) {
        // The view must be replaced before the map is built, since the map is laid out for the
        // screen it finds.
        engine::Director::getInstance()->setView(engine::View::create(screen));
        stage.clear();
        showMap();
        EXPECT_NEAR(worldPosition(map()->getLevelButton(48)).y, screen.height / 2 + 50, 0.1f);
        EXPECT_LT(heroDistanceTo(48), 7);
        // Level 46 ends one round of pages and 47 begins the next, so these four cover the seam,
        // where an error in the page height would show.
        for (const int level : {46, 47, 48, 49}) {
            const Vec2 offset = numberOf(level) - worldPosition(map()->getLevelButton(level));
            EXPECT_LT(offset.distance(level == 46 ? Vec2(6, 26) : Vec2(4, 32)), 0.1f) << level;
        }
    }
    EXPECT_THAT(log.text(), Not(HasSubstr("assertion")));
}

TEST_F(LyMapTest, TheMapEndsWithTheLastLevel) {
    win(1630);
    showMap();
    wait(2);
    EXPECT_TRUE(map()->getLevelLabel(1630)->isVisible());
    EXPECT_FALSE(map()->getLevelLabel(1631)->isVisible());
    // Winning the last level unlocks nothing: there is no further button, the hero stays where it
    // is, and the count of unlocks remains 0.
    EXPECT_EQ(map()->getLevelButton(1631), nullptr);
    EXPECT_LT(heroDistanceTo(1630), 7);
    EXPECT_EQ(game::_popPlayerMarkCnt, 0);
}

// ---- Scrolling

TEST_F(LyMapTest, ScrollingStopsAtTheFootAndFadesTheLockBeyondTheTop) {
    showMap();
    const Vec2 first = numberOf(1);
    drag(200);
    // The map already rests on its foot, so dragging further that way must not move it.
    EXPECT_EQ(numberOf(1), first);

    // Pulls the map 100 past the place where the lock rests. The lock is fainter while the map is
    // held there and regains its opacity of 180 once the map has sprung back.
    drag(LyMap::getLockPositionYNew().x - 100);
    EXPECT_EQ(lockOpacity(), 80);
    wait(1.1f);
    EXPECT_EQ(lockOpacity(), 180);
    EXPECT_NEAR(map()->getWorldPosition("maplock").y, 1136, 0.5f);
    EXPECT_NEAR(worldPosition(map()->getLevelButton(50)).y, 1136 - 300 + 50, 0.5f);
}

TEST_F(LyMapTest, ScrollingReusesPagesAndKeepsOnlyTheNumbersInView) {
    reach(140);
    showMap();
    const engine::Label* const newest = map()->getLevelLabel(140);
    // Jumps down in threes, so the pages change many times and their buttons pass to lower levels.
    for (int level = 140; level > 0; level -= 3)
        map()->setOffsetToLevel(level);
    EXPECT_EQ(map()->getLevelButton(140), nullptr);
    map()->setOffsetToLevel(140);
    // The same object as before: the newest level's number is kept, while the numbers of other
    // levels are limited to those near the view.
    EXPECT_EQ(map()->getLevelLabel(140), newest);
    EXPECT_EQ(map()->getLevelButton(140)->getLevel(), 140);
    EXPECT_LE(map()->getByName("lbNumStringLayer")->getChildrenCount(), 13u);
    // Counts the button objects alive. It must stay at 46 however far the map has moved, and fall
    // to 0 with the map, or pages would be leaking.
    EXPECT_EQ(IG_LevelNormal::_levelnormalCnt, 46);

    stage.clear();
    EXPECT_EQ(IG_LevelNormal::_levelnormalCnt, 0);
    EXPECT_EQ(CustomTableView::_tableviewcount, 0);
}

TEST_F(LyMapTest, TheNewestLevelKeepsItsNumberThoughItHoldsAGift) {
    reach(9);
    showMap();
    drag(-4000);
    drag(4000);
    EXPECT_TRUE(map()->getLevelLabel(9)->isVisibleInTree());
    EXPECT_FALSE(map()->getLevelLabel(10)->isVisible());
}

TEST_F(LyMapTest, TheFingerThatStopsTheMapOpensNoLevel) {
    reach(30);
    showMap();
    const auto fling = [&](float distance) {
        const Vec2 from(20, 500);
        stage.touch(TouchPhase::Began, from);
        // The speed of a fling is distance over time, so the clock has to move between the
        // touches: 60 in 30 ms make 2000 a second.
        stage.clock().advance(std::chrono::milliseconds(30));
        stage.touch(TouchPhase::Moved, from + Vec2(0, distance));
        stage.touch(TouchPhase::Ended, from + Vec2(0, distance));
    };
    fling(60);
    wait(0.3f);
    const int level = levelInTheMiddle();
    const Vec2 place = numberOf(level);
    // The map is still gliding, so this tap only stops it. The number stays in place and no pop-up
    // opens; the next tap at the same spot does open the level.
    stage.tap(place);
    wait(0.3f);
    EXPECT_EQ(numberOf(level), place);
    EXPECT_EQ(popupLevel(), 0);
    stage.tap(place);
    EXPECT_EQ(popupLevel(), level);

    dialog()->removeFromParent();
    map()->setOffsetToLevel(6);
    // Strong enough to reach the foot, which ends the glide by itself. The following tap must then
    // count as an ordinary one.
    fling(400);
    wait(1);
    stage.tap(numberOf(3));
    EXPECT_EQ(popupLevel(), 3) << "the foot of the map has stopped it";
}

// ---- Buttons

TEST_F(LyMapTest, AButtonShowsOnlyTheStateOfItsPresentLevel) {
    reach(7);
    player()->getLevelMes(6)->star = 2;
    showMap();
    EXPECT_TRUE(shows(6, "imgLevelOpen") && shows(6, "sp_star1") && shows(6, "sp_star2"));
    EXPECT_FALSE(shows(6, "sp_star3") || shows(6, "imgLevelNow"));
    EXPECT_TRUE(shows(7, "imgLevelNow"));
    EXPECT_EQ(timelineOf(map()->getLevelButton(8)), "boostout");

    for (IG_LevelNormal* button : {map()->getLevelButton(6), map()->getLevelButton(7)}) {
        // Gives a used button to a level that hasn't been reached, as scrolling does. The open,
        // current and star pictures of levels 6 and 7 must not remain.
        button->initLevel(30);
        for (const char* member : {"imgLevelOpen", "imgLevelNow", "sp_star1"})
            EXPECT_FALSE(button->getByName(member)->isVisible()) << member;
        button->initLevel(14);
        EXPECT_EQ(timelineOf(button), "boostin_1");
        button->initLevel(30);
        // The button holds level 30 at this point, so the timeline must come from the level passed
        // in.
        button->updateLevel(9);
        EXPECT_EQ(timelineOf(button), "unlock_filbert");
    }
}

TEST_F(LyMapTest, OnlyAShortTapOnAReachedLevelOpensIt) {
    reach(3);
    showMap();
    const auto swipe = [&](Vec2 from, Vec2 to) {
        stage.touch(TouchPhase::Began, from);
        stage.touch(TouchPhase::Ended, to);
    };
    stage.tap(numberOf(4));
    swipe(numberOf(2) - Vec2(30, 0), numberOf(2) + Vec2(30, 0));
    swipe(numberOf(2) + Vec2(60, 0), numberOf(2) + Vec2(90, 0));
    // The touch area surrounds the button, not its number, which stands 32 higher. This tap is 77
    // above the button and misses, while the tap 85 below the number is only 53 below the button
    // and opens the level.
    stage.tap(numberOf(2) + Vec2(0, 45));
    // A second finger lands where the first one, which has moved too far, is lifted.
    stage.touch(TouchPhase::Began, numberOf(2) + Vec2(60, 0), 0);
    stage.touch(TouchPhase::Began, numberOf(2), 1);
    stage.touch(TouchPhase::Ended, numberOf(2), 0);
    stage.touch(TouchPhase::Cancelled, numberOf(2), 1);
    map()->getLevelButton(3)->setBtnDisable(true);
    stage.tap(numberOf(3));
    // One check covers all the attempts above, since a dialog opened by any of them would still be
    // there.
    EXPECT_EQ(dialog(), nullptr);

    stage.tap(numberOf(2) - Vec2(0, 85));
    EXPECT_EQ(popupLevel(), 2);
    EXPECT_EQ(game::_lvId, 2);
}

TEST_F(LyMapTest, SeveralFingersOpenOneDialogAndLeaveItsLevelAlone) {
    reach(3);
    showMap();
    stage.tap(game::_wylMapLayer->getWorldPosition("btnSetting"));
    stage.tap(numberOf(2));
    // Calls the button directly, as if a third finger had reached it. It must neither open a
    // second dialog nor replace the level data that the open pop-up uses.
    map()->getLevelButton(3)->onPlay();
    wait(0.2f);
    EXPECT_EQ(stage.scene()->getChildrenCount(), 2u);
    EXPECT_EQ(popupLevel(), 2);
    EXPECT_EQ(CtlLevelData::getInstance()->getLvId(), 2);

    dialog()->removeFromParent();
    // Closing the pop-up must release the map's buttons again.
    press(game::_wylMapLayer.get(), "btnSetting");
    EXPECT_NE(dynamic_cast<LySettingsOut*>(dialog()), nullptr);
}

TEST_F(LyMapTest, OnlyAnOldVersionOffersAnUpdate) {
    showMap();
    EXPECT_FALSE(game::_wylMapLayer->getByName("IG_UpdateVersion")->isVisible());
    stage.clear();
    // The answer must be in place before the map opens, which is when the update button is shown
    // or hidden.
    java.answer("Java_isMaxVersion", false);
    showMap();
    press(game::_wylMapLayer.get(), "IG_UpdateVersion");
    press(game::_wylMapLayer.get(), "IG_UpdateVersion");
    EXPECT_EQ(java.callsOf("Java_showUpdateVersionDialog").size(), 2u);
}

// ---- After a won level

TEST_F(LyMapTest, TheHeroWalksOnAndThenThePopupOpens) {
    win(5);
    showMap(6);
    EXPECT_TRUE(player()->getLevelMes(6)->open);
    EXPECT_EQ(timelineOf(map()->getLevelButton(5)), "pass_normal");
    // Checks the walk in stages. The hero still stands at 0.7 s and has arrived by 1.7 s, but its
    // level is stored later, by 2.0 s, together with the new look of the button. Only after that
    // does the pop-up open, by 2.2 s.
    wait(0.7f);
    EXPECT_LT(heroDistanceTo(5), 0.1f);
    wait(1);
    EXPECT_LT(heroDistanceTo(6), 0.1f);
    EXPECT_EQ(game::_heroLevelId, 5);
    wait(0.3f);
    EXPECT_EQ(game::_heroLevelId, 6);
    EXPECT_TRUE(shows(6, "imgLevelNow"));
    EXPECT_EQ(popupLevel(), 0);
    wait(0.2f);
    EXPECT_EQ(popupLevel(), 6);
    EXPECT_EQ(game::_popPlayerMarkCnt, 1);
}

TEST_F(LyMapTest, TheWalkEndsWhileItsButtonsAreScrolledAway) {
    win(5);
    showMap();
    // Moves both buttons of the walk out of view, so the walk must not depend on them to finish.
    drag(-5000);
    wait(2);
    EXPECT_EQ(game::_heroLevelId, 6);
    drag(5000);
    EXPECT_LT(heroDistanceTo(6), 0.1f);
}

TEST_F(LyMapTest, AWalkThatWasCutShortHoldsUpNoPopupElsewhere) {
    win(20);
    // Another level is selected and the walk is off, so the pop-up comes within 0.3 s, without the
    // two seconds of a walk, and the hero stays at 20.
    game::_lvId = 7;
    game::_showNextLvInMap = false;
    showMap(7);
    wait(0.3f);
    EXPECT_EQ(popupLevel(), 7);
    EXPECT_EQ(game::_heroLevelId, 20);

    stage.clear();
    // With the won level selected again, the next map makes up for the walk that was left out.
    game::_lvId = 20;
    showMap();
    wait(2);
    EXPECT_EQ(game::_heroLevelId, 21);
}

TEST_F(LyMapTest, TheTenthUnlockAsksForARatingBeforeThePopup) {
    win(11);
    // Nine unlocks are counted already, and this walk adds the tenth. The count then starts over
    // at 0, and the level's pop-up waits until the rating is closed.
    game::_popPlayerMarkCnt = 9;
    showMap(12);
    wait(2.5f);
    ASSERT_NE(dynamic_cast<LyMark*>(dialog()), nullptr);
    EXPECT_EQ(game::_popPlayerMarkCnt, 0);
    press(dialog(), "btnClose");
    wait(0.6f);
    EXPECT_EQ(popupLevel(), 12);
}

TEST_F(LyMapTest, APopupOpenedDuringTheWalkIsLeftAlone) {
    win(11);
    game::_popPlayerMarkCnt = 9;
    showMap(12);
    // The player opens level 10 during the walk. Neither the rating nor the pop-up of level 12 may
    // cover or replace it when the walk ends.
    stage.tap(numberOf(10));
    wait(2.5f);
    EXPECT_EQ(stage.scene()->getChildrenCount(), 2u);
    EXPECT_EQ(popupLevel(), 10);
    EXPECT_EQ(game::_lvId, 10);
}

TEST_F(LyMapTest, TheBoosterTipIsVisitedBeforeTheWalk) {
    const engine::RefPtr tip(engine::Node::create());
    // Must be set before the map opens. The local reference keeps the node alive for the whole
    // test.
    game::_boostoutTip = tip.get();
    win(2);
    showMap();
    wait(3);
    // After three seconds the map rests on level 8, and the hero hasn't left level 2. The walk to
    // level 3 begins only after this visit.
    EXPECT_NEAR(worldPosition(map()->getLevelButton(8)).y, 1136 / 2 + 50, 0.5f);
    EXPECT_EQ(game::_heroLevelId, 2);
    wait(3.3f);
    EXPECT_EQ(game::_heroLevelId, 3);
    EXPECT_LT(heroDistanceTo(3), 0.1f);
}

// ---- Damaged content

TEST_F(LyMapTest, SurvivesWithoutItsLayoutFiles) {
    content.write("map_2.tmx", "damaged");
    // Drops cached lookups and places from earlier tests, so that the damaged page is really read.
    engine::FileUtils::getInstance()->purgeCachedEntries();
    game::_levelLabelPosVector.clear();
    win(6);
    showMap(7);
    stage.tap({320, 568});
    wait(0.3f);
    // A level whose place couldn't be read gets no label, and the tap in the middle of the screen
    // must cope with that.
    EXPECT_EQ(map()->getLevelLabel(5), nullptr);
    EXPECT_THAT(log.text(), HasSubstr("map_2.tmx"));
}

TEST_F(LyMapTest, MovesOnWithoutItsMembers) {
    lumora::SceneBuilder empty;
    empty.root("LyMap");
    scenes.save("lyMap.lumora", empty);
    win(5);
    showMap(6);
    drag(100);
    wait(0.3f);
    EXPECT_THAT(log.text(), HasSubstr("assertion failed: eleHero"));
    // Without a hero there is no walk to wait for, so the pop-up opens within 0.3 s. Otherwise the
    // player could never go on from such a map.
    EXPECT_EQ(popupLevel(), 6);
}

}  // namespace
