/*
 * Builds a record from single values or from its JSON text, and turns it back into JSON. The
 * common fields go through fill(), read() and GTDataRecord::toJson(), while "pc" is handled here,
 * so a change to it concerns both init() methods and toJson().
 */
#include "torvex_sdk/TorvexClass/statistics/user/GTDataProp.h"

#include "engine/base/RefPtr.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace gtuser2 {

GTDataProp* GTDataProp::create(int pltid, int pid, int pc, const std::vector<int>& gais, int ci1, int ci2,
                               int lsl, int cdi, int playSeconds, int flt) {
    return engine::create<GTDataProp>(pltid, pid, pc, gais, ci1, ci2, lsl, cdi, playSeconds, flt);
}

GTDataProp* GTDataProp::create(const std::string& text) {
    return engine::create<GTDataProp>(text);
}

bool GTDataProp::init(int pltid, int pid, int pc, const std::vector<int>& gais, int ci1, int ci2, int lsl,
                      int cdi, int playSeconds, int flt) {
    this->pc = pc;
    fill(pltid, pid, gais, ci1, ci2, lsl, cdi, playSeconds, flt);
    return true;
}

bool GTDataProp::init(const std::string& text) {
    Json json;
    // Fails before a field is set, so text that cannot be parsed changes nothing.
    if (!parseJsonText(text, &json))
        return false;
    read(json);
    pc = jsonInt(json, "pc");
    return true;
}

Json GTDataProp::toJson() const {
    Json json = GTDataRecord::toJson();
    // Must use the key that init() reads.
    json["pc"] = pc;
    return json;
}

}  // namespace gtuser2
