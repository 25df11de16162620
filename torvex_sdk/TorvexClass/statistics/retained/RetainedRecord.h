#pragma once

#include <array>
#include <cstdint>

#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

/// What the reports on returning players remember. The Java side keeps it, and nothing is cached, so every
/// change is stored at once. Days are UTC days since 1970. Main thread only.
class RetainedRecord {
public:
    /// Takes over the days that an older version of the app has counted, unless that was done before.
    static void initRetainedFromPlatformDataAndroid();

    /// Return the version code of the app that was launched first, and the day on which that was.
    static int getFirstVersionCode();
    static int getClientLoginDay();
    /// Returns how many days after that today is. Today is never before it, whatever the device's clock says.
    static int getCurIntervalLoginDay();
    /// Returns the same for another day.
    static int getIntervalLoginDayForDay(int day) { return day - getClientLoginDay(); }

    /// Count how often the game was entered on a day, and the seconds that were played.
    static int getLoginNumForDay(int day);
    static void addLoginNumForDay(int day);
    static int getUseSecForDay(int day);
    static void addUseSecForDay(int day, int seconds);

    // ---- The reports

    /// The day on which the server has last accepted the large report.
    static int getSendDay();
    static void setSendDay(int day = utcDay());
    /// Makes the large report due, even if it was sent today.
    static void resetSendDay() { setSendDay(0); }
    /// Returns whether that was on another day, so that the report is due again.
    static bool isIntervalSendDayFinished() { return getSendDay() != utcDay(); }

    /// When the first launch was by the server's clock, in seconds since 1970; 0 until it has answered.
    static int getServerLoginDate();
    static void putServerLoginDate(int date);

    /// The day of play that the next small report is about: the one on which the last accepted one was sent,
    /// or else the first. It is 0 before that.
    static int getLastLoginDay();
    static void setLastLoginDay(int day);

    /// Whether the server has accepted a report with the device's description, or with its id.
    static bool isSendDeviceInfoFinished();
    static void setSendDeviceInfoFinished();
    static bool isSendGoogleIdFinished();
    static void setSendGoogleIdFinished();

    // ---- The days of return

    /// A set of bits, of which the lowest of the first word stands for the day after the first launch. The
    /// last of the 320 bits also stands for all later days.
    using ReturnArray = std::array<int32_t, 10>;
    /// Returns an empty set if the stored one is damaged.
    static ReturnArray getReturnArray();
    static void saveReturnArray(const ReturnArray& days);
    /// Replaces a missing or damaged set with an empty one.
    static void initReturnArray() { saveReturnArray(getReturnArray()); }
    /// Adds today, even if the set has a later day: the device's clock may have been ahead then.
    static void createReturnArray();
};
