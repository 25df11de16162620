#include "torvex_sdk/TorvexClass/statistics/user/GTDataProp.h"

#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace gtuser2 {

GTDataProp* GTDataProp::create(int pltid, int pid, int pc, const std::vector<int>& gais, int ci1, int ci2,
                               int lsl, int cdi, int playSeconds, int flt) {
    auto* const prop = new GTDataProp();
    prop->autorelease();
    prop->pc = pc;
    prop->fill(pltid, pid, gais, ci1, ci2, lsl, cdi, playSeconds, flt, "user_data_gt_autIndex_prop_202");
    return prop;
}

Json GTDataProp::toJson() const {
    Json json = GTDataRecord::toJson();
    json["pc"] = pc;
    return json;
}

}  // namespace gtuser2
