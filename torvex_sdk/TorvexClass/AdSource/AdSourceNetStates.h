#pragma once

#include <array>
#include <cstddef>

#include "torvex_sdk/TorvexClass/net/RetryPause.h"

namespace adsource {

/// The requests that the attribution makes.
enum ADSOURCE_NET_TYPE : int {
    NET_GOOGLE_REFERRER_API = 0,
    NET_FACEBOOK_API = 1,
    NET_S2S_API = 2,
    NET_IGNORE_S2S = 3,
    NET_SEND_LOGS = 4,
    NET_GOOGLE_S2S = 5,
};

enum ADSOURCE_NET_STATE : int {
    NET_STATE_IDLE = 0,
    NET_STATE_DONE = 1,
    NET_STATE_SENDING = 2,
    NET_STATE_FAILED = 3,
};

/// How far each request has come in this run. It belongs to the main thread.
class AdSourceNetStates {
public:
    static AdSourceNetStates* getInstance();

    /// Returns whether the request may be sent: it is not under way, and did not fail just now. One that was
    /// answered may be sent again.
    bool isNetNeedSend(ADSOURCE_NET_TYPE type) const {
        return states_[type] != NET_STATE_SENDING && pauses_[type].isOver();
    }
    void onNetStateChanged(ADSOURCE_NET_TYPE type, ADSOURCE_NET_STATE state);

private:
    AdSourceNetStates() = default;

    static constexpr size_t count = NET_GOOGLE_S2S + 1;

    std::array<ADSOURCE_NET_STATE, count> states_ = {};
    std::array<RetryPause, count> pauses_ = {};  ///< after the failures of each request
};

}  // namespace adsource
