#pragma once

#include <array>

#include "Classes/DarvCore/QCoreLayer.h"
#include "engine/base/RefPtr.h"

class CaptureNode;
class CellGoal;
enum class LoseKind;

/// The level's screen as the rules, the pieces and their effects know it: the layers that effects are drawn
/// on, and what the screen is told about the level. LyGame implements it.
///
/// game::_lyGame points to it.
class LevelScreen : public QCoreLayer {
public:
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

    /// Returns the node that draws the board through screen effects.
    virtual CaptureNode* getCaptureNode() const = 0;

    // ---- Goals, moves and score

    /// Returns the cell of the goal with this index, or null if there is no such cell.
    virtual CellGoal* getCellGoal(int index) const = 0;
    /// Shows the moves that are left.
    virtual void updateMove() = 0;
    /// These warn that ten or five moves are left.
    virtual void playMoveLeft10Anim() = 0;
    virtual void playMoveLeft5Anim() = 0;
    /// Returns the sprite of the score bar, or null if the scene has none.
    virtual engine::Sprite* getSpScoreProgress() const = 0;
    /// Lights star 1, 2 or 3 of the score bar.
    virtual void onStarReach(int star) = 0;

    // ---- World positions

    virtual engine::Vec2 getMoveLimitPosition() const = 0;
    /// Where collected animals leave the screen.
    virtual engine::Vec2 getLeftRemovePos() const = 0;
    virtual engine::Vec2 getRightRemovePos() const = 0;
    /// Where items fly that no goal needs.
    virtual engine::Vec2 getLeftFlyPos() const = 0;
    virtual engine::Vec2 getRightFlyPos() const = 0;

    // ---- Shakes of the whole screen

    virtual void tilemapShakeSmall() = 0;
    virtual void tilemapShake() = 0;
    /// Runs a shake of the caller's own, and then puts the screen back in its place.
    virtual void shakeWith(engine::FiniteTimeAction* shake) = 0;

    // ---- The course of the level

    /// Called when the board has come to rest. Shows the step of the tutorial that waits for that.
    virtual void onBoardAtRest() = 0;
    /// Takes the boosters away for the rest of the level.
    virtual void quitGameTools() = 0;
    /// Sets whether the settings button opens its dialog. Turning it off also closes that dialog and the quit
    /// confirmation.
    virtual void enableSetting(bool enabled) = 0;
    /// Stores the win, for 1 to 3 stars. Called once, before the win is celebrated.
    virtual void recordWin(int score, int stars) = 0;
    /// Reports the win that recordWin() has stored, and opens the win dialog.
    virtual void onGameWin(int stars) = 0;
    /// Offers a revive, or else opens the lose dialog.
    virtual void onGameLose(LoseKind kind) = 0;

protected:
    std::array<engine::RefPtr<engine::Node>, 13> effectLayers_;
};
