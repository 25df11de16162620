/*
 * Turns the code of one board cell into a piece. getPart() first works out which cell of which
 * piece the code stands for. createOrFind() then builds the piece for a top left code, and for
 * another part looks up the piece that the board already links there. The caller therefore has to
 * put a large piece on the board before it asks for the rest of its cells. Both public creators
 * share this path and differ only in the flag that they set before candyInit().
 */
#include "Classes/pieces/GameCandyFactory.h"

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/pieces/types/animals/GameCandyBird.h"
#include "Classes/pieces/types/animals/GameCandyCage.h"
#include "Classes/pieces/types/animals/GameCandyFilbert.h"
#include "Classes/pieces/types/animals/GameCandyFilbertBig.h"
#include "Classes/pieces/types/animals/GameCandyNest.h"
#include "Classes/pieces/types/animals/GameCandyPacman.h"
#include "Classes/pieces/types/animals/GameCandySuperBig.h"
#include "Classes/pieces/types/blockers/GameCandyBox.h"
#include "Classes/pieces/types/blockers/GameCandyChest.h"
#include "Classes/pieces/types/blockers/GameCandyCoco.h"
#include "Classes/pieces/types/blockers/GameCandyDoughnutMaker.h"
#include "Classes/pieces/types/blockers/GameCandyEggMaker.h"
#include "Classes/pieces/types/blockers/GameCandyFlowerBig.h"
#include "Classes/pieces/types/blockers/GameCandyIceEat.h"
#include "Classes/pieces/types/blockers/GameCandyLeaf.h"
#include "Classes/pieces/types/blockers/GameCandyMelonBig.h"
#include "Classes/pieces/types/blockers/GameCandySilverCoco.h"
#include "Classes/pieces/types/blockers/GameCandySnow.h"
#include "Classes/pieces/types/blockers/GameCandyToaster.h"
#include "Classes/pieces/types/blockers/GameCandyWasher.h"
#include "Classes/pieces/types/candies/BlastCandy.h"
#include "Classes/pieces/types/candies/GameCandyClock.h"
#include "Classes/pieces/types/candies/GameCandyNormal.h"
#include "Classes/pieces/types/candies/GameCandyRainbow.h"
#include "Classes/pieces/types/items/GameCandyCandyjar.h"
#include "Classes/pieces/types/items/GameCandyDiamond.h"
#include "Classes/pieces/types/items/GameCandyDoughnut.h"
#include "Classes/pieces/types/items/GameCandyEgg.h"
#include "Classes/pieces/types/items/GameCandyGift.h"
#include "Classes/pieces/types/items/GameCandyHat.h"
#include "Classes/pieces/types/items/GameCandyMelon.h"
#include "Classes/pieces/types/items/GameCandyPearlBox.h"
#include "Classes/pieces/types/items/GameCandyPuzzle.h"
#include "Classes/pieces/types/items/GameCandyUfo.h"
#include "Classes/pieces/types/monsters/GameCandyMonster.h"
#include "Classes/pieces/types/monsters/GameCandyMonsterBig.h"
#include "Classes/pieces/types/monsters/GameCandyPiggy.h"
#include "Classes/pieces/types/monsters/GameCandyPiggyBig.h"

