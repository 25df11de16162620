#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Node.h"

namespace skeleton {

/// Stands for skeletons of the newer file format, 4.2. It cannot read them yet, which the log says once, and
/// draws nothing.
class SkeletonNode4 : public engine::Node {
public:
    static SkeletonNode4* create();
    bool init() override;

    void setDataFile(const std::string& /*file*/) {}
    void setAtlasFile(const std::string& /*file*/) {}
    bool setSkin(std::string_view /*name*/) { return false; }
};

}  // namespace skeleton
