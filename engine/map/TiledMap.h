#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Value.h"

namespace engine {

/// The object groups of a tiled map (".tmx"), which say where things belong on its picture. Nothing draws it.
class TiledMap {
public:
    /// The map in a file, or null when the file is missing or broken. Each file is read once; the map lives
    /// until the program ends. Main thread only.
    static const TiledMap* load(const std::string& file);

    /// The same from the file's text, owned by the caller.
    static std::unique_ptr<TiledMap> parse(std::string_view xml);

    /// The objects of a group in file order, or none when there is no such group. Each is a map: "x" and "y"
    /// are floats, the object's lower left corner seen from the map's; all other properties are texts.
    const ValueVector& getObjects(std::string_view group) const;

private:
    std::map<std::string, ValueVector, std::less<>> groups_;
};

}  // namespace engine
