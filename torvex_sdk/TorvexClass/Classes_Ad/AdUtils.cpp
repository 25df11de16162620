#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

#include "engine/base/Log.h"

namespace ad {

AdUtils* AdUtils::shared() {
    static auto* const instance = new AdUtils();
    return instance;
}

void AdUtils::setOnResumePage(const std::string& page) {
    engine::log("AdUtils: no ads yet for the placement %s", page.c_str());
}

}  // namespace ad
