#include "torvex_sdk/TorvexClass/statistics/user/GTDataPurchase.h"

#include "engine/base/RefPtr.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace gtuser2 {

GTDataPurchase* GTDataPurchase::create(int pltid, int pid, float pm, const std::vector<int>& gais, int ci1,
                                       int ci2, int lsl, int cdi, int playSeconds, int flt) {
    return engine::create<GTDataPurchase>(pltid, pid, pm, gais, ci1, ci2, lsl, cdi, playSeconds, flt);
}

GTDataPurchase* GTDataPurchase::create(const std::string& text) {
    return engine::create<GTDataPurchase>(text);
}

bool GTDataPurchase::init(int pltid, int pid, float pm, const std::vector<int>& gais, int ci1, int ci2,
                          int lsl, int cdi, int playSeconds, int flt) {
    this->pm = pm;
    fill(pltid, pid, gais, ci1, ci2, lsl, cdi, playSeconds, flt);
    return true;
}

bool GTDataPurchase::init(const std::string& text) {
    Json json;
    if (!parseJsonText(text, &json))
        return false;
    read(json);
    pm = static_cast<float>(jsonDouble(json, "pm"));
    return true;
}

Json GTDataPurchase::toJson() const {
    Json json = GTDataRecord::toJson();
    json["pm"] = pm;
    return json;
}

}  // namespace gtuser2
