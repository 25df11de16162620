#pragma once

#include <string>

#include "skeleton/SkeletonDescription.h"

namespace skeleton {

/// The content of a file in the compact form. Nothing is checked.
std::string toBinary(const SkeletonDescription& description);

}  // namespace skeleton
