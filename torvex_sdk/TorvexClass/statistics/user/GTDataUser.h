#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>

#include <nlohmann/json_fwd.hpp>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataDay.h"

namespace gtuser2 {

/// The record of a player: what is known about the device, the totals, and what happened on each day. GTUser
/// decides when something in it changes.
class GTDataUser : public engine::RefCounted {
public:
    static constexpr int DAY_SLOT_COUNT = 730;
    static constexpr int CUSTOM_INT_SLOT_COUNT = 25;

    // ---- The device and the app, which are asked anew at each start

    std::string deviceId;
    std::string randomUUID;
    std::string languageCode;
    std::string packageName;
    int firstAppVersion = 0;
    int appVersion = 0;
    std::string deviceName;
    std::string deviceResolution;
    std::string androidVersion;
    int maxLevel = 0;
    int userGroup = 0;
    int currentDayIndex = 0;  ///< the slot of today

    // ---- The totals

    int32_t firstLoginTime = 0;  ///< in seconds since 1970
    int totalGameSeconds = 0;
    int totalUseCount = 0;
    int totalAdShow = 0;
    int firstPayLv = 0;  ///< the level at which the first purchase was made
    float totalPay = 0;
    int totalPayCount = 0;
    int gemCount = 0;
    int totalCostGem = 0;
    std::map<int, int> props;  ///< how many the player has got, by id
    std::string dbg;           ///< a text that the game may set

    /// Numbers that the game may set. Position 1 comes first.
    std::array<int, CUSTOM_INT_SLOT_COUNT> customIntSlots{};
    /// Further ones under any key. Some keys have the figures of the ads, which toJsonString() and
    /// getCustomIntsString() bring up to date.
    std::map<int, int> customIntDic;

    // ---- The days. The first slot is the local day of the first login.

    std::array<engine::RefPtr<GTDataDay>, DAY_SLOT_COUNT> days;  ///< null where the app was not used
    /// On how many later days the server has accepted each day. After `enoughSubmits` it is not sent again.
    std::array<int, DAY_SLOT_COUNT> submitCounts{};
    static constexpr int enoughSubmits = 3;

    /// Loads the stored record, or begins a new one if there is none.
    bool init();

    /// Stores the record. Before init() this does nothing, so that the stored one is not lost.
    void save();
    /// Stores everything but the days that have not changed since init(). After years of play, that is much
    /// faster. The next init() puts both together.
    void saveToday();
    /// Returns the record as it is stored, a JSON object.
    std::string toJsonString();
    /// Return the entries as "id:count|id:count".
    std::string getPropsString() const;
    std::string getCustomIntsString();

private:
    void loadAllLocalData();
    nlohmann::json makeTotals();
    void _fillCustomIntDicWithAdWorthDatas();

    /// The days that saveToday() stores: those that were today since init(), and earlier ones for which the
    /// whole record has found no room on the disk.
    std::set<int> recentDays_;
};

}  // namespace gtuser2
