/*
 * Fills a puzzle slot with a part that flies in from another cell, and later clears the slot.
 * beatByCandyPuzzle() marks the slot as filled and launches two flyers, land() moves one of them
 * into the slot and runs the caller's callback after a short delay, and realbeat() fades the slot
 * out and opens the cell. The holds on the cell and on losing the level span the flight only if
 * there is a callback.
 */
#include "Classes/board/tiles/TileObjPuzzle.h"

#include <algorithm>
#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/board/tiles/CtlTileObjPuzzle.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"

using namespace engine;

namespace {

constexpr int slotZOrder = 100;
constexpr int partZOrder = 1;

// In seconds.
constexpr float flightSeconds = 2.0f / 3;
constexpr float doneDelay = 0.2f;
constexpr float partFadeSeconds = 0.5833334f;
/// The cell opens this long before the slot has vanished.
constexpr float openingLead = 0.45f;
constexpr float shortestHold = 0.1f;

constexpr float flightEaseRate = 1.8f;
constexpr float dipPerCell = 25;

void sparkle(std::initializer_list<const char*> files, const Vec2& position) {
    for (const char* const file : files)
        playParticles(file, game::_lyGame->getLyEfxParticleFront(), position);
}

}  // namespace

void TileObjPuzzle::initUI(int /*data*/) {
    view_ = createFadingScene("Tile_Init_Puzzle.lumora");
    addChild(view_.get());
    game::_IG_TileMap->getLyCandyPuzzle()->addChild(this, slotZOrder);
    view_->iPlayAnim("init");
}

void TileObjPuzzle::initLineUI() {
    // Each slot looks only up and to the left, so two neighbouring slots do not both draw the seam
    // between them.
    view_->setMemberVisible("nd_line1", CtlTileObjPuzzle::queryPuzzle(OrvUtil::up(getLogicPos())));
    view_->setMemberVisible("nd_line2", CtlTileObjPuzzle::queryPuzzle(OrvUtil::left(getLogicPos())));
}

// ---- Filling

std::string TileObjPuzzle::getPartFile() const {
    std::string file = "Tile_Fly_Puzzle_";
    // The digits stand for the neighbours above, right, below and left, in this order. A slot with
    // others only to its right and below gets "Tile_Fly_Puzzle_0110.lumora".
    for (const auto neighborOf : {OrvUtil::up, OrvUtil::right, OrvUtil::down, OrvUtil::left})
        file += CtlTileObjPuzzle::queryPuzzle(neighborOf(getLogicPos())) ? '1' : '0';
    return file + ".lumora";
}

void TileObjPuzzle::beatByCandyPuzzle(const Cell& from, std::function<void()> done) {
    // Set at the launch rather than at the landing, so that no second part is sent while the first
    // is in the air.
    if (std::exchange(filled_, true))
        return;
    // Otherwise the level could be lost while the part that wins it is in the air. The hold on the cell ends
    // early if a large piece that lies partly under the slot is cleared.
    if (done) {
        done_ = [done = std::move(done), hold = LossHold()] { done(); };
        holdCell();
    }

    const Vec2 start = CtlGridMap::getInstance()->getGridPosition(from);
    // The dip grows with the distance: a part from 3 cells away gets 25 * (3 + 1) = 100. The
    // negative height passed to JumpTo makes the path sag instead of rise.
    const float dip = dipPerCell * (from.distance(getLogicPos()) + 1);
    // The captures by reference are good only for the two calls below. What runs later gets copies
    // of `flyer` and `suffix`.
    const auto launch = [&](QCoreLayer* flyer, const std::string& suffix, int zOrder, float riseSeconds,
                            FiniteTimeAction* landing) {
        flyer->setPosition(start);
        game::_lyGame->getLyEfxFront()->addChild(flyer, zOrder);
        flyer->iPlayAnim("init" + suffix);
        flyer->runAction(Sequence::create(
            {DelayTime::create(riseSeconds),
             CallFunc::create([flyer, suffix] { flyer->iPlayAnim("fly" + suffix); }),
             EaseInOut::create(JumpTo::create(flightSeconds, getPosition(), -dip, 1), flightEaseRate),
             landing}));
    };
    QCoreLayer* const part = createFadingScene(getPartFile());
    // The slot may be gone when the part arrives. The part then removes itself, since nobody else
    // would take it off the effect layer.
    const auto arrive = [slot = WeakPtr(this), part] {
        if (slot)
            slot->land(part);
        else
            part->removeFromParent();
    };
    // Both flyers wait for the rise time of the first, so they take off and land together.
    const float riseSeconds = part->iAnimTime("init");
    launch(part, "", partZOrder, riseSeconds, CallFunc::create(arrive));
    launch(createFadingScene(getPartFile()), "_s", 0, riseSeconds, RemoveSelf::create());
    sparkle({"pt_candy_27_1_1.json", "pt_candy_27_1_2.json"}, start);
}

void TileObjPuzzle::land(QCoreLayer* part) {
    view_->iPlayAnim("init copy");
    for (const char* const seam : {"nd_line1", "nd_line2"})
        view_->setMemberVisible(seam, false);
    Node* const holder = view_->getMember<Node>("nd_puzzle");
    // The part moves from the effect layer into the slot, and from then on it fades and goes with
    // the slot. Without the scene's holder it hangs directly on this node.
    part->changeToOtherParent(holder ? holder : this);
    part->setPosition(0, 0);
    if (!done_)
        return;
    const auto finish = [this] {
        releaseCell();
        // Emptying done_ before the call lets the callback act on a slot with nothing pending. The
        // loss hold captured with it ends right after the call.
        std::exchange(done_, nullptr)();
    };
    runAction(Sequence::create({DelayTime::create(doneDelay), CallFunc::create(finish)}));
}

// ---- Clearing

void TileObjPuzzle::reveal() const {
    setCandyVisible(true);
    sparkle({"pt_candy_27_g1.json", "pt_candy_27_g2.json"}, getPosition());
}

bool TileObjPuzzle::realbeat() {
    // filled_ is true during the flight too, so a caller that needs the part in place has to wait
    // for `done`.
    if (!filled_)
        return false;
    playHitSound("sound_die_tile_puzzle.mp3");
    holdCell();
    view_->iPlayAnim("out");
    if (Node* const holder = view_->getMember<Node>("nd_puzzle"))
        holder->runAction(FadeOut::create(partFadeSeconds));

    // One sequence, so that the cell is released before the slot goes, however short the timeline is.
    const float outSeconds = view_->iAnimTime("out");
    // A timeline of 1 second releases the cell after 0.55 seconds and removes the slot 0.45
    // seconds later. One of 0.3 seconds would give a negative hold, so the cell is released after
    // 0.1 seconds and the slot goes 0.2 seconds later.
    const float holdSeconds = std::max(outSeconds - openingLead, shortestHold);
    runAction(Sequence::create({DelayTime::create(holdSeconds), CallFunc::create([this] { releaseCell(); }),
                                DelayTime::create(std::max(outSeconds - holdSeconds, 0.0f)),
                                RemoveSelf::create()}));
    // Comes after holdCell(), so that a resting cell is already held when its lock goes.
    unlockTile();
    return true;
}
