/*
 * Runs a clearing effect from its placement on the board to its own removal. start() sets the
 * cell, then calls the subclass's addEfx() for pictures and startHits() for damage, which proceed
 * on independent timers. Hits go through beatObj(), which may hold cells until endHits() releases
 * them; pictures collect in pictures_ until finishAni() removes them. The effect leaves the scene
 * when both have ended, in either order, so a subclass must arrange both endings. Otherwise the
 * effect stays, and without endHits() its cells stay held.
 */
#include "Classes/effects/clear/EfxCandyDie.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/effects/particles/PyrelParticleSystemQuad.h"
#include "Classes/game/DelayedStep.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/schedule/Scheduler.h"
#include "engine/sprite/MotionStreak.h"

using namespace engine;

namespace {

bool isOneOf(EFX_TYPE kind, std::initializer_list<EFX_TYPE> kinds) {
    return std::count(kinds.begin(), kinds.end(), kind) > 0;
}

/// Returns how long a piece of this type stays after this kind of effect has killed it, or 0 for its own
/// time.
float getDeadDelay(EFX_TYPE kind, CANDY_TYPE type) {
    if (isOneOf(kind, {EFX_TYPE_BOMB, EFX_TYPE_BIG_BOMB, EFX_TYPE_MONSTER_BOMB}))
        return 0.2f;
    // EFX_TYPE_RAINBOW_ALL gives 0.4 s to every type, but a line gives it only to
    // CANDY_TYPE_SUPER_BIG. Other pieces hit by a line get 0.
    const bool isLine = isOneOf(kind, {EFX_TYPE_H, EFX_TYPE_V, EFX_TYPE_SMALL_CROSS, EFX_TYPE_BIG_CROSS});
    return kind == EFX_TYPE_RAINBOW_ALL || (isLine && type == CANDY_TYPE_SUPER_BIG) ? 0.4f : 0;
}

// Tests only the bounding rectangle, limits included, so a ray passes over gaps inside the map.
bool isWithinExtent(const Cell& cell) {
    const BoardView* const map = game::_IG_TileMap.get();
    const int column = static_cast<int>(cell.x);
    const int row = static_cast<int>(cell.y);
    return column >= map->getMapMinX() && column <= map->getMapMaxX() && row >= map->getMapMinY() &&
           row <= map->getMapMaxY();
}

}  // namespace

EfxCandyDie::EfxCandyDie(EFX_TYPE kind) : kind_(kind) {
    _count++;
}

EfxCandyDie::~EfxCandyDie() {
    // If the level is left early, the scenes must not go back to their pools with particles on them.
    for (const RefPtr<Node>& picture : pictures_) {
        if (dynamic_cast<PyrelParticleSystem*>(picture.get()))
            picture->removeFromParent();
    }
    _count--;
}

// ---- Starting

void EfxCandyDie::start(const Cell& cell, CANDY_COLOR color, const std::vector<Cell>& mergeCells) {
    color_ = color;
    heldCells_ = mergeCells;
    // Must come before addEfx(), because addPicture() copies this position to pictures on other
    // layers.
    initPosition(cell);
    addEfx();
    startHits();
}

void EfxCandyDie::initPosition(const Cell& cell) {
    cell_ = cell;
    setPosition(CtlGridMap::getInstance()->getGridPosition(cell));
    if (!getParent())
        game::_lyGame->getLyEfx()->addChild(this);
}

void EfxCandyDie::adopt(QCoreSpine* skeleton) {
    skeleton->changeToOtherParent(this);
    // Starting the ended animation again makes the skeleton loop, although each run is started
    // without looping.
    skeleton->setCompleteListener(
        [skeleton](int, const std::string& ended) { skeleton->setAnimation(0, ended, false); });
}

void EfxCandyDie::setEfxSpine(QCoreSpine* skeleton) {
    adopt(skeleton);
    skeleton->setVisible(false);
    efxSpine_ = skeleton;
}

void EfxCandyDie::startMergeAnim(QCoreSpine* skeleton, const Cell& from, const Cell& to, CANDY_TYPE type) {
    adopt(skeleton);
    // This node's origin stands for the centre of `to`. The skeleton starts at the offset of
    // `from`, so it appears in its old place and is pulled to {}.
    const Vec2 start = board::centerOf(from) - board::centerOf(to);
    skeleton->setPosition(start);
    // A colour bomb stays, to send its beams.
    if (type == CANDY_TYPE_RAINBOW && kind_ != EFX_TYPE_RAINBOW_ALL) {
        efxSpine_ = skeleton;
        skeleton->runAction(createPullIn(start, {}));
    } else {
        skeleton->runAction(Sequence::create({createPullIn(start, {}), RemoveSelf::create()}));
    }
}

