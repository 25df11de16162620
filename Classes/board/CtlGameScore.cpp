/*
 * Books points at once, but lets the shown score catch up in timer ticks. addScore() starts the
 * tick on the board view, update() advances the shown score and ends the tick when nothing is left
 * to catch up, and updateStar() derives the stars and the bar from it. init() reads the level data
 * and the level screen, so both must be ready.
 */
#include "Classes/board/CtlGameScore.h"

#include <algorithm>
#include <fstream>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/UIUtil.h"
#include "Classes/game/game.h"
#include "engine/sprite/ProgressTimer.h"

namespace {

constexpr char tickKey[] = "SCHEDULE_KEY_UPDATE_SCORE_LABEL";
constexpr float tickSeconds = 0.01f;
constexpr int ticksToCatchUp = 30;

/// Where the bar stands with no, one and two stars, and just before the third, in percent.
constexpr float barMarks[] = {0, 30, 80, 99};

}  // namespace

void CtlGameScore::init() {
    *this = {};
    targets_ = CtlLevelData::getInstance()->getScoreTargets();
    if (engine::Sprite* const sprite = game::_lyGame->getSpScoreProgress())
        bar_ = UIUtil::createCCProgressTimeFromCCSprite(sprite, {{0, 0}, {1, 0}, false, 1});
}

void CtlGameScore::exit() {
    if (game::_IG_TileMap)
        game::_IG_TileMap->unschedule(tickKey);
}

void CtlGameScore::addScore(int amount) {
    // Read before the score changes, because a tick that is already running only needs a new step.
    const bool catchingUp = shownScore_ < score_;
    score_ += amount;
    // A gap of 300 gives a step of 11, which closes it in 28 ticks. The 1 keeps gaps below 30 from
    // giving a step of 0.
    step_ = (score_ - shownScore_) / ticksToCatchUp + 1;
    if (!catchingUp && shownScore_ < score_)
        game::_IG_TileMap->schedule([this](float) { update(); }, tickSeconds, tickKey);
}

int CtlGameScore::getStarOf(int score) const {
    const auto reached = static_cast<float>(score);
    // The first target is not tested, so a score below it still gives 1.
    return reached >= targets_[2] ? 3 : reached >= targets_[1] ? 2 : 1;
}

void CtlGameScore::update() {
    shownScore_ = std::min(shownScore_ + step_, score_);
    if (shownScore_ == score_)
        game::_IG_TileMap->unschedule(tickKey);
    updateStar();
}

void CtlGameScore::updateStar() {
    const auto shown = static_cast<float>(shownScore_);
    // One step can pass several targets; each star is then reported in turn.
    while (shownStars_ < 3 && shown >= targets_[shownStars_])
        game::_lyGame->onStarReach(++shownStars_);

    float percent = 100;
    if (shownStars_ < 3) {
        const float from = shownStars_ > 0 ? targets_[shownStars_ - 1] : 0;
        // With targets of 1000 and 2000 for the first two stars, a shown score of 1500 is half
        // way, so the bar stands at 30 + 0.5 * 50 = 55 percent.
        const float share = (shown - from) / (targets_[shownStars_] - from);
        percent = barMarks[shownStars_] + share * (barMarks[shownStars_ + 1] - barMarks[shownStars_]);
    }
    if (bar_)
        bar_->setPercentage(percent);
}

void CtlGameScore::logScore() const {
    std::ofstream("../Resources/gameScores.txt ", std::ios::app)
        << "**********" << CtlLevelData::getInstance()->getLvId() << ":" << shownScore_
        << "  useMoves:" << CtlMoveLimit::getInstance()->getUseMoveLimit() << "\n";
}
