#pragma once

#include <string>
#include <vector>

#include "Classes/pieces/FigureCandy.h"

/// A stage of 2 x 2 cells with four ghosts. Each hit of an effect sends one to the goal, and the stage goes
/// with the last.
class GameCandyPiggyBig : public FigureCandy {
public:
    GameCandyPiggyBig();

    /// Returns the ghost that is next to leave.
    QCoreSpine* getSpine() const override { return ghosts_.empty() ? nullptr : ghosts_.back().get(); }

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void collapse();

    /// The ghosts on the stage. They leave from the back.
    std::vector<engine::WeakPtr<Figure>> ghosts_;
};
