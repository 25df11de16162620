#pragma once

#include <array>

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

    /// Returns true unless the request is under way. One that was answered may be sent again.
    bool isNetNeedSend(ADSOURCE_NET_TYPE type) const { return states_[type] != NET_STATE_SENDING; }
    void onNetStateChanged(ADSOURCE_NET_TYPE type, ADSOURCE_NET_STATE state) { states_[type] = state; }

private:
    AdSourceNetStates() = default;

    std::array<ADSOURCE_NET_STATE, NET_GOOGLE_S2S + 1> states_ = {};
};

}  // namespace adsource
