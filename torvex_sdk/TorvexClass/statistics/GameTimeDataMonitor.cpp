#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"

#include <algorithm>
#include <numeric>

#include <fmt/format.h>

#include "engine/app/MainThread.h"
#include "engine/schedule/Clock.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

using engine::SettingsStore;

namespace {

constexpr int secondsBetweenTicks = 5;
/// After a longer absence, a new session begins.
constexpr int sessionGapSeconds = 3600;
/// A day with as much play counts as active.
constexpr int activeDaySeconds = 600;

// The keys of the settings store. The first three hold a JSON array with a number for each day.
constexpr const char* launchDaysKey = "GameLoginAndPlayTimeVector";
constexpr const char* utcDaysKey = "GameLoginAndPlayTimeVector_UTC";
constexpr const char* sessionCountsKey = "GameLoginAndSessionNum";
// What was played today, as long as the arrays do not have it.
constexpr const char* unsavedLaunchDayKey = "GameDataTimeMonitorTodayPlayTime";
constexpr const char* unsavedUtcDayKey = "GameDataTimeMonitorTodayPlayTime_UTC";
// Times in seconds since 1970.
constexpr const char* lastPauseKey = "GDTM_LastLoginSec";
constexpr const char* lastPlayKey = "GDTM_LastGameTime";
constexpr const char* sessionStartKey = "GDTM_CurrentSessionStartTime";

int readInt(const char* key) {
    return SettingsStore::getInstance()->getIntegerForKey(key);
}

void writeInt(const char* key, int64_t value) {
    SettingsStore::getInstance()->setIntegerForKey(key, static_cast<int>(value));
}

/// Returns no numbers if the stored text is damaged.
std::vector<int> readNumbers(const char* key) {
    Json stored;
    parseJsonText(SettingsStore::getInstance()->getStringForKey(key), &stored);
    std::vector<int> numbers;
    for (const Json& number : jsonArray(stored))
        numbers.push_back(jsonInt(number));
    return numbers;
}

void writeNumbers(const char* key, const std::vector<int>& numbers) {
    SettingsStore::getInstance()->setStringForKey(key, fmt::format("[{}]", fmt::join(numbers, ",")));
}

/// Adds zeros until there is a number for `day`.
void growTo(int day, std::vector<int>* numbers) {
    numbers->resize(std::max(numbers->size(), static_cast<size_t>(day) + 1));
}

/// Returns how many days from `first` up to, but not including, `end` have at least `leastSeconds` of play.
int countDays(const std::vector<int>& seconds, size_t first, size_t end, int leastSeconds) {
    int count = 0;
    for (size_t day = first; day < end; day++)
        count += seconds[day] >= leastSeconds;
    return count;
}

// While the device's clock says a time before the first launch, it is day 0.

int currentLaunchDay() {
    return std::max(0, TorvexTool::getInstance()->getIntervalDayForFirstLaunch() - 1);
}

int currentUtcDay() {
    return std::max(0, TorvexTool::getInstance()->getIntervalDayForFirstLaunchUTC());
}

}  // namespace

GameTimeDataMonitor* GameTimeDataMonitor::getInstance() {
    static auto* const instance = new GameTimeDataMonitor();
    return instance;
}

GameTimeDataMonitor::GameTimeDataMonitor()
    : launchDays_{readNumbers(launchDaysKey), currentLaunchDay()},
      utcDays_{readNumbers(utcDaysKey), currentUtcDay()},
      sessionCounts_(readNumbers(sessionCountsKey)),
      lastPause_(readInt(lastPauseKey)) {
    growTo(launchDays_.today, &launchDays_.seconds);
    growTo(utcDays_.today, &utcDays_.seconds);

    const int lastPlay = readInt(lastPlayKey);
    const int firstLaunchMinute = TorvexFile::getInstance()->getFirstLaunchMin();
    constexpr int minutesPerDay = 1440;
    recover(readInt(unsavedLaunchDayKey), (lastPlay / 60 - firstLaunchMinute) / minutesPerDay, &launchDays_);
    recover(readInt(unsavedUtcDayKey), TorvexTool::getInstance()->getIntervalDayForFirstLaunchUTC(lastPlay),
            &utcDays_);
    save();

    engine::mainScheduler().schedule([this](float) { tick(); }, this, secondsBetweenTicks, false,
                                     "GameDataTimeMonitor_ScheduleCountUserLoginAndPlayTime");
    checkSession();
}

/// Takes over what a run that was killed had counted for its day since its last save. The day may come after
/// today, if the clock was set back since. If it is not known, the time goes to the last day of play.
void GameTimeDataMonitor::recover(int unsavedSeconds, int day, PlayDays* days) {
    if (day < 0)
        day = lastPlayedDay(*days).first;
    growTo(day, &days->seconds);
    int& seconds = days->seconds[day];
    seconds = std::max(seconds, unsavedSeconds);
}

// ---- Counting

void GameTimeDataMonitor::onApplicationPause() {
    save();
    const int64_t now = engine::wallTime();
    writeInt(lastPauseKey, now);
    writeInt(lastPlayKey, now);
}

void GameTimeDataMonitor::onApplicationResume() {
    _updateSystemDay();
    checkSession();
}

void GameTimeDataMonitor::onLeverStartOrEnd() {
    save();
}

void GameTimeDataMonitor::tick() {
    launchDays_.seconds[launchDays_.today] += secondsBetweenTicks;
    utcDays_.seconds[utcDays_.today] += secondsBetweenTicks;
    writeInt(unsavedLaunchDayKey, launchDays_.seconds[launchDays_.today]);
    writeInt(unsavedUtcDayKey, utcDays_.seconds[utcDays_.today]);
    writeInt(lastPlayKey, engine::wallTime());
    _updateSystemDay();
}

