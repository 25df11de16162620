/*
 * A head draws the whole eater with one figure and keeps its body pieces in a list, nearest first.
 * A hit on a body piece is passed on as a hit on the head's cell, so the head does all the biting.
 * Each bite takes the last piece off the list, and the head leaves at the end of the bite that
 * empties it. The head needs its group number before findGroupCandy() runs, because its pieces
 * copy the number there.
 */
#include "Classes/pieces/types/animals/GameCandyPacman.h"

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"

using namespace engine;

namespace {

struct Direction {
    const char* skeleton;
    Cell step;
};
constexpr Direction noDirection{"pacman_s", {0, 0}};
constexpr Direction directions[] = {
    {"pacman_s", {0, -1}}, {"pacman_x", {0, 1}}, {"pacman_z", {-1, 0}}, {"pacman_y", {1, 0}}};

constexpr size_t longestBody = 10;
constexpr int biteSkins = 3;
constexpr int crumbSystems = 5;

// In seconds from the hit.
constexpr float firstChew = 0.2f;
constexpr float secondChew = 7.0f / 15;
constexpr float swallowed = 0.5f;
constexpr float biteSeconds = 8.0f / 15;

// Directions count from 1 and the table from 0, so 4 picks the last entry. Numbers outside 1 to 4
// get a step of zero.
const Direction& directionOf(int number) {
    return number >= 1 && number <= std::ssize(directions) ? directions[number - 1] : noDirection;
}

}  // namespace

GameCandyPacman::GameCandyPacman()
    : FigureCandy({.releasesCell = true,
                   .score = 0,
                   .neighborRule = NeighborRule::Always,
                   .goal = WIN_CANDY_PACMAN,
                   .fliesToGoal = false}) {}

void GameCandyPacman::initUI() {
    if (!isPacMan())
        return;
    showFigure(directionOf(getDir()).skeleton, "pacman");
    getFigure()->setSkin("0");
}

void GameCandyPacman::findGroupCandy() {
    // The walk ends at the first cell without an unclaimed body piece, so a gap cuts the body off.
    // With a step of zero it meets the head's own cell and ends at once.
    for (Cell cell = getLogicPos(); body_.size() < longestBody;) {
        cell += directionOf(getDir()).step;
        auto* const piece = dynamic_cast<GameCandyPacman*>(CtlGridMap::getInstance()->getCandy(cell));
        if (!piece || piece->isPacMan() || piece->head_)
            break;
        piece->head_ = this;
        piece->setGroupIndex(group_);
        body_.emplace_back(piece);
    }
    play(getIdle());
}

std::string GameCandyPacman::getIdle() const {
    return std::to_string(getLength());
}

void GameCandyPacman::onTap(const Cell& /*cell*/) {
    wobble();
}

void GameCandyPacman::beatSelf(bool /*delayed*/) {
    CtlGridMap* const map = CtlGridMap::getInstance();
    if (isPacMan())
        bite();
    else if (head_ && map->canBeat(head_->getLogicPos()))
        map->beat(head_->getLogicPos(), false, false);
}

void GameCandyPacman::bite() {
    holdCells();
    QQplaySoundEffect("sound_die_candy_pacman.mp3");
    if (!body_.empty())
        eatFurthest();
    after(firstChew, "GameCandy_dead133", [this] {
        // The first bite picks a skin from 1 to 3 at random, and later ones go round in order, so
        // 3 is followed by 1.
        skin_ = skin_ == 0 ? OrvUtil::randomInt(1, biteSkins) : skin_ % biteSkins + 1;
        getFigure()->setSkin(std::to_string(skin_));
    });
    after(biteSeconds, "GameCandy_dead1", [this] { endBite(); });
}

void GameCandyPacman::eatFurthest() {
    // The length includes the head, so a body of three plays "4-3". The name has to be built
    // before the piece leaves the list.
    play(std::to_string(getLength()) + "-" + std::to_string(getLength() - 1));
    // The list holds weak pointers, so a piece that is already gone is just dropped from it.
    if (GameCandyPacman* const eaten = body_.back().get())
        eaten->removeAndChangeGridState(swallowed);
    body_.pop_back();
    after(firstChew, "pacManBeat1", [this] { showCrumbs(); });
    after(secondChew, "pacManBeat2", [this] { showCrumbs(); });
}

Vec2 GameCandyPacman::getPacManFacePos() const {
    return CtlGridMap::getInstance()->getGridPosition(getLogicPos() + directionOf(getDir()).step / 2);
}

void GameCandyPacman::showCrumbs() const {
    const float rotation = directionOf(getDir()).step.y != 0 ? 90 : 0;
    for (int system = 1; system <= crumbSystems; system++)
        playParticles("pt_candy_15_s" + std::to_string(system) + ".json", game::_lyGame->getLyEfx(),
                      getPacManFacePos(), rotation);
}

void GameCandyPacman::endBite() {
    // eatFurthest() has already shortened the list, so a body of three is gone, with its head,
    // after three bites.
    if (body_.empty()) {
        dead();
        removeSelf();
    }
    releaseCells();
}
