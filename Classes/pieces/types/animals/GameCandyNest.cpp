/*
 * Shows a nest with one bird per colour and lets each hit free the bird of the matching colour.
 * canBeatColor checks a colour and stores it in beatColor_, and beatSelf then uses it to remove
 * that bird. After a short hold the remaining birds move to new seats, or the empty nest falls
 * apart. birds_ is indexed by colour, and an empty entry means that the bird is gone or never was.
 */
#include "Classes/pieces/types/animals/GameCandyNest.h"

#include <utility>

#include "Classes/board/CtlWinCondition.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/Variants.h"
#include "engine/actions/ActionTransform.h"

using namespace engine;

namespace {

constexpr char atlas[] = "Candy_Init_bird";

struct Seat {
    Vec2 position;
    int zOrder;
};
/// For one to five birds, in the order of their colours.
constexpr Seat seats[5][5] = {
    {{{45, 15}, 2}},
    {{{19, 15}, 2}, {{71, 15}, 3}},
    {{{45, 55}, 2}, {{19, 15}, 3}, {{71, 15}, 4}},
    {{{17, 55}, 2}, {{73, 55}, 3}, {{23, 15}, 4}, {{67, 15}, 5}},
    {{{45, 15}, 6}, {{75, 33}, 5}, {{25, 65}, 2}, {{65, 65}, 3}, {{15, 33}, 4}},
};
// Above the highest seat, 6, so that the rim covers all the birds.
constexpr int rimZOrder = 7;

constexpr int fewestBirds = 3;
constexpr int usualBirds = 4;
/// For three to five birds.
constexpr float birdScales[] = {1.4f, 1.3f, 1.25f};

// In seconds.
constexpr float flutterDelay = 0.05f;
constexpr float songDelay = 0.4f;
constexpr float tapSongDelay = 0.3f;
constexpr float hitSeconds = 1.0f / 3;
constexpr float moveSeconds = 0.5f;
constexpr float crashDelay = 1.0f / 12;
constexpr float hideDelay = 1.0f / 6;

std::string prefixOf(CANDY_COLOR color) {
    return "init_" + std::to_string(color) + "_";
}

}  // namespace

GameCandyNest::GameCandyNest() : FigureCandy({.side = 2, .goal = WIN_CANDY_NEST}) {}

void GameCandyNest::initUI() {
    // Only 3 to 5 birds have a scale of their own. Any other value gives 4 birds at scale 1, and
    // valid has to be read before data_ is replaced.
    const bool valid = data_ >= fewestBirds && data_ <= std::ssize(seats);
    if (!valid)
        data_ = usualBirds;
    showFigure("nest", atlas);
    for (int color = CANDY_COLOR_RED; color <= data_; color++)
        addBird(static_cast<CANDY_COLOR>(color), valid ? birdScales[data_ - fewestBirds] : 1);
    // Zero seconds puts the birds straight onto their seats, without a move.
    currectPos(0);
    rim_ = addFigure("nest_top", atlas);
    rim_->setLocalZOrder(rimZOrder);
    rim_->followWith(this, [this](const std::string& ended) { return onAnimationEnded(ended); });
    rim_->play(getIdle());
}

void GameCandyNest::addBird(CANDY_COLOR color, float scale) {
    const auto idle = [color](const std::string&) { return variantOf(prefixOf(color), 5); };
    birds_[color] = addFigure("bird", atlas, scale);
    birds_[color]->followWith(this, idle);
    birds_[color]->play(idle({}));
}

std::vector<CANDY_COLOR> GameCandyNest::getColors() const {
    std::vector<CANDY_COLOR> colors;
    // Going by index returns the colours in rising order, which is the order of the seats.
    for (size_t color = 0; color < birds_.size(); color++) {
        if (birds_[color])
            colors.push_back(static_cast<CANDY_COLOR>(color));
    }
    return colors;
}

void GameCandyNest::currectPos(float seconds) {
    const std::vector<CANDY_COLOR> colors = getColors();
    for (size_t i = 0; i < colors.size(); i++) {
        // The row is the number of birds less one: with three left, the second bird takes
        // seats[2][1]. With none left the loop does not run, so the index never drops below zero.
        const Seat& seat = seats[colors.size() - 1][i];
        Figure* const bird = birds_[colors[i]].get();
        bird->setLocalZOrder(seat.zOrder);
        if (seconds > 0) {
            bird->play(variantOf(prefixOf(colors[i]), 2));
            // Ends an earlier move that may still be running, which would pull the bird towards
            // its old seat.
            bird->stopAllActions();
            bird->runAction(MoveTo::create(seconds, seat.position));
        } else {
            bird->setPosition(seat.position);
        }
    }
}

void GameCandyNest::playBoth(const char* animation) {
    play(animation);
    rim_->play(animation);
}

std::string GameCandyNest::getIdle() const {
    return "normal";
}

void GameCandyNest::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(rustle);
    playBoth("tap");
    for (const CANDY_COLOR color : getColors()) {
        birds_[color]->play(variantOf(prefixOf(color) + "tap_", 3));
        playHitSound("sound_candy_bird_ring_2.mp3", tapSongDelay);
    }
}

// ---- Hits

bool GameCandyNest::canBeatColor(CANDY_COLOR color) {
    // A nest that is still busy with a hit refuses the next one, as does one whose bird of that
    // colour has gone.
    if (!isAtRest() || !isOrdinaryColor(color) || !birds_[color])
        return false;
    beatColor_ = color;
    return true;
}

bool GameCandyNest::takesNeighborHit(const GameCandy& dying, const Cell& /*cell*/) {
    return canBeatColor(dying.getColor());
}

void GameCandyNest::beatSelf(bool delayed) {
    // A delayed hit takes the last colour still in the nest: of birds 1, 2 and 4 it frees 4.
    if (const std::vector<CANDY_COLOR> colors = getColors(); delayed && !colors.empty())
        beatColor_ = colors.back();
    if (!birds_[beatColor_])
        return;
    playHitSound("sound_die_candy_bird.mp3", flutterDelay);
    playHitSound("sound_candy_bird_ring_1.mp3", songDelay);
    playBoth("beat");
    birds_[beatColor_]->stopAllActions();
    // The check runs while beatColor_ still names the bird and the bird is still in its place, as
    // the next line clears both.
    CtlWinCondition::getInstance()->checkCandyCondition(this, true);
    birds_[std::exchange(beatColor_, CANDY_COLOR_NONE)] = nullptr;

    // The cells stay held until the callback below either releases them or starts the removal.
    holdCells();
    after(hitSeconds, "GameCandy_dead", [this] {
        // The bird has already been taken out, so an empty list means that this hit freed the last
        // one.
        if (getColors().empty()) {
            fallApart();
        } else {
            releaseCellsAfterHit();
            currectPos(moveSeconds);
        }
    });
}

void GameCandyNest::fallApart() {
    playHitSound("sound_die_candy_nest.mp3", crashDelay);
    showImpact("efx_die_Candy_NestBig");
    // The nest is hidden after 1/6 of a second, under the impact effect, and removed after 1/3.
    after(hideDelay, "GameCandy_dead_unvisible", [this] { setVisible(false); });
    removeAndChangeGridState(hitSeconds);
}