// ---- Time

void EfxCandyDie::after(float delay, const char* key, std::function<void()> step) {
    runAfter(this, delay, key, std::move(step));
}

void EfxCandyDie::repeat(float delay, float interval, const char* key, std::function<bool(int)> step) {
    // The count lives in the lambda, so it must be mutable. The step receives 0, 1, 2 and so on
    // until it returns false.
    const auto tick = [this, key, step = std::move(step), count = 0](float) mutable {
        if (!step(count++))
            unschedule(key);
    };
    schedule(tick, interval, Scheduler::repeatForever, delay, key);
}

// With delay 1, interval 0.1 and endDelay 0.2, a step that returns false at count 2 runs at 1.0,
// 1.1 and 1.2 s, and endHits() follows at 1.4 s.
void EfxCandyDie::runHits(float delay, float interval, float endDelay, std::function<bool(int)> step) {
    repeat(delay, interval, "SCHEDULE_KEY_EfX_CANDY", [this, endDelay, step = std::move(step)](int count) {
        if (step(count))
            return true;
        after(endDelay, "SCHDULE_ONCE_BEATOBJ", [this] { endHits(); });
        return false;
    });
}

// ---- Hits

void EfxCandyDie::beatObj(const Cell& cell) {
    CtlGridMap* const map = CtlGridMap::getInstance();
    const CtlGrid* const grid = map->getCtlGrid(cell);
    if (!grid)
        return;
    GameCandy* const candy = grid->getCandy();
    const bool barePaper = !candy && grid->getTile()->getPaperNum() > 0;
    if (!grid->canBeat() && !barePaper)
        return;
    // For these two kinds a cell takes at most one hit: exchange() marks it and tells whether it
    // was marked before. Cells rejected above stay unmarked, so a later step can still hit them.
    if (isOneOf(kind_, {EFX_TYPE_BIG_CROSS, EFX_TYPE_BIG_BOMB}) &&
        std::exchange(beatMask_[board::indexOf(cell)], true))
        return;

    // A curtain holds its cell until it has counted for its goal, which may be after the effect has ended.
    const bool hold = candy && holdsCellOf(*candy) && !grid->getTile()->getObjCurtain();
    // Must precede beat(), so that the delay, side and look of the death are set when the hit
    // lands.
    if (candy)
        prepare(*candy, cell);
    map->beat(cell, hold, true);
    // A piece that shrugs the hit off stays free, and may have fallen by the time the effect ends.
    if (hold && grid->getState() == GRID_STATE_BUSY)
        heldCells_.push_back(cell);
}

bool EfxCandyDie::holdsCellOf(const GameCandy& candy) const {
    // In a monster's blast, plain pieces take longer to die.
    if (candy.getType() == CANDY_TYPE_NORMAL && isOneOf(kind_, {EFX_TYPE_MONSTER_BOMB, EFX_TYPE_MONSTER_V}))
        return false;
    return !candy.releasesOwnCells();
}

void EfxCandyDie::prepare(GameCandy& candy, const Cell& cell) const {
    candy.setCandyDeadAnimDelay(getDeadDelay(kind_, candy.getType()));
    // For an effect in column 4, pieces in columns 4 and up are hit from the left, the others from
    // the right.
    candy.setBeatDirection(cell.x >= cell_.x ? GameCandy::Side::Left : GameCandy::Side::Right);
    if (kind_ == EFX_TYPE_MONSTER_BOMB)
        candy.setDeadEfxType(GameCandy::DeadEfxType::MonsterBomb);
    else if (kind_ == EFX_TYPE_MONSTER_V)
        candy.setDeadEfxType(GameCandy::DeadEfxType::MonsterColumn);
    if (beatBySpe_ || isOneOf(kind_, {EFX_TYPE_BIG_BOMB, EFX_TYPE_RAINBOW_ALL}))
        candy.setDeadEfxLevel(2);
}

