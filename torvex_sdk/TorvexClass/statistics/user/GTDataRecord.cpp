#include "torvex_sdk/TorvexClass/statistics/user/GTDataRecord.h"

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/DeviceIdUtils.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace gtuser2 {
namespace {

constexpr struct {
    const char* name;
    int32_t GTDataRecord::*number;
} numbers[] = {
    {"pltid", &GTDataRecord::pltid}, {"pid", &GTDataRecord::pid}, {"ci1", &GTDataRecord::ci1},
    {"ci2", &GTDataRecord::ci2},     {"lsl", &GTDataRecord::lsl}, {"cdi", &GTDataRecord::cdi},
    {"flt", &GTDataRecord::flt},     {"cml", &GTDataRecord::cml}, {"ptm", &GTDataRecord::ptm},
    {"lth", &GTDataRecord::lth},     {"pt", &GTDataRecord::pt},   {"ai", &GTDataRecord::ai},
};

}  // namespace

void GTDataRecord::fill(int pltid, int pid, const std::vector<int>& gais, int ci1, int ci2, int lsl, int cdi,
                        int playSeconds, int flt) {
    this->pltid = pltid;
    this->pid = pid;
    this->gais = gais;
    this->ci1 = ci1;
    this->ci2 = ci2;
    this->lsl = lsl;
    this->cdi = cdi;
    this->flt = flt;
    cml = TorvexUserData::getInstance()->getMaxLevel();
    ptm = playSeconds / 60;
    lth = TorvexPlatform::getLocalTimeZoneHour();
    pt = getTime();
    ai = _newAutoIndex();
}

Json GTDataRecord::toJson() const {
    Json json = {
        {"gais", gais},
        {"deviceId", DeviceIdUtils::getDeviceId()},
        {"randomUUID", TorvexFile::getInstance()->getRandomUUID()},
    };
    for (const auto& [name, number] : numbers)
        json[name] = this->*number;
    return json;
}

void GTDataRecord::read(const Json& json) {
    for (const auto& [name, number] : numbers)
        this->*number = jsonInt(json, name);
    gais.clear();
    for (const Json& index : jsonArray(json, "gais"))
        gais.push_back(jsonInt(index));
}

int GTDataRecord::_newAutoIndex() const {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    const int index = settings->getIntegerForKey(indexKey_) + 1;
    settings->setIntegerForKey(indexKey_, index);
    return index;
}

}  // namespace gtuser2
