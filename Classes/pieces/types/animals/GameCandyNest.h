#pragma once

#include <array>
#include <string>
#include <vector>

#include "Classes/pieces/FigureCandy.h"

/// A nest of 2 x 2 cells with three to five birds, as its data word says, each in another colour. A clear
/// beside it frees the bird of its colour, and an effect frees the last one. The nest goes with the last
/// bird.
class GameCandyNest : public FigureCandy {
public:
    GameCandyNest();

    /// These return the bird that is leaving, while its goal is being counted.
    QCoreSpine* getSpine() const override { return birds_[beatColor_].get(); }
    CANDY_COLOR getBeatColor() const { return beatColor_; }
    /// Returns whether a clear of that colour beside the nest frees a bird now. If so, the next such hit
    /// frees that bird.
    bool canBeatColor(CANDY_COLOR color);
    void candyShake(const Cell& cell) override { onTap(cell); }

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool takesNeighborHit(const GameCandy& dying, const Cell& cell) override;
    void addBird(CANDY_COLOR color, float scale);
    void playBoth(const char* animation);
    /// Returns the colours of the birds that are in the nest, in ascending order.
    std::vector<CANDY_COLOR> getColors() const;
    /// Moves the birds to the seats for their number.
    void currectPos(float seconds);
    void fallApart();

    /// By colour; null where there is none.
    std::array<engine::WeakPtr<Figure>, CANDY_COLOR_PINK + 1> birds_;
    /// The front of the nest, which is drawn over the birds.
    engine::WeakPtr<Figure> rim_;
    CANDY_COLOR beatColor_ = CANDY_COLOR_NONE;
};
