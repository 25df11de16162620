#include "torvex_sdk/TorvexClass/statistics/user/GTDataPurchase.h"

#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace gtuser2 {

GTDataPurchase* GTDataPurchase::create(int pltid, int pid, float pm, const std::vector<int>& gais, int ci1,
                                       int ci2, int lsl, int cdi, int playSeconds, int flt) {
    auto* const purchase = new GTDataPurchase();
    purchase->autorelease();
    purchase->pm = pm;
    purchase->fill(pltid, pid, gais, ci1, ci2, lsl, cdi, playSeconds, flt,
                   "user_data_gt_autIndex_purchase_202");
    return purchase;
}

Json GTDataPurchase::toJson() const {
    Json json = GTDataRecord::toJson();
    json["pm"] = pm;
    return json;
}

}  // namespace gtuser2