void GameTimeDataMonitor::_updateSystemDay() {
    const int launchDay = currentLaunchDay();
    const int utcDay = currentUtcDay();
    const bool launchDayChanges = launchDay != launchDays_.today;
    if (!launchDayChanges && utcDay == utcDays_.today)
        return;

    // Otherwise the next run would take the unsaved time for the new day's.
    save();
    launchDays_.today = launchDay;
    growTo(launchDay, &launchDays_.seconds);
    utcDays_.today = utcDay;
    growTo(utcDay, &utcDays_.seconds);
    if (launchDayChanges)
        checkSession();
}

/// Begins a new session unless the last one goes on.
void GameTimeDataMonitor::checkSession() {
    const int day = launchDays_.today;
    growTo(day, &sessionCounts_);
    const int now = getTime();
    const bool goesOn = sessionCounts_[day] != 0 && int64_t{now} - readInt(lastPlayKey) <= sessionGapSeconds;
    if (!goesOn) {
        sessionCounts_[day]++;
        writeNumbers(sessionCountsKey, sessionCounts_);
    }
    // If the clock was set back, a start that is still to come would leave out what is played now.
    sessionStart_ = goesOn ? std::min(readInt(sessionStartKey), now) : now;
    writeInt(sessionStartKey, sessionStart_);
    // A return on a new day checks twice, and the absence counts only once.
    writeInt(lastPlayKey, now);
}

void GameTimeDataMonitor::save() const {
    writeNumbers(launchDaysKey, launchDays_.seconds);
    writeNumbers(utcDaysKey, utcDays_.seconds);
    writeNumbers(sessionCountsKey, sessionCounts_);
    writeInt(unsavedLaunchDayKey, 0);
    writeInt(unsavedUtcDayKey, 0);
}

// ---- Days

int GameTimeDataMonitor::getPlayTimeInDaySec(int day, bool utc) const {
    return covers(day, day, utc) ? days(utc).seconds[day] : -1;
}

int GameTimeDataMonitor::getLastLoginDay(bool utc) const {
    return utc ? TorvexTool::getInstance()->getIntervalDayForFirstLaunchUTC(lastPause_)
               : (lastPause_ - TorvexFile::getInstance()->getFirstLaunchSec()) / secondsPerDay;
}

std::pair<int, int> GameTimeDataMonitor::lastPlayedDay(const PlayDays& days) {
    int day = days.today - 1;
    while (day >= 0 && days.seconds[day] <= 0)
        day--;
    if (day < 0)
        day = days.today;
    return {day, days.seconds[day]};
}

int GameTimeDataMonitor::getTotalLoginDays(bool utc) const {
    return 1 + countDays(days(utc).seconds, 0, days(utc).today, 1);
}

int GameTimeDataMonitor::getActiveLoginDays(bool utc) const {
    return countDays(days(utc).seconds, 0, days(utc).seconds.size(), activeDaySeconds);
}

int GameTimeDataMonitor::getDaysOverMinutes(int minutes, bool utc) const {
    return countDays(days(utc).seconds, 0, days(utc).seconds.size(), minutes * 60 + 1);
}

double GameTimeDataMonitor::getRankPercentForLastDay(bool utc) const {
    const auto& [seconds, today] = days(utc);
    if (today == 0 || seconds[today - 1] < activeDaySeconds)
        return 100;
    const int longer = countDays(seconds, 0, today, seconds[today - 1] + 1);
    const int others = countDays(seconds, 0, today, activeDaySeconds) - 1;
    return others > 0 ? static_cast<double>(longer) / others * 100 : 0;
}

bool GameTimeDataMonitor::covers(int first, int last, bool utc) const {
    return first >= 0 && last >= 0 && last < static_cast<int>(days(utc).seconds.size());
}

int GameTimeDataMonitor::loginDaysBetween(int first, int last, bool utc) const {
    return covers(first, last, utc) ? countDays(days(utc).seconds, first, last + 1, 1) : -1;
}

int GameTimeDataMonitor::continuousLoginDayBetween(int first, int last) const {
    return longestSeries(first, last, 1);
}

int GameTimeDataMonitor::continuousLoginDayOverTimeBetween(int first, int last, int minutes) const {
    return longestSeries(first, last, minutes * 60);
}

int GameTimeDataMonitor::longestSeries(int first, int last, int leastSeconds) const {
    if (!covers(first, last, false))
        return -1;
    int longest = 0;
    int length = 0;
    for (int day = first; day <= last; day++) {
        length = launchDays_.seconds[day] >= leastSeconds ? length + 1 : 0;
        longest = std::max(longest, length);
    }
    return longest;
}

// ---- Sessions

std::string GameTimeDataMonitor::getCurrentSessionId() const {
    return fmt::format("{}_{}", launchDays_.today, getTodaySessionCount());
}

int GameTimeDataMonitor::getTodaySessionCount() const {
    return sessionCounts_[launchDays_.today];
}

int GameTimeDataMonitor::getTotalSessionCount() const {
    return std::accumulate(sessionCounts_.begin(), sessionCounts_.end(), 0);
}

int GameTimeDataMonitor::getIntervalDayForLastSession() const {
    const int today = launchDays_.today;
    if (getTodaySessionCount() > 1)
        return 0;
    for (int day = today - 1; day >= 0; day--) {
        if (sessionCounts_[day] > 0)
            return today - day;
    }
    return 0;
}
