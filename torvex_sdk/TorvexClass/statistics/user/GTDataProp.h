#pragma once

#include "torvex_sdk/TorvexClass/statistics/user/GTDataRecord.h"

namespace gtuser2 {

/// The record of a change to how many of a prop the player has.
class GTDataProp : public GTDataRecord {
public:
    int32_t pc = 0;  ///< the change

    GTDataProp() : GTDataRecord("user_data_gt_autIndex_prop_202") {}
    /// Returns the record of what happens now. The release pool owns it.
    static GTDataProp* create(int pltid, int pid, int pc, const std::vector<int>& gais, int ci1, int ci2,
                              int lsl, int cdi, int playSeconds, int flt);

    nlohmann::json toJson() const;

    /// Returns the record that compactJsonText() has written, or null if the text is not valid JSON. What is
    /// missing in the text is 0. The release pool owns the record.
    static GTDataProp* create(const std::string& text);

    /// Fill the record as create() does. The second one returns false, and changes nothing, if the text is
    /// not valid JSON.
    bool init(int pltid, int pid, int pc, const std::vector<int>& gais, int ci1, int ci2, int lsl, int cdi,
              int playSeconds, int flt);
    bool init(const std::string& text);
};

}  // namespace gtuser2
