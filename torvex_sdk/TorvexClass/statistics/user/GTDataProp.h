#pragma once

#include "torvex_sdk/TorvexClass/statistics/user/GTDataRecord.h"

namespace gtuser2 {

/// The record of a change to how many of a prop the player has.
class GTDataProp : public GTDataRecord {
public:
    int32_t pc = 0;  ///< the change

    /// Returns the record of what happens now. The release pool owns it.
    static GTDataProp* create(int pltid, int pid, int pc, const std::vector<int>& gais, int ci1, int ci2,
                              int lsl, int cdi, int playSeconds, int flt);

    nlohmann::json toJson() const;
};

}  // namespace gtuser2
