#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Value.h"

namespace engine {

/// The object groups of a tile map (".tmx"), which give the positions of things on the map's image. The map
/// itself is not drawn.
class TiledMap {
public:
    /// Returns the map in `file`, or null if the file is missing or malformed. Loaded maps are cached and
    /// stay valid until the program ends. Main thread only.
    static const TiledMap* load(const std::string& file);

    /// Parses a map from XML without caching it. Returns null if the XML is malformed or is not a map.
    static std::unique_ptr<TiledMap> parse(std::string_view xml);

    /// Returns the objects of a group in file order, or an empty vector if there is no such group. Each
    /// object is a ValueMap. Its "x" and "y" are floats that give its lower left corner relative to the map's
    /// lower left corner; all other properties are strings.
    const ValueVector& getObjects(std::string_view group) const;

private:
    std::map<std::string, ValueVector, std::less<>> groups_;
};

}  // namespace engine
