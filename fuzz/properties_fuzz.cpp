/*
 * Parses the input as property text, then walks the tree of blocks recursively and reads each
 * entry as a type, a float and a matrix, whatever it holds.
 */
#include <cstdint>

#include "engine/render/Properties.h"

using namespace engine;

namespace {

void readAll(const Properties& block) {
    Mat4 matrix;
    for (const auto& [key, value] : block.getEntries()) {
        block.getType(key);
        block.getFloat(key);
        block.getMat4(key, &matrix);
    }
    for (const auto& child : block.getBlocks())
        readAll(*child);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (const auto root = Properties::createFromText({reinterpret_cast<const char*>(data), size}))
        readAll(*root);
    return 0;
}
