#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace offscreen {

/// Returns the pixels of the current GL context's frame buffer as RGBA, top row first.
std::vector<uint8_t> readPixels(int width, int height);
/// Saves the current frame buffer as a PNG file, opaque as it would appear on a screen. Returns false if the
/// file cannot be written.
bool savePng(const std::string& path, int width, int height);

}  // namespace offscreen
