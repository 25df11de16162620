#pragma once

#include <gmock/gmock.h>

#include <cmath>

#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylMapLayer.h"
#include "Classes/UI/map/IG_LevelNormal.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/label/Label.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/RecordingBridge.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SceneFiles.h"
#include "tests/tools/SteppedEngine.h"

/// The map screen with the sample content, and a player whom the test moves to any level.
class MapTest : public testing::Test {
protected:
    using Vec2 = engine::Vec2;
    using TouchPhase = SteppedEngine::TouchPhase;

    MapTest() {
        game::_levelType = 1;
        game::createLevelLabelVector();
        reach(1);
    }

    static PlayerData* player() { return PlayerData::getInstance(); }

    /// Makes `level` the newest level, as it is after a launch.
    static void reach(int level) {
        while (player()->getMaxLevel() < level)
            player()->updateMaxLevel();
        game::_lvId = game::_heroLevelId = level;
    }

    /// Leaves the progress as it is after the player has won the newest level, `level`.
    static void win(int level, int stars = 3) {
        reach(level);
        *player()->getLevelMes(level) = {.id = level, .star = stars, .open = true, .complete = true};
        player()->updateMaxLevel();
        game::_showNextLvInMap = true;
    }

    /// Shows the map, which opens the pop-up of `popupLevel` unless that is 0.
    void showMap(int popupLevel = 0) {
        WylMapLayer* const root = WylMapLayer::Layer();
        root->getLyMap()->setOpenPopupLevel(popupLevel);
        stage.scene()->addChild(root);
        stage.step();
    }

    static LyMap* map() { return game::_lyMap.get(); }
    engine::Node* dialog() const { return stage.scene()->getChildByTag(dialogTag); }

    void wait(float seconds) { stage.step(int(std::lround(seconds / SteppedEngine::frameSeconds))); }

    static Vec2 worldPosition(const engine::Node* node) {
        return node->getParent()->convertToWorldSpace(node->getPosition());
    }
    static Vec2 numberOf(int level) { return worldPosition(map()->getLevelLabel(level)); }

    /// Taps a member of a screen, and waits until a button has called its handler.
    void press(const engine::Node* screen, const char* member) {
        stage.tap(dynamic_cast<const QCoreLayer&>(*screen).getWorldPosition(member));
        wait(0.15f);
    }

    /// Drags the map up by `distance`, or down if that is negative, and lets go of it without a fling.
    void drag(float distance) {
        const Vec2 from(20, 500);
        stage.touch(TouchPhase::Began, from);
        stage.touch(TouchPhase::Moved, from + Vec2(0, distance));
        stage.touch(TouchPhase::Ended, from + Vec2(0, distance));
    }

    LogCapture log;
    RecordingBridge java;
    FreshProgress progress;
    SampleContent content;
    SceneFiles scenes{content};
    SteppedEngine stage;
};
