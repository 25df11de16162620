#pragma once

#include <array>

#include "Classes/game/Singleton.h"
#include "engine/base/WeakPtr.h"

namespace engine {
class ProgressTimer;
}

/// Keeps the level's score. The level screen's score bar follows it in small steps, and lights each star
/// that it passes.
class CtlGameScore : public Singleton<CtlGameScore> {
public:
    /// Returns the score of `count` plain pieces that are cleared together.
    static constexpr int scoreOfGroup(int count) { return (30 * count + 20) * count; }

    /// Starts at 0, with the star targets of CtlLevelData and the bar of the level screen.
    void init();
    void exit();

    void addScore(int amount);
    int getScore() const { return score_; }
    /// Returns the stars that the score earns if the level is won: at least 1, and at most 3.
    int getStar() const { return getStarOf(score_); }
    /// Returns the stars of another score in this level.
    int getStarOf(int score) const;

    /// Appends the shown score and the moves made to a developer's file, for tuning the star targets.
    void logScore() const;

private:
    void update();
    void updateStar();

    int score_ = 0;
    /// The score that the bar shows, and how much it grows with each tick.
    int shownScore_ = 0;
    int step_ = 0;
    /// The stars that the bar has passed.
    int shownStars_ = 0;
    /// The scores for one, two and three stars.
    std::array<float, 3> targets_{};
    engine::WeakPtr<engine::ProgressTimer> bar_;
};
