#pragma once

#include <string>
#include <vector>

#include "engine/base/WeakPtr.h"
#include "engine/math/Geometry.h"

namespace engine {
class Node;
}

class BoardView;
class IG_GameTools;
class LevelScreen;
class LyMap;
class LyPopupLevel;
class TutorialNode;
class WylMapLayer;

/// The global state of the current session. None of it is saved; see PlayerData for persistent state. Main
/// thread only.
class game {
public:
    // ---- Gameplay constants

    /// Number of levels.
    static int _game_level_len;
    /// The seconds it takes to restore one life.
    static int _game_cd_life;

    // ---- The level

    /// The player's level set: 1, 2, 3, 5 or 6. It is 0 until it is read from PlayerData at launch.
    static int _levelType;
    /// The level being played or about to be played.
    static int _lvId;
    /// The level at which the hero stands on the map.
    static int _heroLevelId;
    static bool _isMonsterMode;
    /// Revives that were granted since the level was entered. No other is offered after the first.
    static int _loseCountInLevel;
    /// Scale of the board on the screen.
    static float _tileMapScale;
    /// Column and height of the board's drop road, where jumping collect effects land; (-1, -1) without one.
    static engine::Vec2 _dropPos;
    /// While true, special pieces created by a merge appear without the connection animation.
    static bool _candyNoConnectStatus;

    // ---- Switches

    /// Whether playing costs power. While false, winning a level refunds the life.
    static bool _powerSystemEnable;
    /// Whether drop rates adapt to the player's results, in levels above `_banlance_drop_enable_lv`.
    static bool _dropRateBalanceEnable;
    static int _banlance_drop_enable_lv;
    /// Whether the board saves a screenshot in `_strDirScreenshots`, 5 s after it appears.
    static bool _needCaptureScreen;
    static std::string _strDirScreenshots;

    // ---- Live screens and nodes. Each sets its pointer when it appears.

    static engine::WeakPtr<LyMap> _lyMap;
    static engine::WeakPtr<LevelScreen> _lyGame;
    static engine::WeakPtr<BoardView> _IG_TileMap;
    static engine::WeakPtr<LyPopupLevel> _lyPopupLevel;
    static engine::WeakPtr<WylMapLayer> _wylMapLayer;
    static engine::WeakPtr<TutorialNode> _tutorial;
    static engine::WeakPtr<IG_GameTools> ig_GameTools;
    static engine::WeakPtr<engine::Node> _boostoutTip;

    // ---- The map and the screens leading to it

    /// Whether the map opens at the level after the current one.
    static bool _showNextLvInMap;
    /// The world position of the heart icon, which hearts fly to; (-1, -1) until the map has been shown.
    static engine::Vec2 _ig_mapHeart_wldpos;
    /// Level pop-ups since the last request for a rating.
    static int _popPlayerMarkCnt;
    /// Interstitials shown at the placement "Before"; after three the placement is "After".
    static int _fbAdsShowCnt;
    /// Whether the launch interstitial has been shown.
    static bool _gameLunchShowed;
    /// Whether all the resources that levels need are loaded.
    static bool _isFinishPreLoad;
    /// Whether the power screen is open.
    static bool _lyPowerEnter;

    // ---- Labels of the map, filled by createLevelLabelVector()

    /// The position of each level's label within its map page, for one cycle of pages.
    static std::vector<engine::Vec2> _levelLabelPosVector;
    /// For each label, the y position of the bottom of its page in the first cycle.
    static std::vector<float> _levelLabelHeightVector;
    static float _totalHeightOneCircle;

    /// Reads the label positions from the map pages. A missing page still takes up its height, but has no
    /// labels. Returns the number of page kinds.
    static int createLevelLabelVector();

    /// Compiles the game's shader programs and adds them to the program cache. A program that fails to
    /// compile is logged and skipped.
    static void createShaderGLProgram();
};
