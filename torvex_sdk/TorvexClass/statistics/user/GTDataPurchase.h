#pragma once

#include "torvex_sdk/TorvexClass/statistics/user/GTDataRecord.h"

namespace gtuser2 {

/// The record of a purchase.
class GTDataPurchase : public GTDataRecord {
public:
    float pm = 0;  ///< the price that was paid

    GTDataPurchase() : GTDataRecord("user_data_gt_autIndex_purchase_202") {}
    /// Returns the record of what happens now. The release pool owns it.
    static GTDataPurchase* create(int pltid, int pid, float pm, const std::vector<int>& gais, int ci1,
                                  int ci2, int lsl, int cdi, int playSeconds, int flt);

    nlohmann::json toJson() const;

    /// Returns the record that compactJsonText() has written, or null if the text is not valid JSON. What is
    /// missing in the text is 0. The release pool owns the record.
    static GTDataPurchase* create(const std::string& text);

    /// Fill the record as create() does. The second one returns false, and changes nothing, if the text is
    /// not valid JSON.
    bool init(int pltid, int pid, float pm, const std::vector<int>& gais, int ci1, int ci2, int lsl, int cdi,
              int playSeconds, int flt);
    bool init(const std::string& text);
};

}  // namespace gtuser2
