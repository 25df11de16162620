/*
 * Groups the slots by a flood fill, and keeps for each group a second list of the slots that still
 * wait for a part. A hit picks a group and one of its waiting slots; the slot that empties the
 * list is handed a callback that reveals the whole group, takes it off the tiles and redraws the
 * outlines. The number stored in a slot is its group's index in the shared list, so full groups
 * keep their place. init() has to run before build(), which draws nothing while there are no
 * groups.
 */
#include "Classes/board/tiles/CtlTileObjPuzzle.h"

#include <cstdlib>
#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/board/tiles/TileObjPuzzle.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"

using engine::WeakPtr;

namespace {

// In seconds.
constexpr float enterDelay = 0.5f;
constexpr float quitDelay = 0.3f;
constexpr float flashInSeconds = 0.35f;
constexpr float flashOutSeconds = 0.3f;
constexpr float flashRebuildDelay = 2;

TileObjPuzzle* slotAt(const Cell& cell) {
    const GameTile* const tile = CtlGridMap::getInstance()->getTile(cell);
    return tile ? tile->getObjPuzzle() : nullptr;
}

}  // namespace

bool CtlTileObjPuzzle::queryPuzzle(const Cell& cell) {
    return slotAt(cell) != nullptr;
}

// ---- Groups

void CtlTileObjPuzzle::init() {
    exit();
    board::PerCell<bool> visited{};
    for (int index = 0; index < board::cellCount; index++) {
        if (visited[index] || !queryPuzzle(board::cellAt(index)))
            continue;
        Group& group = groups_.emplace_back();
        findGroups(board::cellAt(index), &visited);
        // Both lists start out equal. From here on `open` shrinks with each part that is sent,
        // while `slots` stays whole for complete().
        group.open = group.slots;
    }
}

void CtlTileObjPuzzle::exit() {
    groups_.clear();
    outlines_ = {};
}

void CtlTileObjPuzzle::findGroups(const Cell& cell, board::PerCell<bool>* visited) {
    TileObjPuzzle* const slot = slotAt(cell);
    // The slot test has to come first, because a neighbour of an edge cell may lie off the board
    // and has no entry in `visited`. The exchange marks the cell and tells whether it was marked
    // before, which ends the recursion.
    if (!slot || std::exchange((*visited)[board::indexOf(cell)], true))
        return;
    slot->initLineUI();
    slot->setGroupNum(static_cast<int>(groups_.size()) - 1);
    groups_.back().slots.emplace_back(slot);
    for (const auto neighborOf : {OrvUtil::up, OrvUtil::down, OrvUtil::left, OrvUtil::right})
        findGroups(neighborOf(cell), visited);
}

int CtlTileObjPuzzle::getPuzzleNum() const {
    size_t count = 0;
    for (const Group& group : groups_)
        count += group.open.size();
    return static_cast<int>(count);
}

void CtlTileObjPuzzle::hideCandy() const {
    for (const Group& group : groups_) {
        for (const WeakPtr<TileObjPuzzle>& slot : group.open)
            slot->setCandyVisible(false);
    }
}

// ---- Filling

CtlTileObjPuzzle::Group* CtlTileObjPuzzle::chooseGroup() {
    const auto winsTie = [] { return OrvUtil::randomInt(0, 100) < 50; };
    Group* choice = nullptr;
    for (Group& group : groups_) {
        const size_t lacking = group.open.size();
        if (lacking == 0)
            continue;
        // The group with the fewest open slots wins. With 3, 2 and 2 open, the second group
        // replaces the first, and the third replaces the second in about half of the cases.
        if (!choice || lacking < choice->open.size() || (lacking == choice->open.size() && winsTie()))
            choice = &group;
    }
    return choice;
}

