#pragma once

#include <string>

#include "skeleton/SkeletonDescription.h"

namespace skeleton {

/// Serializes the description in the binary format, without validating it.
std::string toBinary(const SkeletonDescription& description);

}  // namespace skeleton
