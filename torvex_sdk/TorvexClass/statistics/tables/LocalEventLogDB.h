#pragma once

namespace db {

enum LOG_EVENT_TYPE : int {
    GT_LOGIN = 101,  ///< the player's record has counted a start of the game
};

/// The times of events, in the table "event_log". Events are recorded during the first 90 days of an install,
/// and as long as there are fewer than 2000 when the game starts. Nothing reports an error: a failed
/// recording loses the event, and a failed count is 0. Main thread only.
class LocalEventLogDB {
public:
    static LocalEventLogDB* getInstance();

    /// Records that an event happens now.
    void recordEventLog(LOG_EVENT_TYPE type);
    /// Returns how many GT_LOGIN events happened until `time`, in seconds since 1970 and included.
    int countGTLogin(int time) const;

private:
    LocalEventLogDB();
    static bool _checkIsFull();

    bool full_;
};

}  // namespace db
