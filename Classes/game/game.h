#pragma once

#include <string>
#include <vector>

#include "engine/base/WeakPtr.h"
#include "engine/math/Geometry.h"

namespace engine {
class Node;
}

class IG_GameTools;
class IG_TileMap;
class LyGame;
class LyMap;
class LyPopupLevel;
class TutorialNode;
class WylMapLayer;

/// What the whole game knows of the current run. Nothing of it is stored: see PlayerData for that. Main
/// thread only.
class game {
public:
    // ---- Constants of play

    /// Number of levels.
    static int _game_level_len;
    /// Seconds until a lost life is back.
    static int _game_cd_life;

    // ---- The level

    /// Which of the level sets the player has: 1, 2, 3, 5 or 6; 0 before the launch has asked PlayerData.
    static int _levelType;
    /// The level being played or about to be played.
    static int _lvId;
    /// Where the hero stands on the map.
    static int _heroLevelId;
    static bool _isMonsterMode;
    /// Losses since the level was entered; a revive is offered before the first.
    static int _loseCountInLevel;
    /// Scale of the board on the screen.
    static float _tileMapScale;
    /// Column and height of the board's drop road, where jumping collect effects land; (-1, -1) without one.
    static engine::Vec2 _dropPos;
    /// While set, special pieces from a merge appear plainly, without the connection animation.
    static bool _candyNoConnectStatus;

    // ---- Switches

    /// Playing costs power. While off, a win gives the life back.
    static bool _powerSystemEnable;
    /// Drop rates follow the player's results, in levels above `_banlance_drop_enable_lv`.
    static bool _dropRateBalanceEnable;
    static int _banlance_drop_enable_lv;
    /// The board saves a picture of itself, below `_strDirScreenshots`, 5 s after it appears.
    static bool _needCaptureScreen;
    static std::string _strDirScreenshots;

    // ---- Live screens and nodes. Each sets its pointer when it appears.

    static engine::WeakPtr<LyMap> _lyMap;
    static engine::WeakPtr<LyGame> _lyGame;
    static engine::WeakPtr<IG_TileMap> _IG_TileMap;
    static engine::WeakPtr<LyPopupLevel> _lyPopupLevel;
    static engine::WeakPtr<WylMapLayer> _wylMapLayer;
    static engine::WeakPtr<TutorialNode> _tutorial;
    static engine::WeakPtr<IG_GameTools> ig_GameTools;
    static engine::WeakPtr<engine::Node> _boostoutTip;

    // ---- The map and the way there

    /// The map opens on the level after the current one.
    static bool _showNextLvInMap;
    /// World position of the heart icon, where flying hearts go; (-1, -1) before the map was shown.
    static engine::Vec2 _ig_mapHeart_wldpos;
    /// Level pop-ups since the last request for a rating.
    static int _popPlayerMarkCnt;
    /// Interstitials shown at the placement "Before"; after three the placement is "After".
    static int _fbAdsShowCnt;
    /// The interstitial of the launch was shown.
    static bool _gameLunchShowed;
    /// Everything that levels need is loaded.
    static bool _isFinishPreLoad;
    /// The power screen is open.
    static bool _lyPowerEnter;

    // ---- Labels of the map, filled by createLevelLabelVector()

    /// Where each level's label stands on its map page, for one circle of pages.
    static std::vector<engine::Vec2> _levelLabelPosVector;
    /// For each of them, where its page begins on the first circle.
    static std::vector<float> _levelLabelHeightVector;
    static float _totalHeightOneCircle;

    /// Reads the label places from the map pages. A page that is missing keeps its height and has no labels.
    /// Returns the number of kinds of pages.
    static int createLevelLabelVector();

    /// Puts the game's shader programs into the program cache. One that does not compile is left out and
    /// logged.
    static void createShaderGLProgram();
};
