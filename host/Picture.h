#pragma once

#include <string>

/// Saves the current frame as a PNG file and reports the outcome on standard error. Call this after the frame
/// is drawn and before the buffers are swapped. Returns false if the file cannot be written.
bool savePicture(const std::string& file, int width, int height);
