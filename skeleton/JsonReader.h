#pragma once

#include "skeleton/SkeletonReader.h"

namespace skeleton {

/// Reads the hand-written JSON format (".json").
class JsonReader : public SkeletonReader {
public:
    using SkeletonReader::SkeletonReader;

    bool parse(std::string_view content, SkeletonDescription* description) override;
};

}  // namespace skeleton
