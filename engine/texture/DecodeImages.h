#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

namespace engine {

class Image;

/// Decodes image files on several threads. Passes each image to `take` on the calling thread, in the order of
/// the files and with the index of its file. The image is empty if the file is missing or damaged.
void decodeImages(const std::vector<std::string>& files,
                  const std::function<void(size_t index, const Image& image)>& take);

}  // namespace engine
