#pragma once

#include <array>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/board/CtlGameLose.h"

class CaptureNode;
class CellGoal;
class IG_TileMap;
class QCoreBtn;

/// The level screen: the background, the board, the goals, the moves and the score bar, and the layers on
/// which the board's effects are drawn. game::_lyGame points to it until it leaves the scene.
///
/// Loading it spends a life. It starts the level of CtlLevelData when it enters the scene.
class LyGame : public QCoreLayer {
public:
    /// Leaves the level for the map.
    static void backToMap();
    /// Leaves the level for the map, which then opens the pop-up of `level`.
    static void backToMapAndRetry(int level);
    /// Returns the number in the name of the level's background picture, which follows the map's pages.
    static int getBackgroundNumber(int level);

    LyGame();

    // ---- Effect layers, from back to front. They have the geometry of the board's layers. None is null.

    engine::Node* getLyEfxParticleBehind() const { return effectLayers_[0].get(); }
    engine::Node* getLyEfxCollectBehind() const { return effectLayers_[1].get(); }
    engine::Node* getLyEfxBehind() const { return effectLayers_[2].get(); }
    engine::Node* getLyEfxAOBehind() const { return effectLayers_[3].get(); }
    engine::Node* getLyEfxOOBehind() const { return effectLayers_[4].get(); }
    engine::Node* getLyScore() const { return effectLayers_[5].get(); }
    engine::Node* getLyEfx() const { return effectLayers_[6].get(); }
    engine::Node* getLyEfxTools() const { return effectLayers_[7].get(); }
    engine::Node* getLyEfxOOFront() const { return effectLayers_[8].get(); }
    engine::Node* getLyEfxAOFront() const { return effectLayers_[9].get(); }
    engine::Node* getLyEfxFront() const { return effectLayers_[10].get(); }
    engine::Node* getLyEfxParticleFront() const { return effectLayers_[11].get(); }
    engine::Node* getLyEfxCollectFront() const { return effectLayers_[12].get(); }

    // ---- The board and the boosters

    /// Returns the board, which the screen owns, or null if the scene has none.
    IG_TileMap* getTilemap() const;
    /// Returns the node that draws the board through screen effects.
    CaptureNode* getCaptureNode() const { return captureNode_.get(); }
    /// These lift the board over the screen's buttons and notices, and put it back.
    void lightTileMapForBoost();
    void returnTileMapForBoost();
    /// Fades out the shade that lies around the board while a booster is aimed.
    void boostUnselectClick() { iPlayAnim("boost out"); }

    // ---- Goals, moves and score

    /// Returns the cell of the goal with this index, or null if there is no such cell.
    CellGoal* getCellGoal(int index) const;
    /// Shows the moves that are left.
    void updateMove();
    /// Draws the eye to the moves label, with a copy of its number that swells and fades.
    void showStepLbEfx();
    /// These warn that ten or five moves are left.
    void playMoveLeft10Anim() { playMoveLeftAnim("moveLeft10"); }
    void playMoveLeft5Anim() { playMoveLeftAnim("moveLeft5"); }
    /// Returns the sprite of the score bar, or null if the scene has none.
    engine::Sprite* getSpScoreProgress() const { return getSprite("spScoreProgress"); }
    /// Lights star 1, 2 or 3 of the score bar.
    void onStarReach(int star);

    // ---- World positions

    engine::Vec2 getMoveLimitPosition() const { return getWorldPosition("lbMoveLimit"); }
    /// Where collected animals leave the screen.
    engine::Vec2 getLeftRemovePos() const { return getWorldPosition("leftRemoveNode"); }
    engine::Vec2 getRightRemovePos() const { return getWorldPosition("rightRemoveNode"); }
    /// Where items fly that no goal needs.
    engine::Vec2 getLeftFlyPos() const { return getWorldPosition("leftFlyNode"); }
    engine::Vec2 getRightFlyPos() const { return getWorldPosition("rightFlyNode"); }

    // ---- Shakes. They move a node around `home` and leave it there. All but nodeShake() set `*shaking`
    // while they run, and only the small one starts while it is set. The flag must live as long as the node.

    static void nodeShakeSmall(engine::Node* node, engine::Vec2 home, bool* shaking);
    static void nodeShake(engine::Node* node, engine::Vec2 home, const bool* shaking);
    static void nodeShakeBig(engine::Node* node, engine::Vec2 home, bool* shaking);
    static void nodeShakeV(engine::Node* node, engine::Vec2 home, bool* shaking);
    static void nodeShakeH(engine::Node* node, engine::Vec2 home, bool* shaking);

    /// These shake the whole screen.
    void tilemapShakeSmall() { nodeShakeSmall(this, homePosition_, &shaking_); }
    void tilemapShake() { nodeShake(this, homePosition_, &shaking_); }
    void tilemapShakeBig() { nodeShakeBig(this, homePosition_, &shaking_); }
    void tilemapShakeV() { nodeShakeV(this, homePosition_, &shaking_); }
    void tilemapShakeH() { nodeShakeH(this, homePosition_, &shaking_); }
    /// Runs a shake of the caller's own, and then puts the screen back in its place.
    void shakeWith(engine::FiniteTimeAction* shake);

    // ---- The end of the level

    /// Sets whether the settings button opens its dialog. Turning it off also closes that dialog and the quit
    /// confirmation.
    void enableSetting(bool enabled);
    /// Returns whether the settings or the booster bar's gift are open.
    bool hasDialog() const;
    /// Opens the win dialog.
    void onGameWin(int stars);
    /// Offers a revive, or else opens the lose dialog.
    void onGameLose(LoseKind kind);
    /// Offers a revive, and opens the lose dialog if it is declined. Returns false if the offer cannot be
    /// created.
    bool showRevive();
    /// Grants a revive, unless the level has had one: flies its moves to their label, and then resumes the
    /// level.
    void addStepCallback();
    /// Opens the lose dialog.
    void showGameLose();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void onExit() override;

private:
    void showBackground();
    void arrangeLayers();
    void stackBoard(int boardZ, int effectsZ);
    void onSettings(QCoreBtn* button);
    void resumeWithMoreMoves();
    void playMoveLeftAnim(const char* timeline);

    std::array<engine::RefPtr<engine::Node>, 13> effectLayers_;
    engine::WeakPtr<CaptureNode> captureNode_;
    /// Where the screen returns to after a shake.
    engine::Vec2 homePosition_;
    bool shaking_ = false;
    bool settingsEnabled_ = true;
};

class LyGameLoader : public SceneClassLoader<LyGame> {};
