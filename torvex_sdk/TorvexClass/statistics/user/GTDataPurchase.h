#pragma once

#include "torvex_sdk/TorvexClass/statistics/user/GTDataRecord.h"

namespace gtuser2 {

/// The record of a purchase.
class GTDataPurchase : public GTDataRecord {
public:
    float pm = 0;  ///< the price that was paid

    /// Returns the record of what happens now. The release pool owns it.
    static GTDataPurchase* create(int pltid, int pid, float pm, const std::vector<int>& gais, int ci1,
                                  int ci2, int lsl, int cdi, int playSeconds, int flt);

    nlohmann::json toJson() const;
};

}  // namespace gtuser2
