/*
 * Holds the measures of the map pages and reads level data from content files: button places from
 * a page's tile map, and level kinds from a text list. The list is read once, at the first call of
 * levelsType().
 */
#include "Classes/game/MapTables.h"

#include <iterator>
#include <sstream>
#include <vector>

#include "Classes/game/game.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/map/TiledMap.h"

constexpr int MAP_CELL_LEVELS[14] = {0, 5, 4, 4, 4, 4, 3, 4, 3, 4, 3, 4, 4, 0};
constexpr int MAP_CELL_HEIGHT[14] = {350, 768, 768, 768, 768, 768, 768, 768, 768, 768, 768, 768, 768, 64};

int map_cell_len() {
    return std::size(MAP_CELL_LEVELS);
}

std::vector<engine::Vec2> readLevelPlaces(int kind) {
    std::vector<engine::Vec2> places;
    if (const auto* page = engine::TiledMap::load("map_" + std::to_string(kind) + ".tmx")) {
        for (const engine::Value& object : page->getObjects("nodeLayer")) {
            const engine::ValueMap& place = object.asValueMap();
            places.emplace_back(place.at("x").asFloat(), place.at("y").asFloat());
        }
    }
    return places;
}

namespace {

/// Reads the level kinds from the content file, starting with level 1.
std::vector<int> readLevelTypes() {
    constexpr char file[] = "level_types.txt";
    std::istringstream text(engine::FileUtils::getInstance()->getStringFromFile(file));
    std::vector<int> types;
    // Reading ends at the first entry that is not an integer; the levels from there on count as
    // normal.
    for (int type; text >> type;)
        types.push_back(type);
    // A wrong count is only logged, and the kinds that were read stay in use.
    if (types.size() != static_cast<size_t>(game::_game_level_len))
        engine::log("%s has %zu of %d levels", file, types.size(), game::_game_level_len);
    return types;
}

}  // namespace

int levelsType(int levelId) {
    // Never deleted, so it stays valid until the process ends.
    static const auto* const types = new std::vector<int>(readLevelTypes());
    return levelId >= 1 && levelId <= std::ssize(*types) ? (*types)[levelId - 1] : normalLevel;
}
