#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"

#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"

namespace adsource {

AdSourceUtils* AdSourceUtils::getInstance() {
    static auto* const instance = new AdSourceUtils();
    return instance;
}

AdSourceUtils::AdSourceUtils() : maxPrioritySource_(AdSourceData::getInstance()->getMaxPrioritySource()) {}

void AdSourceUtils::requestAllSource() {}
void AdSourceUtils::callGoogleS2SAPI() {}

}  // namespace adsource