namespace {

// Gives each class a plain function of the same signature, so that the table below can hold its
// address.
template <typename T>
GameCandy* make() {
    return engine::create<T>();
}

struct PieceClass {
    CANDY_TYPE type;
    GameCandy* (*create)();
};

// Each type stands here once. newCandy() searches the rows in order and makes a plain piece for a
// type that it does not find, so a new class has no effect until it has a row.
constexpr PieceClass pieceClasses[] = {
    {CANDY_TYPE_HOR, make<GameCandyHor>},
    {CANDY_TYPE_VER, make<GameCandyVer>},
    {CANDY_TYPE_BOMB, make<GameCandyBomb>},
    {CANDY_TYPE_RAINBOW, make<GameCandyRainbow>},
    {CANDY_TYPE_DOUGHNUT, make<GameCandyDoughnut>},
    {CANDY_TYPE_BOX, make<GameCandyBox>},
    {CANDY_TYPE_BIRD, make<GameCandyBird>},
    {CANDY_TYPE_COCO, make<GameCandyCoco>},
    {CANDY_TYPE_FILBERT, make<GameCandyFilbert>},
    {CANDY_TYPE_CLOCK, make<GameCandyClock>},
    {CANDY_TYPE_CHEST, make<GameCandyChest>},
    {CANDY_TYPE_MELON, make<GameCandyMelon>},
    {CANDY_TYPE_MELON_BIG, make<GameCandyMelonBig>},
    {CANDY_TYPE_SNOW, make<GameCandySnow>},
    {CANDY_TYPE_CAGE, make<GameCandyCage>},
    {CANDY_TYPE_PEARL_BOX, make<GameCandyPearlBox>},
    {CANDY_TYPE_PUZZLE, make<GameCandyPuzzle>},
    {CANDY_TYPE_ICE_EAT, make<GameCandyIceEat>},
    {CANDY_TYPE_TOASTER, make<GameCandyToaster>},
    {CANDY_TYPE_PIGGY, make<GameCandyPiggy>},
    {CANDY_TYPE_DIAMOND, make<GameCandyDiamond>},
    {CANDY_TYPE_PACMAN, make<GameCandyPacman>},
    {CANDY_TYPE_HAT, make<GameCandyHat>},
    {CANDY_TYPE_GIFT, make<GameCandyGift>},
    {CANDY_TYPE_DOUGHNUT_MAKER, make<GameCandyDoughnutMaker>},
    {CANDY_TYPE_WASHER, make<GameCandyWasher>},
    {CANDY_TYPE_UFO, make<GameCandyUfo>},
    {CANDY_TYPE_EGG_MAKER, make<GameCandyEggMaker>},
    {CANDY_TYPE_FILBERT_BIG, make<GameCandyFilbertBig>},
    {CANDY_TYPE_FLOWER_BIG, make<GameCandyFlowerBig>},
    {CANDY_TYPE_LEAF, make<GameCandyLeaf>},
    {CANDY_TYPE_CANDYJAR, make<GameCandyCandyjar>},
    {CANDY_TYPE_EGG, make<GameCandyEgg>},
    {CANDY_TYPE_MONSTER_BIG, make<GameCandyMonsterBig>},
    {CANDY_TYPE_MONSTER, make<GameCandyMonster>},
    {CANDY_TYPE_NEST, make<GameCandyNest>},
    {CANDY_TYPE_PIGGY_BIG, make<GameCandyPiggyBig>},
    {CANDY_TYPE_SUPER_BIG, make<GameCandySuperBig>},
};

/// The 2 x 2 pieces that have a code for each of their cells.
constexpr CANDY_TYPE fourCodeTypes[] = {CANDY_TYPE_CHEST,      CANDY_TYPE_MELON_BIG,   CANDY_TYPE_FILBERT_BIG,
                                        CANDY_TYPE_FLOWER_BIG, CANDY_TYPE_MONSTER_BIG, CANDY_TYPE_NEST,
                                        CANDY_TYPE_PIGGY_BIG};

/// `index` counts the piece's cells row by row from the top left.
GameCandyFactory::Part partOf(CANDY_TYPE type, int side, int index) {
    // An index outside the piece gives side 0, which getPart() and createOrFind() read as no such
    // part.
    if (index < 0 || index >= side * side)
        return {type, 0};
    // With side 2, index 2 gives column 0 and row 1, the bottom left cell. With side 3, index 5
    // gives column 2 and row 1.
    return {type, side, index % side, index / side};
}

/// Returns the piece in the top left cell, if it is the one that the part belongs to.
GameCandy* findWhole(const Cell& cell, const GameCandyFactory::Part& part) {
    // Stepping back by the part's own offset leads to the top left cell: for column 1, row 1 of a
    // 2 x 2 piece, one cell to the left and one up.
    const Cell topLeft = cell - board::cellAt(part.column, part.row);
    GameCandy* const whole = CtlGridMap::getInstance()->getCandy(topLeft);
    // Type and size alone would also accept a neighbour of the same kind that covers this cell
    // with another of its parts. Comparing the anchors rules that out.
    const bool fits = whole && whole->getType() == part.type && whole->getSide() == part.side &&
                      whole->getLogicPos() == topLeft + board::cellAt(0, part.side - 1);
    return fits ? whole : nullptr;
}

/// `prepare` is called on a new piece before it is initialised.
template <typename Prepare>
GameCandy* createOrFind(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color, int data, CANDY_FAKE fake,
                        Prepare prepare) {
    const GameCandyFactory::Part part = GameCandyFactory::getPart(code, data);
    if (part.side == 0)
        return nullptr;
    // Only the top left code goes on to create and prepare a piece. One that is found here is
    // returned as it is.
    if (part.column != 0 || part.row != 0)
        return findWhole(cell, part);

    // Where the data word counts the parts, the piece takes that of its anchor.
    const int rowsDown = part.side - 1;
    // For CANDY_TYPE_SUPER_BIG the top left word 0 becomes 0 + 2 * 3 = 6, and for
    // CANDY_TYPE_ICE_EAT 1 becomes 1 + 1 * 2 = 3. Both decode to column 0 of the bottom row. A
    // piece of one cell adds 0. The types with four codes keep their data, since the code that
    // creates them is type - 2 and not the type itself.
    if (code == part.type)
        data += rowsDown * part.side;
    GameCandy* const candy = GameCandyFactory::newCandy(part.type, color);
    prepare(candy);
    // The piece is given its live type rather than the code, and its bottom left cell rather than
    // `cell`.
    candy->candyInit(cell + board::cellAt(0, rowsDown), part.type, color, data, fake);
    if (candy->isFallingBlock())
        CtlLevelData::getInstance()->setDropBigLevel(true);
    return candy;
}

}  // namespace

