/*
 * Runs a falling animal that hits only startle and that collect takes off the board. data_ is its
 * kind, which chooses its goal, figure and voice. initUI books the animal with CtlCandyFilbert,
 * and discard gives that booking back.
 */
#include "Classes/pieces/types/animals/GameCandyFilbert.h"

#include <utility>

#include "Classes/effects/BoardEffects.h"
#include "Classes/pieces/TypeLists.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyFilbert.h"

namespace {

struct Voice {
    const char* sound;
    /// In seconds, by cause.
    float delays[3];
};
/// The kinds from 5 on share these.
constexpr Voice voices[] = {
    {"sound_candy_filbert_tap_dog.mp3", {0, 0, 0}},
    {"sound_candy_filbert_tap_chick.mp3", {0, 0, 0.25f}},
    {"sound_candy_filbert_tap_cow.mp3", {0, 0, 0}},
    {"sound_candy_filbert_tap_leopard.mp3", {0, 7.0f / 30, 0.4f}},
};

constexpr float figureScale = 1.2f;
constexpr float exitSeconds = 0.3f;

}  // namespace

WIN_CANDY GameCandyFilbert::getGoalOfKind(int kind) {
    // Kind 0, negative kinds and those past the table give WIN_CANDY_NONE, which playVoice also
    // uses as its range check.
    return kind >= 1 && kind < std::ssize(WIN_CANDY_DROP) ? WIN_CANDY_DROP[kind] : WIN_CANDY_NONE;
}

void GameCandyFilbert::playVoice(int kind, Cause cause) {
    if (getGoalOfKind(kind) == WIN_CANDY_NONE)
        return;
    // Kinds 1 to 4 take entries 0 to 3, and kind 5 starts over at entry 0. The check above keeps
    // the index from going negative.
    const Voice& voice = voices[(kind - 1) % std::ssize(voices)];
    // The order of Cause must match that of the delays: the second voice waits 0.25 seconds for a
    // tap only.
    playHitSound(voice.sound, voice.delays[static_cast<int>(cause)]);
}

GameCandyFilbert::GameCandyFilbert()
    : FigureCandy({.drops = true, .jumps = true, .releasesCell = true, .score = 1000}) {}

void GameCandyFilbert::initUI() {
    // The goal depends on data_, so it is set here and not among the constructor's traits.
    traits_.goal = getGoalOfKind(data_);
    booked_ = !isFake() && CtlCandyFilbert::getInstance()->createFilbert(data_);
    const std::string name = "filbert_" + std::to_string(data_);
    showDebutFigure(name, name, figureScale);
}

void GameCandyFilbert::discard() {
    // The flag is cleared on reading, so the animal is uncounted once at most.
    if (std::exchange(booked_, false))
        CtlCandyFilbert::getInstance()->uncountFilbert(data_);
    FigureCandy::discard();
}

std::string GameCandyFilbert::getIdle() const {
    return variantOf("normal_", 6);
}

void GameCandyFilbert::onTap(const Cell& /*cell*/) {
    playVoice(data_, Cause::Tap);
    play(variantOf("tap_", 2));
}

void GameCandyFilbert::beatSelf(bool /*delayed*/) {
    playVoice(data_, Cause::Hit);
    play("beat");
}

void GameCandyFilbert::playJumpAnim() {
    play("down");
    playHitSound("sound_candy_filbert_fall.mp3");
}

void GameCandyFilbert::collect() {
    dead();
    CtlCandyFilbert::getInstance()->collectFilbert();
    removeAndChangeGridState(shortDelay + exitSeconds);
}
