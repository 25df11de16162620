#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

#include "engine/base/Log.h"

namespace ad {
namespace {

AdUtils* replacement = nullptr;

}  // namespace

AdUtils* AdUtils::shared() {
    static auto* const instance = new AdUtils();
    return replacement ? replacement : instance;
}

void AdUtils::replaceShared(AdUtils* facade) {
    replacement = facade;
}

void AdUtils::setOnResumePage(const std::string& page) {
    engine::log("AdUtils: no ads yet for the placement %s", page.c_str());
}

}  // namespace ad
