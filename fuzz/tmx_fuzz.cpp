/*
 * Parses the input as a tile map and, if that succeeds, looks up the objects of one layer.
 */
#include "engine/map/TiledMap.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const auto map = engine::TiledMap::parse({reinterpret_cast<const char*>(data), size});
    if (map)
        map->getObjects("nodeLayer");
    return 0;
}