bool EfxCandyDie::beatRays(std::initializer_list<Cell> directions, int distance, int spread) {
    bool anyWithin = false;
    for (const Cell& direction : directions) {
        const Cell tip = cell_ + direction * static_cast<float>(distance);
        // Only the middle of the arm decides whether it goes on. Side cells beyond the board have
        // no grid, and beatObj() ignores them.
        if (!isWithinExtent(tip))
            continue;
        anyWithin = true;
        // Swapping the axes gives the perpendicular. From cell (4, 4) with direction (1, 0),
        // distance 2 and spread 1, the hits are (6, 3), (6, 4) and (6, 5).
        const Cell across{std::abs(direction.y), std::abs(direction.x)};
        for (int side = -spread; side <= spread; side++)
            beatObj(tip + across * static_cast<float>(side));
    }
    return anyWithin;
}

void EfxCandyDie::beatRings(int inner, int outer) {
    for (int row = -outer; row <= outer; row++) {
        for (int column = -outer; column <= outer; column++) {
            // The larger offset is the ring number, so rings are square and include corners: ring
            // 1 has 8 cells.
            if (std::max(std::abs(row), std::abs(column)) >= inner)
                beatObj(cell_ + board::cellAt(column, row));
        }
    }
}

void EfxCandyDie::endHits() {
    // The list is detached before the loop, so nothing that release() sets off can alter it during
    // iteration.
    for (const Cell& cell : std::exchange(heldCells_, {}))
        CtlGridMap::getInstance()->release(cell);
    hitsDone_ = true;
    checkRemove();
}

// ---- Pictures

void EfxCandyDie::addPicture(Node* picture, Node* layer, int zOrder) {
    picture->setPosition(layer == this ? Vec2() : getPosition());
    layer->addChild(picture, zOrder);
    pictures_.emplace_back(picture);
}

QCoreLayer* EfxCandyDie::addScene(const std::string& file, Node* layer, const std::string& timeline) {
    QCoreLayer* scene = CtlGamePool::getInstance()->getEfx(file);
    // An empty layer replaces a scene that cannot be loaded, so callers need no null check.
    if (!scene)
        scene = engine::create<QCoreLayer>();
    addPicture(scene, layer);
    restartParticles(scene);
    scene->iPlayAnim(timeline);
    return scene;
}

Node* EfxCandyDie::addParticle(const std::string& file, Node* layer) {
    Node* const particles = PyrelParticleSystemQuad::createTextured(file);
    if (particles)
        addPicture(particles, layer);
    return particles;
}

void EfxCandyDie::addParticle(const std::string& file, const QCoreLayer& scene, const char* anchor) {
    Node* const parent = scene.getMember<Node>(anchor);
    if (Node* const particles = parent ? PyrelParticleSystemQuad::createTextured(file) : nullptr) {
        // addPicture() uses the effect's position, which does not apply inside the anchor, so the
        // next line centres the particles.
        addPicture(particles, parent);
        particles->setPosition(parent->getContentSize().width / 2, parent->getContentSize().height / 2);
    }
}

void EfxCandyDie::addTrail(const QCoreLayer& scene, const char* anchor) {
    addParticle("smoke_yellow2.json", scene, anchor);
}

void EfxCandyDie::addTrail2(const QCoreLayer& scene, const char* anchor, float fadeSeconds) {
    constexpr float width = 60;
    constexpr Color3B violet{170, 20, 250};
    Node* const head = scene.getMember<Node>(anchor);
    if (MotionStreak* const streak =
            head ? MotionStreak::create(fadeSeconds, 1, width, violet, "streak.png") : nullptr) {
        addPicture(streak, game::_lyGame->getLyEfxAOFront());
        streak->setBlendFunc(BlendFunc::additive);
        streak->followNode(head);
    }
}

void EfxCandyDie::removePicture(Node* picture) {
    if (!picture)
        return;
    // Detached before the erase, which may drop the last reference.
    picture->removeFromParent();
    std::erase(pictures_, picture);
}

void EfxCandyDie::finishAni() {
    // The detached list keeps its references until the loop ends, so particles attached to a scene
    // are still alive when their turn comes after it.
    for (const RefPtr<Node>& picture : std::exchange(pictures_, {}))
        picture->removeFromParent();
    picturesDone_ = true;
    checkRemove();
}

void EfxCandyDie::finishAniAfter(float delay) {
    after(delay, "EfxCandyDie_addEfx", [this] { finishAni(); });
}

// Both endings call this as their last action, because removal may destroy the effect. The first
// call finds one flag unset and does nothing.
void EfxCandyDie::checkRemove() {
    if (hitsDone_ && picturesDone_)
        removeFromParent();
}
