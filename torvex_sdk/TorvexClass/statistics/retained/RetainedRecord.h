#pragma once

#include <array>
#include <cstdint>

#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

/// What the reports on returning players remember. The Java side keeps it, and nothing is cached, so every
/// change is stored at once. Days are UTC days since 1970. Main thread only.
namespace retained {

/// A number that the Java side keeps as a long, although only 32 bits of it are used. It is 0 at first.
struct StoredLong {
    const char* key;

    int get() const { return TorvexPlatform::getLongForKey(key, 0); }
    void set(int value) const { TorvexPlatform::setLongForKey(key, value); }
};

/// The day on which the server has last accepted the large report. An earlier day than today means that the
/// report is due.
inline constexpr StoredLong sendDay{"ReturnIntervalSendDay2"};
/// What the server's clock said when it was asked, in seconds since 1970; 0 until it has answered.
inline constexpr StoredLong serverLoginDate{"ReturnServerLoginDate2"};
/// The last day of play that is still to be reported, or today.
inline constexpr StoredLong lastLoginDay{"ReturnLastLoginDay"};
/// When the player left the game last, in seconds since 1970.
inline constexpr StoredLong exitTime{"ReturnExitGameSec"};

/// Takes over the days that an older version of the app has counted, unless that was done before.
void takeOverOldDays();

/// Return the version code of the app that was launched first, and the day on which that was.
int getFirstVersionCode();
int getFirstLoginDay();

/// Count how often the game was entered on a day, and the seconds that were played.
int getLoginNumForDay(int day);
void addLoginNumForDay(int day);
int getUseSecForDay(int day);
void addUseSecForDay(int day, int seconds);

/// The days of return as a set of bits, of which the lowest of the first word stands for the day after the
/// first launch. The last of the 320 bits also stands for all later days.
using ReturnDays = std::array<int32_t, 10>;
/// Returns an empty set if the stored one is damaged.
ReturnDays getReturnDays();
void setReturnDays(const ReturnDays& days);
/// Adds a day, unless the set has this or a later one.
void addReturnDay(int day);

}  // namespace retained
