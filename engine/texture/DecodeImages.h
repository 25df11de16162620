#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/texture/Image.h"

namespace engine {

/// Calls `decode` for each file, on several threads. Passes each image to `take` on the calling thread, in
/// the order of the files and with the index of its file.
void decodeImages(const std::vector<std::string>& files, RefPtr<Image> (*decode)(const std::string& file),
                  const std::function<void(size_t index, const Image& image)>& take);

}  // namespace engine
