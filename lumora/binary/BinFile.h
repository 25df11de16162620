#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

namespace LumoraInfo {
class OrvFile;
}

namespace lumora {

/// Returns the document that a binary scene file holds, or null if the file is damaged or needs more than
/// `room`. All its string indexes are valid, its texts are UTF-8 and its numbers are finite.
///
/// `room` is in bytes, and what the file needs is subtracted from it: its length, and that of each text again
/// wherever the text is used. A short file could otherwise show one long text thousands of times.
std::unique_ptr<LumoraInfo::OrvFile> parseBinaryScene(std::span<const uint8_t> bytes, size_t* room);

}  // namespace lumora
