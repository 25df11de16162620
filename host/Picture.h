#pragma once

#include <string>

#include "host/Options.h"

/// Draws the camera and the gesture bar over the current frame, as a phone's screen would show them.
void drawScreenEdges(const ScreenEdges& edges, int width, int height);

/// Saves the current frame as a PNG file and reports the outcome on standard error. Call this after the frame
/// is drawn and before the buffers are swapped. Returns false if the file cannot be written.
bool savePicture(const std::string& file, int width, int height);
