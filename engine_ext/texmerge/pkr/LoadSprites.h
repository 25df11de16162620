#pragma once

#include <vector>

#include "engine_ext/texmerge/pkr/Image_st.h"
#include "engine_ext/texmerge/pkr/Sprite.h"

namespace pkr {

/// Cuts the pictures out of their image files. With `trim`, whole files lose their transparent borders. What
/// cannot be read is logged and left out. Any thread may call this.
std::vector<Sprite> loadSprites(const std::vector<Image_st>& images, bool trim);

}  // namespace pkr
