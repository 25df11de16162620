#pragma once

/// The actions of the maker's servers. TorvexNet and GameToolNet each send some of them; the comments say
/// which ones GameToolNet sends.
enum NET_ACT : int {
    NET_ACT_HOUSE_AD_LIST = 0,
    NET_ACT_HOUSE_AD_SHOW = 1,
    NET_ACT_HOUSE_AD_CLICK = 2,
    NET_ACT_HOUSE_AD_TRACKING = 3,
    NET_ACT_USER_INFO = 4,
    NET_ACT_GAME_OUT_INFO = 5,
    NET_ACT_PLAY_LEVEL_INFO = 6,
    NET_ACT_SDK_CONFIG = 7,
    NET_ACT_AD_POSITION = 8,
    NET_ACT_AD_POSITION_DAY = 9,
    NET_ACT_LEVEL_RESULT_GET = 10,
    NET_ACT_LEVEL_RESULT = 11,
    NET_ACT_LEVEL_REPLAY = 12,
    NET_ACT_STATISTICS_109 = 13,  ///< GameToolNet
    NET_ACT_AD_CLICKER = 14,
    NET_ACT_SOURCE_S2S = 15,          ///< GameToolNet
    NET_ACT_SOURCE_IGNORE_USER = 16,  ///< GameToolNet
    NET_ACT_SOURCE_LOG = 17,          ///< GameToolNet
    NET_ACT_USER_RECORD = 18,         ///< GameToolNet
    NET_ACT_PROP_RECORD = 19,         ///< GameToolNet
    NET_ACT_PURCHASE_RECORD = 20,     ///< GameToolNet
    NET_ACT_RETAINED_TIME = 21,
    NET_ACT_RETAINED_DAY = 22,
    NET_ACT_RETAINED_GET = 23,
    NET_ACT_RETAINED = 24,
    NET_ACT_UNUSED = 25,         ///< Has no address.
    NET_ACT_NETWORK_CHECK = 26,  ///< GameToolNet
};