void CtlTileObjPuzzle::beatPuzzle(const Cell& from) {
    Group* const group = chooseGroup();
    if (!group)
        return;
    // chooseGroup() skips groups without open slots, so the divisor is not zero.
    const auto picked = group->open.begin() + std::rand() % std::ssize(group->open);
    // This has to be a copy, because the erase below invalidates `picked`. The slot is struck off
    // before its part is sent, so a further hit cannot choose it again.
    const WeakPtr<TileObjPuzzle> slot = *picked;
    group->open.erase(picked);

    std::function<void()> done;
    if (group->open.empty())
        done = [this, number = slot->getGroupNum()] { complete(number); };
    slot->beatByCandyPuzzle(from, std::move(done));
}

void CtlTileObjPuzzle::complete(int group) {
    const Slots& slots = groups_[group].slots;
    for (const WeakPtr<TileObjPuzzle>& slot : slots) {
        const Cell cell = slot->getLogicPos();
        slot->reveal();
        if (outlines_[flash])
            outlines_[flash]->palaceInOut(cell, flashInSeconds, flashOutSeconds, 0);
        // Checked once for each group, when all of its slots are revealed but the last one has not
        // been taken off its tile yet.
        if (slot == slots.back())
            CtlWinCondition::getInstance()->checkTileCondition(slot.get(), WIN_CANDY_PUZZLE);
        CtlGridMap::getInstance()->getTile(cell)->beatPuzzle();
    }
    // The outlines find their region through queryPuzzle(), so this has to follow the loop that
    // takes the slots off their tiles.
    reBuild();
}

// ---- Outlines

void CtlTileObjPuzzle::build(engine::Node* layer) {
    struct Outline {
        std::string picture;
        int zOrder;
    };
    if (groups_.empty())
        return;
    // The entries must follow the order of OutlineId, because one index selects both the pictures
    // and the place in `outlines_`.
    const Outline table[outlineCount] = {
        {"img_tile_puzzle", 99}, {"img_tile_puzzle2", 101}, {"img_tile_puzzle3", 101}};
    for (size_t id = 0; id < outlineCount; id++) {
        const auto& [picture, zOrder] = table[id];
        outlines_[id] = Game9PalacesConstruct::create(picture + "_out.png", picture + "_in.png", true);
        if (!outlines_[id])
            continue;
        outlines_[id]->setQuery(queryPuzzle);
        outlines_[id]->setLayer(layer, layer, zOrder);
        outlines_[id]->build();
        // The flash is built with the others so that its pieces exist when complete() plays them,
        // but it starts out hidden.
        if (id == flash)
            outlines_[id]->hiddenAllPalaces();
    }
}

void CtlTileObjPuzzle::reBuild() {
    for (const OutlineId id : {tray, rim}) {
        if (outlines_[id])
            outlines_[id]->reBuild();
    }
    // The flash cannot be rebuilt at once, because its pieces around the cleared cells are still
    // playing. They take 0.35 + 0.3 = 0.65 seconds, well within the delay of 2 seconds. The new
    // pieces are then hidden again until the next group clears.
    const auto rebuildFlash = [this](float) {
        if (!outlines_[flash])
            return;
        outlines_[flash]->reBuild();
        outlines_[flash]->hiddenAllPalaces();
    };
    game::_IG_TileMap->scheduleOnce(rebuildFlash, flashRebuildDelay, "_gSoil1Construct2-reBuild");
}

void CtlTileObjPuzzle::playInAnim() {
    // The entries are null before build() and after exit(), so the loops over them test each one.
    for (const auto& outline : outlines_) {
        if (outline)
            outline->playInAni(enterDelay);
    }
}

void CtlTileObjPuzzle::playOutAnim() {
    for (const auto& outline : outlines_) {
        if (outline)
            outline->playOutAni(quitDelay);
    }
}

void CtlTileObjPuzzle::melt(const Cell& cell) {
    for (const auto& outline : outlines_) {
        if (outline)
            outline->palaceDissapper(cell, 0, 0);
    }
}
