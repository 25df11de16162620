#pragma once

#include <cstdint>
#include <memory>
#include <span>

namespace LumoraInfo {
class OrvFile;
}

namespace lumora {

/// Returns the document that a binary scene file holds, or null if the file is damaged. All its string
/// indexes are valid, its texts are UTF-8 and its numbers are finite.
std::unique_ptr<LumoraInfo::OrvFile> parseBinaryScene(std::span<const uint8_t> bytes);

}  // namespace lumora
