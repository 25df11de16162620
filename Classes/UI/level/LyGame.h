#pragma once

#include <optional>

#include "Classes/UI/dialogs/LyGameLose.h"
#include "Classes/UI/dialogs/LyGameWin.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/pieces/CandyType.h"
#include "engine/base/RefVector.h"

class CaptureNode;
class IG_TileMap;
class QCoreBtn;

/// The level screen: the background, the board, the goals, the moves and the score bar, and the layers on
/// which the board's effects are drawn. game::_lyGame points to it until it leaves the scene.
///
/// Loading it spends a life. It starts the level of CtlLevelData when it enters the scene. A level that is
/// neither won nor lost when it leaves the scene counts as quit.
class LyGame : public LevelScreen {
public:
    /// Leaves the level for the map.
    static void backToMap();
    /// Leaves the level for the map, which then opens the pop-up of `level`.
    static void backToMapAndRetry(int level);
    /// Returns the number in the name of the level's background picture, which follows the map's pages.
    static int getBackgroundNumber(int level);

    /// Returns the screen of the running level, which game::_lyGame points to, or null if none runs.
    static LyGame* getRunning();

    LyGame();

    // ---- The board and the boosters

    /// Returns the board, which the screen owns, or null if the scene has none.
    IG_TileMap* getTilemap() const;
    CaptureNode* getCaptureNode() const override { return captureNode_.get(); }
    /// These lift the board over the screen's buttons and notices, and put it back.
    void lightTileMapForBoost();
    void returnTileMapForBoost();
    /// Fades out the shade that lies around the board while a booster is aimed.
    void boostUnselectClick() { iPlayAnim("boost out"); }

    // ---- Goals, moves and score

    CellGoal* getCellGoal(int index) const override;
    void updateMove() override;
    /// Draws the eye to the moves label, with a copy of its number that swells and fades.
    void showStepLbEfx();
    void playMoveLeft10Anim() override { playMoveLeftAnim("moveLeft10"); }
    void playMoveLeft5Anim() override { playMoveLeftAnim("moveLeft5"); }
    engine::Sprite* getSpScoreProgress() const override { return getSprite("spScoreProgress"); }
    void onStarReach(int star) override;

    // ---- World positions

    engine::Vec2 getMoveLimitPosition() const override { return getWorldPosition("lbMoveLimit"); }
    engine::Vec2 getLeftRemovePos() const override { return getWorldPosition("leftRemoveNode"); }
    engine::Vec2 getRightRemovePos() const override { return getWorldPosition("rightRemoveNode"); }
    engine::Vec2 getLeftFlyPos() const override { return getWorldPosition("leftFlyNode"); }
    engine::Vec2 getRightFlyPos() const override { return getWorldPosition("rightFlyNode"); }

    // ---- Shakes. They move a node around `home` and leave it there. All but nodeShake() set `*shaking`
    // while they run, and only the small one starts while it is set. The flag must live as long as the node.

    static void nodeShakeSmall(engine::Node* node, engine::Vec2 home, bool* shaking);
    static void nodeShake(engine::Node* node, engine::Vec2 home, const bool* shaking);
    static void nodeShakeBig(engine::Node* node, engine::Vec2 home, bool* shaking);
    static void nodeShakeV(engine::Node* node, engine::Vec2 home, bool* shaking);
    static void nodeShakeH(engine::Node* node, engine::Vec2 home, bool* shaking);

    /// These shake the whole screen.
    void tilemapShakeSmall() override { nodeShakeSmall(this, homePosition_, &shaking_); }
    void tilemapShake() override { nodeShake(this, homePosition_, &shaking_); }
    void tilemapShakeBig() { nodeShakeBig(this, homePosition_, &shaking_); }
    void tilemapShakeV() { nodeShakeV(this, homePosition_, &shaking_); }
    void tilemapShakeH() { nodeShakeH(this, homePosition_, &shaking_); }
    void shakeWith(engine::FiniteTimeAction* shake) override;

    // ---- The course of the level

    void onBoardAtRest() override;
    void quitGameTools() override;
    void enableSetting(bool enabled) override;
    /// Returns whether the settings, a dialog that has followed them, or the booster bar's gift is open.
    bool hasDialog() const;
    void recordWin(int score, int stars) override;
    void onGameWin(int stars) override;
    void onGameLose(LoseKind kind) override;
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
    struct Win {
        int score;
        int stars;
    };

    /// Reports the win that recordWin() has stored, once.
    void reportWin();
    static void recordQuit();
    /// Returns whether a loss for want of moves may be followed by the revive offer.
    static bool allowsRevive();
    void showBackground();
    void arrangeLayers();
    /// Loads the dialogs, the tutorial and the further kinds of pieces of the level, which would otherwise
    /// stop the game when they appear.
    void loadWhatComesLater();
    void loadPiece(CANDY_TYPE type, CANDY_COLOR color, int data);
    void stackBoard(int boardZ, int effectsZ);
    void onSettings(QCoreBtn* button);
    void resumeWithMoreMoves();
    void playMoveLeftAnim(const char* timeline);

    engine::WeakPtr<CaptureNode> captureNode_;
    /// These wait here until the level ends.
    engine::RefPtr<LyGameWin> winDialog_;
    engine::RefPtr<LyGameLose> loseDialog_;
    /// Waits here until the player pauses for the first time.
    engine::RefPtr<engine::Node> settings_;
    /// The pause dialogs, and the looks of the pieces that can come in later. Further ones share what these
    /// have loaded.
    engine::RefVector<engine::Node> laterLooks_;
    /// A win that is being celebrated. The level ends with its dialog.
    std::optional<Win> unreportedWin_;
    /// A video for the revive offer was missing, and has been asked for.
    bool videoRequested_ = false;
    /// Where the screen returns to after a shake.
    engine::Vec2 homePosition_;
    bool shaking_ = false;
    bool settingsEnabled_ = true;
};

class LyGameLoader : public SceneClassLoader<LyGame> {};
