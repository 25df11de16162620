#pragma once

#include <string>

/// Saves what the game has drawn in this frame as a PNG file, and reports the outcome on standard error. It
/// is called after the frame is drawn and before it is shown. Returns false if the file cannot be written.
bool savePicture(const std::string& file, int width, int height);
