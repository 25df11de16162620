/*
 * Finds the pieces of one colour, marks their cells busy and sends out beams one by one, then hits
 * the pieces after the light has ended. The list of targets is built once and links all steps:
 * beams, conversion and hits use it in the same order. Pieces can vanish in between, so each step
 * asks the target for its piece again. A combination swaps the pieces for special ones on the way
 * and hits them at intervals, otherwise all are hit in one go.
 */
#include "Classes/effects/clear/EfxRainbowLight.h"

#include <utility>

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/BoardView.h"
#include "Classes/board/CtlCandyIdel.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/sprite/BeamNode.h"

using namespace engine;

namespace {

// In seconds.
constexpr float searchDelay = 1;
constexpr float beamInterval = 1.0f / 15;
constexpr float beamFlight = 0.2f;
constexpr float reactionDelay = 0.1f;
/// From the start of a beam until it has done its work.
constexpr float beamSeconds = 1.1f;
constexpr float lightEndDelay = 1.0f / 12;
constexpr float closingSeconds = 0.5f;
constexpr float bombInterval = 0.3f;
constexpr float stripeInterval = 0.25f;

constexpr int beamZOrder = 118;

/// The head of a beam, which drags the beam's end along.
class LaserSprite : public Node {
public:
    bool init(BeamNode* beam) {
        beam_ = beam;
        scheduleUpdate();
        return Node::init();
    }
    using Node::init;

    void update(float /*dt*/) override {
        // The head and the beam lie in different layers, so this only works while both layers
        // share their coordinates.
        if (beam_)
            beam_->setEnd(getPosition());
    }

private:
    WeakPtr<BeamNode> beam_;
};

/// A curtain or a puzzle slot hides its piece, but a lock does not.
bool isHidden(const CtlGrid& grid) {
    return grid.isTileLock() && (grid.getTile()->getFirstObj(TILE_TYPE_CURTAIN) || grid.isTilePuzzle());
}

}  // namespace

GameCandy* EfxRainbowLight::Target::getPiece() const {
    // If the piece was destroyed and the cell is empty, both sides are null and the result is null
    // too.
    return CtlGridMap::getInstance()->getCandy(cell) == piece.get() ? piece.get() : nullptr;
}

// ---- The light

void EfxRainbowLight::addEfx() {
    CtlCandyIdel::getInstance()->stopTip();
    // This flag is global, so it must be cleared on every way out: finish() does it normally,
    // onExit() if the effect leaves the scene early.
    if (converts())
        game::_candyNoConnectStatus = true;
    if (efxSpine_)
        efxSpine_->setVisible(true);
    // A combination first waits 0.3 s for its pieces to be pulled in.
    after(converts() ? mergeSeconds : 0, "SCHEDULE_KEY_EfX_CANDY_RAINBOW_START_ANIM_SPINE", [this] {
        playSkeleton("_goal");
        soundId_ = CtlAudioMgr::getInstance()->playEffect("sound_efx_rainbow_1.mp3");
    });
    halo_ = addScene("efxRainball_bot.lumora", game::_lyGame->getLyEfxOOBehind(), "init");
    lights_.emplace_back(addParticle("rianball_4.json", game::_lyGame->getLyEfxOOFront()));
}

void EfxRainbowLight::playSkeleton(const char* animation) {
    if (efxSpine_)
        efxSpine_->setAnimation(0, std::to_string(color_) + animation, false);
}

void EfxRainbowLight::startHits() {
    after(searchDelay, "SCHEDULE_KEY_EfX_CANDY_RAINBOW_START", [this] {
        findMatchCandy();
        float beamsEnd = 0;
        // The step reads its target before it checks the count, so it must not run with an empty
        // list.
        if (!targets_.empty()) {
            repeat(beamInterval, beamInterval, "SCHEDULE_KEY_EfX_CANDY_RAINBOW", [this](int target) {
                showLight(target);
                return target + 1 < std::ssize(targets_);
            });
            // The last beam starts at targets / 15 s. With 15 targets that is 1 s, so the light
            // ends 1 + 1.1 + 0.083 = 2.183 s after the search.
            beamsEnd = beamInterval * static_cast<float>(targets_.size()) + beamSeconds;
        }
        after(beamsEnd + lightEndDelay, "xfdsfsdfsdfds", [this] { endLight(); });
    });
}

void EfxRainbowLight::findMatchCandy() {
    for (CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        GameCandy* const candy = grid.getCandy();
        if (candy && grid.canBeat() && !isHidden(grid) && candy->isNormalCandyType() &&
            candy->getColor() == color_) {
            targets_.push_back({grid.getLogicPos(), candy});
            // Keeps the cell reserved until beatTarget() releases it, so every target must get
            // there, even if its piece has gone.
            grid.setState(GRID_STATE_BUSY);
        }
    }
}

