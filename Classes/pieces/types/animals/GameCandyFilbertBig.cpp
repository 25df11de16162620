/*
 * Gives the 2 x 2 animal its goal, sounds and stomp timing by kind, and leaves the stomp itself to
 * BlockAnimal. beatSelf asks rearUp to start it; if the hit is put off, playJumpAnim replays it
 * through doDelayBeat.
 */
#include "Classes/pieces/types/animals/GameCandyFilbertBig.h"

#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/controllers/CtlCandyFilbertBig.h"

namespace {

constexpr float figureScale = 0.85f;

// In seconds.
constexpr float holdSeconds = 1.0f / 12;
constexpr float monkeyTapDelay = 7.0f / 60;
constexpr float monkeyGruntDelay = 0.2f;

struct Kind {
    WIN_CANDY goal;
    float stompDelay;
};
constexpr Kind firstPenguin{WIN_CANDY_DROP_BIG_1, 19.0f / 15};
constexpr Kind monkey{WIN_CANDY_DROP_BIG_2, 1.3f};
constexpr Kind secondPenguin{WIN_CANDY_DROP_BIG_3, 41.0f / 30};

const Kind& kindOf(int data) {
    // Every value other than 1 and 2 falls to the last kind.
    return data == 1 ? firstPenguin : data == 2 ? monkey : secondPenguin;
}

}  // namespace

GameCandyFilbertBig::GameCandyFilbertBig()
    : BlockAnimal({.drops = true, .jumps = true, .side = 2, .score = 1000}) {}

void GameCandyFilbertBig::initUI() {
    traits_.goal = kindOf(data_).goal;
    CtlCandyFilbertBig::getInstance()->registerCandy(this);
    showDebutFigure("panda", "panda", figureScale);
}

std::string GameCandyFilbertBig::onAnimationEnded(const std::string& ended) {
    // The grunt is timed from the end of the rearing animation, just as the base class goes on to
    // "hit".
    if (isMonkey() && ended.starts_with("beat_"))
        playHitSound("sound_candy_filbert_beat_monkey_2.mp3", monkeyGruntDelay);
    return BlockAnimal::onAnimationEnded(ended);
}

void GameCandyFilbertBig::onTap(const Cell& cell) {
    play(getTapAnimation(cell));
    if (isMonkey())
        playHitSound("sound_candy_filbert_tap_monkey.mp3", monkeyTapDelay);
    else
        QQplaySoundEffect("sound_candy_filbert_tap_penguin.mp3");
}

void GameCandyFilbertBig::beatSelf(bool /*delayed*/) {
    // A hit that is put off makes no sound until it is replayed and the animal really rears up.
    if (rearUp(holdSeconds, kindOf(data_).stompDelay))
        QQplaySoundEffect(isMonkey() ? "sound_candy_filbert_beat_monkey_1.mp3"
                                     : "sound_candy_filbert_beat_penguin.mp3");
}

void GameCandyFilbertBig::playJumpAnim() {
    // The replayed hit takes the place of the landing animation and sound.
    if (hasPendingHit()) {
        doDelayBeat();
        return;
    }
    // Playing "down" now would cut off the rearing animation before the stomp.
    if (!isRearing())
        play("down");
    QQplaySoundEffect("sound_candy_filbert_big_fall.mp3");
}
