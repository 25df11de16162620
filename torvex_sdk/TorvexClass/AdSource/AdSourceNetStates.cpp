#include "torvex_sdk/TorvexClass/AdSource/AdSourceNetStates.h"

namespace adsource {

AdSourceNetStates* AdSourceNetStates::getInstance() {
    static auto* const instance = new AdSourceNetStates();
    return instance;
}

}  // namespace adsource
