#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "engine/base/Value.h"
#include "engine/texture/Image.h"
#include "engine_ext/texmerge/pkr/Packer.h"

namespace pkr {

/// Composes the pixels of a page, with premultiplied alpha. `path` is the file that it will be saved in. Any
/// thread may call this.
engine::RefPtr<engine::Image> create_png_data(const Result& page, const std::string& path, float scale);

/// Returns the sprite sheet of a page whose image file is called `textureFileName`.
engine::ValueMap create_plist_data(const Result& page, const std::string& textureFileName, float scale);

}  // namespace pkr
