/*
 * Keeps each event's name and number in one list, and expands that list into the enum
 * ANA_LOG_EVENT_TYPE. A user of the list passes a macro with two parameters, which is then applied
 * to every entry. OrvGoogleAnalytics does so a second time to get a switch that returns the names
 * as text. That text is what is sent, so renaming an entry also changes the name under which the
 * event arrives and by which the configuration finds it.
 */
#pragma once

namespace orvAnalytics {

/// Every type of analytics event: the name by which it is sent, and the number by which the event log
/// filters. Numbers are never reused. A new event also needs a function in OrvGoogleAnalytics, and is not
/// sent until "sdk_event.json" activates its name.
#define ANA_LOG_EVENT_TYPES(EVENT)                      \
    EVENT(ANA_kUnknown, 0)                              \
    EVENT(ANA_kRegistUser, 1)                           \
    EVENT(ANA_kUpdateCountry, 2)                        \
    EVENT(ANA_kLevelStart, 3)                           \
    EVENT(ANA_kLevelEnd, 4)                             \
    EVENT(ANA_kAdShow, 5)                               \
    EVENT(ANA_kAdClick, 6)                              \
    EVENT(ANA_kAdSourceGot, 7)                          \
    EVENT(ANA_kAdShouldShow, 8)                         \
    EVENT(ANA_kAppOnResume, 9)                          \
    EVENT(ANA_kAppOnPause, 10)                          \
    EVENT(ANA_kGotIP, 11)                               \
    EVENT(ANA_kUpdateUser, 12)                          \
    EVENT(ANA_kInternalAdConfig, 21)                    \
    EVENT(ANA_kInternalAdDownload, 22)                  \
    EVENT(ANA_kMapIconShow, 23)                         \
    EVENT(ANA_kLevelOverIconTableShow, 24)              \
    EVENT(ANA_kInternalAdInterstitialShow, 25)          \
    EVENT(ANA_kCustomEvent, 31)                         \
    EVENT(ANA_kAdShouldShowNetOk, 32)                   \
    EVENT(ANA_kUnityEventTest, 33)                      \
    EVENT(ANA_kGotUserIDFA, 39)                         \
    EVENT(ANA_kOrvGeneralEvent_Purchase, 41)            \
    EVENT(ANA_kOrvGeneralEvent_LV, 42)                  \
    EVENT(ANA_kOrvGeneralEvent_MV, 43)                  \
    EVENT(ANA_kOrvGeneralEvent_HV, 44)                  \
    EVENT(ANA_kOrvGeneralEvent_LP, 45)                  \
    EVENT(ANA_kOrvGeneralEvent_HP, 46)                  \
    EVENT(ANA_kOrvGeneralEvent_BaseValue, 47)           \
    EVENT(ANA_kOrvGeneralEvent_5Mins, 48)               \
    EVENT(ANA_kOrvGeneralEvent_God, 49)                 \
    EVENT(ANA_kOrvGeneralEvent_AdWorth001, 51)          \
    EVENT(ANA_kOrvGeneralEvent_AdWorth01, 52)           \
    EVENT(ANA_kOrvGeneralEvent_AdWorth0005_1D, 53)      \
    EVENT(ANA_kOnBannerShowOrRefresh, 79)               \
    EVENT(ANA_kOnFacebookBannerBid, 80)                 \
    EVENT(ANA_kOrvGeneralEvent_Bubble_LV, 81)           \
    EVENT(ANA_kOrvGeneralEvent_Login5Day, 90)           \
    EVENT(ANA_kOrvAdRequestEnd, 91)                     \
    EVENT(ANA_kGBidOrvServerRequest, 92)                \
    EVENT(ANA_kGBidOrvServerResponse, 93)               \
    EVENT(ANA_kAdWorthEvent, 94)                        \
    EVENT(ANA_GetRvReward, 101)                         \
    EVENT(ANA_InitPurchase, 102)                        \
    EVENT(ANA_InAppPurchase, 103)                       \
    EVENT(ANA_Consume, 104)                             \
    EVENT(ANA_PaymentAction, 105)                       \
    EVENT(ANA_kOrvGeneralEvent_5Mins_Ad_Shows, 110)     \
    EVENT(ANA_kOrvGeneralEvent_230227_plan_1, 120)      \
    EVENT(ANA_kOrvGeneralEvent_230227_plan_2, 121)      \
    EVENT(ANA_kOrvGeneralEvent_230227_plan_3, 122)      \
    EVENT(ANA_kOrvGeneralEvent_230227_plan_4, 123)      \
    EVENT(ANA_kOrvGeneralEvent_AdWorth001_230227, 124)  \
    EVENT(ANA_AdWorth001_kLoginDays_230601, 125)        \
    EVENT(ANA_AdWorth001_kLoginDays_230601_CMP, 126)    \
    EVENT(ANA_AdWorth001_kLoginDays_230706_LV, 127)     \
    EVENT(ANA_AdWorth001_kLoginDays_230706_Time, 128)   \
    EVENT(ANA_AdWorth001_Weighted_230726_V28, 129)      \
    EVENT(ANA_AdWorth001_Weighted_230726_V28_CMP, 130)  \
    EVENT(ANA_kOrvGeneralEvent_5Mins_CMP, 131)          \
    EVENT(ANA_AdWorth001_kLoginDays_230601_Time2, 132)  \
    EVENT(ANA_AdWorth001_kLoginDays_230601_Time3, 133)  \
    EVENT(ANA_AdWorth001_Weighted_230726_V28_V2, 134)   \
    EVENT(ANA_AdWorth001_Weighted_230726_V28_CMP2, 135) \
    EVENT(ANA_AdWorth001_kLoginDays_Time_Expert, 136)   \
    EVENT(ANA_AdWorth001_kLoginDays_Time_14Day, 137)    \
    EVENT(ANA_AdWorth001_RFc, 340)                      \
    EVENT(ANA_AdWorth001_RFc_D13, 341)                  \
    EVENT(ANA_AdWorth001_RFc_D14, 342)                  \
    EVENT(ANA_kAppStart, 343)

// The fixed underlying type makes every int a valid value of the enum, listed or not.
// OrvGoogleAnalytics relies on this for its type 140, which has no entry. The enum is unscoped, so
// the names stand directly in orvAnalytics and convert to int without a cast.
enum ANA_LOG_EVENT_TYPE : int {
// EVENT(ANA_kAdShow, 5) becomes "ANA_kAdShow = 5,". The comma behind the last entry is allowed in
// an enum. The helper is undefined right after its use, so that it does not reach the files that
// include this header.
#define DECLARE_EVENT(name, number) name = number,
    // Two entries with the same number would still compile here, but not in
    // _getEventNameWithEventType(), where they become two equal cases of one switch. Gaps such as
    // 13 to 20 do no harm, because each number is written out. A new entry can therefore stand
    // anywhere in the list without moving the others.
    ANA_LOG_EVENT_TYPES(DECLARE_EVENT)
#undef DECLARE_EVENT
};

}  // namespace orvAnalytics
