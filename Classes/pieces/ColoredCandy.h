#pragma once

#include <string>

#include "Classes/pieces/GameCandy.h"

namespace engine {
class Sprite;
}

class QCoreLayer;

/// What the plain piece and the clock share: they form groups by colour, flash in a hint, fly into the
/// special piece that their group leaves, and burst when they die.
class ColoredCandy : public GameCandy {
public:
    /// Returns the name of the frame that shows the piece now.
    virtual std::string getPicture() const = 0;
    /// Returns the name of the frame for its flash in a hint.
    std::string getPngTipName() const;

    /// Flashes the piece three times.
    void tipAnim();
    void tipAnimStop();

    /// Sends a picture of the piece into the cell where its group leaves a special piece.
    void mergeAnim(const Cell& target);
    /// Prepares the death of a piece whose group leaves a special piece. It has no effect of its own, unless
    /// the group feeds a monster and this piece is not among those that are thrown.
    void setMergeToSpe(bool feedsMonster) { setIgnoreDeadEfx(!feedsMonster || terms_.thrownAtMonster); }

    void setWaitForDeadForSpe() override;

    /// Returns the sprite that shows them, or null if the piece has none.
    engine::Sprite* getSpriteObject() const;

protected:
    /// The frames are larger than a cell, but for those of the hint's flash.
    static constexpr float pictureScale = 0.75f;
    /// The usual time between the piece's death and its removal.
    static constexpr float burstSeconds = 0.1f;
    static constexpr int burstZOrder = 118;

    ColoredCandy();

    /// Makes `look` the piece's child. `sprite` is the node in it that shows getPicture(); it may be `look`
    /// itself, or null.
    void setLook(engine::Node* look, engine::Sprite* sprite);
    /// Shows getPicture(), or its flash.
    void showPicture(bool flash = false);
    /// Runs the first steps of the piece's death, up to the hits on its neighbours.
    void dieAndHitNeighbors();
    /// Plays `burst` in the piece's cell. It may be null.
    void playBurst(QCoreLayer* burst);

private:
    engine::WeakPtr<engine::Node> look_;
    engine::WeakPtr<engine::Sprite> sprite_;
    bool flashing_ = false;
};
