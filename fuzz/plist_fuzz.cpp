#include <cstdint>
#include <cstdlib>

#include "engine/files/PropertyList.h"

/// Checks that any property list that parses is unchanged after being written and parsed again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    const engine::Value root = engine::parsePropertyList(reinterpret_cast<const char*>(bytes), length);
    const std::string text = engine::formatPropertyList(root);
    if (!root.isNull() && !(engine::parsePropertyList(text.data(), text.size()) == root))
        std::abort();
    return 0;
}