GameCandyFactory::Part GameCandyFactory::getPart(CANDY_TYPE code, int data) {
    // Here the data word numbers the nine cells, from 0 to 8, while the code stays the same.
    if (code == CANDY_TYPE_SUPER_BIG)
        return partOf(code, 3, data);
    // Words 1 to 4 number the cells of the 2 x 2 form, and other words but 0 give side 0. Word 0
    // skips this branch.
    if (code == CANDY_TYPE_ICE_EAT && data != 0)
        return partOf(code, 2, data - 1);
    // The four codes of a type run from type - 2 to type + 1. The constant itself thus has index
    // 2, the bottom left cell, which is the anchor. A code outside all these ranges stands for a
    // piece of one cell.
    for (const CANDY_TYPE type : fourCodeTypes) {
        if (const Part part = partOf(type, 2, code - (type - 2)); part.side != 0)
            return part;
    }
    return {code};
}

GameCandy* GameCandyFactory::newCandy(CANDY_TYPE type, CANDY_COLOR color) {
    // The table knows only types, so a colour that selects another class has to be checked before
    // the search.
    if (type == CANDY_TYPE_COCO && color == CANDY_COLOR_SILVER)
        return make<GameCandySilverCoco>();
    for (const PieceClass& entry : pieceClasses) {
        if (entry.type == type)
            return entry.create();
    }
    return make<GameCandyNormal>();
}

GameCandy* GameCandyFactory::creatCandy(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color, int data,
                                        CANDY_FAKE fake, bool deadImmediately) {
    return createOrFind(cell, code, color, data, fake,
                        [deadImmediately](GameCandy* candy) { candy->setDeadImmediately(deadImmediately); });
}

GameCandy* GameCandyFactory::creatCandyWithFadeIn(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color,
                                                  int data, CANDY_FAKE fake) {
    return createOrFind(cell, code, color, data, fake, [](GameCandy* candy) { candy->setFadeIn(true); });
}
