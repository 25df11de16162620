#pragma once

#include <functional>
#include <string>

namespace mtp {

/// Returns the name of a sprite sheet's image file: the WebP, PNG or JPEG file with the sheet's name, or else
/// the file that the sheet names. Returns "" if there is none.
std::string getExistTextureOfPlistName(const std::string& plistName);
/// Returns the full path of that file, or "".
std::string getExistTextureFullPathOfPlistName(const std::string& plistName);

/// Calls `call` once, after `delay` seconds of frame time.
void schedule_once(float delay, std::function<void()> call);

}  // namespace mtp
