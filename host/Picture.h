#pragma once

#include <string>

/// Saves what the game has drawn this frame as a PNG. Called after the frame and before it is shown. False,
/// with a log line, when the file cannot be written.
bool savePicture(const std::string& file);
