#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "behaviour/Tree.h"

namespace behaviour {

/// Reads a tree from XML text, whose elements FORMAT.md describes. Returns null and sets `error` if the text
/// is malformed or a call does not fit `operations`. These must outlive the tree.
std::shared_ptr<const Tree> readTree(std::string_view xml, const OperationTable& operations,
                                     std::string* error);

}  // namespace behaviour
