#include "torvex_sdk/TorvexClass/statistics/user/GTDataRecord.h"

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/DeviceIdUtils.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace gtuser2 {

void GTDataRecord::fill(int pltid, int pid, const std::vector<int>& gais, int ci1, int ci2, int lsl, int cdi,
                        int playSeconds, int flt, const char* indexKey) {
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
    pt = unixTime();
    ai = _newAutoIndex(indexKey);
}

Json GTDataRecord::toJson() const {
    return {
        {"pltid", pltid},
        {"pid", pid},
        {"ci1", ci1},
        {"ci2", ci2},
        {"lsl", lsl},
        {"cdi", cdi},
        {"flt", flt},
        {"cml", cml},
        {"ptm", ptm},
        {"lth", lth},
        {"pt", pt},
        {"ai", ai},
        {"gais", gais},
        {"deviceId", DeviceIdUtils::getDeviceId()},
        {"randomUUID", TorvexFile::getInstance()->getRandomUUID()},
    };
}

int GTDataRecord::_newAutoIndex(const char* indexKey) {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    const int index = settings->getIntegerForKey(indexKey) + 1;
    settings->setIntegerForKey(indexKey, index);
    return index;
}

}  // namespace gtuser2
