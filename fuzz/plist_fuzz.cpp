#include <cstdint>
#include <cstdlib>

#include "engine/files/PropertyList.h"

/// Whatever can be read must be the same after it was written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    const engine::Value root = engine::parsePropertyList(reinterpret_cast<const char*>(bytes), length);
    const std::string text = engine::formatPropertyList(root);
    if (!root.isNull() && !(engine::parsePropertyList(text.data(), text.size()) == root))
        std::abort();
    return 0;
}
