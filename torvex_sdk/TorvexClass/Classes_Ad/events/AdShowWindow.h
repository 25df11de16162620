#pragma once

#include <map>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad::event {

/// The ads that were shown since the last report on them.
class AdShowWindow {
public:
    void add(AdType type, float worth);
    int getCount() const;
    void clear() { shows_.clear(); }

    /// Returns the types, counts and worths of each show type as lists, such as "inter_count": "2;1", and
    /// empties the window.
    std::map<std::string, std::string> takeReport();

    /// These keep the window between runs. Restoring skips what is damaged.
    void save() const;
    void restore();

private:
    struct Shows {
        int count = 0;
        float worth = 0;
    };
    std::map<AdType, Shows> shows_;
};

}  // namespace ad::event