void EfxRainbowLight::showLight(size_t target) {
    if (!targets_[target].getPiece())
        return;
    BeamNode* const beam = BeamNode::create();
    addPicture(beam, game::_lyGame->getLyEfxBehind(), beamZOrder);
    // addPicture() has moved the beam to the effect's cell. Its ends are given in the layer's
    // coordinates, so it goes back to the origin.
    beam->setPosition(0, 0);
    beam->setStart(getPosition());
    beam->setEnd(getPosition());

    LaserSprite* const head = engine::create<LaserSprite>(beam);
    addPicture(head, game::_lyGame->getLyEfxOOFront());
    head->addChild(createFadingScene("efxRainball_bot_s.lumora"));
    const Vec2 end = CtlGridMap::getInstance()->getGridPosition(targets_[target].cell);
    head->runAction(EaseOut::create(MoveTo::create(beamFlight, end), 2));
    lights_.insert(lights_.end(), {beam, head});

    // Runs on the effect rather than on the head, 0.3 s after the beam starts. That is well within
    // beamSeconds, so the pieces are converted before endLight() hits them.
    runAction(
        Sequence::create({DelayTime::create(beamFlight + reactionDelay),
                          CallFunc::create([this, target] { beatSingleEffectCandy(targets_[target]); })}));
}

void EfxRainbowLight::beatSingleEffectCandy(Target& target) {
    GameCandy* const piece = target.getPiece();
    if (!piece)
        return;
    if (!converts()) {
        piece->setWaitForDeadForSpe();
        return;
    }
    // The piece is not hit, but it is gone for good.
    CtlWinCondition::getInstance()->checkCandyCondition(piece, true);
    piece->removeSelf();
    CtlGridMap::getInstance()->getTile(target.cell)->hideLock();
    const CANDY_TYPE type = kind_ == EFX_TYPE_RAINBOW_BOMB
                                ? CANDY_TYPE_BOMB
                                : static_cast<CANDY_TYPE>(OrvUtil::randomInt(CANDY_TYPE_HOR, CANDY_TYPE_VER));
    // The target must point to the new piece, or getPiece() would find a stranger in the cell and
    // beatTarget() would not fire it.
    target.piece = game::_IG_TileMap->createCandy(target.cell, type, color_, 0, true);
}

// ---- The end

void EfxRainbowLight::endLight() {
    CtlAudioMgr::getInstance()->stopEffectFadeOut(std::exchange(soundId_, -1));
    QQplaySoundEffect("sound_efx_rainbow_2.mp3");
    for (const WeakPtr<Node>& light : std::exchange(lights_, {}))
        removePicture(light.get());
    // Cleared first, so that the listener does not react to the end of the closing animation.
    if (efxSpine_)
        efxSpine_->setCompleteListener(nullptr);
    playSkeleton("_out");
    halo_->iPlayAnim("out");
    after(closingSeconds, "xfdsfsdfsdfds_out", [this] { finish(); });

    if (converts()) {
        const float interval = kind_ == EFX_TYPE_RAINBOW_BOMB ? bombInterval : stripeInterval;
        // Three bombs fire at 0.3, 0.6 and 0.9 s, and the pictures end at 1.2 s. finish() has
        // already ended the hits at 0.5 s, so the pictures are what keeps the effect alive until
        // the last target. Without targets, the wait is 0.3 + 0.2 = 0.5 s.
        repeat(interval, interval, "SCHEDULE_KEY_EfX_CANDY_RAINBOW_WAITFORDEAD",
               [this, interval](int target) {
                   const bool more = target < std::ssize(targets_);
                   if (more)
                       beatTarget(targets_[target]);
                   else  // Without a target, the closing animations are still playing.
                       finishAniAfter(targets_.empty() ? closingSeconds - interval : 0);
                   return more;
               });
    } else {
        if (!targets_.empty())
            QQplaySoundEffect("sound_die_candy_normal.mp3");
        for (const Target& target : targets_)
            beatTarget(target);
        finishAniAfter(closingSeconds);
    }
}

// The piece is hit directly, so a lock does not shield it.
void EfxRainbowLight::beatTarget(const Target& target) {
    CtlGridMap* const map = CtlGridMap::getInstance();
    // Comes before the checks, so that the cell is freed even if there is nothing left to hit.
    map->release(target.cell);
    GameCandy* const piece = target.getPiece();
    if (!piece || !map->canBeat(target.cell))
        return;
    if (converts()) {
        piece->setBeatWithLowEfx(true);
        piece->beat(false, false);
        return;
    }
    if (piece->isLock())
        map->getTile(target.cell)->beat(true);
    piece->beat(false, true);
}

void EfxRainbowLight::finish() {
    removePicture(efxSpine_.get());
    removePicture(halo_.get());
    game::_candyNoConnectStatus = false;
    // Must be last, since the effect may be destroyed by it.
    endHits();
}

void EfxRainbowLight::onExit() {
    EfxCandyDie::onExit();
    CtlAudioMgr::getInstance()->stopEffect(std::exchange(soundId_, -1));
    game::_candyNoConnectStatus = false;
}
