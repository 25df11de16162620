#pragma once

#include "skeleton/SkeletonReader.h"

namespace skeleton {

/// Reads the compact binary format (".skel").
class BinaryReader : public SkeletonReader {
public:
    using SkeletonReader::SkeletonReader;

    bool parse(std::string_view content, SkeletonDescription* description) override;
};

}  // namespace skeleton
