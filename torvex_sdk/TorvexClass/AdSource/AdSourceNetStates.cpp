#include "torvex_sdk/TorvexClass/AdSource/AdSourceNetStates.h"

namespace adsource {

AdSourceNetStates* AdSourceNetStates::getInstance() {
    static auto* const instance = new AdSourceNetStates();
    return instance;
}

void AdSourceNetStates::onNetStateChanged(ADSOURCE_NET_TYPE type, ADSOURCE_NET_STATE state) {
    states_[type] = state;
    if (state == NET_STATE_FAILED)
        pauses_[type].onFailure();
    else if (state == NET_STATE_DONE)
        pauses_[type].onSuccess();
}

}  // namespace adsource
