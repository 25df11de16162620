#pragma once

#include <string>
#include <vector>

#include "Classes/pieces/FigureCandy.h"

/// A cage that stays where it is. The first hit lets its animal, whose kind is the data word, leap onto a
/// plain piece higher up. The cages go together once all are empty.
class GameCandyCage : public FigureCandy {
public:
    GameCandyCage();

    void setCandyZOrder() override { setLocalZOrder(getRowZOrder() + 1); }
    bool waitsInVain() const override;
    bool ignoresHits() const override { return !hasAnimal_; }
    void discard() override;

    /// Returns whether the animal is still in the cage.
    bool hasFilbert() const { return hasAnimal_; }
    /// Returns the animal, or null once it has been let out.
    Figure* getFilbert() const { return hasAnimal_ ? animal_.get() : nullptr; }

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool takesNeighborHit(const GameCandy& /*dying*/, const Cell& /*cell*/) override { return hasAnimal_; }
    /// Plays the animation on the back and the front of the cage.
    void playBoth(const std::string& animation);
    /// Returns the ending of the names of the idle and the tap.
    std::string getPose() const;
    void turnLid();
    /// Lets the animal leap. Returns false if it has nowhere to land yet.
    bool filbertFly();
    std::vector<GameCandy*> findTargets() const;
    GameCandy* findFlyCandy() const;
    /// Returns false if that has to be tried again, because an animal is still on its way.
    static bool removeAllCage();
    void removeCage();

    engine::WeakPtr<Figure> animal_;
    engine::WeakPtr<Figure> lid_;
    bool hasAnimal_ = true;
    bool lidOpen_ = true;
    /// An open lid has two poses; this is the ending of their names.
    std::string variant_;
    /// Whether CtlCandyFilbert has taken the animal off those that are still to come.
    bool booked_ = false;
};
