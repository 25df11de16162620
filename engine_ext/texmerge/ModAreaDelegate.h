#pragma once

#include <string>

namespace mtp {

/// Is notified by a merge area.
class ModAreaDelegate {
public:
    virtual ~ModAreaDelegate() = default;
    /// The area's merge has ended, with or without pages, and its state is saved.
    virtual void areaMergeEnded(const std::string& areaId) = 0;
};

}  // namespace mtp
