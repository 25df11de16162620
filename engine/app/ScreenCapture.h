#pragma once

#include <functional>
#include <string>

namespace engine {

/// Saves a picture of the visible area as soon as the current or next frame has been drawn, and then calls
/// `done`, which may be empty, with the outcome and the file's full path. A relative `file` lies in the
/// writable folder. Its extension selects the format, as in Image::saveToFile().
void captureScreen(std::function<void(bool saved, const std::string& path)> done, const std::string& file);

}  // namespace engine
