#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace offscreen {

/// Returns the pixels of the current GL context's frame buffer as RGBA, top row first.
std::vector<uint8_t> readPixels(int width, int height);
/// Saves these pixels as a PNG file, opaque as a screen would show them. Returns false if the file cannot be
/// written.
bool savePng(const std::string& path, int width, int height);

}  // namespace offscreen
