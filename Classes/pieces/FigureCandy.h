#pragma once

#include <string>

#include "Classes/pieces/Figure.h"
#include "Classes/pieces/GameCandy.h"

/// A piece that is drawn by a figure. Whenever an animation ends, the figure returns to the piece's idle.
class FigureCandy : public GameCandy {
public:
    QCoreSpine* getSpine() const override { return figure_.get(); }
    /// Calls onTap() if the piece is at rest.
    void candyShake(const Cell& cell) override;

protected:
    using GameCandy::GameCandy;

    /// Returns the animation that the piece plays while nothing happens to it.
    virtual std::string getIdle() const = 0;
    /// Called when an animation has ended. Returns the one to play next, which is the idle by default. An
    /// empty name holds the last pose.
    virtual std::string onAnimationEnded(const std::string& /*ended*/) { return getIdle(); }
    /// Answers a tap on one of the piece's cells.
    virtual void onTap(const Cell& cell) = 0;

    /// Gives the piece its figure, in the centre of its cells, and starts the idle. See Figure::create().
    void showFigure(const std::string& name, const std::string& atlas, float scale = 1);
    /// Works like showFigure(), for a figure that makes an entrance: at the start of a level it is blank
    /// until the piece has faded in, and then plays "debut".
    void showDebutFigure(const std::string& name, const std::string& atlas, float scale = 1);
    /// Adds a further figure in the centre of the piece's cells, which the piece owns and animates itself.
    Figure* addFigure(const std::string& name, const std::string& atlas, float scale = 1);

    /// Returns the figure, or null if the piece has none or a collect flight has destroyed it.
    Figure* getFigure() const { return figure_.get(); }
    /// Plays the animation once on the figure, if the piece has one.
    void play(const std::string& animation);

    void onEntered() override;

private:
    void setFigure(Figure* figure);

    engine::WeakPtr<Figure> figure_;
    bool debutPending_ = false;
};
