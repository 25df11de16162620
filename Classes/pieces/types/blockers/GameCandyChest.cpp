/*
 * The box runs two cycles of three: the hits since the last payment choose the animation, sound
 * and delay, and the data word gives the coins that are shown. A hit holds the cells, plays its
 * animation on both figures and pays if it is the third. The shown number changes only when the
 * delay is over, and then the cells are released.
 */
#include "Classes/pieces/types/blockers/GameCandyChest.h"

#include <utility>

#include "Classes/board/CtlWinCondition.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/controllers/CtlCandyChest.h"

namespace {

constexpr int coins = 3;
constexpr float figureScale = 1.03f;
constexpr float lidSoundDelay = 0.3f;
constexpr int soundIntervalMs = 10;
// The colour is the index here, so the order must follow the colour numbers.
constexpr const char* colorNames[] = {"_all", "_red", "_yellow", "_blue", "_green", "_purple", "_pink"};

struct Hit {
    const char* animation;
    const char* sound;
    float seconds;
};
// The entries are indexed by the hits since the last payment, so the last one belongs to the hit
// that pays.
constexpr Hit hits[coins] = {
    {"normal_3to2", "sound_candy_coin.mp3", 0.5f},
    {"normal_2to1", "sound_candy_coin.mp3", 0.5f},
    {"goal", "sound_candy_coin_fly.mp3", 7.0f / 3},
};

/// What follows an animation, where that is not the idle for the coins that are shown.
constexpr std::pair<const char*, const char*> sequels[] = {{"goal", "normal_1to3"},
                                                           {"normal_1to3", "normal_3"},
                                                           {"normal_3to2", "normal_2"},
                                                           {"normal_2to1", "normal_1"}};

}  // namespace

bool GameCandyChest::isCoinEnough() {
    // With two coins left to collect the box already ignores hits, since it pays three at a time.
    return CtlWinCondition::getInstance()->getRemaining(WIN_CANDY_COIN) < coins;
}

GameCandyChest::GameCandyChest()
    : FigureCandy({.keepsColor = true,
                   .fixed = true,
                   .side = 2,
                   .neighborRule = NeighborRule::SameColor,
                   .goal = WIN_CANDY_COIN}) {}

void GameCandyChest::initUI() {
    CtlCandyChest::getInstance()->registerCandy(this);
    showFigure("goldbox", "goldbox", figureScale);
    overlay_ = addFigure("goldbox_OO", "goldbox", figureScale);
    // The overlay asks getNextAnimation() directly and not onAnimationEnded(), so the sound of the
    // closing lid is not started twice.
    overlay_->followWith(this, [this](const std::string& ended) { return getNextAnimation(ended); });
    overlay_->play(getIdle());
}

int GameCandyChest::getRealNum() const {
    // This is not zero only when the next hit is the third.
    return hits_ == coins - 1 ? coins : 0;
}

// ---- Looks

const char* GameCandyChest::getAnimName() const {
    return colorNames[isOrdinaryColor(color_) ? color_ : CANDY_COLOR_NONE];
}

void GameCandyChest::playBoth(const std::string& animation) {
    play(animation + getAnimName());
    overlay_->play(animation + getAnimName());
}

std::string GameCandyChest::getNextAnimation(const std::string& ended) const {
    // Names end in the colour, so only their beginning is compared: "goal_red" leads to
    // "normal_1to3_red" and then to "normal_3_red". The idle that follows a hit is thus right even
    // if the timer has not changed the data word yet.
    for (const auto& [first, next] : sequels) {
        if (ended.starts_with(first))
            return std::string(next) + getAnimName();
    }
    return getIdle();
}

std::string GameCandyChest::getIdle() const {
    return "normal_" + std::to_string(data_) + getAnimName();
}

std::string GameCandyChest::onAnimationEnded(const std::string& ended) {
    if (ended.starts_with("goal"))
        CtlAudioMgr::getInstance()->playEffectForDelay("sound_candy_chest_close.mp3", soundIntervalMs,
                                                       lidSoundDelay);
    return getNextAnimation(ended);
}

void GameCandyChest::onTap(const Cell& /*cell*/) {
    playBoth("tap_" + std::to_string(data_));
    QQplaySoundEffect(data_ == coins ? "sound_candy_chest.mp3" : "sound_candy_coin.mp3");
}

// ---- Hits

void GameCandyChest::beatSelf(bool /*delayed*/) {
    if (ignoresHits())
        return;
    const Hit& hit = hits[hits_];
    CtlAudioMgr::getInstance()->playEffect(hit.sound, soundIntervalMs);
    playBoth(hit.animation);
    // The payment must come before the counter moves on, because getRealNum() depends on it.
    if (getRealNum() > 0)
        CtlWinCondition::getInstance()->checkCandyCondition(this, true);
    hits_ = (hits_ + 1) % coins;

    holdCells();
    after(hit.seconds, "GameCandy_dead", [this] {
        // The coins shown go from 3 to 2 to 1 and back to 3.
        data_ = data_ > 1 ? data_ - 1 : coins;
        releaseCellsAfterHit();
    });
}
