/*
 * Builds a map page once for its kind, and then renumbers it for each page index that it is used
 * for. Building adds the picture and one button for each place in the layout; refreshing gives
 * those buttons consecutive levels. It also asks the map, through game::_lyMap, to show the labels
 * of reached levels.
 */
#include "Classes/UI/map/CustomTableCell.h"

#include <algorithm>
#include <string>

#include "Classes/UI/map/IG_LevelNormal.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/UI/map/MapLayout.h"
#include "Classes/game/MapTables.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/sprite/Sprite.h"

namespace {

constexpr int buttonZOrder = 10;
/// Each page is drawn over the one above it.
constexpr int footZOrder = 1000;

/// A level that holds a gift counts as reached only once it is passed.
bool isReached(int level) {
    const int newest = PlayerData::getInstance()->getMaxLevel();
    const auto* const end = std::end(BOOST_IN_GIFT_SUIPIAN);
    const bool holdsGift = std::find(BOOST_IN_GIFT_SUIPIAN, end, level) != end;
    // With 20 as the newest level, level 20 is reached if it holds no gift; if it does, it has to
    // wait until the newest level is 21.
    return holdsGift ? level < newest : level <= newest;
}

}  // namespace

CustomTableCell* CustomTableCell::create() {
    return engine::create<CustomTableCell>();
}

CustomTableCell::CustomTableCell() = default;

CustomTableCell::~CustomTableCell() = default;

void CustomTableCell::initUIByTag(int64_t /*index*/, int kind) {
    setTag(kind);
    if (auto* const picture = engine::Sprite::create("bg_map_ep" + std::to_string(kind) + ".jpg")) {
        picture->setAnchorPoint({0, 0});
        addChild(picture);
    }
    for (const engine::Vec2 place : readLevelPlaces(kind)) {
        IG_LevelNormal* const button = IG_LevelNormal::Layer();
        if (!button)
            return;
        button->setPosition(place + levelButtonOffset);
        addChild(button, buttonZOrder);
        buttons_.pushBack(button);
    }
}

void CustomTableCell::refreshUI(int64_t index) {
    // Page 0 gets 1000 and page 3 gets 997, so a lower page covers the one above it.
    setLocalZOrder(footZOrder - static_cast<int>(index));
    int level = map_layout::firstLevelOfPage(index);
    for (IG_LevelNormal* button : buttons_) {
        // Comes before showLevelLabel(), because initLevel() has the map create the label that is
        // shown below.
        button->initLevel(level);
        // The last page can have more places than there are levels left, so the surplus buttons
        // are hidden.
        button->setVisible(level <= game::_game_level_len);
        if (game::_lyMap && isReached(level))
            game::_lyMap->showLevelLabel(level);
        level++;
    }
}
